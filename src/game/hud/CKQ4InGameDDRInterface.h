#pragma once

// The lane of a player who dances: arrows move towards a mark, where they are to be answered.

#include "ui/menu/CKMenuInterfaceBase.h"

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

    using CKMenuInterfaceBase::CKMenuInterfaceBase;

    void Start(CKBaseObject& a_rDance);
    void Stop();
    void SetTempo(f32 a_fSeconds);      // from the lane's end to the mark
    bool SpawnArrow(u8 a_ui8Direction); // true: the last of the ring
    void DropOldestArrow();             // answered well
    void MarkMiss();                    // answered wrongly
    void ShowRating(const CKLocText* a_pText);
    void SetScore(u32 a_ui32Score);
    void SetArrowsHidden(bool a_bHidden);
    u8 GetOldestArrowDirection() const;
    f32 GetOldestArrowTime() const; // since it was spawned; -1 without one
};

class CKQ4InGameDDRLeftInterface : public CKClass<CKQ4InGameDDRLeftInterface, CKQ4InGameDDRInterface, 12, 465>
{
public:
    CKQ4InGameDDRLeftInterface();
};

class CKQ4InGameDDRRightInterface : public CKClass<CKQ4InGameDDRRightInterface, CKQ4InGameDDRInterface, 12, 467>
{
public:
    CKQ4InGameDDRRightInterface();
};
