#pragma once

// What a contest gives back when it ends: its own view, and slow motion.

#include "core/CKMath.h"

class CKBaseObject;
class CKCamera;

class CKContestView
{
public:
    // Beside somebody who runs up to a line: it goes along, looks ahead of him, and sways from one side to the other.
    struct RunUp
    {
        CKVector3 m_vEye; // at first
        CKVector3 m_vDirection;
        f32 m_fFollows = 0.0f;   // metres
        f32 m_fLeadStart = 0.0f; // ahead of him
        f32 m_fLeadLine = 0.0f;
        f32 m_fHeight = 0.0f;
        f32 m_fRoll = 0.0f; // degrees
    };

    explicit CKContestView(CKBaseObject& a_rContest) : m_rContest(a_rContest) {}

    // In every frame. Without a cut it glides there.
    void Show(const CKVector3& a_vEye, const CKVector3& a_vTarget, f32 a_fRoll = 0.0f, bool a_bCut = false);
    void ShowRunUp(const RunUp& a_rRunUp, const CKVector3& a_vRunner, f32 a_fShare, f32 a_fStep); // of the way; metres
    bool IsThere() const; // where it was last to be
    void Stay() { Show(m_vEye, m_vTarget, m_fRoll); }
    void SetFieldOfView(f32 a_fDegrees); // until it is reset, or given back
    void ResetFieldOfView();
    void GiveBack();

    CKCamera* m_pCamera = nullptr; // from the level's file
    f32 m_fBlendTime = 0.0f;       // from what was shown before; seconds

private:
    void KeepHeroesApart(bool a_bOn) const;

    CKBaseObject& m_rContest;
    bool m_bShown = false;
    f32 m_fFieldOfView = 0.0f; // the level's, while there is another one
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    f32 m_fRoll = 0.0f;
};

class CKSlowMotion
{
public:
    void Begin(f32 a_fScale); // of game time; 0 stands still
    void End();

private:
    bool m_bOn = false;
};
