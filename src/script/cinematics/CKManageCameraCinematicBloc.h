#pragma once

// Shows the scene through a camera, which looks at its actor or at a node.

#include "script/cinematics/CKCinematicBlocBase.h"

class CKCameraTrackBase;

class CKManageCameraCinematicBloc : public CKClass<CKManageCameraCinematicBloc, CKCinematicBlocBase, 8, 23>
{
public:
    enum Flag : u32 // with neither, it lasts until it is stopped. The view stays in any case
    {
        k_EndsWithTime = 1 << 7,
        k_EndsWithTrack = 1 << 8, // when the camera has flown to the end of its path
    };

    void TransferBody(CKBodyIo& a_rIo) override;

    CKCameraTrackBase* m_pCamera = nullptr; // null: only what it looks at changes
    f32 m_fCameraBlendTime = 0.0f;          // seconds from the last camera to this one; 0 is a cut
    bool m_bLinearBlend = false;
    CNode* m_pTarget = nullptr; // without an actor
    f32 m_fDuration = 0.0f;     // seconds, whatever the speed of the game

protected:
    void OnStart() override;
    void OnUpdate(const CKTimer& a_rTimer) override;
    void OnEnd(End a_eEnd) override;

private:
    void TakeView();
    bool IsTrackOver() const;

    bool m_bTaken = false;
    f32 m_fTimeLeft = 0.0f;
};
