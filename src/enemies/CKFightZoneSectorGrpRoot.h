#pragma once

// The fight zones of a sector: they are switched on and off with it.

#include "engine/CKGrpBase.h"

class CKFightZoneSectorGrpRoot : public CKClass<CKFightZoneSectorGrpRoot, CKGrpTreeBase, 4, 100>
{
public:
    CKFightZoneSectorGrpRoot();

    void OnLevelRestart() override;
    void Activate() override { SwitchZones(true); }
    void Deactivate() override { SwitchZones(false); }
    void OnHold() override { HoldZones(true); }
    void OnRelease() override { HoldZones(false); }

private:
    void SwitchZones(bool a_bOn);
    void HoldZones(bool a_bHeld);
};
