#include "contests/CKHkCheers.h"

#include "audio/CKSoundList.h"
#include "camera/CKSrvCamera.h"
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
        a_rIo.Fields(m_pContest, m_pPrompt, m_apRockets, m_pSounds);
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
    constexpr f32 k_fPause = 0.35f;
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

// In the picture's upper part, on his own side.
void CKHkCheers::Cheer(u32 a_ui32Player)
{
    constexpr f32 k_fAway = 26.0f, k_fAside = 8.6f, k_fUp = 5.4f, k_fSpread = 2.0f;
    const CKSrvCamera& rCamera = *Pages().m_pSrvCamera;
    const CKVector3 vAhead = rCamera.GetCameraDirection();
    CKVector3 vLeft = CrossVector3(k_vWorldUp, vAhead);
    NormalizeVector3(vLeft);
    const f32 side = a_ui32Player == 0 ? 1.0f : -1.0f;
    if (CParticlesNodeFx* pRocket = m_apRockets[a_ui32Player])
        pRocket->StartBurst(RandAround(rCamera.m_vEye + vAhead * k_fAway + vLeft * (side * k_fAside) +
                                           CrossVector3(vAhead, vLeft) * k_fUp,
                                       {k_fSpread, k_fSpread, k_fSpread}));
    if (m_pSounds && !m_pSounds->m_apSounds.empty())
        PlayListSound(m_pSounds, u32(RandInt()) * u32(m_pSounds->m_apSounds.size()) / (k_i32RandMax + 1));
}
