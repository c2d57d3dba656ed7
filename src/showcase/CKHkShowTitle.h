#pragma once

// The last words of a story, over the picture. They come once, when a script switches them on, count what has been
// found, and fade by themselves.

#include "mechanisms/CKHkMecaBase.h"

#include <array>

class CKLocTextAccessor;
class CText2d;

class CKHkShowTitle : public CKClass<CKHkShowTitle, CKHkMecaBase, 2, 471>
{
public:
    enum Text : u32 // of the accessor
    {
        k_Title,
        k_Outlook,
        k_Larks,
        k_Pennies,
    };
    static constexpr std::size_t k_LineCount = 3;

    void TransferBody(CKBodyIo& a_rIo) override;
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override; // k_MsgSwitchOn
    void Deactivate() override;
    void Update(const CKTimer& a_rTimer) override;

    std::array<CText2d*, k_LineCount> m_apLines = {}; // title, outlook, what has been found
    CKLocTextAccessor* m_pTexts = nullptr;
    f32 m_fSeconds = 7.0f; // from the first to the last of it

private:
    void Show();
    void Hide();
    void WriteFinds(CText2d& a_rLine) const;

    f32 m_fLeft = 0.0f;
    bool m_bSaid = false;
};
