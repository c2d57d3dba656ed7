#include "sample/films/MoveFilm.h"

#include "authoring/Icons.h"
#include "authoring/Pictures.h"
#include "authoring/Sculptor.h"
#include "authoring/stage/Place.h"
#include "platform/gfx/Skinning.h"
#include "sample/figures/HeroLooks.h"

#include <cmath>

using namespace figure;

namespace
{
constexpr i32 k_i32Width = 400;
constexpr i32 k_i32Height = 250;
constexpr i32 k_i32Fine = 2; // pixels for each of these, each way
constexpr u32 k_ui32Rate = 20;
constexpr f32 k_fSeconds = f32(k_ui32MoveSceneFrames) / k_ui32Rate;
constexpr f32 k_fNever = 99.0f;

enum Who : u8
{
    Joss,
    Orla,
    Pell,
    k_HeroCount
};

// Times are seconds; ahead is to the right.
struct Scene
{
    struct Cue
    {
        f32 m_fTime;
        u32 m_ui32Clip;
    };
    struct Step
    {
        f32 m_fTime;
        f32 m_fAhead;
    };
    struct Hop
    {
        f32 m_fFrom;
        f32 m_fUntil;
        f32 m_fHeight;
    };
    struct Straw // where his middle is, and how far he leans
    {
        f32 m_fTime;
        f32 m_fAhead;
        f32 m_fUp = 0.8f;
        f32 m_fLean = 0.0f;
    };
    enum class Ledge : u8
    {
        None,
        Up,
        Down,
    };

    Who m_eWho = Joss;
    std::vector<Cue> m_aCues = {};
    std::vector<Step> m_aSteps = {};
    std::vector<Hop> m_aHops = {};
    std::vector<Straw> m_aStraw = {};
    std::vector<f32> m_afHits = {};
    f32 m_fCarriedFrom = k_fNever;
    f32 m_fCarriedUntil = k_fNever;
    Ledge m_eLedge = Ledge::None;
};

constexpr u32 k_ui32Stands = 33;
constexpr f32 k_fLying = 86.0f;

const Scene k_aScenes[k_ui32MoveSceneCount] = {
    // Blows, the sweep, the broom and the top.
    {Joss,
     {{0, 33}, {0.3f, 34}, {0.65f, 35}, {1.0f, 36}, {1.35f, 37}, {1.7f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}},
     {0.45f, 0.8f, 1.15f, 1.52f}},
    {Orla,
     {{0, 33}, {0.4f, 45}, {0.75f, 46}, {1.05f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.35f}, {0.9f, 0.35f}, {1.15f, 1.0f, 0.3f, k_fLying}},
     {0.6f}},
    {Joss,
     {{0, 33}, {0.25f, 45}, {0.6f, 46}, {0.9f, 47}, {1.35f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.35f}, {1.1f, 0.35f}, {1.35f, 0.8f, 0.3f, k_fLying}},
     {0.45f, 0.75f}},
    {Joss,
     {{0, 33}, {0.25f, 70}, {0.55f, 71}, {0.95f, 71}, {1.35f, 72}, {1.7f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {1.4f, 0.3f}, {1.65f, 1.2f, 0.3f, k_fLying}},
     {0.55f, 0.8f, 1.05f, 1.3f}},
    // Out of the air.
    {Orla,
     {{0, 33}, {0.2f, 17}, {0.5f, 22}, {0.9f, 39}, {1.2f, 40}, {1.7f, 33}},
     {{0.2f, -1.3f}, {1.4f, 0.3f}},
     {{0.2f, 1.25f, 1.2f}},
     {{0, 0.5f}, {1.2f, 0.5f}, {1.45f, 1.2f, 0.3f, k_fLying}}},
    {Joss,
     {{0, 33}, {0.2f, 17}, {0.5f, 44}, {0.9f, 20}, {1.25f, 33}},
     {{0.2f, -1.1f}, {0.9f, -0.3f}},
     {{0.2f, 0.95f, 0.6f}},
     {{0, 0.4f}},
     {0.7f}},
    {Orla,
     {{0, 33}, {0.2f, 17}, {0.5f, 41}, {0.75f, 43}, {1.15f, 33}},
     {{0.2f, -1.3f}, {0.8f, -0.1f}, {1.1f, -0.5f}},
     {{0.2f, 1.1f, 0.55f}},
     {{0, 0.4f}, {0.75f, 0.4f}, {1.05f, 1.3f, 0.3f, k_fLying}}},
    // With somebody in his hands.
    {Joss, {{0, 33}, {0.5f, 56}, {0.8f, 57}}, {{0, -0.4f}}, {}, {{0, 0.45f}, {0.65f, 0.45f}, {0.85f, 0.2f}}, {0.66f}},
    {Joss,
     {{0, 57}, {0.3f, 60}, {0.8f, 57}, {1.1f, 60}, {1.6f, 57}},
     {{0, -0.4f}},
     {},
     {{0, 0.2f}},
     {0.42f, 0.65f, 1.22f, 1.45f}},
    {Orla,
     {{0, 57}, {0.4f, 59}, {0.85f, 33}},
     {{0, -1.0f}},
     {},
     {{0, -0.4f},
      {0.55f, -0.6f},
      {0.68f, -0.2f, 1.1f, 30.0f},
      {0.95f, 1.2f, 1.3f, 120.0f},
      {1.3f, 2.6f, 0.4f, 200.0f}}},
    {Orla, {{0, 57}, {0.4f, 61}, {0.9f, 62}}, {{0, -0.3f}}, {}, {{0, 0.3f}, {0.6f, 0.3f}}, {}, 0.66f},
    {Joss, {{0, 62}, {0.3f, 66}, {0.8f, 62}, {1.2f, 66}, {1.7f, 62}}, {{0, 0}}, {}, {{0, 0}}, {}, 0.0f},
    {Orla, {{0, 62}, {0.2f, 66}, {0.7f, 66}, {1.2f, 66}, {1.7f, 62}}, {{0, 0}}, {}, {{0, 0}}, {}, 0.0f},
    {Orla,
     {{0, 62}, {0.3f, 67}, {0.6f, 68}, {0.95f, 69}, {1.45f, 33}},
     {{0.3f, -0.8f}, {0.95f, 0}},
     {{0.3f, 1.0f, 1.1f}},
     {{0, 0}, {0.95f, 0.7f, 0.8f, 60.0f}, {1.02f, 0.75f, 0.25f, k_fLying}},
     {},
     0.0f,
     0.95f},
    // On his feet, and off them.
    {Joss,
     {{0, 33}, {0.3f, 17}, {0.64f, 18}, {0.8f, 19}, {1.1f, 20}, {1.45f, 33}},
     {{0.3f, -0.7f}, {1.1f, 0.7f}},
     {{0.3f, 1.1f, 0.95f}}},
    {Joss,
     {{0, 33}, {0.2f, 17}, {0.55f, 22}, {0.97f, 24}, {1.35f, 25}, {1.7f, 33}},
     {{0.2f, -0.8f}, {1.35f, 0.8f}},
     {{0.2f, 0.95f, 0.6f}, {0.55f, 1.35f, 0.9f}}},
    {Joss,
     {{0, 73}, {0.25f, 74}, {0.8f, 89}, {1.5f, 33}},
     {{0, 0.2f}},
     {},
     {},
     {},
     k_fNever,
     k_fNever,
     Scene::Ledge::Up},
    {Orla, {{0, 33}, {0.5f, 90}}, {{0, -0.2f}}, {}, {}, {}, k_fNever, k_fNever, Scene::Ledge::Down},
    // With the others.
    {Orla,
     {{0, 33}, {0.35f, 17}, {0.6f, 51}, {0.85f, 52}, {1.25f, 69}, {1.6f, 33}},
     {{0, -0.2f}},
     {{0.35f, 1.2f, 0.8f}},
     {{0, 2.8f, 1.4f, -200.0f}, {0.7f, 0.35f, 1.8f, 0.0f}, {0.9f, 0.35f, 1.6f, 20.0f}, {1.12f, 0.6f, 0.3f, k_fLying}}},
    {Joss,
     {{0, 55}, {0.7f, 71}, {0.9f, 71}, {1.1f, 71}, {1.3f, 71}, {1.5f, 72}, {1.85f, 33}},
     {{0.6f, -0.9f}, {1.6f, 0.5f}},
     {},
     {{0, 0.4f}, {0.95f, 0.4f}, {1.2f, 1.4f, 1.6f, 200.0f}, {1.5f, 2.8f, 0.9f, 420.0f}}},
    {Pell,
     {{0, 12}, {0.3f, 12}, {0.6f, 17}, {0.9f, 44}, {1.3f, 20}, {1.6f, 33}},
     {{0, -1.7f}, {1.0f, 0.2f}},
     {{0.6f, 1.3f, 0.9f}},
     {{0, 0.5f}},
     {0.95f, 1.15f}},
    // Warm hands, and hot ones.
    {Joss,
     {{0, 33}, {0.3f, 34}, {0.65f, 35}, {1.0f, 53}, {1.45f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {1.2f, 0.3f}, {1.45f, 1.2f, 0.3f, k_fLying}},
     {0.45f, 0.8f}},
    {Orla,
     {{0, 33}, {0.3f, 53}, {0.75f, 53}, {1.2f, 33}},
     {{0, -0.5f}},
     {},
     {{0, 0.3f}, {0.5f, 0.3f}, {0.8f, 1.4f, 1.3f, 160.0f}, {1.15f, 2.8f, 0.5f, 300.0f}}},
    // He waits.
    {Joss, {{0, 33}}, {{0, 0}}},
};

// A flat way from key to key.
template <class Key>
Key FindBetween(const std::vector<Key>& a_raKeys, f32 a_fTime, Key (*a_pMix)(const Key&, const Key&, f32))
{
    const auto next = std::ranges::find_if(a_raKeys, [=](const Key& a_rKey) { return a_rKey.m_fTime > a_fTime; });
    if (next == a_raKeys.begin())
        return a_raKeys.front();
    const Key& rBefore = *(next - 1);
    return next == a_raKeys.end()
               ? rBefore
               : a_pMix(rBefore, *next, (a_fTime - rBefore.m_fTime) / (next->m_fTime - rBefore.m_fTime));
}

gfx::Ref<gfx::Mesh> MakeStrawMan()
{
    constexpr CKColour k_Straw = {232, 196, 104, 255}, k_Sack = {214, 184, 132, 255}, k_Red = {200, 70, 52, 255};
    Sculptor man; // around his middle
    man.AddColumn({130, 92, 62, 255}, {{0.0f, 0.06f}, {-0.8f, 0.06f}, {-0.8f, 0.0f}});
    man.AddEgg(k_Straw, {0, 0.06f, 0}, {0.28f, 0.44f, 0.26f}, 12);
    man.AddEgg(k_Red, {0, 0.44f, 0}, {0.15f, 0.05f, 0.15f});
    man.AddEgg(k_Sack, {0, 0.66f, 0}, {0.19f, 0.22f, 0.19f}, 12);
    for (const f32 side : {-1.0f, 1.0f})
    {
        man.AddEgg({70, 48, 44, 255}, {0.08f * side, 0.7f, -0.165f}, {0.035f, 0.045f, 0.03f}, 8);
        man.AddEgg(k_Straw, {0.34f * side, 0.28f, -0.04f}, {0.2f, 0.08f, 0.08f});
    }
    return man.GetMesh();
}

// Draws from the back to the front.
class Painter
{
public:
    Painter();
    void Add(const gfx::Mesh& a_rMesh, const std::function<void(u32 a_ui32Vertex, CKVector3&, CKVector3&)>& a_rPlace);
    void DrawBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh); // behind all that is added
    void AddShadow(f32 a_fAhead, f32 a_fGround, f32 a_fHeight);
    void Finish(gfx::Image& a_rPicture); // everything that was added since the last time

private:
    struct Triangle
    {
        std::array<CKVector2, 3> m_avCorners;
        f32 m_fDistance;
        CKColour m_Colour;
    };
    static CKVector3 Project(const CKVector3& a_vPoint); // pixels, and how far away
    void AddTriangle(const std::array<CKVector3, 3>& a_avCorners, const CKVector3& a_vNormal, CKColour a_Colour);
    void Fill(const Triangle& a_rTriangle);

    gfx::Image m_Green{k_i32Width * k_i32Fine, k_i32Height* k_i32Fine};
    gfx::Image m_Picture{k_i32Width * k_i32Fine, k_i32Height* k_i32Fine};
    std::vector<Triangle> m_aTriangles;
};

// An evening sky over hills.
Painter::Painter()
{
    constexpr CKColour k_High = {104, 96, 168}, k_Low = {252, 178, 112}, k_Hill = {126, 110, 138},
                       k_Near = {112, 158, 84};
    const auto mix = [](CKColour a_A, CKColour a_B, f32 a_fB)
    {
        const auto part = [=](u8 a, u8 b) { return u8(std::lerp(f32(a), f32(b), a_fB)); };
        return CKColour{part(a_A.r, a_B.r), part(a_A.g, a_B.g), part(a_A.b, a_B.b), 255};
    };
    const f32 height = f32(m_Green.m_i32Height);
    for (i32 y = 0; y < m_Green.m_i32Height; ++y)
        for (i32 x = 0; x < m_Green.m_i32Width; ++x)
        {
            const f32 v = f32(y) / height;
            const f32 u = f32(x) / f32(m_Green.m_i32Width);
            CKColour colour = mix(k_High, k_Low, Ease(0.0f, 0.62f, v));
            if (v > 0.5f - 0.05f * std::sin(u * 7.0f + 0.6f) - 0.025f * std::sin(u * 17.0f))
                colour = mix(k_Hill, k_Low, Ease(0.66f, 0.4f, v) * 0.4f);
            if (v > 0.63f + 0.012f * std::sin(u * 9.0f + 2.0f))
                colour = Shade(k_Near, 0.8f + 0.35f * Ease(0.6f, 1.0f, v) + 0.06f * GetNoise(x, y, 8, 1024));
            m_Green.At(x, y) = colour;
        }
    m_Picture = m_Green;
}

// From his right and a little from above; he looks to the right, and half towards the viewer.
CKVector3 Painter::Project(const CKVector3& a_vPoint)
{
    constexpr f32 k_fAcross = 0.42f, k_fAlong = 0.9075f, k_fFromAbove = 0.2f, k_fScale = 72.0f * k_i32Fine;
    const f32 distance = a_vPoint.x * k_fAlong - a_vPoint.z * k_fAcross;
    const f32 right = a_vPoint.x * k_fAcross + a_vPoint.z * k_fAlong;
    return {f32(k_i32Width * k_i32Fine) * 0.46f + right * k_fScale,
            f32(k_i32Height * k_i32Fine) * 0.87f - (a_vPoint.y + distance * k_fFromAbove) * k_fScale, distance};
}

void Painter::AddTriangle(const std::array<CKVector3, 3>& a_avCorners, const CKVector3& a_vNormal, CKColour a_Colour)
{
    constexpr CKVector3 k_vToSun = {-0.42f, 0.72f, 0.55f};
    Triangle triangle = {.m_avCorners = {}, .m_fDistance = 0.0f, .m_Colour = a_Colour};
    for (u32 i = 0; i < 3; ++i)
    {
        const CKVector3 v = Project(a_avCorners[i]);
        triangle.m_avCorners[i] = {v.x, v.y};
        triangle.m_fDistance += v.z;
    }
    const auto& [a, b, c] = triangle.m_avCorners;
    if ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x) >= 0.0f) // its back is seen
        return;
    const f32 light = std::max(DotVector3(a_vNormal, k_vToSun), 0.0f);
    triangle.m_Colour = Shade(a_Colour, 0.62f + 0.5f * light);
    triangle.m_Colour.a = 255;
    m_aTriangles.push_back(triangle);
}

void Painter::Add(const gfx::Mesh& a_rMesh,
                  const std::function<void(u32 a_ui32Vertex, CKVector3&, CKVector3&)>& a_rPlace)
{
    std::vector<CKVector3> avPoints = a_rMesh.m_aPositions;
    std::vector<CKVector3> avNormals = a_rMesh.m_aNormals;
    for (u32 i = 0; i < avPoints.size(); ++i)
        a_rPlace(i, avPoints[i], avNormals[i]);
    for (const gfx::Mesh::Part& rPart : a_rMesh.m_aParts)
        for (std::size_t i = 0; i + 2 < rPart.m_aIndices.size(); i += 3)
        {
            const u16 a = rPart.m_aIndices[i], b = rPart.m_aIndices[i + 1], c = rPart.m_aIndices[i + 2];
            const CKVector3 vNormal = (avNormals[a] + avNormals[b] + avNormals[c]) * (1.0f / 3.0f);
            AddTriangle({avPoints[a], avPoints[b], avPoints[c]}, vNormal, rPart.m_pMaterial->m_Colour);
        }
}

// The two sides and the top that are seen.
void Painter::DrawBlock(const CKVector3& a_vLow, const CKVector3& a_vHigh)
{
    constexpr CKColour k_Stone = {176, 164, 156, 255}, k_Grass = {132, 178, 96, 255};
    const auto addQuad = [&](const std::array<CKVector3, 4>& v, const CKVector3& a_vNormal, CKColour a_Colour)
    {
        for (const auto& [a, b, c] : {std::array{v[0], v[1], v[2]}, std::array{v[0], v[2], v[3]}})
        {
            AddTriangle({a, b, c}, a_vNormal, a_Colour);
            AddTriangle({a, c, b}, a_vNormal, a_Colour);
        }
    };
    const CKVector3 &l = a_vLow, &h = a_vHigh;
    addQuad({{{l.x, l.y, l.z}, {l.x, h.y, l.z}, {l.x, h.y, h.z}, {l.x, l.y, h.z}}}, {-1, 0, 0}, k_Stone);
    addQuad({{{l.x, l.y, h.z}, {l.x, h.y, h.z}, {h.x, h.y, h.z}, {h.x, l.y, h.z}}}, {0, 0, 1}, k_Stone);
    addQuad({{{l.x, h.y, l.z}, {h.x, h.y, l.z}, {h.x, h.y, h.z}, {l.x, h.y, h.z}}}, {0, 1, 0}, k_Grass);
    std::ranges::for_each(m_aTriangles, [this](const Triangle& a_rTriangle) { Fill(a_rTriangle); });
    m_aTriangles.clear();
}

void Painter::AddShadow(f32 a_fAhead, f32 a_fGround, f32 a_fHeight)
{
    const CKVector3 vMiddle = Project({0, a_fGround, a_fAhead});
    const f32 radius = 0.42f / (1.0f + 0.6f * std::max(a_fHeight, 0.0f)) * 72.0f * k_i32Fine;
    for (i32 y = std::max(i32(vMiddle.y - radius), 0); y < std::min(i32(vMiddle.y + radius), m_Picture.m_i32Height);
         ++y)
        for (i32 x = std::max(i32(vMiddle.x - radius), 0); x < std::min(i32(vMiddle.x + radius), m_Picture.m_i32Width);
             ++x)
        {
            const f32 away = std::hypot(f32(x) - vMiddle.x, (f32(y) - vMiddle.y) * 3.2f) / radius;
            CKColour& r = m_Picture.At(x, y);
            r = Shade(r, 1.0f - 0.42f * Ease(1.0f, 0.5f, away));
            r.a = 255;
        }
}

void Painter::Fill(const Triangle& a_rTriangle)
{
    const auto& [a, b, c] = a_rTriangle.m_avCorners;
    const auto getSide = [](CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fX, f32 a_fY)
    { return (a_vTo.x - a_vFrom.x) * (a_fY - a_vFrom.y) - (a_vTo.y - a_vFrom.y) * (a_fX - a_vFrom.x); };
    const i32 left = std::max(i32(std::min({a.x, b.x, c.x})), 0);
    const i32 right = std::min(i32(std::max({a.x, b.x, c.x})) + 1, m_Picture.m_i32Width - 1);
    const i32 top = std::max(i32(std::min({a.y, b.y, c.y})), 0);
    const i32 bottom = std::min(i32(std::max({a.y, b.y, c.y})) + 1, m_Picture.m_i32Height - 1);
    constexpr f32 k_fSlack = 0.6f; // no gaps between neighbours
    for (i32 y = top; y <= bottom; ++y)
        for (i32 x = left; x <= right; ++x)
            if (getSide(a, b, f32(x), f32(y)) <= k_fSlack && getSide(b, c, f32(x), f32(y)) <= k_fSlack &&
                getSide(c, a, f32(x), f32(y)) <= k_fSlack)
                m_Picture.At(x, y) = a_rTriangle.m_Colour;
}

void Painter::Finish(gfx::Image& a_rPicture)
{
    std::ranges::sort(m_aTriangles, std::greater(), &Triangle::m_fDistance);
    for (const Triangle& rTriangle : m_aTriangles)
        Fill(rTriangle);
    m_aTriangles.clear();
    for (i32 y = 0; y < k_i32Height; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
        {
            u32 aui32Sum[3] = {};
            for (i32 i = 0; i < k_i32Fine * k_i32Fine; ++i)
            {
                const CKColour& r = m_Picture.At(x * k_i32Fine + i % k_i32Fine, y * k_i32Fine + i / k_i32Fine);
                aui32Sum[0] += r.r;
                aui32Sum[1] += r.g;
                aui32Sum[2] += r.b;
            }
            constexpr u32 k_ui32Count = k_i32Fine * k_i32Fine;
            a_rPicture.At(x, y) = {u8(aui32Sum[0] / k_ui32Count), u8(aui32Sum[1] / k_ui32Count),
                                   u8(aui32Sum[2] / k_ui32Count), 255};
        }
    m_Picture = m_Green;
}

class Stage
{
public:
    Stage();
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture);

private:
    struct Actor
    {
        explicit Actor(const HeroLook& a_rLook);
        CKVector3 GetBone(Bone a_eBone) const { return m_Skeleton.m_aMatrices[a_eBone].position; }

        HeroClips m_Clips;
        gfx::Ref<gfx::Mesh> m_pBody;
        std::vector<gfx::Hierarchy::Node> m_aNodes = MakeSkeleton();
        gfx::Hierarchy m_Skeleton{m_aNodes};
    };

    static void TakePose(Actor& a_rActor, const Scene& a_rScene, f32 a_fTime);
    CKVector3 DrawLedge(const Scene& a_rScene, Actor& a_rActor, f32 a_fAhead, f32 a_fTime);
    void AddStrawMan(const Scene& a_rScene, const Actor& a_rActor, const CKVector3& a_vActor, f32 a_fTime);

    std::vector<std::unique_ptr<Actor>> m_apActors;
    gfx::Ref<gfx::Mesh> m_pStrawMan = MakeStrawMan();
    Painter m_Painter;
};

Stage::Actor::Actor(const HeroLook& a_rLook)
    : m_Clips(MakeHeroClips(a_rLook.m_Build)), m_pBody(MakeBody(a_rLook.m_Look))
{
    Reshape(*m_pBody, a_rLook.m_Build);
}

Stage::Stage()
{
    for (u32 hero = 0; hero < k_HeroCount; ++hero)
        m_apActors.push_back(std::make_unique<Actor>(GetHeroLook(hero)));
}

// Each clip grows out of the one before.
void Stage::TakePose(Actor& a_rActor, const Scene& a_rScene, f32 a_fTime)
{
    constexpr f32 k_fFade = 0.1f;
    const auto next =
        std::ranges::find_if(a_rScene.m_aCues, [=](const Scene::Cue& a_rCue) { return a_rCue.m_fTime > a_fTime; });
    const auto take = [&](const Scene::Cue& a_rCue)
    {
        const gfx::Clip& rClip = a_rActor.m_Clips[a_rCue.m_ui32Clip];
        gfx::Interpolator pose(k_BoneCount);
        pose.SetClip(&rClip);
        const f32 time = a_fTime - a_rCue.m_fTime;
        const bool bLoops = a_rCue.m_ui32Clip == k_ui32Stands || a_rCue.m_ui32Clip == 12;
        pose.SetTime(bLoops ? std::fmod(time, rClip.m_fDuration) : std::min(time, rClip.m_fDuration));
        return pose;
    };
    gfx::Interpolator pose = take(*(next - 1));
    const f32 share = (a_fTime - (next - 1)->m_fTime) / k_fFade;
    const bool bClimbs = a_rScene.m_eLedge != Scene::Ledge::None; // its clips fit each other
    if (next - 1 != a_rScene.m_aCues.begin() && share < 1.0f && !bClimbs)
    {
        const gfx::Interpolator before = take(*(next - 2));
        for (u32 i = 0; i < k_BoneCount; ++i)
            pose.m_aPose[i] = gfx::BlendKeyFrames(before.m_aPose[i], pose.m_aPose[i], share);
    }
    a_rActor.m_Skeleton.UpdateMatrices(pose);
}

void Stage::AddStrawMan(const Scene& a_rScene, const Actor& a_rActor, const CKVector3& a_vActor, f32 a_fTime)
{
    if (a_rScene.m_aStraw.empty())
        return;
    using Straw = Scene::Straw;
    const Straw straw =
        FindBetween<Straw>(a_rScene.m_aStraw, a_fTime,
                           [](const Straw& a, const Straw& b, f32 f)
                           {
                               return Straw{0, std::lerp(a.m_fAhead, b.m_fAhead, f), std::lerp(a.m_fUp, b.m_fUp, f),
                                            std::lerp(a.m_fLean, b.m_fLean, f)};
                           });
    f32 lean = straw.m_fLean;
    for (const f32 hit : a_rScene.m_afHits)
        if (const f32 since = a_fTime - hit; since > 0.0f)
            lean += 26.0f * std::exp(-6.0f * since) * std::sin(15.0f * since);
    lean *= k_fDegreesToRadians;
    CKVector3 vMiddle = {0, straw.m_fUp, straw.m_fAhead};
    CKVector3 vUp = {0, std::cos(lean), std::sin(lean)};
    if (a_fTime >= a_rScene.m_fCarriedFrom && a_fTime < a_rScene.m_fCarriedUntil)
    {
        const CKVector3 vLeft = a_rActor.GetBone(k_LeftHand), vRight = a_rActor.GetBone(k_RightHand);
        const CKVector3 vAcross = vLeft - vRight;
        vMiddle = (vLeft + vRight) * 0.5f + a_vActor + CKVector3{0, 0.24f, 0};
        vUp = GetUnit({-vAcross.z, 0, vAcross.x});
    }
    else
        m_Painter.AddShadow(vMiddle.z, 0.0f, vMiddle.y - 0.8f);
    const CKVector3 vSide = GetUnit(std::abs(vUp.y) < 0.999f ? CrossVector3({0, 1, 0}, vUp) : CKVector3{1, 0, 0});
    const CKVector3 vRight = vSide.x < -0.5f ? vSide * -1.0f : vSide;
    const CKVector3 vAhead = CrossVector3(vRight, vUp);
    const auto turn = [&](const CKVector3& v) { return vRight * v.x + vUp * v.y + vAhead * v.z; };
    m_Painter.Add(*m_pStrawMan,
                  [&](u32, CKVector3& a_rvPoint, CKVector3& a_rvNormal)
                  {
                      a_rvPoint = vMiddle + turn(a_rvPoint);
                      a_rvNormal = turn(a_rvNormal);
                  });
}

// Clips that climb count from where he stands above, the others from where he hangs. Answers how far he is moved.
CKVector3 Stage::DrawLedge(const Scene& a_rScene, Actor& a_rActor, f32 a_fAhead, f32 a_fTime)
{
    constexpr u32 k_ui32Hangs = 74, k_ui32ClimbsUp = 89, k_ui32ClimbsDown = 90;
    gfx::Hierarchy skeleton(a_rActor.m_aNodes);
    const auto find = [&](u32 a_ui32Clip, f32 a_fAt, Bone a_eBone)
    {
        gfx::Interpolator pose(k_BoneCount);
        pose.SetClip(&a_rActor.m_Clips[a_ui32Clip]);
        pose.SetTime(a_fAt);
        skeleton.UpdateMatrices(pose);
        return skeleton.m_aMatrices[a_eBone].position;
    };
    const bool bUp = a_rScene.m_eLedge == Scene::Ledge::Up;
    const CKVector3 vHangs =
        find(k_ui32ClimbsUp, 0.0f, k_Pelvis) - find(k_ui32Hangs, 0.0f, k_Pelvis); // below where he stands
    const f32 edge =
        a_fAhead + (bUp ? find(k_ui32ClimbsUp, 0.0f, k_LeftHand).z
                        : find(k_ui32ClimbsDown, a_rActor.m_Clips[k_ui32ClimbsDown].m_fDuration, k_LeftHand).z);
    constexpr f32 k_fSunk = 0.5f; // else his head is out of the picture
    const f32 height = -vHangs.y - k_fSunk;
    m_Painter.DrawBlock({-0.7f, -k_fSunk, bUp ? edge : edge - 2.2f}, {1.2f, height, bUp ? edge + 2.2f : edge});
    const CKVector3 vStands = {0, height, 0};
    return bUp && a_fTime < a_rScene.m_aCues[2].m_fTime ? vStands + vHangs : vStands;
}

void Stage::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture)
{
    const Scene& rScene = k_aScenes[(a_ui32Frame - 1) / k_ui32MoveSceneFrames % k_ui32MoveSceneCount];
    const f32 time = f32((a_ui32Frame - 1) % k_ui32MoveSceneFrames) / k_ui32Rate;
    Actor& rActor = *m_apActors[rScene.m_eWho];
    TakePose(rActor, rScene, time);
    using Step = Scene::Step;
    CKVector3 vPlace = {0, 0,
                        FindBetween<Step>(rScene.m_aSteps, time,
                                          [](const Step& a, const Step& b, f32 f) {
                                              return Step{0, std::lerp(a.m_fAhead, b.m_fAhead, f)};
                                          })
                            .m_fAhead};
    for (const Scene::Hop& rHop : rScene.m_aHops)
        if (const f32 share = (time - rHop.m_fFrom) / (rHop.m_fUntil - rHop.m_fFrom); share > 0.0f && share < 1.0f)
            vPlace.y = std::max(vPlace.y, 4.0f * rHop.m_fHeight * share * (1.0f - share));
    if (rScene.m_eLedge != Scene::Ledge::None)
        vPlace = vPlace + DrawLedge(rScene, rActor, vPlace.z, time);
    else
        m_Painter.AddShadow(vPlace.z, 0.0f, vPlace.y);
    AddStrawMan(rScene, rActor, vPlace, time);
    const auto vectors = gfx::GetSkinVectors(*rActor.m_pBody->m_pSkin, rActor.m_Skeleton);
    m_Painter.Add(*rActor.m_pBody,
                  [&](u32 a_ui32Vertex, CKVector3& a_rvPoint, CKVector3& a_rvNormal)
                  {
                      gfx::PlaceSkinned(rActor.m_pBody->m_pSkin->m_aVertices[a_ui32Vertex], vectors, a_rvPoint,
                                        a_rvNormal);
                      a_rvPoint = a_rvPoint + vPlace;
                  });
    m_Painter.Finish(a_rPicture);
}
} // namespace

video::FilmDraft MakeMoveFilm()
{
    return {.m_i32Width = k_i32Width,
            .m_i32Height = k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = k_ui32MoveSceneCount * k_ui32MoveSceneFrames,
            .m_ui32KeyFrameDistance = k_ui32MoveSceneFrames,
            .m_Paint = [pStage = std::make_shared<Stage>()](u32 a_ui32Frame, gfx::Image& a_rPicture)
            { (*pStage)(a_ui32Frame, a_rPicture); }};
}
