// The stall in the village square, where heroes learn moves.

#include "engine/CKLocTextAccessor.h"
#include "game/menus/CKQ4MenuShop.h"
#include "game/menus/CKQ4MenuSkill.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/Icons.h"
#include "sample/ui/Moves.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

namespace
{
using Page = CKQ4MenuShop;

// What each item does.
const Words k_aaEffects[Page::k_ui8ItemCount] = {
    {u"End a rush with a blow that sweeps all round.", u"Finissez une charge d'un coup qui balaie tout autour."},
    {u"Turn on the spot, and everybody near gets his share.", u"Tournez sur place : chacun autour aura sa part."},
    {u"Take one by the feet and hit the others with him.", u"Prenez-en un par les pieds pour frapper les autres."},
    {u"The same, for those who stand farther off.", u"Pareil, pour ceux qui sont plus loin."},
    {u"Jump with one in your hands, and come down on him.", u"Sautez avec l'un d'eux, et retombez dessus."},
    {u"A gift! Two become a storm, as long as the fizz lasts.",
     u"Cadeau ! À deux, une tempête, tant que dure la limonade."},
    {u"Beat a few in a row, and your blows grow stronger.", u"Battez-en plusieurs de suite : vos coups se renforcent."},
    {u"Beat many in a row, and they grow stronger still.", u"Battez-en beaucoup de suite : encore plus forts."},
};

// And the keys that do it, unless that is done by itself.
Words Describe(u8 a_ui8Item)
{
    const Words &raEffect = k_aaEffects[a_ui8Item],
                &raHint = GetMove(CKQ4MenuSkill::k_aui8SoldMoves[a_ui8Item + 1]).m_aHint;
    Words aWords;
    for (std::size_t i = 0; i < aWords.size(); ++i)
        aWords[i] = raHint[i].find(u'#') != std::u16string::npos ? raEffect[i] + u"\\n" + raHint[i] : raEffect[i];
    return aWords;
}

// The words appear while the button has the focus.
void Explain(Screens& r, CKInterfaceButton& a_rButton, CText2d& a_rLine, const Words& a_raWords)
{
    CKLocTextAccessor* pWords = r.AddWords(a_raWords);
    for (const auto eState : {CKInterfaceButton::k_Focused, CKInterfaceButton::k_FocusedDisabled})
        a_rButton.m_aStates[eState].m_Actions.m_aTexts = {{&a_rLine, pWords}};
}
} // namespace

void AddShop(Screens& r)
{
    constexpr CKColour k_Number = {160, 84, 24, 255};
    auto page = r.AddPage<Page>(Screen::k_Shop, {u"Moves for sale", u"Coups à vendre"},
                                {.m_fWidth = 1.27f, .m_fRowStep = 0.084f, .m_afColumns = {0.57f, 0.54f}});
    const gfx::Ref<gfx::Texture> pSeal = r.m_rLevel.AddTexture("UiSeal", PaintSeal());
    std::vector<CKInterfaceButton*> apItems;
    for (u8 item = 0; item < Page::k_ui8ItemCount; ++item)
    {
        const Move& rMove = GetMove(CKQ4MenuSkill::k_aui8SoldMoves[item + 1]);
        apItems.push_back(page.AddButton(item, rMove.m_aName));
        page.AddMark(Page::k_FirstMark + item, pSeal);
        page->m_aui32Prices[item] = rMove.m_ui32Price;
    }
    page.NextColumn();
    CText2d* pWhat = page.AddLine(Page::k_Effect, 4);
    page.AddLine(Page::k_Status);
    page.AddLine(Page::k_Price, 2)->m_HighlightColor = k_Number;
    CKInterfaceButton* pBack = page.AddBack(Page::k_Back, {u"Back to the square", u"Retour à la place"});
    for (u8 item = 0; item < Page::k_ui8ItemCount; ++item)
        Explain(r, *apItems[item], *pWhat, Describe(item));
    Explain(r, *pBack, *pWhat, {u"Wendel waves.", u"Wendel fait signe."});

    page->m_pTexts =
        r.AddTexts({{u"You know this one.", u"Vous le connaissez."},
                    {u"Not yet. Travel on first!", u"Pas encore. Voyagez d'abord !"},
                    {u"Too expensive", u"Trop cher"},
                    {u"For Joss and Orla", u"Pour Joss et Orla"},
                    {u"First the swing!", u"D'abord le manège !"},
                    {u"First warm hands!", u"D'abord les mains chaudes !"},
                    {u"Shall Joss and Orla learn this move?\\nIt costs %SHOP_PRICE% of your %COINS% pennies.",
                     u"Joss et Orla apprennent ce coup ?\\nIl coûte %SHOP_PRICE% de vos %COINS% sous."},
                    {u"To pay: %SHOP_PRICE%\\nYour pennies: %COINS%", u"À payer : %SHOP_PRICE%\\nVos sous : %COINS%"}});
    page->m_pSounds = Sounds(r.m_rWorld, r.m_rLevel).AddCoins();
}
