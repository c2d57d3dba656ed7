#include "render/CTextureLayer.h"

#include "core/CKTimer.h"

#include <algorithm>
#include <cmath>

void CTextureLayer::TransferBody(CKBodyIo& a_rIo, Mode a_eMode)
{
    auto& [rU, rV] = m_aAxes;
    switch (a_eMode)
    {
    case Mode::Scroll:
    case Mode::Rotate:
        a_rIo.Fields(rU.m_fSpeed, rV.m_fSpeed, rU.m_ui8StepCount, rV.m_ui8StepCount, rU.m_fPause, rV.m_fPause);
        break;
    case Mode::Sheet:
        a_rIo.Fields(rU.m_fSpeed, rV.m_fSpeed, m_ui16Columns, m_ui16Rows, m_fPeriod, m_fCellScale);
        break;
    case Mode::Wobble:
        a_rIo.Fields(rU.m_fAmplitude, rU.m_fFrequency);
        break;
    case Mode::Circle:
        a_rIo.Fields(rU.m_fAmplitude, rU.m_fFrequency, rV.m_fAmplitude, rV.m_fFrequency, m_ui8Reserved);
        break;
    }
}

void CTextureLayer::Animate(CKMatrix& a_rTransform, u8 a_ui8Flags, const CKTimer& a_rTimer)
{
    f32 seconds = a_rTimer.FrameTime();
    f32 time = a_rTimer.m_afTime[CKTimer::k_GameTime];
    auto& [rU, rV] = m_aAxes;
    switch (Mode(a_ui8Flags & k_ModeMask))
    {
    case Mode::Scroll:
    {
        CKVector3 vPosition = {a_rTransform.position.x, a_rTransform.position.y, 0.0f};
        if (a_ui8Flags & k_MovesU)
            rU.Scroll(vPosition.x, a_ui8Flags & k_StepsU, seconds);
        if (a_ui8Flags & k_MovesV)
            rV.Scroll(vPosition.y, a_ui8Flags & k_StepsV, seconds);
        SetMatrixPosition(a_rTransform, vPosition);
        break;
    }
    case Mode::Rotate:
        if (a_ui8Flags & k_MovesU)
            RotateMatrixInPlace(a_rTransform, {1.0f, 0.0f, 0.0f}, rU.m_fSpeed * seconds);
        if (a_ui8Flags & k_MovesV)
            RotateMatrixInPlace(a_rTransform, {0.0f, 1.0f, 0.0f}, rV.m_fSpeed * seconds);
        break;
    case Mode::Sheet:
        ShowCell(a_rTransform, a_ui8Flags, a_rTimer);
        break;
    case Mode::Wobble:
        SetMatrixUp(a_rTransform, {std::sin(time * rU.m_fFrequency) * rU.m_fAmplitude, 1.0f, 0.0f});
        break;
    case Mode::Circle:
        SetMatrixPosition(a_rTransform, {std::sin(time * rU.m_fFrequency) * rU.m_fAmplitude,
                                         std::cos(time * rV.m_fFrequency) * rV.m_fAmplitude, 0.0f});
        break;
    }
}

// Stepping stops at every part of the texture's width for a while: at 0, 1/4, 2/4 and 3/4 with four steps.
void CTextureLayer::Axis::Scroll(f32& a_rfPosition, bool a_bSteps, f32 a_fSeconds)
{
    if (a_bSteps && m_bPausing)
    {
        if (m_fPauseLeft > 0.0f)
        {
            m_fPauseLeft -= a_fSeconds;
        }
        else
        {
            m_bPausing = false;
            m_ui8Step = m_ui8Step < m_ui8StepCount ? m_ui8Step + 1 : 1;
        }
        return;
    }
    a_rfPosition += m_fSpeed * a_fSeconds;
    if (a_bSteps)
    {
        bool around = m_ui8Step != 0 && a_rfPosition >= 1.0f;
        f32 stop = around ? 0.0f : f32(m_ui8Step) / f32(m_ui8StepCount);
        if (around || a_rfPosition >= stop)
        {
            a_rfPosition = stop;
            m_ui8Step = around ? 0 : m_ui8Step;
            m_bPausing = true;
            m_fPauseLeft = m_fPause;
        }
    }
    a_rfPosition = WrapTexturePosition(a_rfPosition);
}

void CTextureLayer::ShowCell(CKMatrix& a_rTransform, u8 a_ui8Flags, const CKTimer& a_rTimer)
{
    if (m_ui16Columns == 0 || m_ui16Rows == 0 || !(m_fPeriod > 0.0f))
        return;
    u32 count = u32(m_ui16Columns) * m_ui16Rows;
    f32 periods = a_rTimer.m_afTime[CKTimer::k_GameTime] / m_fPeriod;
    u32 cell = std::min(u32((periods - std::floor(periods)) * f32(count)), count - 1);
    auto place = [&a_rTimer](Axis& a_rAxis, bool a_bMoves, f32 a_fCell)
    {
        if (a_bMoves)
            a_rAxis.m_fOffset = WrapTexturePosition(a_rAxis.m_fOffset + a_rAxis.m_fSpeed * a_rTimer.FrameTime());
        return WrapTexturePosition(a_fCell + a_rAxis.m_fOffset);
    };
    f32 u = place(m_aAxes[0], a_ui8Flags & k_MovesU, f32(cell % m_ui16Columns) / f32(m_ui16Columns));
    f32 v = place(m_aAxes[1], a_ui8Flags & k_MovesV, f32(cell / m_ui16Columns) / f32(m_ui16Rows));
    a_rTransform.right = {m_fCellScale, 0.0f, 0.0f};
    a_rTransform.up = {0.0f, m_fCellScale, 0.0f};
    a_rTransform.at = {};
    a_rTransform.position = {u, v, 0.0f};
    a_rTransform.flags = CKMatrix::k_ui32PerpendicularAxes;
}

f32 WrapTexturePosition(f32 a_fPosition)
{
    if (a_fPosition > 1.0f)
        return a_fPosition - std::ceil(a_fPosition - 1.0f);
    return a_fPosition < -1.0f ? a_fPosition - std::floor(a_fPosition + 1.0f) : a_fPosition;
}
