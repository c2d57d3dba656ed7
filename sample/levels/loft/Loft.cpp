#include "sample/levels/loft/Loft.h"

#include "authoring/Lights.h"
#include "authoring/Shadows.h"
#include "authoring/Sprites.h"
#include "camera/CKCamera.h"
#include "camera/CKSrvCamera.h"
#include "render/CAnimatedNode.h"
#include "render/CSGRootNode.h"
#include "sample/figures/HeroClips.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Levels.h"
#include "sample/props/Particles.h"

namespace loft
{
CNode* Put(SampleLevel& a_rLevel, Model a_Model, const CKVector3& a_vPlace)
{
    CNode* pNode = a_rLevel.m_Scenery.AddNode(*a_rLevel.m_pSceneRoot, a_vPlace);
    Illuminate(a_Model, Place{a_vPlace}.GetMatrix());
    for (const auto& [eStuff, rPart] : a_Model.m_Parts)
        a_rLevel.m_Scenery.AddGeometry(*pNode, rPart.MakeMesh(GetTexture(eStuff)));
    return pNode;
}

namespace
{
// He stands on his plinth by the bell, and has no hammer.
void AddPell(SampleLevel& a_rLevel, Sounds& a_rSounds)
{
    constexpr u32 k_ui32Pell = 2;
    CAnimatedNode& rPell = HeroFigures(a_rLevel, a_rSounds).AddFigure(k_ui32Pell, figure::MakeEmptyHand);
    rPell.SetPosition(k_vPlinth + k_vUpwards * k_fPlinthHeight);
    rPell.SetRotation(k_vUpwards, -14.0f);
    ShineOnAll(a_rLevel, *a_rLevel.m_pSceneRoot);
    AddDaylight(a_rLevel, *a_rLevel.m_pSceneRoot, {0.75f, 0.5f, 0.1f}, {158, 132, 138, 255}, {170, 120, 64, 255});
}

void AddCamera(SampleLevel& a_rLevel)
{
    auto* pCamera = a_rLevel.New<CKCamera>();
    pCamera->m_v3Eye = k_vEye;
    pCamera->m_v3TargetPoint = k_vEye + CKVector3{0.0f, 0.06f, -5.0f};
    pCamera->m_Lens = {.m_fFieldOfView = 62.0f, .m_fFarPlane = 60.0f, .m_Fog = {}};
    a_rLevel.GetService<CKSrvCamera>()->m_apCameras = {pCamera};
}
} // namespace
} // namespace loft

void FillLoft(World& a_rWorld, SampleLevel& a_rLevel)
{
    a_rWorld.AddStart(a_rLevel, 0, "clock loft");
    AddStuffTextures(a_rLevel);
    Sounds sounds(a_rWorld, a_rLevel);
    Dice dice(5);
    loft::Put(a_rLevel, loft::MakeRoom(dice));
    loft::AddDial(a_rLevel);
    loft::AddWheels(a_rLevel);
    AddMotes(a_rLevel, *a_rLevel.m_pSceneRoot, loft::k_vDial + CKVector3{-0.3f, -0.5f, 2.6f}, {4.5f, 2.6f, 2.6f});
    loft::AddPell(a_rLevel, sounds);
    loft::AddCamera(a_rLevel);
}
