#include "ui/widgets/CBillboardList2d.h"

#include "core/CKClass.h"
#include "render/TextureIo.h"
#include "ui/CEvent2d.h"
#include "ui/CManager2d.h"

#include <algorithm>

static const CKClassDescriptor<CBillboardList2d> s_Descriptor;

static constexpr u32 k_ui32BrushChunk = 0x1A2;

void CBillboardList2d::Cell::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Fields(m_i32Texture);
    a_rIo.Chunk(k_ui32BrushChunk, [](CKBodyIo&) {});
    a_rIo.Fields(m_bVisible);
    a_rIo.Reversed(m_Brush.m_aUvs); // files begin at the lower left corner
}

void CBillboardList2d::Unload()
{
    m_aCells.clear();
    m_apTextures.clear();
    Super::Unload();
}

void CBillboardList2d::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Counted<u32>(m_aCells);
    a_rIo.Fields(m_Color);
    a_rIo.Counted<u32>(m_apTextures);
    a_rIo.Fields(m_vCellSize, m_eDirection, m_fGap);
    if (!a_rIo.IsReading())
        return;
    SetColor(m_Color);
    for (u32 i = 0; i < m_aCells.size(); ++i)
        if (m_aCells[i].m_i32Texture != k_i32NoTexture &&
            !SetCellTexture(static_cast<u32>(m_aCells[i].m_i32Texture), i))
            m_aCells[i].m_i32Texture = k_i32NoTexture;
}

void CBillboardList2d::SetCellCount(u32 a_ui32Count)
{
    m_aCells.assign(a_ui32Count, {});
    SetColor(m_Color);
}

void CBillboardList2d::AddCell()
{
    m_aCells.push_back({.m_bVisible = true, .m_Brush = {}});
    m_aCells.back().m_Brush.SetColour(m_Color);
}

bool CBillboardList2d::RemoveCell(u32 a_ui32Cell)
{
    if (a_ui32Cell >= m_aCells.size())
        return false;
    m_aCells.erase(m_aCells.begin() + a_ui32Cell);
    return true;
}

bool CBillboardList2d::ClearCell(u32 a_ui32Cell)
{
    if (a_ui32Cell >= m_aCells.size())
        return false;
    m_aCells[a_ui32Cell].m_i32Texture = k_i32NoTexture;
    m_aCells[a_ui32Cell].m_Brush.m_pTexture = nullptr;
    return true;
}

bool CBillboardList2d::ShowCell(u32 a_ui32Cell, bool a_bShow)
{
    if (a_ui32Cell >= m_aCells.size())
        return false;
    m_aCells[a_ui32Cell].m_bVisible = a_bShow;
    return true;
}

bool CBillboardList2d::SetCellCoords(u32 a_ui32Cell, const std::array<CKVector2, 4>& a_aUvs)
{
    if (a_ui32Cell >= m_aCells.size())
        return false;
    m_aCells[a_ui32Cell].m_Brush.m_aUvs = a_aUvs;
    return true;
}

bool CBillboardList2d::SetCellTexture(u32 a_ui32Texture, u32 a_ui32Cell)
{
    if (a_ui32Texture >= m_apTextures.size() || a_ui32Cell >= m_aCells.size())
        return false;
    Cell& rCell = m_aCells[a_ui32Cell];
    rCell.m_Brush.m_pTexture = m_apTextures[a_ui32Texture];
    rCell.m_i32Texture = static_cast<i32>(a_ui32Texture);
    rCell.m_bVisible = true;
    return true;
}

bool CBillboardList2d::RemoveTexture(u32 a_ui32Texture)
{
    if (a_ui32Texture >= m_apTextures.size())
        return false;
    for (u32 i = 0; i < m_aCells.size(); ++i)
        if (m_aCells[i].m_i32Texture == static_cast<i32>(a_ui32Texture))
            ClearCell(i);
        else if (m_aCells[i].m_i32Texture > static_cast<i32>(a_ui32Texture))
            --m_aCells[i].m_i32Texture;
    m_apTextures.erase(m_apTextures.begin() + a_ui32Texture);
    return true;
}

bool CBillboardList2d::SetTexture(gfx::Ref<gfx::Texture> a_pTexture, u32 a_ui32Texture)
{
    if (a_ui32Texture >= m_apTextures.size())
        return false;
    m_apTextures[a_ui32Texture] = a_pTexture;
    for (Cell& rCell : m_aCells)
        if (rCell.m_i32Texture == static_cast<i32>(a_ui32Texture))
            rCell.m_Brush.m_pTexture = a_pTexture;
    return true;
}

void CBillboardList2d::SetColor(CKColour a_Color)
{
    m_Color = a_Color;
    for (Cell& rCell : m_aCells)
        rCell.m_Brush.SetColour(a_Color);
}

// The flag means "selected" for buttons only.
void CBillboardList2d::SetWidthOfScreen(bool a_bOn)
{
    m_ui8Flags = static_cast<u8>(a_bOn ? m_ui8Flags | k_Selected : m_ui8Flags & ~k_Selected);
}

void CBillboardList2d::OnNotify(CEvent2d& a_rEvent)
{
    if (a_rEvent.m_eKind == CEvent2d::k_TextureRemoved)
        for (u32 i = 0; i < m_apTextures.size(); ++i)
            if (m_apTextures[i].Get() == a_rEvent.m_pTexture)
                SetTexture(nullptr, i);
}

void CBillboardList2d::ScaleBy(const CKVector2& a_vFactor)
{
    m_vCellSize = {m_vCellSize.x * a_vFactor.x, m_vCellSize.y * a_vFactor.y};
}

CRect2d CBillboardList2d::GetRect() const
{
    const bool bAcross = m_eDirection == k_Right || m_eDirection == k_Left;
    const f32 unit = IsWidthOfScreen() ? 1.0f : 1.0f / Pages().m_pManager2d->m_fAspect;
    const f32 width = m_vCellSize.x * unit;
    const f32 step = bAcross ? width + m_fGap * unit : m_vCellSize.y + m_fGap;
    const f32 length = step * (static_cast<f32>(m_aCells.size()) - 1.0f);
    CRect2d rect = AlignRect(m_vPosition, {width, m_vCellSize.y}, k_Centre, k_Middle);
    rect.m_fRight += m_eDirection == k_Right ? length : 0.0f;
    rect.m_fLeft -= m_eDirection == k_Left ? length : 0.0f;
    rect.m_fBottom -= m_eDirection == k_Down ? length : 0.0f;
    rect.m_fTop += m_eDirection == k_Up ? length : 0.0f;
    return rect;
}

void CBillboardList2d::Render(const CKTimer&)
{
    if (!IsDrawn())
        return;
    constexpr CKVector2 k_avSteps[] = {{1.0f, 0.0f}, {-1.0f, 0.0f}, {0.0f, -1.0f}, {0.0f, 1.0f}};
    const f32 aspect = Pages().m_pManager2d->m_fAspect;
    const CKVector2 vSize = {m_vCellSize.x * (IsWidthOfScreen() ? aspect : 1.0f), m_vCellSize.y};
    const CKVector2 vStep = k_avSteps[m_eDirection & 3];
    gfx::Canvas& rCanvas = gfx::GetCanvas();
    rCanvas.Push();
    rCanvas.Translate(aspect * m_vPosition.x, m_vPosition.y);
    for (std::size_t i = 0; i < m_aCells.size(); ++i)
    {
        if (!m_aCells[i].m_bVisible)
            continue;
        const f32 place = static_cast<f32>(i);
        rCanvas.Push();
        rCanvas.Translate(vStep.x * place * (vSize.x + m_fGap), vStep.y * place * (vSize.y + m_fGap));
        rCanvas.Rotate(m_fAngle);
        rCanvas.Scale(vSize.x, vSize.y);
        rCanvas.FillSquare(m_aCells[i].m_Brush);
        rCanvas.Pop();
    }
    rCanvas.Pop();
}
