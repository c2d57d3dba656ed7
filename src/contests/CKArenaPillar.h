#pragma once

// A pillar with a target on it. Now and then it comes up at one of eight places, where everybody sees it, stands for a
// while and sinks again.

#include "core/CKMath.h"

#include <array>

class CCollisionMeshBase;
class CKBodyIo;
class CKHkEnemyTarget;
class CNode;

class CKArenaPillar
{
public:
    void Assemble() const; // its parts hang from the node that moves
    void Reset();          // it waits below
    void Hide();
    void Advance(f32 a_fSeconds);
    void Sink(); // at once, wherever it is: its target was hit
    bool IsThere() const { return m_ePhase != Phase::Waiting; }
    CKVector3 GetTargetPoint() const;

    // --- From the level's file
    CKHkEnemyTarget* m_pTarget = nullptr; // none: no pillar
    CCollisionMeshBase* m_pMesh = nullptr;
    CNode* m_pNode = nullptr;
    CNode* m_pShaft = nullptr;
    std::array<CKVector3, 8> m_avPlaces;
    f32 m_fDelay = 10.0f;
    f32 m_fDelaySpread = 3.0f;
    f32 m_fStandTime = 12.0f;
    CKVector3 m_vCentre; // of the arena, which it faces; at the height where it stands
    f32 m_fMoveTime = 1.0f;
    f32 m_fTravel = 3.0f;

private:
    enum class Phase : u8
    {
        Waiting,
        Rising,
        Standing,
        Sinking,
    };

    void Rise();
    void GoDown();
    CKVector3 FindPlace() const;
    void ShowAt(f32 a_fUp); // 0 below to 1
    void SetThere(bool a_bThere) const;

    Phase m_ePhase = Phase::Waiting;
    f32 m_fLeft = 0.0f; // seconds of the phase
    CKVector3 m_vPlace;
};
