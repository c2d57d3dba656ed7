#pragma once

// The light of a lantern at somebody's belt. Nothing of it is seen by day.

#include "render/CGraphicSubManagerBase.h"

class CKHkBase;

class CShowLantern : public CKClass<CShowLantern, CGraphicSubManagerBase, 13, 411>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;
    void Draw(const CKTimer& a_rTimer) override;
    void ComputeSortKey() override;

    CKHkBase* m_pBearer = nullptr;

private:
    CKSphere GetReach() const;
};
