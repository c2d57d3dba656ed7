#include "sample/figures/HeroMotion.h"

#include "core/CKShapes.h"

#include <algorithm>
#include <bit>

namespace figure
{
namespace
{
using Numbers = std::array<f32, sizeof(Stance) / sizeof(f32)>;

// No number goes beyond its keys.
f32 GetSlope(f32 a_fBefore, f32 a_fAfter)
{
    return a_fBefore * a_fAfter <= 0.0f ? 0.0f : 2.0f * a_fBefore * a_fAfter / (a_fBefore + a_fAfter);
}

Stance GetStance(const std::vector<Key>& a_aKeys, f32 a_fAt)
{
    std::size_t next = 1;
    while (next + 1 < a_aKeys.size() && a_aKeys[next].m_fAt < a_fAt)
        ++next;
    const auto getNumbers = [&](std::size_t a_Key) { return std::bit_cast<Numbers>(a_aKeys[a_Key].m_Stance); };
    const auto getLength = [&](std::size_t a_Key) { return a_aKeys[a_Key + 1].m_fAt - a_aKeys[a_Key].m_fAt; };
    const Numbers from = getNumbers(next - 1);
    const Numbers to = getNumbers(next);
    const Numbers before = next > 1 ? getNumbers(next - 2) : from;
    const Numbers after = next + 1 < a_aKeys.size() ? getNumbers(next + 1) : to;

    const f32 length = getLength(next - 1);
    const f32 t = std::clamp((a_fAt - a_aKeys[next - 1].m_fAt) / length, 0.0f, 1.0f);
    Numbers result;
    for (std::size_t i = 0; i < result.size(); ++i)
    {
        const f32 slope = (to[i] - from[i]) / length;
        const f32 start = next > 1 ? GetSlope((from[i] - before[i]) / getLength(next - 2), slope) : 0.0f;
        const f32 end = next + 1 < a_aKeys.size() ? GetSlope(slope, (after[i] - to[i]) / getLength(next)) : 0.0f;
        const f32 rest = 1.0f - t;
        result[i] = from[i] * rest * rest * (1.0f + 2.0f * t) + to[i] * t * t * (3.0f - 2.0f * t) +
                    length * t * rest * (start * rest - end * t);
    }
    return std::bit_cast<Stance>(result);
}
} // namespace

Pose TakeStance(const Stance& a_rStance)
{
    Pose pose;
    pose.Shift(a_rStance.m_vHips);
    pose.Turn(k_Pelvis, a_rStance.m_vPelvis);
    pose.Turn(k_Chest, a_rStance.m_vChest);
    pose.Turn(k_Head, a_rStance.m_vHead);

    CKQuaternion whole;
    QuatFromEulerDegrees(whole, a_rStance.m_vWhole);
    CKMatrix back;
    UnitQuatToMatrix({-whole.x, -whole.y, -whole.z, whole.w}, back);
    const CKVector3& vMiddle = k_aJoints[k_Pelvis].m_vPlace;
    for (const Side& rSide : {k_Left, k_Right})
    {
        const bool bLeft = rSide.m_fSign > 0.0f;
        const ArmStance& rArm = bLeft ? a_rStance.m_LeftArm : a_rStance.m_RightArm;
        const LegStance& rLeg = bLeft ? a_rStance.m_LeftLeg : a_rStance.m_RightLeg;
        pose.Turn(rSide.m_Arm.m_eUpper,
                  {rArm.m_vTurn.x, rSide.m_fSign * rArm.m_vTurn.y, rSide.m_fSign * rArm.m_vTurn.z});
        pose.Turn(rSide.m_Arm.m_eLower, {-rArm.m_fElbow, 0, -rSide.m_fSign * 4.0f});
        pose.PlaceFoot(rSide, {rSide.m_fSign * rLeg.m_vFoot.x, rLeg.m_vFoot.y, rLeg.m_vFoot.z}, rLeg.m_fRoll);

        const CKVector3 vGrip = {rSide.m_fSign * rArm.m_vGrip.x, rArm.m_vGrip.y, rArm.m_vGrip.z};
        pose.PlaceHand(rSide, vMiddle + TransformVector(back, vGrip - a_rStance.m_vMove - vMiddle), rArm.m_fHold);
    }
    pose.TurnWhole(a_rStance.m_vWhole);
    pose.Shift(a_rStance.m_vMove);
    return pose;
}

Stance Mirror(const Stance& a_rStance)
{
    Stance other = a_rStance;
    other.m_vMove.x = -other.m_vMove.x;
    other.m_vHips.x = -other.m_vHips.x;
    for (CKVector3* pvTurn : {&other.m_vWhole, &other.m_vPelvis, &other.m_vChest, &other.m_vHead})
        *pvTurn = {pvTurn->x, -pvTurn->y, -pvTurn->z};
    std::swap(other.m_LeftArm, other.m_RightArm);
    std::swap(other.m_LeftLeg, other.m_RightLeg);
    return other;
}

std::vector<Key> Mirror(std::vector<Key> a_aKeys)
{
    for (Key& rKey : a_aKeys)
        rKey.m_Stance = Mirror(rKey.m_Stance);
    return a_aKeys;
}

gfx::Clip Move(f32 a_fSeconds, const std::function<Stance(f32)>& a_rGetStance)
{
    constexpr f32 k_fPosesPerSecond = 30.0f;
    return Record(
        a_fSeconds, [&](f32 a_fPhase) { return TakeStance(a_rGetStance(a_fPhase)); },
        static_cast<u32>(std::max(6.0f, std::ceil(a_fSeconds * k_fPosesPerSecond))));
}

gfx::Clip Move(f32 a_fSeconds, const std::vector<Key>& a_aKeys)
{
    const f32 lag = std::min(0.035f / a_fSeconds, 0.15f);
    return Move(a_fSeconds,
                [&](f32 a_fPhase)
                {
                    Stance stance = GetStance(a_aKeys, a_fPhase);
                    const Stance late = GetStance(a_aKeys, a_fPhase - lag * 4.0f * a_fPhase * (1.0f - a_fPhase));
                    stance.m_vHead = late.m_vHead;
                    stance.m_LeftArm.m_vTurn = late.m_LeftArm.m_vTurn;
                    stance.m_LeftArm.m_fElbow = late.m_LeftArm.m_fElbow;
                    stance.m_RightArm.m_vTurn = late.m_RightArm.m_vTurn;
                    stance.m_RightArm.m_fElbow = late.m_RightArm.m_fElbow;
                    return stance;
                });
}

} // namespace figure
