#pragma once

// Balls of straw, the machines that press them, and targets that spin.

#include "sample/props/Palette.h"

#include <vector>

class CKCounterFxData;
class CKHkEnemyTarget;
class CKHkHeroBall;
class CKHkHeroBallSpawner;
class CKInputIconFxData;
class CKSoundList;
class CKTargetCursorFxData;
class CParticlesNodeFx;
class Workshop;

// What any ball needs: a look of radius 1, a body, and a shadow.
void FitBall(Workshop& a_rShop, CKHkHeroBall& a_rBall, Model a_Look, const CKVector3& a_vSpot);

// One for a level: all its balls share signs, straw and sounds.
class BallGame
{
public:
    explicit BallGame(Workshop& a_rShop);

    CKHkHeroBall& AddBall(const CKVector3& a_vSpot, bool a_bLiesThere);
    // Its balls come out along the place's z. It has so many, and takes so long to make the next one.
    CKHkHeroBallSpawner& AddMachine(const Place& a_rPlace, u32 a_ui32Balls, f32 a_fSeconds = 1.2f);
    // It faces along the place's z, and counts hits while somebody is in the field.
    CKHkEnemyTarget& AddTarget(const Place& a_rPlace, const CKBox& a_rField, u8 a_ui8Hits = 3);
    CKHkEnemyTarget& AddDisc(const Place& a_rAxle, u8 a_ui8Hits); // of a target, alone

private:
    Workshop& m_rShop;
    CKTargetCursorFxData* const m_pCursor;
    CKInputIconFxData* const m_pKickIcon;
    CKInputIconFxData* const m_pBlowIcon;
    CKSoundList* const m_pBallSounds;
    CKSoundList* const m_pMachineSounds;
    CKSoundList* const m_pTargetSounds;
    CParticlesNodeFx* const m_pStraw;
    CParticlesNodeFx* const m_pDust;
};
