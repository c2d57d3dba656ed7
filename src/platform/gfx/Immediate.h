#pragma once

#include "core/CKMath.h"

#include <span>

namespace gfx
{

class Raster;

enum class Primitive : u8
{
    LineStrip = 2,
    Triangles = 3,
    Strip = 4,
    Fan = 5,
};

// Where the picture begins, left and above. What starts at 0 leaves half the samples of the first pixels uncovered.
constexpr f32 k_fScreenEdge = -0.5f;

// In pixels of the camera's raster. Whole numbers are pixel centres.
struct ScreenVertex
{
    f32 x = 0.0f;
    f32 y = 0.0f;
    f32 z = 0.0f;
    f32 rhw = 1.0f; // 1 / depth, for the perspective of colour and texture
    CKColour colour;
    f32 u = 0.0f;
    f32 v = 0.0f;
};

struct WorldVertex
{
    CKVector3 position;
    CKVector3 normal; // not drawn; for whoever computes u and v from it
    u32 argb = 0xFFFFFFFF;
    f32 u = 0.0f;
    f32 v = 0.0f;
};
static_assert(sizeof(WorldVertex) == 36);

// Between a camera's Begin and End, under the current State. Without indices the vertices come in order.
bool DrawScreen(Primitive a_ePrimitive, std::span<const ScreenVertex> a_aVertices, std::span<const u16> a_aIndices = {},
                Raster* a_pTexture = nullptr);
bool DrawWorld(Primitive a_ePrimitive, std::span<const WorldVertex> a_aVertices, std::span<const u16> a_aIndices = {},
               Raster* a_pTexture = nullptr);

} // namespace gfx
