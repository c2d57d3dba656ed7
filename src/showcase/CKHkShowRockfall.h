#pragma once

// While somebody whom a player drives is in its area, the ground trembles now and then, and rocks come down around him.
// Dust and growing shadows tell where, in time to get away.

#include "core/CKMath.h"
#include "engine/CKHkBase.h"
#include "fx/shadow/CKShadowCasterInfo.h"

#include <random>
#include <vector>

class CKExplosionFxData;
class CKGameModule;
class CKGrpHeroBase;
class CKQuakeCameraLauncher;
class CKShadowCpnt;

class CKHkShowRockfall : public CKClass<CKHkShowRockfall, CKHkBase, 2, 462>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // who is hit asks how hard
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void OnLevelStop() override;
    void Update(const CKTimer& a_rTimer) override;

    CKBox m_Area;
    f32 m_fPause = 8.0f; // seconds between two tremors
    std::vector<CNode*> m_apRocks;
    CKShadowCpnt* m_pShadow = nullptr;
    CKExplosionFxData* m_pDust = nullptr;  // where a rock comes loose
    CKExplosionFxData* m_pCrash = nullptr; // where it lands
    CKQuakeCameraLauncher* m_pTremor = nullptr;
    CKGameModule* m_pTask = nullptr; // once it is done, the ground is calm

private:
    struct Rock
    {
        CKVector3 m_vGoal;   // on the ground
        f32 m_fTime = -1.0f; // since it has come loose; below 0: it hasn't
        CKShadowCasterInfo m_Shadow;
    };

    void Tremble(const CKGrpHeroBase& a_rTeam);
    void Loosen(u32 a_ui32Rock, const CKVector3& a_vAbove);
    void Fall(u32 a_ui32Rock, const CKGrpHeroBase& a_rTeam, f32 a_fFrameTime);
    void Land(u32 a_ui32Rock, const CKGrpHeroBase& a_rTeam);
    void Clear();
    void Show(CKExplosionFxData* a_pEffect, const CKVector3& a_vPoint);

    std::vector<Rock> m_aRocks; // the shadow service knows their places
    std::minstd_rand m_Random{5};
    CKVector3 m_vLanded; // the last one
    f32 m_fWait = 0.0f;
};
