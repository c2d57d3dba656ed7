#include "authoring/Saws.h"

#include "authoring/stage/Solids.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "render/CKOBB.h"
#include "world/CKVolumeMask.h"

CKHkPushKillObject& AddSaw(Stage& a_rStage, const Place& a_rPlace, SawDraft a_Draft)
{
    constexpr f32 k_fThick = 0.12f, k_fOfRadius = 0.68f; // it turns: its corners reach as far as the teeth
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const Place home = a_rPlace.At(-0.5f * a_Draft.m_fWay, 0);
    auto& rSaw = *rLevel.AddMeca<CKHkPushKillObject>();
    rSaw.m_pNode =
        a_rStage.AddMovable(std::move(a_Draft.m_Blade),
                            a_rStage.GetRootAround(a_rPlace.ToWorld({0, a_Draft.m_fRadius, 0}), a_Draft.m_fWay), home);
    CKBox box;
    SetBoxFromCentre(box, {}, {k_fOfRadius * a_Draft.m_fRadius, k_fOfRadius * a_Draft.m_fRadius, k_fThick});
    CKOBB& rVolume = AddBodyVolume(rLevel, rSaw, box);
    rVolume.m_ui16VolumeMask = VolumeMask::k_HurtsHeroes;
    rSaw.m_pKillVolume = &rVolume;

    const f32 there = a_Draft.m_fSeconds, leaves = there + a_Draft.m_fRest, back = leaves + there;
    rSaw.m_aKeys = {{0, 0}, {there, a_Draft.m_fWay}, {leaves, a_Draft.m_fWay}, {back, 0}, {back + a_Draft.m_fRest, 0}};
    rSaw.m_fRampEnd = a_Draft.m_fWay;
    rSaw.m_bSpins = true;
    rSaw.m_ui8StartOptions |= CKHkPushKillObject::k_ThrowsAside;
    rSaw.m_fTravelDistance = -a_Draft.m_fSinks; // up is the other way
    rSaw.m_afEndDistances[0] = a_Draft.m_fRadius;
    rSaw.m_pSounds = a_Draft.m_pSounds;
    rSaw.m_pSparkFxData = a_Draft.m_pSparks;
    rSaw.m_pParticlesFxData = a_Draft.m_pDust;
    rSaw.m_pHitParticlesFxData = a_Draft.m_pShreds;
    return rSaw;
}
