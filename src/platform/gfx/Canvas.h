#pragma once

#include "platform/gfx/Immediate.h"
#include "platform/gfx/Texture.h"

#include <array>
#include <span>

namespace gfx
{

class Camera;

// What an area is filled with. Corners run top left, top right, bottom right, bottom left.
struct Brush
{
    Ref<Texture> m_pTexture;
    std::array<CKColour, 4> m_aColours;
    std::array<CKVector2, 4> m_aUvs = {{{0, 0}, {1, 0}, {1, 1}, {0, 1}}};

    void SetColour(CKColour a_Colour) { m_aColours.fill(a_Colour); }
};

// Draws flat things over the whole picture of the camera that is drawing, y up from the bottom left corner. What is
// drawn goes through the current transform; each new one applies before those that are there.
class Canvas
{
public:
    void Open(Camera& a_rCamera);                // makes it a camera for flat scenes
    void SetMetric(f32 a_fWidth, f32 a_fHeight); // of the whole picture

    void Push();
    void Pop();
    void SetIdentity();
    void Translate(f32 a_fX, f32 a_fY);
    void Scale(f32 a_fX, f32 a_fY);
    void Rotate(f32 a_fDegrees); // counter-clockwise

    // These need the context and follow the State's blending.
    bool FillSquare(const Brush& a_rBrush); // from (-0.5, -0.5) to (0.5, 0.5)
    bool DrawLine(std::span<const CKVector2> a_aPoints, CKColour a_Colour);

    // Many upright rectangles at once.
    struct Piece
    {
        f32 m_fLeft = 0.0f;
        f32 m_fBottom = 0.0f;
        f32 m_fRight = 1.0f;
        f32 m_fTop = 1.0f;
        std::array<CKVector2, 4> m_aUvs;
        std::array<CKColour, 4> m_aColours = {};
    };
    bool Fill(std::span<const Piece> a_aPieces, const Texture* a_pTexture);

private:
    struct Transform // row vectors
    {
        CKVector2 m_vX = {1.0f, 0.0f};
        CKVector2 m_vY = {0.0f, 1.0f};
        CKVector2 m_vOrigin;
    };

    CKVector2 Apply(const CKVector2& a_v) const;
    void AddVertex(const CKVector2& a_vPoint, CKColour a_Colour, const CKVector2& a_vUv);

    CKVector2 m_vMetric = {1.0f, 1.0f};
    Transform m_Current;
    std::vector<Transform> m_aStack;
    std::vector<ScreenVertex> m_aVertices; // of the call that runs; they keep their room
    std::vector<u16> m_aIndices;
};

Canvas& GetCanvas(); // the one that fonts draw on; belongs to the thread that has the context

} // namespace gfx
