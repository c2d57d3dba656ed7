#pragma once

// A scene with people in it, and the steps that most of these have, in a line each. Places are dropped onto the land.

#include "authoring/SceneDraft.h"
#include "sample/levels/Workshop.h"

class CAnimationDictionary;
class CKCameraTrackBase;
class CKDisplayPictureCinematicBloc;
class CKHkShowTour;
class CKManageCameraCinematicBloc;
class CKPathFindingCinematicBloc;
class CKPauseCinematicBloc;
class CKPlayAnimCinematicBloc;
class CKSekensorCinematicBloc;
class CKStartEventCinematicBloc;
class CKTeleportCinematicBloc;

// The game object that shows itself by this node.
CKHkBase* FindActor(SampleLevel& a_rLevel, const CNode* a_pNode);
// On which the heroes go until somebody plays; null in most levels.
CKHkShowTour* FindTour(SampleLevel& a_rLevel);

class ActedScene
{
public:
    enum HeroClip : i32 // of those in every hero's own list
    {
        k_HeroStands = 5,
        k_HeroRuns = 10,
    };

    // Heroes are safe and obey nobody meanwhile, the tour waits, and the view comes back softly.
    explicit ActedScene(Workshop& a_rShop);

protected:
    using Node = SceneDraft::Node;

    CKCinematicSceneData& AddFigure(CAnimatedNode& a_rFigure, std::initializer_list<gfx::Clip> a_aClips);
    CKCinematicSceneData& AddHero(u32 a_ui32Slot);
    CKCinematicSceneData& AddHero(u32 a_ui32Slot, std::initializer_list<gfx::Clip> a_aClips); // in place of his own

    CKPathFindingCinematicBloc& AddWalk(CKCinematicSceneData& a_rWho, const Place& a_rGoal, f32 a_fSpeed,
                                        i32 a_i32Clip);
    CKTeleportCinematicBloc& AddLeap(CKCinematicSceneData& a_rWho, const Place& a_rGoal); // at once
    CKPlayAnimCinematicBloc& AddClip(CKCinematicSceneData& a_rWho, i32 a_i32Clip, u8 a_ui8Mode);
    CKSekensorCinematicBloc& AddWords(CKSekens* a_pWords);
    CKPauseCinematicBloc& AddPause(f32 a_fSeconds);
    // On the screen, so high; the caller says when and where.
    CKDisplayPictureCinematicBloc& AddPicture(const char* a_szName, const gfx::Image& a_rImage, f32 a_fHeight);

    CKManageCameraCinematicBloc& AddView(CKCameraTrackBase& a_rCamera, f32 a_fBlendTime);
    // Heights are above the places.
    CKCameraTrackBase& AddCamera(const Place& a_rEye, f32 a_fEyeHeight, const Place& a_rTarget, f32 a_fTargetHeight,
                                 f32 a_fFieldOfView = 52.0f);

    Place Drop(const Place& a_rPlace) const { return m_rShop.m_Stage.m_Land.Drop(a_rPlace); }

    Workshop& m_rShop;
    SampleLevel& m_rLevel = m_rShop.m_rLevel;
    SceneDraft m_Scene{m_rLevel};

private:
    CAnimationDictionary* AddClips(std::initializer_list<gfx::Clip> a_aClips);
};
