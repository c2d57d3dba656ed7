#pragma once

// A contest among the twelve of an event, without displays: their answers come at once.

#include "audio/CKSound.h"
#include "audio/CKSoundDictionary.h"
#include "audio/CKSoundList.h"
#include "authoring/Tones.h"
#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "contests/CKHkVarnithGameBase.h"
#include "core/CKClock.h"
#include "core/CKUtils.h"
#include "engine/CKMessages.h"
#include "input/CKSrvInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/hero/HeroBox.h"
#include "tests/support/Hands.h"

#include <functional>

// At 30, 60 and 100 frames a second, one after the other. Answers the middle one.
inline f32 ExpectSameAtAnyFrameRate(f32 a_fTolerance, const std::function<f32(f64)>& a_rPlay)
{
    const f32 slow = a_rPlay(1.0 / 30.0), usual = a_rPlay(1.0 / 60.0), fast = a_rPlay(1.0 / 100.0);
    EXPECT_NEAR(slow, usual, a_fTolerance);
    EXPECT_NEAR(fast, usual, a_fTolerance);
    return usual;
}

template <class Contest>
class ContestBox : public HeroBox
{
public:
    explicit ContestBox(u32 a_ui32Players = 1)
        : HeroBox(true), m_rDraft(*m_Draft.AddMeca<Contest>()), m_ui32Players(a_ui32Players)
    {
        SeedRand(46); // whatever other tests have drawn
        m_rDraft.m_View.m_pCamera = m_Draft.New<CKCamera>();
        m_rDraft.m_pSounds = AddSounds();
        m_rManager.SetFlag(CKQ4GameManager::k_EventGame, true);
        m_rManager.SetPlayerCount(a_ui32Players);
    }

    static CKQ4GameManager& Game() { return *CKQ4GameManager::Get(); }
    static CKClock& Clock() { return *Pages().m_pClock; }
    Contest& Get() // that is played
    {
        for (CKHkMecaBase* pMeca : CKGrpMecaBase::Get()->m_apActiveMecas)
            if (auto* pContest = CastTo<Contest>(pMeca))
                m_pPlayed = pContest;
        return *m_pPlayed; // also when its sector has gone
    }
    void Prepare(f32 a_fGoal = 0.0f) { SendMessage(Get(), CKHkVarnithGameBase::k_Prepare, a_fGoal); }
    // In a running game, which tells who has won.
    void Begin(f32 a_fGoal = 0.0f)
    {
        ASSERT_NO_FATAL_FAILURE(Start());
        Game().SetFlag(CKQ4GameManager::k_EventGame, true);
        Game().SetPlayerCount(m_ui32Players);
        Loop().OnLevelRestart(); // with so many
        Run(0.3);                // the game begins an attempt by itself
        Game().m_EventWay.SetWinner(k_ui8Nobody);
        Prepare(a_fGoal);
        Frame();
    }
    bool IsOver() const { return Game().m_EventWay.GetWinner() != k_ui8Nobody; }
    static bool IsHeard(u32 a_ui32Block) { return Pages().m_pSrvInput->GetBlock(a_ui32Block)->IsActive(); }
    void Frame(f64 a_fSeconds = k_fFrameTime)
    {
        Pages().m_pGraphic->m_pRenderer->m_ui32Flags |= CRenderer::k_SkipScene;
        StepFrame(a_fSeconds);
    }
    void Run(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        for (f64 left = a_fSeconds; left > 0.5 * a_fFrame; left -= a_fFrame)
            Frame(a_fFrame);
    }

    void TakeHero(u32 a_ui32Hero) // as a scene does
    {
        SendMessage(*GetHero(a_ui32Hero).GetOwner(), k_MsgHeroRelease, &GetHero(a_ui32Hero));
    }

    static constexpr u8 k_ui8Nobody = 7; // has won yet

    // Nothing of the contest is left, whoever has ended it.
    virtual void ExpectAllGivenBack()
    {
        for (CKHeroAccess* pHero : GetGroup().GetAllHeroes())
            EXPECT_EQ(pHero->GetOwner(), nullptr) << "hero " << u32(pHero->GetHeroIndex());
        EXPECT_FALSE(GetGroup().IsInputLocked());
        EXPECT_FALSE(GetGroup().IsHeroSwitchLocked());
        EXPECT_EQ(Clock().m_fTimeScale, 1.0f);
        EXPECT_TRUE(Pages().m_pSrvCamera->m_Holders.IsEmpty());
        for (u32 block = CKSrvInput::k_EventButton; block < CKSrvInput::k_Dance; ++block)
            EXPECT_FALSE(Pages().m_pSrvInput->GetBlock(block)->IsActive()) << "block " << block;
        const CKSoundList* pSounds = Get().m_pSounds;
        for (std::size_t i = 0; pSounds && i < pSounds->m_apSounds.size(); ++i)
            EXPECT_FALSE(pSounds->m_apSounds[i]->HasVoices()) << "sound " << i;
    }

    // Somebody ends it at each of these moments, which begin with one before it; a_rPlay leads there.
    void ExpectGivesBackAt(std::initializer_list<f64> a_afMoments, const std::function<void(f64)>& a_rPlay)
    {
        constexpr std::pair<const char*, void (*)(ContestBox&)> k_aEnds[] = {
            {"restart", [](ContestBox& r) { r.Loop().OnLevelRestart(); }},
            {"left", [](ContestBox& r) { r.Loop().OnLevelStop(); }},
            {"scene", [](ContestBox& r) { r.TakeHero(1); }},
            {"sector gone", [](ContestBox& r) { r.Get().Deactivate(); }},
        };
        ASSERT_NO_FATAL_FAILURE(Start());
        for (const auto& [szName, pEnd] : k_aEnds)
            for (const f64 moment : a_afMoments)
            {
                SCOPED_TRACE(std::string(szName) + " at " + std::to_string(moment));
                Frame();
                Game().m_EventWay.SetWinner(k_ui8Nobody);
                if (moment > 0.0)
                    Prepare();
                a_rPlay(moment);
                Loop().Freeze(); // a pause
                Frame();
                Loop().Unfreeze();
                EXPECT_NE(GetHero(1).GetOwner(), nullptr);
                pEnd(*this);
                ExpectAllGivenBack();
                Loop().OnLevelStart();
                Get().Activate();
            }
    }

    Contest& m_rDraft; // before it is written

private:
    // Each goes on for a while, unless somebody stops it.
    CKSoundList* AddSounds()
    {
        constexpr u32 k_ui32MostSounds = 10;
        auto& rDictionary = *m_Draft.New<CKSoundDictionary>();
        m_Draft.m_Contents.m_apObjects.push_back(&rDictionary);
        rDictionary.m_apWaves = {std::make_shared<audio::Wave>(audio::Wave{.m_aSamples = MakeTone(440.0, 2.0)})};
        auto* pList = m_Draft.New<CKSoundList>();
        for (u32 i = 0; i < k_ui32MostSounds; ++i)
            pList->m_apSounds.emplace_back(m_Draft.New<CKSound>())->m_pDictionary = &rDictionary;
        return pList;
    }

    const u32 m_ui32Players;
    Contest* m_pPlayed = nullptr;
};
