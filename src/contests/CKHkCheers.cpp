#include "contests/CKHkCheers.h"

#include "audio/CKSoundList.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKTimer.h"
#include "core/CKYellowPages.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "fx/Chance.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "input/CKInput.h"

#include <algorithm>

static const CKClassDescriptor<CKHkCheers> s_Descriptor;

void CKHkCheers::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pContest, m_pPrompt, m_apStars, m_pSounds);
}

i32 CKHkCheers::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    auto* pRequest = a_ui16Message == k_MsgGetPrompt ? a_rPayload.GetRecord<CKPromptRequest>() : nullptr;
    if (!pRequest)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    pRequest->m_pPrompt = m_pPrompt;
    return k_Handled;
}

void CKHkCheers::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fPause = 0.4f;
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    const std::optional<u32> onlooker = Pages().m_pInput->GetOnlooker();
    if (!onlooker || !m_pContest || !rGame.m_EventWay.IsPlaying() || !a_rTimer.IsRunning())
        return;
    if (!m_pContest->HasToldWinner())
        rGame.OfferToOnlooker(*this);
    m_fPause = std::max(m_fPause - a_rTimer.FrameTime(), 0.0f);
    const bool bPressed = Pages().m_pInput->IsOnlookerPressing(GameAction::k_Hit);
    if (std::exchange(m_bPressed, bPressed) || !bPressed || m_fPause > 0.0f)
        return;
    m_fPause = k_fPause;
    Cheer(*onlooker);
}

// On both sides of his friend, who goes on seeing what he does.
void CKHkCheers::Cheer(u32 a_ui32Player)
{
    constexpr f32 k_fAside = 2.3f, k_fUp = 1.6f;
    if (CParticlesNodeFx* pStars = m_apStars[a_ui32Player])
        for (const f32 side : {-k_fAside, k_fAside})
            pStars->StartBurst(m_pContest->m_Heroes.GetPoint(0) + CKVector3{side, k_fUp, 0});
    if (m_pSounds && !m_pSounds->m_apSounds.empty())
        PlayListSound(m_pSounds, u32(RandInt()) * u32(m_pSounds->m_apSounds.size()) / (k_i32RandMax + 1));
}
