#include "levelobjects/CKHkQ4Compass.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKHkQ4Compass> s_Descriptor;

void CKHkQ4Compass::SetVisible(bool a_bVisible, bool)
{
    m_bVisible = a_bVisible;
}
