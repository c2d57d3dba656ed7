// Melodies that are to be played again, and the lanes of those who dance.

#include "authoring/Sprites.h"
#include "game/hud/CKQ4InGameDDRInterface.h"
#include "game/hud/CKQ4InGameSoundActivator.h"
#include "sample/ui/FairIcons.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CBillboard2d.h"

namespace
{
constexpr CKColour k_White = {255, 255, 255, 255};
constexpr CKColour k_Gold = {255, 212, 96, 255};

gfx::Ref<gfx::Texture> AddSign(Screens& r, const std::string& a_rsName, const gfx::Image& a_rPicture)
{
    gfx::Ref<gfx::Texture> pTexture = r.m_rLevel.AddTexture(a_rsName.c_str(), a_rPicture);
    pTexture->m_eAddressU = pTexture->m_eAddressV = gfx::Address::Clamp;
    return pTexture;
}

// --- Notes

using Notes = CKQ4InGameSoundActivator;

// On a board, with a hollow for the one whose turn it is.
template <class T>
void AddNotes(Screens& r, Display::Place a_ePlace, CKFlashUI::Anchor a_eAnchor, CKVector2 a_vPlace, f32 a_fSize)
{
    constexpr u32 k_ui32ByCode = CFlashHotSpot::k_HideWithTarget | CFlashHotSpot::k_ShownByCode |
                                 CFlashHotSpot::k_SizedByCode | CFlashHotSpot::k_ColoredByCode;
    auto display = r.AddDisplay<T>(a_ePlace, a_eAnchor);
    Clip row = display.AddClip(a_vPlace, Clip::Hidden);
    Plate(row, r.m_Look.m_pHeader, 0.25f, 0.04f).SetPlace({}, {a_fSize * 7.8f, a_fSize * 1.5f});
    row.AddPicture({}, {a_fSize * 1.75f, a_fSize * 1.75f}, AddSign(r, "UiStepRing", PaintStepRing()));
    display.Out(Notes::k_Show, row.Show("ShowNotes", display.In(Notes::k_IsThere)));
    display.Out(Notes::k_Hide, row.Hide("HideNotes", {0.0f, 0.12f}, display.In(Notes::k_IsGone)));
    CFlashHotSpot& rPlace = *display.Follow(row);
    for (u32 i = 0; i < Notes::k_NoteIcons; ++i)
        display.Carry(i, rPlace, r.AddPicture({a_fSize, a_fSize}), k_ui32ByCode);
    for (u32 i = 0; i < k_ui32NoteKinds; ++i)
        display->m_apNoteTextures[i] = AddSign(r, "UiNote" + std::to_string(i), PaintNote(i));
    display->m_fFarScale = 0.7f;
    display->m_fNearScale = 0.85f;
    display->m_fCentreScale = 1.3f;
    display->m_fNoteSpacing = a_fSize * 0.69f;
    display->m_fNearGap = a_fSize * 0.06f;
    display->m_fCentreGap = a_fSize * 0.55f;
    display->m_ui8DimAlpha = 110;
    display->m_fStartSpeed = a_fSize * 3.0f;
    display->m_fProgressSpeed = a_fSize * 5.0f;
    display->m_fEndSpeed = a_fSize * 14.0f;
}

// --- Dance

using Lane = CKQ4InGameDDRInterface;

// Its arrows come from the right. Below hearts and money, and far from what is said.
template <class T>
void AddLane(Screens& r, Display::Place a_ePlace, CKFlashUI::Anchor a_eAnchor, CKVector2 a_vMark)
{
    constexpr CKVector2 k_vBoard = {0.6f, 0.15f};
    constexpr f32 k_fMark = 0.13f;
    auto display = r.AddDisplay<T>(a_ePlace, a_eAnchor);
    Clip lane = display.AddClip(a_vMark, Clip::Hidden);
    Plate(lane, r.m_Look.m_pHeader, 0.25f, 0.045f).SetPlace({k_vBoard.x * 0.5f - k_vBoard.y * 0.5f, 0.0f}, k_vBoard);
    display.Out(Lane::k_OpenLane, lane.Show("OpenLane", display.In(Lane::k_IsOpen)));
    display.Out(Lane::k_HideLane, lane.Hide("HideLane", {0.0f, 0.2f}));
    display.Out(Lane::k_HitZonePlace, lane);
    display.Carry(Lane::k_HitZone, lane, r.AddPicture({k_fMark, k_fMark}, AddSign(r, "UiStepRing", PaintStepRing())));

    const gfx::Ref<gfx::Texture> pDrop = r.m_rLevel.AddTexture("drop", PaintDrop());
    display.AddSparks(Lane::k_RightStep, MakeBurst({1.0f, 0.85f, 0.4f, 1.0f}, 20), pDrop);
    display.AddSparks(Lane::k_WrongStep, MakeBurst({0.9f, 0.2f, 0.2f, 1.0f}, 20), pDrop);

    Clip rating = display.AddClip(a_vMark + CKVector2{0.0f, -0.13f}, Clip::Hidden);
    const gfx::Movie::Pose shown = {.m_vPlace = rating.GetObject().m_Start.m_vPlace};
    gfx::Movie::Pose small = shown;
    small.m_vScale = {0.5f, 0.5f};
    gfx::Movie::Pose gone = shown;
    gone.m_vPlace.y -= 0.06f;
    gone.m_Colour.a = 0;
    display.Out(Lane::k_ShowRating,
                rating.On("ShowRating", {{0.0f, small}, {0.12f, shown}, {0.6f, shown}, {0.9f, gone}}));
    const Clip::Text word = rating.AddText("Rating", {0.17f, 0.0f}, 0.08f, 0.46f, k_Gold);
    word.m_rObject.m_Text->m_eJustify = gfx::Movie::Justify::Left;
    display.Out(Lane::k_RatingText, word);

    Clip score = display.AddClip(a_vMark + CKVector2{0.46f, -0.13f}, Clip::Hidden);
    display.Out(Lane::k_Open, score.Show("OpenScore"));
    display.Out(Lane::k_OutClose, score.Hide("CloseScore", {0.0f, 0.2f}));
    Clip number = score.AddClip({});
    display.Out(Lane::k_ScoreChanged, number.Pulse("ScoreChanged"));
    display.Out(Lane::k_ScoreText, number.AddText("Score", {}, 0.1f, 0.2f, k_White));
}
} // namespace

void AddMusicDisplays(Screens& r)
{
    constexpr f32 k_fStage = 4.0f / 3.0f;
    AddNotes<Notes>(r, Display::k_SoundActivator, CKFlashUI::k_AnchorCentre, {k_fStage * 0.5f, 0.93f}, 0.078f);
    AddNotes<CKQ4InGameSoundActivatorYDLeft>(r, Display::k_EventSoundActivatorLeft, CKFlashUI::k_AnchorLeft,
                                             {0.31f, 0.782f}, 0.078f);
    AddNotes<CKQ4InGameSoundActivatorYDRight>(r, Display::k_EventSoundActivatorRight, CKFlashUI::k_AnchorRight,
                                              {k_fStage - 0.31f, 0.782f}, 0.078f);
    AddLane<CKQ4InGameDDRLeftInterface>(r, Display::k_DanceLeft, CKFlashUI::k_AnchorLeft, {0.11f, 0.76f});
    AddLane<CKQ4InGameDDRRightInterface>(r, Display::k_DanceRight, CKFlashUI::k_AnchorRight, {k_fStage - 0.56f, 0.76f});
}
