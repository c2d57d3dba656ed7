#include "levelobjects/guides/CKHkQ4PassManager.h"

#include "core/CKClass.h"
#include "events/CKDetectorBase.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

static const CKClassDescriptor<CKHkQ4PassManager> s_Descriptor;

void CKHkQ4PassManager::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u8>(m_apZones);
}

void CKHkQ4PassManager::OnLevelStart()
{
    Super::OnLevelStart();
    if (auto* pTeam = CastTo<CKGrpQ4Hero>(CKGrpHeroBase::Get()))
        pTeam->SetRegisteredObject(this);
}

bool CKHkQ4PassManager::IsInZone(const CKHeroAccess& a_rHero) const
{
    const CKVector3 vPlace = a_rHero.GetPosition();
    return std::ranges::any_of(m_apZones,
                               [&](const CKDetectorBase* pZone) { return pZone && pZone->Contains(vPlace); });
}
