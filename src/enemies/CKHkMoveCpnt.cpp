#include "enemies/CKHkMoveCpnt.h"

#include "core/CKBodyIo.h"
#include "core/CKClass.h"

static const CKClassDescriptor<CKHkMoveCpnt> s_Descriptor;

void CKHkMoveCpnt::TransferBody(CKBodyIo& a_rIo)
{
    if (!a_rIo.IsIn(CKLoadContext::Level))
        return;
    a_rIo.Fields(m_fRadius, m_fAvoidRadius, m_fSlowAnimSpeed, m_fFastAnimSpeed, m_fTurnAnimSpeed);
    a_rIo.Fields(m_fRunSpeed, m_fJogSpeed, m_fWalkSpeed, m_fRunAccel, m_fJogAccel, m_fWalkAccel);
    a_rIo.Fields(m_fRunTurnRate, m_fJogTurnRate, m_fWalkTurnRate, m_fStandThreshold, m_fJogThreshold);
    a_rIo.Fields(m_fFastTurnLimit, m_fSlowTurnLimit, m_fArrivalRadius, m_fRunDistance, m_fRepathDistance);
    a_rIo.Fields(m_fGridWeight, m_fCrowdWeight, m_fGoalWeight);
    a_rIo.Fields(m_fJumpPrepareTime, m_fJumpLandTime, m_fJumpTimePerMetre, m_fJumpHeight, m_fJumpFlightFraction);
}

void CKHkMoveCpnt::Step(const CKMoveSubject&, CKMoveState&, const CKMoveOrder&, f32) const {}
