#include "sample/props/Pennies.h"

#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "render/CSGRootNode.h"
#include "sample/props/Palette.h"
#include "showcase/CKHkShowPennies.h"

// Upright, with a clover on both sides.
static Model MakePenny()
{
    constexpr u32 k_ui32Sides = 12;
    constexpr f32 k_fRadius = 0.24f, k_fHalf = 0.035f;
    constexpr Finish k_Rim = {Stuff::Glow, Rgb(0xE09830)}, k_Face = {Stuff::Glow, Rgb(0xF8CC50)};
    const auto getRim = [](f32 a_fSide, f32 a_fOut)
    {
        const CKVector3 v = GetBearing(360.0f * a_fSide / f32(k_ui32Sides)) * k_fRadius;
        return CKVector3{v.x, v.z, a_fOut};
    };
    Model penny;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const f32 side = f32(i), next = f32(i + 1);
        penny.AddTriangle(k_Face, {{{0, 0, k_fHalf}, getRim(next, k_fHalf), getRim(side, k_fHalf)}});
        penny.AddTriangle(k_Face, {{{0, 0, -k_fHalf}, getRim(side, -k_fHalf), getRim(next, -k_fHalf)}});
        penny.AddQuad(k_Rim,
                      {getRim(next, k_fHalf), getRim(next, -k_fHalf), getRim(side, -k_fHalf), getRim(side, k_fHalf)});
    }
    for (const f32 out : {k_fHalf + 0.01f, -k_fHalf - 0.01f})
        for (const CKVector2& v : {CKVector2{0, 0.08f}, {0.075f, -0.02f}, {-0.075f, -0.02f}})
            penny.AddCloth(k_Rim, {CKVector3{v.x, v.y + 0.06f, out},
                                   {v.x - 0.06f, v.y, out},
                                   {v.x, v.y - 0.06f, out},
                                   {v.x + 0.06f, v.y, out}});
    return penny;
}

void AddPennies(World& a_rWorld, Stage& a_rStage, CKSoundList* a_pSounds, const char* a_szName,
                std::span<const CKVector3> a_avPlaces)
{
    constexpr u32 k_ui32Enabled = 1;
    constexpr f32 k_fSight = 110.0f;
    SampleLevel& rLevel = a_rStage.m_rLevel;
    auto* pPennies = rLevel.AddActor<CKHkShowPennies>();
    pPennies->m_pSounds = a_pSounds;
    for (const CKVector3& vPlace : a_avPlaces)
    {
        CNode* pPenny = a_rStage.AddMovable(MakePenny(), *rLevel.m_pSceneRoot, {vPlace});
        Scenery::LimitSight(*pPenny, k_fSight);
        pPennies->m_apPennies.push_back(pPenny);
    }
    CKQ4GameModule& rTask = *a_rWorld.AddTask(rLevel, a_szName);
    rTask.m_aChanges.push_back({pPennies, k_ui32Enabled, 1, 0});
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain(*rLevel.m_pGameStructure, rTask))
        .When(pPennies->m_AllTakenEvents)
        .Send(rTask, CKGameModule::k_SetDone, true);
}
