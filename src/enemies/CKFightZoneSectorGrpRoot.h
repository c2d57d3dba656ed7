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
    void OnHold() override;

private:
    void SwitchZones(bool a_bOn);
};
