#pragma once

// Two heroes and enemies in a row, the first of whom the first hero looks at. They take any number of blows. Nobody
// follows anybody, unless the heroes are told that a fight is on.

#include "authoring/Effects.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "fx/effects/CKExplosionFx.h"
#include "fx/effects/CKShockWaveFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "game/progress/CKQ4Player.h"
#include "input/CKVibrationData.h"
#include "tests/hero/FoeMeadow.h"

constexpr CKVector3 k_vAhead = {0.0f, 0.0f, 1.0f};

class FightRing : public FoeMeadow
{
public:
    static constexpr f32 k_fOnce = 100.0f;

    // Only the first enemy strikes, and only with some time between his blows.
    explicit FightRing(f32 a_fAttackInterval = 0.0f, u32 a_ui32Foes = 2, bool a_bFightIsOn = false)
    {
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = !a_bFightIsOn;
        m_rZone.m_pComponent->m_bSecondAlert = a_bFightIsOn;
        m_rZone.m_pComponent->m_fAttackInterval = a_fAttackInterval;
        m_rManager.m_HudRules.m_fGaugeBase = 20.0f; // so long he can carry somebody
        m_rManager.m_HudRules.m_fStockShowDuration = 20.0f;
        m_rManager.m_HudRules.m_ui8StockMax = 9;
        for (u32 i = 0; i < a_ui32Foes; ++i)
        {
            CKQ4EnemyCpnt& rPatient = Add(Foe::k_Rake, 0, i == 0 && a_fAttackInterval > 0.0f);
            rPatient.m_ui32HitPoints = 1000;
            rPatient.m_fStunDuration = 100.0f;
            rPatient.m_fKnockbackFactor = 0.3f;
            rPatient.m_pHitEffect = &m_rBlow;
        }
        AddBlasts();
        BeginFight();
        GetPlayer().m_ui16MovesLearned = 0xFFFF;
        for (u32 i = 1; i < a_ui32Foes; ++i)
            BringFoe(i);
        FaceFoe(1.0f);
    }

    CKQ4Player& GetPlayer() { return *CKQ4GameManager::Get()->GetCurrentPlayer(); }
    void BringFoe(u32 a_ui32Foe) { GetFoe(a_ui32Foe).Bring({3.0f * f32(a_ui32Foe), 0.0f, 3.0f}); }
    // The first enemy stands in his place again, and the hero before him.
    void FaceFoe(f32 a_fDistance, u32 a_ui32Hero = 0)
    {
        BringFoe(0);
        PutBefore(a_fDistance, a_ui32Hero);
    }
    // Whom he can grab.
    void FaceDizzyFoe(f32 a_fDistance, u32 a_ui32Hero = 0)
    {
        BringFoe(0);
        Play(0.1);
        StrikeFoe(*this, GetFoe(), GetHero(1), HeroAttack::SweepFinish);
        Play(0.5);
        PutBefore(a_fDistance, a_ui32Hero);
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
    void PutBefore(f32 a_fDistance, u32 a_ui32Hero)
    {
        GetHero(a_ui32Hero).PlaceOnGround(GetFoe().m_vPosition - k_vAhead * a_fDistance, k_vAhead);
        GetHero(a_ui32Hero).m_vWantedDirection = k_vAhead;
        Play(0.1);
        GetFoe().m_ui32BlowsTaken = 0;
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

    CKExplosionFxData& m_rBlow = *m_Draft.New<CKExplosionFxData>();
};
