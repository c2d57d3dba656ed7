#include "ui/widgets/CBillboardPart2d.h"

#include "core/CKClass.h"

void CBillboardPart2d::Release() {}
void CBillboardPart2d::TransferBody(CKBodyIo& a_rIo) {}

void CBillboardPart2d::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    m_Brush.SetColour(a_Color);
}

void CBillboardPart2d::ScaleSize(const CKVector2& a_vFactor)
{
    m_vSize = {m_vSize.x * a_vFactor.x, m_vSize.y * a_vFactor.y};
}

bool CBillboardPart2d::LoadPicture(const std::string& a_sName, bool a_bWait)
{
    return false;
}

bool CBillboardPart2d::IsPictureLoaderIdle()
{
    return true;
}

CRect2d CBillboardPart2d::GetRect(const CWidget2dBase& a_rPlace) const
{
    return {};
}

void CBillboardPart2d::Draw(const CWidget2dBase& a_rPlace) const {}
