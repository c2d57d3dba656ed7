#pragma once

// Points something out while the camera's target stands on a plate: the nearest of some things. It gets a button to
// press, a cursor, or it burns.

#include "showcase/CKHkShowPlate.h"

#include <vector>

class CKFxBase;
class CKFxDataBase;
class CNode;

class CKHkShowSign : public CKClass<CKHkShowSign, CKHkShowPlate, 2, 393>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override;
    void OnLevelStop() override { OnLevelRestart(); }

    CKFxDataBase* m_pFxData = nullptr;
    std::vector<CNode*> m_apThings;

protected:
    void Begin() override;
    void Continue(const CKTimer& a_rTimer) override;
    void End() override;

private:
    CNode* FindNearest() const;

    CKFxBase* m_pSign = nullptr;
    const CNode* m_pShown = nullptr; // the thing
    CKVector3 m_vPlace;              // where it was
};
