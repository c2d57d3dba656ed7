#include "authoring/Creatures.h"

#include "core/CKAngles.h"
#include "core/CKShapes.h"
#include "enemies/CKPathStepCpnt.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSplineBase.h"
#include "render/CNode.h"
#include "world/CKVolumeMask.h"

namespace
{
using Creature = CKHkMovableCharacter;

void BeginHere(Creature& a_rCreature)
{
    a_rCreature.m_vStartPosition = a_rCreature.m_pNode->GetPosition();
    a_rCreature.m_Values.m_fStart = WrapAnglePositive(-HeadingAngleFromZ(a_rCreature.m_pNode->m_Frame.m_Modelling.at));
}
} // namespace

void LetWatch(Creature& a_rCreature)
{
    a_rCreature.m_ui32Behaviour = Creature::k_OnGround | Creature::k_HasShadow | Creature::k_PlaysClips |
                                  Creature::k_Upright | Creature::k_VariesClips | Creature::k_NoticesHeroes;
    a_rCreature.m_Values = {.m_fLegMinimum = 4.0f,
                            .m_fLegMaximum = 10.0f,
                            .m_fPauseMinimum = 2.0f,
                            .m_fPauseMaximum = 4.0f,
                            .m_fRadius = 0.4f,
                            .m_fNoticeDistance = 4.0f,
                            .m_fGiveUpDistance = 6.0f,
                            .m_fStopDistance = 1.5f,
                            .m_fWatchTime = 8.0f,
                            .m_fReturnTime = 5.0f,
                            .m_fApproachSpeed = 1.2f,
                            .m_fApproachAcceleration = 2.0f};
    BeginHere(a_rCreature);
}

void LetWelcome(Creature& a_rCreature)
{
    LetWatch(a_rCreature);
    a_rCreature.m_ui32Behaviour |= Creature::k_WalksUp;
    a_rCreature.m_Values.m_fNoticeDistance = 6.0f;
    a_rCreature.m_Values.m_fGiveUpDistance = 9.0f;
    a_rCreature.m_Values.m_fRoamDistance = 8.0f;
}

void LetPatrol(CKLevelDraft& a_rLevel, Creature& a_rCreature, CKSplineBase& a_rWay, std::span<const f32> a_afStations)
{
    a_rCreature.m_ui8MoveMode = 2;
    a_rCreature.m_ui32Behaviour = Creature::k_OnGround | Creature::k_MayPause | Creature::k_HasShadow |
                                  Creature::k_PlaysClips | Creature::k_Upright;
    a_rCreature.m_Values = {.m_fMoveSpeed = 1.3f, .m_fAcceleration = 3.0f, .m_fRadius = 0.4f};
    a_rCreature.m_pPath = a_rLevel.New<CKFlaggedPath>();
    a_rCreature.m_pPath->m_pCurve = &a_rWay;
    a_rCreature.m_pPathSteps = a_rLevel.New<CKPathStepCpnt>();
    a_rCreature.m_pPathSteps->m_afSteps.assign(a_afStations.begin(), a_afStations.end());
}

void LetGraze(Creature& a_rCreature, const CKBox& a_rPasture)
{
    a_rCreature.m_ui32Behaviour = Creature::k_OnGround | Creature::k_MayPause | Creature::k_MayFlee |
                                  Creature::k_HasShadow | Creature::k_AvoidsCells | Creature::k_PlaysClips |
                                  Creature::k_Upright | Creature::k_VariesClips;
    a_rCreature.m_Area = a_rPasture;
    a_rCreature.m_Values = {.m_fMoveSpeed = 0.8f,
                            .m_fAcceleration = 1.5f,
                            .m_fTurnRate = 2.0f,
                            .m_fLegMinimum = 2.0f,
                            .m_fLegMaximum = 5.0f,
                            .m_fWanderAngle = 0.8f,
                            .m_fPauseChance = 0.4f,
                            .m_fPauseMinimum = 2.0f,
                            .m_fPauseMaximum = 5.0f,
                            .m_fRunSpeed = 3.5f,
                            .m_fRunAcceleration = 8.0f,
                            .m_fRepelDistance = 3.0f,
                            .m_fRadius = 0.35f};
    BeginHere(a_rCreature);
}

void LetFly(Creature& a_rCreature, const CKBox& a_rSky)
{
    a_rCreature.m_ui32Behaviour = Creature::k_MayPause | Creature::k_PlaysClips | Creature::k_VariesClips;
    a_rCreature.m_Area = a_rSky;
    a_rCreature.m_Values = {.m_fMoveSpeed = 4.0f,
                            .m_fAcceleration = 3.0f,
                            .m_fTurnRate = 2.0f,
                            .m_fLegMinimum = 4.0f,
                            .m_fLegMaximum = 9.0f,
                            .m_fWanderAngle = 0.9f,
                            .m_fPauseMinimum = 1.0f,
                            .m_fPauseMaximum = 2.0f};
    BeginHere(a_rCreature);
}

void LetBurst(CKLevelDraft& a_rLevel, Creature& a_rCreature, f32 a_fRadius)
{
    a_rCreature.m_ui32Behaviour = Creature::k_OnGround | Creature::k_HasShadow | Creature::k_CanBeAimedAt |
                                  Creature::k_Upright | Creature::k_SolidWhenShown;
    a_rCreature.m_Values = {.m_fRadius = a_fRadius, .m_fFadeTime = 0.6f, .m_fPromptDistance = 3.0f};
    BeginHere(a_rCreature);

    auto* pBody = a_rLevel.New<CKDynamicBoundingSphere>();
    pBody->m_fRadius = a_fRadius;
    pBody->m_ui8VolumeKind = VolumeKind::k_Thing;
    pBody->m_ui16VolumeMask = VolumeMask::k_Solid;
    pBody->m_pOwner = &a_rCreature;
    pBody->SetPosition(k_vWorldUp * a_fRadius);
    a_rCreature.m_pVolume = pBody;
}

void FitGaits(Creature& a_rCreature, f32 a_fWalk, f32 a_fRun)
{
    const CKCharacterValues& rValues = a_rCreature.m_Values;
    const f32 walk = rValues.m_fMoveSpeed != 0.0f ? rValues.m_fMoveSpeed : rValues.m_fApproachSpeed;
    a_rCreature.m_Values.m_afClipSpeeds = {1.0f, walk / a_fWalk, rValues.m_fRunSpeed / a_fRun, 1.0f};
}
