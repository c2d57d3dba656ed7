#include "game/menus/events/CKQ4MenuSeriesProgress.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuSeriesProgress> s_Descriptor;

static CKMenuCounts Number(CKMenuCounts a_Counts)
{
    a_Counts.m_ui8Screen = Screen::k_SeriesProgress;
    return a_Counts;
}

CKQ4MenuSeriesProgress::CKQ4MenuSeriesProgress(CKMenuCounts a_Counts) : CKClass(Number(std::move(a_Counts))) {}
