#pragma once

// Whatever the renderer updates and draws: its sub-managers, geometries, screen effects.

#include "core/CKBaseObject.h"
#include "render/CDrawMode.h"

#include <limits>

class CLightSet;
struct CRenderView;

// How an item of a render list wants to be drawn.
struct CBlendState
{
    bool m_bBlended = false;
    u8 m_ui8Alpha = 255;
    bool m_bAlphaTested = false;
    CDrawMode m_eDrawMode = CDrawMode::Opaque;
};

class CGraphicSubManagerBase : public CKClass<CGraphicSubManagerBase, CKBaseObject, 13, 42>
{
public:
    enum RenderFlag : u32
    {
        k_RenderListMask = 0x1F, // index of the render list; the other bits belong to the derived classes
        k_Placed = 1 << 6,       // has its place in a sorted list, so that what hangs from it can follow it
        k_FlatLight = 1 << 7,
    };
    static constexpr f32 k_fAnyDistance = std::numeric_limits<f32>::infinity();
    static constexpr f32 k_fFirstInList = 10000.0f; // as a sort key

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual void Update(const CKTimer& a_rTimer) {} // sub-managers of the renderer's update list, once a frame
    // Adds itself to a render list of its choice, unless it is further from the camera than the squared distance.
    virtual void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) {}
    virtual void Draw(const CKTimer& a_rTimer) {} // between the camera's begin and end, under the render mutex
    virtual void ComputeRenderList() {}
    virtual CBlendState GetBlendState() { return {}; }
    virtual bool IsActive() { return true; }
    virtual void ComputeSortKey() { m_fSortKey = 0.0f; }

    void SetFlags(u32 a_ui32Flags, bool a_bOn)
    {
        m_ui32RenderFlags = a_bOn ? m_ui32RenderFlags | a_ui32Flags : m_ui32RenderFlags & ~a_ui32Flags;
    }

    CGraphicSubManagerBase* m_pPending = nullptr; // next item of the render list; null: in none
    CGraphicSubManagerBase* m_pLink = nullptr;    // the item that this one hangs from
    f32 m_fSortKey = 0.0f;                        // sorted lists draw the largest first
    CLightSet* m_pOwnerLink = nullptr;            // lights this object
    u32 m_ui32RenderFlags = 0;                    // RenderFlag
};
