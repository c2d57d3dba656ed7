#include "game/menus/events/CKQ4MenuResult.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4MenuResult> s_Descriptor;

CKQ4MenuResult::CKQ4MenuResult() : CKClass({.m_ui8Screen = Screen::k_Result}) {}
