#pragma once

// Lightning strikes from one beacon to another, once or again and again.

#include "fx/effects/CKLightningObjectFx.h"
#include "script/cinematics/CKCinematicBlocBase.h"
#include "world/CKBeaconRef.h"

class CKLightningCinematicBloc : public CKClass<CKLightningCinematicBloc, CKCinematicBlocBase, 8, 27>
{
public:
    enum LightningFlag : u32 // in m_ui32Flags
    {
        k_Repeats = 1 << 7, // as soon as a bolt is over, for the repeat time
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    CKBeaconRef m_From;
    CKBeaconRef m_To;
    CKLightningObjectFxData m_Looks;
    f32 m_fRepeatTime = 0.0f;

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    void Strike();

    CKLightningObjectNodeFx* m_pBolt = nullptr;
    f32 m_fRemaining = 0.0f; // of the repeat time
};
