// Pell finds larks: what is seen and heard of him as a compass.

#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "levelobjects/collectibles/CKHkQ4Compass.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/LarkCages.h"
#include "sample/sound/Noises.h"
#include "script/speech/CKSekensLauncherCpnt.h"

namespace
{
constexpr Finish k_Brass = {Stuff::Plain, Rgb(0xF0C048)}, k_RedTip = {Stuff::Plain, Rgb(0xE04830)};

// Upright, and it turns about its middle.
Model MakeNeedle()
{
    constexpr f32 k_fHalf = 0.3f;
    Model needle;
    needle.AddTurned(k_Brass, {0, -k_fHalf, 0},
                     {{0.0f, 0.0f}, {0.02f, 0.02f}, {0.02f, 1.4f * k_fHalf}, {0.0f, 1.42f * k_fHalf}}, 6);
    needle.AddTurned(k_RedTip, {0, 0.35f * k_fHalf, 0}, {{0.0f, 0.0f}, {0.085f, 0.01f}, {0.0f, 0.75f * k_fHalf}}, 8);
    for (const f32 turn : {0.0f, 90.0f}) // its feathers
    {
        const CKVector3 vOut = GetBearing(turn) * 0.075f;
        needle.AddCloth(k_RedTip,
                        {-vOut - k_vUpwards * k_fHalf, vOut - k_vUpwards * k_fHalf,
                         vOut * 0.8f - k_vUpwards * (0.55f * k_fHalf), vOut * -0.8f - k_vUpwards * (0.55f * k_fHalf)});
    }
    return needle;
}

// A hoop of a radius of 1 that faces along an axis.
Model MakeHoop(const Finish& a_rFinish, f32 a_fWidth, const CKVector3& a_vRight, const CKVector3& a_vUp)
{
    constexpr u32 k_ui32Sides = 28;
    Model hoop;
    for (u32 i = 0; i < k_ui32Sides; ++i)
    {
        const auto get = [&](u32 a_ui32Corner, f32 a_fRadius)
        {
            const f32 turn = k_fTwoPi * f32(a_ui32Corner) / k_ui32Sides;
            return (a_vRight * std::cos(turn) + a_vUp * std::sin(turn)) * a_fRadius;
        };
        hoop.AddCloth(a_rFinish,
                      {get(i, 1.0f - a_fWidth), get(i, 1.0f), get(i + 1, 1.0f), get(i + 1, 1.0f - a_fWidth)});
    }
    return hoop;
}

CKSekensLauncherCpnt* AddNoneLeft(SampleLevel& a_rLevel)
{
    auto* pLauncher = a_rLevel.New<CKSekensLauncherCpnt>();
    pLauncher->m_apSekens = {
        a_rLevel.m_Speech.Add({{{k_Orla,
                                 {u"He turns and turns, Pell. There isn't\\na single cage left around here!",
                                  u"Il tourne, il tourne, Pell. Il n'y a plus\\nune seule cage par ici !"}}}},
                              {.m_fCoolDown = 20.0f})};
    return pLauncher;
}
} // namespace

void AddCompass(Workshop& a_rShop, CKGrpQ4BirdCage& a_rCages)
{
    constexpr f32 k_fHoop = 0.36f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    Stage& rStage = a_rShop.m_Stage;
    auto& rCompass = *rLevel.AddMeca<CKHkQ4Compass>();
    const auto add = [&](Model a_Model)
    {
        CNode* pNode = rStage.AddMovable(std::move(a_Model), *rLevel.m_pSceneRoot, {});
        pNode->SetHidden(true);
        return pNode;
    };
    Model hoop;
    hoop.Add(MakeHoop(k_Brass, 0.09f, {1, 0, 0}, k_vUpwards), Place{}.GetMatrix(k_fHoop));
    rCompass.m_pNode = add(MakeNeedle());
    rCompass.m_pFacingNode = add(std::move(hoop));
    rCompass.m_pPulseNode = add(MakeHoop({Stuff::Plain, Rgb(0xFFE070)}, 0.12f, {1, 0, 0}, {0, 0, 1}));
    rCompass.m_fFacingHeight = rCompass.m_fBodyHeight; // the needle turns in its hoop
    rCompass.m_pSoundList =
        a_rShop.m_Sounds.AddList({MakeChime(1760.0f, 1), MakeFlourish(), MakeWhoosh(0.3f, 700.0f)}, 5.0f, 40.0f);
    const auto [pCarrier, pRider] = AddCompassClips(rLevel);
    rCompass.m_pCarrierAnims = pCarrier;
    rCompass.m_pRiderAnims = pRider;
    rCompass.m_pBirdGroup = &a_rCages;
    rCompass.m_pPlaceFx = rCompass.m_pVanishFx = a_rCages.m_pBreakFx;
    rCompass.m_pSekensLauncher = AddNoneLeft(rLevel);
}
