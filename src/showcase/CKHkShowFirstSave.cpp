#include "showcase/CKHkShowFirstSave.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKPlayerBase.h"

static const CKClassDescriptor<CKHkShowFirstSave> s_Descriptor;

void CKHkShowFirstSave::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fSeconds = 1.0f; // of play
    CKGameManagerBase& rGame = *Pages().m_pGameManager;
    const f32 time = rGame.GetCurrentPlayer()->m_fPlayTime;
    if (time >= k_fSeconds && time - a_rTimer.FrameTime() < k_fSeconds &&
        rGame.m_SavedGames.m_eDeviceCheckResult != CKSaveResult::Done)
        rGame.m_SavedGames.RequestOptionSave();
}
