#include "audio/CKSoundManager.h"
#include "core/CKClassRegistry.h"
#include "core/CKCoreManager.h"
#include "core/CKGameManagerBase.h"
#include "core/CKLoadingManager.h"
#include "core/CKServiceManager.h"
#include "core/CKTrcMessageQueue.h"
#include "core/CKYellowPages.h"
#include "core/CLocManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "ui/CFlashMessageBox2d.h"
#include "ui/CManager2d.h"

namespace
{
constexpr u32 k_ui32PleaseWait = 203; // text of the notice

template <class Function>
void ForEachDevice(Function a_Function)
{
    for (CKManagerBase* pManager :
         std::initializer_list<CKManagerBase*>{Pages().m_pGraphic, Pages().m_pInput, Pages().m_pSoundManager})
        a_Function(*pManager);
}

template <class Function>
void ForEachService(Function a_Function)
{
    u32 ui32Last = Pages().m_pClassRegistry->GetLastClassId(GetCategoryOf(CKSrvBase::k_FullClassId));
    for (u32 i = 0; i <= ui32Last; ++i)
        if (CKSrvBase* pService = Pages().m_pServiceManager->FindService(i))
            a_Function(*pService);
}

// The texts of the whole game and of the level that is played. False: the language isn't there.
bool LoadTexts(u32 a_ui32Language)
{
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    i32 i32Level = Pages().m_pGameManager->m_i32NumCurrentLevel;
    if (rLoading.LoadLocalisation(a_ui32Language, CKLoadContext::GlobalTexts, i32Level) != 1)
        return false;
    if (i32Level >= 0)
        rLoading.LoadLocalisation(a_ui32Language, CKLoadContext::LevelTexts, i32Level);
    return true;
}
} // namespace

void CKCoreManager::SetLanguage(u32 a_ui32Language, u32 a_ui32Value)
{
    CLocManager& rTexts = *Pages().m_pLocManager;
    if (rTexts.m_ui16Language == a_ui32Language)
        return;

    std::atomic<bool>& rSystemMessages = Pages().m_pTrcMessageQueue->m_bEnabled;
    const bool bSystemMessages = rSystemMessages.exchange(false);
    CManager2d* pManager2d = Pages().m_pManager2d;
    CFlashMessageBox2d* pMessageBox = pManager2d ? pManager2d->m_pMessageBox : nullptr;
    if (Pages().m_pGameManager->m_ui32RequestFlags & CKGameManagerBase::k_CheckingSaveDevice)
        pMessageBox = nullptr;
    if (pMessageBox)
        pMessageBox->ShowNotice(k_ui32PleaseWait, true);

    BroadcastLanguageUnloading();
    if (LoadTexts(a_ui32Language))
        rTexts.m_ui16Language = static_cast<u16>(a_ui32Language);
    else
        LoadTexts(rTexts.m_ui16Language);
    BroadcastLanguageLoaded(a_ui32Value);

    if (pMessageBox)
        pMessageBox->Release();
    rSystemMessages = bSystemMessages;
}

void CKCoreManager::BroadcastLanguageUnloading()
{
    ForEachDevice([](CKManagerBase& a_rManager) { a_rManager.OnLanguageUnloading(); });
    Pages().m_pLocManager->OnLanguageUnloading();
    ForEachService([](CKSrvBase& a_rService) { a_rService.OnLanguageUnloading(); });
}

void CKCoreManager::BroadcastLanguageLoaded(u32 a_ui32Value)
{
    ForEachDevice([=](CKManagerBase& a_rManager) { a_rManager.OnLanguageLoaded(a_ui32Value, 0); });
    ForEachService([=](CKSrvBase& a_rService) { a_rService.OnLanguageLoaded(a_ui32Value, 0); });
}
