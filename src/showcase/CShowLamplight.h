#pragma once

// The light that lamps throw on what stands around them. It brightens what has been drawn there, so it keeps its
// pictures and colours. Nothing of it is drawn by day.

#include "showcase/CShowObstacles.h"

class CShowLamplight : public CKClass<CShowLamplight, CShowObstacles, 10, 411>
{
public:
    static void Prepare(CGeometry& a_rLight, bool a_bCarried = false); // a new one with its mesh

    void TransferBody(CKBodyIo& a_rIo) override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override;

    static inline f32 s_fEvening = 0.0f; // of all: 0 by day, 1 when the lamps are lit

    bool m_bCarried = false; // it shines on what others light, too

protected:
    void DrawAtomic() override;
};
