#pragma once

// A striped handle on a post. Whoever stands before it is offered to pull it, and m_ActivateEvents tells that he has.

#include "authoring/Words.h"
#include "authoring/stage/Place.h"

class CKBaseObject;
class CKHkHeroActivator;
class CKQ4GameModule;
class Workshop;

CKHkHeroActivator& AddLever(Workshop& a_rShop, const Place& a_rPlace, const Words& a_raPrompt, f32 a_fSize = 1.0f);
// Every pull sends the message.
void Pull(Workshop& a_rShop, CKHkHeroActivator& a_rLever, CKBaseObject& a_rTarget, u16 a_ui16Message);
// Where the task has been done before, it offers nothing.
void EndWith(CKQ4GameModule& a_rTask, CKHkHeroActivator& a_rLever);
