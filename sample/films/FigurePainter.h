#pragma once

// Paints figures for short films, on a green in the evening: from the back to the front, as seen from their right and a
// little from above. Ahead, along z, is to the right.

#include "core/CKMath.h"
#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Image.h"
#include "platform/gfx/Mesh.h"

#include <functional>
#include <span>

class FigurePainter
{
public:
    static constexpr i32 k_i32Width = 400;
    static constexpr i32 k_i32Height = 250;
    using Place = std::function<void(CKVector3& a_rvPoint, CKVector3& a_rvNormal)>;

    FigurePainter();
    void DrawBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh, CKColour a_Sides = {176, 164, 156, 255},
                   CKColour a_Top = {132, 178, 96, 255}); // behind all that is added
    void AddShadow(f32 a_fAhead, f32 a_fGround, f32 a_fHeight);
    void Add(const gfx::Mesh& a_rMesh, const std::function<void(u32 a_ui32Vertex, CKVector3&, CKVector3&)>& a_rPlace);
    void Add(const gfx::Mesh& a_rMesh, const CKMatrix& a_rPlace);
    void AddFigure(const gfx::Mesh& a_rBody, const gfx::Hierarchy& a_rPose, const Place& a_rPlace);
    void DrawIcon(const gfx::Image& a_rIcon, CKVector2 a_vMiddle, f32 a_fSize);
    void Finish(gfx::Image& a_rPicture); // and the next one begins

private:
    static constexpr i32 k_i32Fine = 2; // pixels for each of the picture's, each way
    struct Triangle
    {
        std::array<CKVector2, 3> m_avCorners;
        f32 m_fDistance;
        CKColour m_Colour;
    };
    static CKVector3 Project(const CKVector3& a_vPoint); // pixels, and how far away
    void AddTriangle(const std::array<CKVector3, 3>& a_avCorners, const CKVector3& a_vNormal, CKColour a_Colour);
    std::span<const Triangle> SortTriangles(); // the farthest first
    void Fill(const Triangle& a_rTriangle);

    gfx::Image m_Green{k_i32Width * k_i32Fine, k_i32Height* k_i32Fine};
    gfx::Image m_Picture{k_i32Width * k_i32Fine, k_i32Height* k_i32Fine};
    std::vector<Triangle> m_aTriangles;
};
