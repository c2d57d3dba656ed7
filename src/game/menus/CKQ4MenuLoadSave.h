#pragma once

// The page of save slots. The save and load sequences wait for what the player does there.

#include "ui/menu/CKMenuInterfaceBase.h"

class CKQ4MenuLoadSave : public CKClass<CKQ4MenuLoadSave, CKMenuInterfaceBase, 12, 428>
{
public:
    CKQ4MenuLoadSave();

    void RequestClose();

    bool m_bErase = false; // what the player wants of the chosen slot
    bool m_bMark = false;
    bool m_bBack = false;
};
