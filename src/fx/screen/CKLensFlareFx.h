#pragma once

// A light that dazzles: spots of light across the picture. There is one flare: whoever asks last has it.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"

class CLensFlareData;
class CLensFlareFx;

class CKLensFlareFxData : public CKClass<CKLensFlareFxData, CKFxDataBase, 12, 212>
{
public:
    static constexpr u16 k_MsgPlayAt = 0x1B91; // with a CKMarkerBeacon

    void TransferBody(CKBodyIo& a_rIo) override;
    CKFullClassId GetNodeFxClassId() const override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // plays and stops, too

    CLensFlareData* m_pFlare = nullptr;
};

class CKLensFlareNodeFx : public CKClass<CKLensFlareNodeFx, CKNodeFxBase, 12, 220>
{
public:
    void Prepare() override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;
    void OnReleased() override { Stop(); }

private:
    CLensFlareFx* GetOwnPass() const; // null when somebody else has it
};
