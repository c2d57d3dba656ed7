#include "authoring/Motions.h"

#include "authoring/World.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "render/CNode.h"

void Spin(SampleLevel& a_rLevel, CNode& a_rNode, f32 a_fDegreesPerSecond)
{
    using Object = CKHkDynamicObject;
    auto& rMoves = *a_rLevel.AddActor<Object>();
    rMoves.m_pNode = &a_rNode;
    rMoves.m_StartPose = a_rNode.m_Frame.m_Modelling;
    rMoves.m_ui32Mode = Object::k_Spins | Object::k_AxisAt << Object::k_ui32SpinAxisShift;
    rMoves.m_fSpinSpeed = -a_fDegreesPerSecond;
}
