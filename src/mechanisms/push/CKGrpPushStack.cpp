#include "mechanisms/push/CKGrpPushStack.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKUpdateOrder.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "mechanisms/CKGrpMecaBase.h"
#include "mechanisms/push/CKHkPushStack.h"
#include "platform/gfx/Hierarchy.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/CSGHotSpot.h"
#include "world/CCollisionMeshBase.h"
#include "world/CKPFCellGrid.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKGrpPushStack> s_Descriptor;

CKGrpPushStack::CKGrpPushStack()
{
    m_ui32Priority = k_GroupMechanisms;
}

i32 CKGrpPushStack::GetParentClassId() const
{
    return GetClassIdOf(CKGrpMecaBase::k_FullClassId);
}

void CKGrpPushStack::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 ui32Heroes = u32(m_apHeroRigs.size());
    a_rIo.Fields(ui32Heroes, m_pRigClips);
    a_rIo.Elements(m_apHeroRigs, ui32Heroes);
    a_rIo.Elements(m_apHeroClips, ui32Heroes);
    a_rIo.Fields(m_pSounds);
    for (std::vector<CSGHotSpot*>& rapSpots : m_aapSpots)
        a_rIo.Elements(rapSpots, ui32Heroes);
    a_rIo.Fields(m_pIndicatorFx, m_pDustFx, m_pIndicatorNode, m_pGrabIconData, m_pTeamIconData, m_ui8Width);
    m_afHeroHeights.resize(m_apHeroRigs.size());
    a_rIo.Reversed(m_afHeroHeights);
    a_rIo.Fields(m_fIndicatorPeriod, m_vIndicatorScale, m_fIndicatorBob, m_fIndicatorLift);
}

void CKGrpPushStack::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_apHeld.assign(m_apHeroRigs.size(), nullptr);
}

void CKGrpPushStack::Unload()
{
    Super::Unload();
    m_apStacks.clear();
    m_apHeld.clear();
    m_apReached = {};
    m_apHeroRigs.clear();
    m_apHeroClips.clear();
    m_aapSpots = {};
    m_afHeroHeights.clear();
}

void CKGrpPushStack::OnLevelStart()
{
    m_apStacks.clear();
    for (CKHkBase* pMember : GetMemberList())
        if (auto* pStack = CastTo<CKHkPushStack>(pMember))
            m_apStacks.push_back(pStack);
    ShowRigs(false);
}

void CKGrpPushStack::Activate()
{
    ShowRigs(true);
    std::ranges::fill(m_apHeld, nullptr);
    m_apReached = {};
    m_pIndicatorStack = nullptr;
    m_bIndicatorWanted = false;
}

void CKGrpPushStack::ShowRigs(bool a_bOn)
{
    for (CAnimatedNode* pRig : m_apHeroRigs)
        if (pRig)
        {
            pRig->SetHidden(!a_bOn);
            pRig->SetAnimationNow(GetRigClip(k_RestRig));
        }
}

void CKGrpPushStack::Update(const CKTimer& a_rTimer)
{
    FindReached();
    UpdateIndicator(a_rTimer.FrameTime());
}

// --- Who has which block

bool CKGrpPushStack::Claim(CKHkPushStack& a_rStack, const CKHeroAccess& a_rHero)
{
    const u8 slot = a_rHero.GetHeroIndex();
    if (slot >= m_apHeld.size() || m_apHeld[slot] || !GetListItem(m_apHeroRigs, slot))
        return false;
    m_apHeld[slot] = &a_rStack;
    return true;
}

void CKGrpPushStack::Release(const CKHkPushStack& a_rStack, const CKHeroAccess& a_rHero)
{
    const u8 slot = a_rHero.GetHeroIndex();
    if (slot < m_apHeld.size() && m_apHeld[slot] == &a_rStack)
        m_apHeld[slot] = nullptr;
}

const CKHkPushStack* CKGrpPushStack::GetReachedBy(u32 a_ui32Player) const
{
    return a_ui32Player < m_apReached.size() ? m_apReached[a_ui32Player] : nullptr;
}

// By whoever has it before him. The straighter he looks at it, the farther off he may be.
void CKGrpPushStack::FindReached()
{
    constexpr f32 k_fAhead = 0.5f, k_fSameHeight = 0.85f;
    m_apReached = {};
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    if (!pTeam)
        return;
    const f32 half = 0.5f * f32(m_ui8Width) * CKPFCellGrid::GetCellSize();
    const auto apHeroes = pTeam->GetControlledHeroes();
    for (std::size_t player = 0; player < std::min(apHeroes.size(), m_apReached.size()); ++player)
    {
        const CKHeroAccess& rHero = *apHeroes[player];
        if (rHero.IsInAir())
            continue;
        f32 best = 2.0f * half * half;
        for (const CKHkPushStack* pStack : m_apStacks)
        {
            if (pStack->IsDormant() || !pStack->m_pNode || pStack->IsHidden())
                continue;
            CKVector3 vWay = pStack->GetFoot() - rHero.GetPosition();
            if (std::abs(vWay.y) >= k_fSameHeight * pStack->m_fBlockHeight)
                continue;
            const f32 distance = NormalizeVector3(vWay), ahead = DotVector3(vWay, rHero.GetDirection());
            if (ahead <= 0.0f || distance > best + k_fAhead * ahead)
                continue;
            best = distance - k_fAhead * ahead;
            m_apReached[player] = pStack;
        }
    }
}

CKHkPushStack* CKGrpPushStack::FindByMesh(const CKBaseObject* a_pMesh) const
{
    const auto found = std::ranges::find_if(m_apStacks, [&](const CKHkPushStack* a_pStack)
                                            { return a_pMesh && a_pStack->m_pCollisionMesh == a_pMesh; });
    return found != m_apStacks.end() ? *found : nullptr;
}

// --- What moves them

void CKGrpPushStack::PoseRig(const CKHeroAccess& a_rHero, const CKMatrix& a_rPlace, const gfx::Clip* a_pClip,
                             f32 a_fTime) const
{
    CAnimatedNode* pRig = GetListItem(m_apHeroRigs, a_rHero.GetHeroIndex());
    if (!pRig)
        return;
    pRig->SetModellingMatrix(a_rPlace);
    pRig->SetAnimationNow(a_pClip, a_fTime); // the picture shows the same
    pRig->UpdateWorldMatrix();
    if (!pRig->m_pHierarchy || !a_pClip)
        return;
    gfx::Interpolator& rPose = pRig->m_pHierarchy->m_Own;
    if (rPose.GetClip() != a_pClip)
        rPose.SetClip(a_pClip);
    rPose.SetTime(Confine(a_fTime, 0.0f, a_pClip->m_fDuration));
    pRig->ApplyPose();
}

CKMatrix CKGrpPushStack::GetSpot(Spot a_eSpot, const CKHeroAccess& a_rHero) const
{
    CKMatrix place;
    const u8 slot = a_rHero.GetHeroIndex();
    const CSGHotSpot* pSpot = GetListItem(m_aapSpots[a_eSpot], slot);
    if (!pSpot || !pSpot->GetWorldMatrix(place))
        if (const CAnimatedNode* pRig = GetListItem(m_apHeroRigs, slot))
            place = pRig->GetWorldMatrix();
    return place;
}

const gfx::Clip* CKGrpPushStack::GetRigClip(u32 a_ui32Clip) const
{
    return m_pRigClips ? m_pRigClips->GetEntry(a_ui32Clip) : nullptr;
}

const gfx::Clip* CKGrpPushStack::GetHeroClip(const CKHeroAccess& a_rHero, u32 a_ui32Clip) const
{
    const CAnimationDictionary* pClips = GetListItem(m_apHeroClips, a_rHero.GetHeroIndex());
    return pClips ? pClips->GetEntry(a_ui32Clip) : nullptr;
}

f32 CKGrpPushStack::GetHeroOffset(const CKHeroAccess& a_rHero) const
{
    const u8 slot = a_rHero.GetHeroIndex();
    return slot < m_afHeroHeights.size() ? m_afHeroHeights[slot] : 0.0f;
}

// --- The sign

void CKGrpPushStack::SetIndicator(const CKHkPushStack& a_rStack, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    if (std::exchange(m_pIndicatorStack, &a_rStack) != &a_rStack)
        m_fIndicatorTime = 0.0f;
    m_vIndicatorFrom = a_vFrom;
    m_vIndicatorTo = a_vTo;
    m_bIndicatorWanted = true;
}

// First it hangs over one point, then over the other one.
void CKGrpPushStack::UpdateIndicator(f32 a_fSeconds)
{
    if (!m_pIndicatorNode)
        return;
    const bool bShown = std::exchange(m_bIndicatorWanted, false) && m_fIndicatorPeriod > 0.0f;
    m_pIndicatorNode->SetHidden(!bShown);
    if (!bShown)
    {
        m_fIndicatorTime = -m_fIndicatorPeriod;
        return;
    }
    const f32 before = m_fIndicatorTime;
    m_fIndicatorTime += a_fSeconds;
    if (m_fIndicatorTime >= m_fIndicatorPeriod)
        m_fIndicatorTime = -m_fIndicatorPeriod;
    const bool bAtTarget = m_fIndicatorTime >= 0.0f;
    if (bAtTarget && before < 0.0f && m_pIndicatorFx)
        m_pIndicatorFx->StartBurst(m_vIndicatorTo);

    const f32 swing = std::cos(-k_fPi * m_fIndicatorTime / m_fIndicatorPeriod);
    CKMatrix place;
    MakeFrameFromAt(place, -Pages().m_pSrvCamera->GetCameraDirection(), bAtTarget ? k_vWorldUp : -k_vWorldUp);
    SetMatrixPosition(place, (bAtTarget ? m_vIndicatorTo : m_vIndicatorFrom) +
                                 k_vWorldUp * (swing * m_fIndicatorBob + m_fIndicatorLift));
    m_pIndicatorNode->SetModellingMatrix(place);
    m_pIndicatorNode->ScaleLocal(CKVector3{1.0f, 1.0f, 1.0f} + m_vIndicatorScale * swing);
}
