#pragma once

// For scenery that moves by itself. CKHkDynamicObject can do more than these.

#include "core/CKTypes.h"

class CNode;
class SampleLevel;

// From where it is now, about its own `at`; with a positive speed clockwise, as it is seen from in front.
void Spin(SampleLevel& a_rLevel, CNode& a_rNode, f32 a_fDegreesPerSecond);
