#include "authoring/Photographer.h"

#include "authoring/World.h"
#include "render/CAnimatedNode.h"
#include "render/CGeometry.h"
#include "render/CMaterial.h"
#include "render/CSGRootNode.h"
#include "render/CSGSectorRoot.h"

#include <numeric>

namespace
{
constexpr f32 k_fNear = 0.2f;
constexpr u8 k_ui8AlphaReference = 200;
constexpr f32 k_fHaze = 0.003f; // a metre

// Red, green, blue and alpha from 0 to 1, and where the point lies on its texture.
struct Values
{
    std::array<f32, 6> m_af = {};

    Values operator+(const Values& a_rOther) const { return Combine(a_rOther, 1.0f, 1.0f); }
    Values operator*(f32 a_f) const { return Combine({}, a_f, 0.0f); }
    Values Combine(const Values& a_rOther, f32 a_fOwn, f32 a_fOther) const
    {
        Values sum;
        for (std::size_t i = 0; i < m_af.size(); ++i)
            sum.m_af[i] = m_af[i] * a_fOwn + a_rOther.m_af[i] * a_fOther;
        return sum;
    }
};

struct Corner
{
    CKVector3 m_vPlace; // to the right, up, and away from the eye
    Values m_Values;
};

Corner Mix(const Corner& a_rA, const Corner& a_rB, f32 a_fShare)
{
    return {MixVector3(a_rA.m_vPlace, a_rB.m_vPlace, a_fShare),
            a_rA.m_Values.Combine(a_rB.m_Values, 1.0f - a_fShare, a_fShare)};
}

gfx::Image Halve(const gfx::Image& a_rPicture)
{
    gfx::Image half(std::max(a_rPicture.m_i32Width / 2, 1), std::max(a_rPicture.m_i32Height / 2, 1));
    for (i32 y = 0; y < half.m_i32Height; ++y)
        for (i32 x = 0; x < half.m_i32Width; ++x)
        {
            const auto average = [&](u8 CKColour::*a_pPart)
            {
                u32 sum = 2;
                for (const auto& [right, down] : {std::pair(0, 0), {1, 0}, {0, 1}, {1, 1}})
                    sum += a_rPicture.At(std::min(2 * x + right, a_rPicture.m_i32Width - 1),
                                         std::min(2 * y + down, a_rPicture.m_i32Height - 1)).*
                           a_pPart;
                return u8(sum / 4);
            };
            half.At(x, y) = {average(&CKColour::r), average(&CKColour::g), average(&CKColour::b),
                             average(&CKColour::a)};
        }
    return half;
}
} // namespace

// What the light falls on: it has twice the picture's pixels each way.
class Photographer::Film
{
public:
    Film(const Shot& a_rShot, i32 a_i32Width, i32 a_i32Height, const Tint& a_rHaze);
    void Draw(const Thing& a_rThing);
    gfx::Image Develop() const { return Halve(m_Picture); }

private:
    bool IsInSight(const CKSphere& a_rSphere) const;
    void DrawTriangle(const Thing& a_rThing, const std::array<Corner, 3>& a_aCorners);
    void Fill(const Thing& a_rThing, const Corner& a, const Corner& b, const Corner& c);
    static const gfx::Image* ChooseLevel(const Picture* a_pPicture, f32 a_fTexelsPerPixel);
    static void Sample(const gfx::Image* a_pPicture, f32 a_fU, f32 a_fV, Values& a_rColour);
    void Expose(const Thing& a_rThing, std::size_t a_Pixel, f32 a_fDepth, const Values& a_rColour);

    const CKVector3 m_vEye;
    const CKVector3 m_vAhead, m_vRight, m_vUp;
    const f32 m_fZoom; // pixels at a distance of 1
    const Tint m_Haze;
    gfx::Image m_Picture;
    std::vector<f32> m_afNearness; // 1 / distance
};

Photographer::Film::Film(const Shot& a_rShot, i32 a_i32Width, i32 a_i32Height, const Tint& a_rHaze)
    : m_vEye(a_rShot.m_vEye)
    , m_vAhead(GetUnit(a_rShot.m_vSpot - a_rShot.m_vEye))
    , m_vRight(GetUnit(CrossVector3(m_vAhead, k_vUpwards)))
    , m_vUp(CrossVector3(m_vRight, m_vAhead))
    , m_fZoom(f32(a_i32Width) / std::tan(a_rShot.m_fFieldOfView * 0.5f * k_fDegreesToRadians))
    , m_Haze(a_rHaze)
    , m_Picture(2 * a_i32Width, 2 * a_i32Height)
    , m_afNearness(m_Picture.m_aPixels.size())
{
}

bool Photographer::Film::IsInSight(const CKSphere& a_rSphere) const
{
    const CKVector3 v = a_rSphere.centre - m_vEye;
    const f32 ahead = DotVector3(v, m_vAhead) + a_rSphere.radius;
    const f32 reach = f32(m_Picture.m_i32Width) * 0.5f / m_fZoom;
    return ahead > k_fNear && std::abs(DotVector3(v, m_vRight)) < ahead * reach + 1.5f * a_rSphere.radius;
}

void Photographer::Film::Draw(const Thing& a_rThing)
{
    if (a_rThing.m_ePass != k_Background && !IsInSight(a_rThing.m_Sphere))
        return;
    const CKVector3 vOrigin = a_rThing.m_ePass == k_Background ? CKVector3() : m_vEye; // it goes with the eye
    const gfx::Mesh& rMesh = *a_rThing.m_pMesh;
    std::vector<Corner> aCorners;
    for (std::size_t i = 0; i < a_rThing.m_avPoints.size(); ++i)
    {
        const CKVector3 v = a_rThing.m_avPoints[i] - vOrigin;
        const CKColour& r = a_rThing.m_aColours[i];
        const CKVector2 vUv = rMesh.m_aUvs.empty() ? CKVector2() : rMesh.m_aUvs[i];
        aCorners.push_back(
            {{DotVector3(v, m_vRight), DotVector3(v, m_vUp), DotVector3(v, m_vAhead)},
             {{f32(r.r) / 255.0f, f32(r.g) / 255.0f, f32(r.b) / 255.0f, f32(r.a) / 255.0f, vUv.x, vUv.y}}});
    }
    for (const gfx::Mesh::Part& rPart : rMesh.m_aParts)
    {
        const CKColour& rPaint = rPart.m_pMaterial->m_Colour;
        const std::array<f32, 3> afPaint = {f32(rPaint.r) / 255.0f, f32(rPaint.g) / 255.0f, f32(rPaint.b) / 255.0f};
        const auto get = [&](u16 a_ui16Corner)
        {
            Corner corner = aCorners[a_ui16Corner];
            for (std::size_t i = 0; i < afPaint.size(); ++i)
                corner.m_Values.m_af[i] *= afPaint[i];
            return corner;
        };
        for (std::size_t i = 0; i + 2 < rPart.m_aIndices.size(); i += 3)
            DrawTriangle(a_rThing,
                         {get(rPart.m_aIndices[i]), get(rPart.m_aIndices[i + 1]), get(rPart.m_aIndices[i + 2])});
    }
}

// What lies behind the eye is cut off.
void Photographer::Film::DrawTriangle(const Thing& a_rThing, const std::array<Corner, 3>& a_aCorners)
{
    std::array<Corner, 4> aLeft;
    std::size_t count = 0;
    for (std::size_t i = 0; i < 3; ++i)
    {
        const Corner& rFrom = a_aCorners[i];
        const Corner& rTo = a_aCorners[(i + 1) % 3];
        const f32 from = rFrom.m_vPlace.z - k_fNear;
        const f32 to = rTo.m_vPlace.z - k_fNear;
        if (from > 0.0f)
            aLeft[count++] = rFrom;
        if ((from > 0.0f) != (to > 0.0f))
            aLeft[count++] = Mix(rFrom, rTo, from / (from - to));
    }
    for (std::size_t i = 2; i < count; ++i)
        Fill(a_rThing, aLeft[0], aLeft[i - 1], aLeft[i]);
}

const gfx::Image* Photographer::Film::ChooseLevel(const Picture* a_pPicture, f32 a_fTexelsPerPixel)
{
    if (!a_pPicture)
        return nullptr;
    const i32 level = i32(std::log2(std::max(a_fTexelsPerPixel, 1.0f)) + 0.5f);
    return &a_pPicture->m_aLevels[std::min(std::size_t(level), a_pPicture->m_aLevels.size() - 1)];
}

void Photographer::Film::Fill(const Thing& a_rThing, const Corner& a, const Corner& b, const Corner& c)
{
    const auto project = [this](const Corner& r)
    {
        return CKVector2{f32(m_Picture.m_i32Width) * 0.5f + r.m_vPlace.x / r.m_vPlace.z * m_fZoom,
                         f32(m_Picture.m_i32Height) * 0.5f - r.m_vPlace.y / r.m_vPlace.z * m_fZoom};
    };
    const CKVector2 pa = project(a), pb = project(b), pc = project(c);
    const auto getArea = [](CKVector2 u, CKVector2 v, CKVector2 w)
    { return (v.x - u.x) * (w.y - u.y) - (v.y - u.y) * (w.x - u.x); };
    const f32 area = getArea(pa, pb, pc); // below 0: its front is seen
    if (area >= -1e-6f && a_rThing.m_ePass != k_Background && !a_rThing.m_bTwoSided)
        return;
    if (std::abs(area) < 1e-6f)
        return;
    const i32 left = i32(std::clamp(std::min({pa.x, pb.x, pc.x}), 0.0f, f32(m_Picture.m_i32Width)));
    const i32 right = i32(std::clamp(std::max({pa.x, pb.x, pc.x}) + 1.0f, 0.0f, f32(m_Picture.m_i32Width)));
    const i32 top = i32(std::clamp(std::min({pa.y, pb.y, pc.y}), 0.0f, f32(m_Picture.m_i32Height)));
    const i32 bottom = i32(std::clamp(std::max({pa.y, pb.y, pc.y}) + 1.0f, 0.0f, f32(m_Picture.m_i32Height)));

    const auto getUv = [](const Corner& r) { return CKVector2{r.m_Values.m_af[4], r.m_Values.m_af[5]}; };
    const f32 texels = std::sqrt(std::abs(getArea(getUv(a), getUv(b), getUv(c)) / area));
    const auto choose = [&](const Picture* a_pPicture, f32 a_fScale) {
        return ChooseLevel(a_pPicture,
                           a_pPicture ? texels * a_fScale * f32(a_pPicture->m_aLevels[0].m_i32Width) : 0.0f);
    };
    const gfx::Image* pPicture = choose(a_rThing.m_pPicture, 1.0f);
    const gfx::Image* pDetail = choose(a_rThing.m_pDetail, a_rThing.m_fDetailScale);

    // Divided by the distance, all changes evenly across the picture.
    const std::array<f32, 3> afNear = {1.0f / a.m_vPlace.z, 1.0f / b.m_vPlace.z, 1.0f / c.m_vPlace.z};
    const std::array<Values, 3> aValues = {a.m_Values * afNear[0], b.m_Values * afNear[1], c.m_Values * afNear[2]};
    const f32 stepA = (pb.y - pc.y) / area, stepB = (pc.y - pa.y) / area; // of the shares, to the right
    for (i32 y = top; y < bottom; ++y)
    {
        const CKVector2 vFirst = {f32(left) + 0.5f, f32(y) + 0.5f};
        f32 shareA = getArea(vFirst, pb, pc) / area, shareB = getArea(pa, vFirst, pc) / area;
        for (i32 x = left; x < right; ++x, shareA += stepA, shareB += stepB)
        {
            const f32 shareC = 1.0f - shareA - shareB;
            if (std::min({shareA, shareB, shareC}) < 0.0f)
                continue;
            const f32 nearness = shareA * afNear[0] + shareB * afNear[1] + shareC * afNear[2];
            const std::size_t pixel = std::size_t(y) * m_Picture.m_i32Width + x;
            if (nearness <= m_afNearness[pixel] && a_rThing.m_ePass != k_Background)
                continue;
            Values colour = (aValues[0] * shareA + aValues[1] * shareB + aValues[2] * shareC) * (1.0f / nearness);
            const f32 u = colour.m_af[4], v = colour.m_af[5];
            Sample(pPicture, u, v, colour);
            Sample(pDetail, u * a_rThing.m_fDetailScale, v * a_rThing.m_fDetailScale, colour);
            Expose(a_rThing, pixel, nearness, colour);
        }
    }
}

void Photographer::Film::Sample(const gfx::Image* a_pPicture, f32 a_fU, f32 a_fV, Values& a_rColour)
{
    if (!a_pPicture)
        return;
    const f32 x = (a_fU - std::floor(a_fU)) * f32(a_pPicture->m_i32Width) - 0.5f;
    const f32 y = (a_fV - std::floor(a_fV)) * f32(a_pPicture->m_i32Height) - 0.5f;
    const f32 column = std::floor(x), row = std::floor(y);
    const auto get = [&](i32 a_i32Right, i32 a_i32Down) -> const CKColour&
    {
        const auto wrap = [](i32 a_i32At, i32 a_i32Size) { return (a_i32At + a_i32Size) % a_i32Size; };
        return a_pPicture->At(wrap(i32(column) + a_i32Right, a_pPicture->m_i32Width),
                              wrap(i32(row) + a_i32Down, a_pPicture->m_i32Height));
    };
    const CKColour &a = get(0, 0), &b = get(1, 0), &c = get(0, 1), &d = get(1, 1);
    const f32 right = x - column, down = y - row;
    constexpr u8 CKColour::*k_apParts[] = {&CKColour::r, &CKColour::g, &CKColour::b, &CKColour::a};
    for (std::size_t i = 0; i < 4; ++i)
    {
        const auto p = k_apParts[i];
        a_rColour.m_af[i] *=
            std::lerp(std::lerp(f32(a.*p), f32(b.*p), right), std::lerp(f32(c.*p), f32(d.*p), right), down) / 255.0f;
    }
}

void Photographer::Film::Expose(const Thing& a_rThing, std::size_t a_Pixel, f32 a_fNearness, const Values& a_rColour)
{
    const f32 alpha = a_rColour.m_af[3];
    if (a_rThing.m_bHasHoles && alpha * 255.0f <= k_ui8AlphaReference)
        return;
    if (a_rThing.m_ePass == k_Solid)
        m_afNearness[a_Pixel] = a_fNearness;
    Tint tint = {a_rColour.m_af[0], a_rColour.m_af[1], a_rColour.m_af[2]};
    if (a_rThing.m_ePass == k_Solid || a_rThing.m_ePass == k_Blended)
        tint = MixVector3(m_Haze, tint, std::exp(-k_fHaze / a_fNearness));
    CKColour& rPixel = m_Picture.m_aPixels[a_Pixel];
    const Tint below = Tint{f32(rPixel.r), f32(rPixel.g), f32(rPixel.b)} * (1.0f / 255.0f);
    if (a_rThing.m_ePass == k_Blended)
        tint = MixVector3(below, tint, alpha);
    else if (a_rThing.m_ePass == k_Additive)
        tint = below + tint * alpha;
    rPixel = ToColour(tint);
}

Photographer::Photographer(const SampleLevel& a_rLevel, const Hour& a_rHour) : m_Daylight(a_rHour)
{
    Collect(*a_rLevel.m_pSceneRoot, {});
    for (const CKSector* pSector : a_rLevel.m_pLevel->m_apSectors)
        if (pSector->m_pSceneRoot && !pSector->m_pSceneRoot->m_pParent)
            Collect(*pSector->m_pSceneRoot, {});
}

void Photographer::Collect(const CSGLeaf& a_rNode, const CKMatrix& a_rParent)
{
    if (a_rNode.IsHidden() || a_rNode.m_ui8BoneIndex != CSGLeaf::k_ui8NoBone)
        return;
    CKMatrix toWorld = a_rNode.m_Frame.m_Modelling;
    toWorld.right = TransformVector(a_rParent, toWorld.right);
    toWorld.up = TransformVector(a_rParent, toWorld.up);
    toWorld.at = TransformVector(a_rParent, toWorld.at);
    toWorld.position = TransformPoint(a_rParent, toWorld.position);
    if (const CNode* pNode = CastTo<CNode>(&a_rNode))
        AddThings(*pNode, toWorld);
    if (const CSGBranch* pBranch = CastTo<CSGBranch>(&a_rNode))
        for (const CSGLeaf* pChild = pBranch->m_pFirstChild; pChild; pChild = pChild->m_pNextSibling)
            Collect(*pChild, toWorld);
}

void Photographer::AddThings(const CNode& a_rNode, const CKMatrix& a_rToWorld)
{
    for (CGeometry* pGeometry = a_rNode.m_pFirstGeometry; pGeometry; pGeometry = pGeometry->m_pNextGeometry)
    {
        const gfx::Mesh* pMesh = pGeometry->GetRenderGeometry();
        if (!pMesh || pMesh->m_aParts.empty() || pMesh->m_bStrip || pGeometry->GetPass() == CGeometry::Pass::Flat)
            continue;
        const u32 ui32Material = pGeometry->m_pMaterial ? pGeometry->m_pMaterial->m_ui32Flags : 0;
        const gfx::Material& rMaterial = *pMesh->m_aParts[0].m_pMaterial;
        Thing& rThing = m_aThings.emplace_back();
        rThing.m_pMesh = pMesh;
        rThing.m_ePass = pGeometry->GetPass() == CGeometry::Pass::Background ? k_Background
                         : pGeometry->GetDrawMode() == CDrawMode::Additive   ? k_Additive
                         : ui32Material & CMaterial::k_Blending              ? k_Blended
                                                                             : k_Solid;
        rThing.m_bHasHoles = ui32Material & CMaterial::k_Alpha && rThing.m_ePass == k_Solid;
        rThing.m_bTwoSided =
            pGeometry->m_pMaterial && pGeometry->m_pMaterial->GetKind() == CMaterial::Kind::AlphaPasses;
        rThing.m_pPicture = GetPicture(rMaterial.m_pTexture.Get());
        rThing.m_pDetail = GetPicture(rMaterial.m_pTexture2.Get());
        if (rThing.m_pDetail)
            rThing.m_fDetailScale = pGeometry->m_pMaterial->m_aLayers[1].m_fCellScale;
        const bool bPainted = pMesh->m_ui32Flags & gfx::Mesh::k_Prelit && !pMesh->m_aColours.empty();
        CKBox bounds;
        for (std::size_t i = 0; i < pMesh->m_aPositions.size(); ++i)
        {
            const CKVector3 vPoint = TransformPoint(a_rToWorld, pMesh->m_aPositions[i]);
            rThing.m_avPoints.push_back(vPoint);
            const CKVector3 vNormal =
                pMesh->m_aNormals.empty() ? k_vUpwards : TransformVector(a_rToWorld, pMesh->m_aNormals[i]);
            rThing.m_aColours.push_back(bPainted ? pMesh->m_aColours[i]
                                                 : ToColour(m_Daylight.Illuminate({1, 1, 1}, vPoint, vNormal)));
        }
        GrowBoxByPoints(bounds, rThing.m_avPoints.data(), u32(rThing.m_avPoints.size()));
        rThing.m_Sphere = {(bounds.minimum + bounds.maximum) * 0.5f,
                           DistanceVector3(bounds.minimum, bounds.maximum) * 0.5f};
    }
}

const Photographer::Picture* Photographer::GetPicture(gfx::Texture* a_pTexture)
{
    const gfx::Ref<gfx::Raster> pRaster = a_pTexture ? a_pTexture->GetRaster() : nullptr;
    if (!pRaster)
        return nullptr;
    Picture& rPicture = m_Pictures[a_pTexture];
    if (!rPicture.m_aLevels.empty())
        return &rPicture;
    gfx::Image& rWhole = rPicture.m_aLevels.emplace_back(pRaster->m_i32Width, pRaster->m_i32Height);
    std::copy_n(pRaster->Lock(), rWhole.m_aPixels.size(), rWhole.m_aPixels.begin());
    pRaster->Unlock();
    while (rPicture.m_aLevels.back().m_i32Width > 4)
        rPicture.m_aLevels.push_back(Halve(rPicture.m_aLevels.back()));
    return &rPicture;
}

gfx::Image Photographer::Take(const Shot& a_rShot, i32 a_i32Width, i32 a_i32Height) const
{
    Film film(a_rShot, a_i32Width, a_i32Height, m_Daylight.m_Hour.m_Haze);
    std::vector<const Thing*> apThings;
    for (const Thing& rThing : m_aThings)
        apThings.push_back(&rThing);
    // The nearest first: what they hide costs nothing.
    const auto getOrder = [&](const Thing* a_pThing)
    {
        const f32 distance = DistanceVector3(a_pThing->m_Sphere.centre, a_rShot.m_vEye);
        return std::pair(a_pThing->m_ePass, a_pThing->m_ePass == k_Solid ? distance - a_pThing->m_Sphere.radius : 0.0f);
    };
    std::ranges::stable_sort(apThings, {}, getOrder);
    for (const Thing* pThing : apThings)
        film.Draw(*pThing);
    return film.Develop();
}
