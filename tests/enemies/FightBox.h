#pragma once

// A meadow with a fight. The enemies are the test's own: they stand where their squad wants them, and are beaten when
// the test says so.

#include "authoring/Fights.h"
#include "authoring/Scripts.h"
#include "camera/CKSrvCamera.h"
#include "enemies/CKFightMessages.h"
#include "enemies/CKFightZoneSectorGrpRoot.h"
#include "enemies/CKFormationRecord.h"
#include "enemies/CKGrpPoolSquad.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "enemies/CKQ4EnemyCpnt.h"
#include "events/CKSrvCounter.h"
#include "tests/hero/HeroMeadow.h"

class Fighter : public CKClass<Fighter, CKHkEnemyBase, 2, 1060>
{
public:
    CKFormationRecord& GetFormationRecord() override { return m_Record; }
    void Spawn() override
    {
        Super::Spawn();
        ++s_i32Out;
    }
    void Despawn() override
    {
        Super::Despawn();
        --s_i32Out;
    }
    void PlaceAt(const CKVector3& a_vPosition, const CKVector3& a_vDirection, EnemyAppearance a_eHow) override
    {
        Super::PlaceAt(a_vPosition, a_vDirection, a_eHow);
        m_bWasSeen = Pages().m_pSrvCamera->TestSphereInFrustum({a_vPosition, 0.5f}) != CKSrvCamera::k_Outside;
    }
    void Update(const CKTimer& a_rTimer) override
    {
        Super::Update(a_rTimer);
        m_vPosition = m_Record.m_vPosition;
    }
    void Fall(bool a_bBeaten = true) { m_ui32Flags |= k_Released | (a_bBeaten ? k_OutOfPlay : 0u); }

    static inline i32 s_i32Out = 0; // spawned, and not yet given back
    CKFormationRecord m_Record;
    bool m_bWasSeen = false; // as he came in
};
inline const CKClassDescriptor<Fighter> s_FighterDescriptor;

class FightBox : public HeroMeadow
{
public:
    static constexpr f32 k_fRadius = 5.0f;

    FightBox()
    {
        Fighter::s_i32Out = 0;
        m_rManager.m_pEnemyGroup = &m_rEnemies;
        for (CKHkHeroBase* pHero : m_Team.m_rGroup.m_apHeroes)
            pHero->m_StartRecord.m_bHoldsPosition = true;
    }

    CKGrpPoolSquad& AddPool(u32 a_ui32Size)
    {
        std::vector<CKHkEnemyBase*> apFighters;
        for (u32 i = 0; i < a_ui32Size; ++i)
        {
            apFighters.push_back(m_Draft.New<Fighter>());
            apFighters.back()->m_pNode = m_Draft.New<CNode>();
            m_Draft.m_pSceneRoot->AddChild(*apFighters.back()->m_pNode);
        }
        return AddEnemyPool(m_Draft, m_rEnemies, apFighters, {m_Draft.New<CKQ4EnemyCpnt>()});
    }
    CKGrpFightZone& AddFight(const FightPlan& a_rPlan)
    {
        return ::AddFight(m_Draft, m_rEnemies, m_Team.m_rGroup, a_rPlan);
    }
    // How often this has happened is asked with GetCount, by the same order.
    void Count(CKEventList& a_rEvents)
    {
        Scripts scripts(m_Draft);
        CKIntegerCounter& rCounter = scripts.AddCounter(0, 100);
        scripts.AddTrigger(scripts.AddDomain()).When(a_rEvents).Send(rCounter, CKCounterBase::k_MsgAdd, 1);
    }

    // --- Of the level that plays
    CKGrpQ4Enemy& GetEnemies() { return *CKGrpQ4Enemy::Get(); }
    i32 GetCount(std::size_t a_Number) { return Pages().m_pSrvCounter->m_apIntegerCounters[a_Number]->GetValue(); }
    template <class T>
    std::vector<T*> GetGroups(CKGrpBase& a_rParent)
    {
        std::vector<T*> apGroups;
        for (CKGrpBase* pChild : a_rParent.GetChildGroups())
            if (T* pGroup = CastTo<T>(pChild))
                apGroups.push_back(pGroup);
        return apGroups;
    }
    CKGrpFightZone& GetZone(std::size_t a_Number = 0)
    {
        return *GetGroups<CKGrpFightZone>(*GetGroups<CKFightZoneSectorGrpRoot>(GetEnemies()).front()).at(a_Number);
    }
    CKGrpSquad& GetSquad(std::size_t a_Number = 0, std::size_t a_Zone = 0)
    {
        return *GetGroups<CKGrpSquad>(GetZone(a_Zone)).at(a_Number);
    }
    static std::vector<Fighter*> GetMembers(const CKGrpBase& a_rGroup) // the newest first
    {
        std::vector<Fighter*> apMembers;
        for (CKHkBase* pMember : a_rGroup.GetMemberList())
            apMembers.push_back(static_cast<Fighter*>(pMember));
        return apMembers;
    }
    std::size_t CountWaiting()
    {
        std::size_t count = 0;
        for (const CKGrpPoolSquad* pPool : GetGroups<CKGrpPoolSquad>(GetEnemies()))
            for (const Fighter* pFighter : GetMembers(*pPool))
                count += pFighter->IsDead() && pFighter->m_pNode->IsHidden() && !pFighter->m_pSquad;
        return count;
    }
    // So many of those who fight, at most.
    void Beat(std::size_t a_Count, bool a_bBeaten = true)
    {
        for (CKHkEnemyBase* pEnemy : GetEnemies().GetActiveEnemies())
            if (!(pEnemy->m_ui32Flags & CKHkEnemyBase::k_Released) && a_Count-- > 0)
                static_cast<Fighter*>(pEnemy)->Fall(a_bBeaten);
            else if (a_Count + 1 == 0)
                break;
    }
    void PutHero(const CKVector3& a_vPoint)
    {
        GetHero().PlaceOnGround(a_vPoint, {0.0f, 0.0f, 1.0f});
        Play(0.1);
    }

    CKGrpQ4Enemy& m_rEnemies = *m_Draft.NewGroup<CKGrpQ4Enemy>();
};
