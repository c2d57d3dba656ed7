#pragma once

// Pressure stones that count together: something happens once all are down. It may send followers onto those that are
// free, and lets them go again.

#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CKGrpHeroBase;
class CKHeroAccess;
class CKHkPressionStone;
class CKSekensLauncherCpnt;

class CKHkPressionStoneGroup : public CKClass<CKHkPressionStoneGroup, CKHkMecaBase, 2, 13>
{
public:
    enum class Mode : u8
    {
        Watches,
        SendsFollowers,
    };
    enum Option : u8
    {
        k_DoneWhenOff = 1 << 0, // these by the game's progress
        k_DoneWhenOn = 1 << 1,
        k_AsleepWhenOff = 1 << 2, // the stones
        k_AsleepWhenOn = 1 << 3,
        k_SendsToSleep = 1 << 4, // all stones, once they are down
    };
    enum Message : u16
    {
        k_MsgFreeHeroes = 0x996,
        k_MsgWatch = 0x997, // the stones come up again
        k_MsgDontWatch = 0x998,
        k_MsgLock = 0x999,
    };
    static constexpr u32 k_ui32AreAllDown = 152; // conditions for scripts
    static constexpr u32 k_ui32Watches = 153;

    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void Notify(u32 a_ui32Kind) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    bool AreAllDown() const { return m_bAllDown; }
    bool Watches() const { return m_bWatches; }

    std::vector<CKHkPressionStone*> m_apStones;
    CKEventList m_CompleteEvents;
    Mode m_eMode = Mode::Watches;
    bool m_bRepeats = false;       // it counts again after the stones have come up
    bool m_bFreesWhenDone = false; // followers, a while after all were down
    bool m_bKeepsFollowers = false;
    u8 m_ui8Options = 0;
    f32 m_fReleaseDelay = 3.0f; // until followers are free, when nobody stands on a stone any more
    // What is said: 0 to 2 when this hero steps on a stone and others are sent, 3 when everybody stands on one and some
    // are free, from 4 on when this hero's player stands on one alone.
    CKSekensLauncherCpnt* m_pSekensLauncher = nullptr;

private:
    static constexpr std::size_t k_MostHeroes = 12;
    static constexpr f32 k_fNoTimer = -1000.0f;
    enum Hint : u32
    {
        k_AllStand = 3,
        k_Alone = 4,
    };

    bool IsOver() const { return m_bDone && !m_bRepeats; }
    void ResetGroup();
    void ScanStones();
    CKHeroAccess* LookAt(CKHkPressionStone& a_rStone);
    bool DoAllStand(const CKGrpHeroBase& a_rHeroes) const;
    void EvaluateCompletion();
    void Block(CKHkPressionStone& a_rStone, bool a_bBlocks);

    void RunReleaseTimer(f32 a_fSeconds);
    void SuperviseFollowers();
    void SendFollowers();
    void GuideFollowers();
    void Lead(CKHeroAccess& a_rFollower, const CKHkPressionStone& a_rStone);
    bool IsAssigned(const CKHkPressionStone& a_rStone) const;
    void ReleaseAll(bool a_bForce);

    bool m_bWatches = true;
    bool m_bAllDown = false;
    bool m_bDone = false;
    bool m_bNewCompletion = true; // nobody has been freed for it yet
    bool m_bLocked = false;
    bool m_bPlayerOnStone = false;
    bool m_bHintGiven = false;
    f32 m_fTimeToRelease = k_fNoTimer;
    u32 m_ui32FreeStones = 0;
    std::array<CKHkPressionStone*, k_MostHeroes> m_apAssigned = {}; // by slot: where he stands, or is sent
};
