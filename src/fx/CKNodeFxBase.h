#pragma once

// An effect that is shown by a node of the scene.

#include "fx/CKFxBase.h"

class CNode;

class CKNodeFxBase : public CKClass<CKNodeFxBase, CKFxBase, 12, 82>
{
public:
    void Unload() override { m_pNode = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override; // the node; classes add their own fields in a level's file

    void Show() override;
    void Hide() override;

    static constexpr u32 k_ui32RenderList = 15; // of effects that are drawn over all of the world

    CNode* m_pNode = nullptr;
};
