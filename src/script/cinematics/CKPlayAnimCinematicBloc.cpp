#include "script/cinematics/CKPlayAnimCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "render/CNode.h"

#include <cmath>

static const CKClassDescriptor<CKPlayAnimCinematicBloc> s_Descriptor;

void CKPlayAnimCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fDuration, m_i32Animation);
    a_rIo.Unused(-1.0f); // when it has begun
    a_rIo.Fields(m_ui8Mode, m_fRangeStart, m_fRangeEnd);
    if (!std::isfinite(m_fRangeStart))
        m_fRangeStart = 0.0f;
}

void CKPlayAnimCinematicBloc::BeginActing(CNode&)
{
    m_fTimeLeft = m_fDuration;
    if (HasActorAnim(m_i32Animation))
        PlayActorAnim(m_i32Animation, m_ui8Mode & k_Range ? m_fRangeStart : 0.0f);
    else
        Finish();
}

void CKPlayAnimCinematicBloc::Act(CNode& a_rActor, const CKTimer& a_rTimer)
{
    if (IsOver(a_rTimer.FrameTime()))
        return Finish();
    m_fTimeLeft -= a_rTimer.FrameTime();
    AdvanceActorAnim(a_rTimer.FrameTime());

    const CKVector3 vFeet = a_rActor.GetPosition();
    const CKGroundHit ground = m_ui8Mode & k_OnGround ? FindGround(vFeet) : CKGroundHit();
    a_rActor.SetPosition(PutOnFirmGround(vFeet, ground));
    ShowShadow(a_rActor.GetPosition(), ground);
}

bool CKPlayAnimCinematicBloc::IsOver(f32 a_fFrameTime) const
{
    if (m_ui8Mode & k_Range)
        return GetActorAnimTime() >= m_fRangeEnd || IsActorAnimEnding(a_fFrameTime);
    if (m_ui8Mode & k_ToEnd)
        return IsActorAnimEnding(a_fFrameTime);
    return !(m_ui8Mode & k_Loop) && !(m_fTimeLeft > 0.0f);
}
