#include "game/menus/events/CKQ4MenuSeriesProgress.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuSeriesProgress> s_Descriptor;

CKQ4MenuSeriesProgress::CKQ4MenuSeriesProgress() : CKClass({.m_ui8Screen = Screen::k_SeriesProgress}) {}
