#include "ui/widgets/CWidget2dBase.h"

#include "core/CKClass.h"
#include "render/CViewManager.h"
#include "ui/CScene2d.h"

#include <algorithm>

void CWidget2dBase::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_eKind, m_ui8Flags, m_eHAlign, m_eVAlign, m_pOwner, m_pPrev, m_pNext, m_vPosition, m_fAngle);
    m_eHAlign = std::min(m_eHAlign, k_Right);
    m_eVAlign = std::min(m_eVAlign, k_Bottom);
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
    const CKVector2 vPicture = Pages().m_pViewManager->GetPictureSize();
    const CRect2d rect = GetRect();
    return {vPicture.x * rect.m_fLeft, vPicture.y * (1.0f - rect.m_fBottom), vPicture.x * rect.m_fRight,
            vPicture.y * (1.0f - rect.m_fTop)};
}

void CWidget2dBase::SetPixelPosition(const CKVector2& a_vPixels)
{
    const CKVector2 vPicture = Pages().m_pViewManager->GetPictureSize();
    if (vPicture.x > 0.0f && vPicture.y > 0.0f)
        SetPosition({a_vPixels.x / vPicture.x, 1.0f - a_vPixels.y / vPicture.y});
}
