#include "contests/CKHkVarnithGameMusicalFight.h"

#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "events/CKCallbackDescriptor.h"
#include "game/CKQ4GameManager.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"
#include "script/speech/CKSekensLauncherCpnt.h"

#include <algorithm>

static const CKClassDescriptor<CKHkVarnithGameMusicalFight> s_Descriptor;

namespace
{
enum Category : u32 // of results
{
    k_Difficulty,
    k_RoundsWon,
    k_RightNotes,
    k_LongestRun,
    k_Time,
    k_WholeTunes,
};
} // namespace

CKHkVarnithGameMusicalFight::CKHkVarnithGameMusicalFight() : CKClass(k_Music)
{
    m_Heroes.m_bOwnMoves = true;
}

void CKHkVarnithGameMusicalFight::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_vStage, m_fTimeLimit);
    a_rIo.Unused<u32>();
    a_rIo.Fields(m_avSpots, m_aRows, m_apOrgans, m_ui16MelodyPoints, m_Over, m_aOutcomes, m_Prepared, m_BothFallen,
                 m_Voice.m_pLauncher);
}

i32 CKHkVarnithGameMusicalFight::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    if (a_ui32Kind != 0 || a_rDescriptor.m_ui32Number != k_ui32MelodyNumber)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    a_rDescriptor.SetIntCallback<&CKHkVarnithGameMusicalFight::GetMelody>();
    return 0;
}

// --- An attempt

void CKHkVarnithGameMusicalFight::OnLevelStart()
{
    m_bChosen = false;
    Super::OnLevelStart();
}

// The melody is known before the opening scene, which may ask for it, and take the heroes.
void CKHkVarnithGameMusicalFight::SetUp()
{
    Gather();
    if (!std::exchange(m_bChosen, true))
        ChooseMelody();
}

void CKHkVarnithGameMusicalFight::Gather()
{
    m_bRunning = m_bCompleted = false;
    m_Computer.End();
    StopOrgans();
    m_Heroes.SetFree(false);
    m_Heroes.ReturnToStart();
    CKGrpHeroBase::Get()->SetAutoFocusDisabled(*this, true); // the level's view shows the stage, whoever has fallen
}

void CKHkVarnithGameMusicalFight::Prepare()
{
    Gather();
    m_aMusicians = {};
    StartCountdown();
    for (const u32 player : {0, 1})
    {
        m_Heroes.Get(player)->SetInvulnerable(*this, true);
        Game().ShowPlayerScore(player, true);
        ShowNotes(player);
    }
    m_Prepared.Send(this);
}

// Another one than last time, if there is one.
void CKHkVarnithGameMusicalFight::ChooseMelody()
{
    std::size_t melodies = m_apOrgans[0] ? m_apOrgans[0]->m_aMelodies.size() : 0;
    if (m_apOrgans[1])
        melodies = std::min(melodies, m_apOrgans[1]->m_aMelodies.size());
    if (melodies == 0)
        return;
    const bool bOther = m_ui8Melody < melodies && melodies > 1;
    const std::size_t drawn = std::size_t(RandInt()) * (melodies - (bOther ? 1 : 0)) / (k_i32RandMax + 1);
    m_ui8Melody = u8(bOther && drawn >= m_ui8Melody ? drawn + 1 : drawn);
    for (CKHkQ4SoundActivator* pOrgan : m_apOrgans)
        if (pOrgan)
        {
            pOrgan->SetMelody(m_ui8Melody);
            pOrgan->m_fInputTime = m_fTimeLimit;
        }
}

void CKHkVarnithGameMusicalFight::Begin()
{
    m_bRunning = true;
    Game().StartEventTimer(m_fTimeLimit);
    m_Heroes.SetFree(true);
    const CKMusicOpponent::Row& rRow = GetRow(m_aRows);
    for (const u32 player : {0, 1})
    {
        CKHeroAccess* pHero = m_Heroes.Get(player);
        if (!pHero || !m_apOrgans[player])
            continue;
        pHero->SetInvulnerable(*this, true); // whoever was set free has lost it
        m_apOrgans[player]->StartSequence(this, pHero);
        m_apOrgans[player]->m_ui8MissPenalty = rRow.m_ui8MissPenalty;
        if (player == 1 && !m_Heroes.AreForTwo())
            m_Computer.Begin(*pHero, *m_apOrgans[player], m_avSpots, rRow);
    }
}

void CKHkVarnithGameMusicalFight::Play(const CKContestTime& a_rTime)
{
    const auto playsBack = [](const CKHkQ4SoundActivator* a_pOrgan) { return a_pOrgan && a_pOrgan->IsPlayingBack(); };
    if (m_bCompleted && std::ranges::none_of(m_apOrgans, playsBack))
        return End();
    if (!m_bRunning)
        return;
    m_Computer.Update(a_rTime.m_fGame);
    TakeFalls();
}

void CKHkVarnithGameMusicalFight::TidyUp()
{
    m_bRunning = m_bCompleted = false;
    m_Computer.End();
    StopOrgans();
    for (const u32 player : {0, 1})
        if (CKHeroAccess* pHero = m_Heroes.Get(player))
            pHero->SetInvulnerable(*this, false);
    if (CKGrpHeroBase* pHeroes = CKGrpHeroBase::Get())
        pHeroes->SetAutoFocusDisabled(*this, false);
}

// It needn't be heard to its end.
void CKHkVarnithGameMusicalFight::Conclude()
{
    if (m_bCompleted)
        End();
}

void CKHkVarnithGameMusicalFight::StopOrgans() const
{
    for (CKHkQ4SoundActivator* pOrgan : m_apOrgans)
        if (pOrgan)
            pOrgan->GiveUp();
}

// --- Notes

void CKHkVarnithGameMusicalFight::ShowNotes(u32 a_ui32Player) const
{
    const CKHkQ4SoundActivator* pOrgan = m_apOrgans[a_ui32Player];
    if (!pOrgan)
        return;
    std::array<char16_t, 12> aText;
    std::size_t length = 0;
    const auto write = [&](u32 a_ui32Number)
    {
        if (a_ui32Number >= 100)
            aText[length++] = char16_t(u'0' + a_ui32Number / 100 % 10);
        if (a_ui32Number >= 10)
            aText[length++] = char16_t(u'0' + a_ui32Number / 10 % 10);
        aText[length++] = char16_t(u'0' + a_ui32Number % 10);
    };
    write(pOrgan->GetPlayed());
    aText[length++] = u'/';
    write(u32(pOrgan->GetLength()));
    Game().SetPlayerScoreText(a_ui32Player, {aText.data(), length}, true);
}

void CKHkVarnithGameMusicalFight::OnNoteHit(CKHkQ4SoundActivator& a_rOrgan)
{
    const u32 player = GetPlayer(a_rOrgan);
    ++m_Results.At(player, k_RightNotes);
    ++m_aMusicians[player].m_ui32Streak;
    ShowNotes(player);
}

void CKHkVarnithGameMusicalFight::EndStreak(u32 a_ui32Player)
{
    f32& rfLongest = m_Results.At(a_ui32Player, k_LongestRun);
    rfLongest = std::max(rfLongest, f32(std::exchange(m_aMusicians[a_ui32Player].m_ui32Streak, 0)));
}

void CKHkVarnithGameMusicalFight::OnNoteMissed(CKHkQ4SoundActivator& a_rOrgan)
{
    const u32 player = GetPlayer(a_rOrgan);
    EndStreak(player);
    ShowNotes(player);
    if (player == 0 && !m_Heroes.AreForTwo() && a_rOrgan.GetPlayed() == 0)
        Game().IsEventGame() ? m_Voice.SayOneOf({4, 5}) : m_Voice.SayOneOf({3, 4, 5});
}

// Whoever is fast gets all points for it.
void CKHkVarnithGameMusicalFight::OnSequenceCompleted(CKHkQ4SoundActivator& a_rOrgan)
{
    if (!m_bRunning)
        return;
    const u32 player = GetPlayer(a_rOrgan);
    if (auto* pNotes = Game().GetHud<CKQ4InGameSoundActivator>(Display::k_EventSoundActivatorLeft + player))
        pNotes->Hide();
    const f32 par = GetRow(m_aRows).m_fParTime;
    const f32 left = Game().StopEventTimer();
    const f32 share = m_fTimeLimit > par ? std::min(left / (m_fTimeLimit - par), 1.0f) : 1.0f;
    m_Results.At(player, k_Time) = std::floor(share * f32(m_ui16MelodyPoints));
    ++m_Results.At(player, k_WholeTunes);
    ++m_Results.At(player, k_RoundsWon);
    if (player == 0 && !m_Heroes.AreForTwo())
        Game().IsEventGame() ? m_Voice.SayOneOf({1, 2}) : m_Voice.SayOneOf({0, 1, 2});
    m_bCompleted = true;
    StopPlaying();
}

// --- Its end

void CKHkVarnithGameMusicalFight::TakeFalls()
{
    for (const u32 player : {0, 1})
    {
        if (m_aMusicians[player].m_bFallen || m_Heroes.GetPoint(player).y > m_vStage.y)
            continue;
        m_aMusicians[player].m_bFallen = true;
        LeaveStage(player);
        if (player == 0 && !m_Heroes.AreForTwo()) // a lone player loses all
        {
            m_Results.BeginAttempt(0);
            m_aMusicians[0].m_ui32Streak = 0;
            m_Results.At(1, k_Time) = m_fTimeLimit;
            m_Results.At(1, k_RoundsWon) = 1.0f;
            return End();
        }
        m_Computer.End();
    }
    if (!m_aMusicians[0].m_bFallen || !m_aMusicians[1].m_bFallen)
        return;
    m_BothFallen.Send(this);
    End();
}

// What the displays show by now decides.
void CKHkVarnithGameMusicalFight::OnTimeUp()
{
    if (!m_bRunning)
        return;
    const auto getPlayed = [this](u32 a_ui32Player)
    { return m_apOrgans[a_ui32Player] ? m_apOrgans[a_ui32Player]->GetPlayed() : 0; };
    if (getPlayed(0) != getPlayed(1))
        ++m_Results.At(getPlayed(0) > getPlayed(1) ? 0 : 1, k_RoundsWon);
    End();
}

void CKHkVarnithGameMusicalFight::StopPlaying()
{
    m_bRunning = false;
    m_Computer.End();
    m_Heroes.SetFree(false);
    m_Over.Send(this);
}

void CKHkVarnithGameMusicalFight::End()
{
    const bool bTune = std::exchange(m_bCompleted, false);
    if (!bTune)
        StopPlaying();
    StopOrgans();
    Game().StopEventTimer();
    for (const u32 player : {0, 1})
    {
        m_Results.At(player, k_Difficulty) = m_Heroes.AreForTwo() ? 1.0f : f32(m_ui8Difficulty);
        EndStreak(player);
    }
    const i32 ahead = m_Results.GetPoints(0) - m_Results.GetPoints(1);
    m_aOutcomes[ahead == 0 ? 2 : ahead > 0 ? 0 : 1].Send(this);
    if (m_Heroes.AreForTwo())
        m_Voice.Say(1);
    else if (ahead < 0)
        Game().IsEventGame() ? m_Voice.SayOneOf({4, k_LastComfort}) : m_Voice.SayOneOf({3, 4, k_LastComfort});
    TellWinner(ahead >= 0 ? 0 : 1);
}
