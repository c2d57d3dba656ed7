#include "mechanisms/CKGrpMecaBase.h"

#include "core/CKClass.h"
#include "engine/CKGameManagerBase.h"
#include "mechanisms/CKMecaCpntBase.h"

#include <algorithm>

static const CKClassDescriptor<CKGrpQ4Meca> s_Descriptor;
static const CKClassDescriptor<CKGrpMecaLast> s_LastDescriptor;

CKGrpMecaBase* CKGrpMecaBase::Get()
{
    return Pages().m_pGameManager ? CastTo<CKGrpMecaBase>(Pages().m_pGameManager->m_pMecaGroup) : nullptr;
}

void CKGrpMecaBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u16>(m_apCpnts);
    if (a_rIo.IsReading())
        std::erase(m_apCpnts, nullptr);
}

void CKGrpMecaBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    m_apActiveMecas.clear();
}

void CKGrpMecaBase::Unload()
{
    Super::Unload();
    m_apActiveMecas.clear();
    m_apCpnts.clear();
}

void CKGrpMecaBase::OnLevelStart()
{
    for (CKMecaCpntBase* pCpnt : m_apCpnts)
        pCpnt->OnLevelStart();
}

void CKGrpMecaBase::OnLevelStop()
{
    for (CKMecaCpntBase* pCpnt : m_apCpnts)
        pCpnt->OnLevelStop();
}

void CKGrpMecaBase::Update(const CKTimer& a_rTimer)
{
    for (CKMecaCpntBase* pCpnt : m_apCpnts)
        pCpnt->Update(a_rTimer);
}

void CKGrpMecaBase::AddActiveMeca(CKHkMecaBase* a_pMeca)
{
    if (std::find(m_apActiveMecas.begin(), m_apActiveMecas.end(), a_pMeca) == m_apActiveMecas.end())
        m_apActiveMecas.push_back(a_pMeca);
}

void CKGrpMecaBase::RemoveActiveMeca(CKHkMecaBase* a_pMeca)
{
    std::erase(m_apActiveMecas, a_pMeca);
}
