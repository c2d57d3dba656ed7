#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpEnemyBase.h"
#include "fx/CKSrvFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "game/CKCommonGameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/push/CKPushColumn.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimBlendDriver.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>
#include <array>

// Who takes hold of a block, and how he is moved with it.

namespace
{
constexpr u8 k_ui8NoSide = 255;
constexpr f32 k_fSettles = 0.5f; // seconds until a hold counts
} // namespace

// --- The offer

void CKHkPushStack::OfferToHeroes()
{
    auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager);
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pGame || !pTeam)
        return;
    const auto apHeroes = pTeam->GetControlledHeroes();
    bool bOffered = false;
    for (u32 player = 0; player < std::min(apHeroes.size(), m_aui8Sides.size()); ++player)
    {
        CKHeroAccess& rHero = *apHeroes[player];
        if (&rHero == m_pHero || m_pGroup->GetReachedBy(player) != this)
            continue;
        m_aui8Sides[player] = FindSide(rHero);
        if (m_aui8Sides[player] == k_ui8NoSide ||
            !pGame->ClaimHeroForInteraction(*this, CKHeroAccess::k_AttachUnlessBusy, player))
            continue;
        ShowIcon(m_pGrabIcon, m_pGroup->m_pGrabIconData, rHero, GetTop());
        bOffered = true;
    }
    if (!bOffered)
        HideIcon(m_pGrabIcon);
}

// The nearest one, or the next round the corner.
u8 CKHkPushStack::FindSide(const CKHeroAccess& a_rHero) const
{
    constexpr f32 k_fEnemies = 2.5f;
    const CKGrpEnemyBase* pEnemies = CKGrpEnemyBase::Get();
    const CKVector3 vHero = a_rHero.GetPosition();
    if (m_pGroup->FindByMesh(a_rHero.GetGroundObject()) || (pEnemies && pEnemies->IsMemberNearXZ(vHero, k_fEnemies)))
        return k_ui8NoSide;
    const f32 reach = f32(m_pGroup->m_ui8Width) * CKPFCellGrid::GetCellSize();
    std::array<u8, 4> aui8Sides = {0, 1, 2, 3};
    const auto getDistance = [&](u8 a_ui8Side) { return DistanceXZ(GetSideCell(a_ui8Side), vHero); };
    std::ranges::sort(aui8Sides, {}, getDistance);
    for (u32 i = 0; i < 2; ++i)
    {
        const u8 side = aui8Sides[i];
        CKVector3 vCell = GetSideCell(side);
        CKGroundHit hit;
        if (getDistance(side) <= reach && FindGround(vCell, hit) &&
            std::abs(vCell.y - GetFoot().y) <= 0.85f * m_fBlockHeight &&
            (IsCellFree(vCell) || m_pGroup->FindByMesh(hit.m_pMesh) || FindStone(vCell)) &&
            IsWayFree(vHero, vCell, 0.5f * m_fBlockHeight))
            return side;
    }
    return k_ui8NoSide;
}

CKVector3 CKHkPushStack::GetSideCell(u32 a_ui32Side) const
{
    return GetFoot() - GetAxis(a_ui32Side) * (0.5f * f32(m_pGroup->m_ui8Width + 1) * CKPFCellGrid::GetCellSize());
}

void CKHkPushStack::ShowIcon(CKInputIconNodeFx*& a_rpIcon, CKInputIconFxData* a_pData, const CKHeroAccess& a_rHero,
                             const CKVector3& a_vPlace)
{
    if (!a_rpIcon && a_pData && Pages().m_pSrvFx)
        a_rpIcon = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(a_pData, this);
    if (!a_rpIcon)
        return;
    a_rpIcon->m_ui32Player = a_rHero.GetControllingPlayer();
    CKMatrix place;
    SetMatrixPosition(place, a_vPlace);
    a_rpIcon->PlaceAtMatrix(place);
}

void CKHkPushStack::HideIcon(CKInputIconNodeFx*& a_rpIcon)
{
    if (CKInputIconNodeFx* pIcon = std::exchange(a_rpIcon, nullptr))
        pIcon->ReleaseAndStop(this);
}

void CKHkPushStack::HideIcons()
{
    HideIcon(m_pGrabIcon);
    HideIcon(m_pTeamIcon);
}

// --- Taking hold, and letting go

u8 CKHkPushStack::TakeHero()
{
    CKHeroAccess& rHero = *std::exchange(m_pGrabRequest, nullptr);
    const u8 player = rHero.GetControllingPlayer();
    const u8 side = player < m_aui8Sides.size() ? m_aui8Sides[player] : k_ui8NoSide;
    if (side == k_ui8NoSide || !rHero.m_pNode || !m_pGroup->Claim(*this, rHero))
        return k_Idle;
    if (!rHero.AttachToOwner(*this, CKHeroAccess::k_AttachUnlessBusy))
    {
        m_pGroup->Release(*this, rHero);
        return k_Idle;
    }
    m_pHero = &rHero;
    m_ui8Side = side;
    m_fHoldTime = m_fLetGoTime = 0.0f;
    m_bToggled = m_bPressedAgain = false;
    m_vLiftWay = {};
    rHero.SetMovementOwnerDriven(true);
    rHero.SetOwnerSpeed(0.0f);
    rHero.SetWantedSpeed(0.0f);
    m_aEvents[k_TakenEvent].Send(this);
    CKVector3 vCell = GetSideCell(side);
    CKGroundHit hit;
    const bool bOnBlock = FindGround(vCell, hit) && m_pGroup->FindByMesh(hit.m_pMesh);
    return bOnBlock ? k_Refuse : k_Grab;
}

void CKHkPushStack::ReleaseHero()
{
    HideIcons();
    ReleaseHelpers();
    CKHeroAccess* pHero = std::exchange(m_pHero, nullptr);
    if (!pHero)
        return;
    m_pGroup->Release(*this, *pHero);
    if (pHero->GetOwner() == this)
        pHero->DetachFromOwner();
    m_aEvents[k_LetGoEvent].Send(this);
}

// It drops where its move began, unless it has gone up by itself.
void CKHkPushStack::LoseHero()
{
    if (GetState() == k_TeamPush && m_fRigTime >= GetPlayersPart())
        EndLift();
    else
    {
        ReleaseHero();
        const CKVector3& vFrom = m_RigPlace.position;
        PlaceUpright({vFrom.x, std::max(vFrom.y, GetFoot().y), vFrom.z});
    }
    m_StateSwitch.SwitchTo(k_Fall);
}

// --- What his player does

void CKHkPushStack::HearHero(f32 a_fSeconds)
{
    if (!IsHeldByPlayer())
    {
        m_fHoldTime = m_fLetGoTime = 0.0f;
        return;
    }
    m_fHoldTime = std::min(m_fHoldTime + a_fSeconds, k_fSettles);
    if (!HearsStick())
        return;
    if (m_pHero->IsHitPressed())
    {
        m_bPressedAgain = true;
        m_bToggled = !m_bToggled;
        m_fLetGoTime = 0.0f;
    }
    else if (m_fLetGoTime > 0.0f || LoosensGrip())
        m_fLetGoTime += a_fSeconds;
}

bool CKHkPushStack::HearsStick() const
{
    return IsHeldByPlayer() && m_fHoldTime >= k_fSettles;
}

bool CKHkPushStack::LoosensGrip() const
{
    return m_ui32Flags & k_HeldByButton ? m_pHero->GetHitHeldTime() == 0.0f : m_bToggled;
}

// At once, if he walks away. Whoever taps has the button up in between.
bool CKHkPushStack::WantsToLetGo() const
{
    constexpr f32 k_fPatience = 0.25f;
    return HearsStick() && LoosensGrip() &&
           (m_fLetGoTime >= k_fPatience ||
            (GetState() == k_Ready && DotVector3(m_pHero->GetInputDirection(), m_RigPlace.at) < 0.0f));
}

// --- His body

void CKHkPushStack::PlayHeroClip(u32 a_ui32Clip)
{
    constexpr f32 k_fFade = 0.2f;
    m_pHero->PlayOwnerAnimation(m_pGroup->GetHeroClip(*m_pHero, a_ui32Clip), CAnimBlendDriver::k_FromFrozenPose,
                                k_fFade);
}

f32 CKHkPushStack::GetRigDuration() const
{
    return m_pRigClip ? m_pRigClip->m_fDuration : 0.0f;
}

void CKHkPushStack::SetUpRig()
{
    MakeFrameFromAt(m_RigPlace, GetAxis(m_ui8Side), k_vWorldUp);
    SetMatrixPosition(m_RigPlace, GetFoot());
    CKMatrix fromWorld;
    InvertMatrix(fromWorld, m_RigPlace);
    MultiplyMatrices(m_Turn, m_pNode->m_Frame.m_Modelling, fromWorld);
    SetMatrixPosition(m_Turn, {});
    SetRig(CKGrpPushStack::k_RestRig, 0.0f);
}

void CKHkPushStack::SetRig(u32 a_ui32Clip, f32 a_fTime)
{
    m_pRigClip = m_pGroup->GetRigClip(a_ui32Clip);
    m_fRigTime = a_fTime;
    m_pGroup->PoseRig(*m_pHero, m_RigPlace, m_pRigClip, m_fRigTime);
}

void CKHkPushStack::MoveWithRig()
{
    m_pGroup->PoseRig(*m_pHero, m_RigPlace, m_pRigClip, m_fRigTime);
    CKMatrix place;
    MultiplyMatrices(place, m_Turn, m_pGroup->GetSpot(CKGrpPushStack::k_BlockSpot, *m_pHero));
    PlaceNode(place);
    m_pHero->m_pNode->SetModellingMatrix(GetHeroPlace());
}

// His feet keep to the ground, and he leans as he stands higher or lower.
CKMatrix CKHkPushStack::GetHeroPlace() const
{
    constexpr f32 k_fLean = 10.0f; // degrees for a metre
    CKMatrix place = m_pGroup->GetSpot(CKGrpPushStack::k_HeroSpot, *m_pHero);
    CKVector3 vFeet = place.position + place.at * GetHeroOffset();
    CKGroundHit hit;
    CKVector3 vGround = vFeet;
    if (FindGround(vGround, 0.85f * m_fBlockHeight, hit) && std::abs(vGround.y - vFeet.y) < 0.85f * m_fBlockHeight)
        vFeet.y = vGround.y;
    RotateMatrixInPlace(place, place.right, k_fLean * (vFeet.y - place.position.y));
    SetMatrixPosition(place, vFeet);
    return place;
}

void CKHkPushStack::Speak(const CKHeroAccess& a_rHero, u32 a_ui32Line)
{
    const u32 line = a_rHero.GetHeroIndex() + a_ui32Line;
    if (m_pSekensLauncher && m_pSekensLauncher->IsSekensIdle(line))
        m_pSekensLauncher->PlaySekens(line);
}
