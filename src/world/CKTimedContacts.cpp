#include "world/CKTimedContacts.h"

#include <algorithm>

bool CKTimedContacts::Add(const CKBaseObject* a_pObject, const CKBaseObject* a_pOwner, f32 a_fGrace, f32 a_fLimit)
{
    if (Refresh(a_pObject))
        return false;
    const bool known = Knows(a_pOwner);
    m_aContacts.push_back({a_pObject, a_pOwner, a_fGrace, a_fLimit});
    return !known;
}

bool CKTimedContacts::Refresh(const CKBaseObject* a_pObject)
{
    const auto same = std::ranges::find(m_aContacts, a_pObject, &Contact::m_pObject);
    if (same == m_aContacts.end())
        return false;
    same->m_bTouched = true;
    return true;
}

bool CKTimedContacts::Knows(const CKBaseObject* a_pOwner) const
{
    return a_pOwner && std::ranges::count(m_aContacts, a_pOwner, &Contact::m_pOwner) != 0;
}

void CKTimedContacts::Update(f32 a_fFrameTime)
{
    for (Contact& rContact : m_aContacts)
        for (f32 Contact::*pTimer : {&Contact::m_fGrace, &Contact::m_fLimit})
            if (rContact.*pTimer != k_fNoTimer)
                rContact.*pTimer -= a_fFrameTime;
    DropPast();
}

void CKTimedContacts::Expire()
{
    for (Contact& rContact : m_aContacts)
        rContact.m_fGrace = rContact.m_fLimit = k_fNoTimer;
    DropPast();
}

void CKTimedContacts::DropPast()
{
    std::erase_if(m_aContacts,
                  [](Contact& a_rContact)
                  {
                      if (!a_rContact.m_bTouched)
                          return !(a_rContact.m_fGrace > 0.0f);
                      a_rContact.m_bTouched = false;
                      return a_rContact.m_fLimit != k_fNoTimer && !(a_rContact.m_fLimit > 0.0f);
                  });
}
