#pragma once

// Sacks that somebody has buried. One of a level has them all; it needs its heroes and bonuses first.
//
//     BuriedSacks sacks(shop);
//     sacks.Put({vPlace, 30.0f}, BuriedSacks::k_Pennies);

#include "sample/levels/Workshop.h"

class CKGrpQ4BurriedBonus;
class CKSekens;

class BuriedSacks
{
public:
    enum Content : u8 // a number of the group's kinds
    {
        k_Pennies,
        k_Doubtful, // one in three is a trap
        k_Unburied,
    };

    explicit BuriedSacks(Workshop& a_rShop);

    void Put(const Place& a_rPlace, Content a_eContent) const; // with a mound over it
    void ShowKeys(const Place& a_rPlace) const;                // and what was missing, until one has been brought up

private:
    void AddKinds();
    void AddSacks();
    void AddTrap();
    void AddEffects();
    void AddSpeech();

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    CKGrpQ4BurriedBonus& m_rGroup;
    CKSekens* m_pNoDiveWords = nullptr;
    CKSekens* m_pTooFarWords = nullptr;
};
