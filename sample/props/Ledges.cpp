#include "sample/props/Ledges.h"

#include "world/CCollisionMeshBase.h"

void AddStripes(Model& a_rModel, const CKVector3& a_vFrom, const CKVector3& a_vTo)
{
    constexpr f32 k_fStripe = 0.45f;
    const f32 count = std::max(std::round(DistanceVector3(a_vFrom, a_vTo) / k_fStripe), 1.0f);
    for (f32 i = 0.0f; i < count; ++i)
        a_rModel.AddBeam(u32(i) % 2 ? k_Linen : Finish{{}, k_Red}, MixVector3(a_vFrom, a_vTo, i / count),
                         MixVector3(a_vFrom, a_vTo, (i + 1.0f) / count), 0.13f);
}

Model MakeBlock(const CKVector3& a_vFoot, const CKVector3& a_vSize, u16 a_ui16Surface, const BlockStuff& a_rStuff)
{
    constexpr f32 k_fCover = 0.14f, k_fSunk = 0.3f;
    Model block;
    block.AddBox(a_rStuff.m_Body, a_vFoot - k_vUpwards * k_fSunk,
                 {a_vSize.x, a_vSize.y + k_fSunk - k_fCover, a_vSize.z});
    block.AddBox(a_rStuff.m_Top, a_vFoot + k_vUpwards * (a_vSize.y - k_fCover), {a_vSize.x, k_fCover, a_vSize.z});
    block.AddPlatform(a_vFoot, a_vSize, a_ui16Surface);
    return block;
}

Model MakeLedge(const CKVector3& a_vFoot, const CKVector3& a_vSize, const BlockStuff& a_rStuff)
{
    constexpr f32 k_fBelowTop = 0.075f, k_fInset = 0.03f;
    Model ledge = MakeBlock(a_vFoot, a_vSize, CCollisionMeshBase::k_MarkedLedge, a_rStuff);
    const f32 x = a_vSize.x * 0.5f - k_fInset, z = a_vSize.z * 0.5f - k_fInset, y = a_vSize.y - k_fBelowTop;
    const CKVector3 avCorners[] = {{x, y, z}, {-x, y, z}, {-x, y, -z}, {x, y, -z}};
    for (u32 i = 0; i < 4; ++i)
        AddStripes(ledge, a_vFoot + avCorners[i], a_vFoot + avCorners[(i + 1) % 4]);
    return ledge;
}
