#pragma once

// Everything flat in front of the scene: texts, pictures, menus and the message box.

#include "core/CKBaseObject.h"

class CFlashMessageBox2d;

class CManager2d : public CKClass<CManager2d, CKBaseObject, 13, 16>
{
public:
    CFlashMessageBox2d* m_pMessageBox = nullptr;
};
