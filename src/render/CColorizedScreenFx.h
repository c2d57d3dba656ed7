#pragma once

// A colour over the whole picture, which may fade to another one and back.

#include "core/CKCpntBase.h"
#include "render/CScreenFxBase.h"

class CColorizedScreenData;

class CColorizedScreenFx : public CKClass<CColorizedScreenFx, CGraphicSubManagerBase, 13, 51>
{
public:
    enum OverlayFlag : u32 // in m_ui32RenderFlags; bits 10 and 11 hold the fade, 12 and 13 the layer
    {
        k_On = CScreenFxBase::k_ui32On,
        k_StaysOn = 1 << 9,       // when the fade has ended
        k_IgnoresPause = 1 << 14, // fades on while the game stands
    };
    enum class Fade : u8
    {
        None,
        There,
        ThereAndBack,
    };
    enum class Layer : u8
    {
        UnderEffects, // over the world, under chrome and the other screen effects
        OverEffects,
        BehindVideo,
        OverVideo, // and over the interface
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    // Neither of these switches it on. Times in seconds.
    void Start(CKColour a_ColorA, CDrawMode a_eMode, Layer a_eLayer, Fade a_eFade, CKColour a_ColorB, f32 a_fTimeThere,
               f32 a_fTimeBack);
    void StartFromData(CColorizedScreenData& a_rData);
    void SetOn(bool a_bOn) { SetFlags(k_On, a_bOn); }
    bool IsOn() const { return m_ui32RenderFlags & k_On; }

    bool IsActive() override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void ComputeSortKey() override;
    void Draw(const CKTimer& a_rTimer) override;

    CKColour m_ColorA;
    CKColour m_ColorB;
    CKColour m_TargetColor;
    CKColour m_CurrentColor;
    CDrawMode m_eDrawMode = CDrawMode::Opaque;
    CColorizedScreenData* m_pData = nullptr; // that it was started from

private:
    Fade GetFade() const;
    Layer GetLayer() const;
    void AdvanceFade(f32 a_fFrameTime);
    void ApproachTarget(f32 a_fStep);

    std::array<f32, 4> m_afCurrent = {}; // 0 to 255
    f32 m_fSpeed = 0.0f;                 // distance between colours per second
    f32 m_fSpeedBack = 0.0f;
};

class CColorizedScreenData : public CKClass<CColorizedScreenData, CKCpntBase, 12, 68>
{
public:
    enum Flag : u8
    {
        k_InWorld = 1 << 0,    // one of the two lower layers
        k_UpperLayer = 1 << 1, // of the two
        k_IgnoresPause = 1 << 2,
        k_StaysOn = 1 << 3,
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    CKColour m_ColorA;
    CKColour m_ColorB;
    f32 m_fTimeThere = 1.0f;
    f32 m_fTimeBack = 1.0f;
    CDrawMode m_eDrawMode = CDrawMode::Blended;
    CColorizedScreenFx::Fade m_eFade = CColorizedScreenFx::Fade::None;
    u8 m_ui8Flags = 0; // Flag
};
