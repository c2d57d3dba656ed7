#pragma once

// A row of pictures of one size and colour.

#include "platform/gfx/Canvas.h"
#include "ui/widgets/CWidget2dBase.h"

#include <vector>

class CBillboardList2d : public CKClass<CBillboardList2d, CWidget2dBase, 13, 22>
{
public:
    enum Direction : u8 // of the cells, from the first one on
    {
        k_Right,
        k_Left,
        k_Down,
        k_Up,
    };
    static constexpr i32 k_i32NoTexture = -1;
    struct Cell
    {
        void TransferBody(CKBodyIo& a_rIo);

        i32 m_i32Texture = k_i32NoTexture; // in the list's table
        bool m_bVisible = false;
        gfx::Brush m_Brush;
    };

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    // Cells and textures by their index; false for one that isn't there.
    void SetCellCount(u32 a_ui32Count); // all anew
    void AddCell();
    bool RemoveCell(u32 a_ui32Cell);
    bool ClearCell(u32 a_ui32Cell);
    bool ShowCell(u32 a_ui32Cell, bool a_bShow);
    bool SetCellCoords(u32 a_ui32Cell, const std::array<CKVector2, 4>& a_aUvs);
    bool SetCellTexture(u32 a_ui32Texture, u32 a_ui32Cell); // and shows it

    void SetTextureCount(u32 a_ui32Count) { m_apTextures.assign(a_ui32Count, nullptr); }
    void AddTexture() { m_apTextures.push_back(nullptr); }
    bool RemoveTexture(u32 a_ui32Texture); // the cells that show it are cleared
    bool SetTexture(gfx::Ref<gfx::Texture> a_pTexture, u32 a_ui32Texture);

    void SetColor(CKColour a_Color);
    void SetWidthOfScreen(bool a_bOn); // cell width and gap are parts of the picture's width; else of its height
    bool IsWidthOfScreen() const { return IsSelected(); }

    void OnNotify(CEvent2d& a_rEvent) override;
    CRect2d GetRect() const override;
    void ScaleBy(const CKVector2& a_vFactor) override;
    void Render(const CKTimer& a_rTimer) override;

    std::vector<Cell> m_aCells;
    std::vector<gfx::Ref<gfx::Texture>> m_apTextures;
    CKColour m_Color = {255, 255, 255, 255};
    CKVector2 m_vCellSize;
    Direction m_eDirection = k_Right;
    f32 m_fGap = 0.0f;
};
