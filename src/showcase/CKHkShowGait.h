#pragma once

// Plays the clip that fits how fast its animated node is moved, by whomever, and fades from one to the next. The legs
// keep pace with the ground. Standing, the figure waves now and then. It casts a shadow.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCasterInfo.h"

class CAnimatedNode;
class CAnimationDictionary;
class CKShadowCpnt;

class CKHkShowGait : public CKClass<CKHkShowGait, CKHkBase, 2, 360>
{
public:
    enum Move : u8 // the rows of the dictionary
    {
        k_Idle,
        k_Wave,
        k_Walk,
        k_Run,
        k_MoveCount,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Deactivate() override;
    void OnRelease() override; // from a scene, which has moved it
    void Update(const CKTimer& a_rTimer) override;
    CKShadowCasterInfo* GetComponent(CKFullClassId a_FullId) override;

    CAnimationDictionary* m_pClips = nullptr;
    CKShadowCpnt* m_pShadow = nullptr;
    f32 m_fWalkStride = 1.0f; // metres that one round of the clip covers
    f32 m_fRunStride = 2.0f;

    Move m_eMove = k_Idle;

private:
    static bool IsGait(Move a_eMove) { return a_eMove >= k_Walk; }
    Move ChooseMove(const CAnimatedNode& a_rFigure) const;
    void StandAt(const CKVector3& a_vPlace);
    void FadeTo(CAnimatedNode& a_rFigure, Move a_eMove);

    CKShadowCasterInfo m_ShadowInfo;
    CKVector3 m_vLastPlace;
    f32 m_fSpeed = 0.0f;     // smoothed
    f32 m_fUntilWave = 0.0f; // seconds of standing
};
