#pragma once

// Zones only tell that somebody is inside. These ask about the hero who is meant.

#include "events/CKDetectorBase.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>
#include <span>

inline bool IsInZone(const CKHeroAccess& a_rHero, const CKDetectorBase* a_pZone)
{
    return a_pZone && a_pZone->IsActive() && a_pZone->Contains(a_rHero.GetPosition());
}

inline bool IsInAnyZone(const CKHeroAccess& a_rHero, std::span<CKDetectorBase* const> a_apZones)
{
    return std::ranges::any_of(a_apZones, [&](const CKDetectorBase* pZone) { return IsInZone(a_rHero, pZone); });
}
