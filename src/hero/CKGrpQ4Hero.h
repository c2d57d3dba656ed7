#pragma once

// The hero group of this game: its numbers by slot, and what its heroes do together.

#include "hero/CKGrpHeroBase.h"

class CKBonusData;
class CKFxDataBase;
class CKHkQ4Enemy;
class CKInputBlockSequential;
class CKInputIconNodeFx;
class CKProjectileTypeBase;
class CKQ4HeroTwisterCpnt;
class CKTargetCursorNodeFx;

class CKGrpQ4Hero : public CKClass<CKGrpQ4Hero, CKGrpHeroBase, 4, 32>
{
public:
    enum class Bonus : u8 // what heroes drop for their deeds
    {
        Streak,
        Catch,
        Combo,
        Count
    };
    static constexpr i32 k_i32ClipCount = 95; // of each channel

    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    void OnSectorUnloaded(u32 a_ui32Sector) override;
    void Update(const CKTimer& a_rTimer) override;

    u32 GetSpeedRowCount(u32 a_ui32Hero) const override { return IsCompanion(a_ui32Hero) ? 4 : 6; }
    u32 GetJumpRowCount(u32 a_ui32Hero) const override { return 2; }
    u8 GetSwimSpeedRow(u32 a_ui32Hero) const override { return 0; }
    u8 GetHeroAnchorIndex(u32 a_ui32Hero, HeroAnchor a_eAnchor) const override;
    u8 GetShadowAnchorIndex(u32 a_ui32Hero, u32 a_ui32Shadow) const override;
    u8 GetBodyVolumeIndex(u32 a_ui32Hero) const override { return 0; }
    u8 GetEffectIndex(u32 a_ui32Hero, u32 a_ui32Kind) const override;
    u8 GetSoundIndex(u32 a_ui32Kind) const override;
    u8 GetSpeechChannel(u32 a_ui32Hero) const override { return IsCompanion(a_ui32Hero) ? k_ui8NoSlot : 1; }
    i32 GetTalkClip() const override { return 91; }

    void SendGameEventList() const { m_EventList.Send(this); }          // a held enemy is lifted
    void SetThrowsUncounted(bool a_bOn) { m_bThrowsUncounted = a_bOn; } // in the arena
    void SetRegisteredObject(CKBaseObject* a_pObject)
    {
        m_pRegisteredObject = a_pObject;
    }                                        // who knows the passing zones
    CKBaseObject* FindBarNearLeader() const; // that the main hero hangs from, or might; only where enemies are
    void DropBonus(Bonus a_eBonus, const CKVector3& a_vPosition, const CKVector3& a_vVelocity) const;

    // Shots at all that a hero has marked. The last holder who lets go forgets the marks.
    void CollectVolleyTargets(CKHkHeroBase& a_rHero, const CKVector2& a_vScreenPoint, f32 a_fRadius);
    void StartVolley(bool a_bForce);
    void HoldVolley(bool a_bHold);
    bool IsVolleyRunning() const { return m_bVolleyRuns; }

    // The two who fight, as one.
    bool CanBothSpin() const; // they wait for the keys that begin it
    bool AreBothTwisting() const;
    bool IsWhirlwindGrown() const; // as far as it can

    // --- From the level's file
    CKEventList m_EventList;
    f32 m_fVolleyInterval = 0.25f;
    f32 m_fVolleyRadius = 6.0f;
    f32 m_fVolleyHeight = 8.0f;
    f32 m_fVolleyLaunchValue = 14.0f;
    f32 m_fSpotMinDepth = 2.0f; // where followers wait for their turn in a fight
    f32 m_fSpotMaxDepth = 5.0f;
    f32 m_fSpotSpread = 6.0f;
    f32 m_fSpotSpacing = 1.5f;
    f32 m_fSpotMaxDistance = 9.0f;
    f32 m_fIconX = 0.5f; // of the screen
    f32 m_fIconY = 0.2f;
    f32 m_fIconSpacing = 0.06f;
    f32 m_fIconSize = 0.05f;
    enum SpinPrompt : u32
    {
        k_BeginPrompt,
        k_GrownPrompt,
    };
    CKBaseObject* m_pPromptTexts = nullptr; // by SpinPrompt
    CKFxDataBase* m_pTargetCursorClass = nullptr;
    CKProjectileTypeBase* m_pVolleyLauncher = nullptr;
    CKQ4HeroTwisterCpnt* m_pTwisterState = nullptr;
    CKBaseObject* m_pIconHost = nullptr;
    std::array<CKBonusData*, static_cast<std::size_t>(Bonus::Count)> m_apBonusConfigs = {};
    std::array<CKFxDataBase*, 4> m_apStepIcons = {}; // of the combined spin's input
    CKFxDataBase* m_pBoostIcon = nullptr;

    // --- From frame to frame
    CKBaseObject* m_pRegisteredObject = nullptr;
    bool m_bThrowsUncounted = false;
    struct VolleyTarget
    {
        CKHkQ4Enemy* m_pEnemy = nullptr;
        CKTargetCursorNodeFx* m_pCursor = nullptr; // null while none is free
    };
    std::vector<VolleyTarget> m_aVolleyTargets;

protected:
    void ResetGroup() override;
    CKBaseObject* GetPrompt(u32 a_ui32Player) const override;

private:
    bool IsCompanion(u32 a_ui32Hero) const { return !IsEventMode() && a_ui32Hero == 2; }
    void UpdateVolley();
    void FireVolley();
    void ReleaseVolleyTargets(bool a_bForce);
    template <class Condition>
    void DropVolleyTargets(Condition a_MustGo);
    void UpdateSpinIcons();
    void ShowIcon(CKInputIconNodeFx*& a_rpIcon, CKFxDataBase* a_pData, const CKInputBlockSequential* a_pBlock,
                  i32 a_i32Step, f32 a_fX);

    bool m_bVolleyRuns = false;
    u8 m_ui8VolleyUsers = 0;
    std::size_t m_VolleyTurn = 0;
    f32 m_fLastVolleyTime = k_fNoTime;
    CKHkHeroBase* m_pVolleyHero = nullptr; // whose shots they are
    std::array<CKInputIconNodeFx*, 4> m_apShownStepIcons = {};
    CKInputIconNodeFx* m_pShownBoostIcon = nullptr;
};
