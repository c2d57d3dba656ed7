#include "sample/levels/grounds/EffectsGarden.h"

#include "authoring/Beacons.h"
#include "sample/props/Furniture.h"
#include "sample/props/Layout.h"
#include "showcase/CKHkShowEffect.h"
#include "world/CKMarkerBeacon.h"

namespace
{
constexpr void (*k_apExhibits[])(const Exhibit&) = {
    ShowGeyser, ShowPetalPopper, ShowFireworks, ShowSplash,    ShowDuck,         ShowGrindstone,
    ShowBlast,  ShowArc,         ShowLightning, ShowBlade,     ShowSlowFountain, ShowMirror,
    ShowMist,   ShowBells,       ShowWalkers,   ShowHourglass, ShowLamps,        ShowFireBall,
};
// These need little room or none: their plates lie between the others.
constexpr void (*k_apBetween[])(const Exhibit&) = {
    ShowRedFilter, ShowSwallow, ShowRipple, ShowGoldenGlow, ShowBlueGlow,
    ShowDizziness, ShowClouds,  ShowFlash,  ShowFurrow,
};
} // namespace

CKHkShowEffect* Exhibit::AddEffect(CKFxDataBase& a_rData, const CKVector3& a_vOffset, f32 a_fInterval) const
{
    auto* pShow = AddShow<CKHkShowEffect>(a_fInterval);
    pShow->m_pFxData = &a_rData;
    pShow->m_pPlace = AddMark(m_rShop.m_rLevel, {m_Place.ToWorld(a_vOffset), m_Place.m_fHeading});
    return pShow;
}

// Plates lie on both sides of the path, in turn. What they show stands farther out and a little aside, so that nobody
// is in his own way.
void AddEffectsGarden(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr Tint k_aRings[] = {Rgb(0xE85848), Rgb(0xF0B838), Rgb(0x58A858), Rgb(0x4888D0), Rgb(0xA868C0)};
    constexpr f32 k_fHalfPath = 23.5f;
    constexpr f32 k_fPlateFromPath = 1.5f;
    constexpr f32 k_fShowFromPath = 5.8f;
    constexpr f32 k_fAside = 1.9f;
    constexpr f32 k_fSpacing = 5.2f;
    Stage& rStage = a_rShop.m_Stage;
    PutFootpath(rStage, a_rMiddle.At(0, 9.0f).m_vPoint, a_rMiddle.m_vPoint);
    PutFootpath(rStage, a_rMiddle.At(-k_fHalfPath, 0).m_vPoint, a_rMiddle.At(k_fHalfPath, 0).m_vPoint);

    const auto add = [&](void (*a_pShow)(const Exhibit&), std::size_t a_Ring, f32 a_fX, f32 a_fSide)
    {
        const Place plate = rStage.Put(MakePlate(k_aRings[a_Ring % std::size(k_aRings)]),
                                       a_rMiddle.At(a_fX - a_fSide * k_fAside, a_fSide * k_fPlateFromPath));
        const Place show = rStage.m_Land.Drop(a_rMiddle.At(a_fX, a_fSide * k_fShowFromPath));
        a_pShow({a_rShop, show.Facing(plate.m_vPoint), {plate.m_vPoint, k_fPlateRadius}});
    };
    for (std::size_t i = 0; i < std::size(k_apExhibits); ++i)
    {
        const f32 side = i % 2 == 0 ? -1.0f : 1.0f; // the first one on the far side
        const f32 x = k_fHalfPath - 1.5f - 0.5f * k_fSpacing * f32(i);
        add(k_apExhibits[i], i, x, side);
        if (i < std::size(k_apBetween))
            add(k_apBetween[i], i + 2, x - 0.5f * k_fSpacing, side);
    }
}
