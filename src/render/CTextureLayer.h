#pragma once

// Moves a texture over its surface: one layer of a material's texture coordinates.

#include "core/CKBodyIo.h"

struct CKTimer;

struct CTextureLayer
{
    enum class Mode : u8
    {
        Scroll,
        Rotate,
        Sheet, // the texture holds the pictures of a film, row by row
        Wobble,
        Circle,
    };
    // How a material's flags hold a layer.
    enum Flag : u8
    {
        k_ModeMask = 7,
        k_MovesU = 1 << 3,
        k_MovesV = 1 << 4,
        k_StepsU = 1 << 5, // scrolling pauses at every step
        k_StepsV = 1 << 6,
    };

    void TransferBody(CKBodyIo& a_rIo, Mode a_eMode);
    void Animate(CKMatrix& a_rTransform, u8 a_ui8Flags, const CKTimer& a_rTimer);

    struct Axis
    {
        f32 m_fSpeed = 0.0f; // per second; rotations in degrees
        u8 m_ui8StepCount = 0;
        u8 m_ui8Step = 0; // the next one to pause at
        bool m_bPausing = false;
        f32 m_fPause = 0.0f; // seconds
        f32 m_fPauseLeft = 0.0f;
        f32 m_fAmplitude = 0.1f; // of wobbles and circles
        f32 m_fFrequency = 1.0f; // radians per second
        f32 m_fOffset = 0.0f;    // that a sheet has scrolled so far

        void Scroll(f32& a_rfPosition, bool a_bSteps, f32 a_fSeconds);
    };
    std::array<Axis, 2> m_aAxes; // u and v
    u16 m_ui16Columns = 1;       // of a sheet
    u16 m_ui16Rows = 1;
    f32 m_fPeriod = 1.0f; // seconds for the whole sheet
    f32 m_fCellScale = 1.0f;
    u8 m_ui8Reserved = 1;

private:
    void ShowCell(CKMatrix& a_rTransform, u8 a_ui8Flags, const CKTimer& a_rTimer);
};

// Back into -1 to 1 by whole textures.
f32 WrapTexturePosition(f32 a_fPosition);
