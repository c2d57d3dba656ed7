#pragma once

// Words that point at something wait until the picture shows it:
//
//     WaitUntilSeen(rLevel, scripts.AddTrigger(rDomain).When(rNear.m_EnteredEvents), vLamp)
//         .Send(*pLampWords, CKSekens::k_MessagePlay);

#include "authoring/Scripts.h"

// What the trigger has heard isn't forgotten meanwhile. Its events come before this.
ScriptTrigger WaitUntilSeen(CKLevelDraft& a_rLevel, ScriptTrigger a_Words, const CKVector3& a_vPlace,
                            f32 a_fFarthest = 15.0f); // from the eye
