#pragma once

// Keeps widgets and scene nodes where an element of a movie stands, as large and as transparent, and covers them while
// that isn't seen.

#include "ui/movie/CKFlashObjectBase.h"

#include <vector>

class CSGLeaf;
class CWidget2dBase;

class CFlashHotSpot : public CKClass<CFlashHotSpot, CKBaseObject, 13, 48>
{
public:
    enum EntryFlag : u32
    {
        k_HideWithTarget = 1 << 0,
        k_Emits = 1 << 4,        // nodes: particles that are born only while the target is seen
        k_ShownByCode = 1 << 8,  // the hot spot never shows it
        k_SizedByCode = 1 << 12, // widgets
        k_ColoredByCode = 1 << 16,
        k_AtSide = 1 << 20, // widgets: farther aside in a wide picture
    };
    struct Node
    {
        void TransferBody(CKBodyIo& a_rIo);

        CSGLeaf* m_pNode = nullptr;
        CKVector3 m_vOffset;
        u32 m_ui32Flags = k_HideWithTarget; // EntryFlag
        f32 m_fStretch = 1.0f;              // sideways, as it is now
    };
    struct Widget
    {
        void TransferBody(CKBodyIo& a_rIo);

        CWidget2dBase* m_pWidget = nullptr;
        CKVector2 m_vOffset; // in heights of the picture
        u32 m_ui32Flags = k_HideWithTarget;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override; // entries without anything to place go
    void AfterLoad(CKLoadContext a_eContext) override;

    void SetHidden(bool a_bHidden); // everything, until it is placed again
    void Place();                   // once a frame, after the movie has moved
    bool IsOff() const { return !m_bVisible; }

    std::vector<Widget> m_aWidgets;
    std::vector<Node> m_aNodes;
    CKFlashObjectBase* m_pTarget = nullptr; // an animation or a text
    CKBaseObject* m_pSecondRef = nullptr;

    // As of the last frame:
    bool m_bVisible = false;
    CFlashPlacement m_Placement;

private:
    static void SetCovered(const Node& a_rNode, bool a_bCovered);
    void PlaceWidget(const Widget& a_rWidget) const;
    void PlaceNode(Node& a_rNode) const;
};
