#include "ui/movie/CKFlashManager.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "ui/movie/CKFlashUI.h"

static const CKClassDescriptor<CKFlashManager> s_Descriptor;

CKFlashManager::CKFlashManager()
{
    Pages().m_pFlashManager = this;
}

CKFlashManager::~CKFlashManager()
{
    Pages().m_pFlashManager = nullptr;
}

void CKFlashManager::Unload()
{
    m_apUIs.clear();
}

void CKFlashManager::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apUIs);
    if (a_rIo.IsReading())
        std::erase(m_apUIs, nullptr);
}

template <class Operation, class... T>
void CKFlashManager::SendToDriven(Operation a_Operation, const T&... a_rArguments)
{
    for (CKFlashUI* pInterface : m_apUIs)
        if (!pInterface->HasFlag(CKFlashUI::k_OwnDriver))
            (pInterface->*a_Operation)(a_rArguments...);
}

void CKFlashManager::UpdateAll(const CKTimer& a_rTimer)
{
    SendToDriven(&CKFlashUI::Update, a_rTimer);
}

void CKFlashManager::RenderAll(const CKTimer& a_rTimer)
{
    SendToDriven(&CKFlashUI::Render, a_rTimer);
}

void CKFlashManager::LayoutAll()
{
    for (CKFlashUI* pInterface : m_apUIs)
        pInterface->Layout();
}

void CKFlashManager::ApplyFontsAll()
{
    for (CKFlashUI* pInterface : m_apUIs)
        pInterface->ApplyFonts();
}

void CKFlashManager::RefreshTextsAll()
{
    for (CKFlashUI* pInterface : m_apUIs)
        pInterface->RefreshTexts();
}

void CKFlashManager::StopAllPlaying()
{
    for (CKFlashUI* pInterface : m_apUIs)
        if (pInterface->IsPlaying())
        {
            pInterface->SetFlag(CKFlashUI::k_Paused, false);
            pInterface->Stop(true);
        }
}
