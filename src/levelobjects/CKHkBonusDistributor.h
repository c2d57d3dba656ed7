#pragma once

// A rack that sells. Whoever strikes it pays for the next item, which slides forward out of it, rises and bursts into
// bonuses before it. It is full again when the level begins anew.

#include "core/CKMath.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CKBonusData;
class CKBoundingVolumeBase;
class CKHeroAccess;
class CKInputIconFxData;
class CKInputIconNodeFx;
class CKLocTextAccessor;
class CKQuakeCpntUpdater;
class CKSekensLauncherCpnt;
class CKSoundList;

class CKHkBonusDistributor : public CKClass<CKHkBonusDistributor, CKHkMecaBase, 2, 131>
{
public:
    enum Sound : u32
    {
        k_Bought,
        k_Refused,
        k_Empty,
    };
    enum Speech : u32 // the first two by the first hero, or by the second one
    {
        k_BoughtSpeech = 0,
        k_RefusedSpeech = 2,
        k_EmptySpeech = 4,
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgGetPrompt
    void OnLevelStart() override { OnLevelRestart(); }
    void OnLevelRestart() override;
    void OnLevelStop() override { GiveMoneyBack(); }
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    u32 GetRemaining() const { return m_ui32Remaining; }

    // --- From the level's file. Lengths are along the rack's axes.
    std::vector<CNode*> m_apItems; // hang from its node; the last one is sold first
    CKSoundList* m_pSoundList = nullptr;
    CNode* m_pCarryFx = nullptr; // goes with the item that is sold
    CKBonusData* m_pBonusData = nullptr;
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr;
    CKQuakeCpntUpdater* m_pQuake = nullptr;
    CKLocTextAccessor* m_pPrompts = nullptr;
    CKInputIconFxData* m_pIconFx = nullptr;
    CKBoundingVolumeBase* m_pHitVolume = nullptr;
    u8 m_ui8Price = 10;
    CKVector3 m_vRackOrigin; // the first item
    f32 m_fColumnStep = 0.5f;
    f32 m_fRowStep = 0.5f;
    f32 m_fRaise = 0.5f; // forward, out of the rack
    f32 m_fReleaseHeight = 1.0f;
    f32 m_fSpawnStart = 0.3f; // bonuses fly from there
    f32 m_fSpawnEnd = 1.2f;   // to here
    f32 m_fRowTime = 0.35f;
    f32 m_fRaiseTime = 0.3f;
    u8 m_ui8PerRow = 3;

private:
    enum class State : u8
    {
        Waits,
        Sells,
        Refuses,
    };

    u32 GetRow(u32 a_ui32Item) const { return m_ui8PerRow != 0 ? a_ui32Item / m_ui8PerRow : 0; }
    f32 GetSlideTime() const { return f32(GetRow(m_ui32Remaining) + 1) * m_fRowTime; } // of the item that is sold
    CKVector3 GetRackPlace(u32 a_ui32Item) const;
    void ShowItems() const;
    void CarryItem() const;
    void CarryNothing() const;
    void GiveMoneyBack();

    void FeelBlows();
    void Sell(CKHeroAccess& a_rBuyer);
    void Refuse(Sound a_eSound, u32 a_ui32Speech);
    void MoveItem();
    void Release();
    void Shake(f32 a_fSeconds);
    void Offer();
    void ReleaseIcon();

    State m_eState = State::Waits;
    f32 m_fTimer = 0.0f; // until it waits again
    u32 m_ui32Remaining = 0;
    CKMatrix m_RestMatrix;
    bool m_bShakes = false;
    CKInputIconNodeFx* m_pIcon = nullptr;
};
