#pragma once

// Honours whoever has won in an event game: both heroes come to a place of their own, where one cheers and the other
// hangs his head. Who has competed with nobody stands there alone. After a series there are a fanfare and fireworks,
// too.

#include "contests/CKContestButton.h"
#include "contests/CKContestHeroes.h"
#include "contests/CKContestView.h"
#include "events/CKEventList.h"
#include "mechanisms/CKHkMecaBase.h"

class CKHkVarnithGameBase;
class CKSoundList;
class CParticlesNodeFx;

class CKHkHonours : public CKClass<CKHkHonours, CKHkMecaBase, 2, 474>
{
public:
    enum Clip : u8
    {
        k_Joy,
        k_Sorrow,
        k_ClipCount
    };
    enum Sound : u8
    {
        k_Fanfare,
        k_Cheers,
        k_SoundCount
    };
    enum Message : u16
    {
        k_HonourSeries = 0x960, // the winner
    };

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;
    void Freeze() override { m_aButtons = {}; }
    void OnRestartBegin() override { GiveBack(); }
    void OnLevelStop() override { GiveBack(); }
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    // --- From the level's file
    CKHkVarnithGameBase* m_pContest = nullptr;
    f32 m_fContestsEnd = 0.8f; // seconds in which the contest shows its own one
    f32 m_fSeconds = 2.5f;
    f32 m_fSeriesSeconds = 9.0f;
    std::array<CKVector3, 2> m_avPlaces; // by player
    CKVector3 m_vFacing;
    CKVector3 m_vEye;
    CKVector3 m_vTarget;
    CKContestHeroes m_Heroes{*this};
    CKContestView m_View{*this};
    std::array<CParticlesNodeFx*, 3> m_apConfetti = {};
    CKSoundList* m_pSounds = nullptr;
    CKEventList m_SeriesBegins;
    CKEventList m_SeriesOver;

private:
    void GiveBack();
    void LineUp(i32 a_i32Lead); // of the first player; 0: both have won
    void HonourSeries(u32 a_ui32Winner);
    void Celebrate();
    void ShowView();
    void EndSeries();
    bool IsSeriesOver();

    bool m_bOn = false;     // it has the heroes
    bool m_bSeries = false; // until that is over
    u32 m_ui32Winner = 0;   // of the series
    f32 m_fTime = 0.0f;     // since the winner has been told
    u32 m_ui32Confetti = 0; // how often some has been thrown
    std::array<CKContestButton, 2> m_aButtons;
};
