#pragma once

// A bench around a lamp, on a low platform. Whoever stops there rests with his friend, Joss lights the lamp, and the
// game goes on beside it.

#include "sample/levels/Workshop.h"

class CKHkSavePoint;

struct SaveLampStart
{
    const char* m_szName;
    u32 m_ui32Start; // neither ever changes
    Words m_aTitle;
    f32 m_fOnward = 90.0f; // where they look then, from where the lamp does
};
// Once the heroes are there. The place faces whoever comes.
CKHkSavePoint& AddSaveLamp(Workshop& a_rShop, const Place& a_rPlace, const SaveLampStart& a_rStart);
// Of all lamps in the level: as two, whoever sits there alone hears that the other one has to come, too.
void CallFriendsToLamps(Workshop& a_rShop);

// Switched on when something has been won, it asks whether to save at the next quiet moment; with true, after a great
// deed, as soon as nobody presses anything.
CKHkBase& GetSaver(SampleLevel& a_rLevel);
