#pragma once

// What a contest gives back when it ends: its own view, and slow motion.

#include "core/CKMath.h"

class CKBaseObject;
class CKCamera;

class CKContestView
{
public:
    explicit CKContestView(CKBaseObject& a_rContest) : m_rContest(a_rContest) {}

    void Show(const CKVector3& a_vEye, const CKVector3& a_vTarget); // in every frame
    void GiveBack();

    CKCamera* m_pCamera = nullptr; // from the level's file

private:
    CKBaseObject& m_rContest;
    bool m_bShown = false;
};

class CKSlowMotion
{
public:
    void Begin(f32 a_fScale); // of game time; 0 stands still
    void End();

private:
    bool m_bOn = false;
};
