// What heroes can do, with a short film of each move.

#include "engine/CKLocTextAccessor.h"
#include "game/menus/CKQ4MenuSkill.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "sample/films/MoveFilm.h"
#include "sample/ui/Moves.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"
#include "ui/widgets/CText2d.h"

namespace
{
using Page = CKQ4MenuSkill;

// Their order is that of the film's scenes.
const Move k_aMoves[Page::k_ui8MoveCount] = {
    {{u"Blow upon blow", u"Coup sur coup"}, {u"#$3#, again and again", u"#$3#, encore et encore"}},
    {{u"The scythe", u"La faux"}, {u"#$5# near somebody", u"#$5# près de quelqu'un"}},
    {{u"The broom", u"Le balai"}, {u"#$5#, and #$3# at its end", u"#$5#, puis #$3# à la fin"}, 40},
    {{u"The top", u"La toupie"}, {u"Hold #$6#", u"Maintenez #$6#"}, 60},
    {{u"The belly flop", u"Le plat"}, {u"#$5# in the second jump", u"#$5# au second saut"}},
    {{u"The flying kick", u"Le coup de pied"}, {u"#$3# in the air", u"#$3# en l'air"}},
    {{u"Shoulder first", u"L'épaule"}, {u"#$5# in the first jump", u"#$5# au premier saut"}},
    {{u"Got you!", u"Je te tiens !"}, {u"#$4# near somebody", u"#$4# près de quelqu'un"}},
    {{u"The beating", u"Les gifles"}, {u"#$3# while you hold him", u"#$3# en le tenant"}},
    {{u"The throw", u"Le lancer"}, {u"#$4# while you carry him", u"#$4# en le portant"}},
    {{u"Up with you", u"Le porteur"}, {u"#$4# while you hold him", u"#$4# en le tenant"}},
    {{u"The swing", u"Le manège"}, {u"#$5# while you carry him", u"#$5# en le portant"}, 80},
    {{u"The wide swing", u"Le grand manège"}, {u"The same, for more of them", u"Pareil, pour plus de monde"}, 60},
    {{u"The hammer", u"Le marteau"}, {u"Carry him, and #$2# twice", u"Portez-le, et #$2# deux fois"}, 90},
    {{u"The jump", u"Le saut"}, {u"#$2#", u"#$2#"}},
    {{u"The second jump", u"Le second saut"}, {u"#$2# again in the air", u"Encore #$2# en l'air"}},
    {{u"Up the wall", u"En haut du mur"}, {u"Jump at an edge, then #$2#", u"Sautez vers un bord, puis #$2#"}},
    {{u"Down the wall", u"En bas du mur"}, {u"Over the edge, then #$4#", u"Passez le bord, puis #$4#"}},
    {{u"The catch", u"La passe"}, {u"#$3# under a friend's throw", u"#$3# sous le lancer d'un ami"}},
    {{u"The whirlwind", u"Le tourbillon"},
     {u"Fizz, then #$14# #$16# #$15# #$17#", u"Buvez, puis #$14# #$16# #$15# #$17#"}},
    {{u"Off you go, Pell!", u"Vas-y, Pell !"}, {u"#$9#", u"#$9#"}},
    {{u"Warm hands", u"Les mains chaudes"}, {u"Beat a few in a row", u"Battez-en plusieurs de suite"}, 120},
    {{u"Hot hands", u"Les mains brûlantes"}, {u"Beat many in a row", u"Battez-en beaucoup de suite"}, 150},
};
static_assert(k_ui32MoveSceneCount == Page::k_ui8MoveCount + 1);

// Plays on the page, while the world and its music go on behind it.
CKVideoPlayerBase& AddFilm(Screens& r, const gfx::Ref<gfx::Texture>& a_rpScreen)
{
    using Film = CKVideoPlayerBase;
    CKVideoPlayerBase& rFilm = *r.m_rWorld.AddFilm("FILMS\\MOVES.MKV", MakeMoveFilm());
    rFilm.m_ui32Flags =
        Film::k_ToTexture | Film::k_LinearFilter | Film::k_KeepWorld | Film::k_KeepOverlays | Film::k_KeepStreams;
    rFilm.m_pTargetTexture = a_rpScreen;
    r.m_rLevel.m_Contents.m_apObjects.push_back(&rFilm);
    return rFilm;
}

CKWidgetActions::Film AddScene(Screens& r, CKVideoPlayerBase& a_rFilm, u32 a_ui32Scene)
{
    auto* pScene = r.m_rLevel.New<CKVideoSegment>();
    pScene->m_pPlayer = &a_rFilm;
    pScene->m_ui32StartFrame = pScene->m_ui32JumpFrame = pScene->m_ui32LoopFrame =
        a_ui32Scene * k_ui32MoveSceneFrames + 1;
    pScene->m_ui32EndFrame = (a_ui32Scene + 1) * k_ui32MoveSceneFrames;
    pScene->m_eDefaultEndMode = CKVideoSegment::k_Loop;
    return {&a_rFilm, pScene};
}
} // namespace

const Move& GetMove(u32 a_ui32Move)
{
    return k_aMoves[a_ui32Move];
}

void AddSkills(Screens& r)
{
    constexpr CKVector2 k_vScreen = {0.6f, 0.375f};
    constexpr f32 k_fLetters = 0.42f; // small, so that a good part of the moves is in view
    auto page =
        r.AddPage<Page>(Screen::k_Skill, {u"Moves", u"Coups"},
                        {.m_fWidth = 1.28f, .m_fRowStep = 0.058f, .m_fRowGap = 0.008f, .m_afColumns = {0.52f, 0.64f}});
    std::vector<Words> aaNames;
    for (const Move& rMove : k_aMoves)
        aaNames.push_back(rMove.m_aName);
    const CKInterfaceScrollingMenu& rMoves = *page.AddList(Page::k_Moves, aaNames, 10);
    CKInterfaceButton& rBack = *page.AddBack(Page::k_Back, k_aBack);
    page.NextColumn();
    const gfx::Ref<gfx::Texture> pScreen = r.m_rLevel.AddTexture("UiMoves", gfx::Image(8, 5, {120, 108, 150, 255}));
    page.AddScreen(pScreen, k_vScreen);
    CText2d* pHint = page.AddLine(Page::k_Hint);
    page.AddLine(Page::k_Status);
    page.AddFact(Page::k_Price, {u"To pay", u"À payer"});
    page.AddFact(Page::k_Money, {u"Your pennies", u"Vos sous"});

    CKVideoPlayerBase& rFilm = AddFilm(r, pScreen);
    static_cast<CText2d&>(*rBack.m_pTextWidget).SetFontSize(k_fLetters);
    for (u8 move = 0; move < Page::k_ui8MoveCount; ++move)
    {
        auto& rButton = static_cast<CKInterfaceButton&>(*rMoves.m_aItems[move]);
        static_cast<CText2d&>(*rButton.m_pTextWidget).SetFontSize(k_fLetters);
        const CKWidgetActions::Film scene = AddScene(r, rFilm, move);
        CKLocTextAccessor* pWords = r.AddWords(k_aMoves[move].m_aHint);
        for (const auto eState : {CKInterfaceButton::k_Focused, CKInterfaceButton::k_FocusedDisabled})
        {
            rButton.m_aStates[eState].m_Actions.m_aFilms = {scene};
            rButton.m_aStates[eState].m_Actions.m_aTexts = {{pHint, pWords}};
        }
        page->m_aui32Prices[move] = k_aMoves[move].m_ui32Price;
    }
    rBack.m_aStates[CKInterfaceButton::k_Focused].m_Actions.m_aFilms = {AddScene(r, rFilm, Page::k_ui8MoveCount)};
    rBack.m_aStates[CKInterfaceButton::k_Focused].m_Actions.m_aTexts = {{pHint, r.AddWords({})}};
    page->m_pTexts = r.AddTexts({{u"You know this one.", u"Vous le connaissez."},
                                 {u"Nobody teaches it yet.", u"Personne ne l'enseigne encore."},
                                 {u"Too expensive", u"Trop cher"},
                                 {u"For sale in the village", u"En vente au village"}});
}
