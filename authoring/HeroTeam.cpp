#include "authoring/HeroTeam.h"

#include "authoring/ClipMixers.h"
#include "authoring/Scripts.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAACylinder.h"
#include "render/CKBlenderController.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CNode.h"
#include "render/CSGHotSpot.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

// They turn him to whoever is within reach, also behind him, and lead him there. Nobody farther off draws him away.
static void AimBlows(CKHkQ4Hero& a_rHero)
{
    a_rHero.m_Tuning.m_ComboMotion = {.m_fSpeed = 5.0f, .m_fBrake = 16.0f};
    a_rHero.m_Tuning.m_DiveMotion = {.m_fSpeed = 2.0f, .m_fVerticalSpeed = -16.0f, .m_fBrake = 12.0f}; // onto his spot
    a_rHero.m_Tuning.m_fTargetSearchRadius = 2.8f;
    a_rHero.m_Tuning.m_ui16TargetSearchAngle = 360;
    a_rHero.m_Tuning.m_ui16ActionTurnRate = 1440;
    a_rHero.m_FightTuning.m_ui16TargetRefineAngle = 140;
    a_rHero.m_FightTuning.m_fGrabRadius = 2.1f; // as far as his prompt tells him to
    a_rHero.m_FightTuning.m_ui16GrabAngle = 360;
    a_rHero.m_FightTuning.m_fCursorRadius = 0.06f; // its ring: a larger one takes somebody before it is seen
    a_rHero.m_FightTuning.m_fMarkerScale = 0.15f;
}

namespace
{
// How long the lists are that a hero has in a file. Whoever gives him figures and effects fills them.
struct Parts
{
    u8 m_ui8Anchors, m_ui8Effects, m_ui8Volumes, m_ui8Markers, m_ui8Trails;
};

Parts GetParts(const CKHkQ4Hero& a_rHero)
{
    constexpr Parts k_aTeam[] = {{20, 13, 8, 2, 5}, {19, 13, 7, 2, 5}, {6, 3, 3, 0, 2}};
    const u8 slot = a_rHero.m_ui8HeroIndex;
    if (!a_rHero.m_pHeroGroup->IsEventMode())
        return k_aTeam[std::min<std::size_t>(slot, std::size(k_aTeam) - 1)];
    return {u8(slot < 4 ? 20 : 19), u8(slot < 8 ? 13 : 11), u8(slot < 4 ? 8 : 7), u8(slot < 2 ? 2 : 0), 5};
}
} // namespace

HeroTeam::HeroTeam(CKLevelDraft& a_rLevel, bool a_bForEvent)
    : m_rGroup(*a_rLevel.NewGroup<CKGrpQ4Hero>()), m_rLevel(a_rLevel)
{
    m_rGroup.m_ui8Mode = a_bForEvent;
    m_rGroup.m_fPlayersReach = 11.5f; // farther apart, both would be too small
    m_rGroup.m_fAutoFocusDistance =
        16.0f;                          // for whoever goes round a wall to his friend, or has leapt down far from him
    m_rGroup.m_fAutoFocusHeight = 9.0f; // one may climb while the other one waits below
    m_rGroup.m_fMaxPointHeightDiff = 1.6f; // he whom they follow may be jumping
}

CKHkQ4Hero& HeroTeam::AddHero(CNode& a_rModel)
{
    CKHkQ4Hero& rHero = *m_rLevel.New<CKHkQ4Hero>();
    rHero.m_pNode = &a_rModel;
    rHero.m_pHeroGroup = &m_rGroup;
    rHero.m_ui8HeroIndex = static_cast<u8>(m_rGroup.m_apHeroes.size());
    rHero.m_StartRecord.m_vPosition = a_rModel.GetPosition();
    rHero.m_StartRecord.m_vDirection = a_rModel.m_Frame.m_Modelling.at;
    if (!m_rGroup.IsEventMode())
        rHero.m_StartRecord.m_ui8Player = rHero.m_ui8PlayerSlot = rHero.m_ui8HeroIndex;
    rHero.m_eHeroKind = static_cast<HeroKind>(m_rGroup.IsEventMode() ? 0 : rHero.m_ui8HeroIndex);
    m_rGroup.m_apHeroes.push_back(&rHero);
    m_rGroup.AddMember(&rHero);

    // Camera and ear follow a node of their own, which may leave him for a moment. Zones see him by it while he leads,
    // and by the other one while he is the second player's.
    for (std::vector<CNode*>* pNodes : {&m_rGroup.m_apHeroNodes, &m_rGroup.m_apDetectNodesB})
    {
        CNode* pNode = pNodes->emplace_back(m_rLevel.New<CNode>());
        a_rModel.AddChild(*pNode);
        Scripts(m_rLevel).Follow(*pNode, false);
    }

    FillRows(rHero);
    FillAttacks(rHero);
    rHero.m_Tuning.m_fReachUpHopDelay = 0.05f; // whoever presses twice in a hurry gets up to the next ledge
    if (rHero.m_eHeroKind == HeroKind::Companion)
        MakeCompanion(rHero);
    else
    {
        AimBlows(rHero);
        if (rHero.m_eHeroKind != HeroKind::First)
            rHero.m_Tuning.m_ui8ComboLength = 3; // only the first hero has a fourth strike
    }
    AddAnchors(rHero);
    AddVolumes(rHero);
    const Parts parts = GetParts(rHero);
    rHero.m_apEffectObjects.resize(parts.m_ui8Effects);
    rHero.m_apMarkerNodes.resize(parts.m_ui8Markers);
    rHero.m_apTrailHolders.resize(parts.m_ui8Trails);
    return rHero;
}

void HeroTeam::FillRows(CKHkQ4Hero& a_rHero)
{
    using Row = CKHeroSpeedRow;
    const Row k_aSpeeds[] = {
        {.m_ui16GroundTurnRate = 900},
        {.m_afFrom = {0.1f, 0.1f, 0.1f}, .m_afSpeeds = {2.0f, 2.2f, 1.7f}, .m_fTopSpeed = 2.6f, .m_ui8LeastStick = 1},
        {.m_afFrom = {2.6f, 2.6f, 2.6f},
         .m_afSpeeds = {5.5f, 5.9f, 4.8f},
         .m_fTopSpeed = 6.4f,
         .m_ui16GroundTurnRate = 600,
         .m_ui8LeastStick = 150,
         .m_aui8Leans = {0, 1, 1}},
        {.m_afFrom = {6.6f, 6.6f, 6.6f},
         .m_afSpeeds = {8.0f, 8.4f, 7.0f},
         .m_fTopSpeed = 9.0f,
         .m_ui16GroundTurnRate = 480,
         .m_ui16AirTurnRate = 400,
         .m_ui8LeastStick = 200,
         .m_bEnabledAtStart = false},
        // With somebody in his hands.
        {.m_afFrom = {0.1f, 0.1f, 0.1f},
         .m_afSpeeds = {1.8f, 1.8f, 1.8f},
         .m_fTopSpeed = 2.4f,
         .m_ui16GroundTurnRate = 540,
         .m_ui16AirTurnRate = 400,
         .m_ui8LeastStick = 1,
         .m_bEnabledAtStart = false},
        {.m_afFrom = {2.2f, 2.2f, 2.2f},
         .m_afSpeeds = {4.2f, 4.2f, 4.2f},
         .m_fTopSpeed = 4.8f,
         .m_ui16GroundTurnRate = 540,
         .m_ui16AirTurnRate = 400,
         .m_ui8LeastStick = 150,
         .m_bEnabledAtStart = false},
    };
    const u32 speeds = a_rHero.m_pHeroGroup->GetSpeedRowCount(a_rHero.m_ui8HeroIndex);
    a_rHero.m_aSpeedRows.assign(k_aSpeeds, k_aSpeeds + speeds);
    a_rHero.m_aJumpRows = {{.m_fLaunchSpeed = 8.7f}, {.m_fLaunchSpeed = 7.5f}};
}

void HeroTeam::FillAttacks(CKHkQ4Hero& a_rHero)
{
    const CKHeroAttack k_Plain = {.m_fStun = 1.0f, .m_fStrength = 1.0f, .m_fKnockBackSpeed = 3.0f, .m_ui16Damage = 1};
    const CKHeroAttack k_Heavy = {.m_fStun = 3.0f, .m_fStrength = 3.0f, .m_fKnockBackSpeed = 7.0f, .m_ui16Damage = 3};
    for (const std::size_t i : {0, 1, 4, 8, 10, 11, 12, 19})
        a_rHero.m_aAttackTable[i] = k_Plain;
    for (const std::size_t i : {2, 3, 5, 9, 14, 18, 20, 21, 22, 23, 24})
        a_rHero.m_aAttackTable[i] = k_Heavy;
}

void HeroTeam::MakeCompanion(CKHkQ4Hero& a_rHero)
{
    CKHeroOptions& rOptions = a_rHero.m_Options;
    rOptions.m_bSelectable = false;
    rOptions.m_bCanHang = rOptions.m_bHangMoves = rOptions.m_bHangSideSteps = rOptions.m_bHangClimbUp = false;
    rOptions.m_bCanFight = rOptions.m_bCanDive = false;
}

void HeroTeam::AddAnchors(CKHkQ4Hero& a_rHero)
{
    const f32 height = a_rHero.m_Tuning.m_fStandingHeight;
    const std::array<CKVector3, static_cast<std::size_t>(HeroAnchor::Count)> avPlaces = {{
        {},
        {0.0f, height, 0.0f},
        {0.15f, 0.0f, 0.0f},
        {-0.15f, 0.0f, 0.0f},
        {0.2f, height * 0.6f, 0.5f},
        {-0.2f, height * 0.6f, 0.5f},
    }};
    a_rHero.m_apAnchors.resize(GetParts(a_rHero).m_ui8Anchors);
    for (CSGHotSpot*& rpAnchor : a_rHero.m_apAnchors)
    {
        rpAnchor = m_rLevel.New<CSGHotSpot>();
        rpAnchor->m_pOwner = a_rHero.m_pNode;
    }
    for (std::size_t i = 0; i < avPlaces.size(); ++i)
        if (CSGHotSpot* pAnchor = a_rHero.FindAnchor(static_cast<HeroAnchor>(i)))
            pAnchor->m_vPosition = avPlaces[i];
    if (CSGHotSpot* pGrip = a_rHero.GetAnchor(CKHeroAccess::k_ui32GripAnchor))
        pGrip->m_vPosition = {0.0f, height + 0.2f, 0.0f};
}

// Only the cylinder is solid; the others are there to be hit, and the last ones strike.
void HeroTeam::AddVolumes(CKHkQ4Hero& a_rHero)
{
    constexpr u16 k_ui16Solid = VolumeMask::k_PushesEnemies | VolumeMask::k_Solid;
    constexpr u16 k_ui16Strikes = VolumeMask::k_Strikes | VolumeMask::k_Touches | VolumeMask::k_Attacks;
    constexpr f32 k_fStrike = 0.6f; // wide enough for whoever stands a step off
    const f32 height = a_rHero.m_Tuning.m_fStandingHeight;
    AddVolume(a_rHero, height * 0.5f, 0.2f, 0);
    AddVolume(a_rHero, height * 0.5f, a_rHero.m_Tuning.m_fCollisionRadius, k_ui16Solid);
    if (a_rHero.m_eHeroKind != HeroKind::Companion)
    {
        for (const f32 share : {0.7f, 0.9f, 0.25f})
            AddVolume(a_rHero, height * share, 0.2f, 0);
        AddVolume(a_rHero, height * 0.5f, 0.25f, 0);
        AddVolume(a_rHero, height * 0.5f, k_fStrike, k_ui16Strikes);
    }
    if (a_rHero.m_apCollisionVolumes.size() < GetParts(a_rHero).m_ui8Volumes)
        AddVolume(a_rHero, height * 0.5f, k_fStrike, k_ui16Strikes);
}

void HeroTeam::AddVolume(CKHkQ4Hero& a_rHero, f32 a_fHeight, f32 a_fRadius, u16 a_ui16Mask)
{
    CKBoundingVolumeBase* pVolume = nullptr;
    if (a_rHero.m_apCollisionVolumes.size() == 1)
    {
        auto* pCylinder = m_rLevel.New<CKAACylinder>();
        pCylinder->m_fCylinderRadius = a_fRadius;
        pCylinder->m_fHalfHeight = a_fHeight;
        pVolume = pCylinder;
    }
    else
        pVolume = m_rLevel.New<CKDynamicBoundingSphere>();
    pVolume->m_fRadius = a_fRadius;
    pVolume->m_ui8VolumeKind = VolumeKind::k_Hero;
    pVolume->m_ui16VolumeMask = a_ui16Mask;
    pVolume->m_pOwner = &a_rHero;
    pVolume->SetPosition({0.0f, a_fHeight, 0.0f});
    a_rHero.m_pNode->AddChild(*pVolume);
    a_rHero.m_apCollisionVolumes.push_back(pVolume);
    a_rHero.m_afVolumeRadii.push_back(a_fRadius);
}

CKBlenderController& HeroTeam::AddChannel(CKHkQ4Hero& a_rHero, CAnimatedNode& a_rFigure, const CNodeMask& a_rBones)
{
    return *a_rHero.m_apAnimControllers.emplace_back(&AddClipMixer(m_rLevel, a_rFigure, a_rBones));
}

void HeroTeam::GiveClips(CKHkQ4Hero& a_rHero, CAnimatedNode& a_rFigure, CAnimationDictionary& a_rClips,
                         const CNodeMask& a_rHead, const CNodeMask& a_rArm)
{
    a_rHero.m_pAnimBank = &a_rClips;
    CKBlenderController* pRoot = &AddChannel(a_rHero, a_rFigure, a_rFigure.m_FullNodeMask);
    const auto addOverlay = [&](const CNodeMask& a_rBones)
    {
        CKBlenderController& rChannel = AddChannel(a_rHero, a_rFigure, a_rBones);
        rChannel.SetFlag(CAnimControllerBase::k_Overlay, true);
        pRoot = &AddMixer(m_rLevel, a_rFigure, *pRoot, rChannel);
        pRoot->m_fBlend = 1.0f;
    };
    if (a_rHero.m_eHeroKind != HeroKind::Companion)
        addOverlay(a_rHead);
    if (a_rHero.m_eHeroKind == HeroKind::Second)
        addOverlay(a_rArm);
    a_rFigure.SetController(pRoot);
}
