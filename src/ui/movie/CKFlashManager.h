#pragma once

// Plays the animated menus and displays of the level.

#include "core/CKBaseObject.h"

#include <vector>

class CKFlashUI;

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

    std::vector<CKFlashUI*> m_apUIs; // in the order of drawing
    bool m_bModal = false;           // a message box is open: it alone hears the keys

private:
    template <class Operation, class... T>
    void SendToDriven(Operation a_Operation, const T&... a_rArguments);
};
