// Mist and clouds.

#include "render/CSGRootNode.h"
#include "sample/levels/grounds/EffectsGarden.h"
#include "sample/props/Weather.h"
#include "showcase/CKHkShowClouds.h"

// It lies in the hollow, whoever comes.
void ShowMist(const Exhibit& a_rExhibit)
{
    constexpr CKVector3 k_vHalf = {2.3f, 0.35f, 2.3f};
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    AddMist(rLevel, *rLevel.m_pSceneRoot, a_rExhibit.m_Place.m_vPoint + CKVector3{0, 0.7f, 0}, k_vHalf);
}

void ShowClouds(const Exhibit& a_rExhibit)
{
    SampleLevel& rLevel = a_rExhibit.m_rShop.m_rLevel;
    auto* pShow = a_rExhibit.AddShow<CKHkShowClouds>();
    pShow->m_pClouds = AddClouds(rLevel, *rLevel.m_pSceneRoot);
    CCloudSettings& rGathered = pShow->m_Gathered;
    rGathered.m_fAltitude = 42.0f; // so that they are seen over the hedge
    rGathered.m_fVerticalScatter = 8.0f;
    rGathered.m_fVerticalSpread = 5.0f;
    rGathered.m_ui32CloudCount = 60;
    rGathered.m_ui32PuffCount = 8;
    rGathered.m_UpwindColour = {255, 250, 242, 235};
    rGathered.m_DownwindColour = {214, 222, 238, 235};
}
