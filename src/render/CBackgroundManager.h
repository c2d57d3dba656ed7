#pragma once

// The far background of every sector: what stands there, how far it reaches, and the fog before it.

#include "render/CGraphicSubManagerBase.h"

#include <vector>

class CSGLeaf;
class CZoneNode;

struct CKBackgroundRecord
{
    enum Mode : u32
    {
        k_HorizonBand = 1,
    };
    enum Flag : u32
    {
        k_BackgroundFog = 1 << 0, // unless there is a horizon band
        k_WorldFog = 1 << 1,      // unless the next one is set
        k_NoWorldFog = 1 << 2,
    };
    static constexpr f32 k_fNoDistance = 10000.0f;

    void TransferBody(CKBodyIo& a_rIo);
    void SetVisible(bool a_bVisible);

    CSGLeaf* m_pNode = nullptr;
    u32 m_ui32Mode = 0;          // Mode
    f32 m_fBandFraction = 0.33f; // height of the horizon band's gradient, of the picture's height
    f32 m_fHorizonHeight = 0.0f; // in hundreds of units
    f32 m_fFarDistance = k_fNoDistance;
    u32 m_ui32Flags = 0; // Flag
    // That ruled it in the last picture. The walk through the scene may reach the background before that node.
    const CZoneNode* m_pZone = nullptr;
};

class CBackgroundManager : public CKClass<CBackgroundManager, CGraphicSubManagerBase, 13, 26>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    bool IsActive() override;
    void Update(const CKTimer& a_rTimer) override; // shows what belongs to the loaded sectors

    void HideAll();
    // The ground below the current sector's horizon: transparent up there, solid further down.
    void DrawHorizonBand(CKColour a_Color);
    u32 GetCurrentRecordIndex() const;
    // Null where a sector has no background.
    CKBackgroundRecord* GetRecord(u32 a_ui32Sector);
    CKBackgroundRecord* GetCurrentRecord() { return GetRecord(GetCurrentRecordIndex()); }

    std::vector<CKBackgroundRecord> m_aRecords; // by sector
};
