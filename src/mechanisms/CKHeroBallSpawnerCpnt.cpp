#include "mechanisms/CKHeroBallSpawnerCpnt.h"

#include "core/CKClass.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "mechanisms/CKHkHeroBall.h"
#include "render/CNode.h"

#include <algorithm>
#include <ranges>

static const CKClassDescriptor<CKHeroBallSpawnerCpnt> s_Descriptor;

void CKHeroBallSpawnerCpnt::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u8>(m_ppBalls);
    a_rIo.Fields(m_pReleaseFx, m_pPointFx, m_pIconFxData, m_pPrompt);
    if (a_rIo.IsReading())
        std::erase(m_ppBalls, nullptr);
}

void CKHeroBallSpawnerCpnt::HideBalls()
{
    for (CKHkHeroBall* pBall : m_ppBalls | std::views::reverse)
    {
        pBall->SetHidden(true);
        pBall->SetCarried(false);
    }
}

CKHkHeroBall* CKHeroBallSpawnerCpnt::TakeBall(const CKVector3& a_vPosition, const Life& a_rLife)
{
    const auto free = std::ranges::find_if_not(m_ppBalls | std::views::reverse, &CKHkHeroBall::IsInPlay);
    if (free == m_ppBalls.rend())
        return nullptr;
    CKHkHeroBall& rBall = **free;
    rBall.SetLifeTime(a_rLife.m_fSeconds);
    rBall.m_fStartRadius = a_rLife.m_fStartRadius;
    rBall.m_fEndRadius = a_rLife.m_fEndRadius;
    rBall.m_fLiveRadius = a_rLife.m_fLiveRadius;
    rBall.m_ui32Flags = a_rLife.m_bStartsWithFirstHero ? rBall.m_ui32Flags | CKHkHeroBall::k_AgesOnceControlled
                                                       : rBall.m_ui32Flags & ~CKHkHeroBall::k_AgesOnceControlled;
    rBall.Respawn(&a_vPosition);
    rBall.SetCarried(true);
    rBall.SetMayBeTaken(false);
    return &rBall;
}

bool CKHeroBallSpawnerCpnt::HasFreeBall() const
{
    return !std::ranges::all_of(m_ppBalls, &CKHkHeroBall::IsInPlay);
}

bool CKHeroBallSpawnerCpnt::PopFarthest(const CKVector3& a_vFrom)
{
    constexpr f32 k_fSpared = 0.25f, k_fNear = 10.0f;
    const auto getDistance = [&](const CKHkHeroBall* a_pBall)
    {
        if (!a_pBall->IsInPlay() || a_pBall->IsCarried())
            return 0.0f;
        const bool bSpared = a_pBall->IsDribbled() || (a_pBall->m_pNode && a_pBall->m_pNode->IsInPicture());
        return LengthSquaredVector3(a_pBall->GetPosition() - a_vFrom) * (bSpared ? k_fSpared : 1.0f);
    };
    const auto farthest = std::ranges::max_element(m_ppBalls, {}, getDistance);
    if (farthest == m_ppBalls.end() || getDistance(*farthest) <= k_fNear * k_fNear)
        return false;
    (*farthest)->Pop();
    return true;
}

void CKHeroBallSpawnerCpnt::ShowReleaseFx(const CKVector3& a_vPosition)
{
    if (!m_pReleaseFx)
        return;
    m_pReleaseFx->SetPosition(a_vPosition);
    m_pReleaseFx->SetHidden(false);
    if (auto* pParticles = CastTo<CParticlesNodeFx>(m_pReleaseFx))
        pParticles->StartBurst(a_vPosition);
}
