// What a player sees of the adventure while he plays: hearts and gauges on the left, money on the right, news in the
// middle.

#include "authoring/MenuFonts.h"
#include "authoring/Projectiles.h"
#include "authoring/Sprites.h"
#include "game/hud/CKQ4InGameInterfaceCenter.h"
#include "game/hud/CKQ4InGameInterfaceLeft.h"
#include "game/hud/CKQ4InGameInterfaceRight.h"
#include "levelobjects/projectiles/CKProjectileTypeSplineLock.h"
#include "sample/ui/Icons.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CText2d.h"

gfx::Emitter MakeBurst(const CKColourF& a_rColour, i32 a_i32Count)
{
    gfx::Emitter burst(u32(a_i32Count) * 3);
    burst.m_i32PerEmission = a_i32Count;
    burst.m_fEmissionGap = 0.0f;
    burst.m_fLife = 0.6f;
    burst.m_fLifeVariation = 0.2f;
    burst.m_fSpeed = 0.16f;
    burst.m_fSpeedVariation = 0.08f;
    burst.m_vDirectionVariation = {1.0f, 1.0f, 0.0f};
    burst.m_vForce = {0.0f, -0.3f, 0.0f};
    burst.m_StartColour = a_rColour;
    burst.m_EndColour = {a_rColour.r, a_rColour.g, a_rColour.b, 0.0f};
    burst.m_Sizes = {{0.021f, 0.028f}, {0.006f, 0.008f}, {0.006f, 0.008f}, {}};
    burst.m_Points.emplace();
    return burst;
}

namespace
{
constexpr u32 k_ui32ByCode = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode;
constexpr u32 k_ui32SizedByCode = k_ui32ByCode | CFlashHotSpot::k_SizedByCode;
constexpr CKColour k_White = {255, 255, 255, 255};
constexpr CKColour k_Gold = {255, 212, 96, 255};
constexpr CKColour k_Honey = {240, 168, 48, 255}, k_Chalk = {88, 168, 208, 255}; // strength, and grip
constexpr f32 k_fIcon = 0.095f;
constexpr CKVector2 k_vGauge = {0.23f, 0.022f};

gfx::Ref<gfx::Texture> AddIcon(Screens& r, const char* a_szName, const gfx::Image& a_rPicture)
{
    gfx::Ref<gfx::Texture> pTexture = r.m_rLevel.AddTexture(a_szName, a_rPicture);
    pTexture->m_eAddressU = pTexture->m_eAddressV = gfx::Address::Clamp;
    return pTexture;
}

// Rises from an icon as long as its gauge is low.
gfx::Emitter MakeWarning()
{
    gfx::Emitter flames = MakeBurst({1.0f, 0.45f, 0.2f, 0.8f}, 1);
    flames.m_fEmissionGap = 0.05f;
    flames.m_vBox = {0.05f, 0.02f, 0.0f};
    flames.m_vDirectionVariation = {0.2f, 0.0f, 0.0f};
    flames.m_vForce = {0.0f, 0.1f, 0.0f};
    flames.m_fSpeed = 0.06f;
    flames.m_fSpeedVariation = 0.02f;
    return flames;
}

// A bar with its icon, which comes from the side.
struct GaugeSign
{
    const char* m_szName;
    CKVector2 m_vPlace; // of the icon
    gfx::Ref<gfx::Texture> m_pIcon;
    CKColour m_Colour;
    CKHudGauge::Parts m_Parts; // of the display's tables
};

void AddGaugeSign(Screens& r, ScreenDraft& a_rDisplay, CKHudGauge& a_rGauge, const GaugeSign& a_rSign,
                  const std::string& a_rsThere = {})
{
    const CKHudGauge::Parts& rParts = a_rSign.m_Parts;
    const f32 side = rParts.m_bFromRight ? -1.0f : 1.0f;
    const std::string sName = a_rSign.m_szName;
    Clip sign = a_rDisplay.AddClip(a_rSign.m_vPlace, Clip::Hidden);
    Clip bar = sign.AddClip({side * k_fIcon * 0.55f, -k_vGauge.y * 0.5f});
    a_rDisplay.Out(rParts.m_ui8Show, sign.Show("Show" + sName, a_rsThere));
    a_rDisplay.Out(rParts.m_ui8Hide, sign.Hide("Hide" + sName, {side * -0.2f, 0.0f}));
    // Whoever is up needs the bar no longer: only its icon takes time to go.
    constexpr f32 k_fAtOnce = 0.03f;
    gfx::Movie::Pose pose = bar.GetObject().m_Start;
    bar.On("Show" + sName, {{k_fAtOnce, pose}});
    pose.m_Colour.a = 0;
    bar.On("Hide" + sName, {{k_fAtOnce, pose}});
    a_rDisplay.Out(rParts.m_ui8Place, bar);
    a_rDisplay.AddGauge(rParts.m_ui8Bar, bar, k_vGauge,
                        r.m_rLevel.AddTexture(("UiBar" + sName).c_str(), PaintBarFill(a_rSign.m_Colour)),
                        a_rGauge.m_aSettings);
    a_rDisplay.Carry(rParts.m_ui8Icon, sign, r.AddPicture({k_fIcon, k_fIcon}, a_rSign.m_pIcon), k_ui32SizedByCode);
    a_rDisplay.Sway(rParts.m_ui8Icon, 0.05f, 1.2f);
    a_rDisplay.AddSparks(rParts.m_ui8Raised, MakeBurst({1.0f, 0.85f, 0.4f, 1.0f}, 24),
                         r.m_rLevel.AddTexture("drop", PaintDrop()));
    a_rDisplay.AddSparks(rParts.m_ui8Warning, MakeWarning(), r.m_rLevel.AddTexture("drop", PaintDrop()));
}

// Not in the trials on the lake stage, which count for themselves.
bool DoBlowsCount(const Screens& r)
{
    constexpr i32 k_i32Threshing = 7, k_i32Tune = 12;
    return r.m_rLevel.m_i32Number != k_i32Threshing && r.m_rLevel.m_i32Number != k_i32Tune;
}

// A number beside its icon, or below a word.
struct Counter
{
    Clip m_Clip;
    Clip m_Number; // pulses on its own
};

Counter AddCounter(ScreenDraft& a_rDisplay, CKVector2 a_vPlace, const gfx::Ref<gfx::Texture>& a_rpIcon, u32 a_ui32Text,
                   const char* a_szText, f32 a_fSide = 1.0f)
{
    constexpr f32 k_fWidth = 0.3f;
    constexpr f32 k_fHeight = 0.095f;
    Clip clip = a_rDisplay.AddClip(a_vPlace, Clip::Hidden);
    clip.AddPicture({}, {k_fIcon, k_fIcon}, a_rpIcon);
    Clip number = clip.AddClip({a_fSide * k_fIcon * 0.62f, 0.0f});
    const Clip::Text text = number.AddText(a_szText, {a_fSide * k_fWidth * 0.5f, 0.0f}, k_fHeight, k_fWidth, k_White);
    text.m_rObject.m_Text->m_eJustify = a_fSide > 0.0f ? gfx::Movie::Justify::Left : gfx::Movie::Justify::Right;
    a_rDisplay.Out(a_ui32Text, text);
    return {clip, number};
}

// Blows in quick succession: a number that grows with each, beside its word. Small and near the edge, above the heroes.
void AddCombo(ScreenDraft& a_rDisplay, CKVector2 a_vPlace, const CKQ4FightPanel::Combo& a_rCombo)
{
    Clip combo = a_rDisplay.AddClip(a_vPlace, Clip::Hidden);
    Clip number = combo.AddClip({-0.09f, 0.0f});
    a_rDisplay.Out(a_rCombo.m_ui8Text, number.AddText("Combo", {}, 0.11f, 0.2f, k_Gold));
    a_rDisplay.AddLabel(combo.AddText("Blows", {0.045f, -0.006f}, 0.05f, 0.2f, k_White),
                        {u"in a row!", u"à la suite !"});
    a_rDisplay.Out(a_rCombo.m_ui8Show, combo.Show("ShowCombo"));
    a_rDisplay.Out(a_rCombo.m_ui8Hide, combo.Hide("HideCombo", {0.0f, 0.08f}));
    a_rDisplay.Out(a_rCombo.m_ui8Changed, number.Pulse("ComboChanged", 1.5f));
}
} // namespace

// --- Left

using Left = CKQ4InGameInterfaceLeft;

static void AddHearts(Screens& r, ScreenDraft& a_rDisplay, Left& a_rLeft)
{
    constexpr f32 k_fHeart = 0.1f;
    Clip hearts = a_rDisplay.AddClip({0.08f, 0.92f}, Clip::Hidden);
    a_rDisplay.Out(Left::k_ShowHealth, hearts.Show("ShowHealth", a_rDisplay.In(Left::k_HealthIsThere)));
    a_rDisplay.Out(Left::k_HideHealth, hearts.Hide("HideHealth", {-0.1f, 0.15f}));
    a_rDisplay.Out(Left::k_HeartPlace, hearts);
    CFlashHotSpot& rPlace = *a_rDisplay.Follow(hearts);
    for (const u32 first : {Left::k_HeartFrames, Left::k_HeartFills}) // in front of their frames
        for (u32 i = 0; i < Left::k_ui8HeartCount; ++i)
        {
            a_rDisplay.Carry(first + i, rPlace, r.AddPicture({k_fHeart, k_fHeart}), k_ui32SizedByCode);
            a_rDisplay.Sway(first + i, 0.04f, 1.1f);
        }
    for (u32 i = 0; i < CKHeart::k_ui8Quarters; ++i)
    {
        const std::string sNumber = std::to_string(i + 1);
        a_rLeft.m_apTextures[i] = AddIcon(r, ("UiHeart" + sNumber).c_str(), PaintHeart(i + 1));
        a_rLeft.m_apTextures[10 + i] = AddIcon(r, ("UiSocket" + sNumber).c_str(), PaintHeartSocket(i + 1));
    }
    a_rLeft.m_fHeartSpacing = 0.092f;
    a_rLeft.m_fHeartGap = 0.012f;
    a_rLeft.m_fCurrentHeartScale = 1.25f;
    a_rLeft.m_fHeartScale = 0.9f;
    a_rLeft.m_fHeartScaleSpeed = 1.5f;
    const gfx::Ref<gfx::Texture> pDrop = r.m_rLevel.AddTexture("drop", PaintDrop());
    a_rDisplay.AddSparks(Left::k_HeartGained, MakeBurst({1.0f, 0.85f, 0.5f, 1.0f}, 24), pDrop);
    a_rDisplay.AddSparks(Left::k_HeartLost, MakeBurst({0.9f, 0.2f, 0.2f, 1.0f}, 24), pDrop);
}

static void AddPotion(Screens& r, ScreenDraft& a_rDisplay, Left& a_rLeft)
{
    Clip potion = a_rDisplay.AddClip({0.08f, 0.46f}, Clip::Hidden);
    a_rDisplay.Out(Left::k_ShowPotion, potion.Show("ShowPotion"));
    a_rDisplay.Out(Left::k_HidePotion, potion.Hide("HidePotion", {-0.2f, 0.0f}));
    a_rDisplay.AddGauge(Left::k_PotionBar, potion.AddClip({k_fIcon * 0.55f, -k_vGauge.y * 0.5f}), k_vGauge,
                        r.m_rLevel.AddTexture("UiBarPotion", PaintBarFill({176, 92, 168, 255})),
                        a_rLeft.m_aPotionSettings);
    a_rDisplay.Carry(Left::k_PotionPicture, potion, r.AddPicture({k_fIcon, k_fIcon}, AddIcon(r, "UiFizz", PaintFizz())),
                     k_ui32SizedByCode);
    a_rDisplay.Sway(Left::k_PotionPicture, 0.08f, 1.6f);
}

static void AddLeft(Screens& r)
{
    auto display = r.AddDisplay<Left>(Display::k_Left, CKFlashUI::k_AnchorLeft);
    AddHearts(r, display, *display.operator->());
    if (DoBlowsCount(r))
    {
        AddGaugeSign(r, display, display->m_Gauge,
                     {"Gauge", {0.08f, 0.8f}, AddIcon(r, "UiHoneyPot", PaintHoneyPot()), k_Honey, Left::k_GaugeParts},
                     display.In(Left::k_GaugeIsThere));
        AddCombo(display, {0.19f, 0.57f}, Left::k_ComboParts);
    }
    AddGaugeSign(r, display, display->m_Special,
                 {"Special", {0.08f, 0.68f}, AddIcon(r, "UiChalkBag", PaintChalkBag()), k_Chalk, Left::k_SpecialParts});
    AddPotion(r, display, *display.operator->());
    const Counter stock = // below the first player's prompt
        AddCounter(display, {0.08f, 0.09f}, AddIcon(r, "UiStrawBall", PaintStrawBall()), Left::k_StockText, "Stock");
    Clip clip = stock.m_Clip;
    Clip number = stock.m_Number;
    display.Out(Left::k_ShowStock, clip.Show("ShowStock"));
    display.Out(Left::k_HideStock, clip.Hide("HideStock", {-0.2f, 0.0f}));
    display.Out(Left::k_StockChanged, number.Pulse("StockChanged"));
}

// --- Right

static void AddRight(Screens& r)
{
    using Right = CKQ4InGameInterfaceRight;
    constexpr f32 k_fEdge = 1.333f - 0.08f;
    auto display = r.AddDisplay<Right>(Display::k_Right, CKFlashUI::k_AnchorRight);
    Counter money =
        AddCounter(display, {k_fEdge, 0.92f}, AddIcon(r, "UiPenny", PaintPenny()), Right::k_MoneyText, "Money", -1.0f);
    display.Out(Right::k_ShowMoney, money.m_Clip.Show("ShowMoney"));
    display.Out(Right::k_HideMoney, money.m_Clip.Hide("HideMoney", {0.1f, 0.15f}));
    display.Out(Right::k_MoneyPlace, money.m_Clip);
    for (CKProjectileTypeBase* pType : r.m_rLevel.GetService<CKSrvProjectiles>()->m_apTypes)
        if (IsA<CKProjectileTypeSplineLock>(pType)) // coins
            display->m_pCoinLauncher = NameProjectiles(r.m_rLevel, *pType);
    Counter multiplier = AddCounter(display, {k_fEdge, 0.68f}, AddIcon(r, "UiClover", PaintClover()),
                                    Right::k_MultiplierText, "Multiplier", -1.0f);
    display.Out(Right::k_ShowMultiplier, multiplier.m_Clip.Show("ShowMultiplier"));
    display.Out(Right::k_HideMultiplier, multiplier.m_Clip.Hide("HideMultiplier", {0.2f, 0.0f}));
    if (DoBlowsCount(r))
    {
        AddGaugeSign(
            r, display, display->m_Gauge,
            {"Gauge", {k_fEdge, 0.8f}, AddIcon(r, "UiHoneyPot", PaintHoneyPot()), k_Honey, Right::k_GaugeParts},
            display.In(Right::k_GaugeIsThere));
        AddCombo(display, {1.333f - 0.16f, 0.57f}, Right::k_ComboParts);
    }
    display->m_apTextures[1] = r.m_rLevel.AddTexture("UiBarSpecial", PaintBarFill(k_Chalk));
    display->m_aui32ComboMilestones = {10, 20, 30, 50, 75, 100};
    display->m_aui32ComboRewards = {5, 10, 20, 30, 50, 100};
}

// --- Centre

using Centre = CKQ4InGameInterfaceCenter;

static void AddNotice(Screens& r, ScreenDraft& a_rDisplay)
{
    Clip notice = a_rDisplay.AddClip({0.667f, 0.795f}, Clip::Hidden); // below a row of notes, above heads
    Plate(notice, r.m_Look.m_pHeader, 0.25f, 0.035f).SetPlace({}, {0.53f, 0.13f});
    a_rDisplay.Out(Centre::k_ShowNotice, notice.Show("ShowNotice"));
    a_rDisplay.Out(Centre::k_HideNotice, notice.Hide("HideNotice", {0.0f, 0.15f}));
    a_rDisplay.Out(Centre::k_NoticeTitle,
                   notice.AddText("NoticeTitle", {0.0f, 0.02f}, 0.058f, 0.49f, r.m_Look.m_Title));
    a_rDisplay.Out(Centre::k_NoticeDetail, notice.AddText("NoticeDetail", {0.0f, -0.026f}, 0.045f, 0.49f, k_White));
}

// One on each player's side, on paper: as far from the heroes' feet as there is room, above two lines of speech.
static void AddPrompts(Screens& r, ScreenDraft& a_rDisplay)
{
    constexpr CKVector2 k_vSize = {0.43f, 0.1f}, k_vPaper = {0.46f, 0.108f};
    constexpr f32 k_fLetters = 0.38f; // of the font's size: two lines have room
    Clip prompts = a_rDisplay.AddClip({0.667f, 0.205f}, Clip::Hidden);
    a_rDisplay.Out(Centre::k_ShowPrompt, prompts.Show("ShowPrompt"));
    a_rDisplay.Out(Centre::k_HidePrompt, prompts.Hide("HidePrompt"));
    CFlashHotSpot& rPlace = *a_rDisplay.Follow(prompts);
    for (const u32 player : {Centre::k_FirstPrompt, Centre::k_SecondPrompt})
    {
        const CKVector2 vOffset = {player == Centre::k_FirstPrompt ? -0.45f : 0.45f, 0.0f};
        CBillboard2d* pPaper = r.AddPicture(k_vPaper, r.m_Look.m_pButton);
        pPaper->SetColor(r.m_Look.m_Button);
        CText2d* pText = r.AddText(k_fLetters, k_vSize, r.m_Look.m_Text, MenuFonts::k_Menu);
        pText->m_HighlightColor = {64, 112, 48, 255}; // of the price
        pText->m_fScrollInterval = 1.5f;              // for keys with long names
        pPaper->m_pVisibilityMaster = pText;
        rPlace.m_aWidgets.push_back({pPaper, vOffset, k_ui32ByCode | CFlashHotSpot::k_AtSide});
        a_rDisplay.Carry(player, rPlace, pText, k_ui32ByCode | CFlashHotSpot::k_AtSide, vOffset);
    }
}

static void AddHeroMarks(Screens& r, Centre& a_rCentre)
{
    for (u32 i = 0; i < Centre::k_HeroCount; ++i)
    {
        a_rCentre.m_apHeroMarkers[i] = r.AddPicture({0.11f, 0.11f});
        CBillboard2d* pArrow = r.AddPicture({0.05f, 0.06f}, r.m_Look.m_pArrow);
        pArrow->SetColor(r.m_Look.m_Focus);
        a_rCentre.m_apHeroArrows[i] = pArrow;
    }
    a_rCentre.m_apPortraits = {AddIcon(r, "UiJoss", PaintJoss()), AddIcon(r, "UiOrla", PaintOrla())};
    a_rCentre.m_fEdgeRatio = -0.25f; // at the sides of a wide picture
    a_rCentre.m_fFadeRatio = 0.15f;
    a_rCentre.m_fPortraitInset = 0.4f; // between hearts and words
    a_rCentre.m_fArrowOffset = 0.15f;
    a_rCentre.m_ui8MarkerAlpha = 210;
    a_rCentre.m_fMarkerDelay = 0.6f;
    a_rCentre.m_fHeadOffset = 0.3f;
}

static void AddCentre(Screens& r)
{
    auto display = r.AddDisplay<Centre>(Display::k_Centre);
    Counter enemies =
        AddCounter(display, {0.63f, 0.92f}, AddIcon(r, "UiChaff", PaintChaff()), Centre::k_EnemyCountText, "Enemies");
    display.Out(Centre::k_ShowEnemyCount, enemies.m_Clip.Show("ShowEnemyCount"));
    display.Out(Centre::k_HideEnemyCount, enemies.m_Clip.Hide("HideEnemyCount", {0.0f, 0.15f}));
    display.Out(Centre::k_EnemyCountChanged, enemies.m_Number.Pulse("EnemyCountChanged"));
    AddNotice(r, display);
    AddPrompts(r, display);
    AddHeroMarks(r, *display.operator->());
    display->m_fNoticeTime = 3.0f;
}

static void SetRules(CKHudRules& a_rRules)
{
    a_rRules.m_fCoinMultiplierDuration = 15.0f;
    a_rRules.m_fMoneyShowTime = 0.1f;
    a_rRules.m_fComboWindow = 4.0f;
    a_rRules.m_fComboWindowAcceleration = 0.02f;
    a_rRules.m_ui8StockMax = 9;
    a_rRules.m_fStockShowDuration = 45.0f;
    a_rRules.m_fPanelShowDuration = 3.0f;
    a_rRules.m_fPanelHeightOffset = 0.3f;
    a_rRules.m_fPanelWidgetSpeed = 8.0f; // nobody looks for it on its way
    a_rRules.m_fGaugeFastFillLimit = 4.0f;
    a_rRules.m_fGaugeBase = 6.0f;
    a_rRules.m_fGaugeStep = 2.0f;
    a_rRules.m_ui8GaugeMaxLevel = 5;
    a_rRules.m_fGaugeFastFillRate = 2.0f;
    a_rRules.m_fGaugeSlowFillRate = 0.7f;
    a_rRules.m_fKnockOutGain = 0.08f;
    a_rRules.m_fGaugeLowThreshold = 2.0f;
    a_rRules.m_fSpecialBase = 20.0f;
    a_rRules.m_fSpecialStep = 2.0f;
    a_rRules.m_ui8SpecialMaxLevel = 4;
    a_rRules.m_fSpecialLowThreshold = 3.0f;
}

// Where one of several blows in a row has landed. No stars: those say that somebody can be grabbed.
static CParticlesNodeFx* AddChaff(Screens& r)
{
    gfx::Emitter chaff = MakeBurst({0.95f, 0.72f, 0.34f, 1.0f}, 7);
    chaff.m_fSpeed = 0.32f;
    chaff.m_vForce = {0.0f, -0.6f, 0.0f};
    return r.AddSparks(chaff, r.m_rLevel.AddTexture("drop", PaintDrop()));
}

void AddAdventureDisplays(Screens& r)
{
    SetRules(r.m_rLevel.m_pGameManager->m_HudRules);
    r.m_rLevel.m_pGameManager->m_HudRules.m_pKnockOutParticles = AddChaff(r);
    AddLeft(r);
    AddRight(r);
    AddCentre(r);
}
