#pragma once

// Evening falls over a level when a script switches it on: a shade over the picture, another sky, lamps that glow, and
// music of its own. Its node shows the lamps' glow.

#include "core/CKMath.h"
#include "core/CKShapes.h"
#include "mechanisms/CKHkMecaBase.h"

#include <vector>

class CColorizedScreenFx;
class CKFxDataBase;
class CKMusicPlayList;

class CKHkShowEvening : public CKClass<CKHkShowEvening, CKHkMecaBase, 2, 411>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn, k_MsgSwitchOff
    void SetEnabled(bool a_bEnabled) override;                                         // at once
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    f32 m_fSeconds = 6.0f;                  // until it is there
    CColorizedScreenFx* m_pShade = nullptr; // nobody else's
    CKColour m_ShadeColour;                 // what it takes from the picture
    CNode* m_pSky = nullptr;
    CKFxDataBase* m_pSun = nullptr; // dazzles by day
    CKMusicPlayList* m_pMusic = nullptr;
    std::vector<CKSphere> m_aLamps;

private:
    void Switch(bool a_bOn);
    void ShowShade();
    void ShowLamps();

    bool m_bOn = false;
    bool m_bSwitched = false; // music and sun follow with the next frame
    f32 m_fShare = 0.0f;
    f32 m_fTime = 0.0f; // of the flickering
};
