// What scripts ask a fight zone.

#include "core/CKShapes.h"
#include "enemies/CKGrpFightZone.h"
#include "events/CKCallbackDescriptor.h"
#include "hero/CKGrpHeroBase.h"
#include "hero/CKHeroAccess.h"

#include <algorithm>

i32 CKGrpFightZone::BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind)
{
    using Zone = CKGrpFightZone;
    if (a_ui32Kind != 0)
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    switch (a_rDescriptor.m_ui32Number)
    {
    case k_IsArmed:
        a_rDescriptor.SetBoolCallback<&Zone::IsArmed>();
        return 0;
    case k_IsHeroInZone:
        a_rDescriptor.SetBoolCallback<&Zone::IsHeroInZone>();
        return 0;
    case k_TypeTotal:
        a_rDescriptor.SetIntCallback<&Zone::GetTypeTotal>();
        return 0;
    case k_Total:
        a_rDescriptor.SetIntCallback<&Zone::GetTotal>();
        return 0;
    case k_TypeSpawned:
        a_rDescriptor.SetIntCallback<&Zone::GetTypeSpawned>();
        return 0;
    case k_Spawned:
        a_rDescriptor.SetIntCallback<&Zone::GetSpawned>();
        return 0;
    case k_TypeLeft:
        a_rDescriptor.SetIntCallback<&Zone::GetTypeLeft>();
        return 0;
    case k_Left:
        a_rDescriptor.SetIntCallback<&Zone::GetLeft>();
        return 0;
    case k_TypeMax:
        a_rDescriptor.SetIntCallback<&Zone::GetTypeMax>();
        return 0;
    case k_Max:
        a_rDescriptor.SetIntCallback<&Zone::GetMax>();
        return 0;
    case k_PointDistance:
        a_rDescriptor.SetFloatCallback<&Zone::GetPointDistance>();
        return 0;
    case k_HasTimers:
        a_rDescriptor.SetBoolCallback<&Zone::HasTimers>();
        return 0;
    case k_IsEmpty:
        a_rDescriptor.SetBoolCallback<&Zone::IsEmpty>();
        return 0;
    default:
        return Super::BindAction(a_rDescriptor, a_ui32Kind);
    }
}

// --- By type

i32 CKGrpFightZone::GetTypeTotal(u32 a_ui32Type) const
{
    i32 i32Total = 0;
    ForEachSquad([&](const CKGrpSquad& a_rSquad) { i32Total += a_rSquad.GetTypeTotal(a_ui32Type); });
    return i32Total;
}

i32 CKGrpFightZone::GetTypePresent(u32 a_ui32Type) const
{
    i32 i32Present = 0;
    ForEachSquad([&](const CKGrpSquad& a_rSquad) { i32Present += a_rSquad.GetTypePresent(a_ui32Type); });
    return i32Present;
}

i32 CKGrpFightZone::GetTypeSpawned(u32 a_ui32Type) const
{
    return a_ui32Type < m_aTypes.size() ? m_aTypes[a_ui32Type].m_i16Spawned : 0;
}

i32 CKGrpFightZone::GetTypeMax(u32 a_ui32Type) const
{
    return a_ui32Type < m_aTypes.size() ? std::max<i32>(m_aTypes[a_ui32Type].m_i16Max, 0) : 0;
}

i32 CKGrpFightZone::GetTypeLeft(u32 a_ui32Type) const
{
    const i32 i32Max = GetTypeMax(a_ui32Type);
    return i32Max == 0 ? 0 : i32Max - GetTypeSpawned(a_ui32Type) + GetTypePresent(a_ui32Type);
}

// --- Of all types

template <class Function>
i32 CKGrpFightZone::SumTypes(Function a_Function) const
{
    i32 i32Sum = 0;
    for (u32 i = 0; i < m_aTypes.size(); ++i)
        i32Sum += a_Function(i);
    return i32Sum;
}

bool CKGrpFightZone::HasEnd() const
{
    return std::ranges::all_of(m_aTypes, [](const CKFightZoneType& a_rType) { return a_rType.m_i16Max > 0; });
}

i32 CKGrpFightZone::GetTotal() const
{
    return SumTypes([this](u32 a_ui32Type) { return GetTypeTotal(a_ui32Type); });
}

i32 CKGrpFightZone::GetSpawned() const
{
    return SumTypes([this](u32 a_ui32Type) { return GetTypeSpawned(a_ui32Type); });
}

i32 CKGrpFightZone::GetLeft() const
{
    return HasEnd() ? SumTypes([this](u32 a_ui32Type) { return GetTypeLeft(a_ui32Type); }) : 0;
}

i32 CKGrpFightZone::GetMax() const
{
    return HasEnd() ? SumTypes([this](u32 a_ui32Type) { return GetTypeMax(a_ui32Type); }) : 0;
}

bool CKGrpFightZone::HasTimers() const
{
    bool bAny = false;
    ForEachSquad([&](const CKGrpSquad& a_rSquad) { bAny |= a_rSquad.HasTimers(); });
    return bAny;
}

// --- Where heroes are

bool CKGrpFightZone::IsPlayerIn(const CKBox& a_rBox)
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    return pHeroes && std::ranges::any_of(pHeroes->GetControlledHeroes(), [&](const CKHeroAccess* a_pHero)
                                          { return IsPointInBox(a_rBox, a_pHero->GetPosition()); });
}

f32 CKGrpFightZone::GetPointDistance(u32 a_ui32Point) const
{
    const auto* pHeroes = CKGrpHeroBase::Get();
    if (!pHeroes || pHeroes->GetControlledHeroes().empty() || a_ui32Point >= m_av3Points.size())
        return 0.0f;
    f32 nearest = std::numeric_limits<f32>::max();
    for (const CKHeroAccess* pHero : pHeroes->GetControlledHeroes())
        nearest = std::min(nearest, DistanceXZ(pHero->GetGroundPosition(), m_av3Points[a_ui32Point]));
    return nearest;
}
