// A page with one of everything, its movie, a display and the message box.

#include "engine/CKLocTextAccessor.h"
#include "engine/CKSector.h"
#include "fuzz/SeedLevel.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "game/hud/CKQ4InGameActivatorInterface.h"
#include "game/menus/CKQ4MenuPauseStory.h"
#include "render/CKGraphic.h"
#include "render/CKVideoSegment.h"
#include "render/CRenderer.h"
#include "ui/CManager2d.h"
#include "ui/CMenuManager.h"
#include "ui/CScene2d.h"
#include "ui/menu/CKMenuMessageBox.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CBillboardButton2d.h"
#include "ui/widgets/CBillboardList2d.h"
#include "ui/widgets/CColorTextButton2d.h"
#include "ui/widgets/CContainer2d.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"
#include "ui/widgets/CText2d.h"

namespace
{
std::unique_ptr<gfx::Movie> MakeMovie()
{
    auto pMovie = std::make_unique<gfx::Movie>();
    gfx::Movie::Object& rPanel = pMovie->m_Stage.AddChild("panel");
    rPanel.m_aScenes = {{"close", false, {{0.05f, {.m_fDegrees = 90.0f}}}, {{0.05f, "closed"}}}};
    rPanel.AddChild("picture").m_Picture.emplace(gfx::Movie::Picture());
    rPanel.AddChild("text").m_Text.emplace(gfx::Movie::Text());
    return pMovie;
}

class MenuSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddMenus();

private:
    CKFlashUI* AddMovie(CKMenuInterfaceBase& a_rScreen);
    template <class Widget>
    Widget* AddWidget(CFlashHotSpot& a_rPlace);
};
const SeedScene s_Scene("menus", &MenuSeeds::AddMenus);

CKFlashUI* MenuSeeds::AddMovie(CKMenuInterfaceBase& a_rScreen)
{
    CKFlashUI* pMovie = Add<CKFlashUI>();
    pMovie->m_pMovie = MakeMovie();
    pMovie->m_pSector = m_rLevel.m_pLevel->GetSector(0);
    pMovie->m_apListeners = {&a_rScreen};
    const auto name = [](auto* a_pElement, const char* a_szName)
    {
        a_pElement->m_sName = a_szName;
        return a_pElement;
    };
    pMovie->m_apMessagesOut = {name(Add<CKFlashMessageOut>(), "close")};
    pMovie->m_apMessagesIn = {name(Add<CKFlashMessageIn>(), "closed")};
    pMovie->m_apTexts = {name(Add<CKFlashText>(), "text")};
    pMovie->m_apAnimations = {Add<CKFlashAnimation>()};
    pMovie->m_apAnimations[0]->m_aEntries = {{.m_sName = "panel"}};
    auto* pHotSpot = Add<CFlashHotSpot>();
    pHotSpot->m_pTarget = pMovie->m_apAnimations[0];
    pMovie->m_apHotSpots = {pHotSpot};
    a_rScreen.m_pFlashUI = pMovie;
    a_rScreen.m_OutMessages.front() = pMovie->m_apMessagesOut[0];
    a_rScreen.m_InMessages[CKMenuInterfaceBase::k_InClosed] = pMovie->m_apMessagesIn[0];
    m_rLevel.m_pFlashManager->m_apUIs.push_back(pMovie);
    return pMovie;
}

template <class Widget>
Widget* MenuSeeds::AddWidget(CFlashHotSpot& a_rPlace)
{
    Widget* pWidget = Add<Widget>();
    m_rLevel.m_pManager2d->m_pSceneB->AddWidget(*pWidget);
    a_rPlace.m_aWidgets.push_back({.m_pWidget = pWidget, .m_vOffset = {}});
    return pWidget;
}

void MenuSeeds::AddMenus()
{
    CManager2d& rManager = *m_rLevel.m_pManager2d;
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
    rManager.m_pSceneB = Add<CScene2d>();
    rManager.m_pMenuManager = Add<CMenuManager>();
    rManager.m_pMenuManager->m_pScene = Add<CScene2d>();

    auto* pPage = Add<CKQ4MenuPauseStory>();
    m_rLevel.m_pGameManager->m_Screens.m_apMenus[Screen::k_PauseStory] = pPage;
    CFlashHotSpot& rPlace = *AddMovie(*pPage)->m_apHotSpots[0];
    auto* pPicture = AddWidget<CBillboard2d>(rPlace);
    auto* pText = AddWidget<CText2d>(rPlace);
    pText->m_pTextSource = Add<CKLocTextAccessor>();
    const auto own = [&](auto* a_pWidget)
    {
        a_pWidget->m_pOwnerMenu = pPage;
        a_pWidget->m_pLayout = &rPlace;
        return a_pWidget;
    };
    const auto addButton = [&]
    {
        auto* pButton = own(Add<CKInterfaceButton>());
        pButton->m_apPictures[CKInterfaceButton::k_MainPicture] = pPicture;
        pButton->m_pTextWidget = pText;
        CKInterfaceButton::Look& rLook = pButton->m_aStates[CKInterfaceButton::k_Pressed];
        rLook.m_apTargets = {nullptr};
        rLook.m_aui8Screens = {Screen::k_PauseStory};
        rLook.m_Actions = {
            {{nullptr, Add<CKVideoSegment>()}}, {{pText, pText->m_pTextSource}}, {{pPicture, m_pTexture}}};
        return pButton;
    };
    auto* pSelector = own(Add<CKInterfaceButtonDouble>());
    pSelector->m_apArrows = pSelector->m_apFramePictures = {pPicture, pPicture};
    pSelector->m_aValues.resize(2);
    auto* pList = own(Add<CKInterfaceScrollingMenu>());
    pList->m_aItems = {addButton(), addButton(), pSelector};
    pList->m_aSides[0].m_apPictures = pList->m_aSides[1].m_apPictures = {pPicture, pPicture};
    pPage->m_Widgets = {addButton(), pSelector, pList};
    auto* pModel = m_rLevel.New<CNode>();
    auto* pParticles = m_rLevel.New<CParticlesNodeFx>();
    m_rRoot.AddChild(*pModel);
    m_rRoot.AddChild(*pParticles);
    pPage->m_Animations.m_NodeAnims.resize(1);
    pPage->m_Animations.m_NodeAnims[0].m_pHotSpot = &rPlace;
    pPage->m_Animations.m_NodeAnims[0].m_pNode = pModel;
    pPage->m_Animations.m_WidgetAnims.resize(1);
    pPage->m_Animations.m_WidgetAnims[0].m_pHotSpot = &rPlace;
    pPage->m_Animations.m_WidgetAnims[0].m_pWidget = pPicture;
    pPage->m_Animations.m_TimedEffects.resize(1);
    pPage->m_Animations.m_TimedEffects[0].m_pEffect = pParticles;
    pPage->m_VideoCues = {{pPage->m_InMessages[CKMenuInterfaceBase::k_InClosed], Add<CKVideoSegment>(), 1}};

    auto* pContainer = AddWidget<CContainer2d>(rPlace);
    pContainer->m_pButtonList = Add<CScene2d>();
    pContainer->m_pOtherList = Add<CScene2d>();
    pContainer->AddWidget(*Add<CBillboardButton2d>());
    pContainer->AddWidget(*Add<CColorTextButton2d>());
    auto* pRow = AddWidget<CBillboardList2d>(rPlace);
    pRow->m_apTextures = {m_pTexture};
    pRow->AddCell();

    auto* pDisplay = Add<CKQ4InGameActivatorInterface>();
    pDisplay->m_ui32Flags = CKMenuInterfaceBase::k_Active;
    m_rLevel.m_pGameManager->m_Screens.m_apDisplays[Display::k_Activator] = pDisplay;
    AddMovie(*pDisplay);

    auto* pBox = Add<CFlashMessageBox2d>();
    pBox->m_pScreen = Add<CKMenuMessageBox>();
    pBox->m_pScreen->m_Widgets = {addButton(), addButton(), addButton()};
    AddMovie(*pBox->m_pScreen)->m_ui32Flags |= CKFlashUI::k_OwnDriver;
    rManager.m_pMenuManager->m_pMessageBox = pBox;
    m_rLevel.m_Contents.m_apObjects.insert(m_rLevel.m_Contents.m_apObjects.end(),
                                           {&rManager, m_rLevel.m_pFlashManager});
}
} // namespace
