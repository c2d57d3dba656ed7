#pragma once

// Where the enemies of one type wait until a squad needs them. Who has come back last is the next to go.

#include "engine/CKGrpBase.h"

#include <vector>

class CKQ4EnemyCpnt;

class CKGrpPoolSquad : public CKClass<CKGrpPoolSquad, CKGrpTreeBase, 4, 44>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    std::vector<CKQ4EnemyCpnt*> m_apTuningComponents; // the zone says which one they get
    u8 m_ui8PoolFlag = 0;                             // only stored
};
