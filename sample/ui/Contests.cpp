// What a player sees of a contest: its messages and the clock in the middle, each player's score and gauges on his
// side.

#include "authoring/MenuFonts.h"
#include "engine/CKLocTextAccessor.h"
#include "game/hud/CKQ4InGameVarnithCenter.h"
#include "game/hud/CKQ4InGameVarnithSides.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/Icons.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CText2d.h"

namespace
{
constexpr CKColour k_White = {255, 255, 255, 255};
constexpr CKColour k_Gold = {255, 212, 96, 255};

// --- Middle

using Centre = CKQ4InGameVarnithCenter;

CKLocTextAccessor* AddMessages(Screens& r)
{
    return r.AddTexts({{u"Ready?", u"À vos marques..."},
                       {u"Steady...", u"Prêts ?"},
                       {u"Go!", u"Partez !"},
                       {u"That's it!", u"C'est fini !"},
                       {u"Attempt ", u"Essai "},
                       {u"False start!", u"Faux départ !"},
                       {u"Foul!", u"Faute !"}});
}

void AddCentre(Screens& r)
{
    auto display = r.AddDisplay<Centre>(Display::k_EventCentre);
    Clip message = display.AddClip({0.667f, 0.765f}, Clip::Hidden); // above everybody's head
    Plate(message, r.m_Look.m_pHeader, 0.25f, 0.04f).SetPlace({}, {0.53f, 0.13f});
    Clip wide = message.AddClip({}, Clip::Hidden); // over the other plate, for whoever wins a series
    Plate(wide, r.m_Look.m_pHeader, 0.25f, 0.045f).SetPlace({}, {1.0f, 0.17f});
    display.Out(Centre::k_ShowMessage, message.Show("ShowMessage", display.In(Centre::k_MessageIsThere)));
    display.Out(Centre::k_HideMessage, message.Hide("HideMessage", {0.0f, 0.1f}));
    Clip words = message.AddClip({}); // each message lands anew on the plate
    const gfx::Movie::Pose small = {.m_vScale = {0.5f, 0.5f}};
    const gfx::Movie::Pose large = {.m_vScale = {1.2f, 1.2f}};
    words.On("ShowMessage", {{0.0f, small}, {0.14f, large}, {0.26f, {}}});
    wide.Hide("ShowMessage");
    words.On("WidenMessage", {{0.0f, small}, {0.14f, {.m_vScale = {2.0f, 2.0f}}}, {0.4f, {.m_vScale = {1.8f, 1.8f}}}});
    display.Out(Centre::k_WidenMessage, wide.Show("WidenMessage"));
    display.Out(Centre::k_MessageText, words.AddText("Message", {}, 0.095f, 0.45f, r.m_Look.m_Title));

    Clip timer = display.AddClip({0.667f, 0.9f}, Clip::Hidden);
    display.Out(Centre::k_ShowTimer, timer.Show("ShowTimer"));
    display.Out(Centre::k_HideTimer, timer.Hide("HideTimer", {0.0f, 0.15f}));
    display.Carry(Centre::k_TimerText, timer, r.AddText(1.2f, {0.6f, 0.16f}, k_White, MenuFonts::k_Outlined),
                  CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode);
    display->m_fMessageTime = 0.7f;
    display->m_fWinnerTime = 2.5f;
    display->m_fTimerWarning = 10.0f;
    display->m_TimerColor = k_White;
    display->m_TimerWarningColor = {255, 112, 84, 255};
    display->m_pStageTexts = AddMessages(r);
    display->m_pStageSounds = Sounds(r.m_rWorld, r.m_rLevel).AddContestCalls();
}

// --- Sides

using Side = CKQ4ContestPanel;

// A portrait, and two bars towards the middle of the picture.
void AddGauges(Screens& r, ScreenDraft& a_rDisplay, CKContestGauges& a_rGauges, const CKContestGauges::Parts& a_rParts,
               const std::string& a_rsName, CKVector2 a_vPlace, CKColour a_Colour)
{
    constexpr f32 k_fPortrait = 0.13f;
    constexpr CKVector2 k_vBars = {0.19f, 0.03f};
    const f32 inwards = a_rParts.m_bFromRight ? -1.0f : 1.0f;
    Clip gauges = a_rDisplay.AddClip(a_vPlace, Clip::Hidden);
    Clip bars = gauges.AddClip({inwards * k_fPortrait * 0.58f, -k_vBars.y * 0.5f});
    a_rDisplay.Out(a_rParts.m_ui8Show, gauges.Show("Show" + a_rsName));
    a_rDisplay.Out(a_rParts.m_ui8Hide, gauges.Hide("Hide" + a_rsName, {inwards * -0.25f, 0.0f}));
    a_rDisplay.AddGauge(a_rParts.m_ui8Bars, bars, k_vBars,
                        r.m_rLevel.AddTexture(("UiBar" + a_rsName).c_str(), PaintBarFill(a_Colour)),
                        a_rGauges.m_aSettings);
    a_rDisplay.Carry(a_rParts.m_ui8Portrait, gauges, r.AddPicture({k_fPortrait, k_fPortrait}),
                     CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_SizedByCode);
    a_rDisplay.Sway(a_rParts.m_ui8Portrait, 0.05f, 1.2f);
}

// The portrait, and a number on a board.
void AddScore(Screens& r, ScreenDraft& a_rDisplay, const Side& a_rSide, CKVector2 a_vPlace, f32 a_fInwards)
{
    constexpr f32 k_fPortrait = 0.15f;
    constexpr CKVector2 k_vBoard = {0.29f, 0.11f}; // on a narrow picture, notices stand between them
    Clip score = a_rDisplay.AddClip(a_vPlace, Clip::Hidden);
    const CKVector2 vBoard = {a_fInwards * (k_vBoard.x * 0.5f + 0.01f), 0.0f};
    Plate(score, r.m_Look.m_pHeader, 0.25f, 0.04f).SetPlace(vBoard, k_vBoard);
    Clip number = score.AddClip(vBoard + CKVector2{a_fInwards * 0.03f, 0.0f});
    a_rDisplay.Out(a_rSide.GetOut(Side::k_ScoreText), number.AddText("Score", {}, 0.09f, 0.2f, k_Gold));
    a_rDisplay.Out(a_rSide.GetOut(Side::k_ShowScore), score.Show("ShowScore"));
    a_rDisplay.Out(a_rSide.GetOut(Side::k_HideScore), score.Hide("HideScore", {0.0f, 0.2f}));
    a_rDisplay.Out(a_rSide.GetOut(Side::k_ScoreChanged), number.Pulse("ScoreChanged"));
    a_rDisplay.Carry(Side::k_SecondPortrait, score, r.AddPicture({k_fPortrait, k_fPortrait}));

    Clip multiplier = a_rDisplay.AddClip(a_vPlace + CKVector2{a_fInwards * 0.47f, -0.13f}, Clip::Hidden);
    a_rDisplay.Out(a_rSide.GetOut(Side::k_MultiplierText),
                   multiplier.AddText("Multiplier", {}, 0.085f, 0.13f, k_White));
    a_rDisplay.Out(a_rSide.GetOut(Side::k_ShowMultiplier), multiplier.Show("ShowMultiplier"));
    a_rDisplay.Out(a_rSide.GetOut(Side::k_HideMultiplier), multiplier.Hide("HideMultiplier", {0.0f, -0.06f}));
}

void AddSides(Screens& r)
{
    using Left = CKQ4InGameVarnithLeft;
    using Right = CKQ4InGameVarnithRight;
    constexpr f32 k_fEdge = 0.095f;
    constexpr f32 k_fRightEdge = 4.0f / 3.0f - k_fEdge;
    constexpr f32 k_fScores = 0.9f;
    constexpr f32 k_fGauges = 0.75f;
    auto left = r.AddDisplay<Left>(Display::k_EventLeft, CKFlashUI::k_AnchorLeft);
    AddScore(r, left, *left.operator->(), {k_fEdge, k_fScores}, 1.0f);
    AddGauges(r, left, left->m_Gauges, left->m_Gauges.m_Parts, "Gauges", {k_fEdge, k_fGauges}, {96, 176, 224, 255});
    AddGauges(r, left, left->m_PortraitGauges, left->m_PortraitGauges.m_Parts, "Turn", {k_fEdge, k_fGauges},
              {232, 148, 56, 255});
    auto right = r.AddDisplay<Right>(Display::k_EventRight, CKFlashUI::k_AnchorRight);
    AddScore(r, right, *right.operator->(), {k_fRightEdge, k_fScores}, -1.0f);
    AddGauges(r, right, right->m_Gauges, right->m_Gauges.m_Parts, "Gauges", {k_fRightEdge, k_fGauges},
              {96, 176, 224, 255});
}
} // namespace

void AddContestDisplays(Screens& r)
{
    AddCentre(r);
    AddSides(r);
}
