#pragma once

// An effect that lies flat over the picture, behind films, displays and menus: a widget.

#include "fx/CKFxBase.h"
#include "platform/gfx/Texture.h"
#include "render/CDrawMode.h"

class CWidget2dBase;

class CKNode2dFxBase : public CKClass<CKNode2dFxBase, CKFxBase, 12, 86>
{
public:
    void Unload() override { m_pWidget = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override; // the widget; classes add their own fields in a level's file

    void Show() override;
    void Hide() override;
    void Prepare() override; // reserves it until it stops
    void Stop() override;
    void FreezeEffect() override { Hide(); }
    void UnfreezeEffect() override { Show(); }

    CWidget2dBase* m_pWidget = nullptr; // in no scene while the effect is hidden

protected:
    void SetPicture(gfx::Ref<gfx::Texture> a_pTexture, CDrawMode a_eDrawMode);
    // In parts of the whole picture, from its lower left corner.
    void PlacePicture(CKColour a_Color, const CKVector2& a_vSize = {1.0f, 1.0f},
                      const CKVector2& a_vMiddle = {0.5f, 0.5f}, f32 a_fDegrees = 0.0f);
};
