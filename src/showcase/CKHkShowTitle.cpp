#include "showcase/CKHkShowTitle.h"

#include "core/CKClass.h"
#include "core/CKText.h"
#include "core/CKTimer.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "engine/CKMessages.h"
#include "game/CKQ4GameManager.h"
#include "game/progress/CKQ4GameBirdZone.h"
#include "game/progress/CKQ4GameLevel.h"
#include "game/progress/CKQ4GameStructure.h"
#include "game/progress/CKQ4Player.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CText2d.h"

#include <algorithm>
#include <string>

static const CKClassDescriptor<CKHkShowTitle> s_Descriptor;

static CScene2d* GetScene()
{
    return Pages().m_pManager2d ? Pages().m_pManager2d->m_pSceneA : nullptr;
}

void CKHkShowTitle::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_apLines, m_pTexts, m_fSeconds);
}

i32 CKHkShowTitle::HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload)
{
    if (a_ui16Message != k_MsgSwitchOn)
        return Super::HandleMessage(a_ui16Message, a_rPayload);
    if (!m_bSaid)
        Show();
    return k_Handled;
}

void CKHkShowTitle::Deactivate()
{
    Super::Deactivate();
    Hide();
}

void CKHkShowTitle::Show()
{
    if (!GetScene() || !m_pTexts || std::ranges::count(m_apLines, nullptr) > 0)
        return;
    m_bSaid = true;
    m_fLeft = m_fSeconds;
    for (std::size_t i = 0; i < k_LineCount; ++i)
    {
        GetScene()->AddWidget(*m_apLines[i]);
        m_apLines[i]->SetAlpha(0);
        m_apLines[i]->Show();
    }
    m_apLines[0]->SetLocText(m_pTexts->GetText(k_Title));
    m_apLines[1]->SetLocText(m_pTexts->GetText(k_Outlook));
    WriteFinds(*m_apLines[2]);
}

void CKHkShowTitle::WriteFinds(CText2d& a_rLine) const
{
    const CKQ4Player& rPlayer = *CKQ4GameManager::Get()->GetCurrentPlayer();
    // Of the levels where he has found some: he may have begun far on, or never heard of them.
    CKQ4Player::BirdCounts larks = {};
    for (const CKGameLevel* pAny : CKQ4GameManager::Get()->m_pGameStructure->m_Levels)
    {
        CKQ4Player::BirdCounts here = {};
        if (const auto* pLevel = CastTo<CKQ4GameLevel>(pAny))
            for (const CKQ4GameBirdZone* pZone : pLevel->m_BirdZones)
                here = {here.m_ui32Freed + pZone->CountFreed(), here.m_ui32Total + pZone->m_ui32BirdTotal};
        if (here.m_ui32Freed > 0)
            larks = {larks.m_ui32Freed + here.m_ui32Freed, larks.m_ui32Total + here.m_ui32Total};
    }
    std::array<char16_t, 32> aLarks, aPennies;
    const std::size_t larksLength = FormatWide(aLarks, " %u/%u      ", larks.m_ui32Freed, larks.m_ui32Total);
    const std::size_t penniesLength = FormatWide(aPennies, " %u", rPlayer.m_ui32Money);
    std::u16string sFinds;
    const auto append = [&](Text a_eWhat, std::u16string_view a_sNumber)
    {
        if (const CKLocText* pText = m_pTexts->GetText(a_eWhat))
            sFinds.append(pText->GetText()).append(a_sNumber);
    };
    if (larks.m_ui32Freed > 0)
        append(k_Larks, {aLarks.data(), larksLength});
    append(k_Pennies, {aPennies.data(), penniesLength});
    a_rLine.SetString(sFinds);
}

void CKHkShowTitle::Hide()
{
    if (m_fLeft <= 0.0f || !GetScene())
        return;
    m_fLeft = 0.0f;
    for (CText2d* pLine : m_apLines)
        GetScene()->RemoveWidget(pLine);
}

// Line by line.
void CKHkShowTitle::Update(const CKTimer& a_rTimer)
{
    constexpr f32 k_fFade = 0.8f, k_fBetween = 0.7f; // seconds
    if (m_fLeft <= 0.0f)
        return;
    const f32 left = m_fLeft - a_rTimer.FrameTime();
    if (left <= 0.0f)
        return Hide();
    m_fLeft = left;
    for (std::size_t i = 0; i < k_LineCount; ++i)
    {
        const f32 since = m_fSeconds - m_fLeft - k_fBetween * f32(i);
        m_apLines[i]->SetAlpha(u8(255.0f * std::clamp(std::min(since, m_fLeft) / k_fFade, 0.0f, 1.0f)));
    }
}
