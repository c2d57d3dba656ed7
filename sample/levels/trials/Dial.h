#pragma once

// For those who choose an angle: a dial beside them, and drums that get faster and louder.

#include "core/CKTypes.h"
#include "platform/audio/Output.h"

struct CKContestDial;
class Shore;

// It begins so many degrees above the ground, and is as large as its contest shows it. Beyond so many degrees from its
// middle it is red.
void AddDial(Shore& a_rShore, CKContestDial& a_rDial, f32 a_fTilt = 0.0f, f32 a_fSize = 1.0f, f32 a_fRed = 25.0f);
audio::Wave MakeDrumRoll(f32 a_fSeconds);
