#include "mechanisms/CKHkMoss.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "fx/nodes/CFogBoxNodeFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "hero/CKHitRecords.h"
#include "platform/gfx/Emitter.h"
#include "render/CKBoxVolumeBase.h"
#include "render/CSGSectorRoot.h"
#include "world/CKContactAccessorBase.h"
#include "world/CKSrvCollision.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>

static const CKClassDescriptor<CKHkMoss> s_Descriptor;
static const CKClassDescriptor<CKHkQ4Moss> s_Q4Descriptor;

enum MossSound : u32
{
    k_AmbientSound,
    k_TouchSound,
    k_OtherTouchSound,
};

void CKHkMoss::Unload()
{
    Super::Unload();
    m_ppFxNodes.clear();
}

void CKHkMoss::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pWalkMesh, m_pVolume, m_pTouchFx, m_pFogBox, m_pAmbientFx, m_pSounds);
    a_rIo.Counted<u32>(m_ppFxNodes);
    a_rIo.Fields(m_fTouchFxDuration, m_v3VolumeOffset, m_v3VolumeExtent, m_ui8Damage, m_v3Push, m_fNearDist, m_fFarDist,
                 m_vEmitWidths, m_vEmitHeights, m_fBlockHalfRight, m_fBlockHalfAt);
}

void CKHkQ4Moss::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_ui8StoryStage);
}

bool CKHkQ4Moss::IsMossAllowed() const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame && pGame->GetStoryProgress() >= m_ui8StoryStage;
}

i32 CKHkMoss::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pHit = a_ui16Message == k_MsgGetHit ? a_rPayload.GetRecord<CKHitQuery>() : nullptr;
    if (!pHit)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pHit->m_fSpeed = m_v3Push[0];
    pHit->m_fVerticalSpeed = m_v3Push[1];
    pHit->m_fBrakeFactor = m_v3Push[2];
    pHit->m_ui8Damage = pHit->m_pHero && pHit->m_pHero->IsControlled() ? m_ui8Damage : u8(0);
    if (m_pNode)
        pHit->m_vSource = m_pNode->GetWorldPosition();
    return k_Handled;
}

void CKHkMoss::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

// --- There or not

void CKHkMoss::Activate()
{
    Super::Activate();
    SetMossActive(IsMossAllowed());
}

void CKHkMoss::Deactivate()
{
    Super::Deactivate();
    SetMossActive(false);
}

void CKHkMoss::SetMossActive(bool a_bOn)
{
    if (!m_pNode)
        return;
    SetFlags(k_ui32Present, a_bOn);
    m_pNode->SetHidden(!a_bOn);
    m_pNode->UpdateWorldMatrix();
    for (CParticlesNodeFx* pNode : m_ppFxNodes)
        if (pNode)
            pNode->SetEmitting(a_bOn);
    if (m_pAmbientFx)
        m_pAmbientFx->SetEmitting(a_bOn);
    if (m_pTouchFx)
        m_pTouchFx->SetEmitting(false);
    m_fTouchTimer = 0.0f;
    if (m_pFogBox && a_bOn)
        m_pFogBox->PlaceBox(this, m_pNode->GetWorldMatrix());
    else if (m_pFogBox)
        m_pFogBox->RemoveBox(this);
    if (!a_bOn)
        StopListSound(m_pSounds, k_AmbientSound);
    SetVolumeOn(a_bOn);
    BlockPaths(a_bOn);
}

void CKHkMoss::SetVolumeOn(bool a_bOn)
{
    if (!m_pVolume)
        return;
    if (!a_bOn)
    {
        Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
        if (Pages().m_pGlobalSectorRoot)
            Pages().m_pGlobalSectorRoot->AddChild(*m_pVolume);
        return;
    }
    m_pNode->AddChild(*m_pVolume);
    m_pVolume->ResetMatrix();
    m_pVolume->SetPosition(m_v3VolumeOffset);
    m_pVolume->m_fRadius = LengthVector3(m_v3VolumeExtent);
    if (auto* pBox = CastTo<CKBoxVolumeBase>(m_pVolume))
        pBox->m_vHalfExtents = m_v3VolumeExtent;
    Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
}

void CKHkMoss::BlockPaths(bool a_bOn) const
{
    CKSrvPathFinding* pPaths = Pages().m_pSrvPathFinding;
    if (m_fBlockHalfRight == 0.0f || !pPaths)
        return;
    const CKMatrix& rPlace = m_pNode->GetWorldMatrix();
    const CKVector3 vHalf = {std::abs(rPlace.right.x) * m_fBlockHalfRight + std::abs(rPlace.at.x) * m_fBlockHalfAt,
                             0.0f,
                             std::abs(rPlace.right.z) * m_fBlockHalfRight + std::abs(rPlace.at.z) * m_fBlockHalfAt};
    CKPFPosition position = {rPlace.position};
    if (pPaths->LocateNode(position))
        pPaths->MarkCellsInRectangle(position.m_ui16Node, rPlace.position - vHalf, rPlace.position + vHalf, a_bOn);
}

// --- What it feels

void CKHkMoss::Update(const CKTimer& a_rTimer)
{
    if (IsPresent() != IsMossAllowed())
        SetMossActive(!IsPresent());
    else if (IsPresent() && a_rTimer.IsRunning())
    {
        FeelTouches(a_rTimer.FrameTime());
        FollowLeader();
        UpdateAmbience();
    }
}

void CKHkMoss::FeelTouches(f32 a_fTime)
{
    if (m_fTouchTimer > 0.0f && (m_fTouchTimer -= a_fTime) <= 0.0f && m_pTouchFx)
        m_pTouchFx->SetEmitting(false);
    if (m_pVolume)
        for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pVolume))
            PuffAt(pContact->GetPoint(),
                   m_Touchers.Add(pContact->GetOther(m_pVolume), pContact->GetOther(m_pVolume)->m_pOwner));
    if (const CKGrpHeroBase* pTeam = m_pWalkMesh ? CKGrpHeroBase::Get() : nullptr)
        for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
            if (pHero->GetStandingObject() == m_pWalkMesh)
            {
                PuffAt(pHero->GetPosition(), m_Touchers.Add(pHero, pHero));
                m_fTouchTimer = m_fTouchFxDuration;
            }
    m_Touchers.Update(a_fTime);
}

void CKHkMoss::PuffAt(const CKVector3& a_vPoint, bool a_bNew)
{
    const CKSound* pSound = GetListItem(m_pSounds, k_TouchSound);
    const CKSound* pOther = GetListItem(m_pSounds, k_OtherTouchSound);
    if (!(pSound && pSound->IsPlaying()) && !(pOther && pOther->IsPlaying()))
        PlayListSound(m_pSounds, RandInt() > k_i32RandMax / 2 ? k_TouchSound : k_OtherTouchSound);
    if (!m_pTouchFx)
        return;
    if (m_fTouchFxDuration <= 0.0f)
    {
        if (a_bNew)
            m_pTouchFx->StartBurst(a_vPoint);
        return;
    }
    m_pTouchFx->SetPosition(InverseTransformPoint(m_pNode->GetWorldMatrix(), a_vPoint));
    m_pTouchFx->SetEmitting(true);
    if (m_fTouchTimer <= 0.0f)
        m_fTouchTimer = m_fTouchFxDuration;
}

// --- What hangs over it

void CKHkMoss::FollowLeader()
{
    gfx::Emitter* pEmitter = m_pAmbientFx ? m_pAmbientFx->GetEmitter() : nullptr;
    const CKGrpHeroBase* pTeam = pEmitter ? CKGrpHeroBase::Get() : nullptr;
    const CKHeroAccess* pLeader = pTeam ? pTeam->GetLeader() : nullptr;
    if (!pLeader || !(m_fFarDist > m_fNearDist))
        return;
    const f32 distance = DistanceVector3(pLeader->GetPosition(), m_pNode->GetWorldPosition());
    const f32 share = std::clamp((distance - m_fNearDist) / (m_fFarDist - m_fNearDist), 0.0f, 1.0f);
    pEmitter->m_vBox.x = std::lerp(m_vEmitWidths.x, m_vEmitWidths.y, share);
    pEmitter->m_vBox.y = std::lerp(m_vEmitHeights.x, m_vEmitHeights.y, share);
}

void CKHkMoss::UpdateAmbience()
{
    constexpr f32 k_fHeard = 40.0f;
    const CKGrpHeroBase* pTeam = m_pSounds ? CKGrpHeroBase::Get() : nullptr;
    const bool bNear =
        pTeam && std::ranges::any_of(
                     pTeam->GetControlledHeroes(), [this](const CKHeroAccess* a_pHero)
                     { return DistanceVector3(a_pHero->GetPosition(), m_pNode->GetWorldPosition()) < k_fHeard; });
    if (bNear) // until it has a voice
        LoopListSound(m_pSounds, k_AmbientSound);
    else
        StopListSound(m_pSounds, k_AmbientSound);
}
