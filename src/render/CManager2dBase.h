#pragma once

// Everything flat in front of the scene, as the engine knows it: the game's manager draws texts, menus and movies.

#include "render/CGraphicSubManagerBase.h"

class CKMessageBoxBase;
namespace gfx
{
class Camera;
}

class CManager2dBase : public CGraphicSubManagerBase
{
public:
    static CManager2dBase* Get(); // null without a picture

    virtual void Init() = 0;
    virtual void Shutdown() = 0;
    virtual void OnLevelStop() = 0;
    virtual void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) = 0;
    virtual void OnLanguageUnloading() = 0;
    virtual void OnTextsChanged() = 0; // named values or keys, which some texts show

    virtual void RequestRender(gfx::Camera& a_rCamera) = 0; // with the next picture
    virtual void RenderPending() = 0;
    virtual void UpdateMenus(const CKTimer& a_rTimer) = 0;

    virtual CKMessageBoxBase* GetMessageBox() const = 0;

    bool m_bLayoutPending = false; // the picture has another shape
};
