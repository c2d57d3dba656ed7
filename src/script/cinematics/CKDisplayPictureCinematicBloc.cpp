#include "script/cinematics/CKDisplayPictureCinematicBloc.h"

#include "core/CKApproach.h"
#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboard2d.h"

#include <algorithm>
#include <cmath>
#include <utility>

static const CKClassDescriptor<CKDisplayPictureCinematicBloc> s_Descriptor;

static CScene2d* GetPictures()
{
    return Pages().m_pManager2d ? Pages().m_pManager2d->m_pSceneA : nullptr;
}

void CKDisplayPictureCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_pPicture, m_Colour, m_fHeight, m_fWidth, m_fFadeTime, m_fDisplayTime, m_fMoveTime, m_vStart,
                     m_vEnd, m_ui8StartAlpha, m_ui8ShownAlpha, m_ui8EndAlpha);
}

void CKDisplayPictureCinematicBloc::OnStart()
{
    if (!m_pPicture || !GetPictures())
        return Finish();
    m_ePhase = Phase::FadesIn;
    m_fAlpha = m_ui8StartAlpha;
    m_fStayed = m_fMoved = 0.0f;
    m_bVideoShowing = false;
    m_pPicture->SetSize({m_fWidth, m_fHeight});
    m_pPicture->m_eDrawMode = CDrawMode::Blended;
    m_pPicture->m_vPosition = m_vStart;
    ShowAlpha();
    GetPictures()->AddWidget(*m_pPicture);
    m_bShown = true;
}

void CKDisplayPictureCinematicBloc::OnUpdate(const CKTimer& a_rTimer)
{
    Fade(a_rTimer.FrameTime());
    if (HasFlag(k_Moves))
        Move(a_rTimer.FrameTime());
    if (m_ePhase == Phase::Over && (!HasFlag(k_Moves) || m_fMoved == 1.0f))
        Finish();
}

void CKDisplayPictureCinematicBloc::Fade(f32 a_fTime)
{
    switch (m_ePhase)
    {
    case Phase::FadesIn:
        if (Approach(m_ui8ShownAlpha, a_fTime))
            m_ePhase = Phase::Stays;
        break;
    case Phase::Stays:
        m_fStayed += a_fTime;
        if (!(m_fStayed <= m_fDisplayTime))
            m_ePhase = Phase::FadesOut;
        break;
    case Phase::FadesOut:
        if (Approach(m_ui8EndAlpha, a_fTime))
            m_ePhase = Phase::Over;
        break;
    case Phase::Over:
        break;
    }
    ShowAlpha();
}

bool CKDisplayPictureCinematicBloc::Approach(u8 a_ui8Alpha, f32 a_fTime)
{
    const f32 way = f32(std::abs(m_ui8ShownAlpha - m_ui8StartAlpha) + std::abs(m_ui8EndAlpha - m_ui8ShownAlpha));
    const f32 step = m_fFadeTime > 0.0f ? way * a_fTime / m_fFadeTime : way;
    m_fAlpha += Confine(f32(a_ui8Alpha) - m_fAlpha, -step, step);
    return m_fAlpha == f32(a_ui8Alpha);
}

void CKDisplayPictureCinematicBloc::Move(f32 a_fTime)
{
    m_fMoved = m_fMoveTime > 0.0f ? std::min(m_fMoved + a_fTime / m_fMoveTime, 1.0f) : 1.0f;
    m_pPicture->m_vPosition = m_vStart + (m_vEnd - m_vStart) * m_fMoved;
}

void CKDisplayPictureCinematicBloc::ShowAlpha() const
{
    CKColour colour = m_Colour;
    colour.a = m_bVideoShowing ? 0 : u8(m_fAlpha);
    m_pPicture->SetColor(colour);
}

void CKDisplayPictureCinematicBloc::SetVideoShowing(bool a_bShowing)
{
    if (!m_bShown)
        return;
    m_bVideoShowing = a_bShowing;
    ShowAlpha();
}

void CKDisplayPictureCinematicBloc::OnEnd(End)
{
    if (HasFlag(k_Removed))
        Remove();
}

void CKDisplayPictureCinematicBloc::Remove()
{
    if (std::exchange(m_bShown, false) && GetPictures())
        GetPictures()->RemoveWidget(m_pPicture);
}
