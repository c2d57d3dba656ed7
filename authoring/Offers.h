#pragma once

// Something that is offered to whoever stands there: a stall, a lever.

#include "core/CKMath.h"

class CKHkHeroActivator;
class CKLevelDraft;
class CKLocText;

// Its m_ActivateEvents tell that he has taken it. The prompt names the button for a blow.
CKHkHeroActivator& AddOffer(CKLevelDraft& a_rLevel, const CKSphere& a_rPlace, CKLocText* a_pPrompt);
