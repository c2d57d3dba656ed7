#include "showcase/CKHkShowLoot.h"

#include "audio/CKSound.h"
#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKTimer.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "render/CNode.h"
#include "world/CKBeaconRef.h"

#include <cmath>

static const CKClassDescriptor<CKHkShowLoot> s_Descriptor;

void CKHkShowLoot::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_pSound, m_ui8Bonus, m_SprungEvents);
    a_rIo.Counted<u32>(m_apPieces);
}

void CKHkShowLoot::OnLevelRestart()
{
    m_aFlights.assign(m_apPieces.size(), {});
    for (CNode* pPiece : m_apPieces)
        if (pPiece)
            pPiece->SetHidden(true);
}

void CKHkShowLoot::Spring(const CKVector3& a_vFrom, u32 a_ui32Count)
{
    constexpr f32 k_fTurn = 2.4f; // from one to the next
    for (std::size_t i = 0; i < m_aFlights.size() && a_ui32Count > 0; ++i)
    {
        Flight& rFlight = m_aFlights[i];
        if (rFlight.m_fTime >= 0.0f || !m_apPieces[i])
            continue;
        const f32 angle = k_fTurn * f32(i);
        rFlight = {.m_vPlace = a_vFrom + k_vWorldUp * 0.6f,
                   .m_vVelocity = {std::sin(angle) * 1.7f, 5.0f + 0.4f * f32(i % 3), std::cos(angle) * 1.7f},
                   .m_fGround = a_vFrom.y + 0.15f,
                   .m_fTime = 0.0f};
        m_apPieces[i]->SetHidden(false);
        --a_ui32Count;
    }
    m_SprungEvents.Send(this);
}

void CKHkShowLoot::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSpin = 400.0f; // degrees a second
    for (std::size_t i = 0; i < m_aFlights.size(); ++i)
    {
        Flight& rFlight = m_aFlights[i];
        if (rFlight.m_fTime < 0.0f)
            continue;
        if (Fly(rFlight, a_rTimer.FrameTime()))
        {
            CKMatrix place;
            RotateMatrixAboutUp(place, k_fSpin * rFlight.m_fTime);
            SetMatrixPosition(place, rFlight.m_vPlace);
            m_apPieces[i]->SetModellingMatrix(place);
            continue;
        }
        rFlight.m_fTime = -1.0f;
        m_apPieces[i]->SetHidden(true);
        if (CKQ4GameManager* pGame = CKQ4GameManager::Get())
            pGame->OnBonusCollected(CKBeaconRef(), nullptr, 0, m_ui8Bonus);
        if (m_pSound)
        {
            m_pSound->SetPosition(rFlight.m_vPlace);
            m_pSound->Play();
        }
    }
}

bool CKHkShowLoot::Fly(Flight& a_rFlight, f32 a_fFrameTime) const
{
    constexpr f32 k_fFree = 1.0f, k_fGravity = 16.0f, k_fBounce = 0.45f, k_fPull = 26.0f, k_fReach = 0.35f;
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKHeroAccess* pTaker = pHeroes ? pHeroes->GetLeader() : nullptr;
    CKVector3 &rvPlace = a_rFlight.m_vPlace, &rvVelocity = a_rFlight.m_vVelocity;
    a_rFlight.m_fTime += a_fFrameTime;
    if (a_rFlight.m_fTime > k_fFree && pTaker)
    {
        const CKVector3 vHand = pTaker->GetPosition() + k_vWorldUp;
        rvPlace = MoveTowards(rvPlace, vHand, k_fPull * (a_rFlight.m_fTime - k_fFree) * a_fFrameTime);
        return DistanceVector3(rvPlace, vHand) > k_fReach;
    }
    const CKVector3 vBefore = rvVelocity;
    rvVelocity.y -= k_fGravity * a_fFrameTime;
    rvPlace += (vBefore + rvVelocity) * (0.5f * a_fFrameTime);
    if (rvPlace.y < a_rFlight.m_fGround)
    {
        rvPlace.y = a_rFlight.m_fGround;
        rvVelocity = {0.5f * rvVelocity.x, -k_fBounce * rvVelocity.y, 0.5f * rvVelocity.z};
    }
    return true;
}
