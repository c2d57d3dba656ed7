#pragma once

// Takes the hero who leads round along a closed curve, until a player touches anything; then he is the player's for
// good, also when he comes back from another level. Whoever has come through the menus wants to play, and is never
// taken along.

#include "engine/CKHkBase.h"
#include "events/CKEventList.h"
#include "showcase/TourGuide.h"

#include <optional>

class CKHeroAccess;

class CKHkShowTour : public CKClass<CKHkShowTour, CKHkBase, 2, 301>
{
public:
    static constexpr u32 k_ui32IsLeading = 100; // a condition for scripts

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) override;
    void OnLevelStart() override;
    void OnLevelRestart() override { OnLevelStart(); }
    void Update(const CKTimer& a_rTimer) override;

    bool IsOver() const { return m_bOver; }
    bool IsLeading() const { return m_pHero != nullptr; }

    CKSplineBase* m_pWay = nullptr; // closed, and on the ground
    f32 m_fPause = 2.5f;            // seconds before he sets out
    f32 m_fSpeed = 5.0f;            // the others keep up with ease
    CKEventList m_PlayerEvents;     // at each start of the level, for whoever has come through the menus

private:
    void Lead(CKHeroAccess& a_rHero, f32 a_fFrameTime);
    void LetGo();

    CKHeroAccess* m_pHero = nullptr; // while he is led
    std::optional<TourGuide> m_Guide;
    f32 m_fPauseLeft = 0.0f;
    bool m_bOver = false;
    bool m_bPlayerCame = false; // and nobody has heard of it yet
};
