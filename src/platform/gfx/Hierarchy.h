#pragma once

#include "platform/gfx/Clip.h"

#include <memory>
#include <span>

namespace gfx
{

class Frame;

// A skeleton: its nodes in depth-first order and their matrices relative to the model.
class Hierarchy
{
public:
    struct Node
    {
        i32 m_i32Id = 0;
        bool m_bPop = false;  // has no children
        bool m_bPush = false; // has a sibling further on
    };

    explicit Hierarchy(std::span<const Node> a_aNodes);

    // A skeleton on a root frame of its own, which owns it.
    static std::unique_ptr<Frame> CreateFrame(std::span<const Node> a_aNodes);

    u32 GetNodeCount() const { return u32(m_aNodes.size()); }
    const std::vector<Node>& GetNodes() const { return m_aNodes; }
    i32 GetParent(u32 a_ui32Node) const { return m_ai32Parents[a_ui32Node]; } // -1: the model itself
    void UpdateMatrices() { UpdateMatrices(m_Own); }
    void UpdateMatrices(const Interpolator& a_rPose); // nodes that it doesn't cover keep their place

    std::vector<CKMatrix> m_aMatrices;
    Interpolator m_Own;
    Frame* m_pFrame = nullptr; // the skeleton's root frame
    bool m_bWatched = false; // its figure thins out only right before the lens, not wherever the camera clears its view

private:
    std::vector<Node> m_aNodes;
    std::vector<i32> m_ai32Parents;
};

} // namespace gfx
