#pragma once

// A way to a place where there is something to do: where ways part, the view takes this one until it is done.

#include "camera/CKCameraWay.h"

class CKGameModule;

class CKCameraTaskWay : public CKClass<CKCameraTaskWay, CKCameraWay, 12, 253>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    bool IsOver() const; // it leads nobody any more
    // For somebody at this place, who is led there and not back.
    bool IsWanted(const CKVector3& a_vPlace, const Lead& a_rLead) const;

    CKGameModule* m_pTask = nullptr;            // at its last point
    std::vector<CKGameModule*> m_apTasksBefore; // all of them are to be done
};
