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
    pShow->m_Gathered.m_UpwindColour = {255, 250, 242, 200};
    pShow->m_Gathered.m_DownwindColour = {226, 232, 244, 200};
}
