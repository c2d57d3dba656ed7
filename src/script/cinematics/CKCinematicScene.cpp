#include "script/cinematics/CKCinematicScene.h"

#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKMessage.h"
#include "core/CKStateRecord.h"
#include "core/CKTimer.h"
#include "engine/CKLevel.h"
#include "events/CKCallbackDescriptor.h"
#include "script/CKSrvCinematic.h"
#include "script/cinematics/CKCinematicBlocBase.h"
#include "script/cinematics/CKCinematicGateBase.h"
#include "script/cinematics/CKCinematicSceneData.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CKCinematicScene> s_Descriptor;

void CKCinematicScene::Unload()
{
    Stop(true);
    m_apLinks.clear();
    m_apActors.clear();
    m_apHeldObjects.clear();
}

void CKCinematicScene::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui16State, m_ui16Options);
    a_rIo.Counted<u32>(m_apActors);
    a_rIo.Counted<u32>(m_apLinks);
    a_rIo.Fields(m_pStartDoor, m_ui8Transitions, m_Colour, m_fBarHeight, m_fStartFadeTime, m_fEndFadeTime,
                 m_fStartSlideTime, m_fEndSlideTime, m_fFullFadeTime, m_ui32Sector, m_StartEvents, m_EndEvents);
    a_rIo.Counted<u32>(m_apHeldObjects);
    a_rIo.Fields(m_pSounds, m_bDrivesCamera, m_fCameraBlendTime);
    if (!a_rIo.IsReading())
        return;
    m_ui16State &= static_cast<u16>(~(k_Playing | k_Played | k_StopIssued));
    m_ui8Transitions &= static_cast<u8>(~(k_Starting | k_Ending));
}

void CKCinematicScene::AfterLoad(CKLoadContext)
{
    constexpr f32 k_fShortest = 0.01f;
    for (f32* pfTime : {&m_fStartFadeTime, &m_fEndFadeTime, &m_fStartSlideTime, &m_fEndSlideTime, &m_fFullFadeTime})
        *pfTime = std::max(k_fShortest, *pfTime);
}

// What has been seen stays so when the level only restarts.
void CKCinematicScene::Notify(u32 a_ui32Kind)
{
    m_ui16State &= static_cast<u16>(~(a_ui32Kind == 0 ? k_Disabled | k_Played : k_Disabled));
}

i32 CKCinematicScene::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message == k_MessageStart)
        Start();
    else if (a_ui16Message == k_MessageStop)
        Stop(false);
    else
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    return k_Handled;
}

i32 CKCinematicScene::ApplyState(const CKStateRecord& a_rState)
{
    if (a_rState.m_ui32Kind != k_ui32DisableState || a_rState.m_ui32Value > 1)
        return 0;
    if (a_rState.m_ui32Value == 0)
        m_ui16State |= k_Disabled;
    else
        m_ui16State &= static_cast<u16>(~k_Disabled);
    return 1;
}

i32 CKCinematicScene::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32IsPlaying)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetBoolCallback<&CKCinematicScene::IsPlaying>();
    return 0;
}

// --- From start to end

bool CKCinematicScene::MayStart() const
{
    if (m_ui16State & k_Once && m_ui16State & (k_Disabled | k_Played))
        return false;
    return !TakesNodes() && (m_ui32Sector == 0 || Pages().m_pLevel->IsSectorLoaded(static_cast<i32>(m_ui32Sector)));
}

void CKCinematicScene::Start()
{
    if (!MayStart())
        return;
    CompleteEndTransition(); // of the run before
    // Later steps take no memory. A link leads to each, but for the door.
    for (auto* papNodes : {&m_apActive, &m_apUpdated, &m_apUsed})
        papNodes->reserve(m_apLinks.size() + 1);
    CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
    m_ui16State |= k_Playing;
    rCinematics.NotifyListeners(*this, CKSrvCinematic::k_Starts);
    for (CKCinematicNodeBase* pNode : m_apLinks)
        if (pNode)
            pNode->m_ui32Flags &= ~CKCinematicNodeBase::k_Done;
    rCinematics.m_Claims.Take(*this);
    BeginStartTransition();
    if (m_pStartDoor)
    {
        m_pStartDoor->Prepare();
        m_pStartDoor->Start();
    }
    m_StartEvents.Send(this);
}

// The one way to an end. What it has taken comes back before anybody hears of it.
void CKCinematicScene::Stop(bool a_bAtOnce)
{
    if (TakesNodes())
    {
        CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
        m_ui8Transitions = static_cast<u8>((m_ui8Transitions & ~k_Starting) | k_Ending);
        m_ui16State |= k_Played;
        m_fTransition = 0.0f;
        if (m_ui16State & k_KeepsBars)
            rCinematics.m_pBarKeeper = this;
        AbortNodes();
        rCinematics.m_Claims.GiveBack(*this);
        const bool bEventsDue = GetFrame() != Frame::FullFade; // else they come with the dark
        rCinematics.NotifyListeners(*this, CKSrvCinematic::k_FreesActors);
        if (bEventsDue)
            m_EndEvents.Send(this);
    }
    if (a_bAtOnce || !HasTransitions())
        CompleteEndTransition();
}

void CKCinematicScene::AbortNodes()
{
    for (CKCinematicNodeBase* pNode : std::exchange(m_apActive, {}))
        if (pNode->IsActive())
            pNode->Abort();
    for (CKCinematicNodeBase* pNode : std::exchange(m_apUsed, {}))
        pNode->OnSceneEnd();
}

void CKCinematicScene::CompleteEndTransition()
{
    if (!IsPlaying() || !IsEnding())
        return;
    CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
    m_fTransition = 1.0f;
    if (rCinematics.m_pBarKeeper == this)
    {
        rCinematics.m_KeptLook = GetFrameLook();
        rCinematics.m_KeptLook.m_fOutside = 0.0f;
    }
    const bool bEventsDue = GetFrame() == Frame::FullFade;
    m_ui16State &= static_cast<u16>(~k_Playing);
    m_ui8Transitions &= static_cast<u8>(~k_Ending);
    if (bEventsDue)
        m_EndEvents.Send(this);
    rCinematics.NotifyListeners(*this, CKSrvCinematic::k_IsOver);
}

void CKCinematicScene::Update(const CKTimer& a_rTimer)
{
    if (m_apActive.empty())
        Stop(false);
    AdvanceTransition(a_rTimer.FrameTime());
    m_apUpdated = m_apActive; // they start and stop each other
    for (CKCinematicNodeBase* pNode : m_apUpdated)
    {
        if (!pNode->IsActive())
            continue;
        if (pNode->HasFlag(CKCinematicNodeBase::k_EndsScene))
            return Stop(false);
        if (pNode->HasFlag(CKCinematicNodeBase::k_Ticked))
            pNode->Update(a_rTimer);
    }
}

void CKCinematicScene::PauseNodes()
{
    for (CKCinematicNodeBase* pNode : std::vector(m_apActive))
        if (pNode->IsActive() && pNode->HasFlag(CKCinematicNodeBase::k_Ticked))
            pNode->Pause();
}

void CKCinematicScene::ResumeNodes()
{
    for (CKCinematicNodeBase* pNode : std::vector(m_apActive))
        if (pNode->IsActive() && pNode->HasFlag(CKCinematicNodeBase::k_Ticked))
            pNode->Resume();
}

void CKCinematicScene::OnSectorUnloaded(u32 a_ui32Sector)
{
    if (m_ui32Sector != 0 && m_ui32Sector == a_ui32Sector)
        return Stop(false);
    for (CKCinematicNodeBase* pNode : std::vector(m_apActive))
        if (pNode->IsActive())
            pNode->OnSectorUnloaded(a_ui32Sector);
}

// --- Bars and fade

// Bars that slide in go on from those of the scene before.
void CKCinematicScene::BeginStartTransition()
{
    CKSrvCinematic& rCinematics = *Pages().m_pSrvCinematic;
    const f32 shown = rCinematics.m_Letterbox.GetShownHeight();
    rCinematics.m_KeptLook = {};
    rCinematics.m_pBarKeeper = nullptr;
    m_fTransition = 0.0f;
    if (!HasTransitions())
        return;
    m_ui8Transitions |= k_Starting;
    if (GetFrame() != Frame::Slide || shown <= 0.0f)
        return;
    m_fTransition = std::min(shown / m_fBarHeight, 1.0f);
    rCinematics.CompleteEndTransitions();
}

CKCinematicScene::Frame CKCinematicScene::GetFrame() const
{
    constexpr u32 k_ui32StartShift = 1;
    constexpr u32 k_ui32EndShift = 3;
    return HasTransitions() ? Frame(m_ui8Transitions >> (IsEnding() ? k_ui32EndShift : k_ui32StartShift) & 3)
                            : Frame::AtOnce;
}

// The whole fade's time is that of going dark and light again.
f32 CKCinematicScene::GetTransitionTime() const
{
    switch (GetFrame())
    {
    case Frame::Fade:
        return IsEnding() ? m_fEndFadeTime : m_fStartFadeTime;
    case Frame::Slide:
        return IsEnding() ? m_fEndSlideTime : m_fStartSlideTime;
    case Frame::FullFade:
        return m_fFullFadeTime * 0.5f;
    default:
        return 0.0f;
    }
}

void CKCinematicScene::AdvanceTransition(f32 a_fSeconds)
{
    if (!(m_ui8Transitions & (k_Starting | k_Ending)))
        return;
    const f32 seconds = GetTransitionTime();
    m_fTransition = seconds > 0.0f ? std::min(m_fTransition + a_fSeconds / seconds, 1.0f) : 1.0f;
    if (m_fTransition < 1.0f)
        return;
    m_ui8Transitions &= static_cast<u8>(~k_Starting);
    CompleteEndTransition();
}

CKLetterbox::Look CKCinematicScene::GetFrameLook() const
{
    if (!IsPlaying() || !HasTransitions())
        return {};
    const f32 coming = m_ui8Transitions & k_Starting ? m_fTransition : IsEnding() ? 1.0f - m_fTransition : 1.0f;
    const Frame eFrame = GetFrame();
    const auto withAlpha = [this](f32 a_fAlpha) {
        return CKColour{m_Colour.r, m_Colour.g, m_Colour.b, static_cast<u8>(255.0f * a_fAlpha)};
    };
    CKLetterbox::Look look;
    look.m_fBarHeight = m_fBarHeight;
    look.m_fOutside = eFrame == Frame::Slide ? (1.0f - coming) * m_fBarHeight : 0.0f;
    look.m_BarColour = withAlpha(eFrame == Frame::Fade ? coming : 1.0f);
    look.m_FadeColour = withAlpha(eFrame == Frame::FullFade ? 1.0f - coming : 0.0f);
    return look;
}

// --- Links and steps

bool CKCinematicScene::HoldsActor(const CKBaseObject& a_rObject) const
{
    return Pages().m_pSrvCinematic->m_Claims.IsHeldBy(*this, a_rObject);
}

static std::span<CKCinematicNodeBase* const> GetRun(const std::vector<CKCinematicNodeBase*>& a_rapLinks,
                                                    std::size_t a_First, std::size_t a_Count)
{
    if (a_First >= a_rapLinks.size())
        return {};
    return std::span(a_rapLinks).subspan(a_First, std::min(a_Count, a_rapLinks.size() - a_First));
}

static u32 CountStartLinks(const CKCinematicNodeBase& a_rNode)
{
    if (a_rNode.m_ui16FirstStart == CKCinematicNodeBase::k_ui16NoLink)
        return 0;
    if (a_rNode.m_ui16FirstStop == CKCinematicNodeBase::k_ui16NoLink)
        return a_rNode.m_ui16LinkCount;
    const i32 i32Starts = a_rNode.m_ui16FirstStop - a_rNode.m_ui16FirstStart;
    return static_cast<u32>(std::clamp(i32Starts, 0, i32{a_rNode.m_ui16LinkCount}));
}

std::span<CKCinematicNodeBase* const> CKCinematicScene::GetStartLinks(const CKCinematicNodeBase& a_rNode) const
{
    return GetRun(m_apLinks, a_rNode.m_ui16FirstStart, CountStartLinks(a_rNode));
}

std::span<CKCinematicNodeBase* const> CKCinematicScene::GetStopLinks(const CKCinematicNodeBase& a_rNode) const
{
    if (a_rNode.m_ui16FirstStop == CKCinematicNodeBase::k_ui16NoLink)
        return {};
    return GetRun(m_apLinks, a_rNode.m_ui16FirstStop, a_rNode.m_ui16LinkCount - CountStartLinks(a_rNode));
}

void CKCinematicScene::AddActiveNode(CKCinematicNodeBase& a_rNode)
{
    if (std::find(m_apActive.begin(), m_apActive.end(), &a_rNode) == m_apActive.end())
        m_apActive.insert(m_apActive.begin(), &a_rNode);
    if (std::ranges::count(m_apUsed, &a_rNode) == 0)
        m_apUsed.push_back(&a_rNode);
}

void CKCinematicScene::RemoveActiveNode(CKCinematicNodeBase& a_rNode)
{
    std::erase(m_apActive, &a_rNode);
}

void CKCinematicScene::StopOthersWithActor(const CKCinematicBlocBase& a_rBloc)
{
    const auto isRival = [&](const CKCinematicNodeBase* a_pNode)
    {
        const auto* pOther = CastTo<CKCinematicBlocBase>(a_pNode);
        return pOther && pOther != &a_rBloc && pOther->IsActive() && pOther->ClaimsActor() && pOther->m_pActor &&
               pOther->m_pActor->m_pObject == a_rBloc.m_pActor->m_pObject &&
               std::ranges::count(GetStartLinks(*pOther), &a_rBloc) == 0;
    };
    // Whoever stops leaves the list, and nobody who claims an actor joins it meanwhile.
    for (auto rival = std::ranges::find_if(m_apActive, isRival); rival != m_apActive.end();
         rival = std::ranges::find_if(m_apActive, isRival))
        static_cast<CKCinematicBlocBase*>(*rival)->Stop();
}
