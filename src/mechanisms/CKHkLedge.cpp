#include "mechanisms/CKHkLedge.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKMessages.h"
#include "fx/CKFxBase.h"
#include "fx/CKFxDataBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "input/CKInput.h"
#include "input/CKVibrationData.h"
#include "levelobjects/projectiles/CKProjectileAccessor.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"
#include "render/CGeometry.h"
#include "render/CNode.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "world/CCollisionMeshBase.h"

#include <algorithm>

static const CKClassDescriptor<CKHkLedge> s_Descriptor;

constexpr f32 k_fOpaque = 255.0f;
enum LedgeSound : u32
{
    k_FallSound,
    k_ShakeSound,
};

void CKHkLedge::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fShakeAccel, m_fShakeSpeed, m_fShakeAmplitude, m_fShakeTime, m_fReturnDelay, m_afDebrisOffsets,
                 m_ui8HeroMask, m_pVisual, m_pMesh, m_pSounds, m_pFallFxData, m_pShakeFxData, m_apDebris, m_pVibration,
                 m_pSekens, m_evFell);
}

i32 CKHkLedge::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (!IsShaking() && !m_bFallen)
        m_fShakeTimer = m_fShakeTime;
    return k_Handled;
}

void CKHkLedge::SetEnabled(bool a_bGone)
{
    m_bRemoved = a_bGone;
    m_fReturnClock = a_bGone ? -1.0f : 0.0f;
}

void CKHkLedge::AttachSounds(CNode* a_pNode)
{
    AttachSoundsToNode(m_pSounds, a_pNode);
}

void CKHkLedge::OnLevelRestart()
{
    m_pShakeFx = nullptr; // the restart has taken it back
    if (!IsDormant())
        Reset(m_bRemoved);
}

void CKHkLedge::Activate()
{
    Super::Activate();
    if (m_pNode)
        m_pNode->SetHidden(false);
    Reset(m_bRemoved);
}

void CKHkLedge::Deactivate()
{
    Super::Deactivate();
    CalmDown();
    if (m_pMesh)
        m_pMesh->SetEnabled(false);
}

void CKHkLedge::Reset(bool a_bFallen)
{
    CalmDown();
    m_bFallen = a_bFallen;
    m_fReturnClock = m_bRemoved ? -1.0f : 0.0f;
    m_fOpacity = k_fOpaque;
    if (m_pVisual)
    {
        m_pVisual->SetHidden(a_bFallen);
        m_pVisual->SetPosition({});
        FadeIn(0.0f);
    }
    if (m_pMesh)
        m_pMesh->SetEnabled(!a_bFallen);
}

void CKHkLedge::Update(const CKTimer& a_rTimer)
{
    const f32 time = a_rTimer.FrameTime();
    if (!m_pVisual || !m_pMesh || !a_rTimer.IsRunning())
        return;
    if (m_bFallen)
    {
        ComeBack(time);
        return;
    }
    m_pMesh->UpdateFromNode(); // it may hang from something that moves
    if (m_fOpacity < k_fOpaque)
        FadeIn(time);
    const CKHeroAccess* pHero = FindHeroOn();
    if (pHero && !IsShaking())
    {
        m_Shake.target = -m_fShakeAmplitude;
        m_fShakeTimer = m_fShakeTime;
    }
    if (!pHero && IsShaking() && m_ui32Flags & k_CalmsDown)
        CalmDown();
    if (!IsShaking())
        return;
    SetVibrating(pHero && pHero->IsControlled() ? pHero : nullptr);
    Shake(time);
    if (!IsShaking())
        Fall();
}

void CKHkLedge::ComeBack(f32 a_fTime)
{
    if (m_fReturnDelay == 0.0f || m_fReturnClock < 0.0f)
        return;
    m_fReturnClock += a_fTime;
    if (m_fReturnClock <= m_fReturnDelay)
        return;
    Reset(false);
    m_fOpacity = 0.0f;
    FadeIn(a_fTime);
}

static void SetOpacity(CSGLeaf* a_pNode, u8 a_ui8Alpha)
{
    if (auto* pDrawn = CastTo<CNode>(a_pNode))
        for (CGeometry* pGeometry = pDrawn->m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
            pGeometry->SetAlpha(a_ui8Alpha);
    if (auto* pBranch = CastTo<CSGBranch>(a_pNode))
        for (CSGLeaf* pChild = pBranch->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
            SetOpacity(pChild, a_ui8Alpha);
}

void CKHkLedge::FadeIn(f32 a_fTime)
{
    constexpr f32 k_fPerSecond = 100.0f;
    m_fOpacity = std::min(m_fOpacity + a_fTime * k_fPerSecond, k_fOpaque);
    SetOpacity(m_pVisual, u8(m_fOpacity));
}

const CKHeroAccess* CKHkLedge::FindHeroOn() const
{
    const CKGrpHeroBase* pTeam = CKGrpHeroBase::Get();
    const CKHeroAccess* pOn = nullptr;
    for (u32 slot = pTeam ? pTeam->GetHeroSlotCount() : 0; slot-- > 0;)
    {
        const CKHeroAccess* pHero = m_ui8HeroMask >> slot & 1 ? pTeam->GetHero(slot) : nullptr;
        if (pHero && (pHero->GetHangingObject() == m_pMesh ||
                      (m_ui32Flags & k_FeetCount && pHero->GetStandingObject() == m_pMesh)))
            pOn = pOn && pOn->IsControlled() ? pOn : pHero;
    }
    return pOn;
}

// Up and down, at once the other way at either end.
void CKHkLedge::Shake(f32 a_fTime)
{
    if (!m_pShakeFx)
        m_pShakeFx = TakeEffectAt(m_pShakeFxData, *m_pVisual);
    LoopListSound(m_pSounds, k_ShakeSound);
    m_fShakeTimer -= a_fTime;
    ApproachValueAccelerated(m_Shake, a_fTime);
    if (std::abs(m_Shake.current) >= m_fShakeAmplitude)
    {
        m_Shake.current = std::copysign(m_fShakeAmplitude, m_Shake.current);
        m_Shake.target = -m_Shake.current;
    }
    m_pVisual->SetPosition({0.0f, m_Shake.current, 0.0f});
}

void CKHkLedge::CalmDown()
{
    m_Shake = {.targetSpeed = m_fShakeSpeed, .acceleration = m_fShakeAccel};
    m_fShakeTimer = 0.0f;
    StopListSound(m_pSounds, k_ShakeSound);
    if (m_pShakeFx)
        m_pShakeFx->ReleaseAndStop(this);
    m_pShakeFx = nullptr;
    SetVibrating(nullptr);
    if (m_pVisual)
        m_pVisual->SetPosition({});
}

void CKHkLedge::Fall()
{
    m_pVisual->UpdateWorldMatrix();
    const CKMatrix place = m_pVisual->GetWorldMatrix();
    Reset(true);
    if (CKFxBase* pEffect = m_pNode ? TakeEffectAt(m_pFallFxData, *m_pNode) : nullptr)
        pEffect->Release(this);
    PlayListSound(m_pSounds, k_FallSound);
    for (std::size_t i = 0; i < m_apDebris.size(); ++i)
        if (m_apDebris[i] && m_apDebris[i]->m_pType)
            m_apDebris[i]->m_pType->Launch({.m_vStart = place.position + place.right * m_afDebrisOffsets[i],
                                            .m_vDirection = -k_vWorldUp,
                                            .m_pOwner = this,
                                            .m_pMatrix = &place});
    if (m_pSekens)
        m_pSekens->PlaySekens(0);
    m_evFell.Send(this);
}

void CKHkLedge::SetVibrating(const CKHeroAccess* a_pHero)
{
    if (!m_pVibration || (m_pVibration->m_pOwner && m_pVibration->m_pOwner != this) ||
        (a_pHero != nullptr) == (m_pVibration->m_pOwner == this))
        return;
    if (a_pHero)
    {
        m_pVibration->m_pOwner = this;
        m_pVibration->m_ui8Pad = a_pHero->GetControllingPlayer();
        m_pVibration->m_eMode = CKVibrationData::k_Timed;
        m_pVibration->m_fDuration = 0.5f;
        Pages().m_pInput->StartVibration(*m_pVibration);
        return;
    }
    Pages().m_pInput->StopVibration(this, m_pVibration->m_ui8Key);
    m_pVibration->m_pOwner = nullptr;
}
