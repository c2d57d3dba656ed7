#pragma once

// How a CKHkMovableCharacter moves, and what he minds. Metres, seconds and radians.

#include "core/CKTypes.h"

#include <array>

class CKBodyIo;

struct CKCharacterValues
{
    void TransferBody(CKBodyIo& a_rIo);

    f32 m_fStart = 0.0f;     // heading, from z towards -x; on a path, the distance along it
    f32 m_fMoveSpeed = 0.0f; // 0: he stays in his place
    f32 m_fAcceleration = 1.0f;
    f32 m_fTurnRate = 2.0f;
    f32 m_fLegMinimum = 1.0f; // of his way to the next target; in seconds for who stands or walks a path
    f32 m_fLegMaximum = 1.0f;
    f32 m_fWanderAngle = 0.0f; // to either side; on a path, the seconds that he flees
    f32 m_fPauseChance = 0.0f; // after each leg
    f32 m_fPauseMinimum = 0.0f;
    f32 m_fPauseMaximum = 0.0f; // 0: at a station he waits until he is told to go on
    f32 m_fRunSpeed = 0.0f;
    f32 m_fRunAcceleration = 0.0f;
    f32 m_fRepelDistance = 0.0f;
    f32 m_fRadius = 0.3f;

    f32 m_fFadeTime = 0.0f;
    f32 m_fSpinSpeed = 0.0f; // degrees
    f32 m_fScale = 1.0f;
    f32 m_fShadowFadeTime = 0.0f;

    // The nearest player's hero.
    f32 m_fNoticeDistance = 0.0f;
    f32 m_fGiveUpDistance = 0.0f;
    f32 m_fStopDistance = 0.0f; // before him
    f32 m_fRoamDistance = 0.0f; // from home
    f32 m_fWatchTime = 0.0f;
    f32 m_fReturnTime = 0.0f;
    f32 m_fWatchTurnRate = 3.0f;
    f32 m_fApproachSpeed = 0.0f;
    f32 m_fApproachAcceleration = 1.0f;

    f32 m_fGroundReach = 1.0f;                                    // above him, for who is put onto the ground
    f32 m_fStepHeight = 0.3f;                                     // that he takes up and down
    std::array<f32, 4> m_afClipSpeeds = {1.0f, 1.0f, 1.0f, 1.0f}; // at full speed; standing, walking, running, reacting
    f32 m_fSpeechDistance = 0.0f;                                 // 0: he says nothing
    f32 m_fPromptDistance = 0.0f;
};
