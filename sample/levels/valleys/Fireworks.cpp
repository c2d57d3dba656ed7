#include "sample/levels/valleys/Fireworks.h"

#include "authoring/Scripts.h"
#include "engine/CKMessages.h"
#include "sample/levels/RocketScene.h"
#include "sample/levels/valleys/LakeTalk.h"
#include "sample/sound/OrganSounds.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPauseCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKPlaySoundCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"
#include "script/cinematics/CKStartEventCinematicBloc.h"
#include "showcase/CKHkShowMover.h"

namespace
{
using enum CKPlayAnimCinematicBloc::Mode;

struct Spot
{
    f32 m_fAside; // as seen from the stage
    f32 m_fOut;   // over the water
    f32 m_fHeight;
    CKColourF m_Colour;
};
// The sky is bright, so they are not.
constexpr Spot k_aRockets[] = {
    {7.0f, 17.0f, 11.0f, {0.93f, 0.16f, 0.2f, 1.0f}},  {-6.0f, 20.0f, 13.0f, {0.1f, 0.36f, 0.86f, 1.0f}},
    {12.0f, 22.0f, 13.0f, {0.1f, 0.6f, 0.3f, 1.0f}},   {2.0f, 18.0f, 14.5f, {0.96f, 0.5f, 0.05f, 1.0f}},
    {-10.0f, 19.0f, 10.5f, {0.86f, 0.2f, 0.6f, 1.0f}}, {5.0f, 18.0f, 13.5f, {0.55f, 0.2f, 0.8f, 1.0f}}};

class Fireworks : RocketScene
{
public:
    Fireworks(Workshop& a_rShop, CKHkShowMover& a_rWagon, CAnimatedNode& a_rGrinder, const Place& a_rStage)
        : RocketScene(a_rShop), m_rWagon(a_rWagon), m_rGrinder(a_rGrinder), m_Stage(Drop(a_rStage))
    {
    }

    CKCinematicScene& Make();

private:
    enum GrinderClip : i32
    {
        k_Stands,
        k_Cheers,
    };

    void AddAudience();
    Rocket GetRocket(const Spot& a_rSpot) const;
    CKCameraTrackBase& AddEye(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fFieldOfView);

    CKHkShowMover& m_rWagon;
    CAnimatedNode& m_rGrinder;
    const Place m_Stage;
};

// They watch from the road's edge, beside what there is to see.
void Fireworks::AddAudience()
{
    constexpr CKVector2 k_avPlaces[] = {{2.3f, 3.6f}, {3.3f, 3.3f}, {1.6f, 4.2f}};
    for (u32 i = 0; i < std::size(k_avPlaces); ++i)
    {
        CKCinematicSceneData& rHero = AddHero(i);
        auto& rComes = AddWalk(rHero, Drop(m_Stage.At(k_avPlaces[i].x, k_avPlaces[i].y)).Facing(m_Stage.m_vPoint), 5.0f,
                               k_HeroRuns);
        m_Scene.Begin({rComes});
        m_Scene.Then(rComes, {AddClip(rHero, k_HeroStands, k_Loop)});
    }
}

RocketScene::Rocket Fireworks::GetRocket(const Spot& a_rSpot) const
{
    CKVector3 vStart = m_Stage.ToWorld({a_rSpot.m_fAside, 0, -a_rSpot.m_fOut});
    vStart.y = Land::k_fWaterLevel;
    return {vStart, a_rSpot.m_fHeight, a_rSpot.m_Colour};
}

CKCameraTrackBase& Fireworks::AddEye(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fFieldOfView)
{
    return AddCamera({m_Stage.ToWorld(a_vEye)}, 0.0f, {m_Stage.ToWorld(a_vTarget)}, 0.0f, a_fFieldOfView);
}

CKCinematicScene& Fireworks::Make()
{
    CKCinematicSceneData& rGrinder = AddFigure(m_rGrinder, {figure::MakeIdle(), figure::MakeCheer()}); // by GrinderClip
    CKCinematicSceneData& rWagon = m_Scene.AddActor(m_rWagon);
    rWagon.m_ui8Flags = 0; // it has to move
    m_Scene.m_rScene.m_pSounds = AddFireworksSounds(m_rShop.m_Sounds);

    auto& rWide = AddView(AddEye({1.5f, 3.0f, 10.5f}, {-0.6f, 1.0f, 0}, 60.0f), 0.0f); // the organ lies behind it
    auto& rTune = AddSound(rGrinder, k_OrganPlays);
    auto &rListens = AddPause(0.8f), &rRolls = AddPause(3.6f);
    auto& rOpens = m_Scene.Add<CKStartEventCinematicBloc>();
    m_Scene.Begin({rWide, rTune, rListens, AddClip(rGrinder, k_Cheers, k_Loop)});
    AddAudience();
    m_Scene.Then(rListens, {rOpens, AddSound(rWagon, k_WagonCreaks), rRolls});

    auto& rSky = AddView(AddEye({0.6f, 1.3f, 9.0f}, {0, 6.4f, -14.0f}, 62.0f), 0.9f);
    m_Scene.Then(rRolls, {rSky});
    m_Scene.Stop(rRolls, {rWide});
    Node* pNext = &rRolls;
    for (const Spot& rSpot : k_aRockets)
        pNext = &AddRocket(GetRocket(rSpot), rGrinder, *pNext);

    auto& rLooks = AddPause(1.6f);
    auto& rWords = AddWords(AddShowsEnd(m_rLevel.m_Speech));
    auto& rBow = AddView(AddEye({1.0f, 1.9f, 5.2f}, {0, 1.5f, 0}, 44.0f), 0.0f);
    m_Scene.Then(*pNext, {rLooks});
    m_Scene.Then(rLooks, {rBow, rWords});
    m_Scene.Stop(rLooks, {rSky});
    m_Scene.End(rWords);

    Scripts scripts(m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(rOpens.m_Events).Send(m_rWagon, k_MsgSwitchOn);
    m_Scene.SlideBars(0.4f);
    return m_Scene.m_rScene;
}
} // namespace

CKCinematicScene& AddFireworks(Workshop& a_rShop, CKHkShowMover& a_rWagon, CAnimatedNode& a_rGrinder,
                               const Place& a_rStage)
{
    return Fireworks(a_rShop, a_rWagon, a_rGrinder, a_rStage).Make();
}
