#include "render/CKFlaggedPath.h"

#include "core/CKClass.h"
#include "render/CKSplineBase.h"

#include <algorithm>

static const CKClassDescriptor<CKFlaggedPath> s_Descriptor;

void CKFlaggedPath::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    u32 ui32Flags = u32(m_aFlagDistances.size());
    a_rIo.Fields(m_pCurve, ui32Flags, m_fCurrentDistance);
    a_rIo.Elements(m_aFlagDistances, ui32Flags);
    a_rIo.Elements(m_aFlagEvents, ui32Flags);
    a_rIo.CountedRecords<u32>(m_RollKeys, [](CKBodyIo& r, RollKey& k) { r.Fields(k.m_ui32Flag, k.m_fRoll); });
    if (!a_rIo.IsReading() || IsSound())
        return;
    a_rIo.MarkDamaged("has a path whose flags don't fit");
    m_aFlagDistances.clear();
    m_aFlagEvents.clear();
    m_RollKeys.clear();
}

bool CKFlaggedPath::IsSound() const
{
    const std::size_t flags = m_aFlagDistances.size();
    return m_aFlagEvents.size() == flags &&
           std::ranges::all_of(m_RollKeys, [&](const RollKey& k) { return k.m_ui32Flag < flags; });
}

f32 CKFlaggedPath::GetLength() const
{
    return m_pCurve ? m_pCurve->GetLength() : 0.0f;
}

// A flag is passed by whoever goes beyond it, not by whoever stops there.
std::size_t CKFlaggedPath::CountFlagsBefore(f32 a_fDistance) const
{
    return std::size_t(std::lower_bound(m_aFlagDistances.begin(), m_aFlagDistances.end(), a_fDistance) -
                       m_aFlagDistances.begin());
}

void CKFlaggedPath::Evaluate(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent, CKVector3* a_pvUp)
{
    const auto [first, end] = std::minmax({CountFlagsBefore(m_fCurrentDistance), CountFlagsBefore(a_fDistance)});
    for (std::size_t i = first; i < end; ++i)
        m_aFlagEvents[i].Send(this);
    EvaluateQuiet(a_rvPoint, a_fDistance, a_pvTangent, a_pvUp);
}

void CKFlaggedPath::EvaluateQuiet(CKVector3& a_rvPoint, f32 a_fDistance, CKVector3* a_pvTangent, CKVector3* a_pvUp)
{
    m_fCurrentDistance = a_fDistance;
    if (!m_pCurve)
        return;
    CKVector3 vTangent;
    m_pCurve->EvaluateAt(a_rvPoint, a_fDistance, a_pvTangent || a_pvUp ? &vTangent : nullptr);
    if (a_pvTangent)
        *a_pvTangent = vTangent;
    if (a_pvUp)
        *a_pvUp = GetUp(a_fDistance, vTangent);
}

CKVector3 CKFlaggedPath::GetUp(f32 a_fDistance, const CKVector3& a_vTangent) const
{
    constexpr f32 k_fSteep = 0.95f;
    if (std::abs(a_vTangent.y) > k_fSteep)
        return {0.0f, 0.0f, 1.0f};
    const f32 roll = GetRollAt(a_fDistance) * k_fDegreesToRadians;
    const CKVector3 vSide = CrossVector3(a_vTangent, k_vWorldUp);
    CKVector3 vUp = CrossVector3(vSide, a_vTangent) * std::cos(roll) + vSide * std::sin(roll);
    NormalizeVector3(vUp);
    return vUp;
}

f32 CKFlaggedPath::GetRollAt(f32 a_fDistance) const
{
    Place before;
    for (const RollKey& rKey : m_RollKeys)
    {
        const Place after = GetPlace(rKey);
        if (after.m_fDistance >= a_fDistance)
        {
            const f32 way = after.m_fDistance - before.m_fDistance;
            const f32 share = way > 0.0f ? (a_fDistance - before.m_fDistance) / way : 1.0f;
            return before.m_fRoll + (after.m_fRoll - before.m_fRoll) * share;
        }
        before = after;
    }
    return before.m_fRoll;
}

f32 CKFlaggedPath::GetStepValue(f32 a_fDistance) const
{
    if (a_fDistance == 0.0f)
        return GetRollAt(0.0f);
    f32 value = 0.0f;
    for (const RollKey& rKey : m_RollKeys)
    {
        const Place place = GetPlace(rKey);
        if (place.m_fDistance >= a_fDistance)
            break;
        value = place.m_fRoll;
    }
    return value;
}
