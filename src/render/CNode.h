#pragma once

// A scene node that is drawn: a chain of geometries in its place.

#include "render/CSGBranch.h"

class CGeometry;

class CNode : public CKClass<CNode, CSGBranch, 11, 3>
{
public:
    enum CullMode : u32 // in the node's flags
    {
        k_CullEach = 0 << 4,   // every geometry by its bounding sphere
        k_CullStatic = 1 << 4, // the same for what never moves: the spheres are computed once
        k_DrawAlways = 2 << 4,
        k_DrawNever = 3 << 4,
    };
    static constexpr u16 k_ui16SpheresComputed = 0xFFFF; // frame stamp of static nodes before they are first seen

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void QueueForRender(const CRenderView& a_rView) override;
    bool DrawGeometries(const CRenderView& a_rView); // queues those that are visible; false: none is

    void SetDistanceLimit(bool a_bOn);
    bool IsDistanceLimited() const;
    void SetAlwaysDrawn(bool a_bOn);
    void AttachGeometries();     // after changing the chain
    void EnsureGeometryMeshes(); // after changing vertices or triangles of the first geometry

    // Of clones: the number by which they are found.
    virtual void SetCloneTag(u16 a_ui16Tag) {}
    virtual u16 GetCloneTag() const { return 0; }

    CGeometry* m_pFirstGeometry = nullptr;
    CKSphere m_WorldSphere;       // around the geometries
    f32 m_fDrawDistanceSq = 1.0f; // from the camera, squared

protected:
    void UpdateSpheres();
};
