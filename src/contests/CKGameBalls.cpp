#include "contests/CKGameBalls.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "render/CKDynamicBoundingSphere.h"
#include "render/CKOBB.h"
#include "world/CKSrvCollision.h"

#include <algorithm>

static const CKClassDescriptor<CKHkFrogBall> s_FrogDescriptor;
static const CKClassDescriptor<CKHkCrapombeBall> s_SquibDescriptor;

static constexpr f32 k_fForEver = std::numeric_limits<f32>::max();

void CKBallPool::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pBox, m_vMiddle, m_vHalf);
}

bool CKBallPool::Contains(const CKVector3& a_vPoint) const
{
    const CKMatrix axes = m_pBox ? m_pBox->GetWorldMatrix() : CKMatrix();
    const CKVector3 v = a_vPoint - m_vMiddle;
    return std::abs(DotVector3(v, axes.up)) <= m_vHalf.y && std::abs(DotVector3(v, axes.right)) <= m_vHalf.x &&
           std::abs(DotVector3(v, axes.at)) <= m_vHalf.z;
}

// --- Both can be hit as long as they are in play

void CKHkFrogBall::Respawn(const CKVector3* a_pPosition)
{
    Super::Respawn(a_pPosition);
    Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
}

void CKHkFrogBall::SetHidden(bool a_bHidden)
{
    Super::SetHidden(a_bHidden);
    Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
}

void CKHkCrapombeBall::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_fFuseTime, m_fBlinkThreshold);
    a_rIo.Unused(1.0f);
    a_rIo.Fields(m_bExploded, m_vExplosionPos);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBeepSounds);
}

void CKHkCrapombeBall::Activate()
{
    Super::Activate();
    m_bExploded = false;
    m_vExplosionPos = {};
    m_fBlinkTimer = 0.0f;
}

void CKHkCrapombeBall::SetLifeTime(f32 a_fSeconds)
{
    Super::SetLifeTime(a_fSeconds);
    SetTimer(a_fSeconds);
}

void CKHkCrapombeBall::Respawn(const CKVector3* a_pPosition)
{
    Super::SetLifeTime(k_fForEver);
    Super::Respawn(a_pPosition);
    m_bExploded = false;
    m_vExplosionPos = {};
    m_fBlinkTimer = 0.0f;
    Pages().m_pSrvCollision->EnableTargetVolume(m_pVolume);
}

void CKHkCrapombeBall::SetHidden(bool a_bHidden)
{
    m_vExplosionPos = GetPosition();
    Super::SetHidden(a_bHidden);
    Pages().m_pSrvCollision->DisableTargetVolume(m_pVolume);
    if (m_pShellFx)
        m_pShellFx->SetEmitting(false);
}

void CKHkCrapombeBall::SetBlinkRate(f32 a_fRate, f32 a_fStep)
{
    m_fBlinkRate = a_fRate;
    m_fBlinkRateStep = a_fStep;
}

void CKHkCrapombeBall::Disarm()
{
    m_fFuseTime = k_fForEver;
    SetLifeTime(k_fForEver);
}

void CKHkCrapombeBall::Update(const CKTimer& a_rTimer)
{
    if (!IsInPlay())
        return;
    Super::Update(a_rTimer);
    if (GetTimer() <= 0.0f)
    {
        m_bExploded = true;
        if (CKSound* pBang = GetListItem(m_pSounds, k_BangSound))
            pBang->SetPosition(m_vExplosionPos);
        PlayListSound(m_pSounds, k_BangSound);
    }
    else if (GetTimer() > m_fFuseTime)
    {
        if (IsOnGround())
            SetLifeTime(m_fFuseTime);
    }
    else if (GetTimer() < m_fBlinkThreshold)
        Blink(a_rTimer.FrameTime());
}

void CKHkCrapombeBall::Blink(f32 a_fSeconds)
{
    m_fBlinkTimer += a_fSeconds;
    if (m_fBlinkTimer * m_fBlinkRate < 1.0f)
        return;
    m_fBlinkTimer = 0.0f;
    m_fBlinkRate += m_fBlinkRateStep;
    if (!m_pShellFx)
        return;
    m_pShellFx->StartBurst(GetPosition());
    PlayListSound(m_pBeepSounds, 0);
}
