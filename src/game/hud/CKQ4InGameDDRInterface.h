#pragma once

// The lane of a player who dances: arrows move towards a mark, where they are to be answered.

#include "ui/menu/CKMenuInterfaceBase.h"

#include <array>

class CKHkQ4DDR;
class CKInputIconNodeFx;
class CKLocText;

class CKQ4InGameDDRInterface : public CKMenuInterfaceBase
{
public:
    enum Bound : u8
    {
        k_HitZone,
        k_BoundCount = 5
    };
    enum Out : u8
    {
        k_OpenLane = 1,
        k_ShowRating = 3,
        k_Open,
        k_HideLane,
        k_ScoreChanged,
        k_HitZonePlace,
        k_RatingText,
        k_ScoreText,
        k_OutCount
    };
    enum In : u8
    {
        k_IsOpen = 6,
    };
    enum Markers : u8
    {
        k_RightStep,
        k_WrongStep,
    };
    static constexpr u32 k_ui32MostArrows = 10; // at a time

    explicit CKQ4InGameDDRInterface(u32 a_ui32InMessages);
    void ResetLayout() override;
    bool ResumeFlash(bool a_bResume) override; // the arrows aren't part of the movie
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

    void Start(CKHkQ4DDR& a_rDance);
    void Stop();
    void SetTempo(f32 a_fSeconds); // from the lane's end to the mark
    // So long ago. True: the last of the ring.
    bool SpawnArrow(u8 a_ui8Direction, f32 a_fAge = 0.0f);
    void ShiftArrows(f32 a_fSeconds); // as if so much more time had passed
    void DropOldestArrow();           // answered well
    void MarkMiss();                  // answered wrongly
    void ShowRating(const CKLocText* a_pText);
    void SetScore(u32 a_ui32Score);
    void SetArrowsHidden(bool a_bHidden);
    u8 GetOldestArrowDirection() const; // 0 without one
    f32 GetOldestArrowTime() const;     // since it was spawned; -1 without one

private:
    enum class Phase : u8
    {
        Idle,
        Opening,
        Running,
    };
    struct Arrow
    {
        u8 m_ui8Direction = 0;
        f32 m_fTime = 0.0f; // since it was spawned
        CKInputIconNodeFx* m_pIcon = nullptr;
    };

    Arrow& GetArrow(u32 a_ui32Place) { return m_aArrows[(m_ui32Oldest + a_ui32Place) % k_ui32MostArrows]; }
    void RemoveOldest();
    void RemoveArrows();
    CKVector2 GetHitZone() const;
    void PlaceArrow(const Arrow& a_rArrow) const;
    void CoverArrows();
    void UpdateOpening(f32 a_fSeconds);
    void UpdateArrows(f32 a_fSeconds);

    Phase m_ePhase = Phase::Idle;
    CKHkQ4DDR* m_pDance = nullptr;
    f32 m_fTempo = 1.0f;
    f32 m_fPatience = 0.0f; // until the movie is told again to open
    std::array<Arrow, k_ui32MostArrows> m_aArrows;
    u32 m_ui32Oldest = 0;
    u32 m_ui32ArrowCount = 0;
    bool m_bArrowsHidden = false;
};

class CKQ4InGameDDRLeftInterface : public CKClass<CKQ4InGameDDRLeftInterface, CKQ4InGameDDRInterface, 12, 465>
{
public:
    CKQ4InGameDDRLeftInterface() : CKClass(8u) {}
};

class CKQ4InGameDDRRightInterface : public CKClass<CKQ4InGameDDRRightInterface, CKQ4InGameDDRInterface, 12, 467>
{
public:
    CKQ4InGameDDRRightInterface() : CKClass(7u) {}
};
