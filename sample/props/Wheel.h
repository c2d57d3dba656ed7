#pragma once

#include "authoring/stage/Model.h"

void AddWheel(Model& a_rModel, const CKVector3& a_vHub, f32 a_fRadius); // with spokes; it turns about x
