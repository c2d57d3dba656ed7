#include "showcase/CKHkShowHay.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "events/CKCallbackDescriptor.h"
#include "fx/CKSrvFx.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CKBoundingVolumeBase.h"
#include "render/CNode.h"
#include "world/CKSrvCollision.h"
#include "world/CKVolumeMask.h"

#include <algorithm>

static const CKClassDescriptor<CKHkShowHay> s_Descriptor;

void CKHkShowHay::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pBody, m_pStalks, m_pBlowFx, m_ui32Strength, m_GoneEvents);
}

i32 CKHkShowHay::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsThere)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKHkShowHay::IsThere>();
    return 0;
}

void CKHkShowHay::SetEnabled(bool a_bEnabled)
{
    m_ui32BlowsLeft = a_bEnabled ? std::max(m_ui32Strength, 1u) : 0;
    m_fGone = a_bEnabled ? 0.0f : 1.0f;
    m_fSize = 1.0f;
    SetBodySolid();
    if (!IsDormant())
        Pose();
}

void CKHkShowHay::Activate()
{
    Super::Activate();
    if (!m_pNode)
        return;
    m_Rest = m_pNode->m_Frame.m_Modelling;
    SetBodySolid();
    Pose();
}

void CKHkShowHay::SetBodySolid()
{
    if (!m_pBody)
        return;
    m_pBody->m_ui16VolumeMask = IsThere() ? VolumeMask::k_Solid | VolumeMask::k_Touches : 0;
    Pages().m_pSrvCollision->EnableTargetVolume(m_pBody);
}

void CKHkShowHay::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSecondsToFly = 1.1f;
    if (!m_pNode || m_fGone >= 1.0f || !a_rTimer.IsRunning())
        return;
    const f32 time = a_rTimer.FrameTime();
    if (IsThere())
    {
        FeelBlows(time);
        FeelWhirlwind();
        if (!IsThere())
        {
            SetBodySolid();
            m_GoneEvents.Send(this);
        }
    }
    else
        m_fGone = std::min(m_fGone + time / k_fSecondsToFly, 1.0f);
    if (m_pStalks)
        m_pStalks->SetEmitting(!IsThere() && m_fGone < 0.6f);
    const f32 size = 0.55f + 0.45f * f32(m_ui32BlowsLeft) / f32(std::max(m_ui32Strength, 1u));
    m_fSize = MoveTowards(m_fSize, size, 2.0f * time);
    Pose();
}

void CKHkShowHay::FeelBlows(f32 a_fFrameTime)
{
    for (const CKContactAccessorBase* pContact : Pages().m_pSrvCollision->GetContacts(m_pBody))
    {
        const CKBoundingVolumeBase& rOther = *pContact->GetOther(m_pBody);
        const auto* pHero = CastTo<CKHeroAccess>(rOther.m_pOwner);
        if (!pHero || !pContact->IsActive() || !(rOther.m_ui16VolumeMask & VolumeMask::k_Attacks) ||
            !m_Attackers.Add(&rOther, rOther.m_pOwner) || !IsThere())
            continue;
        --m_ui32BlowsLeft;
        m_vWhirl = m_Rest.position * 2.0f - pHero->GetPosition(); // away from him
        CKSrvFx* pEffects = Pages().m_pSrvFx;
        if (auto* pBlow = pEffects ? pEffects->Take<CKExplosionNodeFx>(m_pBlowFx, this) : nullptr)
        {
            pBlow->SetPosition(pContact->GetPoint(), this);
            pBlow->Start(this);
            pBlow->Release(this);
        }
    }
    m_Attackers.Update(a_fFrameTime);
}

void CKHkShowHay::FeelWhirlwind()
{
    constexpr f32 k_fReach = 3.2f;
    const auto* pTeam = CKGrpHeroBase::Get();
    if (!pTeam)
        return;
    for (const CKHeroAccess* pHero : pTeam->GetControlledHeroes())
        if (pHero->GetAct() == HeroAct::Twister && IsWithinDistanceXZ(pHero->GetPosition(), m_Rest.position, k_fReach))
        {
            m_ui32BlowsLeft = 0;
            m_vWhirl = pHero->GetPosition();
        }
}

// It whirls up, and is scattered on the way.
void CKHkShowHay::Pose()
{
    constexpr f32 k_fTurns = 800.0f, k_fFlight = 3.4f; // degrees, metres
    m_pNode->SetHidden(m_fGone >= 1.0f);
    if (m_fGone >= 1.0f)
        return;
    CKMatrix pose = m_Rest;
    RotateMatrixAboutUp(pose, k_fTurns * m_fGone * m_fGone);
    const f32 size = m_fSize * (1.0f - m_fGone * m_fGone);
    ScaleMatrixAxesXYZ(pose, size, size, size);
    pose.position = MixVector3(m_Rest.position, m_vWhirl, 0.7f * m_fGone) + k_vWorldUp * (k_fFlight * m_fGone);
    m_pNode->SetModellingMatrix(pose);
}
