#pragma once

// A room of the path graph. Its box holds its grid and the headroom above it, and reaches a little into the floor.

#include "world/CKPFArea.h"
#include "world/CKPFGraphElement.h"

class CKPFGraphNode : public CKClass<CKPFGraphNode, CKPFGraphElement, 12, 600>
{
public:
    static constexpr f32 k_fBelowFloor = 0.5f;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    bool Contains(const CKVector3& a_vPoint) const;
    CKVector3 GetCellCentre(CKPFCell a_Cell) const; // at the height of the lowest floor

    CKPFArea m_Area;
};
