#pragma once

// A row of buttons that a player has to press, and the block that hears them: each shows how it is doing.

#include "core/CKMath.h"

#include <array>
#include <span>

class CKBaseObject;
class CKInputBlockSequential;
class CKInputIconFxData;
class CKInputIconNodeFx;

class CKInputRow
{
public:
    static constexpr std::size_t k_MostIcons = 8;
    struct Layout
    {
        CKVector3 m_vMiddle;
        f32 m_fSize = 0.0f; // 0: as the icons have it
        f32 m_fSpacing = 0.0f;
        bool m_bOnScreen = false; // else in the world
    };

    // The block begins anew. Each of its steps has an icon, as far as there are some; a single one shows the step
    // that is due.
    void Show(CKBaseObject& a_rOwner, u32 a_ui32Block, std::span<CKInputIconFxData* const> a_apIcons,
              const Layout& a_rLayout);
    void SetPlayer(u32 a_ui32Player); // whose turn it is, until it is hidden
    void MoveTo(const CKVector3& a_vMiddle);
    void Hide(const CKBaseObject& a_rOwner); // and nobody listens any more
    bool IsShown() const { return m_pBlock != nullptr; }

    u32 TakePresses(); // since it was asked last
    bool IsHeld() const;

private:
    CKVector3 GetPlace(std::size_t a_Icon) const;

    CKInputBlockSequential* m_pBlock = nullptr;
    std::array<CKInputIconNodeFx*, k_MostIcons> m_apIcons = {};
    std::size_t m_Count = 0;
    Layout m_Layout;
    bool m_bInTurns = false;
};
