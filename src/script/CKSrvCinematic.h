#pragma once

// Runs the cinematic scenes of a level, and has what they share: bars and fade, and who hears of them.

#include "render/CKSrvCinematicBase.h"
#include "script/cinematics/CKLetterbox.h"
#include "script/cinematics/CKSceneClaims.h"

#include <vector>

class CKCinematicNodeBase;
class CKCinematicScene;
class CKPlayVideoCinematicBloc;

class CKSrvCinematic : public CKClass<CKSrvCinematic, CKSrvCinematicBase, 1, 4>
{
public:
    // Messages to the listeners, with the scene.
    enum Notice : u16
    {
        k_Starts = 0x500,
        k_FreesActors = 0x501,
        k_IsOver = 0x502,
    };

    CKSrvCinematic();
    ~CKSrvCinematic() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;

    void OnLevelStart() override;
    void OnRestartBegin() override;
    void OnStopBegin() override { EndAll(); }
    void OnLevelStop() override { m_pPlayingVideoBloc = nullptr; }
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Freeze() override;
    void Unfreeze() override;
    void Update(const CKTimer& a_rTimer) override;

    bool StartScene(CKCinematicScene* a_pScene); // false: it doesn't play
    // By a link. One that runs already goes on, a gate counts.
    void StartNode(CKCinematicNodeBase& a_rNode);
    void StopNode(CKCinematicNodeBase& a_rNode);
    void NotifyListeners(CKCinematicScene& a_rScene, Notice a_eNotice);
    void CompleteEndTransitions();
    bool HidesHud() const; // a scene plays that wants the picture for itself

    void ForgetVideo() override { m_pPlayingVideoBloc = nullptr; }
    bool ConfirmVideoSkip(CKVideoPlayerBase& a_rPlayer) const override;
    void SkipVideo() override;
    void UpdatePlayingVideo() override;

    std::vector<CKCinematicScene*> m_apScenes;
    std::vector<CKBaseObject*> m_apListeners;
    CKSceneClaims m_Claims;
    CKLetterbox m_Letterbox;
    CKLetterbox::Look m_KeptLook;                            // of a scene that is over, until the next one starts
    const CKCinematicScene* m_pBarKeeper = nullptr;          // whose bars they are, also while it still ends
    CKPlayVideoCinematicBloc* m_pPlayingVideoBloc = nullptr; // has started the film on the screen
    bool m_bResolvingConflict = false;                       // steps are being stopped for another one's sake

private:
    void EndAll();
    template <class Function>
    void FollowLink(CKCinematicNodeBase& a_rNode, Function a_Function);

    u32 m_ui32ChainDepth = 0;
    u32 m_ui32ChainLength = 0; // steps that start and stop each other at this moment
    bool m_bComplained = false;
};
