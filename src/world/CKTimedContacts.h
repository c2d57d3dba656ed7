#pragma once

// Remembers who is in touch, so that a contact that lasts counts once. Whoever is touched in this frame is added again
// in every frame; the list is updated after that.

#include "core/CKBaseObject.h"

#include <vector>

class CKTimedContacts
{
public:
    static constexpr f32 k_fNoTimer = -1000.0f;

    CKTimedContacts() { m_aContacts.reserve(k_Crowd); }

    // True when neither the object nor anything else of its owner was in touch. A contact that ends is remembered for
    // the grace, and forgotten at the latest after the limit: then it counts again.
    bool Add(const CKBaseObject* a_pObject, const CKBaseObject* a_pOwner = nullptr, f32 a_fGrace = k_fNoTimer,
             f32 a_fLimit = k_fNoTimer);
    bool Refresh(const CKBaseObject* a_pObject); // it is still in touch; false when it wasn't
    bool Knows(const CKBaseObject* a_pOwner) const;
    void Update(f32 a_fFrameTime);
    void Expire(); // in place of an update: from now on, no grace and no limits for those that are there
    void Clear() { m_aContacts.clear(); }

private:
    struct Contact
    {
        const CKBaseObject* m_pObject = nullptr;
        const CKBaseObject* m_pOwner = nullptr;
        f32 m_fGrace = k_fNoTimer;
        f32 m_fLimit = k_fNoTimer;
        bool m_bTouched = true;
    };

    static constexpr std::size_t k_Crowd = 32; // in a fight, nothing is allocated for the next one who touches him

    void DropPast();

    std::vector<Contact> m_aContacts;
};
