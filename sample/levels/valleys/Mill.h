#pragma once

// The mill: a yard below it, a granary beside it, and the hammer's head on its gallery.

#include "sample/levels/Workshop.h"

class CKHkCrumblyZone;
struct PlateGate;

void AddMillYard(Workshop& a_rShop);    // before anything grows there
void AddGranaryGate(Workshop& a_rShop); // once the heroes are there; its plates lie in the yard
void AddMillScenes(Workshop& a_rShop, const PlateGate& a_rGate,
                   std::span<CKHkCrumblyZone* const> a_apHeaps); // first those on plates
void AddClimbersHelp(Workshop& a_rShop);                         // for those in the granary

// Between the granary and its hay loft, where one climbs from wall to wall. Whoever comes looks against its z.
Place GetGranaryGate();
constexpr f32 k_fGranaryGateWidth = 2.04f;
constexpr u32 k_ui32TakesHold = 1; // of the heroes' event lists

CKSphere GetMillGrounds(const Land& a_rLand); // the yard, the mill and the granary
CKBox GetMillRoofs(const Land& a_rLand);      // and the gallery, for whoever stands there
