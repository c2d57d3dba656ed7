#pragma once

// Who takes part in the events: each player chooses one of the twelve, the second one after the first. A player alone
// gets a partner.

#include "platform/gfx/Texture.h"
#include "ui/menu/CKMenuInterfaceBase.h"

class CKLocText;

class CKQ4MenuVarnithChar : public CKClass<CKQ4MenuVarnithChar, CKMenuInterfaceBase, 12, 429>
{
public:
    static constexpr u8 k_ui8HeroCount = 12;
    enum Button : u8
    {
        k_FirstHero,
        k_Back = k_ui8HeroCount,
    };
    enum Bound : u8 // of either player
    {
        k_Portrait,
        k_Name = 2,
        k_Prompt = 4, // stays hidden
        k_BoundCount
    };
    using Portraits = std::array<gfx::Ref<gfx::Texture>, k_ui8HeroCount>;

    CKQ4MenuVarnithChar();
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;
    u8 GetDefaultFocus(u32 a_ui32Player) const override;
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;
    void OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase) override;

    static u8 DrawPartner(u8 a_ui8Hero); // anybody else

    Portraits m_apPortraits;
    Portraits m_apFadedPortraits; // of who is taken, or can't be chosen yet
    gfx::Ref<gfx::Texture> m_pNobody;

private:
    void Enter();
    void Leave(u8 a_ui8Next);
    void UpdatePlayer(u32 a_ui32Player);
    void PlaceCursor(u32 a_ui32Player) const;
    void ShowPlayer(u32 a_ui32Player, const gfx::Ref<gfx::Texture>& a_rpPortrait, const CKLocText* a_pName) const;
    void Choose(u32 a_ui32Player);
    u8 ProposeToFriend() const;
    void Join();
    void GoOn();
    void WatchBackKey();
    static bool IsUnlocked(u8 a_ui8Hero);

    std::array<u8, k_ui32InputPlayerCount> m_aui8Choices = {};
    std::array<bool, k_ui32InputPlayerCount> m_abReady = {};
    bool m_bFriendComes = false; // when the first player has chosen
    bool m_bTwoPlayers = false;
};
