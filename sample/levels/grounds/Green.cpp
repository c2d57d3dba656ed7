// The lie of the land of the practice green.

#include "sample/levels/grounds/Grounds.h"

namespace
{
constexpr f32 k_fLevel = 2.0f;
constexpr CKVector2 k_vHalf = {48.0f, 32.0f};

// From the green's border; 0 inside.
f32 GetDistanceOutside(const CKVector3& a_vPoint)
{
    return std::hypot(std::max(std::abs(a_vPoint.x) - k_vHalf.x, 0.0f),
                      std::max(std::abs(a_vPoint.z) - k_vHalf.y, 0.0f));
}
} // namespace

Setting MakeGreen(f32 a_fSlope)
{
    const auto getKnot = [=](const CKVector3& a_vPoint) -> Land::Knot
    {
        const f32 outside = GetDistanceOutside(a_vPoint);
        const f32 slope = a_fSlope * Ease(-15.0f, -30.0f, a_vPoint.z) * Ease(-75.0f, -40.0f, a_vPoint.z) *
                          Ease(12.0f + 0.3f * outside, 4.0f, std::abs(a_vPoint.x - 6.0f));
        const f32 rolling = Ease(2.0f, 30.0f, outside) * 1.5f * (1.0f + GetRoughness(a_vPoint, 21.0f, 2));
        const f32 knoll = 3.5f * Ease(16.0f, 4.0f, DistanceXZ(a_vPoint, k_MillOfGreen.m_vPoint));
        const f32 hollow = 1.1f * Ease(3.6f, 0.8f, DistanceXZ(a_vPoint, k_vHollowOfGreen));
        const f32 leeway = std::min(k_vHalf.x - std::abs(a_vPoint.x), k_vHalf.y - std::abs(a_vPoint.z));
        return {.m_fHeight = k_fLevel + slope + rolling + knoll - hollow + std::max(GetFarHills(a_vPoint), -0.5f),
                .m_fLeeway = leeway};
    };
    return {Land(getKnot), k_Morning};
}
