#pragma once

// Runs the cinematic scenes of a level.

#include "core/CKBaseObject.h"

class CKCinematicScene;
class CKVideoPlayerBase;

class CKSrvCinematic : public CKClass<CKSrvCinematic, CKSrvBase, 1, 4>
{
public:
    CKSrvCinematic();
    ~CKSrvCinematic() override;

    void OnLevelStop() override { m_pPlayingVideoBloc = nullptr; }

    void StartScene(CKCinematicScene* a_pScene) {}
    bool HidesHud() const { return false; } // a scene plays that wants the picture for itself

    // The world is frozen while a cinematic film plays, so its player calls these.
    bool ConfirmVideoSkip(CKVideoPlayerBase& a_rPlayer) const;
    void SkipVideo(CKVideoPlayerBase& a_rPlayer) { m_pPlayingVideoBloc = nullptr; }
    void UpdatePlayingVideo(CKVideoPlayerBase& a_rPlayer) {}

    CKBaseObject* m_pPlayingVideoBloc = nullptr; // has started the film on the screen, and lets it be skipped
};
