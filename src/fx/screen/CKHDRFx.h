#pragma once

// Makes the world glow. Whoever wants a look pushes it on top of the others and removes it later; a level may have one
// of its own below them. What is shown blends from one look to the next.

#include "fx/CKFxDataBase.h"
#include "fx/CKNodeFxBase.h"
#include "render/curves/CKColorBlend.h"

#include <vector>

class CHDRData;

class CKHDRFxData : public CKClass<CKHDRFxData, CKFxDataBase, 12, 60>
{
public:
    // To the data, with the seconds that the change takes. k_MsgPlay makes them the level's own look.
    enum LookMessage : u16
    {
        k_MsgClear = 0x1B01, // no looks at all; with intensity per second instead
        k_MsgPush = 0x1B03,
        k_MsgRemove = 0x1B04,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    CKFullClassId GetNodeFxClassId() const override;
    bool IsSingleInstance() const override { return true; }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    // For an owner, in the time that the level's file gives.
    void Push(CKBaseObject& a_rOwner) { Attach(a_rOwner, true, m_fBlendTime); }
    void Remove(const CKBaseObject& a_rOwner) { Detach(a_rOwner, m_fBlendTime); }
    void MakeLevelsOwn(CKBaseObject& a_rOwner) { Attach(a_rOwner, false, m_fBlendTime); }
    bool IsVisible() const;

    CHDRData* m_pLook = nullptr;
    f32 m_fBlendTime = 0.5f;
    // Of the next change.
    f32 m_fTimeInUse = 0.5f;
    bool m_bPushes = false;

private:
    void Attach(CKBaseObject& a_rOwner, bool a_bPushes, f32 a_fSeconds);
    void Detach(const CKBaseObject& a_rOwner, f32 a_fSeconds);
};

// A record of its own that moves from look to look.
class CKLookBlend
{
public:
    void ContinueFrom(const CHDRData& a_rShown);
    void GoTo(const CHDRData& a_rLook, f32 a_fSeconds); // 0: at once
    void FadeOut(f32 a_fSeconds);
    void FadeOutAt(f32 a_fPerSecond);
    void Advance(f32 a_fSeconds);

    CHDRData* m_pShown = nullptr;

private:
    void GoToIntensity(f32 a_fIntensity, f32 a_fSeconds);

    CKColorBlend m_Color;
    f32 m_fIntensity = 0.0f; // to be reached
    f32 m_fSpeed = 0.0f;
};

class CKHDRNodeFx : public CKClass<CKHDRNodeFx, CKNodeFxBase, 12, 62>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void AttachData(CKFxDataBase* a_pFxData, CKBaseObject* a_pOwner) override;
    void Stop() override;
    void UpdateEffect(const CKTimer& a_rTimer) override;

    void RemoveRequest(const CKHDRFxData& a_rFxData, const CKBaseObject& a_rOwner);
    void ClearRequests(f32 a_fPerSecond); // the intensity fades so fast; 0: at once

    CKLookBlend m_Pushed; // while there are requests
    CKLookBlend m_Own;    // the level's

private:
    struct Request
    {
        bool operator==(const Request&) const = default;

        const CKHDRFxData* m_pFxData = nullptr;
        const CKBaseObject* m_pOwner = nullptr;
    };

    bool HasRecords() const { return m_Pushed.m_pShown && m_Own.m_pShown; }

    std::vector<Request> m_aRequests; // the last one is shown
};
