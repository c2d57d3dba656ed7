#pragma once

// The picture of the key or button that a player has to press. It follows what he uses. It hangs over a thing, stands
// where the screen shows that thing, or anywhere on the screen.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "platform/gfx/Texture.h"
#include "render/CRenderList.h"

class CKInputBlockSequential;
class CMaterial;
class CSGBranch;

class CKInputIconFxData : public CKClass<CKInputIconFxData, CKFxDataBase, 12, 279>
{
public:
    void Unload() override { m_pTexture = nullptr; }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    bool IsFlat() const { return m_bOnScreen || m_bProjected; }

    i32 m_i32Font = -1;            // of the 2D manager
    u32 m_ui32IconKey = ~0u;       // the action, as CKInput numbers the icons
    CKVector2 m_vSize = {1, 1};    // in metres; flat ones in heights of the picture. Wide keys are as much wider
    CKVector2 m_vFarSize = {1, 1}; // on the screen: of a sequence's steps that are done
    f32 m_fNearDistance = 10.0f;
    f32 m_fFarDistance = 40.0f;
    f32 m_fLift = 0.0f; // towards the camera, out of the thing
    CKVector3 m_vOffset;
    gfx::Ref<gfx::Texture> m_pTexture; // shown in place of a key
    bool m_bProjected = false;         // drawn over the picture, where the place is seen

    // Set by who plays it.
    u32 m_ui32Player = 0;
    bool m_bOnScreen = false; // the place is a point of the screen, 0 to 1, from the bottom left
    u8 m_ui8FlatList = k_ui32ListBehindVideo;
    CKColour m_Colour = {255, 255, 255, 255}; // that it takes on, to tell whose it is
};

class CKInputIconNodeFx : public CKClass<CKInputIconNodeFx, CKNodeFxBase, 12, 278>
{
public:
    enum IconFlag : u8
    {
        k_HiddenByCaller = 1 << 2,
    };
    static constexpr i32 k_i32CurrentStep = -1;
    static constexpr u32 k_ui32PlayerOfData = ~0u;

    void Prepare() override;
    void Stop() override;
    void OnReleased() override { Stop(); }
    void UpdateEffect(const CKTimer& a_rTimer) override;
    void FreezeEffect() override { Hide(); }
    void UnfreezeEffect() override;
    void OnSectorUnload(u32 a_ui32Sector) override;

    void PlaceAtMatrix(const CKMatrix& a_rMatrix); // the data's offset goes along its axes
    void SetPositionWithOffset(const CKVector3& a_vPosition);
    void SetHidden(bool a_bHidden);
    void AttachToScene(CSGBranch* a_pParent); // the place is relative to it; null: to the world, or the screen

    // Set after it was taken.
    const CKInputBlockSequential* m_pInputBlock = nullptr; // shows its button, and how it is doing
    i32 m_i32Step = k_i32CurrentStep;                      // of the block
    u32 m_ui32Player = k_ui32PlayerOfData;

private:
    const CKInputIconFxData& GetData() const { return *static_cast<const CKInputIconFxData*>(m_pFxData); }
    bool ChoosePicture(); // false: there is none
    u16 FindGlyph() const;
    u16 FindStepGlyph() const;
    bool IsStepDone() const;
    void SetPicture(gfx::Ref<gfx::Texture> a_pTexture, const gfx::UvRect& a_rUv, f32 a_fWidth);
    CMaterial* GetMaterial() const;
    bool Place(); // false: it is behind the viewer
    void PlaceOnScreen(const CKVector2& a_vPlace, const CKVector2& a_vSize);
    void PlaceInWorld();
    CKVector2 GetSizeAt(const CKVector3& a_vPlace) const;

    CKVector3 m_vPosition;
    f32 m_fBlinkTime = 0.0f;
    f32 m_fWidth = 1.0f; // of the picture, at height 1
};
