#include "authoring/Beacons.h"

#include "authoring/CKLevelDraft.h"
#include "engine/CKLevel.h"
#include "engine/CKSector.h"
#include "world/CKBeaconKluster.h"
#include "world/CKSrvBeacon.h"

#include <cmath>

CKBeaconRef AddBeacon(CKLevelDraft& a_rLevel, const CKVector3& a_vPlace, f32 a_fHeading)
{
    CKSrvBeacon& rService = *a_rLevel.GetService<CKSrvBeacon>();
    CKBeaconKluster*& rpKluster = a_rLevel.m_pLevel->GetSector(0)->m_pBeaconKlusters;
    if (!rpKluster)
    {
        rpKluster = a_rLevel.New<CKBeaconKluster>();
        rpKluster->m_aKindIndex = {0};
        rpKluster->m_aSets.resize(1);
        rService.m_aKinds = {{.m_ui8Slot = 0}};
        rService.m_aSectors.resize(1);
        rService.m_aSectors[0].m_apKlusters = {rpKluster};
    }
    CKBeaconSet& rSet = rpKluster->m_aSets[0];
    const auto toTenths = [](f32 a_fMetres) { return static_cast<i16>(std::lround(a_fMetres * 10.0f)); };
    const i16 ai16Place[] = {toTenths(a_vPlace.x), toTenths(a_vPlace.y), toTenths(a_vPlace.z),
                             static_cast<u8>(std::lround(a_fHeading * 256.0f / 360.0f))};
    static_assert(sizeof(ai16Place) == CKBeaconSet::k_ui32BeaconSizeInFile);
    const auto* pBytes = reinterpret_cast<const u8*>(ai16Place);
    rSet.m_aBeacons.insert(rSet.m_aBeacons.end(), pBytes, pBytes + sizeof(ai16Place));
    return {0, 0, 0, static_cast<u16>(rSet.m_ui32Count++)};
}
