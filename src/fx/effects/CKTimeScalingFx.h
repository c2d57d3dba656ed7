#pragma once

// Slow motion: the game's time runs along a curve, for as long as the data say in real seconds. All share one player.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "render/curves/CKKeyArray.h"

class CKTimeScalingFxData : public CKClass<CKTimeScalingFxData, CKFxDataBase, 12, 153>
{
public:
    enum TimeFlag : u8
    {
        k_EndsByItself = 1 << 0, // else the last speed stays until somebody stops it
    };

    void Unload() override { m_Speed.m_aKeys.clear(); }
    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    bool IsSingleInstance() const override { return true; }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays and stops

    f32 GetSpeed(f32 a_fTime) const; // 1: as usual, also outside of the curve

    u8 m_ui8TimeFlags = k_EndsByItself;
    f32 m_fDuration = 0.7f;
    CKKeyArray m_Speed = {{{0.0f, 1.0f}, {0.05f, 0.25f}, {0.45f, 0.25f}, {0.7f, 1.0f}}};
};

class CKTimeScalingNodeFx : public CKClass<CKTimeScalingNodeFx, CKNodeFxBase, 12, 159>
{
public:
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void StopIfAttached(const CKFxDataBase& a_rFxData, const CKBaseObject& a_rOwner);

private:
    f32 m_fTime = 0.0f;
    f32 m_fSpeed = 1.0f; // that it has given the clock
};
