#include "engine/CKGameLoop.h"
#include "engine/CKGlobalObjects.h"

#include "audio/CKSoundManager.h"
#include "core/CKClass.h"
#include "core/CKClock.h"
#include "engine/CKLevel.h"
#include "engine/CKServiceLife.h"
#include "engine/CKServiceManager.h"
#include "engine/CKTrcMessageQueue.h"
#include "input/CKInput.h"
#include "render/CKGraphic.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
// What the listening classes below have heard, a line for each phase in a row: "Update: sound graphic".
std::string s_sHeard;
std::string s_sLastPhase;

void Hear(const std::string& a_sPhase, const std::string& a_sWho)
{
    if (a_sPhase != s_sLastPhase)
        s_sHeard += (s_sHeard.empty() ? "" : "\n") + a_sPhase + ":";
    s_sHeard += " " + a_sWho;
    s_sLastPhase = a_sPhase;
}

// The real class with an ear. Not all bases have all of these operations, hence no "override".
template <class Self, class Base, u32 Category, u32 ClassId>
class Listening : public CKClass<Self, Base, Category, ClassId>
{
public:
    void OnLevelStart() { Hear("OnLevelStart", Self::k_szName), Base::OnLevelStart(); }
    void OnLevelRestart() { Hear("OnLevelRestart", Self::k_szName), Base::OnLevelRestart(); }
    void OnRestartBegin() { Hear("OnRestartBegin", Self::k_szName), Base::OnRestartBegin(); }
    void PrepareEvent() { Hear("PrepareEvent", Self::k_szName), Base::PrepareEvent(); }
    void OnStopBegin() { Hear("OnStopBegin", Self::k_szName), Base::OnStopBegin(); }
    void OnLevelStop() { Hear("OnLevelStop", Self::k_szName), Base::OnLevelStop(); }
    void OnFirstFrame() { Hear("OnFirstFrame", Self::k_szName), Base::OnFirstFrame(); }
    void PreUpdate(const CKTimer& a_rTimer) { Hear("PreUpdate", Self::k_szName), Base::PreUpdate(a_rTimer); }
    void Update(const CKTimer& a_rTimer) { Hear("Update", Self::k_szName), Base::Update(a_rTimer); }
    void PostUpdate(const CKTimer& a_rTimer) { Hear("PostUpdate", Self::k_szName), Base::PostUpdate(a_rTimer); }
    void Shutdown() { Hear("Shutdown", Self::k_szName), Base::Shutdown(); }
};

class HeardGame : public Listening<HeardGame, EmptyGame, 12, 1101>
{
public:
    static constexpr char k_szName[] = "game";
};
class HeardLevel : public Listening<HeardLevel, CKLevel, 12, 5>
{
public:
    static constexpr char k_szName[] = "level";
};
class HeardGraphic : public Listening<HeardGraphic, CKGraphic, 0, 2>
{
public:
    static constexpr char k_szName[] = "graphic";
};
class HeardSound : public Listening<HeardSound, CKSoundManager, 0, 3>
{
public:
    static constexpr char k_szName[] = "sound";
};
class HeardInput : public Listening<HeardInput, CKInput, 0, 4>
{
public:
    static constexpr char k_szName[] = "input";
};
class HeardService1 : public Listening<HeardService1, CKSrvBase, 1, 1001>
{
public:
    static constexpr char k_szName[] = "service1";
};
class HeardService2 : public Listening<HeardService2, CKSrvBase, 1, 1002>
{
public:
    static constexpr char k_szName[] = "service2";
};
const CKClassDescriptor<HeardGame> s_Game;
const CKClassDescriptor<HeardService1> s_Service1;
const CKClassDescriptor<HeardService2> s_Service2;

// Puts the listening classes into the places of the real ones as long as it lives.
struct Ears
{
    Ears()
    {
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<HeardLevel>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<HeardGraphic>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<HeardSound>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<HeardInput>::GetEntry());
    }
    ~Ears()
    {
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<CKLevel>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<CKGraphic>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<CKSoundManager>::GetEntry());
        Pages().m_pClassRegistry->Replace(CKClassDescriptor<CKInput>::GetEntry());
    }
};

template <class Action>
std::string Listen(Action a_Action)
{
    s_sHeard.clear();
    s_sLastPhase.clear();
    a_Action();
    return s_sHeard;
}

// What a level designer and every manager, service and game manager may rely on.
TEST(CKGameLoop, KeepsItsOrder)
{
    Ears ears;
    auto pBox = std::make_unique<EngineBox>(HeardGame::k_FullClassId);
    CKGameLoop& rLoop = pBox->Loop();
    CKServiceManager& rServices = *rLoop.m_pServiceManager;
    rServices.m_aActive = {rServices.FindService(1002), rServices.FindService(1001)};

    EXPECT_EQ(Listen([&] { rLoop.OnLevelStart(); }), "OnLevelStart: level game service2 service1 graphic input sound");
    const std::string sFrame = "PreUpdate: graphic input sound\n"
                               "Update: service2 service1 sound graphic\n"
                               "PostUpdate: sound graphic";
    EXPECT_EQ(Listen([&] { pBox->StepFrame(); }),
              "Update: game\nOnFirstFrame: service2 service1 graphic input sound game\n" + sFrame);
    EXPECT_EQ(Listen([&] { pBox->StepFrame(); }), "Update: game\n" + sFrame);

    const std::string sBlockedFrame = "PreUpdate: input sound graphic\n"
                                      "Update: sound graphic\n"
                                      "PostUpdate: sound graphic";
    EXPECT_EQ(Listen([&] { rLoop.RunBlockedFrame(); }), sBlockedFrame);

    EXPECT_EQ(Listen([&] { rLoop.OnLevelRestart(); }),
              "OnRestartBegin: service2 service1 graphic input sound\n"
              "OnLevelRestart: level game service2 service1 graphic input sound\n"
              "PrepareEvent: service2 service1 graphic input sound");
    EXPECT_TRUE(rLoop.m_bFirstFramePending);

    EXPECT_EQ(Listen([&] { rLoop.OnLevelStop(); }), "OnStopBegin: service2 service1 graphic input sound\n"
                                                    "OnLevelStop: level game service2 service1 graphic input sound\n" +
                                                        sBlockedFrame);

    EXPECT_EQ(Listen([&] { pBox.reset(); }), "Shutdown: game service1 service2 sound graphic input");
}

TEST(CKServiceManager, TakesItsListFromEachLevelFile)
{
    EngineBox box;
    CKServiceManager& rServices = *box.Loop().m_pServiceManager;
    struct : CKRefReader
    {
        CKBaseObject* ResolveRef(u32 a_ui32Ref, CKLoadContext) override
        {
            CKRegisteredBase* pObject = nullptr;
            pObject = FindGlobalObject(GetCategoryOf(a_ui32Ref), GetClassIdOf(a_ui32Ref), 0);
            return CastTo<CKBaseObject>(pObject);
        }
        CKBaseObject* FindUidObject(const CKUniqueId&) override { return nullptr; }
    } refs;
    const auto read = [&](std::vector<u32> a_aWords, CKLoadContext a_eContext)
    {
        const std::span<const u8> aBytes(reinterpret_cast<const u8*>(a_aWords.data()), a_aWords.size() * sizeof(u32));
        CKBodyIo io = CKBodyIo::Read(aBytes, &refs, a_eContext);
        rServices.TransferBody(io);
    };
    const std::vector<CKSrvBase*> aListed = {rServices.FindService(1002), rServices.FindService(1001)};

    read({2, MakeFullClassId(1, 1002), MakeFullClassId(1, 1001)}, CKLoadContext::Level);
    EXPECT_EQ(rServices.m_aActive, aListed);
    read({4, MakeFullClassId(1, 1002), k_ui32NullRef, MakeFullClassId(1, 1001), MakeFullClassId(1, 1002)},
         CKLoadContext::Level);
    EXPECT_EQ(rServices.m_aActive, aListed);
    read({0}, CKLoadContext::LevelState);
    EXPECT_EQ(rServices.m_aActive, aListed);
    read({0}, CKLoadContext::Level);
    EXPECT_TRUE(rServices.m_aActive.empty());
}

TEST(CKYellowPages, FindsObjectsOutsideFiles)
{
    EngineBox box;
    const CKYellowPages& rPages = Pages();
    struct
    {
        u32 m_ui32Category, m_ui32ClassId;
        CKRegisteredBase* m_pObject;
    } const aCases[] = {
        {0, 2, rPages.m_pGraphic}, {0, 7, nullptr}, {1, 1, rPages.m_pServiceLife},
        {1, 5, nullptr},           {3, 1, nullptr}, {12, 5, rPages.m_pLevel},
    };
    for (const auto& rCase : aCases)
    {
        EXPECT_EQ(FindGlobalObject(rCase.m_ui32Category, rCase.m_ui32ClassId, 0), rCase.m_pObject)
            << rCase.m_ui32Category << '/' << rCase.m_ui32ClassId;
    }
}

TEST(CKGameLoop, EndsOnceQuittingIsAllowed)
{
    EngineBox box;
    box.Loop().m_bQuitAllowed = false; // a save is being written
    box.Loop().RequestQuit();
    EXPECT_TRUE(box.StepFrame());
    box.Loop().m_bQuitAllowed = true;
    EXPECT_FALSE(box.Loop().RunBlockedFrame());
    EXPECT_FALSE(box.StepFrame());
}

TEST(CKGameLoop, StandsStillAndSilentWhileInactive)
{
    EngineBox box;
    CKGameLoop& rLoop = box.Loop();
    const CKTimer& rTimer = rLoop.m_pClock->GetTimer();
    CKAudioDevice& rAudio = rLoop.m_pSoundManager->m_AudioDevice;
    rAudio.SetMasterVolume(0.5f);

    rLoop.OnLevelStart();
    rLoop.SetActive(false);
    EXPECT_EQ(rTimer.m_i32Mode, CKTimer::k_Frozen);
    EXPECT_EQ(rAudio.GetMasterVolume(), 0.0f);
    rLoop.SetActive(true);
    EXPECT_EQ(rTimer.m_i32Mode, CKTimer::k_Running);
    EXPECT_EQ(rAudio.GetMasterVolume(), 0.5f);

    rLoop.OnLevelStop(); // paused: nothing to freeze, and nothing to undo
    rLoop.SetActive(false);
    EXPECT_EQ(rAudio.GetMasterVolume(), 0.5f);
    rLoop.SetActive(true);
    EXPECT_EQ(rTimer.m_i32Mode, CKTimer::k_Paused);
}
} // namespace
