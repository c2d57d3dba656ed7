#pragma once

// The balls that a machine lends out, with the signs that it shows. Every machine has a pool of its own.

#include "core/CKMath.h"
#include "mechanisms/CKMecaCpntBase.h"

#include <vector>

class CKHkHeroBall;
class CKInputIconFxData;
class CKLocTextAccessor;
class CNode;
class CParticlesNodeFx;

class CKHeroBallSpawnerCpnt : public CKClass<CKHeroBallSpawnerCpnt, CKMecaCpntBase, 6, 30>
{
public:
    struct Life // of a ball that is lent
    {
        f32 m_fSeconds = 0.0f; // 0: for ever
        f32 m_fStartRadius = 0.45f;
        f32 m_fEndRadius = 0.45f;
        f32 m_fLiveRadius = 0.45f;
        bool m_bStartsWithFirstHero = false;
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void UnloadCpntData() override { m_ppBalls.clear(); }

    void HideBalls();
    // Carried, and not to be taken by heroes yet. Null when all are in play.
    CKHkHeroBall* TakeBall(const CKVector3& a_vPosition, const Life& a_rLife);
    bool HasFreeBall() const;
    bool PopFarthest(const CKVector3& a_vFrom); // unless it is near, carried or played with
    void ShowReleaseFx(const CKVector3& a_vPosition);

    std::vector<CKHkHeroBall*> m_ppBalls;
    CNode* m_pReleaseFx = nullptr;
    CParticlesNodeFx* m_pPointFx = nullptr; // over a machine that is ready
    CKInputIconFxData* m_pIconFxData = nullptr;
    CKLocTextAccessor* m_pPrompt = nullptr;
};
