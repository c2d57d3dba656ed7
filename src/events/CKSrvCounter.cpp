#include "events/CKSrvCounter.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKUpdateOrder.h"
#include "events/CKIntegerCounter.h"
#include "events/CKTimeCounter.h"

static const CKClassDescriptor<CKSrvCounter> s_Descriptor;

CKSrvCounter::CKSrvCounter()
{
    m_ui32Priority = k_ServiceCounters;
    Pages().m_pSrvCounter = this;
}

CKSrvCounter::~CKSrvCounter()
{
    Pages().m_pSrvCounter = nullptr;
}

void CKSrvCounter::Unload()
{
    m_apIntegerCounters.clear();
    m_apTimeCounters.clear();
}

void CKSrvCounter::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apIntegerCounters);
    a_rIo.Counted<u32>(m_apTimeCounters);
    std::erase(m_apIntegerCounters, nullptr); // a damaged file
    std::erase(m_apTimeCounters, nullptr);
}

void CKSrvCounter::OnLevelStart()
{
    for (CKIntegerCounter* pCounter : m_apIntegerCounters)
        pCounter->Reset();
    OnLevelRestart();
}

void CKSrvCounter::OnLevelRestart()
{
    for (CKTimeCounter* pCounter : m_apTimeCounters)
        pCounter->Reset();
}

void CKSrvCounter::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    for (CKTimeCounter* pCounter : m_apTimeCounters)
        if (pCounter->IsRunning())
            pCounter->Add(a_rTimer.FrameTime());
}
