// The hammer's head: on a gallery beside the mill, up crates and landings.

#include "sample/levels/valleys/Story.h"
#include "sample/levels/valleys/Valleys.h"
#include "sample/props/Furniture.h"
#include "sample/props/Hammer.h"
#include "sample/props/Ledges.h"

namespace
{
// Posts below a top, instead of a body.
Model MakeLanding(const CKVector3& a_vFoot, const CKVector3& a_vSize)
{
    constexpr f32 k_fThickness = 0.22f, k_fInset = 0.14f;
    Model landing;
    const f32 x = 0.5f * a_vSize.x - k_fInset, z = 0.5f * a_vSize.z - k_fInset;
    const CKVector3 avPosts[] = {{x, 0, z}, {-x, 0, z}, {-x, 0, -z}, {x, 0, -z}};
    for (u32 i = 0; i < 4; ++i)
    {
        const CKVector3 vFoot = a_vFoot + avPosts[i], vNext = a_vFoot + avPosts[(i + 1) % 4];
        landing.AddBeam(k_Timber, vFoot - k_vUpwards * 0.4f, vFoot + k_vUpwards * a_vSize.y, 0.2f);
        landing.AddBeam(k_Timber, vFoot + k_vUpwards * 0.3f, vNext + k_vUpwards * (a_vSize.y - 0.3f), 0.11f);
    }
    Model top = MakeLedge(a_vFoot, a_vSize, k_Boards);
    top.m_Parts.clear(); // only what is solid of it
    landing.Add(top, Place());
    landing.AddBox(k_Planks, a_vFoot + k_vUpwards * (a_vSize.y - k_fThickness), {a_vSize.x, k_fThickness, a_vSize.z});
    for (u32 i = 0; i < 4; ++i)
        AddStripes(landing, a_vFoot + avPosts[i] * 1.13f + k_vUpwards * (a_vSize.y - 0.08f),
                   a_vFoot + avPosts[(i + 1) % 4] * 1.13f + k_vUpwards * (a_vSize.y - 0.08f));
    return landing;
}
} // namespace

void AddHammerHead(Workshop& a_rShop)
{
    constexpr f32 k_fStep = 1.15f; // one jump
    constexpr f32 k_fAside = 4.5f; // of the mill's middle
    Stage& rStage = a_rShop.m_Stage;
    const Place mill = rStage.m_Land.Drop(GetMill());
    const auto getFoot = [&](f32 a_fZ) {
        return CKVector3{k_fAside, rStage.m_Land.GetHeight(mill.At(k_fAside, a_fZ).m_vPoint) - mill.m_vPoint.y, a_fZ};
    };

    const CKVector3 vCrate = getFoot(5.0f), vLanding = getFoot(2.95f), vGallery = getFoot(0.3f);
    f32 top = vCrate.y + k_fStep;
    rStage.Put(MakeBlock(vCrate, {1.9f, k_fStep, 1.9f}, 0, k_Boards), mill);
    top += k_fStep;
    rStage.Put(MakeLanding(vLanding, {2.2f, top - vLanding.y, 2.1f}), mill);
    top += k_fStep;
    rStage.Put(MakeLanding(vGallery, {2.4f, top - vGallery.y, 3.0f}), mill);

    AddPiece(a_rShop, k_HammerHead, MakeHammerHead(), {u"The hammer's head", u"La t\u00EAte du marteau"},
             mill.ToWorld({k_fAside, top + 1.0f, vGallery.z}));
}
