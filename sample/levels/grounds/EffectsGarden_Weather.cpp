// Mist and clouds.

#include "authoring/Scripts.h"
#include "fx/screen/CKFlashFx.h"
#include "levelobjects/CKHkWeatherCenter.h"
#include "render/CSGRootNode.h"
#include "sample/levels/ElderFizz.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Weather.h"

// It lies in the hollow, whoever comes.
void ShowMist(const Exhibit& a_rExhibit)
{
    constexpr CKVector3 k_vHalf = {2.3f, 0.35f, 2.3f};
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddMist(rLevel, *rLevel.m_pSceneRoot, a_rExhibit.m_Place.m_vPoint + CKVector3{0, 0.7f, 0}, k_vHalf);
}

// They gather behind a flash, and a second one clears the sky.
void ShowClouds(const Exhibit& a_rExhibit)
{
    Workshop& rShop = a_rExhibit.m_rShop;
    CKFlashFxData& rFlash = *rShop.m_Effects.AddFlash({220, 228, 255, 230});
    CKHkWeatherCenter& rWeather = AddWeather(rShop);
    Scripts scripts(rShop.m_rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKDetectorEvent& rPlate = scripts.AddZone(a_rExhibit.m_Plate);
    const auto change = [&](CKEventList& a_rEvents, i32 a_i32Weather)
    {
        scripts.AddTrigger(rDomain)
            .When(a_rEvents)
            .Send(rFlash, CKFxDataBase::k_MsgPlay)
            .Send(rWeather, CKHkWeatherCenter::k_MsgSetWeather, a_i32Weather);
    };
    change(rPlate.m_EnteredEvents, k_ui8StormWeather);
    change(rPlate.m_ExitedEvents, k_ui8FairWeather);
}
