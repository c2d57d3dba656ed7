#pragma once

// Lays a soft dark blot on the ground under everybody who casts a shadow.

#include "core/CKBaseObject.h"
#include "fx/shadow/CKShadowCasterInfo.h"
#include "fx/shadow/CKShadowCpnt.h"

class CNode;

class CKSrvShadow : public CKClass<CKSrvShadow, CKSrvBase, 1, 12>
{
public:
    CKSrvShadow() { m_ui32Priority = 0; } // after all that moves, and the camera
    i32 Init() override;
    void Shutdown() override;

    // The record must stay where it is until the caster is removed, or the level stops. Adding one twice and removing
    // one that isn't there does nothing, nor does anything without a shadow or a node.
    void AddCaster(CKShadowCpnt* a_pShadow, CNode* a_pNode, CKShadowCasterInfo& a_rInfo);
    void RemoveCaster(CKShadowCasterInfo& a_rInfo);
};
