#include "game/menus/CKQ4MenuLoadSave.h"

#include "core/CKClass.h"
#include "game/CKScreens.h"

static const CKClassDescriptor<CKQ4MenuLoadSave> s_Descriptor;

CKQ4MenuLoadSave::CKQ4MenuLoadSave() : CKClass({.m_ui8Screen = Screen::k_LoadSave, .m_ui32BoundObjects = 14}) {}

void CKQ4MenuLoadSave::RequestClose()
{
    CloseAndGoTo(Screen::k_InPlay);
}
