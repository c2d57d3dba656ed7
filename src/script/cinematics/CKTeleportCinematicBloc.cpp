#include "script/cinematics/CKTeleportCinematicBloc.h"

#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "events/CKSrvDetect.h"
#include "render/CNode.h"
#include "world/CKSrvBeacon.h"

static const CKClassDescriptor<CKTeleportCinematicBloc> s_Descriptor;

void CKTeleportCinematicBloc::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_fDelay, m_Beacon);
}

void CKTeleportCinematicBloc::BeginActing(CNode&)
{
    m_fTimeLeft = m_fDelay;
}

void CKTeleportCinematicBloc::Act(CNode& a_rActor, const CKTimer& a_rTimer)
{
    if (m_fTimeLeft > 0.0f)
    {
        m_fTimeLeft -= a_rTimer.FrameTime();
        return;
    }
    Teleport(a_rActor);
    Finish();
}

void CKTeleportCinematicBloc::Teleport(CNode& a_rActor) const
{
    const std::optional<CKSrvBeacon::Place> place = Pages().m_pSrvBeacon->FindPlace(m_Beacon);
    if (!place)
        return;
    CKMatrix facing;
    MakeFrameFromAt(facing, place->m_vDirection, k_vWorldUp);
    TurnActor(a_rActor, facing);

    const CKVector3& vBeacon = place->m_vPosition;
    const CKGroundHit ground = HasFlag(k_OntoGround) ? FindGround(vBeacon) : CKGroundHit();
    a_rActor.SetPosition(PutOnFirmGround(vBeacon, ground));
    Pages().m_pSrvDetect->NotePlaced(a_rActor);
    ShowShadow(a_rActor.GetPosition(), ground);
}
