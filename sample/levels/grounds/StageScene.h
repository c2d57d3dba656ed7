#pragma once

// A scene on the stage of the proving grounds. It begins when somebody steps onto its plate, and the heroes watch it
// from there.

#include "authoring/Words.h"
#include "sample/levels/ActedScene.h"

class StageScene : public ActedScene
{
protected:
    using ActedScene::ActedScene;

    CKSekensorCinematicBloc& AddLine(const Words& a_raWords); // of Dunstan
    void BeginOn(const Place& a_rPlate, const CKVector3& a_vStage);

private:
    void AddGuest(u32 a_ui32Slot, const Place& a_rSeat);
};
