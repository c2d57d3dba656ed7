#pragma once

// The shader programs of this folder and what they are told. All of it needs the context.

#include "platform/gfx/Gl.h"
#include "platform/gfx/Material.h"

#include <cstring>

namespace gfx
{
struct Figure;
}

namespace gfx::shading
{

struct Vec4
{
    f32 x = 0.0f;
    f32 y = 0.0f;
    f32 z = 0.0f;
    f32 w = 0.0f;
};
Vec4 ToVec4(CKColour a_Colour);
// Three vectors whose dot products with (x, y, z, 1) are the transformed point.
void StoreTransform(const CKMatrix& a_rMatrix, Vec4* a_pOut);

enum class Family : u8
{
    Mesh,
    Particles,
    Screen,
};

// Variants of a program; the first ones are chosen by Use.
enum Feature : u32
{
    k_AlphaTest = 1,
    k_Fog = 2,
    k_Layers = 4, // second texture, environment
    k_Lit = 8,
    k_Skinned = 16,
    k_Instanced = 32,
    k_FeatureEnd = 64,
};

// Vertex inputs. Particles use the same numbers for other things.
enum Attribute : u32
{
    k_Position = 0,
    k_Normal = 1,
    k_Uv = 2,
    k_Colour = 3,
    k_Bones = 4,
    k_Weights = 5,
    k_InstanceWorld = 6, // and two more
    k_InstanceTint = 9,
    k_Instance = 10, // first bone, missing share

    k_ParticlePosition = 0,
    k_ParticleSize = 1,
    k_ParticleRotation = 2,
    k_ParticleColours = 3, // four
    k_ParticleUvs = 7,     // two
    k_ParticleRight = 9,
    k_ParticleUp = 10,
};

// What the camera that draws tells every program.
struct CameraValues
{
    f32 GetDepth(const CKVector3& a_vPlace) const
    {
        const auto& [vX, vY, vZ, vOrigin] = m_aProjection;
        return vX.w * a_vPlace.x + vY.w * a_vPlace.y + vZ.w * a_vPlace.z + vOrigin.w;
    }

    std::array<Vec4, 4> m_aProjection; // of x, y, z and 1
    Vec4 m_PictureRight;               // and the camera's clearing
    Vec4 m_PictureUp;                  // and the height below which all is drawn
    std::array<Vec4, 2> m_aPeepholes;  // {pixel, radius in pixels, how near to the lens it ends}
};
void SetCamera(const CameraValues& a_rValues, Raster& a_rTarget);
const CameraValues& GetCamera();
Vec4 GetPixelSize(); // of the camera's raster, in OpenGL's -1 to 1

// What one object tells its program: the shaders' uObject, which each family reads in its own way.
using ObjectValues = std::array<Vec4, 6>;

struct MeshValues
{
    static constexpr Family k_eFamily = Family::Mesh;

    std::array<Vec4, 3> m_aWorld = {{{1, 0, 0, 0}, {0, 1, 0, 0}, {0, 0, 1, 0}}};
    Vec4 m_Tint = {1, 1, 1, 1};
    f32 m_fFirstBone = 0.0f;
    f32 m_fVertexColours = 1.0f; // 0: the base colour in their place
    f32 m_fAmbient = 0.0f;
    f32 m_fDiffuse = 0.0f;
    Vec4 m_BaseColour;
};

struct ParticleValues
{
    static constexpr Family k_eFamily = Family::Particles;

    std::array<Vec4, 3> m_aSpace;
    Vec4 m_Tint;
    f32 m_fAxesInSpace = 0.0f;  // 1: like the positions; 0: in the world
    f32 m_fUvRectangles = 0.0f; // 1: in place of four corners
};

struct ScreenValues
{
    static constexpr Family k_eFamily = Family::Screen;

    Vec4 m_PixelSize = GetPixelSize();
};

constexpr f32 k_fBeforePeephole = 0.5f; // metres that stay before whoever is seen through one
constexpr f32 k_fVeil = -1.0f;          // an instance's missing share: it stays, and veils whoever is behind it

// How much of a figure isn't drawn, 0 to 1: all of one who stands right before the lens, or covers whoever is seen
// through a peephole.
f32 FindThinning(const CKVector3& a_vPlace);
f32 FindThinning(const CKVector3& a_vPlace, const CameraValues& a_rCamera, const CKVector2& a_rPictureSize);

const Material& GetMaterialOrPlain(const Ref<Material>& a_rpMaterial);

// What covers the pixels.
struct Surface
{
    Surface() = default;
    explicit Surface(const Material& a_rMaterial);

    void SetTexture(u32 a_ui32Unit, Raster* a_pRaster, Filter a_eFilter, Address a_eU, Address a_eV);
    void SetTexture(u32 a_ui32Unit, const Texture* a_pTexture);

    std::array<Vec4, 6> m_aValues = {
        {{}, {}, {1, 0, 0, 0}, {0, 1, 0, 0}, {1, 0, 0, 0}, {0, 1, 0, 0}}}; // test and clearing, fog, UV transforms
    u32 m_ui32Features = 0;
    bool m_bGivesWay = false;
    const Figure* m_pFigure = nullptr; // that it belongs to: it gives way with it
    f32 m_fMissing = 0.0f;             // share of its pixels that aren't drawn
    std::array<f32, 2> m_afHoles = {}; // how wide its own peepholes are, of the camera's
    bool m_bFoot = false;              // what is above the height that the camera keeps lies flat on it
};

// Makes everything ready for a draw call.
void Use(Family a_eFamily, u32 a_ui32Features, const State& a_rState, const ObjectValues& a_rObject,
         Surface& a_rSurface);

template <class Values>
void Use(const Values& a_rValues, u32 a_ui32Features, const State& a_rState, Surface& a_rSurface)
{
    static_assert(sizeof(Values) <= sizeof(ObjectValues));
    ObjectValues object;
    std::memcpy(static_cast<void*>(&object), &a_rValues, sizeof(Values));
    Use(Values::k_eFamily, a_ui32Features, a_rState, object, a_rSurface);
}

// Matrices for skinned meshes, three vectors each. Answers the number of the first.
u32 AppendBones(std::span<const Vec4> a_aVectors);
constexpr u32 k_ui32MostBones = 20000; // at once

void Close();

} // namespace gfx::shading
