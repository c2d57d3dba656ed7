#pragma once

// This game's manager: the game file asks for it by class id. Whoever plays a part in a level tells it what happens,
// and it keeps the score and shows it.

#include "game/CKCommonGameManager.h"
#include "game/manager/CKBirdRescue.h"
#include "game/manager/CKContestClock.h"
#include "game/manager/CKContestData.h"
#include "game/manager/CKEventWay.h"
#include "game/manager/CKFightScore.h"
#include "game/manager/CKHudRules.h"
#include "game/manager/CKKnockOut.h"
#include "hero/CKHeroStartRecord.h"
#include "ui/menu/CFlashMessageBox2d.h"

class CKCameraBeacon;
class CKCinematicScene;
class CKGrpQ4LevelPotion;
class CKHeroAccess;
class CKHkQ4Compass;
class CKGameState;
class CKHkVarnithGameBase;
class CKQ4FightPanel;
class CKQ4GameBirdZone;
class CKQ4GameSpawnPoint;
class CKQ4MenuLoadSave;
class CKQ4Player;
class CKSoundList;
struct CKBeaconRef;

class CKQ4GameManager : public CKClass<CKQ4GameManager, CKCommonGameManager, 12, 335>
{
public:
    static constexpr u32 k_ui32EventCount = CKQ4RecordTable::k_ui32EventCount;
    static constexpr u32 k_ui32AttemptCount = CKEventWay::k_ui32AttemptCount;
    static constexpr u8 k_ui8NoEvent = CKEventWay::k_ui8NoEvent;

    enum GameFlag : u32
    {
        k_StoryGame = 6,
        k_MenuDone = 7, // the page of the language, or of the title
        k_ProfileLoadRequested = 8,
        k_NewGame = 9, // pages of slots: only empty ones, only used ones, all
        k_LoadGame = 10,
        k_SaveAnywhere = 11,
        k_EventGame = 19, // events are chosen in the menus
    };
    enum BonusKind : u8
    {
        k_Coin = 1,
        k_TenCoins,
        k_Triple,
        k_Tenfold,
        k_HealthPoint,
        k_Potion,
        k_HealthMaximum,
        k_GaugeUpgrade,
        k_SpecialItem,
    };

    // The manager of the running game; null without one.
    static CKQ4GameManager* Get();

    void StartGame() override;
    void Update(const CKTimer& a_rTimer) override;
    void OnLevelStart() override;
    void OnLevelRestart() override;
    void Unload() override;
    bool PrepareQuit() override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void TransferBody(CKBodyIo& a_rIo) override;

    CKQ4Player* GetCurrentPlayer() const;
    CKMenuInterfaceBase* GetMenu(u8 a_ui8Screen) const { return m_Screens.GetMenu(a_ui8Screen); }
    template <class T>
    T* GetHud(u32 a_ui32Place) const // null when the level has no such display
    {
        return a_ui32Place < Display::k_Count ? CastTo<T>(m_Screens.m_apDisplays[a_ui32Place]) : nullptr;
    }

    // What is being played. A contest may belong to a story: then this is no event game.
    bool HasFlag(GameFlag a_eFlag) const { return (m_ui32GameFlags >> a_eFlag & 1) != 0; }
    void SetFlag(GameFlag a_eFlag, bool a_bOn);
    bool IsStoryGame() const { return HasFlag(k_StoryGame); }
    bool IsEventGame() const { return HasFlag(k_EventGame); }
    bool IsFreeGame() const { return !IsStoryGame() && !IsEventGame(); }
    bool IsInEventMode() const; // its heroes take part in a contest
    void SetPlayerCount(u32 a_ui32Count);
    u32 GetPlayerCount() const { return m_bTwoPlayers && !m_EventWay.IsOfStory() ? 2 : 1; } // who play just now
    bool HasSecondPlayer() const { return m_bTwoPlayers; }                                  // who may only watch
    u8 GetHeroNumber(u32 a_ui32Player) const;                                               // in the heroes' group

    void BeginNewGame();
    void ForgetGame(); // whatever was begun from the main menu
    void RequestSaveIfAllowed(bool a_bAutomatic, bool a_bQuiet) override;
    void SetEntrySequence(u8 a_ui8Variant, u8 a_ui8Hero) override;
    bool IsLevelStarting() const { return GetPhase() == k_KnockOut; }
    void RequestResultScreen() { m_EventWay.ShowTurn(); }
    // A page that the pause opens with. False: the level doesn't have it.
    bool OpenInPause(u8 a_ui8Screen, u32 a_ui32Player = 0);
    bool IsWantedInPause(u8 a_ui8Screen) const { return m_ui8PausePage == a_ui8Screen; }
    u8 RemapScreenForPc(u8 a_ui8Screen) const override;

    void AskSecondPadBack(); // or its player leaves
    void OnPadRemoved(const CKPadDevice& a_rPad) override;
    // Waits for the player. True: the condition came first.
    bool ShowModalMessage(std::u16string_view a_sText, CFlashMessageBox2d::Condition a_pCondition, bool a_bFreeze);

    // Health, money, knock-outs.
    u8 GetHealth(u8 a_ui8Hero = 0) const;
    u8 GetHealthMaximum(u8 a_ui8Hero = 0) const;
    void LoseHealth(u8 a_ui8Amount, u8 a_ui8Hero, bool a_bShow);
    void AddHealth(u8 a_ui8Amount);
    u32 GetMoney() const;
    bool SpendMoney(u32 a_ui32Amount, std::optional<CKVector3> a_vWhere); // false: there isn't enough
    bool AddMoney(u32 a_ui32Amount, u8 a_ui8Side);
    void AddEnemyTally(u32 a_ui32Count);
    void OnBonusCollected(const CKBeaconRef& a_rBeacon, const CKVector3* a_pvWhere, u8 a_ui8Hero, u8 a_ui8Kind);
    void OnEnemyKnockedOut(u8 a_ui8Hero, const CKVector3& a_vWhere);
    void SetEnemyCount(u32 a_ui32Count); // those that are still to be beaten
    void ShowNotice(GameText a_eText, std::u16string_view a_sDetail = {});
    void KeepPanelsShown(); // for a while

    // Gauges and upgrades.
    void SetPlayerHoldingFlag(u8 a_ui8Hero, bool a_bHolding); // an enemy: the fight gauge runs down
    f32 GetPlayerGauge(u8 a_ui8Hero) const;
    f32 GetFightGaugeMaximum() const;
    bool IsFightOn() const;
    CKHeroAccess* GetHeroOfPlayer(u32 a_ui32Player) const; // whose gauges are shown on his side
    void ShowSpecialGauge(u8 a_ui8Hero);
    void HideSpecialGauge(u8 a_ui8Hero);
    void SetSpecialGaugeValue(u8 a_ui8Hero, f32 a_fValue);
    void StartFightGaugeUpgrade(); // the gauges pop up, then they show it
    void ShowRaisedFightGauge();
    void CollectSpecialItem();
    void RaiseSpecialGaugeLevel();
    void ShowPotionDisplay();
    void HidePotionDisplay();
    void IncrementStock();
    void DecrementStock();
    void ShowLeftPanelBriefly();
    void ShowRightPanelBriefly();
    void ShowCoinBurst(u32 a_ui32Amount, CKVector2 a_vFrom); // a place in the picture

    void ShowInteractionPrompt(const CKLocText* a_pPrompt, u32 a_ui32Value, u32 a_ui32Side) override;
    void HideInteractionPrompt(u32 a_ui32Side) override;
    u32 GetPriceDisplay() const; // the price that the prompt names

    // Caged birds.
    void OnBirdCageOpened(const CKUniqueId& a_rCage, u32 a_ui32Remaining, CKCameraBeacon* a_pBeacon);
    void ShowBirdProgress(u32 a_ui32Remaining, u32 a_ui32Total, CKCameraBeacon* a_pBeacon);
    CKQ4GameBirdZone* FindLevelBirdRecord(const CKUniqueId& a_rCage) const;
    void SetCurrentBirdCluster(i32 a_i32Cluster);

    void ShowCompass();
    void HideCompass();
    bool IsCompassOn() const;

    // Who takes part, and where.
    const CKHeroStartRecord* GetEventSpawnRecord(u8 a_ui8Character); // null: he has no place there
    u8 GetCharacter(u32 a_ui32Player) const { return m_EventWay.GetHero(a_ui32Player); }
    std::u16string WriteText(GameText a_eText, u32 a_ui32Player = 0) const; // with his hero for %HERO%
    u8 GetDifficulty() const { return m_EventWay.GetDifficulty(); }
    u8 GetStoryProgress() const;
    void SelectCamera(u32 a_ui32Index);

    // The contests tell their display what to show. The one that called last hears its answers, also in a level
    // without that display.
    void StartEventCountdown(CKHkVarnithGameBase& a_rEvent);
    void ShowFalseStartMessage(CKHkVarnithGameBase& a_rEvent);
    void ShowEventFoulMessage(CKHkVarnithGameBase& a_rEvent);
    void ShowEventAttemptCount(u8 a_ui8Attempt, u8 a_ui8Count, CKHkVarnithGameBase& a_rEvent);
    void ShowEventWinner(u8 a_ui8Winner);
    void HideEventMessage();
    void StartEventTimer(f32 a_fSeconds);
    void StartEventStopwatch();
    f32 StopEventTimer(); // answers where it stood
    void HideEventTimer();
    f32 GetEventTimer() const { return m_ContestClock.GetTime(); }
    f32 GetEventMessageTime() const; // how long each message stays
    void AnswerContest(ContestMessage a_eMessage);
    bool HasContestFinished() const; // its winner may go

    // Kinds of gauges: 0 and 1 with the players' portraits, 2 left, 3 right. Fractions from 0 to 1.
    void ShowPlayerGauges(u32 a_ui32Kind, f32 a_fFirst, f32 a_fSecond);
    void SetPlayerGauges(u32 a_ui32Kind, f32 a_fFirst, f32 a_fSecond);
    void HidePlayerGauges(u32 a_ui32Kind);
    void ShowPlayerScore(u32 a_ui32Player, bool a_bReset);
    void SetPlayerScore(u32 a_ui32Player, u32 a_ui32Score, bool a_bAnimate);
    void SetPlayerScoreText(u32 a_ui32Player, std::u16string_view a_sText, bool a_bAnimate);
    void HidePlayerScore(u32 a_ui32Player);
    void ShowPlayerMultiplier(u32 a_ui32Player, u32 a_ui32Multiplier);
    void HidePlayerMultiplier(u32 a_ui32Player);

    void SetNoteSequence(u32 a_ui32Player, std::span<const u8> a_aNotes);
    void SetNoteProgress(u32 a_ui32Player, u32 a_ui32Index);
    void EndNoteSequence(u32 a_ui32Player);
    void HideNoteSequence(u32 a_ui32Player);
    bool IsNoteSequenceEnded(u32 a_ui32Player) const;

    // What a result counts, by its categories.
    u32 GetScoringWeight(u32 a_ui32Event, u32 a_ui32Category) const;
    i32 GetEventScore(u32 a_ui32Event, std::span<const f32> a_afValues) const;

    CKEventWay m_EventWay{*this};
    i32 m_i32ChosenSaveSlot = CKSavedGames::k_i32NoSlot;

    CKHudRules m_HudRules;
    f32 m_fSpecialCapacity = 0.0f; // at the player's level
    std::array<CKFightScore, 2> m_aFights;
    u8 m_ui8StockCount = 0;
    u32 m_ui32EnemyCount = 0;
    u32 m_ui32CoinMultiplier = 0;
    f32 m_fPanelShowTime = 0.0f; // left

    CKContestClock m_ContestClock;

    // Of the loaded level. Some of these announce themselves:
    CKHkVarnithGameBase* m_pCurrentEvent = nullptr;
    CKGrpQ4LevelPotion* m_pPotionGroup = nullptr;
    CKBaseObject* m_pStockObject = nullptr;
    CKLocTextAccessor* m_pCharacterNames = nullptr;
    CKHkQ4Compass* m_pCompass = nullptr;
    CKBaseObject* m_pDancePad = nullptr;
    CKSoundList* m_pMenuSounds = nullptr; // their music

    CKContestData m_Contests;
    CKKnockOut m_KnockOut;
    CColorizedScreenFx* m_pEventEndOverlay = nullptr;
    CColorizedScreenData* m_pEventEndFx = nullptr;

protected:
    CKFullClassId GetPlayerClassId() const override;
    CKFullClassId GetGameStructureClassId() const override;
    void OpenProfileSelection(ProfileMode a_eMode) override;
    bool RunProfileSelection(ProfileMode a_eMode, ProfileChoice& a_rChoice) override;
    void CloseProfileSelection(ProfileMode a_eMode) override;
    void OnBeforeSave() override { FreezeIfPlaying(); }
    void OnAfterSave(CKSaveResult a_eResult) override;
    void OnBeforeLoad() override { FreezeIfPlaying(); }
    void OnAfterLoad(CKSaveResult a_eResult) override;
    u8 RunLanguageChoice(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 RunTitle(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 RunFrontEnd(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 RunPlay(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 RunPause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 RunKnockOut(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other) override;
    u8 GetPausePage() const override;

private:
    bool ChangeProfile(u16 a_ui16Message, u8 a_ui8Value); // false: not one of these messages
    void Unlock(u16& a_rui16Bits, u32 a_ui32Bit, u32 a_ui32Count);
    bool ChangeGame(u16 a_ui16Message, u32 a_ui32Value);
    bool IsPotionReady() const;
    template <u32 Player>
    i32 GetCharacterForScript() const
    {
        return GetHeroNumber(Player);
    }
    template <auto Bits>
    bool HasProfileBit(u32 a_ui32Bit) const;

    u8 RunPageOf(u8 a_ui8Phase, CKStatePhase a_ePhase, u8 a_ui8Screen, u8 a_ui8NextPhase);
    u8 GetFrontPage();
    void ForgetPlaceInMenus();
    const CKGameState* FindStoryBeginning() const;

    CKQ4MenuLoadSave* GetSlotPage() const; // null when the level has none
    void LeadTo(u8 a_ui8Screen);           // when the page that is shown has gone
    void FreezeIfPlaying();
    void EndSaveSequence(u8 a_ui8FrontPage);

    template <class Function>
    void Announce(ContestMessage a_eMessage, Function a_Show);
    void UpdateContest(f32 a_fSeconds);

    void ResetScore();
    void UpdateScore(f32 a_fSeconds);
    void AddCoins(u32 a_ui32Count);
    void AddCoinMultiplier(u32 a_ui32Count);
    void RaiseHealthMaximum();
    void UpdateCoinMultiplier(f32 a_fSeconds);
    void UpdatePotion();
    void UpdateStock(f32 a_fSeconds);

    u32 GetPlayerOfHero(u8 a_ui8Hero) const;
    bool IsDriven(u32 a_ui32Player) const;
    CKQ4FightPanel* GetFightPanel(u32 a_ui32Player) const;
    void UpdateFightGauge(u32 a_ui32Player, f32 a_fSeconds);
    void DrawFightGauge(u32 a_ui32Player);
    void DrawGaugeRooms();
    void RefillSpecialCapacity();
    void AddToCombo(u32 a_ui32Player, const CKVector3& a_vWhere);
    void UpdateCombo(u32 a_ui32Player, f32 a_fSeconds);
    void CheerCombo(u32 a_ui32Player);
    void EndCombo(u32 a_ui32Player);

    void UpdateMenuMusic(bool a_bOn);

    static constexpr u8 k_ui8AnyPage = Screen::k_InPlay;

    u32 m_ui32GameFlags = 0; // GameFlag
    bool m_bTwoPlayers = false;
    u8 m_ui8PausePage = k_ui8AnyPage; // that somebody wants
    u32 m_ui32PausePlayer = 0;        // who reads it
    u8 m_ui8DownedHero = 0;
    CKKnockOut::Cause m_eKnockOutCause = CKKnockOut::k_Beaten;
    bool m_bSecondPadGone = false; // its player is asked as soon as the game runs
    CKHeroStartRecord m_EventSpawnRecord;
    ContestMessage m_eUnseenMessage = ContestMessage::None; // answered with the next frame
    CKBirdRescue m_BirdRescue;
    f32 m_fCoinMultiplierTime = 0.0f; // left
    f32 m_fStockShowLeft = 0.0f;
};
