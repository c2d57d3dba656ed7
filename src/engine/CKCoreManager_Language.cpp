#include "audio/CKSoundManager.h"
#include "core/CKYellowPages.h"
#include "engine/CKCoreManager.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKMessageBoxBase.h"
#include "engine/CKServiceManager.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/CLocManager.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "render/CManager2dBase.h"

namespace
{
constexpr u32 k_ui32PleaseWait = 203; // text of the notice

std::array<CKManagerBase*, 3> GetDevices()
{
    return {Pages().m_pGraphic, Pages().m_pInput, Pages().m_pSoundManager};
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

bool AreTextsDamaged(u32 a_ui32Language)
{
    CKLoadingManager& rLoading = *Pages().m_pLoadingManager;
    const i32 i32Level = Pages().m_pGameManager->m_i32NumCurrentLevel;
    return rLoading.AreTextsDamaged(GetTextFileName(a_ui32Language)) ||
           (i32Level >= 0 && rLoading.AreTextsDamaged(GetTextFileName(a_ui32Language, i32Level)));
}
} // namespace

void CKCoreManager::SetLanguage(u32 a_ui32Language, u32 a_ui32Value)
{
    CLocManager& rTexts = *Pages().m_pLocManager;
    if (rTexts.m_ui16Language == a_ui32Language || AreTextsDamaged(a_ui32Language))
        return;

    std::atomic<bool>& rSystemMessages = Pages().m_pTrcMessageQueue->m_bEnabled;
    const bool bSystemMessages = rSystemMessages.exchange(false);
    const CManager2dBase* pManager2d = CManager2dBase::Get();
    CKMessageBoxBase* pMessageBox = pManager2d ? pManager2d->GetMessageBox() : nullptr;
    if (Pages().m_pGameManager->m_SavedGames.m_bCheckingDevice)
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
    for (CKManagerBase* pDevice : GetDevices())
        pDevice->OnLanguageUnloading();
    Pages().m_pLocManager->OnLanguageUnloading();
    for (CKSrvBase* pService : Pages().m_pServiceManager->GetServices())
        pService->OnLanguageUnloading();
}

void CKCoreManager::BroadcastLanguageLoaded(u32 a_ui32Value)
{
    for (CKManagerBase* pDevice : GetDevices())
        pDevice->OnLanguageLoaded(a_ui32Value, 0);
    for (CKSrvBase* pService : Pages().m_pServiceManager->GetServices())
        pService->OnLanguageLoaded(a_ui32Value, 0);
}
