#pragma once

// What a towed car's rope shows where it is stretched.

#include "core/CKMath.h"
#include "mechanisms/CKMecaCpntBase.h"

class CParticlesNodeFx;

class CKTelepherTowedCpnt : public CKClass<CKTelepherTowedCpnt, CKMecaCpntBase, 6, 65>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AddTrailPoint(const CKVector3& a_vPoint) const; // in every frame in which it is stretched

    CParticlesNodeFx* m_pParticles = nullptr;
};
