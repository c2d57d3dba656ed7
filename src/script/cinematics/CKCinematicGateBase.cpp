#include "script/cinematics/CKCinematicGateBase.h"

#include "core/CKClass.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicScene.h"

static const CKClassDescriptor<CKLogicalAnd> s_AndDescriptor;
static const CKClassDescriptor<CKLogicalOr> s_OrDescriptor;
static const CKClassDescriptor<CKStartDoor> s_StartDescriptor;
static const CKClassDescriptor<CKEndDoor> s_EndDescriptor;

void CKCinematicGateBase::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32ArrivalsNeeded, m_ui16FirstStart, m_ui16FirstStop, m_ui16LinkCount, m_ui32Flags, m_pReserved,
                 m_pScene);
    if (!a_rIo.IsReading())
        return;
    m_ui32Arrivals = 0;
    m_ui32Flags &= ~(k_Active | k_Done);
}

void CKCinematicGateBase::Start()
{
    if (m_ui32Arrivals == 0)
        Join();
    ++m_ui32Arrivals;
    if (OpensAtOnce() && IsOpen())
        Finish();
}

void CKCinematicGateBase::Update(const CKTimer&)
{
    if (IsOpen())
        Finish();
}

void CKCinematicGateBase::Finish()
{
    m_ui32Arrivals = 0;
    Leave();
    FireLinks();
}

void CKCinematicGateBase::Abort()
{
    m_ui32Flags &= ~k_Active;
    m_ui32Arrivals = 0;
}

void CKStartDoor::Start()
{
    if (!m_pScene)
        return;
    for (CKCinematicNodeBase* pNode : m_pScene->GetStartLinks(*this))
        if (pNode)
        {
            pNode->Prepare();
            Pages().m_pSrvCinematic->StartNode(*pNode);
        }
}
