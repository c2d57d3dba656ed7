#include "enemies/CKHkQ4Enemy.h"

#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "enemies/CKEnemyResourceSet.h"
#include "enemies/CKGrpSquad.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"

#include <algorithm>
#include <cmath>
#include <span>

// His clips, and what he wears and holds.

// --- Clips

void CKHkQ4Enemy::SelectAnimationBases()
{
    struct Groups
    {
        u8 m_ui8Jump;
        u8 m_ui8Held;
        u8 m_aMain[3]; // by variant
    };
    static constexpr Groups k_Rakes = {86, 91, {12, 42, 68}};
    static constexpr Groups k_Barrels = {56, 61, {8, 38, 8}};
    static constexpr Groups k_Throwers = {30, 39, {12, 12, 12}};
    const Groups& rGroups = m_ui8Type == k_Thrower ? k_Throwers : IsBarrel() ? k_Barrels : k_Rakes;
    m_Run.m_ui8MainClips = rGroups.m_aMain[std::min<std::size_t>(GetTuning().m_ui32Variant, 2)];
    m_Run.m_ui8JumpClips = rGroups.m_ui8Jump;
    m_Run.m_ui8HeldClips = rGroups.m_ui8Held;
}

void CKHkQ4Enemy::PlayAnimation(i32 a_i32Clip, f32 a_fBlendTime, bool a_bAnew, f32 a_fStartTime)
{
    if (a_i32Clip == m_Animation.GetClip() && !a_bAnew)
        return;
    m_Run.m_bPlaysBackwards = false;
    m_Animation.Play(a_i32Clip, a_fStartTime, a_fBlendTime);
}

f32 CKHkQ4Enemy::GetClipLength(i32 a_i32Clip) const
{
    const gfx::Clip* pClip = m_Animation.FindClip(a_i32Clip);
    return pClip ? pClip->m_fDuration : 1.0f;
}

bool CKHkQ4Enemy::AnimationEnds(const CKTimer& a_rTimer) const
{
    return m_Animation.IsEnding(a_rTimer.FrameTime());
}

// Feet keep pace with the ground; everything else takes its time.
void CKHkQ4Enemy::UpdateAnimation(f32 a_fFrameTime)
{
    m_Animation.UpdateFade(a_fFrameTime);
    if (m_ui32Flags & k_HolderAnimates)
        return;
    f32 step = a_fFrameTime;
    if (GetState() == k_Move)
    {
        const i32 jump = m_Animation.GetClip() - m_Run.m_ui8JumpClips;
        const bool bWholeClip = jump == k_CrouchClip || jump == k_FlyClip || jump == k_LandClip;
        step *= m_Run.m_Move.m_fClipSpeed * (bWholeClip ? m_Animation.GetDuration() : 1.0f);
    }
    if (m_Run.m_bPlaysBackwards)
        step = m_Animation.GetTime() > step ? -step : m_Animation.GetDuration() - step;
    m_Animation.Advance(step);
}

i32 CKHkQ4Enemy::GetStandingClip() const
{
    const bool bFirst = m_pSquad && !m_pSquad->m_aSteps.empty() && m_pSquad->GetStep().m_ui8WalkStyle == 1;
    return m_Run.m_ui8MainClips + (bFirst ? 0 : 1);
}

void CKHkQ4Enemy::SelectIdleAnimation()
{
    constexpr i32 k_i32Fidget = 35, k_i32Startled = 36;
    struct Walk
    {
        i32 m_i32Clip; // after the main group's or the jumps' first
        bool m_bJump = false;
        bool m_bBackwards = false;
    };
    static constexpr Walk k_aWalks[] = {
        {0}, {3}, {4, false, true}, {7}, {8}, {2}, {5, false, true}, {6}, {0, true}, {1, true}, {2, true}, {3, true},
    };
    const u8 ui8Code = m_Run.m_Move.m_ui8Code;
    if (ui8Code == CKMoveState::k_Stands)
    {
        if (!(m_ui32Flags & (k_Fidgets | k_Startled)))
            return PlayAnimation(GetStandingClip(), k_fIdleFade);
        m_ui32Flags |= k_PlaysFidget;
        const bool bFidgets = m_ui32Flags & k_Fidgets;
        return PlayAnimation(bFidgets ? k_i32Fidget : k_i32Startled + (RandFraction() < 0.5f ? 0 : 1), k_fIdleFade,
                             true);
    }
    const Walk& rWalk = k_aWalks[ui8Code];
    const i32 clip = (rWalk.m_bJump ? m_Run.m_ui8JumpClips : m_Run.m_ui8MainClips) + rWalk.m_i32Clip;
    if (clip == m_Animation.GetClip())
        return;
    const f32 phase = m_Animation.GetDuration() > 0.0f ? m_Animation.GetTime() / m_Animation.GetDuration() : 0.0f;
    const bool bBackwards = rWalk.m_bBackwards && m_ui8Type != k_Thrower;
    PlayAnimation(clip, rWalk.m_i32Clip == 3 && rWalk.m_bJump ? 0.04f : k_fIdleFade, false,
                  bBackwards ? phase * GetClipLength(clip) : 0.0f);
    m_Run.m_bPlaysBackwards = bBackwards;
}

// --- What he wears and holds

void CKHkQ4Enemy::SetPartHidden(std::size_t a_Part, bool a_bHidden)
{
    const CKEnemyResourceSet* pResources = GetResources();
    if (CNode* pPart = pResources ? GetListItem(pResources->m_apNodes, a_Part) : nullptr)
        pPart->SetHidden(a_bHidden);
}

void CKHkQ4Enemy::SetupTypeVisuals()
{
    constexpr f32 k_fGiantsThings = 0.57f, k_fBasket = 1.4f;
    const CKEnemyResourceSet* pResources = GetResources();
    if (!pResources)
        return;
    const std::size_t count = pResources->m_apNodes.size();
    for (std::size_t i = 0; i < count; ++i)
        SetPartHidden(i, true);
    if (CNode* pModel = GetModel())
        pModel->SetHidden(false);
    HideEquipment(false);
    const auto scale = [&](std::size_t a_Part, f32 a_fFactor)
    {
        if (CNode* pPart = GetListItem(pResources->m_apNodes, a_Part))
            pPart->ScaleLocalXYZ(a_fFactor, a_fFactor, a_fFactor);
    };
    if (m_ui8Type == k_Thrower)
        scale(1, k_fBasket);
    ScaleModel();
    for (std::size_t i = 1; i < count && m_ui8Type == k_Giant; ++i)
        scale(i, k_fGiantsThings);
}

// Whatever has set his model's place, he is as tall as before.
void CKHkQ4Enemy::ScaleModel()
{
    constexpr f32 k_fGiant = 1.75f;
    if (CNode* pModel = GetModel(); pModel && m_ui8Type == k_Giant)
        pModel->ScaleLocalXYZ(k_fGiant, k_fGiant, k_fGiant);
}

// Armour is one of two things: whole, or broken.
void CKHkQ4Enemy::HideEquipment(bool a_bHidden)
{
    constexpr std::size_t k_None = 0;
    struct Equipment
    {
        std::size_t m_aThings[2];
        std::size_t m_Whole = k_None;
        std::size_t m_Broken = k_None;
    };
    static constexpr Equipment k_aRakes[] = {{{1, k_None}}, {{2, k_None}, 3, 4}, {{5, 6}}};
    static constexpr Equipment k_aBarrels[] = {{{1, k_None}, 2, 3}, {{4, k_None}}};
    static constexpr Equipment k_aThrowers[] = {{{1, k_None}}};
    const std::span<const Equipment> aVariants = m_ui8Type == k_Thrower ? std::span<const Equipment>(k_aThrowers)
                                                 : IsBarrel()           ? std::span<const Equipment>(k_aBarrels)
                                                                        : std::span<const Equipment>(k_aRakes);
    const u32 ui32Variant = GetTuning().m_ui32Variant;
    if (ui32Variant >= aVariants.size())
        return;
    const Equipment& rEquipment = aVariants[ui32Variant];
    for (const std::size_t thing : rEquipment.m_aThings)
        if (thing != k_None)
            SetPartHidden(thing, a_bHidden);
    if (rEquipment.m_Whole == k_None)
        return;
    const bool bWhole = m_ui32Flags & k_Armoured;
    SetPartHidden(rEquipment.m_Whole, a_bHidden || !bWhole);
    SetPartHidden(rEquipment.m_Broken, a_bHidden || bWhole);
}

void CKHkQ4Enemy::HideMissile(bool a_bHidden)
{
    if (m_ui8Type == k_Thrower)
        SetPartHidden(2, a_bHidden);
}
