#include "enemies/CKFightZoneSectorGrpRoot.h"

#include "core/CKClass.h"
#include "core/CKYellowPages.h"
#include "enemies/CKGrpFightZone.h"
#include "engine/CKCoreManager.h"
#include "engine/CKUpdateOrder.h"

static const CKClassDescriptor<CKFightZoneSectorGrpRoot> s_Descriptor;

CKFightZoneSectorGrpRoot::CKFightZoneSectorGrpRoot()
{
    m_ui32Priority = k_GroupEnemies;
}

void CKFightZoneSectorGrpRoot::OnLevelRestart()
{
    for (CKGrpBase* pChild : GetChildGroups())
        if (auto* pZone = CastTo<CKGrpFightZone>(pChild))
            pZone->StopRunning();
    if (!IsDormant())
        SwitchZones(true);
}

void CKFightZoneSectorGrpRoot::SwitchZones(bool a_bOn)
{
    for (CKGrpBase* pChild : GetChildGroups())
        Pages().m_pCoreManager->SetObjectActive(pChild, a_bOn);
}

void CKFightZoneSectorGrpRoot::OnHold()
{
    for (CKGrpBase* pChild : GetChildGroups())
        Pages().m_pCoreManager->SetObjectHeld(*this, pChild, true);
}
