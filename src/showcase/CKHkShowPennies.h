#pragma once

// Pennies that turn where they lie, for any hero whom somebody drives. Switched off, all of them are taken.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKSoundList;

class CKHkShowPennies : public CKClass<CKHkShowPennies, CKHkMecaBase, 2, 438>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void SetEnabled(bool a_bEnabled) override;
    void Update(const CKTimer& a_rTimer) override;

    std::vector<CNode*> m_apPennies; // hang from the scene's root
    CKSoundList* m_pSounds = nullptr;
    CKEventList m_AllTakenEvents;

private:
    void Take(CNode& a_rPenny, u8 a_ui8Player);

    f32 m_fTurn = 0.0f; // degrees
};
