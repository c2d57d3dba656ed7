#include "ui/widgets/CWidget2dBase.h"

#include "core/CKClass.h"
#include "ui/CScene2d.h"

void CWidget2dBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eKind, m_ui8Flags, m_eHAlign, m_eVAlign, m_pOwner, m_pPrev, m_pNext, m_vPosition, m_fAngle);
}

void CWidget2dBase::Reset()
{
    m_eKind = Kind();
    m_ui8Flags = 0;
    m_eHAlign = k_Left;
    m_eVAlign = k_Top;
    m_vPosition = {};
    m_fAngle = 0.0f;
}

CRect2d CWidget2dBase::GetScreenRect() const
{
    return {};
}

void CWidget2dBase::SetPixelPosition(const CKVector2& a_vPixels) {}
