#pragma once

// Knows the level's spawn pools, and follows those who push their copies aside.

#include "core/CKMath.h"
#include "render/CGraphicSubManagerBase.h"

#include <vector>

class CKSpawnPool;
class CSGMovable;

struct CSpawnToucher
{
    CSGMovable* m_pObject = nullptr;
    CKVector3 m_vPreviousPosition = {};
    CKVector3 m_vPushDirection = {}; // where it went in the last picture; zero when it stood
};

class CSpawnManager : public CKClass<CSpawnManager, CGraphicSubManagerBase, 13, 46>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    bool IsActive() override;
    void QueueForRender(const CRenderView& a_rView, f32 a_fMaxDistanceSq) override; // only follows the touchers

    void OnSectorLoadedEarly(u32 a_ui32Sector);
    void OnLevelStop();

    std::vector<CKSpawnPool*> m_apPools;
    std::vector<CSpawnToucher> m_aTouchers;

private:
    static constexpr u32 k_ui32FirstFrame = 1 << 8; // in the render flags: nobody has a previous position
};
