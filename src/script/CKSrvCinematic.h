#pragma once

// Runs the cinematic scenes of a level, and has what they share: bars and fade, and who hears of them.

#include "core/CKBaseObject.h"
#include "core/CKMath.h"

#include <vector>

class CBillboard2d;
class CKCinematicNodeBase;
class CKCinematicScene;
class CKPlayVideoCinematicBloc;
class CKVideoPlayerBase;

class CKSrvCinematic : public CKClass<CKSrvCinematic, CKSrvBase, 1, 4>
{
public:
    CKSrvCinematic();
    ~CKSrvCinematic() override;

    void OnLevelStop() override { m_pPlayingVideoBloc = nullptr; }

    void StartScene(CKCinematicScene* a_pScene) {}
    void StartNode(CKCinematicNodeBase& a_rNode); // by a link: one that runs already goes on, a gate counts
    bool HidesHud() const { return false; }       // a scene plays that wants the picture for itself

    // The world is frozen while a cinematic film plays, so its player calls these.
    bool ConfirmVideoSkip(CKVideoPlayerBase& a_rPlayer) const;
    void SkipVideo(CKVideoPlayerBase& a_rPlayer) { m_pPlayingVideoBloc = nullptr; }
    void UpdatePlayingVideo(CKVideoPlayerBase& a_rPlayer) {}

    std::vector<CKCinematicScene*> m_apScenes;
    std::vector<CKBaseObject*> m_apListeners;
    CKPlayVideoCinematicBloc* m_pPlayingVideoBloc = nullptr; // has started the film on the screen
    bool m_bResolvingConflict = false;                       // steps are being stopped for another one's sake
};
