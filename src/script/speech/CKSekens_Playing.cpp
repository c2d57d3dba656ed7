// How the lines of a speech sequence follow each other. Times are those that slow motion leaves alone, as it does
// voices.

#include "audio/CKSoundManager.h"
#include "core/CKClock.h"
#include "core/CKUtils.h"
#include "core/CKYellowPages.h"
#include "engine/CKGameManagerBase.h"
#include "engine/CKGameStructureBase.h"
#include "render/CKVideoPlayerBase.h"
#include "script/speech/CKSekens.h"
#include "script/speech/CKSekensElement.h"
#include "script/speech/CKSrvSekensor.h"

namespace
{
constexpr f32 k_fPatience = 3.0f; // seconds that a voice may be late

f32 GetNow()
{
    return Pages().m_pClock->GetTimer().m_afTime[CKTimer::k_UnscaledTime];
}

CKStreamGroup& GetStreams(const char* a_szGroup)
{
    return *Pages().m_pSoundManager->m_StreamManager.FindGroup(a_szGroup);
}

// The timings may be those of a shorter sequence.
template <class T>
T GetTiming(const std::vector<T>& a_raValues, i32 a_i32Element)
{
    return std::size_t(a_i32Element) < a_raValues.size() ? a_raValues[std::size_t(a_i32Element)] : T();
}
} // namespace

bool CKSekens::Start()
{
    if (m_apElements.empty())
        return false;
    for (CKSekensElementBase* pElement : m_apElements)
        pElement->m_bDone = false;
    ChooseEntry();
    SetPlayed(true);
    Pages().m_pGameManager->m_pGameStructure->MarkSekensDone(this);
    m_fReplayTime =
        HasFlag(k_ExternallyDriven) ? -1.0f : GetNow() + Pages().m_pSrvSekensor->GetTableValue(m_ui32CoolDown);
    m_StartEvents.Send(this);
    LeaveMarkers();
    BeginLine(false);
    GetStreams("Musics").Duck(false);
    return true;
}

void CKSekens::ChooseEntry()
{
    if (m_aui32Candidates.empty())
        for (std::size_t i = m_apElements.size(); i-- > 0;)
            if (m_apElements[i]->IsEntry())
                m_aui32Candidates.push_back(u32(i));
    m_i32First = 0;
    if (!m_aui32Candidates.empty())
    {
        const std::size_t count = m_aui32Candidates.size();
        const std::size_t choice =
            m_eChoice == k_InOrder ? count - 1 : std::size_t(RandInt()) * count / (k_i32RandMax + 1);
        m_i32First = i32(m_aui32Candidates[choice]);
        if (m_eChoice != k_Random)
        {
            m_aui32Candidates[choice] = m_aui32Candidates.back();
            m_aui32Candidates.pop_back();
        }
    }
    m_i32Current = m_i32First;
}

void CKSekens::Stop()
{
    SetExternallyDriven(false);
    if (m_i32Current == k_i32None) // it hasn't begun
        return;
    for (CKSekensElementBase* pElement : m_apElements)
        pElement->m_bDone = false;
    m_Stream.Stop(true);
    ShowText(false);
    m_i32Current = k_i32None;
    m_ui32Flags &= ~(k_Marked | k_HasStream);
    m_EndEvents.Send(this);
    GetStreams("Musics").Unduck();
}

CKSekensBlock* CKSekens::GetLine() const
{
    return CastTo<CKSekensBlock>(GetListItem(m_apElements, std::size_t(m_i32Current)));
}

void CKSekens::Leave()
{
    m_apElements[std::size_t(m_i32Current++)]->m_bDone = true;
}

void CKSekens::LeaveMarkers()
{
    while (std::size_t(m_i32Current) < m_apElements.size() && !GetLine())
        Leave();
}

bool CKSekens::IsLastLine() const
{
    for (std::size_t i = std::size_t(m_i32Current) + 1; i < m_apElements.size(); ++i)
        if (IsA<CKSekensBlock>(m_apElements[i]))
            return m_apElements[i]->IsEntry();
    return true;
}

// With the pause after it.
f32 CKSekens::GetLineLength(i32 a_i32Element) const
{
    const auto* pLine = CastTo<CKSekensBlock>(m_apElements[std::size_t(a_i32Element)]);
    return pLine ? GetTiming(m_Timing.m_afDurations, a_i32Element) + std::max(pLine->m_fTime, 0.0f) : 0.0f;
}

// Goes on: the voice has come to this line by itself.
void CKSekens::BeginLine(bool a_bGoesOn)
{
    CKSekensBlock* pLine = GetLine();
    if (!pLine)
        return;
    m_ui32Updates = 0;
    m_bLineLost = false;
    m_ui32Flags &= ~k_LineEnding;
    m_fLineBegin = 0.0f;
    for (i32 i = m_i32First; i < m_i32Current; ++i)
        m_fLineBegin += GetLineLength(i);
    m_fLineEnd = m_fLineBegin + GetLineLength(m_i32Current);
    m_fLineStart = HasFlag(k_ExternallyDriven) ? 0.0f : GetNow();
    pLine->m_fRemaining = std::max(pLine->m_fTime, -1.0f);
    if (!a_bGoesOn)
        StartVoice();
    else if (HasFlag(k_HasStream))
    {
        m_Stream.FadeVolumeTo(GetTiming(m_Timing.m_afVolumes, m_i32Current), 0.0f, true);
        m_Stream.Resume();
    }
    WriteText();
}

void CKSekens::StartVoice()
{
    m_ui32Flags &= ~(k_HasStream | k_StreamOpen | k_Heard);
    if (!HasVoice())
        return;
    m_Stream.m_fVolume = GetTiming(m_Timing.m_afVolumes, m_i32Current);
    m_Stream.Play(GetStreams("Speech"), false);
    m_Stream.SetStartPosition(GetTiming(m_Timing.m_aui8Clips, m_i32Current) + m_ui32ClipBase, m_fLineBegin);
    m_ui32Flags |= k_HasStream;
}

void CKSekens::NextLine()
{
    Leave();
    LeaveMarkers();
    BeginLine(m_bVoiceAtEnd);
}

bool CKSekens::CanSkipLine() const
{
    const CKSekensBlock* pLine = GetLine();
    return pLine && !HasFlag(k_ExternallyDriven) && (HasFlag(k_Skippable) || pLine->WaitsForPress());
}

void CKSekens::OnLanguageChanged()
{
    if (!HasFlag(k_HasStream) || HasFlag(k_ExternallyDriven))
        return;
    m_Stream.Stop(false);
    m_bLineLost = true;
}

CKSekens::Progress CKSekens::Update(const CKTimer& a_rTimer, bool a_bSkip)
{
    if (!m_pVideo)
        return UpdateLine(a_rTimer, a_bSkip);
    if (m_pVideo->IsPlaying())
        SyncToVideoTime(m_pVideo->GetCurrentTime(), true);
    else
        ShowText(false);
    return Progress::GoesOn;
}

CKSekens::Progress CKSekens::UpdateLine(const CKTimer& a_rTimer, bool a_bSkip)
{
    if (!GetLine())
        return Progress::Ended;
    if (HasFlag(k_ExternallyDriven))
        return Progress::GoesOn;
    if (m_bLineLost)
        BeginLine(false);
    ++m_ui32Updates;
    if (!HasFlag(k_LineEnding) && !HasLineEnded(a_rTimer, a_bSkip))
        return Progress::GoesOn;
    if (m_ui32Updates < 2) // every line is there for a picture at least
    {
        m_ui32Flags |= k_LineEnding;
        return Progress::GoesOn;
    }
    if (!IsLastLine())
        return Progress::LineEnded;
    do
        Leave();
    while (std::size_t(m_i32Current) < m_apElements.size() && !m_apElements[std::size_t(m_i32Current)]->IsEntry());
    return Progress::Ended;
}

bool CKSekens::HasLineEnded(const CKTimer& a_rTimer, bool a_bSkip)
{
    CKSekensBlock& rLine = *GetLine();
    m_bVoiceAtEnd = HasFlag(k_HasStream) && IsVoiceAtEnd(a_rTimer);
    if (rLine.WaitsForPress())
    {
        if (m_bVoiceAtEnd) // it mustn't run on into the next line
            m_Stream.Pause();
        return a_bSkip;
    }
    if (a_bSkip && HasFlag(k_Skippable))
        return true;
    const f32 voice = GetTiming(m_Timing.m_afDurations, m_i32Current);
    if (!HasFlag(k_HasStream) || voice == 0.0f)
    {
        const bool bEnded = rLine.m_fRemaining <= 0.0f;
        rLine.m_fRemaining -= a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime];
        return bEnded;
    }
    const f32 limit = k_fPatience + (HasFlag(k_StreamOpen) ? voice + rLine.m_fTime : 0.0f);
    return m_bVoiceAtEnd || GetNow() - m_fLineStart > limit;
}

// A little early, so that the next text is there when its voice is.
bool CKSekens::IsVoiceAtEnd(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFramesAhead = 4.0f;
    u32 ui32Clip = 0;
    f32 fTime = 0.0f;
    if (m_Stream.GetPlayPosition(ui32Clip, fTime) <= 0)
        return false;
    if (!HasFlag(k_StreamOpen))
    {
        m_ui32Flags |= k_StreamOpen;
        m_fLineStart = GetNow();
    }
    if (fTime <= 0.0f)
        return false;
    m_ui32Flags |= k_Heard;
    if (IsLastLine())
        return m_Stream.IsStopped();
    return fTime + k_fFramesAhead * a_rTimer.m_afFrameTime[CKTimer::k_UnscaledTime] >= m_fLineEnd;
}

f32 CKSekens::GetSpokenShare() const
{
    const f32 voice = GetTiming(m_Timing.m_afDurations, m_i32Current);
    u32 ui32Clip = 0;
    f32 fTime = 0.0f;
    if (!HasFlag(k_HasStream) || voice <= 0.0f || m_Stream.GetPlayPosition(ui32Clip, fTime) <= 0)
        return 0.0f;
    return std::clamp((fTime - m_fLineBegin) / voice, 0.0f, 1.0f);
}

void CKSekens::SyncToVideoTime(f32 a_fTime, bool a_bShow)
{
    if (const CKSekensBlock* pLine = GetLine(); pLine && m_fLineStart + pLine->m_fTime < a_fTime)
    {
        m_fLineStart += pLine->m_fTime;
        Leave();
        LeaveMarkers();
        WriteText();
    }
    if (a_bShow)
        ShowText(GetLine() && Pages().m_pSrvSekensor->HasSubtitles());
}

void CKSekens::UpdateText(bool a_bSubtitles)
{
    if (!m_pVideo)
        ShowText(ShouldShowText(a_bSubtitles));
}

bool CKSekens::ShouldShowText(bool a_bSubtitles) const
{
    if (!a_bSubtitles || !GetLine() || m_bLineLost)
        return false;
    return !HasFlag(k_HasStream) || (HasFlag(k_Heard) && GetTiming(m_Timing.m_afDurations, m_i32Current) != 0.0f);
}
