#pragma once

// Shows the heroes the way to the nearest cage with birds in it.

#include "mechanisms/CKHkMecaBase.h"

class CKHkQ4Compass : public CKClass<CKHkQ4Compass, CKHkMecaBase, 2, 77>
{
public:
    void SetVisible(bool a_bVisible, bool a_bAtOnce); // otherwise the heroes take it out and put it away
    bool IsVisible() const { return m_bVisible; }

private:
    bool m_bVisible = false;
};
