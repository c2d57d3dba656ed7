#pragma once

#include "core/CKMath.h"

#include <memory>

namespace gfx
{

class Atomic;
class Hierarchy;

// A place in the world and the tree of places below it. The scene graph reads and writes the fields itself; who links
// frames of a scene that may be drawn holds the engine's render mutex.
class Frame
{
public:
    enum Mark : u8
    {
        k_HierarchyDirty = 1, // these two on the root
        k_HierarchyObjectsDirty = 2,
        k_WorldDirty = 4,
        k_ObjectsDirty = 8,
    };

    Frame();
    ~Frame(); // its children become roots, its atomics are detached
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;

    void AddChild(Frame& a_rChild); // first in the list; leaves its old parent
    void Unlink();                  // becomes a root
    void MarkDirty();               // after changing m_Modelling

    void UpdateHierarchy();   // world matrices of the whole tree that it belongs to, where marked
    void UpdateDescendants(); // only of the frames below this one

    CKMatrix m_Modelling; // relative to the parent
    CKMatrix m_World;
    Frame* m_pParent = nullptr;
    Frame* m_pFirstChild = nullptr;
    Frame* m_pNextSibling = nullptr;
    Frame* m_pRoot = this;
    Atomic* m_pFirstAtomic = nullptr;
    u8 m_ui8Marks = 0;
    std::unique_ptr<Hierarchy> m_pHierarchy; // on the root frame of a skeleton
};

} // namespace gfx
