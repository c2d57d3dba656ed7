#include "showcase/CKGrpShowRing.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4Player.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKGrpShowRing> s_Descriptor;

void CKGrpShowRing::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Place);
}

void CKGrpShowRing::Update(const CKTimer& a_rTimer)
{
    constexpr u16 k_ui16AllMoves = 0x1FF;
    Super::Update(a_rTimer);
    if (CKQ4GameManager* pGame = CKQ4GameManager::Get(); pGame && IsZoneAlert())
        pGame->GetCurrentPlayer()->m_ui16MovesLearned |= k_ui16AllMoves;
}

bool CKGrpShowRing::IsZoneAlert() const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    const CKHeroAccess* pLeader = pHeroes ? pHeroes->GetLeader() : nullptr;
    return pLeader && IsWithinDistanceXZ(pLeader->GetPosition(), m_Place.centre, m_Place.radius);
}
