#pragma once

// A notice about a controller: it goes by itself, or when somebody has read it.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuNunchuk : public CKClass<CKQ4MenuNunchuk, CKMenuInterfaceBase, 12, 479>
{
public:
    CKQ4MenuNunchuk();
    void Update(CKStatePhase a_ePhase, u8 a_ui8Other) override;

private:
    f32 m_fShowTime = 0.0f; // seconds
};
