#pragma once

// A barrel organ that wants its tune back. It plays a verse, and heroes repeat it on its keys, which are plates in the
// ground; each verse is longer than the one before. After a wrong note it plays the verse again, and so it does for
// whoever hesitates. It begins with the first step onto any plate; whoever only comes by is told what it wants.
//
// Its plates shine while they can be played. The next note sounds as soon as a player's hero touches its plate; any
// other one has to be meant: whoever is only on his way plays nothing. Two players share a verse, and neither spoils
// the other's notes: it begins again only when he errs who has played the last one. Whom nobody drives keeps off the
// plates.
//
// Its node belongs to the sector in which it stands. Switched off, it has its tune, and its keys just sound.

#include "core/CKShapes.h"
#include "core/CKStateSwitch.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

#include <array>
#include <vector>

class CKHeroAccess;
class CKLocText;
class CKMusicPlayList;
class CKSekens;
class CKSoundList;
class CParticlesNodeFx;

class CKHkShowOrgan : public CKClass<CKHkShowOrgan, CKHkMecaBase, 2, 451>
{
public:
    struct Key
    {
        void TransferBody(CKBodyIo& a_rIo);

        CKVector3 m_vPlate;
        CNode* m_pPipe = nullptr;                     // hops while it sounds, and rattles when it is wrong
        CNode* m_pLight = nullptr;                    // on the plate
        std::array<CParticlesNodeFx*, 2> m_apSigns{}; // each a burst

        std::array<CKMatrix, 2> m_aRests; // of pipe and light
        f32 m_fMoved = 1.0f;              // the share of its motion that is over
        bool m_bRattles = false;
    };
    enum Sound : u8
    {
        k_WrongSound,
        k_SlipSound, // wrong as well, but the tune goes on
        k_RightSound,
        k_FirstNote, // of the keys, in their order
    };

    CKHkShowOrgan();
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void SetEnabled(bool a_bEnabled) override;
    void OnLevelStart() override;
    void OnLevelRestart() override { OnLevelStart(); }
    void Activate() override;
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    // --- From the level's file
    std::vector<Key> m_aKeys;
    f32 m_fPlateRadius = 1.15f;               // metres: with a foot on it he stands there
    std::vector<u8> m_aui8Tune;               // by key
    std::vector<u8> m_aui8Verses;             // how many notes of the tune each has
    CKSphere m_Room;                          // while a player's hero is there, somebody listens
    CKSoundList* m_pSounds = nullptr;         // by Sound
    CKMusicPlayList* m_pHush = nullptr;       // in place of other music
    CKSekens* m_pWish = nullptr;              // said to whoever comes by
    CKSekens* m_pCall = nullptr;              // it has played, and now it listens
    std::vector<CParticlesNodeFx*> m_apLamps; // in rows: one of each is lit with each verse
    CParticlesNodeFx* m_pRightSign = nullptr; // bursts over a plate
    CParticlesNodeFx* m_pWrongSign = nullptr;
    CKLocText* m_pTuneNotice = nullptr; // titles above the verse's number
    CKLocText* m_pWrongNotice = nullptr;
    CKLocText* m_pVerseWord = nullptr;
    CKEventList m_BegunEvents; // somebody plays
    CKEventList m_EndedEvents; // and nobody any more
    CKEventList m_WrongEvents;
    CKEventList m_VerseEvents; // it was right, and there is another one
    CKEventList m_TuneEvents;  // that was the last one

private:
    enum State : u8
    {
        k_Waits,
        k_Plays,
        k_Listens,
        k_Pauses,
    };
    static constexpr u8 k_ui8None = 255;

    u8 Wait(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Play(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Listen(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);
    u8 Pause(const CKTimer* a_pTimer, CKStatePhase a_ePhase, u8 a_ui8Other);

    struct Stand
    {
        u8 m_ui8Plate = k_ui8None;
        f32 m_fSeconds = 0.0f; // that he has stood there
        bool m_bHeard = false;
    };

    void FeelSteps(f32 a_fSeconds);
    bool IsMeant(const Stand& a_rStand) const;
    bool TakeWaitingPlayer();
    u8 FindPlate(const CKHeroAccess& a_rHero) const;
    bool IsInRoom(const CKHeroAccess& a_rHero) const;
    bool IsAnybodyThere() const;
    bool IsBystander() const;
    bool IsReady(u8 a_ui8Key) const;
    void KeepFollowersOff(bool a_bOn) const;
    u8 Judge(u8 a_ui8Key);
    u8 Refuse(u8 a_ui8Key);

    u32 GetVerseLength() const;
    void PlayKey(u8 a_ui8Key);
    void PlaySound(std::size_t a_Sound) const;
    void BurstOver(CParticlesNodeFx* a_pSign, u8 a_ui8Key) const;
    void MoveKeys(f32 a_fFrameTime);
    void LightLamps() const;
    void ShowVerse(const CKLocText* a_pTitle) const;
    void ShowNotes();
    void ShowProgress();
    void HideNotes();

    CKStateSwitch<CKHkShowOrgan> m_States;
    bool m_bWanted = true; // the tune
    u32 m_ui32Verse = 0;
    u32 m_ui32Note = 0;             // to come
    f32 m_fUntilNext = 0.0f;        // seconds
    u8 m_ui8Step = k_ui8None;       // the plate that somebody has stepped on and nobody has answered yet
    u8 m_ui8Player = 0;             // who did
    u8 m_ui8Soloist = k_ui8None;    // the player of the last note
    std::array<Stand, 2> m_aStands; // of the players
    bool m_bHeard = false;          // the verse, to its end
    bool m_bShines = true;          // its plates
    bool m_bShowsNotes = false;
};
