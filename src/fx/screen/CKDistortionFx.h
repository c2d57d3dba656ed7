#pragma once

// The picture ripples around its middle or around a thing. There is one distortion: whoever asks last has it.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CDistortionScreenData;
class CDistortionScreenFx;
class CSGMovable;

class CKDistortionFxData : public CKClass<CKDistortionFxData, CKFxDataBase, 12, 229>
{
public:
    static constexpr u16 k_MsgStopAny = 0x1B03; // whoever has begun it

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays, too

    CDistortionScreenData* m_pScreenData = nullptr;
};

class CKDistortionNodeFx : public CKClass<CKDistortionNodeFx, CKNodeFxBase, 12, 227>
{
public:
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void SetTarget(CSGMovable* a_pTarget, const CKBaseObject* a_pOwner); // null: the middle

private:
    const CKDistortionFxData& GetData() const { return static_cast<const CKDistortionFxData&>(*m_pFxData); }
    CDistortionScreenFx* GetOwnPass() const; // null when it is over, or somebody else has it
};
