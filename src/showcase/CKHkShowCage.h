#pragma once

// A wicker cage with a lark in it. A blow opens it for good: the level's zone of birds remembers that.
//
// Its node hangs from nothing that comes and goes, and the cage hangs from its node.

#include "core/CKMath.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CKBoundingVolumeBase;
class CKExplosionFxData;
class CKHkShowLark;
class CKLocTextAccessor;
class CKQ4GameBirdZone;
class CKSekens;

class CKHkShowCage : public CKClass<CKHkShowCage, CKHkMecaBase, 2, 440>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void OnLevelStart() override;
    void Update(const CKTimer& a_rTimer) override;

    bool IsOpen() const { return m_bOpen; }

    CNode* m_pDoor = nullptr; // hangs from the cage, and turns on its upright edge
    CKBoundingVolumeBase* m_pBody = nullptr;
    CKVector3 m_vFloor; // where the lark stands
    CKHkShowLark* m_pLark = nullptr;
    CKQ4GameBirdZone* m_pZone = nullptr;
    u32 m_ui32Number = 0;                   // among the cages of its zone
    CKExplosionFxData* m_pBlowFx = nullptr; // when it opens
    CKLocTextAccessor* m_pPrompt = nullptr; // for whoever stands before it
    CKSekens* m_pNews = nullptr;            // said when half of all larks are free, and when all are

private:
    bool IsLarkCaged() const;
    void SetOpen(bool a_bOpen); // at once
    void FeelBlows();
    void Open(const CKVector3& a_vFrom, const CKVector3& a_vWhere);
    void OfferItself(f32 a_fFrameTime);
    void Pose();

    bool m_bOpen = false;
    f32 m_fTime = 0.0f;
    f32 m_fOpened = 0.0f; // seconds ago
    f32 m_fStruck = 0.0f; // until the blow of somebody beside it lands; 0: there is none
    CKVector3 m_vStriker;
    CKVector3 m_vSwingAxis; // of the blow
    CKMatrix m_Rest;
};
