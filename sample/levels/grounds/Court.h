#pragma once

// Corner D of the practice green: two rows of six bays, with a mechanism in each and a lever that sets it off. A bay is
// 5.7 m wide and 7.8 m deep, and its z leads out of it.

#include "sample/levels/Workshop.h"

void AddCourt(Workshop& a_rShop, const Place& a_rMiddle);

void AddRopeBay(Workshop& a_rShop, const Place& a_rBay);
void AddBridgeBay(Workshop& a_rShop, const Place& a_rBay);
void AddWallBay(Workshop& a_rShop, const Place& a_rBay);
void AddPlankBay(Workshop& a_rShop, const Place& a_rBay);
void AddLedgeBay(Workshop& a_rShop, const Place& a_rBay);
void AddMossBay(Workshop& a_rShop, const Place& a_rBay);
void AddLightBays(Workshop& a_rShop, const Place& a_rMiddle); // three in a row
void AddSawBay(Workshop& a_rShop, const Place& a_rBay);
