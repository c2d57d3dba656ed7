#include "game/menus/CKQ4MenuPostCard.h"

#include "audio/CKSoundList.h"
#include "core/CKBits.h"
#include "core/CKBodyIo.h"
#include "core/CKClass.h"
#include "engine/CKGameStructureBase.h"
#include "engine/CKLocTextAccessor.h"
#include "game/CKQ4GameManager.h"
#include "game/menus/PageParts.h"
#include "game/progress/CKQ4Player.h"
#include "script/speech/CKSekensLauncherCpnt.h"
#include "ui/widgets/CKInterfaceButton.h"

static const CKClassDescriptor<CKQ4MenuPostCard> s_Descriptor;

static CKQ4Player& GetPlayer()
{
    return *CKQ4GameManager::Get()->GetCurrentPlayer();
}

CKQ4MenuPostCard::CKQ4MenuPostCard() : CKClass({.m_ui8Screen = Screen::k_PostCard, .m_ui32BoundObjects = k_BoundCount})
{
}

void CKQ4MenuPostCard::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    if (a_rIo.IsIn(CKLoadContext::Level))
        a_rIo.Fields(m_aui32Prices, m_Film.m_pWords, m_pTexts, m_pSounds);
}

CKInterfaceButton* CKQ4MenuPostCard::GetCard(u8 a_ui8Card) const
{
    return a_ui8Card < k_ui8CardCount ? CastTo<CKInterfaceButton>(GetWidget(a_ui8Card)) : nullptr;
}

CKQ4MenuPostCard::Text CKQ4MenuPostCard::GetStatus(u8 a_ui8Card) const
{
    if (GetPlayer().m_ui32PostcardsBought >> a_ui8Card & 1)
        return k_Bought;
    return m_aui32Prices[a_ui8Card] <= GetPlayer().m_ui32Money ? k_ForSale : k_TooExpensive;
}

void CKQ4MenuPostCard::Update(CKStatePhase a_ePhase, u8)
{
    if (a_ePhase == CKStatePhase::Update)
        return m_Film.Update();
    m_Film.Forget();
    if (a_ePhase == CKStatePhase::Enter)
        Enter();
}

// The money is that of the adventure which was saved or loaded last.
void CKQ4MenuPostCard::Enter()
{
    CKQ4GameManager& rGame = *CKQ4GameManager::Get();
    GetPlayer().CopyFrom(*rGame.GetCopyPlayer());
    rGame.m_pGameStructure->RestorePlayerState(GetPlayer());
    m_bBoughtNow = false;
    OfferCards();
    for (u8 card = 0; card < k_ui8CardCount; ++card)
        ReleaseFilm(card);
    Describe(k_Back);
}

void CKQ4MenuPostCard::OfferCards() const
{
    WriteLine(*this, k_Money, GetPlayer().m_ui32Money);
    for (u8 card = 0; card < k_ui8CardCount; ++card)
        if (CKInterfaceButton* pCard = GetCard(card))
            pCard->SetDisabled(GetStatus(card) == k_TooExpensive);
}

// Only a card that has been bought shows its film when it is pressed.
void CKQ4MenuPostCard::ReleaseFilm(u8 a_ui8Card) const
{
    if (CKInterfaceButton* pCard = GetCard(a_ui8Card))
        pCard->m_bNoActions = GetStatus(a_ui8Card) != k_Bought;
}

void CKQ4MenuPostCard::OnWidgetState(u8 a_ui8Widget, u8 a_ui8State, WidgetPhase a_ePhase)
{
    using Card = CKInterfaceButton;
    if (a_ePhase == k_BeforeRequest && a_ui8State == Card::k_Pressed)
        ReleaseFilm(a_ui8Widget);
    if (a_ePhase != k_AfterRequest)
        return;
    if (a_ui8State == Card::k_Focused || a_ui8State == Card::k_FocusedDisabled)
        Describe(a_ui8Widget);
    else if (a_ui8State == Card::k_Pressed)
        OnPressed(a_ui8Widget);
}

void CKQ4MenuPostCard::OnPressed(u8 a_ui8Widget)
{
    const CKInterfaceButton* pCard = GetCard(a_ui8Widget);
    if (pCard && GetStatus(a_ui8Widget) == k_Bought)
        m_Film.Follow(*pCard, a_ui8Widget);
    else if (pCard)
        Buy(a_ui8Widget);
    else if (a_ui8Widget == k_Back && m_bBoughtNow)
        CKQ4GameManager::Get()->RequestSaveIfAllowed(false, false);
}

void CKQ4MenuPostCard::Buy(u8 a_ui8Card)
{
    if (!BuyOnPage(m_pTexts, k_AskPurchase, m_aui32Prices[a_ui8Card], m_pSounds))
        return;
    SetBit(GetPlayer().m_ui32PostcardsBought, a_ui8Card, true);
    m_bBoughtNow = true;
    OfferCards();
    Describe(a_ui8Card);
}

void CKQ4MenuPostCard::Describe(u8 a_ui8Widget) const
{
    const CKInterfaceButton* pCard = GetCard(a_ui8Widget);
    if (!pCard)
    {
        WriteLine(*this, k_Price, 0);
        ClearLine(*this, k_Status);
        ClearLine(*this, k_Description);
        return;
    }
    const Text eStatus = GetStatus(a_ui8Widget);
    WriteLine(*this, k_Price, eStatus == k_Bought ? 0 : m_aui32Prices[a_ui8Widget]);
    WriteLine(*this, k_Status, m_pTexts, eStatus);
    WriteLine(*this, k_Description, pCard->m_aStates[CKInterfaceButton::k_Focused].m_pText, 1);
}
