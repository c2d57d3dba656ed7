#include "sample/figures/HeroFigures.h"

#include "authoring/Copies.h"
#include "authoring/Effects.h"
#include "authoring/Lights.h"
#include "authoring/Sculptor.h"
#include "authoring/Sprites.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/particles/CKParticlesCpnt.h"
#include "fx/particles/CKSrvFxParticlesAccessor.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CMaterial.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/FigurePaint.h"
#include "sample/figures/HeroLooks.h"

namespace figure
{
namespace
{
gfx::Ref<gfx::Mesh> MakeSack()
{
    constexpr CKColour k_Linen = {238, 230, 212, 255};
    constexpr CKColour k_Cord = {150, 106, 62, 255};
    Sculptor sack;
    sack.AddEgg(k_Linen, {0, -0.03f, 0}, {0.19f, 0.2f, 0.125f}, 12);
    sack.AddEgg(k_Linen, {0.02f, 0.19f, 0}, {0.075f, 0.06f, 0.06f}, 8);
    sack.AddEgg(k_Cord, {0.01f, 0.15f, 0}, {0.06f, 0.02f, 0.055f}, 8);
    return sack.GetMesh();
}

struct Anchor
{
    HeroAnchor m_eAnchor;
    Bone m_eBone;
    CKVector3 m_vPlace;
};
constexpr Anchor k_aAnchors[] = {
    {HeroAnchor::Crown, k_Head, {0, 0.41f, 0}},
    {HeroAnchor::LeftFoot, k_LeftFoot, {0, -0.09f, 0.05f}},
    {HeroAnchor::RightFoot, k_RightFoot, {0, -0.09f, 0.05f}},
    {HeroAnchor::LeftHand, k_LeftHand, {0, -0.06f, 0}},
    {HeroAnchor::RightHand, k_RightHand, {0, -0.06f, 0}},
};

void AttachAnchors(CKHkQ4Hero& a_rHero, f32 a_fSize)
{
    const auto attach = [&](CSGHotSpot* a_pAnchor, Bone a_eBone, const CKVector3& a_vPlace)
    {
        if (!a_pAnchor)
            return;
        a_pAnchor->m_ui8Bone = a_eBone;
        a_pAnchor->m_vPosition = a_vPlace * a_fSize;
    };
    for (const Anchor& rAnchor : k_aAnchors)
        attach(a_rHero.FindAnchor(rAnchor.m_eAnchor), rAnchor.m_eBone, rAnchor.m_vPlace);
    // Where bolts leave, where others pull him, and where he holds what he carries.
    if (a_rHero.m_eHeroKind != HeroKind::Companion)
        for (const auto& [anchor, eBone] :
             {std::pair{4u, k_RightHand}, std::pair{5u, k_RightForearm}, std::pair{14u, k_RightHand},
              std::pair{15u, k_LeftHand}, std::pair{16u, k_RightHand}, std::pair{18u, k_LeftHand},
              std::pair{19u, k_RightHand}})
            attach(a_rHero.GetAnchor(anchor), eBone, {0, -0.06f, 0});
}
} // namespace
} // namespace figure

using namespace figure;

HeroFigures::HeroFigures(SampleLevel& a_rLevel, Sounds& a_rSounds)
    : m_rLevel(a_rLevel)
    , m_rSounds(a_rSounds)
    , m_pShadow(a_rLevel.New<CKShadowCpnt>())
    , m_pFootDust(AddDust(1.0f, 3))
    , m_pHandDust(AddDust(0.5f, 2))
{
    m_pShadow->m_fWidth = m_pShadow->m_fLength = 1.0f;
    m_pShadow->m_Colour.a = 150;
}

CKHkQ4Hero& HeroFigures::Add(HeroTeam& a_rTeam, const CKVector3& a_vPlace, f32 a_fHeading)
{
    const u32 slot = static_cast<u32>(a_rTeam.m_rGroup.m_apHeroes.size());
    const HeroLook& rLook = a_rTeam.m_rGroup.IsEventMode() ? GetEntrantLook(slot) : GetHeroLook(slot);
    const Common& rCommon = GetCommon(rLook);
    CAnimatedNode& rFigure = AddFigure(rLook);
    rFigure.SetPosition(a_vPlace);
    rFigure.SetRotation(k_vWorldUp, a_fHeading);

    CKHkQ4Hero& rHero = a_rTeam.AddHero(rFigure);
    a_rTeam.GiveClips(rHero, rFigure, *rCommon.m_pClips, CNodeMask::Range(k_Head, 1),
                      CNodeMask::Range(k_RightArm, k_LeftThigh - k_RightArm));
    AttachAnchors(rHero, rLook.m_Build.m_vSize.y);
    constexpr std::size_t k_FirstStrike = 6;
    constexpr f32 k_fFist = 0.3f; // his limbs reach out by themselves
    for (std::size_t i = k_FirstStrike; i < rHero.m_afVolumeRadii.size(); ++i)
        rHero.m_afVolumeRadii[i] = k_fFist;
    rHero.m_pSoundList = rCommon.m_pSounds;
    rHero.m_pShadowObject = m_pShadow;
    rHero.m_apEffectObjects[0] = m_pFootDust;
    if (rHero.m_eHeroKind != HeroKind::Companion)
        rHero.m_apEffectObjects[3] = rHero.m_apEffectObjects[4] = m_pHandDust;
    if (!m_Effects)
        m_Effects.emplace(m_rLevel, m_rSounds).GiveTo(a_rTeam.m_rGroup);
    m_Effects->GiveTo(rHero);
    return rHero;
}

CAnimatedNode& HeroFigures::AddFigure(u32 a_ui32Hero, gfx::Clip (*a_pMakeClip)(const Build&))
{
    const HeroLook& rLook = GetHeroLook(a_ui32Hero);
    CAnimatedNode& rFigure = AddFigure(rLook);
    PlayForEver(rFigure, NewClipPlayer(m_rLevel, k_BoneCount), AddLoneClip(m_rLevel, a_pMakeClip(rLook.m_Build)));
    return rFigure;
}

// It rises where they tread, and drifts away.
CParticlesNodeFx* HeroFigures::AddDust(f32 a_fSize, u8 a_ui8Puffs)
{
    auto pDust = std::make_unique<gfx::Emitter>(60);
    pDust->m_fLife = 0.6f;
    pDust->m_fLifeVariation = 0.15f;
    pDust->m_vBox = CKVector3{0.16f, 0.04f, 0.16f} * a_fSize;
    pDust->m_fSpeed = 0.45f;
    pDust->m_fSpeedVariation = 0.2f;
    pDust->m_vDirectionVariation = {0.7f, 0.0f, 0.7f};
    pDust->m_StartColour = {0.93f, 0.86f, 0.72f, 0.42f};
    pDust->m_EndColour = {0.96f, 0.91f, 0.8f, 0.0f};
    pDust->m_Sizes = {CKVector2{0.1f, 0.1f} * a_fSize, CKVector2{0.04f, 0.04f} * a_fSize,
                      CKVector2{0.36f, 0.36f} * a_fSize, CKVector2{0.1f, 0.1f} * a_fSize};
    const CKSrvFxParticlesAccessor* pSource =
        AddBurstSource(m_rLevel, std::move(pDust), m_rLevel.AddTexture("puff", PaintPuff()));
    CParticlesNodeFx* pNode = pSource->m_pTarget->m_pParticleNode;
    pNode->m_ui8PerEmission = a_ui8Puffs;
    return pNode;
}

CAnimatedNode& HeroFigures::AddFigure(const HeroLook& a_rLook)
{
    constexpr CKBox k_AroundFigure = {{0.5f, 1.8f, 0.5f}, {-0.5f, 0, -0.5f}};
    auto& rFigure = *m_rLevel.m_Scenery.New<CAnimatedNode>();
    m_rLevel.m_pSceneRoot->AddChild(rFigure);
    gfx::Ref<gfx::Mesh> pBody = MakeBody(a_rLook.m_Look);
    Reshape(*pBody, a_rLook.m_Build);
    PaintInOne(m_rLevel, *pBody);
    m_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rFigure, std::move(pBody));
    rFigure.CreateSkeleton(MakeSkeleton());

    CLightSet* pLights = AddLightSet(m_rLevel, &k_AroundFigure, &rFigure);
    LightWith(rFigure, pLights);
    AddLuggage(rFigure, a_rLook, pLights);
    LetGiveWay(m_rLevel.m_Scenery, rFigure);
    return rFigure;
}

void HeroFigures::AddLuggage(CAnimatedNode& a_rFigure, const HeroLook& a_rLook, CLightSet* a_pLights)
{
    const auto add = [&](const gfx::Ref<gfx::Mesh>& a_rpMesh, Bone a_eBone, const CKVector3& a_vPlace) -> CNode&
    {
        auto& rLuggage = *m_rLevel.m_Scenery.New<CNode>();
        PaintInOne(m_rLevel, *a_rpMesh);
        m_rLevel.m_Scenery.AddGeometry(rLuggage, a_rpMesh);
        rLuggage.SetPosition(a_vPlace);
        a_rFigure.AttachToBone(a_eBone, rLuggage);
        LightWith(rLuggage, a_pLights);
        return rLuggage;
    };
    if (a_rLook.m_eLuggage == Luggage::None)
        return;
    m_rLevel.m_Scenery.AddGeometry(add(MakeLoad(Load::Lantern), k_Pelvis, {0.27f, 0.1f, -0.02f}), MakeLanternGlass());
    if (a_rLook.m_eLuggage == Luggage::LanternSack)
        add(MakeSack(), k_Chest, {0, 0.16f, -0.31f});
}

const HeroFigures::Common& HeroFigures::GetCommon(const HeroLook& a_rLook)
{
    const auto [common, bNew] = m_aCommon.try_emplace(a_rLook.m_fPitch);
    if (bNew)
        common->second = {&AddClips(a_rLook), m_rSounds.AddHero(a_rLook.m_fPitch)};
    return common->second;
}

// A column for all of him, one for his mouth, and one for an arm that is held up.
CAnimationDictionary& HeroFigures::AddClips(const HeroLook& a_rLook)
{
    constexpr u32 k_ui32None = 0xFFFFFFFF;
    constexpr u32 k_ui32Talk = 91;
    auto& rDictionary = *m_rLevel.New<CAnimationDictionary>();
    HeroClips clips = MakeHeroClips(a_rLook.m_Build);
    std::vector<u32>& raui32Clips = rDictionary.m_aui32References;
    raui32Clips = ::AddClips(m_rLevel, clips);
    rDictionary.m_ui32Rows = static_cast<u32>(clips.size());
    rDictionary.m_ui32Columns = 3;
    const u32 talk = raui32Clips[k_ui32Talk];
    raui32Clips.resize(2 * clips.size(), k_ui32None);
    raui32Clips[clips.size() + k_ui32Talk] = talk;
    raui32Clips.resize(3 * clips.size(), AddLoneClip(m_rLevel, MakeRaisedArm(a_rLook.m_Build)));
    return rDictionary;
}

template <class Clips>
static CAnimationDictionary* AddClipsOf(SampleLevel& a_rLevel, u32 a_ui32Hero, Clips (*a_pMake)(const Build&))
{
    Clips clips = a_pMake(GetHeroLook(a_ui32Hero).m_Build);
    return AddDictionary(a_rLevel, {std::move_iterator(clips.begin()), std::move_iterator(clips.end())});
}

// Of Joss and Orla.
template <class Clips>
static std::vector<CAnimationDictionary*> AddClipsOfBoth(SampleLevel& a_rLevel, Clips (*a_pMake)(const Build&))
{
    return {AddClipsOf(a_rLevel, 0, a_pMake), AddClipsOf(a_rLevel, 1, a_pMake)};
}

std::vector<CAnimationDictionary*> AddRopeClips(SampleLevel& a_rLevel)
{
    return AddClipsOfBoth(a_rLevel, MakeRopeClips);
}

std::vector<CAnimationDictionary*> AddCrankClips(SampleLevel& a_rLevel)
{
    return AddClipsOfBoth(a_rLevel, MakeCrankClips);
}

std::vector<CAnimationDictionary*> AddPushClips(SampleLevel& a_rLevel)
{
    return AddClipsOfBoth(a_rLevel, MakePushClips);
}

CAnimationDictionary* AddRideClips(SampleLevel& a_rLevel)
{
    return AddClipsOf(a_rLevel, 0, MakeRideClips);
}

CAnimationDictionary* AddTowClips(SampleLevel& a_rLevel)
{
    return AddClipsOf(a_rLevel, 1, MakeTowClips);
}

std::vector<CAnimationDictionary*> AddSitClips(SampleLevel& a_rLevel)
{
    return {AddClipsOf(a_rLevel, 0, MakeLampLighter), AddClipsOf(a_rLevel, 1, MakeSitter)};
}

std::vector<CAnimationDictionary*> AddFinderClips(SampleLevel& a_rLevel)
{
    return AddClipsOfBoth(a_rLevel, MakeFinder);
}

CAnimationDictionary* AddGuideClips(SampleLevel& a_rLevel)
{
    return AddClipsOf(a_rLevel, 2, MakeGuideClips);
}

std::array<CAnimationDictionary*, 2> AddCompassClips(SampleLevel& a_rLevel)
{
    return {AddClipsOf(a_rLevel, 1, MakeCompassCarrier), AddClipsOf(a_rLevel, 2, MakeCompassRider)};
}
