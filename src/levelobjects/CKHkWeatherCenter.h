#pragma once

// The weather of a level: always that of the newest request that is still held. Below them all lies the level's own
// weather, which scripts change until the level begins anew.

#include "engine/CKHkBase.h"
#include "levelobjects/CKWeatherPreset.h"

#include <vector>

class CKHkWeatherCenter : public CKClass<CKHkWeatherCenter, CKHkBase, 2, 234>
{
public:
    enum Message : u16
    {
        k_MsgSetWeather = 0x73, // the level's own, at once: to be sent when nobody looks
        k_MsgHideClouds = 0x74, // 0: show
    };
    static constexpr u32 k_ui32AreCloudsHidden = 200; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override { Reset(m_ui8DefaultPreset); }
    void OnLevelRestart() override { Reset(m_ui8DefaultPreset); }
    void OnLevelStop() override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    // Whoever asks gives it back, in whatever order. Without a time it changes at once.
    void RequestPreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester);
    void ReleasePreset(u8 a_ui8Preset, f32 a_fBlendTime, const CKBaseObject& a_rRequester);

    u8 GetPreset() const { return m_ui8TargetPreset; }
    const CKWeatherPreset::Look& GetLook() const { return m_Shown; }

    CCloudsNodeFx* m_pClouds = nullptr;
    CNode* m_pSkyNode = nullptr;
    CNode* m_pLayerNode = nullptr; // its texture moves
    CNode* m_pThirdNode = nullptr; // comes and goes
    std::vector<CKWeatherPreset*> m_apPresets;
    u8 m_ui8DefaultPreset = 0;

private:
    struct Request
    {
        u8 m_ui8Preset = 0;
        const CKBaseObject* m_pRequester = nullptr;
    };

    void Reset(u8 a_ui8Preset);
    void ApplyPreset(u8 a_ui8Preset);
    void BlendToPreset(u8 a_ui8Preset, f32 a_fSeconds);
    void ChangeTo(u8 a_ui8Preset, f32 a_fSeconds);
    void Blend(f32 a_fSeconds);
    void ShowClouds(bool a_bShown);
    bool AreCloudsHidden() const;
    void ShowNodes(f32 a_fSeconds);
    void ScrollLayer(f32 a_fSeconds);

    std::vector<Request> m_aRequests = {{0, this}}; // the newest one last
    CKWeatherPreset::Look m_Shown;
    CKWeatherPreset::Look m_BlendStart;
    u8 m_ui8TargetPreset = 0;
    f32 m_fBlendRate = 1.0f;
    f32 m_fBlendProgress = 1.0f; // 1: no blend
};
