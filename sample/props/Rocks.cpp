#include "sample/props/Rocks.h"

#include "sample/props/Ledges.h"

namespace
{
constexpr f32 k_fJoint = -0.32f; // how far behind the wall all stones meet

// A wall of pillars, each broken across at heights of its own. It is measured from the upper left corner: along the
// edge, down, and out towards whoever looks at it.
class FaceMaker
{
public:
    FaceMaker(Model& a_rModel, const CKVector3& a_vLeft, const CKVector3& a_vRight, f32 a_fHeight, const Tint& a_rTurf,
              Dice& a_rDice)
        : m_rModel(a_rModel)
        , m_rDice(a_rDice)
        , m_vCorner(a_vLeft)
        , m_vAlong(GetUnit(a_vRight - a_vLeft))
        , m_fLength(DistanceVector3(a_vLeft, a_vRight))
        , m_fHeight(a_fHeight)
        , m_Turf(a_rTurf)
    {
    }

    void AddBack();
    void AddEdge(RockEdge a_eEdge);
    void AddPillars();

private:
    struct Rim // the sides of a stone, at its upper and its lower end
    {
        f32 m_afLeft[2];
        f32 m_afRight[2];
        f32 m_fHigh;
        f32 m_fLow;
    };

    CKVector3 At(f32 a_fAlong, f32 a_fDown, f32 a_fOut) const
    {
        return m_vCorner + m_vAlong * a_fAlong - k_vUpwards * a_fDown + m_vOut * a_fOut;
    }
    Finish PickRock();
    void AddTriangle(const Finish& a_rRock, const std::array<CKVector3, 3>& a_avCorners, f32 a_fMoss = 0.6f);
    void AddQuad(const Finish& a_rRock, const std::array<CKVector3, 4>& a_avCorners, f32 a_fMoss = 0.6f);
    void AddStone(const Rim& a_rRim, f32 a_fOut);
    void AddCap(f32 a_fLeft, f32 a_fRight, f32 a_fOut);
    void AddSod(f32 a_fLeft, f32 a_fRight);

    Model& m_rModel;
    Dice& m_rDice;
    const CKVector3 m_vCorner, m_vAlong;
    const CKVector3 m_vOut = CrossVector3(m_vAlong, k_vUpwards);
    const f32 m_fLength, m_fHeight;
    const Tint m_Turf;
};

Finish FaceMaker::PickRock()
{
    return {Stuff::Rock, MixVector3(Rgb(0xC4C6C8), Rgb(0xECD8B8), m_rDice.Roll()) * m_rDice.Roll(0.94f, 1.06f)};
}

// Moss grows on what looks up.
void FaceMaker::AddTriangle(const Finish& a_rRock, const std::array<CKVector3, 3>& a_avCorners, f32 a_fMoss)
{
    const auto& [a, b, c] = a_avCorners;
    const f32 share = a_fMoss * Ease(0.6f, 0.9f, GetUnit(CrossVector3(b - a, c - a)).y);
    m_rModel.AddTriangle({a_rRock.m_eStuff, MixVector3(a_rRock.m_Tint, Rgb(0xA8C858), share)}, a_avCorners);
}

void FaceMaker::AddQuad(const Finish& a_rRock, const std::array<CKVector3, 4>& a_avCorners, f32 a_fMoss)
{
    const auto& [a, b, c, d] = a_avCorners;
    AddTriangle(a_rRock, {a, b, c}, a_fMoss);
    AddTriangle(a_rRock, {a, c, d}, a_fMoss);
}

// Seen through the joints.
void FaceMaker::AddBack()
{
    m_rModel.AddQuad({Stuff::Rock, Rgb(0x888478)}, {At(0, 0.1f, k_fJoint), At(0, m_fHeight, k_fJoint),
                                                    At(m_fLength, m_fHeight, k_fJoint), At(m_fLength, 0.1f, k_fJoint)});
}

void FaceMaker::AddStone(const Rim& a_rRim, f32 a_fOut)
{
    constexpr f32 k_fOverlap = 0.03f;
    const Finish rock = PickRock();
    const auto& [afLeft, afRight, high, low] = a_rRim;
    const f32 most = std::min({0.22f * (afRight[0] - afLeft[0]), 0.22f * (low - high), 0.28f});
    const auto inset = [&](f32 a_fShare) { return m_rDice.Roll(0.2f, 1.0f) * a_fShare * most; };
    const auto out = [&] { return a_fOut + m_rDice.Spread(0.09f); };
    const std::array avRim = {At(afLeft[0] - k_fOverlap, high - k_fOverlap, k_fJoint),
                              At(afLeft[1] - k_fOverlap, low + k_fOverlap, k_fJoint),
                              At(afRight[1] + k_fOverlap, low + k_fOverlap, k_fJoint),
                              At(afRight[0] + k_fOverlap, high - k_fOverlap, k_fJoint)};
    const std::array avFront = {At(afLeft[0] + inset(1.0f), high + inset(1.0f), out() - 0.05f),
                                At(afLeft[1] + inset(0.6f), low - inset(0.3f), out()),
                                At(afRight[1] - inset(0.6f), low - inset(0.3f), out()),
                                At(afRight[0] - inset(1.0f), high + inset(1.0f), out() - 0.05f)};
    const f32 middle = m_rDice.Roll(0.3f, 0.7f), down = m_rDice.Roll(0.3f, 0.7f);
    const CKVector3 vHeart =
        At(std::lerp(afLeft[0], afRight[0], middle), std::lerp(high, low, down), a_fOut + m_rDice.Roll(0.04f, 0.12f));
    for (std::size_t i = 0; i < 4; ++i)
    {
        const std::size_t next = (i + 1) % 4;
        AddTriangle(rock, {vHeart, avFront[i], avFront[next]});
        AddQuad(rock, {avRim[i], avRim[next], avFront[next], avFront[i]});
    }
}

void FaceMaker::AddPillars()
{
    constexpr f32 k_fTop = 0.12f;
    f32 left = 0.0f, leftLean = 0.0f;
    while (left < m_fLength)
    {
        f32 right = left + m_rDice.Roll(1.1f, 3.2f), rightLean = m_rDice.Spread(0.14f); // per metre down
        if (right > m_fLength - 0.7f)
        {
            right = m_fLength;
            rightLean = 0.0f;
        }
        f32 out = m_rDice.Roll(-0.2f, 0.05f);
        for (f32 high = k_fTop; high < m_fHeight;)
        {
            f32 low = high + m_rDice.Roll(0.7f, 2.6f);
            if (low > m_fHeight - 0.6f)
                low = m_fHeight;
            AddStone({{left + leftLean * high, left + leftLean * low},
                      {right + rightLean * high, right + rightLean * low},
                      high,
                      low},
                     out);
            out = std::min(out + m_rDice.Roll(0.02f, 0.16f), 0.16f);
            high = low;
        }
        left = right;
        leftLean = rightLean;
    }
}

// A stone that lies on the edge, half sunk into the turf.
void FaceMaker::AddCap(f32 a_fLeft, f32 a_fRight, f32 a_fOut)
{
    constexpr f32 k_fAboveTop = 0.05f, k_fBelowTurf = 0.1f, k_fMoss = 0.45f;
    const Finish rock = PickRock();
    const f32 down = m_rDice.Roll(0.28f, 0.5f), deep = m_rDice.Roll(0.3f, 0.65f);
    const auto top = [&] { return -m_rDice.Roll(0.0f, k_fAboveTop); };
    const auto shift = [&] { return m_rDice.Roll(0.0f, 0.1f); };
    const CKVector3 vLowLeft = At(a_fLeft, down, a_fOut - shift()), vLowRight = At(a_fRight, down, a_fOut - shift());
    const std::array avRim = {At(a_fLeft + shift(), top(), a_fOut - shift()),
                              At(a_fRight - shift(), top(), a_fOut - shift()),
                              At(a_fRight - shift(), k_fBelowTurf, -deep * m_rDice.Roll(0.5f, 0.9f)),
                              At(std::lerp(a_fLeft, a_fRight, m_rDice.Roll(0.55f, 0.8f)), k_fBelowTurf, -1.3f * deep),
                              At(std::lerp(a_fLeft, a_fRight, m_rDice.Roll(0.2f, 0.45f)), k_fBelowTurf, -1.2f * deep),
                              At(a_fLeft + shift(), k_fBelowTurf, -deep * m_rDice.Roll(0.5f, 0.9f))};
    const CKVector3 vHeart = At(std::lerp(a_fLeft, a_fRight, m_rDice.Roll(0.35f, 0.65f)), -k_fAboveTop, -0.4f * deep);
    for (std::size_t i = 0; i < avRim.size(); ++i)
        AddTriangle(rock, {vHeart, avRim[i], avRim[(i + 1) % avRim.size()]}, k_fMoss);
    AddQuad(rock, {avRim[0], vLowLeft, vLowRight, avRim[1]});
    AddTriangle(rock, {avRim[0], avRim[5], vLowLeft});
    AddTriangle(rock, {avRim[1], vLowRight, avRim[2]});
    AddQuad(rock, {vLowLeft, At(a_fLeft, down, k_fJoint), At(a_fRight, down, k_fJoint), vLowRight});
}

// Turf that hangs over the edge, ragged and lit like the ground that it belongs to.
void FaceMaker::AddSod(f32 a_fLeft, f32 a_fRight)
{
    constexpr f32 k_fWidth = 0.35f;
    const u32 count = u32((a_fRight - a_fLeft) / k_fWidth) + 1;
    const f32 size = GetTextureSize(Stuff::Soil);
    const auto getVertex = [&](u32 a_ui32Column, u32 a_ui32Row) -> Model::Vertex
    {
        const bool bEnd = a_ui32Column == 0 || a_ui32Column == count;
        const f32 along = std::lerp(a_fLeft, a_fRight, f32(a_ui32Column) / f32(count));
        const f32 down = a_ui32Row == 0 ? 0.0f : a_ui32Row == 1 ? 0.05f : bEnd ? 0.16f : m_rDice.Roll(0.18f, 0.46f);
        const f32 out = a_ui32Row == 0 ? -0.02f : a_ui32Row == 1 ? m_rDice.Roll(0.06f, 0.16f) : 0.07f;
        return {At(along, down, out),
                GetUnit(k_vUpwards + m_vOut * (0.3f * f32(a_ui32Row))),
                {along / size, down / size},
                m_Turf * (a_ui32Row == 2 ? 0.8f : 1.0f)};
    };
    m_rModel.m_Parts[Stuff::Soil].Append(Model::Part::MakeLattice(count, 2, getVertex));
}

void FaceMaker::AddEdge(RockEdge a_eEdge)
{
    constexpr f32 k_fPair = 0.9f; // of stripes
    constexpr f32 k_fStripesBelowTop = 0.075f, k_fGap = 0.02f;
    const u32 pairs = std::max(u32(std::round(m_fLength / k_fPair)), 1u);
    const f32 pair = m_fLength / f32(pairs);
    for (u32 i = 0; i < pairs;)
    {
        const u32 next = std::min(i + (m_rDice.OneIn(2) ? 1 : 2), pairs);
        const f32 left = f32(i) * pair + k_fGap, right = f32(next) * pair - k_fGap;
        const bool bMarked = a_eEdge == RockEdge::Marked;
        const f32 out = bMarked ? m_rDice.Roll(0.0f, 0.05f) : m_rDice.Roll(-0.05f, 0.16f);
        if (bMarked || m_rDice.OneIn(3))
            AddCap(left, right, out);
        else
            AddSod(f32(i) * pair, f32(next) * pair);
        if (bMarked)
            AddStripes(m_rModel, At(left, k_fStripesBelowTop, out), At(right, k_fStripesBelowTop, out));
        i = next;
    }
}
} // namespace

void AddRockFace(Model& a_rModel, const CKVector3& a_vLeft, const CKVector3& a_vRight, f32 a_fHeight, RockEdge a_eEdge,
                 const Tint& a_rTurf, Dice& a_rDice)
{
    FaceMaker face(a_rModel, a_vLeft, a_vRight, a_fHeight, a_rTurf, a_rDice);
    face.AddBack();
    face.AddEdge(a_eEdge);
    face.AddPillars();
}

Model MakeCrag(const CKVector3& a_vFoot, const CKVector3& a_vSize, Dice& a_rDice)
{
    constexpr f32 k_fInset = 0.12f, k_fCover = 0.1f;
    Model crag;
    crag.m_bIsBuilding = true; // or only its turf would give way before the lens
    crag.AddBox(k_Turf, a_vFoot + k_vUpwards * (a_vSize.y - k_fCover),
                {a_vSize.x - 2.0f * k_fInset, k_fCover, a_vSize.z - 2.0f * k_fInset});
    crag.AddPlatform(a_vFoot, a_vSize);
    const f32 x = 0.5f * a_vSize.x - k_fInset, z = 0.5f * a_vSize.z - k_fInset;
    const CKVector3 avCorners[] = {{x, a_vSize.y, -z}, {-x, a_vSize.y, -z}, {-x, a_vSize.y, z}, {x, a_vSize.y, z}};
    for (u32 i = 0; i < 4; ++i)
        AddRockFace(crag, a_vFoot + avCorners[i], a_vFoot + avCorners[(i + 1) % 4], a_vSize.y, RockEdge::Broken,
                    k_Turf.m_Tint, a_rDice);
    return crag;
}

void DeepenSolids(Model& a_rRock, f32 a_fDepth)
{
    for (Model::Solid& rSolid : a_rRock.m_aSolids)
    {
        for (CKVector3& rvCorner : rSolid.m_avOutline)
            rvCorner.y -= a_fDepth;
        rSolid.m_fHeight += a_fDepth;
    }
}
