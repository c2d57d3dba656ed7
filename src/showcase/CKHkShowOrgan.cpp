#include "showcase/CKHkShowOrgan.h"

#include "audio/CKMusicPlayList.h"
#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "audio/CKSrvMusic.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKMessages.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "script/CKSrvCinematic.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSrvSekensor.h"
#include "world/CKSrvPathFinding.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKHkShowOrgan> s_Descriptor;

namespace
{
constexpr f32 k_fBeat = 0.62f, k_fLastNote = 0.95f; // seconds
constexpr f32 k_fBreath = 1.0f;                     // before a verse
constexpr f32 k_fDeepBreath = 2.4f;                 // and before the first one
constexpr f32 k_fPatience = 11.0f;                  // with somebody who hesitates

std::span<CKHeroAccess* const> GetPlayersHeroes()
{
    const auto* pTeam = CKGrpHeroBase::Get();
    return pTeam ? pTeam->GetControlledHeroes() : std::span<CKHeroAccess* const>();
}

CKQ4InGameSoundActivator* GetDisplay()
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    return pGame ? pGame->GetHud<CKQ4InGameSoundActivator>(Display::k_SoundActivator) : nullptr;
}
} // namespace

CKHkShowOrgan::CKHkShowOrgan()
    : m_States(*this,
               []
               {
                   static constexpr CKStateSwitch<CKHkShowOrgan>::Handler k_aStates[] = {
                       &CKHkShowOrgan::Wait, &CKHkShowOrgan::Play, &CKHkShowOrgan::Listen, &CKHkShowOrgan::Pause};
                   return std::span(k_aStates);
               }())
{
}

void CKHkShowOrgan::Key::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_vPlate, m_pPipe, m_pLight, m_apSigns);
}

void CKHkShowOrgan::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fPlateRadius, m_Room, m_pSounds, m_pHush, m_pWish, m_pCall, m_BegunEvents, m_EndedEvents,
                 m_WrongEvents, m_VerseEvents, m_TuneEvents, m_pRightSign, m_pWrongSign, m_pTuneNotice, m_pWrongNotice,
                 m_pVerseWord);
    a_rIo.Counted<u32>(m_aKeys);
    a_rIo.Counted<u32>(m_aui8Tune);
    a_rIo.Counted<u32>(m_aui8Verses);
    a_rIo.Counted<u32>(m_apLamps);
    std::erase_if(m_aui8Tune, [this](u8 a_ui8Key) { return a_ui8Key >= m_aKeys.size(); }); // nobody could play it
}

i32 CKHkShowOrgan::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn && a_ui16Message != k_MsgSwitchOff)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    SetEnabled(a_ui16Message == k_MsgSwitchOn);
    return k_Handled;
}

void CKHkShowOrgan::SetEnabled(bool a_bEnabled)
{
    m_bWanted = a_bEnabled;
    m_ui32Verse = 0;
    m_bHeard = false;
    m_States.SwitchTo(k_Waits);
    LightLamps();
}

void CKHkShowOrgan::OnLevelStart()
{
    m_aStands = {};
    m_ui8Soloist = k_ui8None;
    m_States.SwitchTo(k_Waits);
}

// Its things come with the sector, and stand where they always did.
void CKHkShowOrgan::Activate()
{
    Super::Activate();
    for (Key& rKey : m_aKeys)
    {
        rKey.m_fMoved = 1.0f;
        for (std::size_t i = 0; const CNode* pNode : {rKey.m_pPipe, rKey.m_pLight})
            rKey.m_aRests[i++] = pNode ? pNode->m_Frame.m_Modelling : CKMatrix();
    }
    LightLamps();
    KeepFollowersOff(true);
}

void CKHkShowOrgan::Deactivate()
{
    Super::Deactivate();
    KeepFollowersOff(false);
    m_States.SwitchTo(k_Waits);
}

void CKHkShowOrgan::Update(const CKTimer& a_rTimer)
{
    if (!a_rTimer.IsRunning())
        return;
    if (!Pages().m_pSrvCinematic->HidesHud()) // whoever acts walks over plates without playing
    {
        FeelSteps(a_rTimer.FrameTime());
        m_States.Update(a_rTimer);
    }
    MoveKeys(a_rTimer.FrameTime());
}

// --- States

u8 CKHkShowOrgan::Wait(const CKTimer*, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_bShines = true;
        HideNotes();
        if (Pages().m_pSrvMusic && m_pHush)
            Pages().m_pSrvMusic->ReleasePlayList(m_pHush);
        if (a_ui8Other != k_Waits && a_ui8Other != k_ui8NoState)
            m_EndedEvents.Send(this);
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Waits;
    const u8 ui8Step = std::exchange(m_ui8Step, k_ui8None);
    if (ui8Step != k_ui8None)
        PlayKey(ui8Step);
    if (!m_bWanted || m_aui8Tune.empty())
        return k_Waits;
    if (ui8Step != k_ui8None)
    {
        m_ui8Soloist = m_ui8Player;
        ShowVerse(m_pTuneNotice);
        m_BegunEvents.Send(this);
        return k_Plays;
    }
    if (IsAnybodyThere())
        Pages().m_pSrvSekensor->RequestPlay(m_pWish);
    return k_Waits;
}

u8 CKHkShowOrgan::Play(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        Pages().m_pSrvSekensor->Stop(m_pWish);
        if (m_pHush)
            Pages().m_pSrvMusic->RequestPlayList(m_pHush, CKSrvMusic::k_CrossFade);
        m_ui32Note = 0;
        m_fUntilNext = a_ui8Other == k_Waits ? k_fDeepBreath : k_fBreath;
        m_bShines = false;
        ShowNotes();
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Plays;
    if (!IsAnybodyThere())
        return k_Waits;
    if (m_bHeard && m_ui8Step == m_aui8Tune[0] && !IsBystander()) // he knows it already
        return k_Listens;
    m_ui8Step = k_ui8None;
    m_fUntilNext -= a_pTimer->FrameTime();
    if (m_fUntilNext > 0.0f)
        return k_Plays;
    if (m_ui32Note == GetVerseLength())
        return k_Listens;
    PlayKey(m_aui8Tune[m_ui32Note]);
    ShowProgress();
    m_fUntilNext += ++m_ui32Note == GetVerseLength() ? k_fLastNote : k_fBeat;
    return k_Plays;
}

u8 CKHkShowOrgan::Listen(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
    {
        m_ui32Note = 0;
        m_fUntilNext = k_fPatience;
        m_bHeard = m_bShines = true;
        ShowProgress();
        if (m_ui8Step == k_ui8None)
            Pages().m_pSrvSekensor->RequestPlay(m_pCall);
    }
    if (a_ePhase != CKStatePhase::Update)
        return k_Listens;
    if (!IsAnybodyThere())
        return k_Waits;
    m_fUntilNext -= a_pTimer->FrameTime();
    const u8 ui8Step = std::exchange(m_ui8Step, k_ui8None);
    if (ui8Step != k_ui8None)
        return Judge(ui8Step);
    if (m_fUntilNext < k_fPatience - k_fBeat && TakeWaitingPlayer())
        return Judge(m_aui8Tune[m_ui32Note]);
    return m_fUntilNext <= 0.0f ? k_Plays : k_Listens;
}

u8 CKHkShowOrgan::Pause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Enter)
        m_bShines = false;
    if (a_ePhase != CKStatePhase::Update)
        return k_Pauses;
    m_ui8Step = k_ui8None;
    m_fUntilNext -= a_pTimer->FrameTime();
    return m_fUntilNext <= 0.0f ? k_Plays : k_Pauses;
}

u8 CKHkShowOrgan::Judge(u8 a_ui8Key)
{
    constexpr f32 k_fJoy = 2.2f;
    m_fUntilNext = k_fPatience;
    if (a_ui8Key != m_aui8Tune[m_ui32Note])
    {
        const bool bBrushed = m_ui32Note > 0 && a_ui8Key == m_aui8Tune[m_ui32Note - 1]; // he is leaving that plate
        return bBrushed || IsReady(a_ui8Key) ? u8(k_Listens) : Refuse(a_ui8Key);
    }
    m_ui8Soloist = m_ui8Player;
    PlayKey(a_ui8Key);
    BurstOver(m_pRightSign, a_ui8Key);
    ++m_ui32Note;
    ShowProgress();
    if (m_ui32Note < GetVerseLength())
        return k_Listens;
    PlaySound(k_RightSound);
    ++m_ui32Verse;
    m_bHeard = false;
    LightLamps();
    m_fUntilNext = k_fJoy;
    if (m_ui32Verse < m_aui8Verses.size())
    {
        ShowVerse(m_pTuneNotice);
        m_VerseEvents.Send(this);
        return k_Pauses;
    }
    m_bWanted = false;
    m_TuneEvents.Send(this);
    return k_Waits;
}

u8 CKHkShowOrgan::Refuse(u8 a_ui8Key)
{
    constexpr f32 k_fLaugh = 2.4f;
    m_aKeys[a_ui8Key].m_fMoved = 0.0f;
    m_aKeys[a_ui8Key].m_bRattles = true;
    BurstOver(m_pWrongSign, a_ui8Key);
    if (IsBystander())
    {
        PlaySound(k_SlipSound);
        return k_Listens;
    }
    PlaySound(k_WrongSound);
    m_fUntilNext = k_fLaugh;
    if (CKQ4InGameSoundActivator* pDisplay = GetDisplay())
        pDisplay->ShowEnd();
    ShowVerse(m_pWrongNotice);
    m_WrongEvents.Send(this);
    return k_Pauses;
}

// --- Heroes

void CKHkShowOrgan::FeelSteps(f32 a_fSeconds)
{
    constexpr f32 k_fRuns = 2.5f;    // metres per second
    constexpr f32 k_fMiddle = 0.75f; // of a plate: on its rim he may be on his way
    const std::span<CKHeroAccess* const> apHeroes = GetPlayersHeroes();
    for (std::size_t i = 0; i < std::min(apHeroes.size(), m_aStands.size()); ++i)
    {
        Stand& rStand = m_aStands[i];
        const u8 ui8Plate = FindPlate(*apHeroes[i]);
        if (ui8Plate != rStand.m_ui8Plate)
            rStand = {ui8Plate};
        else if (ui8Plate != k_ui8None && apHeroes[i]->GetSpeed() < k_fRuns &&
                 IsWithinDistanceXZ(apHeroes[i]->GetPosition(), m_aKeys[ui8Plate].m_vPlate, k_fMiddle * m_fPlateRadius))
            rStand.m_fSeconds += a_fSeconds;
        if (ui8Plate == k_ui8None || rStand.m_bHeard || m_ui8Step != k_ui8None || !IsMeant(rStand))
            continue; // two steps in one frame are heard one after the other
        rStand.m_bHeard = true;
        m_ui8Step = ui8Plate;
        m_ui8Player = u8(i);
    }
}

bool CKHkShowOrgan::IsMeant(const Stand& a_rStand) const
{
    constexpr f32 k_fMeans = 0.25f; // seconds
    const bool bRight = m_States.m_ui8Current == k_Listens && a_rStand.m_ui8Plate == m_aui8Tune[m_ui32Note];
    return bRight || !m_bWanted || a_rStand.m_fSeconds >= k_fMeans;
}

// Whoever stands ready on the next note's plate needn't step off it first.
bool CKHkShowOrgan::TakeWaitingPlayer()
{
    const std::size_t players = std::min(GetPlayersHeroes().size(), m_aStands.size()); // who has left stands nowhere
    for (u8 i = 0; i < players; ++i)
        if (m_aStands[i].m_ui8Plate == m_aui8Tune[m_ui32Note] && (m_ui32Note == 0 || i != m_ui8Soloist))
        {
            m_ui8Player = i;
            return true;
        }
    return false;
}

u8 CKHkShowOrgan::FindPlate(const CKHeroAccess& a_rHero) const
{
    const auto isOn = [&](const CKVector3& a_vPlate)
    { return IsWithinDistanceXZ(a_rHero.GetPosition(), a_vPlate, m_fPlateRadius); };
    if (a_rHero.IsInAir() || !IsInRoom(a_rHero))
        return k_ui8None;
    const auto key = std::ranges::find_if(m_aKeys, isOn, &Key::m_vPlate);
    return key != m_aKeys.end() ? u8(key - m_aKeys.begin()) : k_ui8None;
}

bool CKHkShowOrgan::IsAnybodyThere() const
{
    return std::ranges::any_of(GetPlayersHeroes(), [this](const CKHeroAccess* a_pHero) { return IsInRoom(*a_pHero); });
}

bool CKHkShowOrgan::IsInRoom(const CKHeroAccess& a_rHero) const
{
    return IsWithinDistanceXZ(a_rHero.GetPosition(), m_Room.centre, m_Room.radius);
}

// Of two players, who hasn't played the last note may just be in the way.
bool CKHkShowOrgan::IsBystander() const
{
    const std::span<CKHeroAccess* const> apHeroes = GetPlayersHeroes();
    return m_ui8Player != m_ui8Soloist && m_ui8Soloist < apHeroes.size() && IsInRoom(*apHeroes[m_ui8Soloist]);
}

// For a note that comes later, while the other player plays.
bool CKHkShowOrgan::IsReady(u8 a_ui8Key) const
{
    const auto rest = std::span(m_aui8Tune).first(GetVerseLength()).subspan(m_ui32Note);
    const bool bTwo = std::ranges::count_if(GetPlayersHeroes(), [this](auto* a_p) { return IsInRoom(*a_p); }) > 1;
    return bTwo && (m_ui32Note == 0 || IsBystander()) && std::ranges::find(rest, a_ui8Key) != rest.end();
}

void CKHkShowOrgan::KeepFollowersOff(bool a_bOn) const
{
    constexpr f32 k_fMargin = 0.4f; // metres: they stand anywhere on a free cell
    const CKSrvPathFinding* pGraph = Pages().m_pSrvPathFinding;
    for (const Key& rKey : m_aKeys)
    {
        CKPFPosition place = {rKey.m_vPlate};
        if (pGraph && pGraph->LocateNode(place))
            pGraph->GetNode(place.m_ui16Node)
                ->m_Area.MarkCellsInCircle(rKey.m_vPlate, m_fPlateRadius + k_fMargin, a_bOn);
    }
}

// --- What is heard and seen

u32 CKHkShowOrgan::GetVerseLength() const
{
    const std::size_t length = m_ui32Verse < m_aui8Verses.size() ? m_aui8Verses[m_ui32Verse] : m_aui8Tune.size();
    return u32(std::clamp<std::size_t>(length, 1, m_aui8Tune.size()));
}

void CKHkShowOrgan::PlayKey(u8 a_ui8Key)
{
    Key& rKey = m_aKeys[a_ui8Key];
    rKey.m_fMoved = 0.0f;
    rKey.m_bRattles = false;
    for (CParticlesNodeFx* pSign : rKey.m_apSigns)
        if (pSign)
            pSign->StartBurst();
    PlaySound(k_FirstNote + a_ui8Key);
}

void CKHkShowOrgan::PlaySound(std::size_t a_Sound) const
{
    if (CKSound* pSound = GetListItem(m_pSounds, a_Sound))
    {
        pSound->SetPosition(m_Room.centre);
        pSound->Play();
    }
}

void CKHkShowOrgan::BurstOver(CParticlesNodeFx* a_pSign, u8 a_ui8Key) const
{
    constexpr f32 k_fHeight = 2.15f; // metres: above whoever stands there
    if (a_pSign)
        a_pSign->StartBurst(m_aKeys[a_ui8Key].m_vPlate + k_vWorldUp * k_fHeight);
}

// A plate shines while it sounds, whatever the others do.
void CKHkShowOrgan::MoveKeys(f32 a_fFrameTime)
{
    constexpr f32 k_fHop = 0.4f, k_fRattle = 1.4f;     // seconds
    constexpr f32 k_fHeight = 0.24f, k_fAside = 0.07f; // metres
    constexpr f32 k_fJolts = 9.0f;
    for (Key& rKey : m_aKeys)
    {
        const bool bMoves = rKey.m_fMoved < 1.0f;
        if (rKey.m_pLight)
            rKey.m_pLight->SetHidden(!m_bShines && !bMoves);
        if (!bMoves)
            continue;
        rKey.m_fMoved = std::min(rKey.m_fMoved + a_fFrameTime / (rKey.m_bRattles ? k_fRattle : k_fHop), 1.0f);
        const f32 jolt = k_fAside * (1.0f - rKey.m_fMoved) * std::sin(k_fTwoPi * k_fJolts * rKey.m_fMoved);
        const f32 hop = k_fHeight * std::sin(k_fPi * rKey.m_fMoved);
        for (std::size_t i = 0; CNode * pNode : {rKey.m_pPipe, rKey.m_pLight})
        {
            CKMatrix pose = rKey.m_aRests[i++];
            if (rKey.m_bRattles)
                pose.position += pose.right * jolt;
            else if (pNode == rKey.m_pPipe)
                pose.position += k_vWorldUp * hop;
            if (pNode)
                pNode->SetModellingMatrix(pose);
        }
    }
}

void CKHkShowOrgan::LightLamps() const
{
    for (std::size_t i = 0; i < m_apLamps.size(); ++i)
        if (m_apLamps[i])
            m_apLamps[i]->SetEmitting(!m_bWanted || i % std::max<std::size_t>(m_aui8Verses.size(), 1) < m_ui32Verse);
}

void CKHkShowOrgan::ShowVerse(const CKLocText* a_pTitle) const
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    auto* pCentre = pGame ? pGame->GetHud<CKQ4InGameInterfaceCenter>(Display::k_Centre) : nullptr;
    if (!pCentre || !m_pVerseWord)
        return;
    const std::string sNumber = " " + std::to_string(m_ui32Verse + 1) + "/" + std::to_string(m_aui8Verses.size());
    pCentre->ShowNotice(a_pTitle, m_pVerseWord->GetText() + std::u16string(sNumber.begin(), sNumber.end()));
}

// Who can't hear them sees them.
void CKHkShowOrgan::ShowNotes()
{
    CKQ4InGameSoundActivator* pDisplay = GetDisplay();
    m_bShowsNotes = pDisplay;
    if (pDisplay)
        pDisplay->SetNoteSequence(std::span(m_aui8Tune).first(GetVerseLength()));
}

void CKHkShowOrgan::ShowProgress()
{
    if (CKQ4InGameSoundActivator* pDisplay = GetDisplay())
        pDisplay->SetNoteProgress(m_ui32Note);
}

void CKHkShowOrgan::HideNotes()
{
    if (std::exchange(m_bShowsNotes, false))
        if (CKQ4InGameSoundActivator* pDisplay = GetDisplay())
            pDisplay->Hide();
}
