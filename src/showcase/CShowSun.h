#pragma once

// Keeps a sun's flare in the sky, however far one goes, and out of the picture while hills or walls hide it. It comes
// before the effect in the renderer's list, which then finds the light where this picture's camera sees it.

#include "core/CKMath.h"
#include "render/CGraphicSubManagerBase.h"

class CLensFlareData;
class CLensFlareFx;

class CShowSun : public CKClass<CShowSun, CGraphicSubManagerBase, 13, 412>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;

    CLensFlareFx* m_pEffect = nullptr;
    CLensFlareData* m_pFlare = nullptr;
    CKVector3 m_vToSun; // of length 1
};
