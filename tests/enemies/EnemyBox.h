#pragma once

// One enemy and the heroes on a meadow. A fight is on.

#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "tests/hero/Foe.h"
#include "tests/hero/HeroMeadow.h"

class EnemyBox : public HeroMeadow
{
public:
    static constexpr CKBox k_Everywhere = {{25.0f, 9.0f, 25.0f}, {-25.0f, -2.0f, -25.0f}};

    explicit EnemyBox(u8 a_ui8Type = CKHkQ4Enemy::k_Rake, u32 a_ui32Variant = 0, bool a_bAttacks = true)
    {
        for (const u32 i : {0, 1, 2})
            GiveClips(i);
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = true;
        m_rManager.m_pEnemyGroup = &m_rEnemies;
        AddEnemyHits(m_rEnemies);
        m_rZone.m_pComponent = m_Draft.New<CKQ4FightZoneCpnt>();
        m_rZone.m_ZoneBox = m_rZone.m_ActivationBox = k_Everywhere;
        m_rSquad.m_aSteps.resize(1);

        Foe& rFoe = AddFoe(m_Draft, m_Scenery, a_ui8Type);
        for (u32 i = 0; i < 3; ++i)
        {
            auto* pRibbons = m_Draft.New<CTrailNodeFx>();
            pRibbons->SetFlags(CTrailNodeFx::k_FixedPoints, true);
            pRibbons->m_aTrails.resize(2);
            rFoe.m_aTrails.push_back({pRibbons});
        }
        rFoe.m_pSquad = &m_rSquad;
        rFoe.m_pTuning = &AddEnemyTuning(m_Draft, a_ui8Type, a_ui32Variant, a_bAttacks);
        m_rEnemies.AddMember(&rFoe);
        Start();
        for (CKHkBase* pMember : CKGrpEnemyBase::Get()->GetMemberList())
            m_pEnemy = CastTo<Foe>(pMember);
        CKGrpQ4Enemy::Get()->EnterZone(Zone());
        Bring({0.0f, 0.0f, 3.0f});
    }

    Foe& Enemy() { return *m_pEnemy; }
    CKGrpFightZone& Zone() { return *m_pEnemy->m_pSquad->GetZone(); }
    void Bring(const CKVector3& a_vPlace, EnemyAppearance a_eHow = EnemyAppearance::OnHisSlot)
    {
        m_pEnemy->Bring(a_vPlace, {0.0f, 0.0f, -1.0f}, a_eHow);
        Play(0.1);
    }
    void Strike(HeroAttack a_eAttack) { StrikeFoe(*this, *m_pEnemy, GetHero(), a_eAttack); }
    // The states that he goes through, one after the other, in short form: 0 to 9, then a to j; - for none.
    std::string Watch(f64 a_fSeconds, f64 a_fFrame = k_fFrameTime)
    {
        std::string sStates;
        const auto note = [&]
        {
            const u8 ui8State = m_pEnemy->GetState();
            const char cState = ui8State == k_ui8NoState ? '-' : "0123456789abcdefghij"[ui8State];
            if (sStates.empty() || sStates.back() != cState)
                sStates += cState;
        };
        note();
        for (f64 left = a_fSeconds; left > 0.0; left -= a_fFrame)
        {
            StepFrame(a_fFrame);
            note();
        }
        return sStates;
    }

private:
    Scenery m_Scenery;
    CKGrpQ4Enemy& m_rEnemies = *m_Draft.NewGroup<CKGrpQ4Enemy>();
    CKGrpFightZone& m_rZone = *m_Draft.NewGroup<CKGrpFightZone>(&m_rEnemies);
    CKGrpSquad& m_rSquad = *m_Draft.NewGroup<CKGrpSquad>(&m_rZone);
    Foe* m_pEnemy = nullptr;
};
