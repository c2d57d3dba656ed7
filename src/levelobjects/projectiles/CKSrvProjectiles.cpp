#include "levelobjects/projectiles/CKSrvProjectiles.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKUpdateOrder.h"
#include "levelobjects/projectiles/CKProjectileTypeBase.h"

static const CKClassDescriptor<CKSrvProjectiles> s_Descriptor;

CKSrvProjectiles::CKSrvProjectiles()
{
    m_ui32Priority = k_ServiceProjectiles;
    Pages().m_pSrvProjectiles = this;
}

CKSrvProjectiles::~CKSrvProjectiles()
{
    Pages().m_pSrvProjectiles = nullptr;
}

void CKSrvProjectiles::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Counted<u8>(m_apTypes);
}

void CKSrvProjectiles::OnLevelStop()
{
    for (CKProjectileTypeBase* pType : m_apTypes)
        if (pType)
            pType->StopAll();
}

void CKSrvProjectiles::OnSectorUnloaded(u32 a_ui32Sector)
{
    for (CKProjectileTypeBase* pType : m_apTypes)
        if (pType)
            pType->ForgetSector(a_ui32Sector);
}

void CKSrvProjectiles::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    for (CKProjectileTypeBase* pType : m_apTypes)
        if (pType)
            pType->Update(a_rTimer.FrameTime());
}
