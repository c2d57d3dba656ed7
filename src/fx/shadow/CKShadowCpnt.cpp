#include "fx/shadow/CKShadowCpnt.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKShadowCpnt> s_Descriptor;

void CKShadowCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fWidth, m_fLength, m_fFadeHeight, m_fLeastScale, m_fMaxDistance, m_fFadeDistance, m_Colour,
                     m_fColourSpeed, m_fNormalSpeed, m_ui8Kind, m_ui8Cell, m_bAlways, m_bSmoothNormal);
}
