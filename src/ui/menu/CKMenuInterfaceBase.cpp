// What a screen holds, and how it comes and goes.

#include "ui/menu/CKMenuInterfaceBase.h"

#include "core/CKClass.h"
#include "core/CKClock.h"
#include "core/CKLastFirst.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKCommonGameManager.h"
#include "input/CKInput.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CKInterfaceWidgetBase.h"
#include "ui/widgets/CWidget2dBase.h"

#include <ranges>

static constexpr f32 k_fLockTime = 0.5f; // nobody answers a page that has only just opened

CKMenuInterfaceBase::CKMenuInterfaceBase(CKMenuCounts a_Counts)
    : m_BoundObjects(a_Counts.m_ui32BoundObjects)
    , m_OutMessages(a_Counts.m_ui32OutMessages)
    , m_InMessages(a_Counts.m_ui32InMessages)
    , m_ui8Screen(a_Counts.m_ui8Screen)
    , m_aui8Arrived(a_Counts.m_ui32InMessages)
{
    for (const u32 ui32Markers : a_Counts.m_aui32Markers)
        m_Animations.m_MarkerGroups.emplace_back().m_aMarkers.resize(ui32Markers);
}

void CKMenuBoundObject::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pHotSpot, m_pObject);
}

void CKMenuVideoCue::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pKey, m_pSegment, m_ui32HoldFrame);
}

void CKMenuInterfaceBase::TransferBody(CKBodyIo& a_rIo)
{
    struct NamedObject // for the people who make the screens
    {
        void TransferBody(CKBodyIo& a_rIo) { a_rIo.Fields(m_ui32Id, m_pObject); }

        u32 m_ui32Id = 0;
        CKBaseObject* m_pObject = nullptr;
    };

    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    CKBaseObject* pGameManager = nullptr; // there is only one
    std::vector<NamedObject> aNamedObjects;
    a_rIo.Fields(pGameManager, m_pFlashUI);
    a_rIo.Counted<u32>(aNamedObjects);
    a_rIo.Reversed(m_BoundObjects);
    a_rIo.Fields(m_Animations);
    for (CKFlashObjectBase*& rpMessage : m_OutMessages)
        a_rIo.Fields(rpMessage);
    for (CKFlashMessageIn*& rpMessage : m_InMessages)
        a_rIo.Fields(rpMessage);
    a_rIo.Counted<u32>(m_VideoCues);
    a_rIo.Fields(m_ui32Flags);
    TransferLastFirst<u32>(a_rIo, m_Widgets);
    if (m_Widgets.size() >= k_ui8NoWidget)
    {
        a_rIo.MarkDamaged("has more widgets than a screen can tell apart");
        m_Widgets.clear();
    }
}

void CKMenuInterfaceBase::AfterLoad(CKLoadContext a_eContext)
{
    Super::AfterLoad(a_eContext);
    if (a_eContext == CKLoadContext::Level && m_pFlashUI)
        m_pFlashUI->Rewind(true);
}

void CKMenuInterfaceBase::Unload()
{
    m_Animations.m_NodeAnims.clear();
    m_Animations.m_WidgetAnims.clear();
    m_Animations.m_TimedEffects.clear();
    m_VideoCues.clear();
    m_Widgets.clear();
    m_ui32Flags = 0;
    m_pFlashUI = nullptr;
}

bool CKMenuInterfaceBase::IsLoaded() const
{
    return m_pFlashUI && m_pFlashUI->IsLoaded() && IsA<CKCommonGameManager>(Pages().m_pGameManager);
}

static CKCommonGameManager& GetGame()
{
    return *static_cast<CKCommonGameManager*>(Pages().m_pGameManager);
}

void CKMenuInterfaceBase::Open()
{
    if (!IsLoaded())
        return;
    m_Focus.Lock(k_fLockTime);
    Pages().m_pInput->EnableControlGroup(k_MenuControls, true);
    m_pFlashUI->Start(true);
    ResetLayout();
    const auto hasFocus = [this](std::size_t a_Widget)
    {
        return (GetGame().IsPlayerActive(0) && m_Focus.m_aui8Focus[0] == a_Widget) ||
               (GetGame().IsPlayerActive(1) && m_Focus.m_aui8Focus[1] == a_Widget);
    };
    for (std::size_t i = m_Widgets.size(); i-- > 0;)
        if (m_Widgets[i])
        {
            m_Widgets[i]->Open(hasFocus(i));
            if (hasFocus(i))
                ActivateWidget(static_cast<u8>(i), CKInterfaceWidgetBase::k_Focus);
        }
}

void CKMenuInterfaceBase::Close()
{
    if (m_pFlashUI)
        m_pFlashUI->Stop(true);
    for (CKInterfaceWidgetBase* pWidget : m_Widgets | std::views::reverse)
        if (pWidget)
            pWidget->Close();
    if (auto* pGame = CastTo<CKCommonGameManager>(Pages().m_pGameManager))
        pGame->m_Pointers.Hide();
}

void CKMenuInterfaceBase::ResetLayout()
{
    m_Focus.Reset();
    m_ui32Flags |= k_LaidOut;
    m_ui32Flags &= ~(k_Closing | k_Deaf);
    m_ui8NextScreen = Screen::k_InPlay;
    m_Animations.Reset();
    for (const CKMenuBoundObject& rBound : m_BoundObjects | std::views::reverse)
        if (CWidget2dBase* pWidget = CastTo<CWidget2dBase>(rBound.m_pObject))
            pWidget->Hide();
        else if (CNode* pNode = CastTo<CNode>(rBound.m_pObject))
        {
            pNode->SetHidden(true);
            if (CParticlesNodeFx* pParticles = CastTo<CParticlesNodeFx>(pNode))
                pParticles->SetEmitting(false);
        }
    m_Animations.ResetMarkers();
    m_pSuspendedSegment = nullptr;
}

void CKMenuInterfaceBase::Refresh()
{
    if (!IsLoaded())
        return;
    ResetLayout();
    if (IsActive())
        Step(CKStatePhase::Enter, m_ui8Screen);
}

void CKMenuInterfaceBase::Restart()
{
    if (!IsLoaded())
        return;
    Close();
    ResetLayout();
    if (IsActive())
    {
        Step(CKStatePhase::Leave, m_ui8Screen);
        Step(CKStatePhase::Enter, m_ui8Screen);
    }
}

void CKMenuInterfaceBase::Shutdown()
{
    Close();
    m_Animations.ResetMarkers();
    if (IsActive())
        Step(CKStatePhase::Leave, m_ui8Screen);
    m_ui32Flags &= ~(k_LaidOut | k_Closing | k_Deaf);
}

void CKMenuInterfaceBase::SetActive(bool a_bActive)
{
    m_ui32Flags = a_bActive ? m_ui32Flags | k_Active : m_ui32Flags & ~k_Active;
}

void CKMenuInterfaceBase::Suspend(bool a_bStopVideo)
{
    if (!m_pFlashUI || !m_pFlashUI->IsPlaying())
        return;
    m_pFlashUI->Hold();
    m_pSuspendedSegment = nullptr;
    if (CKVideoPlayerBase* pVideo = a_bStopVideo ? GetGame().GetCurrentVideo() : nullptr)
    {
        m_pSuspendedSegment = pVideo->m_pSegment;
        pVideo->Stop();
    }
}

void CKMenuInterfaceBase::Resume()
{
    if (!m_pFlashUI || !m_pFlashUI->HasFlag(CKFlashUI::k_Held))
        return;
    m_pFlashUI->Unhold();
    const CKVideoPlayerBase* pVideo = GetGame().GetCurrentVideo();
    if (pVideo && !pVideo->IsPlaying() && m_pSuspendedSegment)
        m_pSuspendedSegment->Play();
}

bool CKMenuInterfaceBase::ResumeFlash(bool a_bResume)
{
    if (!m_pFlashUI || !m_pFlashUI->IsPlaying() || m_pFlashUI->HasFlag(CKFlashUI::k_Paused) != a_bResume)
        return false;
    m_pFlashUI->SetFlag(CKFlashUI::k_Paused, !a_bResume);
    m_Animations.CoverMarkers(!a_bResume);
    if (!a_bResume)
        m_pFlashUI->HideHotSpots();
    return true;
}
