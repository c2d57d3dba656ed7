#pragma once

// Items that are drawn one after the other with the same render states. They are linked through themselves, so that
// queuing allocates nothing. A list is filled and drawn within one frame.

#include "platform/gfx/Frustum.h"
#include "render/CGraphicSubManagerBase.h"

#include <array>

class CLightManager;

class CRenderList
{
public:
    enum class Kind : u8
    {
        Opaque, // the last one that came is drawn first
        AlphaTested,
        NearestOpaque, // the world's: what its nearest item hides costs little
        NearestAlphaTested,
        Blended,
        SortedBlended, // sorted ones draw the farthest item first, equals as they came
        SortedDepthWriting,
        SortedMixed, // an item chooses itself whether it writes depth
        Hierarchy,   // as SortedMixed, but what hangs from an item is drawn right behind it
        HierarchyBlended,
    };

    constexpr CRenderList(Kind a_eKind) : m_eKind(a_eKind) {}

    void Add(CGraphicSubManagerBase& a_rItem); // unless it is in a list already: a picture shows it once
    bool IsEmpty() const;
    void Draw(const CKTimer& a_rTimer, CLightManager& a_rLights); // empties the list
    void Clear();                                                 // without drawing

private:
    static constexpr u32 k_ui32MostLinks = 10;

    void SetStates() const;
    void ApplyItem(CGraphicSubManagerBase& a_rItem) const;
    void Sort();
    void PlaceHangingItems();
    CGraphicSubManagerBase* FindFarther(f32 a_fSortKey) const;
    static CGraphicSubManagerBase* FindPlacedAbove(const CGraphicSubManagerBase& a_rItem);

    Kind m_eKind;
    CGraphicSubManagerBase* m_pFirst = nullptr;                         // the last one that came, until it is sorted
    std::array<CGraphicSubManagerBase*, k_ui32MostLinks> m_apHanging{}; // by the number of links above them
};

// The render lists by pass, in the order in which they are drawn.
constexpr u32 k_ui32BackgroundLists = 0;
constexpr u32 k_ui32MainLists = 5;
constexpr u32 k_ui32LateList = 16;
constexpr u32 k_ui32ListBehindVideo = 17;
constexpr u32 k_ui32ListsOverVideo = 18;
constexpr u32 k_ui32ListOverAll = 22;
constexpr u32 k_ui32RenderListCount = 23;

struct CRenderLists : std::array<CRenderList, k_ui32RenderListCount>
{
    CRenderLists();
};

// What the walk through the scene hands down to everything that may be visible.
struct CRenderView
{
    CRenderLists& m_raLists;
    const CKTimer& m_rTimer;
    gfx::Frustum m_Frustum;                 // a camera's: what lies outside is left out
    gfx::Frustum m_MainFrustum = m_Frustum; // the main camera's: clones and spawn nodes go by it wherever they hang
};
