#include "game/menus/events/CKQ4MenuResult.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuResult> s_Descriptor;

static CKMenuCounts Number(CKMenuCounts a_Counts)
{
    a_Counts.m_ui8Screen = Screen::k_Result;
    return a_Counts;
}

CKQ4MenuResult::CKQ4MenuResult(CKMenuCounts a_Counts) : CKClass(Number(std::move(a_Counts))) {}
