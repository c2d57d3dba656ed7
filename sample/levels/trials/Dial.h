#pragma once

// For those who choose an angle: a dial beside them, and drums that get faster and louder.

#include "platform/audio/Output.h"

struct CKContestDial;
class Shore;

void AddDial(Shore& a_rShore, CKContestDial& a_rDial);
audio::Wave MakeDrumRoll(f32 a_fSeconds);
