#include "sample/levels/grounds/StageScene.h"

#include "authoring/Scripts.h"
#include "sample/props/Furniture.h"
#include "script/cinematics/CKPathFindingCinematicBloc.h"
#include "script/cinematics/CKPlayAnimCinematicBloc.h"
#include "script/cinematics/CKSekensorCinematicBloc.h"

CKSekensorCinematicBloc& StageScene::AddLine(const Words& a_raWords)
{
    return AddWords(m_rLevel.m_Speech.Add({{{k_Dunstan, a_raWords}}}, {.m_ui32Flags = CKSekens::k_Skippable}));
}

void StageScene::AddGuest(u32 a_ui32Slot, const Place& a_rSeat)
{
    CKCinematicSceneData& rGuest = AddHero(a_ui32Slot);
    auto& rComes = AddWalk(rGuest, Drop(a_rSeat), 5.0f, k_HeroRuns);
    m_Scene.Begin({rComes});
    m_Scene.Then(rComes, {AddClip(rGuest, k_HeroStands, CKPlayAnimCinematicBloc::k_Loop)});
}

void StageScene::BeginOn(const Place& a_rPlate, const CKVector3& a_vStage)
{
    constexpr CKVector2 k_avSeats[] = {{0, 0}, {-1.1f, 0.7f}, {1.1f, 0.7f}}; // plates look away from the stage
    for (u32 i = 0; i < std::size(k_avSeats); ++i)
        AddGuest(i, a_rPlate.At(k_avSeats[i].x, k_avSeats[i].y).Facing(a_vStage));

    m_Scene.SlideBars();
    Scripts scripts(m_rLevel);
    CKDetectorEvent& rZone = scripts.AddZone(CKSphere{a_rPlate.m_vPoint, k_fPlateRadius});
    scripts.AddTrigger(scripts.AddDomain())
        .When(rZone.m_EnteredEvents)
        .Send(m_Scene.m_rScene, CKCinematicScene::k_MessageStart);
}
