#include "showcase/CKGrpShowRing.h"

#include "core/CKClass.h"
#include "core/CKShapes.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

static const CKClassDescriptor<CKGrpShowRing> s_Descriptor;

void CKGrpShowRing::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_Place);
}

bool CKGrpShowRing::IsZoneAlert() const
{
    const auto* pHeroes = CastTo<CKGrpHeroBase>(Pages().m_pGameManager->m_pHeroGroup);
    const CKHeroAccess* pLeader = pHeroes ? pHeroes->GetLeader() : nullptr;
    return pLeader && IsWithinDistanceXZ(pLeader->GetPosition(), m_Place.centre, m_Place.radius);
}
