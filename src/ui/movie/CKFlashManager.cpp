#include "ui/movie/CKFlashManager.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKFlashManager> s_Descriptor;

CKFlashManager::CKFlashManager()
{
    Pages().m_pFlashManager = this;
}

CKFlashManager::~CKFlashManager()
{
    Pages().m_pFlashManager = nullptr;
}

void CKFlashManager::Unload() {}
void CKFlashManager::TransferBody(CKBodyIo& a_rIo) {}
void CKFlashManager::UpdateAll(const CKTimer& a_rTimer) {}
void CKFlashManager::RenderAll(const CKTimer& a_rTimer) {}
void CKFlashManager::LayoutAll() {}
void CKFlashManager::ApplyFontsAll() {}
void CKFlashManager::RefreshTextsAll() {}
void CKFlashManager::StopAllPlaying() {}
