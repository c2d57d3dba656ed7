#include "game/hud/CKQ4InGameInterfaceHola.h"

#include "audio/CKSound.h"
#include "audio/CKSoundList.h"
#include "core/CKClass.h"
#include "core/CKUtils.h"
#include "render/TextureIo.h"
#include "ui/CManager2d.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboardPart2d.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <cmath>

static const CKClassDescriptor<CKQ4InGameInterfaceHola> s_Descriptor;

constexpr f32 k_fQuarter = k_fTwoPi / 4.0f; // of a circle
constexpr f32 k_fShortestInterval = 0.01f;

CKQ4InGameInterfaceHola::CKQ4InGameInterfaceHola() : CKClass(CKMenuCounts{}) {}

void CKQ4InGameInterfaceHola::WaveMode::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_fRiseRate, m_fSinkRate, m_fLaunchInterval, m_ui32Launches);
}

void CKQ4InGameInterfaceHola::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_aui8SideLimits, m_fTiltJitter, m_fDriftSpeed, m_aWaveModes);
    for (std::vector<CWidget2dBase*>& rapSpectators : m_aapSpectators)
        a_rIo.Counted<u32>(rapSpectators);
    a_rIo.Counted<u32>(m_apTextures);
    a_rIo.Fields(m_pSounds);
}

void CKQ4InGameInterfaceHola::CheckLinks()
{
    Super::CheckLinks();
    for (std::vector<CWidget2dBase*>& rapSpectators : m_aapSpectators)
        std::erase(rapSpectators, nullptr);
}

void CKQ4InGameInterfaceHola::ResetLayout()
{
    Super::ResetLayout();
    for (u32 side = 0; side < k_SideCount; ++side)
        m_aaSpectators[side].resize(m_aapSpectators[side].size());
    StopWave();
}

bool CKQ4InGameInterfaceHola::ResumeFlash(bool a_bResume)
{
    if (!a_bResume && IsWaving())
        StopWave();
    return Super::ResumeFlash(a_bResume);
}

void CKQ4InGameInterfaceHola::Update(CKStatePhase a_ePhase, u8)
{
    if (!IsWaving())
        return;
    if (a_ePhase != CKStatePhase::Update)
        return StopWave();
    MoveSpectators(GetFrameTime());
    m_fUntilNext -= GetFrameTime();
    while (m_fUntilNext <= 0.0f && !IsOver())
    {
        m_fUntilNext += std::max(m_aWaveModes[m_ui32Wave].m_fLaunchInterval, k_fShortestInterval);
        LaunchNext();
    }
    const auto areResting = [](const std::vector<Spectator>& a_raSide)
    { return std::ranges::all_of(a_raSide, &Spectator::IsResting); };
    if (IsOver() && std::ranges::all_of(m_aaSpectators, areResting))
        StopWave();
}

// --- The wave

void CKQ4InGameInterfaceHola::StartWave(u32 a_ui32Wave)
{
    static constexpr std::initializer_list<Side> k_aSides[k_WaveCount] = {
        {}, {k_Bottom}, {k_Left, k_Right}, {k_Top, k_Bottom}, {k_Bottom}};
    if (a_ui32Wave >= k_WaveCount || !IsLaidOut() || m_pFlashUI->HasFlag(CKFlashUI::k_Paused))
        return;
    ForgetWave();
    m_bWaving = true;
    m_ui32Wave = a_ui32Wave;
    m_ui32Count = 0;
    m_fUntilNext = m_aWaveModes[a_ui32Wave].m_fLaunchInterval;
    if (CKSound* pRoar = GetListItem(m_pSounds, a_ui32Wave))
    {
        pRoar->SetPanMode(true);
        pRoar->Play();
    }
    if (a_ui32Wave == k_Single)
        LaunchAnywhere();
    for (const Side eSide : k_aSides[a_ui32Wave])
        BeginSide(eSide);
}

void CKQ4InGameInterfaceHola::StopWave()
{
    m_bWaving = false;
    ForgetWave();
    for (u32 side = 0; side < k_SideCount; ++side)
    {
        std::ranges::fill(m_aaSpectators[side], Spectator());
        for (CWidget2dBase* pSpectator : m_aapSpectators[side])
            pSpectator->Hide();
    }
}

// Whoever is up stays there.
void CKQ4InGameInterfaceHola::ForgetWave()
{
    m_aui32Last.fill(k_ui32None);
    for (u32 i = 0; i < k_WaveCount + k_ui32Cheers; ++i)
        if (CKSound* pSound = GetListItem(m_pSounds, i))
        {
            if (i < k_WaveCount)
                pSound->SetLoop(true);
            pSound->Stop(false);
        }
}

// Nobody else gets up.
bool CKQ4InGameInterfaceHola::IsOver() const
{
    const bool bSides = std::ranges::any_of(m_aui32Last, [](u32 a_ui32Last) { return a_ui32Last != k_ui32None; });
    return m_ui32Count >= m_aWaveModes[m_ui32Wave].m_ui32Launches || (m_ui32Wave != k_Single && !bSides);
}

u32 CKQ4InGameInterfaceHola::GetVisibleCount(u32 a_ui32Side) const
{
    constexpr f32 k_fWide = 16.0f / 9.0f;
    constexpr f32 k_fTolerance = 0.05f;
    const bool bWide = std::abs(Pages().m_pManager2d->m_fAspect - k_fWide) < k_fTolerance;
    const u32 limit = m_aui8SideLimits[(bWide ? 0 : 2) + (a_ui32Side >= k_Left ? 1 : 0)];
    return std::min(limit, static_cast<u32>(m_aapSpectators[a_ui32Side].size()));
}

void CKQ4InGameInterfaceHola::LaunchNext()
{
    if (m_ui32Wave == k_Single)
    {
        m_ui32Count += LaunchAnywhere() ? 1 : 0;
        return;
    }
    const std::array<u32, k_SideCount> aui32Last = m_aui32Last; // a side may hand the wave over to another one
    for (u32 side = 0; side < k_SideCount; ++side)
        if (aui32Last[side] != k_ui32None)
            LaunchNextOf(side);
}

void CKQ4InGameInterfaceHola::LaunchNextOf(u32 a_ui32Side)
{
    const u32 next = m_aui32Last[a_ui32Side] + 1;
    if (next < GetVisibleCount(a_ui32Side))
        return Launch(a_ui32Side, next);
    m_aui32Last[a_ui32Side] = k_ui32None;
    BeginSide(PassOn(a_ui32Side));
}

// After a side its first one follows, or that of the next side.
u32 CKQ4InGameInterfaceHola::PassOn(u32 a_ui32Side)
{
    static constexpr u32 k_aui32NextSides[k_SideCount] = {k_Left, k_Right, k_Bottom, k_Top};
    static constexpr u32 k_aui32CountingSides[k_WaveCount] = {k_Top, k_Bottom, k_Left, k_Top, k_Left};
    if (k_aui32CountingSides[m_ui32Wave] == a_ui32Side)
        ++m_ui32Count;
    return m_ui32Wave == k_Around ? k_aui32NextSides[a_ui32Side] : a_ui32Side;
}

// Where nobody is, the wave passes at once.
void CKQ4InGameInterfaceHola::BeginSide(u32 a_ui32Side)
{
    for (u32 i = 0; i < k_SideCount && GetVisibleCount(a_ui32Side) == 0; ++i)
        a_ui32Side = PassOn(a_ui32Side);
    if (GetVisibleCount(a_ui32Side) > 0 && m_ui32Count < m_aWaveModes[m_ui32Wave].m_ui32Launches)
        Launch(a_ui32Side, 0);
}

bool CKQ4InGameInterfaceHola::LaunchAnywhere()
{
    constexpr u32 k_ui32Tries = 3;
    const auto draw = [](u32 a_ui32Count) { return static_cast<u32>(RandInt()) * a_ui32Count / (k_i32RandMax + 1); };
    for (u32 i = 0; i < k_ui32Tries; ++i)
    {
        const u32 side = draw(k_SideCount);
        const u32 place = draw(GetVisibleCount(side));
        if (GetVisibleCount(side) == 0 || !m_aaSpectators[side][place].IsResting())
            continue;
        Launch(side, place);
        return true;
    }
    return false;
}

// --- Spectators

// Who is just sinking gets up again from there.
void CKQ4InGameInterfaceHola::Launch(u32 a_ui32Side, u32 a_ui32Place)
{
    using State = Spectator::State;
    m_aui32Last[a_ui32Side] = a_ui32Place;
    Spectator& rSpectator = m_aaSpectators[a_ui32Side][a_ui32Place];
    if (rSpectator.m_eState == State::Rising)
        return;
    if (rSpectator.m_eState == State::Sinking)
        rSpectator.m_fPhase = k_fQuarter - rSpectator.m_fPhase;
    else
    {
        rSpectator = {};
        CBillboardPart2d* pPicture = m_aapSpectators[a_ui32Side][a_ui32Place]->GetPicture();
        if (pPicture && !m_apTextures.empty())
            pPicture->SetTexture(m_apTextures[static_cast<u32>(RandInt()) * m_apTextures.size() / (k_i32RandMax + 1)]);
    }
    rSpectator.m_eState = State::Rising;
    rSpectator.m_fTilt = m_fTiltJitter * (1.0f - 2.0f * RandFraction());
    ShowSpectator(a_ui32Side, a_ui32Place);
    const u32 cheer = static_cast<u32>(RandInt()) * k_ui32Cheers / (k_i32RandMax + 1);
    if (CKSound* pCheer = GetListItem(m_pSounds, k_WaveCount + cheer))
    {
        pCheer->SetPanMode(true);
        pCheer->SetPan(m_aapSpectators[a_ui32Side][a_ui32Place]->m_vPosition.x < 0.5f ? -1.0f : 1.0f);
        pCheer->Play();
    }
}

f32 CKQ4InGameInterfaceHola::Spectator::GetHeight() const
{
    return m_eState == State::Rising ? std::sin(m_fPhase) : m_eState == State::Sinking ? std::cos(m_fPhase) : 0.0f;
}

void CKQ4InGameInterfaceHola::Spectator::Advance(f32 a_fSeconds, const WaveMode& a_rMode)
{
    m_fPhase += a_fSeconds * (m_eState == State::Rising ? a_rMode.m_fRiseRate : a_rMode.m_fSinkRate);
    if (m_fPhase < k_fQuarter)
        return;
    m_fPhase = 0.0f;
    m_eState = m_eState == State::Rising ? State::Sinking : State::Resting;
}

void CKQ4InGameInterfaceHola::MoveSpectators(f32 a_fSeconds)
{
    for (u32 side = 0; side < k_SideCount; ++side)
        for (u32 i = 0; i < m_aaSpectators[side].size(); ++i)
        {
            Spectator& rSpectator = m_aaSpectators[side][i];
            if (rSpectator.IsResting())
                continue;
            rSpectator.Advance(a_fSeconds, m_aWaveModes[m_ui32Wave]);
            rSpectator.m_fDrift -= rSpectator.m_fTilt * m_fDriftSpeed * a_fSeconds;
            ShowSpectator(side, i);
        }
}

// Each looks into the picture from his side. The wave goes around it against the clock.
void CKQ4InGameInterfaceHola::ShowSpectator(u32 a_ui32Side, u32 a_ui32Place)
{
    static constexpr struct
    {
        CKVector2 m_vBegin; // the corner where the side's first one is
        CKVector2 m_vAlong;
        f32 m_fAngle;
    } k_aSides[k_SideCount] = {
        {{1, 1}, {-1, 0}, 180.0f}, {{0, 0}, {1, 0}, 0.0f}, {{0, 1}, {0, -1}, 270.0f}, {{1, 0}, {0, 1}, 90.0f}};
    const auto& rSide = k_aSides[a_ui32Side];
    const Spectator& rSpectator = m_aaSpectators[a_ui32Side][a_ui32Place];
    CWidget2dBase& rWidget = *m_aapSpectators[a_ui32Side][a_ui32Place];
    if (rSpectator.IsResting())
        return rWidget.Hide();
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    const CRect2d rect = rWidget.GetRect();
    const f32 length = rSide.m_vAlong.x != 0.0f ? aspect : 1.0f;
    const f32 along = (f32(a_ui32Place) + 0.5f) * length / f32(GetVisibleCount(a_ui32Side)) + rSpectator.m_fDrift;
    const f32 inwards = (rSpectator.GetHeight() - 0.5f) * (rect.m_fTop - rect.m_fBottom);
    const CKVector2 vInwards = {-rSide.m_vAlong.y, rSide.m_vAlong.x};
    const CKVector2 vWay = rSide.m_vAlong * along + vInwards * inwards;
    rWidget.m_fAngle = rSide.m_fAngle + rSpectator.m_fTilt;
    rWidget.SetPosition({rSide.m_vBegin.x + vWay.x / aspect, rSide.m_vBegin.y + vWay.y});
    rWidget.Show();
}
