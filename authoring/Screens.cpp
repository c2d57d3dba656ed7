#include "authoring/Screens.h"

#include "authoring/Effects.h"
#include "authoring/MenuFonts.h"
#include "authoring/Signs.h"
#include "engine/CKLocTextAccessor.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/hud/CKBarGaugeSetting.h"
#include "render/CGeometry.h"
#include "render/CKGraphic.h"
#include "render/CMaterial.h"
#include "render/CNode.h"
#include "render/CRenderer.h"
#include "render/CSGRootNode.h"
#include "ui/CManager2d.h"
#include "ui/CMenuManager.h"
#include "ui/CScene2d.h"
#include "ui/menu/CKMenuMessageBox.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CText2d.h"

namespace
{
// From its top left corner to the right and around, as gauges expect it. Nodes count in widths of the picture.
gfx::Ref<gfx::Mesh> MakeBar(CKVector2 a_vLow, CKVector2 a_vHigh)
{
    gfx::Ref<gfx::Mesh> pMesh = gfx::Mesh::Create();
    pMesh->m_ui32Flags = gfx::Mesh::k_Prelit | gfx::Mesh::k_ModulateColour;
    const f32 left = a_vLow.x / CManager2d::k_fStageAspect;
    const f32 right = a_vHigh.x / CManager2d::k_fStageAspect;
    pMesh->m_aPositions = {{left, a_vHigh.y, 0}, {right, a_vHigh.y, 0}, {right, a_vLow.y, 0}, {left, a_vLow.y, 0}};
    const auto uvs = gfx::GetCorners({});
    pMesh->m_aUvs.assign(uvs.begin(), uvs.end());
    pMesh->m_aColours.assign(uvs.size(), {255, 255, 255, 255});
    pMesh->m_aParts = {{gfx::Material::Create(), {0, 3, 2, 0, 2, 1}}};
    return pMesh;
}
} // namespace

ScreenDraft::ScreenDraft(Screens& a_rScreens, CKMenuInterfaceBase& a_rScreen, CKFlashUI::Anchor a_eAnchor)
    : m_rScreens(a_rScreens), m_rScreen(a_rScreen), m_rInterface(*a_rScreens.m_rLevel.New<CKFlashUI>())
{
    SampleLevel& rLevel = m_rScreens.m_rLevel;
    m_rInterface.m_pMovie = std::make_unique<gfx::Movie>();
    m_rInterface.m_pMovie->m_Stage.m_sName = "Stage";
    m_rInterface.m_apListeners = {&m_rScreen};
    m_rInterface.m_pSector = rLevel.m_pLevel->GetSector(0);
    m_rInterface.m_eHAnchor = a_eAnchor;
    rLevel.m_pFlashManager->m_apUIs.push_back(&m_rInterface);
    m_rScreen.m_pFlashUI = &m_rInterface;
}

void ScreenDraft::MakeModal()
{
    m_rInterface.SetFlag(CKFlashUI::k_OwnDriver | CKFlashUI::k_ModalInput | CKFlashUI::k_FixedStep, true);
}

// What movies show lies below their stage's origin.
Clip ScreenDraft::AddClip(CKVector2 a_vPlace, Clip::Begin a_eBegin)
{
    gfx::Movie& rMovie = *m_rInterface.m_pMovie;
    return Clip(rMovie.m_Stage).AddClip({a_vPlace.x, a_vPlace.y - rMovie.m_vSize.y}, a_eBegin);
}

void ScreenDraft::Out(u32 a_ui32Index, const Clip::Button& a_rButton)
{
    auto* pMessage = m_rScreens.m_rLevel.New<CKFlashMessageOut>();
    pMessage->m_sName = a_rButton.m_sName;
    m_rInterface.m_apMessagesOut.push_back(pMessage);
    m_rScreen.m_OutMessages[a_ui32Index] = pMessage;
}

void ScreenDraft::Out(u32 a_ui32Index, const Clip::Text& a_rText, CKLocTextAccessor* a_pText)
{
    m_rScreen.m_OutMessages[a_ui32Index] = AddElement(a_rText, a_pText);
}

void ScreenDraft::Out(u32 a_ui32Index, const Clip& a_rPlace)
{
    m_rScreen.m_OutMessages[a_ui32Index] = AddPlace(a_rPlace);
}

std::string ScreenDraft::In(u32 a_ui32Index)
{
    auto* pMessage = m_rScreens.m_rLevel.New<CKFlashMessageIn>();
    pMessage->m_sName = "In" + std::to_string(a_ui32Index);
    m_rInterface.m_apMessagesIn.push_back(pMessage);
    m_rScreen.m_InMessages[a_ui32Index] = pMessage;
    return pMessage->m_sName;
}

void ScreenDraft::AddLabel(const Clip::Text& a_rText, const Words& a_raWords)
{
    AddElement(a_rText, m_rScreens.AddWords(a_raWords));
}

CKFlashText* ScreenDraft::AddElement(const Clip::Text& a_rText, CKLocTextAccessor* a_pText)
{
    auto* pText = m_rScreens.m_rLevel.New<CKFlashText>();
    pText->m_sName = a_rText.m_rObject.m_sName;
    pText->m_pTextSource = a_pText;
    pText->m_bSetByCode = !a_pText;
    pText->m_fWidthFactor = a_rText.m_rObject.m_Text->m_fWidth / m_rInterface.m_pMovie->m_vSize.x;
    pText->m_eJustification = a_rText.m_rObject.m_Text->m_eJustify;
    m_rInterface.m_apTexts.push_back(pText);
    return pText;
}

CKFlashAnimation* ScreenDraft::AddPlace(const Clip& a_rClip)
{
    auto* pPlace = m_rScreens.m_rLevel.New<CKFlashAnimation>();
    pPlace->m_aEntries.emplace_back().m_sName = a_rClip.GetName();
    m_rInterface.m_apAnimations.push_back(pPlace);
    return pPlace;
}

CFlashHotSpot* ScreenDraft::Follow(const Clip& a_rClip)
{
    auto* pHotSpot = m_rScreens.m_rLevel.New<CFlashHotSpot>();
    pHotSpot->m_pTarget = AddPlace(a_rClip);
    m_rInterface.m_apHotSpots.push_back(pHotSpot);
    return pHotSpot;
}

void ScreenDraft::Carry(u32 a_ui32Bound, const Clip& a_rClip, CWidget2dBase* a_pWidget, u32 a_ui32Flags)
{
    Carry(a_ui32Bound, *Follow(a_rClip), a_pWidget, a_ui32Flags);
}

void ScreenDraft::Carry(u32 a_ui32Bound, CFlashHotSpot& a_rPlace, CWidget2dBase* a_pWidget, u32 a_ui32Flags,
                        CKVector2 a_vOffset)
{
    a_rPlace.m_aWidgets.push_back({a_pWidget, a_vOffset, a_ui32Flags});
    m_rScreen.m_BoundObjects[a_ui32Bound] = {&a_rPlace, a_pWidget};
}

void ScreenDraft::Sway(u32 a_ui32Bound, f32 a_fAmplitude, f32 a_fFrequency)
{
    CKMenuWidgetAnim& rAnim = m_rScreen.m_Animations.m_WidgetAnims.emplace_back();
    rAnim.m_pHotSpot = m_rScreen.m_BoundObjects[a_ui32Bound].m_pHotSpot;
    rAnim.m_pWidget = CastTo<CWidget2dBase>(m_rScreen.m_BoundObjects[a_ui32Bound].m_pObject);
    rAnim.m_vAmplitude = {a_fAmplitude, a_fAmplitude};
    rAnim.m_vFrequency = CKVector2{1.0f, 1.0f} * (k_fTwoPi * a_fFrequency);
    rAnim.m_PulseScale.speed = rAnim.m_PulseRate.speed = 4.0f;
    rAnim.m_fPulseScalePeak = 1.5f;
    rAnim.m_fPulseRatePeak = 2.0f;
    rAnim.m_fRate = 2.5f;
}

CNode* ScreenDraft::AddGauge(u32 a_ui32Bound, const Clip& a_rClip, CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pFill,
                             std::array<CKBarGaugeSetting, 2>& a_raSettings)
{
    SampleLevel& rLevel = m_rScreens.m_rLevel;
    CNode* pNode = rLevel.m_Scenery.AddNode(GetFlatRoot(rLevel), {});
    const f32 border = a_vSize.y * 0.5f; // a quarter of the room's height
    const f32 left = a_raSettings[0].m_bFromRight ? -a_vSize.x : 0.0f;
    const auto add = [&](const gfx::Ref<gfx::Texture>& a_rpTexture, f32 a_fBorder, u32 a_ui32Order)
    {
        CGeometry* pBar = rLevel.m_Scenery.AddGeometry(
            *pNode, MakeBar({left - a_fBorder, -a_fBorder}, {left + a_vSize.x + a_fBorder, a_vSize.y + a_fBorder}));
        CMaterial* pMaterial = rLevel.m_Scenery.AddMaterial(*pBar);
        pMaterial->SetTexture(a_rpTexture);
        pMaterial->m_ui32Flags |= CMaterial::k_Alpha | CMaterial::k_Blending;
        pBar->SetPass(CGeometry::Pass::Flat);
        pBar->SetFixedSortKey(a_ui32Order);
        CKBarGaugeSetting& rSetting = a_raSettings[a_ui32Order];
        rSetting.m_fWidth = (a_vSize.x + a_fBorder) / CManager2d::k_fStageAspect;
        rSetting.m_fHeight = a_vSize.y;
    };
    add(m_rScreens.m_Look.m_pBarRoom, border, 1); // drawn first; the fill is the node's first geometry
    add(a_pFill, 0.0f, 0);
    CFlashHotSpot* pHotSpot = Follow(a_rClip);
    pHotSpot->m_aNodes.push_back({pNode, {}});
    m_rScreen.m_BoundObjects[a_ui32Bound] = {pHotSpot, pNode};
    return pNode;
}

void ScreenDraft::AddSparks(u32 a_ui32Group, const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                            CDrawMode a_eDrawMode)
{
    m_rScreen.m_Animations.m_MarkerGroups[a_ui32Group].m_pEffect =
        m_rScreens.AddSparks(a_rEmitter, std::move(a_pTexture), a_eDrawMode);
}

// A plate with a caption. It grows and turns golden with the focus.
CKInterfaceButton* ScreenDraft::AddButtonAt(u32 a_ui32Index, CKLocTextAccessor* a_pCaption, CKVector2 a_vSize,
                                            CFlashHotSpot& a_rPlace, CKVector2 a_vOffset)
{
    CKInterfaceButton* pButton = AddPlateButton(a_ui32Index, a_vSize, a_rPlace, a_vOffset);
    pButton->m_pTextWidget = m_rScreens.AddText(k_fCaptionSize, a_vSize, m_rScreens.m_Look.m_Text, MenuFonts::k_Menu);
    a_rPlace.m_aWidgets.push_back({pButton->m_pTextWidget, a_vOffset, k_ui32DrivenByButton});
    for (CKInterfaceButton::Look& rState : pButton->m_aStates)
        rState.m_pText = a_pCaption;
    return pButton;
}

CKInterfaceButton* ScreenDraft::AddPlateButton(u32 a_ui32Index, CKVector2 a_vSize, CFlashHotSpot& a_rPlace,
                                               CKVector2 a_vOffset)
{
    const ScreenLook& rLook = m_rScreens.m_Look;
    auto* pButton = m_rScreens.m_rLevel.New<CKInterfaceButton>();
    CBillboard2d* pPlate = m_rScreens.AddPicture({}, rLook.m_pButton);
    a_rPlace.m_aWidgets.push_back({pPlate, a_vOffset, k_ui32DrivenByButton});
    pButton->m_apPictures[CKInterfaceButton::k_MainPicture] = pPlate;
    pButton->m_pOwnerMenu = &m_rScreen;
    pButton->m_pLayout = &a_rPlace;
    pButton->m_pSoundList = rLook.m_pButtonSounds;
    pButton->m_fItemSpeed = 4.0f;
    pButton->m_fPressTime = 0.12f;
    pButton->m_aui8Neighbours.fill(CKInterfaceButton::k_ui8NoNeighbour);

    constexpr f32 k_fFocusedSize = 1.08f;
    constexpr u8 k_ui8Disabled = 110;
    using Button = CKInterfaceButton;
    for (u8 state = 0; state < Button::k_StateCount; ++state)
    {
        const bool focused = state >= Button::k_Focused;
        const bool disabled = state == Button::k_IdleDisabled || state == Button::k_FocusedDisabled;
        Button::Look& rState = pButton->m_aStates[state];
        rState.m_TextColor = focused ? rLook.m_FocusedText : rLook.m_Text;
        rState.m_TextColor.a = disabled ? k_ui8Disabled : 255;
        CKPictureLook& rPlate = rState.m_aPictures[Button::k_MainPicture];
        rPlate.m_vSize = state == Button::k_Focused ? a_vSize * k_fFocusedSize : a_vSize;
        rPlate.m_Color = focused ? rLook.m_Focus : rLook.m_Button;
        rPlate.m_Color.a = disabled ? k_ui8Disabled : 255;
    }
    if (m_rScreen.m_Widgets.size() <= a_ui32Index)
        m_rScreen.m_Widgets.resize(a_ui32Index + 1);
    m_rScreen.m_Widgets[a_ui32Index] = pButton;
    return pButton;
}

Screens::Screens(World& a_rWorld, SampleLevel& a_rLevel, ScreenLook a_Look)
    : m_rWorld(a_rWorld), m_rLevel(a_rLevel), m_Look(std::move(a_Look))
{
    CManager2d& rManager = *m_rLevel.m_pManager2d;
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
    m_rLevel.m_Contents.m_apObjects.push_back(m_rLevel.m_pFlashManager);
    for (CScene2d** ppScene : {&rManager.m_pSceneA, &rManager.m_pSceneB, &rManager.m_pSceneC, &rManager.m_pSceneD})
        *ppScene = m_rLevel.New<CScene2d>();
    rManager.m_pMenuManager = m_rLevel.New<CMenuManager>();
    rManager.m_pMenuManager->m_pScene = m_rLevel.New<CScene2d>();
    m_rWorld.GetFonts().AddTo(rManager);
    AddBox();
    AddSubtitles();
    m_pScene = rManager.m_pSceneB;
}

Screens::~Screens()
{
    AddPointers();
}

// The box draws its own widgets, so their scene is only told what happens.
void Screens::AddBox()
{
    CMenuManager& rMenus = *m_rLevel.m_pManager2d->m_pMenuManager;
    m_pScene = rMenus.m_pScene;
    rMenus.m_pMessageBox = m_rLevel.New<CFlashMessageBox2d>();
    auto* pScreen = m_rLevel.New<CKMenuMessageBox>();
    rMenus.m_pMessageBox->m_pScreen = pScreen;
    ScreenDraft draft(*this, *pScreen, CKFlashUI::k_AnchorCentre);
    draft.MakeModal();

    using Box = CKMenuMessageBox;
    Clip box = draft.AddClip({0.667f, 0.5f});
    Plate(box, m_Look.m_pPage, 0.25f, 0.06f).SetPlace({0.0f, -0.02f}, {1.06f, 0.66f});
    Clip message = box.AddClip({0.0f, 0.06f});
    CText2d* pMessage = AddText(0.5f, {0.92f, 0.43f}, m_Look.m_Text, MenuFonts::k_Menu);
    pMessage->m_HighlightColor = m_Look.m_Text; // white isn't seen on paper
    pMessage->m_fScrollInterval = 1.5f;
    draft.Carry(Box::k_MessageText, message, pMessage);

    constexpr f32 k_fButtons = -0.22f;
    const f32 aafPlaces[3][3] = {{0.0f, 0.0f, 0.0f}, {-0.24f, 0.24f, 0.24f}, {-0.32f, 0.0f, 0.32f}}; // by their number
    const char* const aszNames[] = {"One", "Two", "Three"};
    for (u32 i = 0; i < Box::k_ui8ButtonCount; ++i)
    {
        Clip place = box.AddClip({aafPlaces[0][i], k_fButtons});
        for (u32 count = 0; count < 3; ++count)
            place.On(aszNames[count], {{0.0f, {.m_vPlace = {aafPlaces[count][i], k_fButtons}}}});
        CKInterfaceButton* pButton = draft.AddButtonAt(i, nullptr, {0.28f, 0.08f}, *draft.Follow(place));
        pButton->m_aui8Neighbours[k_MenuLeft] = u8(i == 0 ? Box::k_ui8ButtonCount - 1 : i - 1);
        pButton->m_aui8Neighbours[k_MenuRight] = u8((i + 1) % Box::k_ui8ButtonCount);
    }
    for (u32 count = 0; count < 3; ++count)
        draft.Out(Box::k_OneButton + count, Clip::Button{aszNames[count]});
    AddKeysOfBox(*draft.Follow(box), static_cast<CKInterfaceButton&>(*pScreen->m_Widgets[1]));
}

// At its foot, as on pages. They come with the second button: a single one names its key itself.
void Screens::AddKeysOfBox(CFlashHotSpot& a_rBox, CKInterfaceButton& a_rSecond)
{
    CText2d* pKeys = AddText(0.4f, {1.0f, 0.06f}, m_Look.m_Text, MenuFonts::k_Menu);
    pKeys->m_pTextSource = AddWords({u"#$10# #$11# #$2# OK", u"#$10# #$11# #$2# OK"});
    a_rBox.m_aWidgets.push_back({pKeys, {0.0f, -0.29f}, ScreenDraft::k_ui32DrivenByButton});
    a_rSecond.m_apPictures.front() = pKeys;
}

// Whoever speaks shows his lines in the first text of this scene.
void Screens::AddSubtitles()
{
    m_pScene = m_rLevel.m_pManager2d->m_pSceneD;
    CText2d* pLines = AddText(0.55f, {1.28f, 0.14f}, {255, 255, 255, 255}, MenuFonts::k_Outlined);
    pLines->m_vPosition = {0.5f, 0.04f};
    pLines->m_eVAlign = CWidget2dBase::k_Bottom;
    pLines->m_eVJustify = CText2d::k_JustifyBottom;
}

void Screens::AddPointers()
{
    for (CWidget2dBase*& rpPointer : m_rLevel.m_pGameManager->m_Pointers.m_apPointers)
    {
        CBillboard2d* pPointer = AddPicture({0.05f, 0.05f}, m_Look.m_pPointer);
        pPointer->m_eHAlign = CWidget2dBase::k_Left;
        pPointer->m_eVAlign = CWidget2dBase::k_Top;
        rpPointer = pPointer;
    }
}

CText2d* Screens::AddText(f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font)
{
    CText2d* pText = MakeText(m_rLevel, a_fSize, a_vBox, a_Colour, a_i32Font);
    m_pScene->AddWidget(*pText);
    return pText;
}

CText2d* Screens::MakeText(SampleLevel& a_rLevel, f32 a_fSize, CKVector2 a_vBox, CKColour a_Colour, i32 a_i32Font)
{
    auto* pText = a_rLevel.New<CText2d>();
    pText->m_eKind = CWidget2dBase::k_Text;
    pText->m_eHAlign = CWidget2dBase::k_Centre;
    pText->m_eVAlign = CWidget2dBase::k_Middle;
    pText->m_fFontSize = a_fSize;
    pText->m_vBox = a_vBox;
    pText->m_i32Font = a_i32Font;
    pText->m_eHJustify = CText2d::k_JustifyCentre;
    pText->m_eVJustify = CText2d::k_JustifyMiddle;
    pText->SetColor(a_Colour);
    return pText;
}

CBillboard2d* Screens::AddPicture(CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pTexture)
{
    auto* pPicture = m_rLevel.New<CBillboard2d>();
    pPicture->m_eKind = CWidget2dBase::k_Picture;
    pPicture->m_eHAlign = CWidget2dBase::k_Centre;
    pPicture->m_eVAlign = CWidget2dBase::k_Middle;
    pPicture->m_vSize = a_vSize;
    pPicture->SetTexture(std::move(a_pTexture));
    m_pScene->AddWidget(*pPicture);
    return pPicture;
}

CKLocTextAccessor* Screens::AddWords(const Words& a_raWords)
{
    return AddTexts({a_raWords});
}

CKLocTextAccessor* Screens::AddTexts(const std::vector<Words>& a_raaTexts)
{
    auto* pTexts = m_rLevel.New<CKLocTextAccessor>();
    for (const Words& raText : a_raaTexts)
        pTexts->m_apTexts.push_back(m_rWorld.AddText(raText));
    return pTexts;
}

CParticlesNodeFx* Screens::AddSparks(const gfx::Emitter& a_rEmitter, gfx::Ref<gfx::Texture> a_pTexture,
                                     CDrawMode a_eDrawMode)
{
    CParticlesNodeFx* pSparks =
        AddParticlesNode(m_rLevel, GetFlatRoot(m_rLevel), {}, a_rEmitter.Clone(), std::move(a_pTexture), a_eDrawMode);
    pSparks->m_pFirstGeometry->SetPass(CGeometry::Pass::Flat);
    pSparks->m_bFog = false;
    pSparks->SetFlags(CParticlesNodeFx::k_PerPoint, true);
    pSparks->m_ui8PerEmission = static_cast<u8>(a_rEmitter.m_i32PerEmission);
    return pSparks;
}
