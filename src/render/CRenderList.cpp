#include "render/CRenderList.h"

#include "render/CLightManager.h"
#include "render/CRenderer.h"

#include <algorithm>
#include <bit>
#include <utility>
#include <vector>

namespace
{
constexpr u8 k_ui8AlphaReference = 200; // of an opaque item; others in proportion

struct Traits
{
    bool m_bDepthWrite = false;
    bool m_bBlending = false;
    bool m_bAlphaTest = false;
    bool m_bSorted = false;
    bool m_bNearestFirst = false;
    bool m_bHanging = false;
    // What follows the single item:
    bool m_bItemBlending = false;
    bool m_bItemAlphaTest = false;
    bool m_bItemDepthWrite = false;
};

// By CRenderList::Kind.
constexpr Traits k_aTraits[] = {
    {.m_bDepthWrite = true},
    {.m_bDepthWrite = true, .m_bAlphaTest = true},
    {.m_bDepthWrite = true, .m_bSorted = true, .m_bNearestFirst = true},
    {.m_bDepthWrite = true, .m_bAlphaTest = true, .m_bSorted = true, .m_bNearestFirst = true},
    {.m_bBlending = true, .m_bItemBlending = true},
    {.m_bBlending = true, .m_bSorted = true, .m_bItemBlending = true},
    {.m_bDepthWrite = true,
     .m_bBlending = true,
     .m_bAlphaTest = true,
     .m_bSorted = true,
     .m_bItemBlending = true,
     .m_bItemAlphaTest = true},
    {.m_bBlending = true,
     .m_bAlphaTest = true,
     .m_bSorted = true,
     .m_bItemBlending = true,
     .m_bItemAlphaTest = true,
     .m_bItemDepthWrite = true},
    {.m_bBlending = true,
     .m_bAlphaTest = true,
     .m_bSorted = true,
     .m_bHanging = true,
     .m_bItemBlending = true,
     .m_bItemAlphaTest = true,
     .m_bItemDepthWrite = true},
    {.m_bBlending = true, .m_bSorted = true, .m_bHanging = true, .m_bItemBlending = true},
};

const Traits& GetTraits(CRenderList::Kind a_eKind)
{
    return k_aTraits[static_cast<u8>(a_eKind)];
}

void SetDrawMode(gfx::State& a_rState, CDrawMode a_eMode)
{
    const CBlendFactors factors = GetBlendFactors(a_eMode);
    a_rState.m_eSource = factors.m_eSource;
    a_rState.m_eDestination = factors.m_eDestination;
}

// Whoever is in a list points somewhere: the last item points to itself.
CGraphicSubManagerBase* GetNext(const CGraphicSubManagerBase& a_rItem)
{
    return a_rItem.m_pPending == &a_rItem ? nullptr : a_rItem.m_pPending;
}

void SetNext(CGraphicSubManagerBase& a_rItem, CGraphicSubManagerBase* a_pNext)
{
    a_rItem.m_pPending = a_pNext ? a_pNext : &a_rItem;
}

// Answers the item that was the first one.
CGraphicSubManagerBase& TakeFirst(CGraphicSubManagerBase*& a_rpFirst)
{
    CGraphicSubManagerBase& rItem = *a_rpFirst;
    a_rpFirst = GetNext(rItem);
    rItem.m_pPending = nullptr;
    return rItem;
}

// Numbers that grow while the key falls.
u32 GetDescendingOrder(f32 a_fKey)
{
    const u32 ui32Bits = std::bit_cast<u32>(a_fKey + 0.0f); // one zero only
    const u32 ui32Sign = 1u << 31;
    return ui32Bits & ui32Sign ? ui32Bits : ~(ui32Bits | ui32Sign);
}
} // namespace

void CRenderList::Add(CGraphicSubManagerBase& a_rItem)
{
    if (a_rItem.m_pPending)
        return;
    const Traits& rTraits = GetTraits(m_eKind);
    if (rTraits.m_bSorted)
        a_rItem.ComputeSortKey();
    CGraphicSubManagerBase** ppFirst = &m_pFirst;
    if (rTraits.m_bHanging && a_rItem.m_pLink)
    {
        u32 ui32Links = 0;
        for (const CGraphicSubManagerBase* pAbove = a_rItem.m_pLink->m_pLink; pAbove && ui32Links < k_ui32MostLinks - 1;
             pAbove = pAbove->m_pLink)
            ++ui32Links;
        ppFirst = &m_apHanging[ui32Links];
    }
    SetNext(a_rItem, std::exchange(*ppFirst, &a_rItem));
}

bool CRenderList::IsEmpty() const
{
    return !m_pFirst && std::ranges::none_of(m_apHanging, std::identity());
}

void CRenderList::Clear()
{
    const auto empty = [](CGraphicSubManagerBase*& a_rpFirst)
    {
        while (a_rpFirst)
            TakeFirst(a_rpFirst);
    };
    empty(m_pFirst);
    std::ranges::for_each(m_apHanging, empty);
}

void CRenderList::Draw(const CKTimer& a_rTimer, CLightManager& a_rLights)
{
    const Traits& rTraits = GetTraits(m_eKind);
    if (rTraits.m_bSorted)
        Sort();
    if (rTraits.m_bHanging)
        PlaceHangingItems();
    SetStates();
    CRenderLock lock;
    while (m_pFirst)
    {
        CGraphicSubManagerBase& rItem = TakeFirst(m_pFirst);
        ApplyItem(rItem);
        const bool bFlat = rItem.m_ui32RenderFlags & CGraphicSubManagerBase::k_FlatLight;
        if (rItem.m_pOwnerLink != a_rLights.m_pCurrentSet || bFlat != a_rLights.m_bCurrentFlat)
            a_rLights.SelectLightSet(rItem.m_pOwnerLink, bFlat);
        rItem.Draw(a_rTimer);
        rItem.m_ui32RenderFlags &= ~CGraphicSubManagerBase::k_Placed;
    }
}

void CRenderList::SetStates() const
{
    const Traits& rTraits = GetTraits(m_eKind);
    gfx::State& rState = gfx::GetState();
    rState.m_bDepthTest = true;
    rState.m_bDepthWrite = rTraits.m_bDepthWrite;
    rState.m_eCull = gfx::Cull::Back;
    SetDrawMode(rState, rTraits.m_bBlending ? CDrawMode::Blended : CDrawMode::Opaque);
    rState.m_eAlphaTest = rTraits.m_bAlphaTest ? gfx::Compare::Greater : gfx::Compare::Always;
    rState.m_ui8AlphaReference = k_ui8AlphaReference;
}

void CRenderList::ApplyItem(CGraphicSubManagerBase& a_rItem) const
{
    const Traits& rTraits = GetTraits(m_eKind);
    if (!rTraits.m_bItemBlending)
        return;
    const CBlendState blend = a_rItem.GetBlendState();
    gfx::State& rState = gfx::GetState();
    SetDrawMode(rState, blend.m_eDrawMode);
    if (rTraits.m_bItemAlphaTest)
    {
        rState.m_eAlphaTest = blend.m_bAlphaTested ? gfx::Compare::Greater : gfx::Compare::Always;
        rState.m_ui8AlphaReference = static_cast<u8>(blend.m_ui8Alpha * k_ui8AlphaReference / 255);
    }
    if (rTraits.m_bItemDepthWrite)
        rState.m_bDepthWrite =
            blend.m_eDrawMode != CDrawMode::Additive && !(blend.m_bBlended && blend.m_ui8Alpha == 255);
}

// Largest key first, or smallest; equals in the order in which they came.
void CRenderList::Sort()
{
    if (!m_pFirst)
        return;
    const u32 ui32Reversed = GetTraits(m_eKind).m_bNearestFirst ? ~0u : 0;
    // Only the main thread draws lists, one at a time; these keep their room.
    static std::vector<CGraphicSubManagerBase*> s_apItems;
    static std::vector<u64> s_aui64Order; // key, then index
    s_apItems.clear();
    s_aui64Order.clear();
    for (CGraphicSubManagerBase* pItem = m_pFirst; pItem; pItem = GetNext(*pItem))
    {
        // The last one that came is the first in the list.
        const u32 ui32Arrival = ~static_cast<u32>(s_apItems.size());
        s_aui64Order.push_back(static_cast<u64>(GetDescendingOrder(pItem->m_fSortKey) ^ ui32Reversed) << 32 |
                               ui32Arrival);
        s_apItems.push_back(pItem);
    }
    std::ranges::sort(s_aui64Order);
    m_pFirst = nullptr;
    for (std::size_t i = s_aui64Order.size(); i-- > 0;)
    {
        CGraphicSubManagerBase* pItem = s_apItems[~static_cast<u32>(s_aui64Order[i])];
        SetNext(*pItem, std::exchange(m_pFirst, pItem));
    }
}

void CRenderList::PlaceHangingItems()
{
    for (CGraphicSubManagerBase* pItem = m_pFirst; pItem; pItem = GetNext(*pItem))
        pItem->m_ui32RenderFlags |= CGraphicSubManagerBase::k_Placed;
    for (CGraphicSubManagerBase*& rpHanging : m_apHanging)
        while (rpHanging)
        {
            CGraphicSubManagerBase& rItem = TakeFirst(rpHanging);
            CGraphicSubManagerBase* pBefore = FindPlacedAbove(rItem);
            if (!pBefore)
                pBefore = FindFarther(rItem.m_fSortKey);
            SetNext(rItem, pBefore ? GetNext(*pBefore) : m_pFirst);
            if (pBefore)
                SetNext(*pBefore, &rItem);
            else
                m_pFirst = &rItem;
            rItem.m_ui32RenderFlags |= CGraphicSubManagerBase::k_Placed;
        }
}

// The last of the items that come before one with this key; null when there is none.
CGraphicSubManagerBase* CRenderList::FindFarther(f32 a_fSortKey) const
{
    CGraphicSubManagerBase* pFarther = nullptr;
    for (CGraphicSubManagerBase* pItem = m_pFirst; pItem && pItem->m_fSortKey >= a_fSortKey; pItem = GetNext(*pItem))
        pFarther = pItem;
    return pFarther;
}

// The nearest item of this list that the given one hangs from; null when there is none.
CGraphicSubManagerBase* CRenderList::FindPlacedAbove(const CGraphicSubManagerBase& a_rItem)
{
    constexpr u32 k_ui32Same = CGraphicSubManagerBase::k_Placed | CGraphicSubManagerBase::k_RenderListMask;
    const u32 ui32Wanted = CGraphicSubManagerBase::k_Placed | (a_rItem.m_ui32RenderFlags & k_ui32Same);
    CGraphicSubManagerBase* pAbove = a_rItem.m_pLink;
    for (u32 i = 0; pAbove && i < k_ui32MostLinks; ++i, pAbove = pAbove->m_pLink)
        if ((pAbove->m_ui32RenderFlags & k_ui32Same) == ui32Wanted)
            return pAbove;
    return nullptr;
}

namespace
{

constexpr std::array<CRenderList, k_ui32RenderListCount> MakeLists()
{
    using enum CRenderList::Kind;
    return {// the far background
            Hierarchy, Opaque, AlphaTested, SortedBlended, Hierarchy,
            // the world
            NearestOpaque, NearestAlphaTested, SortedDepthWriting, SortedBlended, Hierarchy, Blended, SortedMixed,
            Hierarchy, HierarchyBlended, HierarchyBlended, Hierarchy,
            // late
            SortedMixed,
            // behind the films
            SortedMixed,
            // over them
            SortedMixed, Opaque, SortedMixed, Hierarchy, SortedMixed};
}

} // namespace

CRenderLists::CRenderLists() : array(MakeLists()) {}
