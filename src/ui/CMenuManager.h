#pragma once

// A scene of widgets that is drawn while it is active, and the level's message box.

#include "core/CKBaseObject.h"

class CFlashMessageBox2d;
class CScene2d;

class CMenuManager : public CKClass<CMenuManager, CKBaseObject, 13, 17>
{
public:
    void Unload() override { m_bActive = false; }
    void TransferBody(CKBodyIo& a_rIo) override;

    void Draw(const CKTimer& a_rTimer);

    CScene2d* m_pScene = nullptr;
    CFlashMessageBox2d* m_pMessageBox = nullptr;
    bool m_bActive = false;
};
