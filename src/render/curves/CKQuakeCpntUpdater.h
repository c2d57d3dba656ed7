#pragma once

// Plays a shake for somebody.

#include "render/curves/CKQuakeCpnt.h"
#include "render/curves/CKSinCurve2DCpnt.h"

class CSGMovable;

class CKQuakeCpntUpdater : public CKClass<CKQuakeCpntUpdater, CKCpntBase, 6, 38>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;

    // Nothing happens without a quake.
    void Start();
    void Stop();
    void Evaluate(CKQuakeChannels& a_rafChannels, f32 a_fTimeStep, f32 a_fFactor);

    // The channels as a transform, along the axes of the basis; null: the world's.
    static void ApplyToMatrix(const CKQuakeChannels& a_afChannels, CKMatrix& a_rMatrix, const CKMatrix* a_pBasis);
    static void ApplyToNode(const CKQuakeChannels& a_afChannels, CSGMovable& a_rNode, const CKMatrix* a_pBasis);

    CKQuakeCpnt* m_pQuake = nullptr;
    bool m_bActive = false;
    f32 m_fTime = 0.0f;
    std::vector<CKSinCurveState> m_aCurveStates; // by entry of the quake
};
