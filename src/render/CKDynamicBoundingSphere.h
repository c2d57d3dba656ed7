#pragma once

// A sphere that knows how far it has come since the last frame, so that it hits what lies on its way.

#include "render/CKBoundingSphere.h"

class CKDynamicBoundingSphere : public CKClass<CKDynamicBoundingSphere, CKBoundingSphere, 11, 15>
{
public:
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;
    Shape GetVolumeKind() const override { return m_ui8VolumeFlags & k_Swept ? Shape::SweptSphere : Shape::Sphere; }

    void ResetMotion(); // it stands where the node stands

    CKVector3 m_vMotion;
    CKVector3 m_vPreviousPosition;
    CKVector3 m_vCurrentPosition;
};
