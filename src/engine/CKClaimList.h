#pragma once

// Those who want a state: the players' input locked, a hero safe, an actor standing still. It lasts while anybody
// wants it. Each names himself and gives back only his own, so nobody needs to know of the others.
//
//     if (m_Sleepers.Set(a_rWho, true))
//         FallAsleep();

#include "core/CKTypes.h"

#include <vector>

class CKBaseObject;

class CKClaimList
{
public:
    bool Set(CKBaseObject& a_rWho, bool a_bOn); // true: the state has begun or ended with it
    bool ForgetSector(u32 a_ui32Sector);        // those who go with it want nothing any more; true: the state has ended
    void Clear() { m_apOwners.clear(); }

    bool IsEmpty() const { return m_apOwners.empty(); }
    bool Contains(const CKBaseObject& a_rWho) const;
    auto begin() const { return m_apOwners.begin(); }
    auto end() const { return m_apOwners.end(); }

    static bool LivesInSector(const CKBaseObject& a_rWho, u32 a_ui32Sector);

private:
    std::vector<CKBaseObject*> m_apOwners;
};
