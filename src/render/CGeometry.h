#pragma once

// Something drawable on a scene node: a mesh, its colour and the way in which it mixes with the picture.

#include "platform/gfx/Atomic.h"
#include "render/CGraphicSubManagerBase.h"

class CMaterial;

class CGeometry : public CKClass<CGeometry, CGraphicSubManagerBase, 10, 2>
{
public:
    enum GeometryFlag : u32 // in m_ui32RenderFlags
    {
        k_FixedList = 1 << 5,     // the render list stays as it is
        k_Transparent = 1 << 11,  // the colour's alpha is below 255
        k_KeepsOpaque = 1 << 12,  // sorted like a transparent one, but materials with an effect never fade
        k_FixedSortKey = 1 << 13, // in place of the distance from the camera
        k_NoAtomic = 1 << 14,     // in the file
        k_EarlierList = 1 << 19,  // of the two for its kind of blending
        k_StandsStill = 1 << 20,  // in the world, wherever its node is
        k_Fog = 1 << 21,
    };
    enum class Pass : u8
    {
        Main,
        Flat, // seen by the 2D camera
        Background,
    };

    CGeometry();
    ~CGeometry() override;
    bool IsScenery() const override { return true; }
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void AfterLoad(CKLoadContext a_eContext) override;

    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;
    CBlendState GetBlendState() override;
    void ComputeSortKey() override; // 0 at the camera, 1 at the far plane
    virtual bool IsDrawable() const { return m_pAtomic != nullptr; }

    // Chooses the render list. To be called after changing flags or the material's flags by hand.
    void ComputeRenderList() override;
    CDrawMode GetDrawMode() const;
    void SetDrawMode(CDrawMode a_eMode);
    void SetTransparent(bool a_bTransparent);
    Pass GetPass() const;
    void SetPass(Pass a_ePass);
    void SetFixedSortKey(u32 a_ui32Key); // 0 to 7; higher ones are drawn first
    void SetFixedList(u32 a_ui32List);   // whatever it is made of

    // For fades: the geometry becomes transparent or opaque as the alpha asks.
    void SetColor(CKColour a_Color);
    void SetAlpha(u8 a_ui8Alpha);

    const CKSphere& GetWorldBoundingSphere(); // as the node stands now; only with an atomic
    void RecomputeBoundingSphere();           // after moving vertices

    gfx::Mesh* GetRenderGeometry() const { return m_pAtomic ? m_pAtomic->m_pMesh.Get() : nullptr; }
    gfx::Material* GetRenderMaterial(); // the first one of the mesh or the particles
    bool EnsureMeshes();                // after changing vertices or triangles; false without a mesh

    CGeometry* m_pNextGeometry = nullptr;   // on the same node
    std::unique_ptr<gfx::Atomic> m_pAtomic; // null: nothing to draw
    CGeometry* m_pSharedGeometry = nullptr; // whose mesh this one shows
    CKColour m_Color;
    CMaterial* m_pMaterial = nullptr;
    // Queued whenever this one is: another geometry, or what draws the particles on its surface.
    CGraphicSubManagerBase* m_pLinkedGeometry = nullptr;

protected:
    // What is drawn, beyond opaque and alpha-tested things, for ChooseList.
    enum class ListColumn : u8
    {
        Opaque,
        AlphaTested,
        SortedByHandEarlier,
        SortedByHand,
        BlendedEarlier,
        Blended,
        Particles,
        AdditiveParticles,
    };
    void ChooseList(ListColumn a_eColumn);
    virtual void DrawAtomic();

private:
    void ShareAtomic();
    bool IsLit(const gfx::Mesh& a_rMesh) const;
    void DrawAlphaPasses();
};
