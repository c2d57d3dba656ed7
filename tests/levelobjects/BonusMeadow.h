#pragma once

// A meadow with pennies: a pool, and beacons where the test wants them.

#include "authoring/Beacons.h"
#include "game/progress/CKQ4Player.h"
#include "levelobjects/CKBonusCpnt.h"
#include "levelobjects/CKGrpBonus.h"
#include "levelobjects/CKGrpQ4BonusPool.h"
#include "levelobjects/CKHkBasicBonus.h"
#include "tests/hero/HeroMeadow.h"
#include "world/CKSrvBeacon.h"

class BonusMeadow : public HeroMeadow
{
public:
    explicit BonusMeadow(u32 a_ui32Count = 10, u8 a_ui8Kind = CKQ4GameManager::k_Coin) : m_ui8Kind(a_ui8Kind)
    {
        auto& rGroup = *m_Draft.NewGroup<CKGrpBonus>();
        m_rManager.m_pBonusGroup = &rGroup;
        m_pPool = m_Draft.NewGroup<CKGrpQ4BonusPool>(&rGroup);
        m_pPool->m_ui32Kind = m_pPool->m_ui32BeaconKind = a_ui8Kind;
        m_pPool->m_ui32MaxPlaced = 8;
        m_pPool->m_pData = m_Draft.New<CKBonusCpnt>();
        for (u32 i = 0; i < a_ui32Count; ++i)
        {
            auto* pBonus = m_Draft.New<CKHkBasicBonus>();
            pBonus->m_pNode = m_Draft.New<CNode>();
            m_Draft.m_pSceneRoot->AddChild(*pBonus->m_pNode);
            m_pPool->AddMember(pBonus);
        }
    }
    std::vector<CKBeaconRef> PutAt(std::vector<BeaconPlace> a_aPlaces)
    {
        BeaconKind kind = GetBonusBeacons(m_ui8Kind);
        kind.m_pOwner = m_pPool;
        return AddBeacons(m_Draft, 0, kind, a_aPlaces);
    }

    // Of the level that plays.
    void Start()
    {
        HeroMeadow::Start();
        m_pPool = CastTo<CKGrpQ4BonusPool>(CKQ4GameManager::Get()->m_pBonusGroup->m_pFirstChildGroup);
    }
    std::vector<CKHkBasicBonus*> GetVisible() const
    {
        std::vector<CKHkBasicBonus*> apVisible;
        for (CKHkBase* pMember : m_pPool->GetMemberList())
            if (auto* pBonus = static_cast<CKHkBasicBonus*>(pMember); !pBonus->IsHidden())
                apVisible.push_back(pBonus);
        return apVisible;
    }
    u32 GetMoney() const { return CKQ4GameManager::Get()->GetCurrentPlayer()->m_ui32Money; }

    CKGrpQ4BonusPool* m_pPool = nullptr;
    const u8 m_ui8Kind;
};
