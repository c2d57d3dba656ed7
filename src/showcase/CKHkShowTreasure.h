#pragma once

// Something precious that turns and sways until a hero touches it. Then he has it for good: switched off, it is gone.
//
// Its node hangs from nothing that comes and goes.

#include "core/CKMath.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKGameModule;
class CKLocText;
class CKSound;

class CKHkShowTreasure : public CKClass<CKHkShowTreasure, CKHkMecaBase, 2, 410>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void SetEnabled(bool a_bEnabled) override; // at once
    void Activate() override;
    void Update(const CKTimer& a_rTimer) override;

    CKLocText* m_pNotice = nullptr;        // what it is
    std::vector<CKGameModule*> m_apSeries; // one of these is done with it; the notice counts them
    CKSound* m_pSound = nullptr;
    CKEventList m_TakenEvents;

private:
    bool IsTouched() const;
    void Take();
    void ShowNotice() const;
    void Pose();

    bool m_bThere = true;
    f32 m_fTime = 0.0f;  // of its swaying
    f32 m_fTaken = 0.0f; // 1: it has flown away
    CKMatrix m_Rest;
};
