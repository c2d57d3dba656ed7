#pragma once

// Plays a sound of its scene, from where its actor is.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKSound;

class CKPlaySoundCinematicBloc : public CKClass<CKPlaySoundCinematicBloc, CKCinematicBlocBase, 8, 28>
{
public:
    enum Flag : u32
    {
        k_Loop = 1 << 7, // until it is stopped
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    i32 m_i32Sound = -1; // in the scene's list
    f32 m_fVolume = 1.0f;
    f32 m_fPitch = 1.0f;

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    CKSound* GetSound() const;
};
