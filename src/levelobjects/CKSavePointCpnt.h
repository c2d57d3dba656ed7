#pragma once

// What shines and glitters about a save point, and where nobody finds a way through it.

#include "core/CKMath.h"
#include "mechanisms/CKMecaCpntBase.h"

class CParticlesNodeFx;

class CKSavePointCpnt : public CKClass<CKSavePointCpnt, CKMecaCpntBase, 6, 12>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void SetMarkPosition(const CKVector3& a_vPoint) const;
    void StartMark() const;                            // once, as it opens
    void AddSeatMark(const CKVector3& a_vPoint) const; // in every frame in which somebody may sit down there
    void SetOpenNodePosition(const CKVector3& a_vPoint) const;
    void ShowOpenNode(bool a_bOn) const;

    CParticlesNodeFx* m_pMarkNode = nullptr;
    CParticlesNodeFx* m_pSeatMarks = nullptr;
    CParticlesNodeFx* m_pOpenNode = nullptr;
    f32 m_fMarkHeight = 0.0f; // above the save point
    // From its place, along the world's axes.
    f32 m_fBlockMinX = 0.0f;
    f32 m_fBlockMaxX = 0.0f;
    f32 m_fBlockMinZ = 0.0f;
    f32 m_fBlockMaxZ = 0.0f;
};
