#include "ui/movie/CFlashHotSpot.h"

#include "core/CKClass.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "ui/CManager2d.h"
#include "ui/widgets/CWidget2dBase.h"

#include <algorithm>
#include <utility>

static const CKClassDescriptor<CFlashHotSpot> s_Descriptor;

void CFlashHotSpot::Unload()
{
    m_aWidgets.clear();
    m_aNodes.clear();
    m_pTarget = nullptr;
    m_pSecondRef = nullptr;
}

void CFlashHotSpot::Node::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pNode, m_vOffset, m_ui32Flags);
}

void CFlashHotSpot::Widget::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_pWidget, m_vOffset, m_ui32Flags);
}

void CFlashHotSpot::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    const auto transfer = [&a_rIo](auto& a_raEntries) // files begin with the last entry
    {
        std::ranges::reverse(a_raEntries);
        a_rIo.Counted<u32>(a_raEntries);
        std::ranges::reverse(a_raEntries);
    };
    transfer(m_aWidgets);
    transfer(m_aNodes);
    a_rIo.Fields(m_pTarget, m_pSecondRef);
}

void CFlashHotSpot::CheckLinks()
{
    std::erase_if(m_aWidgets, [](const Widget& a_rEntry) { return !a_rEntry.m_pWidget; });
    std::erase_if(m_aNodes, [](const Node& a_rEntry) { return !a_rEntry.m_pNode; });
}

void CFlashHotSpot::AfterLoad(CKLoadContext a_eContext)
{
    if (a_eContext != CKLoadContext::Level)
        return;
    m_bVisible = false;
    m_Placement = {};
    SetHidden(true);
}

void CFlashHotSpot::SetHidden(bool a_bHidden)
{
    for (const Widget& rEntry : m_aWidgets)
        rEntry.m_pWidget->m_bCovered = a_bHidden;
    for (const Node& rEntry : m_aNodes)
        SetCovered(rEntry, a_bHidden);
}

void CFlashHotSpot::SetCovered(const Node& a_rNode, bool a_bCovered)
{
    a_rNode.m_pNode->SetFlags(CSGLeaf::k_Covered, a_bCovered);
    if (a_rNode.m_ui32Flags & k_Emits)
        if (CParticlesNodeFx* pParticles = CastTo<CParticlesNodeFx>(a_rNode.m_pNode))
            pParticles->SetEmitting(!a_bCovered);
}

void CFlashHotSpot::Place()
{
    m_bVisible = m_pTarget && m_pTarget->GetPlacement(m_Placement);
    for (const Widget& rEntry : m_aWidgets)
        if (m_bVisible)
            PlaceWidget(rEntry);
        else if (rEntry.m_ui32Flags & k_HideWithTarget)
            rEntry.m_pWidget->m_bCovered = true;
    for (Node& rEntry : m_aNodes)
        if (m_bVisible)
            PlaceNode(rEntry);
        else if (rEntry.m_ui32Flags & k_HideWithTarget)
            SetCovered(rEntry, true);
}

void CFlashHotSpot::PlaceWidget(const Widget& a_rWidget) const
{
    CWidget2dBase& rWidget = *a_rWidget.m_pWidget;
    rWidget.m_bCovered = false;
    if (!(a_rWidget.m_ui32Flags & k_ShownByCode))
        rWidget.Show();
    if (!(a_rWidget.m_ui32Flags & k_SizedByCode))
        rWidget.m_vScale = m_Placement.m_vSize;
    const bool bAtSide = a_rWidget.m_ui32Flags & k_AtSide;
    const f32 width = a_rWidget.m_vOffset.x / (bAtSide ? CManager2d::k_fStageAspect : Pages().m_pManager2d->m_fAspect);
    rWidget.SetPosition({m_Placement.m_vPosition.x + width, m_Placement.m_vPosition.y + a_rWidget.m_vOffset.y});
    if (!(a_rWidget.m_ui32Flags & k_ColoredByCode))
        rWidget.SetAlpha(m_Placement.m_Color.a);
}

// Nodes are as wide as a part of the picture's width, made for a 4:3 one.
void CFlashHotSpot::PlaceNode(Node& a_rNode) const
{
    CSGLeaf& rNode = *a_rNode.m_pNode;
    SetCovered(a_rNode, false);
    if (!(a_rNode.m_ui32Flags & k_ShownByCode))
        rNode.SetHidden(false);
    const f32 stretch = CManager2d::k_fStageAspect / Pages().m_pManager2d->m_fAspect;
    if (const f32 change = stretch / std::exchange(a_rNode.m_fStretch, stretch); change != 1.0f)
    {
        CKMatrix& rPlace = rNode.m_Frame.m_Modelling;
        for (CKVector3* pAxis : {&rPlace.right, &rPlace.up, &rPlace.at})
            pAxis->x *= change;
        UpdateMatrixFlags(rPlace);
    }
    const CKVector2 vPosition = m_Placement.m_vPosition;
    rNode.SetPosition({vPosition.x + a_rNode.m_vOffset.x, vPosition.y + a_rNode.m_vOffset.y, a_rNode.m_vOffset.z});
}
