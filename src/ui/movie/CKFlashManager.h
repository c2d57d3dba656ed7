#pragma once

// Plays the animated menus and displays of the level.

#include "core/CKBaseObject.h"

#include <vector>

class CKFlashUI;
class CKInputActionMap;

class CKFlashManager : public CKClass<CKFlashManager, CKBaseObject, 13, 28>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    CKFlashManager();
    ~CKFlashManager() override;
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;

    // Not those that their owners drive.
    void UpdateAll(const CKTimer& a_rTimer);
    void RenderAll(const CKTimer& a_rTimer);
    void LayoutAll();
    void ApplyFontsAll();
    void RefreshTextsAll();
    void StopAllPlaying();

    void SelectInput(); // the menu actions, which movies may hear

    std::vector<CKFlashUI*> m_apUIs; // in the order of drawing
    bool m_bModal = false;           // a message box is open: it alone hears the keys
    const CKInputActionMap* m_pInputRow = nullptr;

private:
    template <class Operation, class... T>
    void SendToDriven(Operation a_Operation, const T&... a_rArguments);
};
