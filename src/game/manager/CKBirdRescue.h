#pragma once

// What is seen when the last birds are free: the camera looks there, and a film may follow. For a cluster, nobody can
// hurt the heroes meanwhile, and they don't move.

#include "core/CKTypes.h"

class CKCameraBeacon;
class CKQ4GameBirdCluster;
class CKQ4GameManager;
class CKTimer;

class CKBirdRescue
{
public:
    void Begin(CKQ4GameManager& a_rGame, CKCameraBeacon* a_pBeacon, CKQ4GameBirdCluster* a_pCluster); // may be null
    void Update(CKQ4GameManager& a_rGame, const CKTimer& a_rTimer);
    void End(CKQ4GameManager& a_rGame); // gives back heroes and view
    bool IsRunning() const { return m_bRunning; }

private:
    void LookAway();
    void HoldHeroes(CKQ4GameManager& a_rGame, bool a_bHold) const;

    bool m_bRunning = false;
    bool m_bAnnounced = false;
    f32 m_fTime = 0.0f; // left, in seconds
    CKCameraBeacon* m_pBeacon = nullptr;
    CKQ4GameBirdCluster* m_pCluster = nullptr;
};
