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
#include "input/CKSrvInput.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "tests/hero/HeroBox.h"
#include "tests/support/Hands.h"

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

    static constexpr u8 k_ui8Nobody = 7; // has won yet

    // Nothing of the contest is left, whoever has ended it.
    void ExpectAllGivenBack()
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
