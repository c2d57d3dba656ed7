#pragma once

// Heroes and enemies on a meadow. A fight is on, but nobody calls enemies to it, or sends them anywhere: the test does.

#include "enemies/CKGrpFightZone.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKGrpSquad.h"
#include "fx/nodes/CTrailNodeFx.h"
#include "tests/hero/Foe.h"
#include "tests/hero/HeroMeadow.h"

class FoeMeadow : public HeroMeadow
{
public:
    static constexpr CKBox k_Everywhere = {{25.0f, 9.0f, 25.0f}, {-25.0f, -2.0f, -25.0f}};

    FoeMeadow()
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
    }

    // Answers his numbers, which are his own.
    CKQ4EnemyCpnt& Add(u8 a_ui8Type = CKHkQ4Enemy::k_Rake, u32 a_ui32Variant = 0, bool a_bAttacks = true)
    {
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
        return *rFoe.m_pTuning;
    }
    // Nobody is there before he is brought.
    void BeginFight()
    {
        Start();
        for (CKHkBase* pMember : CKGrpEnemyBase::Get()->GetMemberList()) // the newest first
            m_apFoes.insert(m_apFoes.begin(), static_cast<Foe*>(pMember));
        CKGrpQ4Enemy::Get()->EnterZone(Zone());
    }

    // --- Once it has begun
    Foe& GetFoe(u32 a_ui32Number = 0) { return *m_apFoes[a_ui32Number]; }
    CKGrpFightZone& Zone() { return *m_apFoes.front()->m_pSquad->GetZone(); }

protected:
    CKGrpQ4Enemy& m_rEnemies = *m_Draft.NewGroup<CKGrpQ4Enemy>();
    CKGrpFightZone& m_rZone = *m_Draft.NewGroup<CKGrpFightZone>(&m_rEnemies);

private:
    Scenery m_Scenery;
    CKGrpSquad& m_rSquad = *m_Draft.NewGroup<CKGrpSquad>(&m_rZone);
    std::vector<Foe*> m_apFoes;
};
