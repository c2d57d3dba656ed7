#pragma once

// What showers share: the kind of what falls, the shadows that warn, and how the landing is felt.

#include "core/CKMath.h"
#include "mechanisms/CKMecaCpntBase.h"

#include <vector>

class CKProjectileAccessor;
class CKQuakeCameraLauncher;
class CKShadowCpnt;
class CKVibrationData;
class CNode;
struct CKProjectileLaunch;
struct CKShadowCasterInfo;

class CKScrapShowerCpnt : public CKClass<CKScrapShowerCpnt, CKMecaCpntBase, 6, 23>
{
public:
    static constexpr i32 k_i32None = -1;

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    void Launch(const CKProjectileLaunch& a_rLaunch, const CKVector3& a_vTarget) const;
    // Answers its number, or none.
    i32 TakeShadow(CNode& a_rNode, CKShadowCasterInfo& a_rRecord);
    void ReleaseShadow(i32 a_i32Shadow, CKShadowCasterInfo& a_rRecord);
    void SetShadowSize(i32 a_i32Shadow, f32 a_fSize);
    void ShakeIfNear(f32 a_fDistance) const;

    struct Shadow
    {
        CKShadowCpnt* m_pLook = nullptr;
        bool m_bTaken = false;
    };
    CKProjectileAccessor* m_pProjectiles = nullptr;
    std::vector<Shadow> m_aShadows;
    CKQuakeCameraLauncher* m_pQuake = nullptr;
    f32 m_fQuakeChance = 100.0f; // percent
    f32 m_fQuakeRadius = 10.0f;
    CKVibrationData* m_pVibration = nullptr;
};
