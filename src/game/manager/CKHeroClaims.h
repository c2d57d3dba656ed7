#pragma once

// What offers itself to the players' heroes. The offers last one frame, and a hero hears only the most important one.

#include "core/CKBaseObject.h"
#include "input/CKInputActions.h"

#include <array>
#include <vector>

class CKBaseObject;
class CKGrpHeroBase;

class CKHeroClaims
{
public:
    struct Claim
    {
        CKBaseObject* m_pObject = nullptr;
        u8 m_ui8Kind = 0; // CKHeroAccess::AttachMode
    };

    // False: he has better things to do.
    bool Add(CKBaseObject& a_rObject, u8 a_ui8Kind, const CKGrpHeroBase& a_rHeroes, u32 a_ui32Player);
    void AddForOnlooker(CKBaseObject& a_rObject) { m_aClaims.back() = {&a_rObject}; } // he has no hero who could refuse
    Claim Get(u32 a_ui32Player) const;
    void Clear() { m_aClaims = {}; }

    std::vector<u32> m_ClassPriorityList; // class ids, the most important first

private:
    bool IsOutranked(CKFullClassId a_New, CKFullClassId a_Current) const;

    std::array<Claim, k_ui32InputPlayerCount> m_aClaims;
};
