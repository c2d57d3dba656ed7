#pragma once

#include "core/CKMath.h"

#include <array>
#include <vector>

namespace gfx
{

// Where a node of a skeleton stands, relative to its parent.
struct KeyFrame
{
    CKQuaternion rotation;
    CKVector3 translation;
};
KeyFrame BlendKeyFrames(const KeyFrame& a_rA, const KeyFrame& a_rB, f32 a_fB); // 0: A, 1: B

// A recorded movement of a skeleton.
struct Clip
{
    struct Key
    {
        f32 m_fTime = 0.0f;
        KeyFrame m_Pose;
    };

    f32 m_fDuration = 1.0f;
    std::vector<std::vector<Key>> m_aTracks; // one a node, keys by time

    std::array<u8, 16> m_aui8Reserved = {}; // the engine's own data
    f32 m_fRadius = 0.0f;                   // holds the whole model at any time
    CKVector3 m_vCentre;
};

// A pose of some nodes of a skeleton, taken from a clip or written from outside.
class Interpolator
{
public:
    explicit Interpolator(u32 a_ui32NodeCount = 0, u32 a_ui32FirstNode = 0);

    void SetClip(const Clip* a_pClip); // null keeps the pose; else it shows the clip's start
    const Clip* GetClip() const { return m_pClip; }
    void SetTime(f32 a_fTime); // the pose of that time, between 0 and the duration; as cheap forwards as backwards
    f32 GetTime() const { return m_fTime; }

    // Of a node of the skeleton; null for one that isn't covered.
    KeyFrame* FindNode(u32 a_ui32Node)
    {
        return a_ui32Node - m_ui32FirstNode < m_aPose.size() ? &m_aPose[a_ui32Node - m_ui32FirstNode] : nullptr;
    }

    u32 m_ui32FirstNode = 0;
    std::vector<KeyFrame> m_aPose; // from the first node on

private:
    const Clip* m_pClip = nullptr;
    f32 m_fTime = 0.0f;
    std::vector<u32> m_aui32Keys; // per node, the key last found
};

} // namespace gfx
