#include "levelobjects/projectiles/CKSandal.h"

#include "core/CKClass.h"
#include "engine/CKHkBase.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "platform/gfx/Clip.h"
#include "render/CAnimatedNode.h"
#include "render/CAnimationDictionary.h"
#include "render/NodeAlpha.h"

#include <algorithm>

static const CKClassDescriptor<CKSandal> s_Descriptor;

void CKSandal::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fLifetime, m_fFadeTime, m_pEndParticles);
    TransferNodes(a_rIo);
    a_rIo.Fields(m_pAnimations);
}

void CKSandal::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level)
        m_afWeights.assign(m_aProjectiles.size(), 0.0f);
}

bool CKSandal::Launch(const CKProjectileLaunch& a_rLaunch)
{
    constexpr f32 k_fWidest = 0.7f;
    const auto* pOwner = CastTo<CKHkBase>(a_rLaunch.m_pOwner);
    CKProjectile* pThing = pOwner && pOwner->m_pNode ? Begin(a_rLaunch) : nullptr;
    if (!pThing)
        return false;
    const CKVector3 vFacing = pOwner->m_pNode->GetWorldMatrix().at;
    const f32 along = std::clamp(DotVector3(vFacing, a_rLaunch.m_vDirection), -k_fWidest, k_fWidest);
    m_afWeights[pThing->m_ui8Index] = 0.5f + 0.5f * along / k_fWidest;
    pThing->m_pNode->AlignAtAxisWithRight(vFacing, k_vWorldUp);
    SetChildrenAlpha(pThing->m_pNode, 255);
    Animate(*pThing);
    return true;
}

void CKSandal::Animate(const CKProjectile& a_rShot) const
{
    auto* pFigure = CastTo<CAnimatedNode>(a_rShot.m_pNode);
    const gfx::Clip* pFirst = m_pAnimations ? m_pAnimations->GetEntry(0) : nullptr;
    if (!pFigure || !pFirst)
        return;
    const f32 time = std::min(a_rShot.m_fAge, pFirst->m_fDuration);
    pFigure->SetBlendedAnimations(pFirst, m_pAnimations->GetEntry(1), time, time, m_afWeights[a_rShot.m_ui8Index]);
}

void CKSandal::UpdateMotion(CKProjectile& a_rShot, f32 a_fSeconds)
{
    a_rShot.m_fAge += a_fSeconds;
    Animate(a_rShot);
}

void CKSandal::UpdateNode(CKProjectile& a_rShot, f32)
{
    if (m_ui32Flags & k_Fades)
        FadeOut(a_rShot, m_fLifetime, m_fFadeTime);
}

void CKSandal::Remove(CKProjectile& a_rShot)
{
    if (m_ui32Flags & k_EndParticle && m_pEndParticles)
        m_pEndParticles->StartBurst(a_rShot.m_vPosition);
    Stop(a_rShot);
}
