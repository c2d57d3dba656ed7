#include "script/CKSrvCinematic.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKUpdateOrder.h"
#include "input/CKInput.h"
#include "render/CKVideoPlayerBase.h"
#include "script/cinematics/CKCinematicGateBase.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKPlayVideoCinematicBloc.h"
#include "script/speech/CKSrvSekensor.h"
#include "ui/CManager2d.h"

#include <algorithm>
#include <cstdio>
#include <utility>

static const CKClassDescriptor<CKSrvCinematic> s_Descriptor;

CKSrvCinematic::CKSrvCinematic()
{
    m_ui32Priority = k_ServiceCinematics;
    Pages().m_pSrvCinematic = this;
}

CKSrvCinematic::~CKSrvCinematic()
{
    Pages().m_pSrvCinematic = nullptr;
}

void CKSrvCinematic::Unload()
{
    m_apScenes.clear();
    m_apListeners.clear();
    m_Letterbox.Unload();
    m_KeptLook = {};
}

void CKSrvCinematic::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Game))
        a_rIo.Unused<u32>(~0u);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Counted<u32>(m_apScenes);
    a_rIo.Fields(m_Letterbox);
    a_rIo.Counted<u32>(m_apListeners);
    if (!a_rIo.IsReading())
        return;
    std::erase(m_apScenes, nullptr);
    // What scenes tell is what starts and stops one.
    std::erase_if(
        m_apListeners, [](const CKBaseObject* a_pListener)
        { return !a_pListener || IsA<CKCinematicScene>(a_pListener) || IsA<CKCinematicNodeBase>(a_pListener); });
}

void CKSrvCinematic::Notify(u32 a_ui32Kind)
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->Notify(a_ui32Kind);
}

void CKSrvCinematic::OnLevelStart()
{
    m_pPlayingVideoBloc = nullptr;
    m_bResolvingConflict = false;
}

// Speech ends first: else the lines that wait would begin, and count as heard.
void CKSrvCinematic::OnRestartBegin()
{
    if (CKSrvSekensor* pSpeech = Pages().m_pSrvSekensor)
        pSpeech->StopAll();
    EndAll();
}

// At once, also those of which only the bars are left.
void CKSrvCinematic::EndAll()
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->Stop(true);
    m_KeptLook = {};
    m_Letterbox.Show({});
}

void CKSrvCinematic::OnSectorUnloaded(u32 a_ui32Sector)
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->OnSectorUnloaded(a_ui32Sector);
}

void CKSrvCinematic::Freeze()
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->PauseNodes();
}

void CKSrvCinematic::Unfreeze()
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->ResumeNodes();
}

void CKSrvCinematic::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    for (CKCinematicScene* pScene : m_apScenes)
        if (pScene->IsPlaying())
            pScene->Update(a_rTimer);
    CKLetterbox::Look look = m_KeptLook;
    for (const CKCinematicScene* pScene : m_apScenes)
        look.Join(pScene->GetFrameLook());
    m_Letterbox.Show(look);
}

bool CKSrvCinematic::StartScene(CKCinematicScene* a_pScene)
{
    if (a_pScene)
        a_pScene->Start();
    return a_pScene && a_pScene->IsPlaying();
}

void CKSrvCinematic::StartNode(CKCinematicNodeBase& a_rNode)
{
    const bool bRuns = a_rNode.IsActive() && !IsA<CKCinematicGateBase>(&a_rNode);
    if (!bRuns && !(a_rNode.m_pScene && a_rNode.m_pScene->IsEnding()))
        FollowLink(a_rNode, &CKCinematicNodeBase::Start);
}

void CKSrvCinematic::StopNode(CKCinematicNodeBase& a_rNode)
{
    FollowLink(a_rNode, &CKCinematicNodeBase::Stop);
}

// Gates and steps that end at once may lead in a circle.
template <class Function>
void CKSrvCinematic::FollowLink(CKCinematicNodeBase& a_rNode, Function a_Function)
{
    constexpr u32 k_ui32LongestChain = 500;
    if (m_ui32ChainDepth == 0)
        m_ui32ChainLength = 0;
    if (++m_ui32ChainLength > k_ui32LongestChain)
    {
        if (!std::exchange(m_bComplained, true))
            std::fprintf(stderr, "the steps of a cinematic scene start and stop each other without an end\n");
        return;
    }
    ++m_ui32ChainDepth;
    (a_rNode.*a_Function)();
    --m_ui32ChainDepth;
}

void CKSrvCinematic::NotifyListeners(CKCinematicScene& a_rScene, Notice a_eNotice)
{
    for (CKBaseObject* pListener : m_apListeners)
        SendMessage(*pListener, a_eNotice, &a_rScene);
}

void CKSrvCinematic::CompleteEndTransitions()
{
    for (CKCinematicScene* pScene : m_apScenes)
        pScene->CompleteEndTransition();
}

bool CKSrvCinematic::HidesHud() const
{
    return std::ranges::any_of(m_apScenes, &CKCinematicScene::HidesHud);
}

bool CKSrvCinematic::ConfirmVideoSkip(CKVideoPlayerBase& a_rPlayer) const
{
    using Box = CFlashMessageBox2d;
    CKInput& rInput = *Pages().m_pInput;
    if (!m_pPlayingVideoBloc || !m_pPlayingVideoBloc->IsItemSkippable() ||
        rInput.GetControl(MenuAction::k_Start, 0).m_ui8State != CKInputCodes::k_ui8Full)
        return false;
    rInput.ClearInputStates(); // the same key pauses the game
    a_rPlayer.Pause();
    const Box::Answer eAnswer = Pages().m_pManager2d->m_pMessageBox->ShowLocMessage(
        Pages().m_pGameManager->GetAltConfirmText(), Box::k_YesNo, Box::k_No);
    if (eAnswer != Box::k_Yes)
        a_rPlayer.Resume();
    return eAnswer == Box::k_Yes;
}

void CKSrvCinematic::SkipVideo()
{
    if (m_pPlayingVideoBloc)
        m_pPlayingVideoBloc->NextItem();
}

void CKSrvCinematic::UpdatePlayingVideo()
{
    if (m_pPlayingVideoBloc)
        m_pPlayingVideoBloc->Update(Pages().m_pClock->GetTimer());
}
