#pragma once

// Draws a hanging body up to where it was at first, and lets it go, while somebody stands on its plate.

#include "showcase/CKHkShowPlate.h"

class CKPxBody;
class CKPxJoint;

class CKHkShowSwing : public CKClass<CKHkShowSwing, CKHkShowPlate, 2, 465>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    CKPxBody* m_pBody = nullptr;
    CKPxJoint* m_pJoint = nullptr;
    CKMatrix m_Start;

protected:
    void Begin() override;
};
