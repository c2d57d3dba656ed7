#pragma once

// Its node is where the viewer stands, for whoever leaves the view to a hero free. In a fight it goes round him at a
// walk only, and waits while a player turns the view: nobody has to run round him for that. Whom a hero holds is seen
// whole. Once the fight is over, the view shows where the way goes on.

#include "engine/CKHkBase.h"

class CKHkShowViewer : public CKClass<CKHkShowViewer, CKHkBase, 2, 475>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void OnLevelRestart() override { m_bFights = false; }
    void Update(const CKTimer& a_rTimer) override;

    bool m_bEnemiesGiveWay = true; // to whoever the camera watches

private:
    void ShowHeldOnes() const;

    f32 m_fView = 0.0f; // headings, from the hero
    f32 m_fHeading = 0.0f;
    bool m_bFights = false;
};
