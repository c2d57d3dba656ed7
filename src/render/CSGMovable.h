#pragma once

// A scene node with a place in the world.

#include "core/CKBaseObject.h"
#include "platform/gfx/Frame.h"

class CSGMovable : public CKClass<CSGMovable, CKBaseObject, 11, 5>
{
public:
    u8 IsFileOwned() const override { return 0; }

    void SetModellingMatrix(const CKMatrix& a_rMatrix)
    {
        m_Frame.m_Modelling = a_rMatrix;
        m_Frame.MarkDirty();
        m_Frame.UpdateHierarchy();
    }
    const CKMatrix& GetWorldMatrix() const { return m_Frame.m_World; }
    const CKVector3& GetWorldPosition() const { return m_Frame.m_World.position; }

    gfx::Frame m_Frame;
};
