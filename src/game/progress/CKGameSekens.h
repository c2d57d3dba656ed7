#pragma once

// Whether a speech sequence of a level has been played.

#include "engine/CKGameDataItemBase.h"

class CKSekens;

class CKGameSekens : public CKClass<CKGameSekens, CKGameDataItemBase, 12, 321>
{
public:
    bool IsItemOf(const CKBaseObject* a_pObject) const override;
    void ApplyData() override;

    CKSekens* m_pSekens = nullptr; // while its level is loaded

protected:
    void TransferLevelData(CKBodyIo& a_rIo) override;
    void ReleaseLevelData() override { m_pSekens = nullptr; }
};
