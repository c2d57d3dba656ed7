#pragma once

// Everything flat in front of the scene: texts, pictures, menus and the message box.

#include "core/CKBaseObject.h"

class CFlashMessageBox2d;

class CManager2d : public CKClass<CManager2d, CKBaseObject, 13, 16>
{
public:
    enum Event : u32
    {
        k_TextsChanged = 5,
    };

    void NotifyEvent(Event a_eEvent, bool a_bImmediately) {} // otherwise with the next picture

    CFlashMessageBox2d* m_pMessageBox = nullptr;
};
