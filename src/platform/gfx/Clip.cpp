#include "platform/gfx/Clip.h"

#include "core/CKQuaternion.h"

#include <algorithm>

namespace gfx
{

KeyFrame BlendKeyFrames(const KeyFrame& a_rA, const KeyFrame& a_rB, f32 a_fB)
{
    KeyFrame result;
    SlerpQuat(result.rotation, a_rA.rotation, a_rB.rotation, a_fB);
    result.translation = MixVector3(a_rA.translation, a_rB.translation, a_fB);
    return result;
}

Interpolator::Interpolator(u32 a_ui32NodeCount, u32 a_ui32FirstNode)
    : m_ui32FirstNode(a_ui32FirstNode), m_aPose(a_ui32NodeCount), m_aui32Keys(a_ui32NodeCount)
{
}

void Interpolator::SetClip(const Clip* a_pClip)
{
    m_pClip = a_pClip;
    std::fill(m_aui32Keys.begin(), m_aui32Keys.end(), 0);
    SetTime(0.0f);
}

void Interpolator::SetTime(f32 a_fTime)
{
    m_fTime = a_fTime;
    if (!m_pClip)
        return;
    // The clip is one of the whole skeleton, or just of these nodes.
    const std::vector<std::vector<Clip::Key>>& aTracks = m_pClip->m_aTracks;
    std::size_t nodes = std::min(m_aPose.size(), m_aui32Keys.size());
    std::size_t first = aTracks.size() >= m_ui32FirstNode + nodes ? m_ui32FirstNode : 0;
    std::size_t count = std::min(nodes, aTracks.size() - first);
    for (std::size_t i = 0; i < count; ++i)
    {
        const std::vector<Clip::Key>& aKeys = aTracks[first + i];
        if (aKeys.empty())
            continue;
        // Time mostly moves a little, so the key is near the last one.
        u32& rKey = m_aui32Keys[i];
        rKey = std::min(rKey, u32(aKeys.size() - 1)); // a sector may have brought another clip to the same address
        while (rKey > 0 && aKeys[rKey].m_fTime > a_fTime)
            --rKey;
        while (rKey + 1 < aKeys.size() && aKeys[rKey + 1].m_fTime <= a_fTime)
            ++rKey;
        const Clip::Key& rFrom = aKeys[rKey];
        if (rKey + 1 == aKeys.size() || a_fTime <= rFrom.m_fTime)
        {
            m_aPose[i] = rFrom.m_Pose;
            continue;
        }
        const Clip::Key& rTo = aKeys[rKey + 1];
        m_aPose[i] =
            BlendKeyFrames(rFrom.m_Pose, rTo.m_Pose, (a_fTime - rFrom.m_fTime) / (rTo.m_fTime - rFrom.m_fTime));
    }
}

} // namespace gfx
