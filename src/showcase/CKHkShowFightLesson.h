#pragma once

// Teaches how to fight, once it is switched on: first to strike, and once somebody has done it for a while, what helps
// against blows, which also goes by itself. Meanwhile nobody is dizzy yet; CKHkShowFightHelp tells what to do with him.
// While there are sheaves, each player reads how they are thrown until he has done it, in whatever fight that is.

#include "engine/CKHkBase.h"
#include "input/CKInputActions.h"

#include <array>
#include <functional>

class CKHeroAccess;
class CKHkQ4Enemy;
class CKLocTextAccessor;
class CKQ4GameManager;
class CKSekens;
enum class HeroAct : u8;

class CKHkShowFightLesson : public CKClass<CKHkShowFightLesson, CKHkBase, 2, 447>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // on, off, k_MsgGetPrompt
    void OnLevelStart() override { m_bOn = false; }
    void OnLevelRestart() override { m_bOn = false; } // what has been learned stays so
    void Update(const CKTimer& a_rTimer) override;

    CKLocTextAccessor* m_pPrompts = nullptr; // by lesson; the last two are for whoever has sheaves
    CKSekens* m_pDizzyWords = nullptr;       // to whoever reaches for one who isn't dizzy
    CKSekens* m_pCloserWords = nullptr;      // to whoever reaches for one who is, from too far away

private:
    enum Lesson : u32
    {
        k_Strike,
        k_Spin,
        k_Over,
        k_HoldSheaves = k_Over, // prompts
        k_AimSheaves,
        k_Nothing,
    };
    struct Pupil // a player
    {
        bool m_bKnowsSheaves = false;
        bool m_bHasSheaves = false; // and is to learn what they are for
        f32 m_fAims = 0.0f;         // seconds
        f32 m_fOffered = 0.0f;      // likewise
    };
    void TeachSheaves(const CKQ4GameManager& a_rGame, f32 a_fSeconds);
    u32 GetPrompt(u32 a_ui32Player) const;
    void ClaimPrompts();
    bool DoesAnybody(HeroAct a_eAct) const; // whom a player drives
    bool HasAnybodyToHit() const;           // likewise
    bool GrabsInVain() const;               // likewise
    static bool IsAnybodyInPicture();       // of the enemies
    // Of the enemies beside them.
    bool IsAnybodyNear(const std::function<bool(const CKHkQ4Enemy&)>& a_rIsOne) const;

    bool m_bOn = false;
    u32 m_ui32Lesson = k_Strike;
    f32 m_fTime = 0.0f; // while it can be tried; below 0 it is still to come
    bool m_bTried = false;
    std::array<Pupil, k_ui32InputPlayerCount> m_aPupils;
};
