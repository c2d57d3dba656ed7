#pragma once

// A pool whose bonuses count in this game. The fizz is for the first hero alone: whoever picks it up, it flies on to
// him.

#include "levelobjects/CKGrpBonusPool.h"

class CKSekensLauncherCpnt;

class CKGrpQ4BonusPool : public CKClass<CKGrpQ4BonusPool, CKGrpBonusPool, 4, 31>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    bool AcceptsGround(const CCollisionMeshBase* a_pGround) const override;
    CKHeroAccess* RedirectCollector(CKHeroAccess& a_rHero) override;
    void OnCollected(CKHeroAccess& a_rHero, const CKHkBasicBonus& a_rBonus) override;

    CKSekensLauncherCpnt* m_pSpeech = nullptr; // 0: it is for somebody else

protected:
    bool CanCollect(const CKHeroAccess& a_rHero) const override;
    void OnStatesRestored(u32 a_ui32Sector) override;
    void OnSectorReset(u32 a_ui32Sector) override;
    void OnRecalled(CKHeroAccess& a_rHero, const CKHkBasicBonus& a_rBonus) override;

private:
    CKHeroAccess* FindOtherDrinker(const CKHeroAccess& a_rHero) const; // null: what he has picked up is for him
    void TakeAwayUpgrades() const;
};
