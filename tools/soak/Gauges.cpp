#include "tools/soak/Gauges.h"

#include "core/CKClock.h"
#include "core/CKMemory.h"
#include "core/CKMemoryManager.h"
#include "core/CKYellowPages.h"
#include "game/CKQ4GameManager.h"
#include "game/CKScreens.h"
#include "hero/CKGrpQ4Hero.h"
#include "hero/CKHeroAccess.h"
#include "platform/gfx/Device.h"
#include "platform/gfx/Image.h"
#include "render/CNode.h"
#include "render/CSGBranch.h"
#include "script/CKSrvCinematic.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstdio>
#include <ctime>
#include <fstream>
#include <span>
#include <typeinfo>

#include <malloc.h>
#include <unistd.h>

// Null without a sanitizer.
extern "C" [[gnu::weak]] std::size_t __sanitizer_get_current_allocated_bytes();

namespace
{
constexpr u64 k_ui64KiB = 1024;

u64 ReadEngineHeap()
{
    return k_bSystemHeap ? 0 : GetMemoryManager().GetPool(0).GetBytesInUseWithHeaders() / k_ui64KiB;
}

u64 ReadSystemHeap()
{
    if (__sanitizer_get_current_allocated_bytes)
        return __sanitizer_get_current_allocated_bytes() / k_ui64KiB;
    const auto heap = mallinfo2();
    return (heap.uordblks + heap.hblkhd) / k_ui64KiB;
}

u64 ReadProcessSize()
{
    u64 ui64Pages = 0;
    u64 ui64Resident = 0;
    std::ifstream("/proc/self/statm") >> ui64Pages >> ui64Resident;
    return ui64Resident * u64(getpagesize()) / k_ui64KiB;
}

// Asks the driver, so that it also finds what the engine has forgotten. Drivers count their names up.
u64 CountGlObjects()
{
    constexpr GLuint k_uiNames = 500'000;
    u64 ui64Count = 0;
    for (GLuint name = 1; name < k_uiNames; ++name)
        ui64Count += glIsTexture(name) + glIsBuffer(name) + glIsVertexArray(name) + glIsFramebuffer(name) +
                     glIsRenderbuffer(name);
    return ui64Count;
}

struct Quantity
{
    const char* m_szName;
    u64 (*m_pRead)();
    u64 m_ui64Leeway; // for the caches of libraries, lists that keep their room, and what is made when it is first needed
};
constexpr Quantity k_aQuantities[] = {{"KiB of the engine's heap", ReadEngineHeap, 16},
                                      {"KiB of the system's heap", ReadSystemHeap, 2 * k_ui64KiB},
                                      {"KiB resident", ReadProcessSize, 32 * k_ui64KiB},
                                      {"OpenGL objects", CountGlObjects, 16}};

f64 GetThreadMilliseconds()
{
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return f64(time.tv_sec) * 1e3 + f64(time.tv_nsec) * 1e-6;
}
} // namespace

void MemoryGauge::Read()
{
    auto& raValues = m_aReadings.emplace_back();
    for (std::size_t i = 0; i < raValues.size(); ++i)
    {
        raValues[i] = k_aQuantities[i].m_pRead();
        std::printf("%8lu %s", raValues[i], k_aQuantities[i].m_szName);
    }
    std::puts("");
}

bool MemoryGauge::IsFlat() const
{
    bool bFlat = true;
    const std::size_t third = m_aReadings.size() / 3;
    for (std::size_t i = 0; i < std::size(k_aQuantities) && third > 1; ++i)
    {
        const auto getValue = [i](const auto& a_raValues) { return a_raValues[i]; };
        const u64 ui64Early = std::ranges::max(std::span(m_aReadings).first(third), {}, getValue)[i];
        const u64 ui64Late = std::ranges::min(std::span(m_aReadings).last(third), {}, getValue)[i];
        if (ui64Late > ui64Early + k_aQuantities[i].m_ui64Leeway)
        {
            std::printf("grown from %lu to %lu %s\n", ui64Early, ui64Late, k_aQuantities[i].m_szName);
            bFlat = false;
        }
    }
    return bFlat;
}

void FrameGauge::BeginFrame()
{
    m_fBegin = GetThreadMilliseconds();
}

f32 FrameGauge::EndFrame(const std::string& a_sKind)
{
    const f32 milliseconds = f32(GetThreadMilliseconds() - m_fBegin);
    m_Milliseconds[a_sKind].push_back(milliseconds);
    return milliseconds;
}

void FrameGauge::Print()
{
    for (auto& [sKind, afTimes] : m_Milliseconds)
    {
        std::ranges::sort(afTimes);
        std::printf("%6zu frames %-22s median %6.1f ms, 99%% %6.1f ms, longest %6.1f ms\n", afTimes.size(),
                    sKind.c_str(), afTimes[afTimes.size() / 2], afTimes[afTimes.size() * 99 / 100], afTimes.back());
    }
}

bool StuckGauge::LastsTooLong(Matter a_eMatter, bool a_bOn, f32 a_fSeconds, f32 a_fMost)
{
    f32& rfTime = m_afTimes[a_eMatter];
    rfTime = a_bOn ? rfTime + a_fSeconds / a_fMost : 0.0f;
    return rfTime > 1.0f;
}

bool StuckGauge::MaySomethingBeWrong() const
{
    constexpr f32 k_fUsual = 0.3f;
    return std::ranges::max(m_afTimes) > k_fUsual;
}

void StuckGauge::PrintHolders() const
{
    for (const auto& [sClass, ui32Times] : m_Holders)
        std::printf("%6u times held by %s\n", ui32Times, sClass.c_str());
}

static bool IsPictureBlack()
{
    constexpr u8 k_ui8Dark = 16;
    const std::optional<gfx::Image> picture = gfx::GetShownPicture();
    return picture && std::ranges::all_of(picture->m_aPixels,
                                          [](const CKColour& a_r) {
                                              return std::max({a_r.r, a_r.g, a_r.b}) < k_ui8Dark;
                                          });
}

static bool IsHidden(const CSGLeaf* a_pNode)
{
    return a_pNode && (a_pNode->IsHidden() || IsHidden(a_pNode->m_pParent));
}

const char* StuckGauge::Check(f32 a_fSeconds, bool a_bDrawn)
{
    const CKQ4GameManager* pGame = CKQ4GameManager::Get();
    if (!pGame || pGame->m_i32NumCurrentLevel == CKGameManagerBase::k_i32NoLevel)
        return nullptr;
    constexpr f32 k_fLongestFrame = 0.1f; // or a few slow frames would look like a long wait
    a_fSeconds = std::min(a_fSeconds, k_fLongestFrame);
    m_fLook -= a_fSeconds;
    if (a_bDrawn && m_fLook <= 0.0f)
    {
        m_fLook = 1.0f;
        m_bBlack = IsPictureBlack();
    }
    const bool bSamePage = std::exchange(m_ui8Page, pGame->GetScreen()) == pGame->GetScreen();
    const bool bPlays = pGame->IsInPlay();
    if (LastsTooLong(k_Black, m_bBlack, a_fSeconds, 15.0f))
        return "the picture stays black";
    if (LastsTooLong(k_Page, bSamePage && !bPlays, a_fSeconds, 300.0f))
        return "nobody gets away from this page";
    if (pGame->GetPhase() == CKQ4GameManager::k_FrontEnd) // whatever was wrong with a level is over
        std::fill_n(m_afTimes.begin(), u32(k_LevelMatterCount), 0.0f);
    if (!bPlays)
        return nullptr;

    const CKSrvCinematic* pScenes = Pages().m_pSrvCinematic;
    const bool bScene = pScenes && pScenes->HidesHud();
    if (LastsTooLong(k_Scene, bScene, a_fSeconds, 150.0f))
        return "a scene doesn't end";
    if (LastsTooLong(k_Time, Pages().m_pClock->m_fTimeScale != 1.0f, a_fSeconds, 30.0f))
        return "time stays too slow or too fast";
    if (LastsTooLong(k_Contest, pGame->m_EventWay.IsPlaying(), a_fSeconds, 500.0f))
        return "a contest doesn't end";
    const CKGrpQ4Hero* pHeroes = pGame->GetHeroGroup();
    return pHeroes ? CheckHeroes(*pHeroes, bScene, a_fSeconds) : nullptr;
}

const char* StuckGauge::CheckHeroes(const CKGrpQ4Hero& a_rHeroes, bool a_bScene, f32 a_fSeconds)
{
    constexpr f32 k_fAway = 4.0f;
    const auto apPlayed = a_rHeroes.GetControlledHeroes(), apAll = a_rHeroes.GetAllHeroes();
    const bool bContest = a_rHeroes.IsEventMode(); // it has its own ways with heroes
    bool bSamePlace = false, bSameOwner = false;
    for (std::size_t i = 0; i < std::min(apPlayed.size(), m_avPlaces.size()); ++i)
    {
        const CKVector3 vHere = apPlayed[i]->GetPosition();
        if (!(LengthVector3(vHere) < 10'000.0f))
            return "a hero is nowhere";
        const bool bStays = DistanceVector3(vHere, m_avPlaces[i]) < k_fAway;
        m_avPlaces[i] = bStays ? m_avPlaces[i] : vHere;
        bSamePlace |= bStays;
    }
    for (std::size_t i = 0; i < std::min(apAll.size(), m_apOwners.size()); ++i)
    {
        const CKBaseObject* pOwner = apAll[i]->GetOwner();
        const bool bSame = std::exchange(m_apOwners[i], pOwner) == pOwner;
        bSameOwner |= pOwner && bSame;
        if (pOwner && !bSame)
            ++m_Holders[typeid(*pOwner).name()];
    }
    if (LastsTooLong(k_Place, bSamePlace && !bContest, a_fSeconds, 180.0f))
        return "a hero gets nowhere";
    if (LastsTooLong(k_Owner, bSameOwner && !bContest, a_fSeconds, 120.0f))
        return "something holds a hero and doesn't let him go";
    if (LastsTooLong(k_Input, a_rHeroes.IsInputLocked() && !a_bScene && !bContest, a_fSeconds, 60.0f))
        return "nobody hears the players";
    const auto falls = [](const CKHeroAccess* a_pHero) { return a_pHero->IsInAir() && !a_pHero->GetOwner(); };
    const bool bFalls = !a_bScene && std::ranges::any_of(apPlayed, falls);
    if (LastsTooLong(k_Fall, bFalls, a_fSeconds, 15.0f))
        return "a hero never lands";
    const auto isHidden = [&](const CKHeroAccess* a_pHero)
    { return IsHidden(a_rHeroes.GetHeroNode(a_pHero->GetHeroIndex())); };
    const bool bHidden = bContest ? std::ranges::all_of(apPlayed, isHidden) // they may take turns
                                  : std::ranges::any_of(apPlayed, isHidden);
    if (LastsTooLong(k_Hidden, !apPlayed.empty() && bHidden, a_fSeconds, 60.0f))
        return "a hero has vanished";
    return nullptr;
}
