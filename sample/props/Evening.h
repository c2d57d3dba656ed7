#pragma once

// The evening of a level, which falls when somebody switches it on, and lights all lamps that have been put up by then.

class CKHkShowEvening;
class Workshop;

CKHkShowEvening& AddEvening(Workshop& a_rShop, bool a_bWithMusic = true);
void AddLanterns(Workshop& a_rShop); // the light of Joss's and Orla's; in contests, others may stand in their place
