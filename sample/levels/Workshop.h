#pragma once

// What a level is made with, and what every level has: a stage, people, sounds, effects, light and a view.

#include "authoring/stage/Stage.h"
#include "sample/figures/Figure.h"
#include "sample/levels/Shots.h"
#include "sample/props/ScreenEffects.h"
#include "sample/sound/People.h"
#include "sample/sound/Sounds.h"

class CKCameraSector;
class CKHkShowTalker;
class CKQ4GameSpawnPoint;
class ChaffFights;

class Workshop
{
public:
    Workshop(World& a_rWorld, SampleLevel& a_rLevel, Setting a_Setting);
    ~Workshop();

    // Joss, whom the player steers, Orla and Pell, and the cameras behind them.
    void AddHeroes(const Place& a_rStart);
    // Another place where the three begin, once they are there. No player gets there by himself.
    CKQ4GameSpawnPoint& AddStart(const char* a_szName, u32 a_ui32Number, const Words& a_raTitle, const Place& a_rStart);
    // The twelve of the events. Every place of the level begins with those who take part, side by side.
    void AddEntrants(const Place& a_rStart);
    // While he is so near to the spot, a camera at the eye shows him.
    CKCameraSector& AddFixedView(const CKVector3& a_vEye, const CKVector3& a_vSpot, f32 a_fRadius);

    // Gives a figure a mouth, which moves with what he says.
    CKHkShowTalker* AddTalker(CAnimatedNode& a_rFigure, const Person& a_rWho);

    ChaffFights& GetChaff(); // all of a level share it

    CKCameraLens MakeLens(f32 a_fFieldOfView = 66.0f) const; // with the haze of the land

    void Finish();                                   // when all the rest is there
    std::vector<std::function<void()>> m_aWhenBuilt; // what needs the level's paths, for example

    World& m_rWorld;
    SampleLevel& m_rLevel;
    Stage m_Stage;
    FigureMaker m_Figures;
    Sounds m_Sounds;
    ScreenEffects m_Effects;
    Shots m_Shots;

private:
    std::unique_ptr<ChaffFights> m_pChaff;

    void BeginWith(CKGrpHeroBase& a_rTeam);
    void AddCameras();
    void AddLights();
};
