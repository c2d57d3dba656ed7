#include "render/ClipIo.h"

#include <cmath>

template <>
inline constexpr bool k_bPlainInFile<gfx::Clip::Key> = true;
static_assert(sizeof(gfx::Clip::Key) == 32);

namespace
{
constexpr u32 k_ui32ClipChunk = 0x1B;

bool IsSound(const gfx::Clip& a_rClip)
{
    if (!(std::isfinite(a_rClip.m_fDuration) && a_rClip.m_fDuration > 0.0f))
        return false;
    for (const std::vector<gfx::Clip::Key>& rTrack : a_rClip.m_aTracks)
    {
        f32 before = -1.0f;
        for (const gfx::Clip::Key& rKey : rTrack)
        {
            const auto& [rotation, translation] = rKey.m_Pose;
            f32 sum = rotation.x + rotation.y + rotation.z + rotation.w + translation.x + translation.y + translation.z;
            if (!(rKey.m_fTime > before && std::isfinite(rKey.m_fTime) && std::isfinite(sum)))
                return false;
            before = rKey.m_fTime;
        }
    }
    return true;
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<gfx::Clip>& a_rpClip)
{
    if (a_rIo.IsReading())
        a_rpClip = std::make_unique<gfx::Clip>();
    gfx::Clip none;
    gfx::Clip& rClip = a_rpClip ? *a_rpClip : none;
    auto transferTracks = [&rClip](CKBodyIo& r)
    {
        r.Fields(rClip.m_fDuration);
        r.CountedRecords<u16>(rClip.m_aTracks, [](CKBodyIo& r, auto& a_raTrack) { r.Counted<u16>(a_raTrack); });
    };
    bool present = a_rpClip && a_rIo.Chunk(k_ui32ClipChunk, transferTracks);
    a_rIo.Fields(rClip.m_fRadius, rClip.m_vCentre, rClip.m_aui8Reserved);
    if (!a_rIo.IsReading() || (present && IsSound(rClip)))
        return;
    if (present)
        a_rIo.MarkDamaged("holds a damaged animation");
    a_rpClip.reset();
}
