#pragma once

// Everything flat in front of the scene: texts, pictures, menus and the message box.

#include "render/CGraphicSubManagerBase.h"
#include "ui/CFlashMessageBox2d.h"

class CMenuManager;
namespace gfx
{
class Camera;
}

class CManager2d : public CKClass<CManager2d, CGraphicSubManagerBase, 13, 16>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    enum Event : u32
    {
        k_TextsChanged = 5,
    };

    void Init() {}
    void Shutdown() {}

    void RequestRender(gfx::Camera& a_rCamera) {} // with the next picture
    void RenderPending() {}
    void UpdateMenus(const CKTimer& a_rTimer) {}
    void NotifyEvent(Event a_eEvent, bool a_bImmediately) {} // otherwise with the next picture
    void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) {}
    void OnLanguageUnloading() {}

    CFlashMessageBox2d m_StandInBox; // until the menus bring theirs
    CFlashMessageBox2d* m_pMessageBox = &m_StandInBox;
    CMenuManager* m_pMenuManager = nullptr;
    bool m_bLayoutPending = false; // the picture has another shape
};
