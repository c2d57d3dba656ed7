#pragma once

// The band of a barrel organ: Chaff with a lamp on each hat, in the colours of its notes.

#include "sample/levels/Workshop.h"

class CKGrpFightZone;
class CKHkQ4SoundActivator;

// They come when somebody plays the organ, and go when he stops. All keep their places, side by side before whoever
// stands in this one; who is struck is followed by another one of his colour.
CKGrpFightZone& AddOrganBand(Workshop& a_rShop, CKHkQ4SoundActivator& a_rOrgan, const Place& a_rPlace);
// Those of a row shine, one more with each melody that it has heard.
void LightLampsByMelody(Workshop& a_rShop, CKHkQ4SoundActivator& a_rOrgan,
                        std::initializer_list<std::span<CParticlesNodeFx* const>> a_aRows);
