#pragma once

// The parts of the sample level, in the order in which they are laid out.

#include "authoring/stage/Stage.h"

class CKCameraTrackBase;
class FigureMaker;
class ScreenEffects;
class Sounds;

// What the places are made with.
struct Workshop
{
    Stage& m_rStage;
    FigureMaker& m_rFigures;
    Sounds& m_rSounds;
    ScreenEffects& m_rEffects;
};

void AddVillage(const Workshop& a_rShop);
void AddFields(const Workshop& a_rShop);
void AddLakeside(const Workshop& a_rShop);
void AddWilds(const Workshop& a_rShop); // fills what the others have left free
void AddTour(const Workshop& a_rShop);

// While the runner is so near to this stretch of the road, a camera at the eye shows him.
CKCameraTrackBase* AddRoadCamera(Stage& a_rStage, const CKVector3& a_vEye, f32 a_fAlong, f32 a_fRadius);

// From corner to corner over the land.
void PutFence(Stage& a_rStage, std::span<const CKVector3> a_avCorners);
void PutRoadFence(Stage& a_rStage, f32 a_fFrom, f32 a_fTo, f32 a_fAside);
// Worn into the grass.
void PutFootpath(Stage& a_rStage, const CKVector3& a_vFrom, const CKVector3& a_vTo);
// Answers where its hook is.
CKVector3 PutLampPost(Stage& a_rStage, const Place& a_rPlace);
// The model goes round the place, for ever.
void AddCircler(Stage& a_rStage, Model a_Model, const Place& a_rMiddle, f32 a_fRadius, f32 a_fSpeed);
