#pragma once

#include "core/CKMath.h"

#include <memory>
#include <optional>

namespace gfx
{

class Atomic;
class Hierarchy;

// A figure gives way as a whole to what the camera wants to show, with all that hangs from it.
struct Figure
{
    CKVector3 m_vPlace;
    bool m_bWatched = false; // only right before the lens
};

// A place in the world and the tree of places below it. Whoever links frames of a scene that may be drawn holds the
// engine's render mutex.
class Frame
{
public:
    Frame();
    ~Frame(); // its children become roots, its atomics are detached
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;

    void AddChild(Frame& a_rChild); // first in the list; leaves its old parent
    void Unlink();                  // becomes a root

    void MarkDirty();                                                      // after changing m_Modelling
    bool IsTreeDirty() const { return m_pRoot->m_pFirstDirty != nullptr; } // some frame of its tree is marked
    bool IsDirty() const { return m_ppDirtyLink != nullptr; }              // this one is; those above may be as well
    void UpdateHierarchy();   // world matrices of the whole tree that it belongs to, where marked
    void UpdateDescendants(); // of all frames below this one, after changing m_World

    CKMatrix m_Modelling; // relative to the parent
    CKMatrix m_World;
    std::unique_ptr<Hierarchy> m_pHierarchy; // on the root frame of a skeleton
    Atomic* m_pFirstAtomic = nullptr;
    std::optional<Figure> m_Bearer; // on a root frame: whom it hangs from
    Frame* m_pRoot = this;
    Frame* m_pParent = nullptr;
    Frame* m_pFirstChild = nullptr;
    Frame* m_pNextSibling = nullptr;
    // The world matrix or an atomic's sphere has changed since somebody last looked at what the frame carries.
    bool m_bObjectsDirty = false;

private:
    void Unmark();
    void SetRoot(Frame* a_pRoot);
    void UpdateSubtree();

    Frame** m_ppLink = nullptr;     // what points to this frame in the tree
    Frame* m_pFirstDirty = nullptr; // on the root: the marked frames of its tree
    Frame* m_pNextDirty = nullptr;
    Frame** m_ppDirtyLink = nullptr; // what points to this frame in that list; null: it isn't marked
};

} // namespace gfx
