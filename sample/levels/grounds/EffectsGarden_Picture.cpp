// What happens to the whole picture.

#include "authoring/Beacons.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/screen/CKHDRFx.h"
#include "fx/screen/CKLensFlareFx.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Palette.h"
#include "world/CKMarkerBeacon.h"

namespace
{
void PlayOnPlate(const Exhibit& a_rExhibit, CKFxDataBase& a_rFxData)
{
    a_rExhibit.m_rShop.m_Effects.SendOnEntering(a_rExhibit.m_Plate, a_rFxData, CKFxDataBase::k_MsgPlay);
}

void ShowGlow(const Exhibit& a_rExhibit, CKColour a_Color, f32 a_fIntensity)
{
    constexpr f32 k_fReach = 2.2f;
    constexpr f32 k_fBlendTime = 0.8f;
    ScreenEffects& rEffects = a_rExhibit.m_rShop.m_Effects;
    const CKSphere place = {a_rExhibit.m_Plate.centre, k_fReach};
    CKFxDataBase& rGlow = *rEffects.AddGlow(a_Color, a_fIntensity);
    rEffects.SendOnEntering(place, rGlow, CKHDRFxData::k_MsgPush, k_fBlendTime);
    rEffects.SendOnLeaving(place, rGlow, CKHDRFxData::k_MsgRemove, k_fBlendTime);
}
} // namespace

void ShowRedFilter(const Exhibit& a_rExhibit)
{
    ScreenEffects& rEffects = a_rExhibit.m_rShop.m_Effects;
    CKFxDataBase& rFilter = *rEffects.AddFilter({200, 24, 16, 110}, 0.4f);
    PlayOnPlate(a_rExhibit, rFilter);
    rEffects.SendOnLeaving(a_rExhibit.m_Plate, rFilter, CKFilterFxData::k_MsgFadeOut, 1.5f);
}

void ShowFlash(const Exhibit& a_rExhibit)
{
    PlayOnPlate(a_rExhibit, *a_rExhibit.m_rShop.m_Effects.AddFlash({255, 240, 210, 190}));
}

void ShowRipple(const Exhibit& a_rExhibit)
{
    PlayOnPlate(a_rExhibit, *a_rExhibit.m_rShop.m_Effects.AddRipple(1.8f, 0.09f));
}

void ShowGoldenGlow(const Exhibit& a_rExhibit)
{
    ShowGlow(a_rExhibit, {255, 176, 80, 255}, 0.35f);
}

void ShowBlueGlow(const Exhibit& a_rExhibit)
{
    ShowGlow(a_rExhibit, {100, 130, 255, 255}, 0.4f);
}

void ShowDizziness(const Exhibit& a_rExhibit)
{
    PlayOnPlate(a_rExhibit, *a_rExhibit.m_rShop.m_Effects.AddDizziness(2.0f, 0.7f));
}

// It throws the sun into one's eyes. While it does, the sun itself has no flare.
void ShowMirror(const Exhibit& a_rExhibit)
{
    constexpr f32 k_fHeight = 2.1f;
    constexpr f32 k_fRadius = 0.42f;
    constexpr f32 k_fTowardsPlate = 0.12f;
    Model mirror;
    mirror.AddTurned(k_Masonry, {}, {{0.36f, 0.0f}, {0.3f, 0.3f}, {0.1f, 0.4f}, {0.0f, 0.4f}}, 10);
    mirror.AddTurned(k_Iron, {0, 0.4f, 0}, {{0.06f, 0.0f}, {0.05f, k_fHeight - 0.5f}, {0.0f, k_fHeight - 0.5f}}, 8);
    mirror.AddEgg(k_Gold, {0, k_fHeight, 0}, {k_fRadius, k_fRadius, 0.06f}, 20);
    mirror.AddEgg({Stuff::Plain, Rgb(0xF8F8F0)}, {0, k_fHeight, 0.03f}, {0.84f * k_fRadius, 0.84f * k_fRadius, 0.06f},
                  20);
    mirror.AddSolidPost({}, 0.36f, k_fHeight - k_fRadius);
    const Place place = a_rExhibit.m_rShop.m_Stage.Put(mirror, a_rExhibit.m_Place);

    ScreenEffects& rEffects = a_rExhibit.m_rShop.m_Effects;
    CKMarkerBeacon* pMarker = AddMark(a_rExhibit.m_rShop.m_rLevel, {place.ToWorld({0, k_fHeight, k_fTowardsPlate})});
    rEffects.SendOnEntering(a_rExhibit.m_Plate, *rEffects.AddFlare({255, 244, 214}), CKLensFlareFxData::k_MsgPlayAt,
                            pMarker);
    rEffects.SendOnLeaving(a_rExhibit.m_Plate, *rEffects.m_pSun, CKFxDataBase::k_MsgPlay);
}
