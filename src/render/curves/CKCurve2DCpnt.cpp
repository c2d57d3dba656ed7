#include "render/curves/CKCurve2DCpnt.h"

#include "core/CKClass.h"

#include <algorithm>

static const CKClassDescriptor<CKCurve2DCpnt> s_Descriptor;

namespace
{

using Key = CKKeyArray::Key;

f32 ExtendLine(f32 a_fTime, const Key& a_rFrom, const Key& a_rTo)
{
    const f32 span = a_rTo.m_fTime - a_rFrom.m_fTime;
    if (!(span > 0.0f)) // a jump
        return a_rTo.m_fValue;
    return a_rFrom.m_fValue + (a_rTo.m_fValue - a_rFrom.m_fValue) * (a_fTime - a_rFrom.m_fTime) / span;
}

// From the second value to the third, in the direction of its neighbours at either end.
f32 CatmullRomSegment(f32 a_fShare, f32 a_fBefore, f32 a_fFrom, f32 a_fTo, f32 a_fAfter)
{
    const f32 u = a_fShare;
    const f32 u2 = u * u;
    const f32 u3 = u2 * u;
    return 0.5f * ((-u3 + 2.0f * u2 - u) * a_fBefore + (3.0f * u3 - 5.0f * u2 + 2.0f) * a_fFrom +
                   (-3.0f * u3 + 4.0f * u2 + u) * a_fTo + (u3 - u2) * a_fAfter);
}

} // namespace

void CKCurve2DCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_ui32Mode);
    a_rIo.Counted<u32>(m_aKeys);
}

f32 CKCurve2DCpnt::Evaluate(f32 a_fTime) const
{
    switch (m_ui32Mode)
    {
    case k_Linear:
        return EvaluateLinearCurve(a_fTime, m_aKeys);
    case k_Smooth:
        return EvaluateSmoothCurve(a_fTime, m_aKeys);
    default:
        return 0.0f;
    }
}

f32 EvaluateLinearCurve(f32 a_fTime, std::span<const Key> a_aKeys)
{
    if (a_aKeys.empty())
        return 0.0f;
    const auto next =
        std::find_if(a_aKeys.begin() + 1, a_aKeys.end(), [=](const Key& a_rKey) { return a_fTime <= a_rKey.m_fTime; });
    return next == a_aKeys.end() ? a_aKeys.back().m_fValue : ExtendLine(a_fTime, next[-1], *next);
}

f32 EvaluateSmoothCurve(f32 a_fTime, std::span<const Key> a_aKeys)
{
    if (a_aKeys.empty())
        return 0.0f;
    if (a_aKeys.size() == 1)
        return a_aKeys[0].m_fValue;
    if (a_aKeys.size() == 2)
        return ExtendLine(a_fTime, a_aKeys[0], a_aKeys[1]);
    for (std::size_t i = 0; i + 1 < a_aKeys.size(); ++i)
    {
        const Key& rFrom = a_aKeys[i];
        const Key& rTo = a_aKeys[i + 1];
        if (!(rFrom.m_fTime <= a_fTime && a_fTime <= rTo.m_fTime))
            continue;
        if (rFrom.m_fTime == rTo.m_fTime) // a jump
            return rTo.m_fValue;
        // The curve goes on beyond its ends as if mirrored there.
        const f32 before = i > 0 ? a_aKeys[i - 1].m_fValue : 2.0f * rFrom.m_fValue - rTo.m_fValue;
        const f32 after = i + 2 < a_aKeys.size() ? a_aKeys[i + 2].m_fValue : 2.0f * rTo.m_fValue - rFrom.m_fValue;
        return CatmullRomSegment((a_fTime - rFrom.m_fTime) / (rTo.m_fTime - rFrom.m_fTime), before, rFrom.m_fValue,
                                 rTo.m_fValue, after);
    }
    return 0.0f;
}
