#pragma once

// The root of what is drawn behind the world, by a camera that sees farther.

#include "render/CNode.h"

class CSGBkgRootNode : public CKClass<CSGBkgRootNode, CNode, 11, 10>
{
public:
    static constexpr u8 k_ui8FileOwned = 1;

    void QueueForRender(const CRenderView& a_rView) override;
};
