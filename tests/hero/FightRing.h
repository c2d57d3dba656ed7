#pragma once

// Two heroes and dummies in a row, the first of whom the first hero looks at. Nobody follows anybody, unless there is a
// fight on.

#include "authoring/Effects.h"
#include "authoring/PracticeDummy.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKVibrationData.h"
#include "showcase/CKGrpShowRing.h"
#include "tests/hero/HeroMeadow.h"

constexpr CKVector3 k_vAhead = {0.0f, 0.0f, 1.0f};

class FightRing : public HeroMeadow
{
public:
    explicit FightRing(f32 a_fStrikePause = 0.0f, u32 a_ui32Dummies = 2, bool a_bFightIsOn = false)
    {
        for (const u32 i : {0, 1, 2})
            GiveClips(i);
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = !a_bFightIsOn;
        m_rEnemies.m_Place.radius = a_bFightIsOn ? 12.0f : 0.0f;
        m_rManager.m_pEnemyGroup = &m_rEnemies;
        m_rManager.m_HudRules.m_fGaugeBase = 20.0f; // so long he can carry somebody
        m_rManager.m_HudRules.m_fStockShowDuration = 20.0f;
        m_rManager.m_HudRules.m_ui8StockMax = 9;
        for (u32 i = 0; i < a_ui32Dummies; ++i)
            AddDummy(i == 0 ? a_fStrikePause : 0.0f);
        AddBlasts();
        Start();
        const auto apEnemies = CKGrpEnemyBase::Get()->GetActiveEnemies(); // the last one of the file comes first
        for (CKHkEnemyBase* pEnemy : apEnemies)
            m_apDummies.insert(m_apDummies.begin(), static_cast<CKHkShowDummy*>(pEnemy));
        GetPlayer().m_ui16MovesLearned = 0xFFFF;
        FaceDummy(1.0f);
    }

    CKHkShowDummy& GetDummy(u32 a_ui32Number = 0) { return *m_apDummies[a_ui32Number]; }
    CKQ4Player& GetPlayer() { return *CKQ4GameManager::Get()->GetCurrentPlayer(); }
    void FaceDummy(f32 a_fDistance, u32 a_ui32Hero = 0)
    {
        GetHero(a_ui32Hero).PlaceOnGround(GetDummy().m_vPosition - k_vAhead * a_fDistance, k_vAhead);
        GetHero(a_ui32Hero).m_vWantedDirection = k_vAhead;
        Play(0.1);
    }
    // The acts that he goes through, one after the other.
    std::vector<HeroAct> Watch(f64 a_fSeconds, CKHkQ4Hero& a_rHero)
    {
        std::vector<HeroAct> aeActs;
        for (f64 left = a_fSeconds; left > 0.0; left -= k_fFrameTime)
        {
            StepFrame();
            if (aeActs.empty() || aeActs.back() != a_rHero.GetAct())
                aeActs.push_back(a_rHero.GetAct());
        }
        return aeActs;
    }
    std::vector<HeroAct> Press(platform::Key a_eKey, f64 a_fSeconds)
    {
        TapKey(a_eKey);
        return Watch(a_fSeconds, GetHero());
    }
    void FillStock(u32 a_ui32Shots)
    {
        for (u32 i = 0; i < a_ui32Shots; ++i)
            CKQ4GameManager::Get()->IncrementStock();
    }
    static constexpr u32 k_ui32Cursor = 20;
    // Of the blasts and cursors that are seen now.
    std::vector<u32> GetEffects()
    {
        std::vector<u32> aui32Variants;
        for (const CKSrvFx::FxClass& rClass : Pages().m_pSrvFx->m_aClasses)
            for (const CKSrvFx::Variant& rVariant : rClass.m_aVariants)
                for (const CKFxBase* pEffect : rVariant.m_apInstances)
                    if (!pEffect->IsIdle())
                        aui32Variants.push_back(rVariant.m_ui8Key);
        return aui32Variants;
    }

private:
    void AddDummy(f32 a_fStrikePause)
    {
        ShapeBuilder body;
        body.AddBlock({-0.3f, 0.0f, -0.3f}, {0.3f, 1.7f, 0.3f}, 1.0f);
        CNode& rFigure =
            *m_Scenery.AddNode(*m_Draft.m_pSceneRoot, {3.0f * f32(m_ui32DummyCount++), 0.0f, 3.0f}, 180.0f);
        m_Scenery.AddGeometry(rFigure, body);
        CKHkShowDummy& rDummy = AddPracticeDummy(m_Draft, m_rEnemies, rFigure);
        rDummy.m_fStrikePause = a_fStrikePause;
        rDummy.m_pBlowFx = &m_rBlow;
    }
    // The first hero's kinds of blasts differ by their variant, and so does the blow: 0.
    void AddBlasts()
    {
        const auto prepare = [this](CKExplosionFxData& a_rBlast, std::size_t a_Variant)
        {
            a_rBlast.m_ui8Variant = static_cast<u8>(a_Variant);
            a_rBlast.m_pVibration = m_Draft.New<CKVibrationData>();
            a_rBlast.m_pVibration->m_ui8WeakMotor = 100;
            AddFxPool<CKExplosionNodeFx>(m_Draft, a_rBlast, 2);
        };
        prepare(m_rBlow, 0);
        auto& rHero = static_cast<CKHkQ4Hero&>(*m_Team.m_rGroup.m_apHeroes[0]);
        for (std::size_t i = 0; i < CKHkQ4Hero::k_ExplosionCount; ++i)
        {
            auto* pBlast = m_Draft.New<CKExplosionFxData>();
            prepare(*pBlast, i + 1);
            CKExplosionEmitter& rRing = pBlast->m_aEmitters.emplace_back();
            rRing.m_eKind = CKExplosionEmitter::Kind::ShockWave;
            rRing.m_pFxData = m_Draft.New<CKShockWaveFxData>(); // has the attack's number
            rHero.m_apExplosionFx[i] = pBlast;
        }
        auto* pCursor = m_Draft.New<CKTargetCursorFxData>();
        pCursor->m_ui8Variant = k_ui32Cursor;
        m_Team.m_rGroup.m_pTargetCursorClass = pCursor;
        for (CKTargetCursorNodeFx* pPlayer :
             AddFxPool<CKTargetCursorNodeFx>(m_Draft, *pCursor, 2, {.m_pMesh = MakeStrip(4)}))
            pPlayer->m_pCursorNode = pPlayer->m_pNode;
    }

    Scenery m_Scenery;
    CKGrpShowRing& m_rEnemies = *m_Draft.NewGroup<CKGrpShowRing>();
    CKExplosionFxData& m_rBlow = *m_Draft.New<CKExplosionFxData>();
    u32 m_ui32DummyCount = 0;
    std::vector<CKHkShowDummy*> m_apDummies;
};
