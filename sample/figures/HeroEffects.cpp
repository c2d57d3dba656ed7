#include "sample/figures/HeroEffects.h"

#include "authoring/Effects.h"
#include "authoring/Signs.h"
#include "authoring/Sprites.h"
#include "fx/effects/CKWaterSplashFx.h"
#include "fx/effects/CKWaterWaveFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHkQ4Hero.h"
#include "render/CRenderList.h"
#include "render/CSGHotSpot.h"
#include "sample/figures/FigureParts.h"
#include "sample/props/BlastParts.h"
#include "sample/props/Blasts.h"
#include "sample/props/Signs.h"
#include "sample/props/Water.h"
#include "sample/sound/Sounds.h"

namespace
{
constexpr f32 k_fWholeSlam = 2.6f; // metres
constexpr f32 k_fFastInWater = 8.0f;

CKSrvFxParticlesAccessor* AddDust(SampleLevel& a_rLevel, f32 a_fLife)
{
    return AddCloudSource(a_rLevel, {.m_pTexture = a_rLevel.AddTexture("puff", PaintPuff()),
                                     .m_fLife = a_fLife,
                                     .m_fLifeVariation = 0.3f * a_fLife,
                                     .m_StartColour = {0.96f, 0.89f, 0.72f, 0.8f},
                                     .m_EndColour = {0.98f, 0.93f, 0.8f, 0.0f},
                                     .m_ui32Particles = 120});
}

CKSrvFxParticlesAccessor* AddFlash(SampleLevel& a_rLevel)
{
    return AddCloudSource(a_rLevel, {.m_pTexture = a_rLevel.AddTexture("blob", PaintBlob()),
                                     .m_fLife = 0.16f,
                                     .m_StartColour = {1.0f, 1.0f, 0.92f, 0.95f},
                                     .m_EndColour = {1.0f, 0.86f, 0.4f, 0.0f},
                                     .m_ui32Particles = 16});
}

// Chips and sparks that fly off.
CKSparkFxData* AddChips(SampleLevel& a_rLevel, CKColour a_Colour, u8 a_ui8Count)
{
    CKSparkFxData* pChips = AddSparks(a_rLevel, SparkVariant::Blow, 3, 24);
    pChips->m_ui8BurstCount = a_ui8Count;
    pChips->m_fSpeed = 3.4f;
    pChips->m_fSpeedSpread = 1.8f;
    pChips->m_fLife = 0.38f;
    pChips->m_vDirection = {0.0f, 0.5f, 0.0f};
    pChips->m_vStartSize = {0.36f, 0.075f};
    pChips->m_vEndSize = {0.22f, 0.05f};
    pChips->m_aStartColours = {a_Colour, a_Colour};
    a_Colour.a = 0;
    pChips->m_aEndColours = {a_Colour, a_Colour};
    return pChips;
}

// A ring with a dot in it.
gfx::Image PaintMarker()
{
    return Paint(k_i32SpriteSize,
                 [](i32 x, i32 y)
                 {
                     const f32 radius = 1.0f - GetNearness(x, y);
                     const f32 edge = std::min(std::abs(radius - 0.78f) - 0.1f, radius - 0.14f);
                     CKColour colour = radius < 0.78f ? CKColour{255, 226, 96, 255} : CKColour{255, 120, 60, 255};
                     colour.a = u8(255.0f * Ease(0.05f, -0.03f, edge));
                     return colour;
                 });
}
} // namespace

CKExplosionFxData* AddBlow(SampleLevel& a_rLevel, Sounds& a_rSounds, CKColour a_Chips)
{
    BlastMaker blow(a_rLevel, BlastVariant::Blow, 8);
    blow.m_rData.m_fDuration = 0.1f;
    blow.m_rData.m_pSoundList = a_rSounds.AddBlow();
    blow.m_rData.m_pVibration = AddRumble(a_rLevel, 0.14f, 90, 190);
    blow.AddCloud(AddDust(a_rLevel, 0.45f), MakeBurst(7, 1.1f, 0.2f, 0.6f, 0.3f));
    blow.AddCloud(AddFlash(a_rLevel), MakeBurst(1, 0.0f, 0.45f, 1.1f, 0.0f));
    blow.Add(CKExplosionEmitter::Kind::Sparks, AddChips(a_rLevel, a_Chips, 16));
    return &blow.m_rData;
}

CKExplosionFxData* AddPress(SampleLevel& a_rLevel, Sounds& a_rSounds)
{
    BlastMaker press(a_rLevel, BlastVariant::Blow, 3);
    press.m_rData.m_fDuration = 0.1f;
    press.m_rData.m_pSoundList = a_rSounds.AddPlate();
    press.m_rData.m_pVibration = AddRumble(a_rLevel, 0.12f, 60, 140);
    press.AddCloud(AddDust(a_rLevel, 0.6f), MakeBurst(12, 1.6f, 0.2f, 0.7f, 0.4f));
    press.Add(CKExplosionEmitter::Kind::Sparks, AddChips(a_rLevel, {255, 212, 96, 255}, 18));
    return &press.m_rData;
}

CKExplosionFxData* AddSporeBurst(SampleLevel& a_rLevel, Sounds& a_rSounds)
{
    BlastMaker burst(a_rLevel, BlastVariant::Blow, 3);
    burst.m_rData.m_fDuration = 0.1f;
    burst.m_rData.m_pSoundList = a_rSounds.AddPuff();
    burst.AddCloud(AddDust(a_rLevel, 1.4f), MakeBurst(26, 1.5f, 0.35f, 1.3f, 0.7f));
    CKSparkFxData* pSkin = AddChips(a_rLevel, {250, 238, 206, 255}, 14);
    pSkin->m_fLife = 0.6f;
    pSkin->m_vDirection = {0.0f, 1.0f, 0.0f};
    burst.Add(CKExplosionEmitter::Kind::Sparks, pSkin);
    return &burst.m_rData;
}

CKExplosionFxData* AddConfetti(SampleLevel& a_rLevel, std::span<const CKColour> a_aColours, CKSoundList* a_pSound)
{
    BlastMaker burst(a_rLevel, BlastVariant::Confetti, 2);
    burst.m_rData.m_fDuration = 0.1f;
    burst.m_rData.m_pSoundList = a_pSound;
    for (const CKColour colour : a_aColours)
    {
        CKSparkFxData* pPaper = AddChips(a_rLevel, colour, 24);
        pPaper->m_fSpeed = 7.5f;
        pPaper->m_fSpeedSpread = 3.5f;
        pPaper->m_fLife = 1.3f;
        pPaper->m_vDirection = {0.0f, 1.6f, 0.0f};
        pPaper->m_vStartSize = {0.24f, 0.13f};
        pPaper->m_vEndSize = {0.2f, 0.11f};
        burst.Add(CKExplosionEmitter::Kind::Sparks, pPaper);
    }
    return &burst.m_rData;
}

CKExplosionFxData* AddStrawBurst(SampleLevel& a_rLevel, Sounds& a_rSounds)
{
    BlastMaker burst(a_rLevel, BlastVariant::Blow, 3);
    burst.m_rData.m_fDuration = 0.1f;
    burst.m_rData.m_pSoundList = a_rSounds.AddStraw();
    burst.AddCloud(AddDust(a_rLevel, 0.9f), MakeBurst(18, 2.2f, 0.4f, 1.2f, 0.5f));
    for (const CKColour straw : {CKColour{255, 220, 120, 255}, CKColour{226, 176, 84, 255}})
    {
        CKSparkFxData* pStalks = AddChips(a_rLevel, straw, 22);
        pStalks->m_fSpeed = 4.6f;
        pStalks->m_fLife = 0.75f;
        pStalks->m_vDirection = {0.0f, 1.1f, 0.0f};
        burst.Add(CKExplosionEmitter::Kind::Sparks, pStalks);
    }
    return &burst.m_rData;
}

HeroEffects::HeroEffects(SampleLevel& a_rLevel, Sounds& a_rSounds)
    : m_rLevel(a_rLevel)
    , m_pBang(a_rSounds.AddBlow())
    , m_pDust(AddDust(a_rLevel, 0.8f))
    , m_pClods(AddCloudSource(a_rLevel, {.m_pTexture = a_rLevel.AddTexture("drop", PaintDrop()),
                                         .m_fLife = 0.6f,
                                         .m_fLifeVariation = 0.2f,
                                         .m_StartColour = {0.5f, 0.38f, 0.22f, 1.0f},
                                         .m_EndColour = {0.5f, 0.38f, 0.22f, 0.6f},
                                         .m_ui32Particles = 90}))
    , m_pFlash(AddFlash(a_rLevel))
    , m_pSparkle(AddGlow({{1.0f, 0.85f, 0.35f}, 0.12f, 2.2f, 0.6f, 14}))
    , m_pPuff(AddGlow({{0.95f, 0.9f, 0.8f}, 0.2f, 0.8f, 0.4f, 5}))
    , m_apSlams{AddSlam(1.4f), AddSlam(1.8f), AddSlam(2.2f), AddSlam(2.6f), AddSlam(3.4f), AddSlam(2.6f)}
    , m_pHurt(AddHurt())
    , m_pGlance(AddGlance())
    , m_pCursor(AddTargetCursor(a_rLevel))
    , m_pThrowIcon(AddInputIcon(a_rLevel, GameAction::k_Grab))
    , m_pSplash(AddSplash(a_rLevel, 0.5f)) // they only wade
    , m_pWake(AddWake(a_rLevel, k_fFastInWater))
{
    m_pThrowIcon->m_vOffset = {0.0f, 0.9f, 0.0f};
}

void HeroEffects::GiveTo(CKGrpQ4Hero& a_rGroup)
{
    CKTargetCursorFxData* pMark = AddTargetCursor(m_rLevel); // seen until the shot is down, however soon it falls
    pMark->m_ui8FadeInStartAlpha = 255;
    pMark->m_fFadeOutTime = 1.0f;
    pMark->m_fFadeOutEndScale = 1.0f;
    a_rGroup.m_pTargetCursorClass = pMark;
    a_rGroup.m_apStepIcons.fill(AddInputIcon(m_rLevel, GameAction::k_Special));
    a_rGroup.m_pBoostIcon = a_rGroup.m_apStepIcons.front();
}

CParticlesNodeFx* HeroEffects::AddGlow(const Glow& a_rGlow)
{
    const CKVector3& v = a_rGlow.m_vColour;
    auto pEmitter = std::make_unique<gfx::Emitter>(60);
    pEmitter->m_fLife = a_rGlow.m_fLife;
    pEmitter->m_fLifeVariation = 0.3f * a_rGlow.m_fLife;
    pEmitter->m_vBox = CKVector3{1, 1, 1} * a_rGlow.m_fSize;
    pEmitter->m_fSpeed = a_rGlow.m_fSpeed;
    pEmitter->m_fSpeedVariation = 0.5f * a_rGlow.m_fSpeed;
    pEmitter->m_vDirectionVariation = {1.0f, 0.4f, 1.0f};
    pEmitter->m_StartColour = {v.x, v.y, v.z, 0.85f};
    pEmitter->m_EndColour = {v.x, v.y, v.z, 0.0f};
    const CKVector2 vSize = CKVector2{1, 1} * a_rGlow.m_fSize;
    pEmitter->m_Sizes = {vSize, vSize * 0.3f, vSize * 0.3f, {}};
    CParticlesNodeFx* pNode = AddBurstSource(m_rLevel, std::move(pEmitter), m_rLevel.AddTexture("drop", PaintDrop()))
                                  ->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_rGlow.m_ui8Count;
    return pNode;
}

// Dust and clods fly up, and a ring runs over the ground.
CKExplosionFxData* HeroEffects::AddSlam(f32 a_fRadius)
{
    const f32 share = a_fRadius / k_fWholeSlam;
    BlastMaker slam(m_rLevel, BlastVariant::Slam, 1);
    slam.m_rData.m_fMaxRadius = a_fRadius;
    slam.m_rData.m_pSoundList = m_pBang;
    slam.m_rData.m_pVibration = AddRumble(m_rLevel, 0.25f, static_cast<u8>(140.0f + 70.0f * share), 120);
    slam.AddCloud(m_pDust, MakeBurst(static_cast<i32>(16.0f * share), 2.6f * share, 0.5f, 1.3f * share, 0.4f));
    slam.AddCloud(m_pClods, MakeBurst(static_cast<i32>(14.0f * share), 4.5f, 0.09f, 0.05f, -14.0f));
    slam.Add(CKExplosionEmitter::Kind::ShockWave, AddRing(m_rLevel, a_fRadius));
    return &slam.m_rData;
}

CKExplosionFxData* HeroEffects::AddHurt()
{
    BlastMaker hurt(m_rLevel, BlastVariant::Hurt, 4);
    hurt.m_rData.m_fDuration = 0.1f;
    hurt.m_rData.m_pVibration = AddRumble(m_rLevel, 0.3f, 220, 160);
    hurt.Shake(0.3f, 0.5f);
    hurt.AddCloud(m_pFlash, MakeBurst(1, 0.0f, 0.5f, 1.3f, 0.0f));
    hurt.Add(CKExplosionEmitter::Kind::Sparks, AddChips(m_rLevel, {255, 236, 120, 255}, 20));
    return &hurt.m_rData;
}

CKExplosionFxData* HeroEffects::AddGlance()
{
    BlastMaker glance(m_rLevel, BlastVariant::Glance, 4);
    glance.m_rData.m_fDuration = 0.1f;
    CKSparkFxData* pSparks = AddChips(m_rLevel, {255, 226, 130, 255}, 12);
    pSparks->m_vDirection = {0.0f, 0.1f, 1.0f};
    pSparks->m_vDirectionSpread = {0.3f, 0.3f, 0.0f};
    pSparks->m_fSpeed = 6.0f;
    glance.AddCloud(m_pFlash, MakeBurst(1, 0.0f, 0.2f, 0.6f, 0.0f));
    glance.Add(CKExplosionEmitter::Kind::Sparks, pSparks);
    return &glance.m_rData;
}

void HeroEffects::GiveTo(CKHkQ4Hero& a_rHero)
{
    const bool bCompanion = a_rHero.m_eHeroKind == HeroKind::Companion;
    constexpr Glow k_Speed = {{0.96f, 0.92f, 0.82f}, 0.22f, 0.6f, 0.5f, 1};
    std::vector<CParticlesNodeFx*>& rapEffects = a_rHero.m_apEffectObjects;
    rapEffects[2] = bCompanion ? AddGlow(k_Speed) : m_pSparkle;
    a_rHero.m_pSplashData = m_pSplash;
    a_rHero.m_pWaveData = m_pWake;
    AddTrails(a_rHero);
    if (bCompanion)
        return;
    rapEffects[5] = m_pPuff;
    rapEffects[6] = AddGlow(k_Speed);
    rapEffects[7] = rapEffects[8] = m_pSparkle;
    rapEffects[9] = AddGlow({{1.0f, 0.84f, 0.3f}, 0.13f, 0.4f, 0.35f, 1});
    rapEffects[10] = AddGlow({{1.0f, 0.45f, 0.15f}, 0.18f, 0.6f, 0.45f, 2});
    std::fill(rapEffects.begin() + 11, rapEffects.end(), AddGlow({{0.8f, 0.9f, 1.0f}, 0.16f, 1.0f, 0.5f, 2}));

    if (!a_rHero.m_apMarkerNodes.empty())
        a_rHero.m_apMarkerNodes[0] = AddMarker();
    std::ranges::copy(m_apSlams, a_rHero.m_apExplosionFx.begin());
    a_rHero.m_pAimCursorFx = m_pCursor;
    a_rHero.m_pPlayerIconFx = m_pThrowIcon;
    a_rHero.m_pHitSparkFx = m_pHurt;
    a_rHero.m_pCounterFx = m_pGlance;
    a_rHero.m_pReboundFx = a_rHero.m_pCatchFx = m_pHurt;
}

// With which he marks enemies, flat on the screen.
CNode* HeroEffects::AddMarker()
{
    auto* pMarker = m_rLevel.New<CNode>();
    pMarker->SetHidden(true);
    GetFlatRoot(m_rLevel).AddChild(*pMarker);
    CGeometry* pSign = pMarker->m_pFirstGeometry =
        AddFxGeometry(m_rLevel, {.m_pMesh = MakeSign(SignSide::Back),
                                 .m_pTexture = m_rLevel.AddTexture("marker", PaintMarker()),
                                 .m_eDrawMode = CDrawMode::Blended});
    pSign->SetPass(CGeometry::Pass::Flat);
    pSign->SetFixedList(k_ui32ListBehindVideo);
    return pMarker;
}

// Behind either fist, his back, a foot, and the arm that sweeps.
void HeroEffects::AddTrails(CKHkQ4Hero& a_rHero)
{
    using namespace figure;
    struct Ribbon
    {
        Bone m_eBone;
        CKVector3 m_vInner;
        CKVector3 m_vOuter;
    };
    constexpr CKVector3 k_vWrist = {0, 0.06f, 0}, k_vKnuckles = {0, -0.16f, 0};
    constexpr Ribbon k_aRibbons[] = {{k_LeftHand, k_vWrist, k_vKnuckles},
                                     {k_RightHand, k_vWrist, k_vKnuckles},
                                     {k_Chest, {0.18f, 0.2f, -0.14f}, {-0.18f, 0.2f, -0.14f}},
                                     {k_LeftFoot, {0.1f, 0, 0}, {-0.12f, 0, 0}},
                                     {k_LeftHand, k_vWrist, k_vKnuckles * 1.6f}};
    const bool bCompanion = a_rHero.m_eHeroKind == HeroKind::Companion;
    auto pPlace = a_rHero.m_apTrailHolders.begin();
    for (const Ribbon& rRibbon : std::span(k_aRibbons).subspan(bCompanion ? 2 : 0, bCompanion ? 1 : 5))
    {
        CTrailNodeFx* pTrail =
            AddTrail(m_rLevel, *a_rHero.m_pNode, rRibbon.m_vInner, rRibbon.m_vOuter, {255, 250, 226, 190});
        for (CSGHotSpot* pSpot : pTrail->m_aTrails.front().m_apHotSpots)
            pSpot->m_ui8Bone = rRibbon.m_eBone;
        *pPlace++ = pTrail;
    }
}
