#pragma once

// Something to do in a level. It may be to free the birds of a cluster: then it is done when all of them are out.

#include "engine/CKGameModule.h"

class CKQ4GameBirdCluster;

class CKQ4GameModule : public CKClass<CKQ4GameModule, CKGameModule, 12, 339>
{
public:
    bool IsDone() const override;
    void ApplySecondValues() override;

    CKQ4GameBirdCluster* m_pBirdCluster = nullptr;

protected:
    void TransferData(CKBodyIo& a_rIo) override;
    void ResetData() override;
};
