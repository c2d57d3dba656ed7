#include "authoring/stage/Model.h"

#include "authoring/Shapes.h"

static Model::Vertex MakeFlatVertex(const Finish& a_rFinish, const CKVector3& a_vPoint, const CKVector3& a_vNormal,
                                    const CKVector3& a_vDown)
{
    const CKVector3 v = a_vPoint * (1.0f / GetTextureSize(a_rFinish.m_eStuff));
    const CKVector2 vUv = {DotVector3(v, CrossVector3(a_vNormal, a_vDown)), DotVector3(v, a_vDown)};
    return {a_vPoint, a_vNormal, vUv, a_rFinish.m_Tint};
}

Model::Part Model::Part::MakeLattice(u32 a_ui32Columns, u32 a_ui32Rows,
                                     const std::function<Vertex(u32, u32)>& a_rGetVertex)
{
    Part part;
    const u32 stride = a_ui32Columns + 1;
    for (u32 row = 0; row <= a_ui32Rows; ++row)
        for (u32 column = 0; column <= a_ui32Columns; ++column)
        {
            part.m_aVertices.push_back(a_rGetVertex(column, row));
            if (row < a_ui32Rows && column < a_ui32Columns)
                for (u32 corner : {0u, stride, stride + 1, 0u, stride + 1, 1u})
                    part.m_aui32Indices.push_back(row * stride + column + corner);
        }
    return part;
}

// Vertices that no triangle needs stay behind.
gfx::Ref<gfx::Mesh> Model::Part::MakeMesh(gfx::Ref<gfx::Texture> a_pTexture) const
{
    constexpr f32 k_fSamePlace = 0.001f;
    constexpr u32 k_ui32Nowhere = ~0u;
    const gfx::Ref<gfx::Mesh> pMesh = ShapeBuilder(std::move(a_pTexture)).GetMesh();
    std::vector<u32> aui32Places(m_aVertices.size(), k_ui32Nowhere); // of the vertices in the mesh
    const auto isSame = [&](u32 a, u32 b)
    { return IsWithinDistance(m_aVertices[a].m_vPoint, m_aVertices[b].m_vPoint, k_fSamePlace); };
    for (auto it = m_aui32Indices.begin(); it != m_aui32Indices.end(); it += 3)
    {
        if (isSame(it[0], it[1]) || isSame(it[1], it[2]) || isSame(it[2], it[0])) // where something round is closed
            continue;
        for (const u32 index : std::span(it, 3))
        {
            const Vertex& rVertex = m_aVertices[index];
            if (aui32Places[index] == k_ui32Nowhere)
            {
                aui32Places[index] = u32(pMesh->m_aPositions.size());
                pMesh->m_aPositions.push_back(rVertex.m_vPoint);
                pMesh->m_aUvs.push_back(rVertex.m_vUv);
                pMesh->m_aColours.push_back(ToColour(rVertex.m_Tint, rVertex.m_fAlpha));
            }
            pMesh->m_aParts[0].m_aIndices.push_back(u16(aui32Places[index]));
        }
    }
    return pMesh;
}

void Model::Part::Append(const Part& a_rOther)
{
    for (u32 index : a_rOther.m_aui32Indices)
        m_aui32Indices.push_back(index + u32(m_aVertices.size()));
    m_aVertices.insert(m_aVertices.end(), a_rOther.m_aVertices.begin(), a_rOther.m_aVertices.end());
}

void Model::Part::DropWhatLooksAway(const CKBox& a_rEyes)
{
    std::vector<u32> aui32Indices;
    for (std::size_t i = 0; i < m_aui32Indices.size(); i += 3)
    {
        const auto getPoint = [&](std::size_t a_Corner) { return m_aVertices[m_aui32Indices[i + a_Corner]].m_vPoint; };
        const CKVector3 vCorner = getPoint(0), vFront = CrossVector3(getPoint(1) - vCorner, getPoint(2) - vCorner);
        const CKVector3 vForemost = {vFront.x > 0.0f ? a_rEyes.maximum.x : a_rEyes.minimum.x,
                                     vFront.y > 0.0f ? a_rEyes.maximum.y : a_rEyes.minimum.y,
                                     vFront.z > 0.0f ? a_rEyes.maximum.z : a_rEyes.minimum.z};
        if (DotVector3(vFront, vForemost - vCorner) > 0.0f)
            aui32Indices.insert(aui32Indices.end(), &m_aui32Indices[i], &m_aui32Indices[i] + 3);
    }
    m_aui32Indices = std::move(aui32Indices);
}

void Model::Part::AddBacks()
{
    for (std::size_t i = 0, end = m_aui32Indices.size(); i < end; i += 3)
        for (const std::size_t corner : {i, i + 2, i + 1})
            m_aui32Indices.push_back(m_aui32Indices[corner]);
}

bool Model::Solid::Contains(const CKVector3& a_vPoint, f32 a_fMargin) const
{
    CKVector3 vBefore = m_avOutline.back();
    for (const CKVector3& vCorner : m_avOutline)
    {
        if (DotVector3(GetUnit(CrossVector3(vCorner - vBefore, k_vUpwards)), a_vPoint - vCorner) > a_fMargin)
            return false;
        vBefore = vCorner;
    }
    return true;
}

void Model::AddTriangle(const Finish& a_rFinish, const std::array<CKVector3, 3>& a_avCorners)
{
    const auto& [a, b, c] = a_avCorners;
    const CKVector3 vNormal = GetUnit(CrossVector3(b - a, c - a));
    const CKVector3 vDown = GetUnit((b + c) * 0.5f - a);
    Part& rPart = m_Parts[a_rFinish.m_eStuff];
    for (const CKVector3& vCorner : a_avCorners)
    {
        rPart.m_aui32Indices.push_back(u32(rPart.m_aVertices.size()));
        rPart.m_aVertices.push_back(MakeFlatVertex(a_rFinish, vCorner, vNormal, vDown));
    }
}

void Model::AddQuad(const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners)
{
    constexpr f32 k_fLongestEdge = 1.7f; // light is kept in the vertices, and shadows need some
    const CKVector3 &a = a_avCorners[0], &b = a_avCorners[1], &c = a_avCorners[2], &d = a_avCorners[3];
    const CKVector3 vNormal = GetUnit(CrossVector3(c - a, d - b));
    const CKVector3 vDown = GetUnit(b + c - a - d);
    const u32 rows = u32(DistanceVector3(a, b) / k_fLongestEdge) + 1;
    const u32 columns = u32(DistanceVector3(b, c) / k_fLongestEdge) + 1;
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row)
    {
        const f32 down = f32(a_ui32Row) / f32(rows), across = f32(a_ui32Column) / f32(columns);
        const CKVector3 vPoint = MixVector3(MixVector3(a, b, down), MixVector3(d, c, down), across);
        return MakeFlatVertex(a_rFinish, vPoint, vNormal, vDown);
    };
    m_Parts[a_rFinish.m_eStuff].Append(Part::MakeLattice(columns, rows, getVertex));
}

void Model::AddCloth(const Finish& a_rFinish, const std::array<CKVector3, 4>& a_avCorners)
{
    const auto& [a, b, c, d] = a_avCorners;
    AddQuad(a_rFinish, a_avCorners);
    AddQuad(a_rFinish, {d, c, b, a});
}

void Model::AddCard(const Finish& a_rFinish, const CKVector3& a_vCentre, const CKVector3& a_vRight,
                    const CKVector3& a_vUp, const CKVector3& a_vNormal)
{
    constexpr f32 k_fInset = 0.48f; // the texture's other edge mustn't show
    Part& rPart = m_Parts[a_rFinish.m_eStuff];
    const u32 first = u32(rPart.m_aVertices.size());
    for (f32 up : {1.0f, -1.0f})
        for (f32 right : {-1.0f, 1.0f})
            rPart.m_aVertices.push_back({a_vCentre + a_vRight * right + a_vUp * up,
                                         a_vNormal,
                                         {0.5f + right * k_fInset, 0.5f - up * k_fInset},
                                         a_rFinish.m_Tint});
    for (u32 corner : {0, 2, 3, 0, 3, 1})
        rPart.m_aui32Indices.push_back(first + corner);
}

// The halves are a right-handed frame; the texture hangs along the second.
void Model::AddBlock(const Finish& a_rFinish, const CKVector3& a_vCentre, const std::array<CKVector3, 3>& a_avHalves)
{
    const auto addSide = [&](const CKVector3& a_vRight, const CKVector3& a_vUp, const CKVector3& a_vOut)
    {
        const CKVector3 v = a_vCentre + a_vOut;
        AddQuad(a_rFinish, {v - a_vRight + a_vUp, v - a_vRight - a_vUp, v + a_vRight - a_vUp, v + a_vRight + a_vUp});
    };
    const auto& [x, y, z] = a_avHalves;
    for (f32 side : {1.0f, -1.0f})
    {
        addSide(x * side, y, z * side);
        addSide(z * -side, y, x * side);
        addSide(x, z * -side, y * side);
    }
}

void Model::AddBox(const Finish& a_rFinish, const CKVector3& a_vFoot, const CKVector3& a_vSize)
{
    const CKVector3 v = a_vSize * 0.5f;
    AddBlock(a_rFinish, a_vFoot + k_vUpwards * v.y, {{{v.x, 0, 0}, {0, v.y, 0}, {0, 0, v.z}}});
}

void Model::AddBeam(const Finish& a_rFinish, const CKVector3& a_vFrom, const CKVector3& a_vTo, f32 a_fThickness)
{
    const CKVector3 vHalf = (a_vTo - a_vFrom) * 0.5f;
    const CKVector3 vAlong = GetUnit(vHalf);
    const CKVector3 vSide = GetUnit(CrossVector3(vAlong, std::abs(vAlong.y) > 0.99f ? CKVector3{0, 0, 1} : k_vUpwards));
    const f32 half = a_fThickness * 0.5f;
    AddBlock(a_rFinish, a_vFrom + vHalf, {vSide * half, vHalf, CrossVector3(vSide, vAlong) * half});
}

void Model::AddRound(const Finish& a_rFinish, u32 a_ui32Sides, u32 a_ui32Bands, const Shape& a_rShape)
{
    const f32 size = GetTextureSize(a_rFinish.m_eStuff);
    const f32 width = std::max(DistanceVector3(a_rShape(0, 0.4f), a_rShape(0.5f, 0.4f)), size / k_fPi);
    const f32 times = std::round(k_fPi * width / size);
    const f32 sideStep = 1.0f / f32(a_ui32Sides), bandStep = 1.0f / f32(a_ui32Bands);
    f32 down = 0.0f;
    const auto getVertex = [&](u32 a_ui32Side, u32 a_ui32Row) -> Vertex
    {
        const f32 around = f32(a_ui32Side) * sideStep, up = f32(a_ui32Bands - a_ui32Row) / f32(a_ui32Bands);
        const CKVector3 vPoint = a_rShape(around, up), vAbove = a_rShape(around, std::min(up + bandStep, 1.0f));
        if (a_ui32Side == 0)
            down += DistanceVector3(vAbove, vPoint) / size;
        const f32 offPole = std::clamp(up, 0.02f, 0.98f);
        const CKVector3 vAcross = a_rShape(around + sideStep, offPole) - a_rShape(around - sideStep, offPole);
        const CKVector3 vUp = vAbove - a_rShape(around, std::max(up - bandStep, 0.0f));
        return {vPoint, GetUnit(CrossVector3(vAcross, vUp)), {around * times, down}, a_rFinish.m_Tint};
    };
    m_Parts[a_rFinish.m_eStuff].Append(Part::MakeLattice(a_ui32Sides, a_ui32Bands, getVertex));
}

void Model::AddTurned(const Finish& a_rFinish, const CKVector3& a_vFoot, const std::vector<Ring>& a_raOutline,
                      u32 a_ui32Sides)
{
    const u32 bands = u32(a_raOutline.size()) - 1;
    const auto turn = [&](f32 a_fAround, f32 a_fUp)
    {
        const u32 band = std::min(u32(a_fUp * f32(bands)), bands - 1);
        const Ring &rLow = a_raOutline[band], &rHigh = a_raOutline[band + 1];
        const f32 share = a_fUp * f32(bands) - f32(band);
        return a_vFoot + GetBearing(360.0f * a_fAround) * std::lerp(rLow.m_fRadius, rHigh.m_fRadius, share) +
               k_vUpwards * std::lerp(rLow.m_fHeight, rHigh.m_fHeight, share);
    };
    AddRound(a_rFinish, a_ui32Sides, bands, turn);
}

void Model::AddEgg(const Finish& a_rFinish, const CKVector3& a_vCentre, const CKVector3& a_vRadii, u32 a_ui32Sides)
{
    const auto bulge = [&](f32 a_fAround, f32 a_fUp)
    {
        const CKVector3 vRound = GetBearing(360.0f * a_fAround) * std::sin(k_fPi * a_fUp);
        return a_vCentre + Filter(vRound - k_vUpwards * std::cos(k_fPi * a_fUp), a_vRadii);
    };
    AddRound(a_rFinish, a_ui32Sides, a_ui32Sides * 2 / 3, bulge);
}

void Model::AddSolidBox(const CKVector3& a_vFoot, const CKVector3& a_vSize)
{
    const CKVector3 x = {a_vSize.x * 0.5f, 0, 0}, z = {0, 0, a_vSize.z * 0.5f};
    m_aSolids.push_back({{a_vFoot - x - z, a_vFoot - x + z, a_vFoot + x + z, a_vFoot + x - z}, a_vSize.y});
}

void Model::AddPlatform(const CKVector3& a_vFoot, const CKVector3& a_vSize, u16 a_ui16Surface, f32 a_fRise)
{
    AddSolidBox(a_vFoot, a_vSize);
    m_aSolids.back().m_afTops = {a_vSize.y, a_vSize.y + a_fRise, a_vSize.y + a_fRise, a_vSize.y};
    m_aSolids.back().m_ui16Surface = a_ui16Surface;
}

void Model::AddSolidPost(const CKVector3& a_vFoot, f32 a_fRadius, f32 a_fHeight)
{
    const u32 sides = a_fRadius < 0.5f ? 5 : 8;
    Solid& rSolid = m_aSolids.emplace_back(Solid{{}, a_fHeight});
    for (u32 i = 0; i < sides; ++i)
        rSolid.m_avOutline.push_back(a_vFoot + GetBearing(360.0f * f32(i) / f32(sides)) * a_fRadius);
}

void Model::Add(const Model& a_rOther, const CKMatrix& a_rMatrix)
{
    for (const auto& [eStuff, rOther] : a_rOther.m_Parts)
    {
        Part& rPart = m_Parts[eStuff];
        rPart.Append(rOther);
        for (Vertex& rVertex : std::span(rPart.m_aVertices).last(rOther.m_aVertices.size()))
        {
            rVertex.m_vPoint = TransformPoint(a_rMatrix, rVertex.m_vPoint);
            rVertex.m_vNormal = GetUnit(TransformVector(a_rMatrix, rVertex.m_vNormal));
        }
    }
    for (const Solid& rOther : a_rOther.m_aSolids)
    {
        Solid& rSolid = m_aSolids.emplace_back(rOther);
        rSolid.m_fHeight *= a_rMatrix.up.y;
        for (f32& rfTop : rSolid.m_afTops)
            rfTop *= a_rMatrix.up.y;
        for (CKVector3& rvCorner : rSolid.m_avOutline)
            rvCorner = TransformPoint(a_rMatrix, rvCorner);
    }
    m_bIsBuilding |= a_rOther.m_bIsBuilding;
    m_bHoldsCrowd |= a_rOther.m_bHoldsCrowd;
    for (const CKVector3& vChimney : a_rOther.m_avChimneys)
        m_avChimneys.push_back(TransformPoint(a_rMatrix, vChimney));
    for (const CKSphere& rLamp : a_rOther.m_aLamps)
        m_aLamps.push_back({TransformPoint(a_rMatrix, rLamp.centre), rLamp.radius * a_rMatrix.up.y});
    for (const CKVector3& vPerch : a_rOther.m_avPerches)
        m_avPerches.push_back(TransformPoint(a_rMatrix, vPerch));
}

CKBox Model::GetBounds() const
{
    CKBox bounds;
    for (const auto& [eStuff, rPart] : m_Parts)
        for (const Vertex& rVertex : rPart.m_aVertices)
            GrowBoxByPoints(bounds, &rVertex.m_vPoint, 1);
    return bounds;
}
