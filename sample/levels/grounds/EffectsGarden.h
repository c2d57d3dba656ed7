#pragma once

// The effects garden of the practice green: a path with a plate for each effect. Whoever steps on one sees it on the
// lawn before him, again and again.
//
// An exhibit is a function here and a line in EffectsGarden.cpp.

#include "sample/levels/Workshop.h"

class CKFxDataBase;
class CKHkShowEffect;

struct Exhibit
{
    // For things of their own: a class derived from CKHkShowPlate.
    template <class Show>
    Show* AddShow(f32 a_fInterval = 2.5f) const
    {
        auto* pShow = m_rShop.m_rLevel.AddActor<Show>();
        pShow->m_Plate = m_Plate;
        pShow->m_fInterval = a_fInterval;
        return pShow;
    }
    // The effect plays so far from the place, along its axes.
    CKHkShowEffect* AddEffect(CKFxDataBase& a_rData, const CKVector3& a_vOffset = {}, f32 a_fInterval = 2.5f) const;

    Workshop& m_rShop;
    Place m_Place; // on the lawn; faces the plate
    CKSphere m_Plate;
};

void AddEffectsGarden(Workshop& a_rShop, const Place& a_rMiddle);

void ShowBells(const Exhibit& a_rExhibit);     // input icons
void ShowWalkers(const Exhibit& a_rExhibit);   // target cursor
void ShowHourglass(const Exhibit& a_rExhibit); // counter
void ShowLamps(const Exhibit& a_rExhibit);
void ShowFireBall(const Exhibit& a_rExhibit);

void ShowGeyser(const Exhibit& a_rExhibit);      // particle effect
void ShowPetalPopper(const Exhibit& a_rExhibit); // the same, in a burst
void ShowFireworks(const Exhibit& a_rExhibit);   // particle sequencer
void ShowSplash(const Exhibit& a_rExhibit);
void ShowDuck(const Exhibit& a_rExhibit);       // ripples
void ShowGrindstone(const Exhibit& a_rExhibit); // sparks
void ShowBlast(const Exhibit& a_rExhibit);
void ShowArc(const Exhibit& a_rExhibit);
void ShowLightning(const Exhibit& a_rExhibit);
void ShowBlade(const Exhibit& a_rExhibit);   // trail
void ShowSwallow(const Exhibit& a_rExhibit); // hedge-hop trails
void ShowFurrow(const Exhibit& a_rExhibit);  // trail shock wave
void ShowSlowFountain(const Exhibit& a_rExhibit);
void ShowMirror(const Exhibit& a_rExhibit); // lens flare

void ShowMist(const Exhibit& a_rExhibit);

// On the picture.
void ShowRedFilter(const Exhibit& a_rExhibit);
void ShowFlash(const Exhibit& a_rExhibit);
void ShowRipple(const Exhibit& a_rExhibit);
void ShowGoldenGlow(const Exhibit& a_rExhibit);
void ShowBlueGlow(const Exhibit& a_rExhibit); // reaches into the golden one: the last one shows
void ShowDizziness(const Exhibit& a_rExhibit);
void ShowClouds(const Exhibit& a_rExhibit);
