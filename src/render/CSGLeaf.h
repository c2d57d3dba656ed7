#pragma once

// A scene node that hangs from another one.

#include "render/CSGMovable.h"

struct CRenderView;

class CSGLeaf : public CKClass<CSGLeaf, CSGMovable, 11, 8>
{
public:
    u8 IsFileOwned() const override { return 2; }

    // Every frame, from the scene's root down: whoever is visible queues what it has to draw.
    virtual void QueueForRender(const CRenderView& a_rView) {}
    // World matrices of this node and everything below it, where they are out of date. True when this one was.
    virtual bool UpdateWorldMatrices(bool a_bForce) { return false; }
};
