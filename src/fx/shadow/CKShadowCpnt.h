#pragma once

// What a shadow looks like. Several casters may share one.

#include "core/CKCpntBase.h"
#include "core/CKMath.h"

class CKShadowCpnt : public CKClass<CKShadowCpnt, CKCpntBase, 6, 18>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    f32 m_fWidth = 0.9f;      // across the caster
    f32 m_fLength = 0.9f;     // along it
    f32 m_fFadeHeight = 3.0f; // the higher it is, the smaller the shadow; at this height it has the least scale
    f32 m_fLeastScale = 0.3f;
    f32 m_fMaxDistance = 45.0f; // from the camera
    f32 m_fFadeDistance = 30.0f;
    CKColour m_Colour = {0, 0, 0, 130};
    f32 m_fColourSpeed = 3.0f; // 1: from nothing to full in a second
    f32 m_fNormalSpeed = 3.0f; // per second; with m_bSmoothNormal
    u8 m_ui8Kind = 0;          // 0 comes first when there are too few; 1 waits
    u8 m_ui8Cell = 0;          // of the service's texture
    bool m_bAlways = false;    // also far away, and when the caster itself is out of sight
    bool m_bSmoothNormal = false;
};
