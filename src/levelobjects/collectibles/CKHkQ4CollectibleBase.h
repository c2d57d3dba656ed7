#pragma once

// Base of the things that a collectible group puts where beacons are, as the view turns there. What lasts of such a
// thing is kept with its beacon, never here.
//
// An idle one is hidden and switched off, and nobody finds it among the mechanisms.

#include "mechanisms/CKHkMecaBase.h"
#include "world/CKBeaconRef.h"

class CKGrpQ4CollectibleBase;

class CKHkQ4CollectibleBase : public CKClass<CKHkQ4CollectibleBase, CKHkMecaBase, 2, 267>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override {}
    void Deactivate() override {}
    void OnLevelStart() override;
    void OnBirth() override;
    void OnDeath() override; // may come twice

    // Whether the group may take it back, now that its beacon isn't wanted any more.
    virtual bool IsReleasable() const { return true; }

    CKBeaconRef m_Beacon; // that it stands for; none while it is idle
    CKGrpQ4CollectibleBase* m_pGroup = nullptr;
};
