// A movie that a picture, a text and a node follow, and that calls back.

#include "authoring/FontWriter.h"
#include "authoring/MovieClip.h"
#include "engine/CKLocTextAccessor.h"
#include "fuzz/SeedLevel.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "ui/CManager2d.h"
#include "ui/CMenuManager.h"
#include "ui/CScene2d.h"
#include "ui/movie/CFlashHotSpot.h"
#include "ui/movie/CKFlashAnimation.h"
#include "ui/movie/CKFlashEvents.h"
#include "ui/movie/CKFlashManager.h"
#include "ui/movie/CKFlashMessage.h"
#include "ui/movie/CKFlashText.h"
#include "ui/movie/CKFlashUI.h"
#include "ui/widgets/CBillboard2d.h"
#include "ui/widgets/CText2d.h"

namespace
{
class MovieSeeds : public SeedLevel
{
public:
    using SeedLevel::SeedLevel;

    void AddMovies();
};
const SeedScene s_aScenes[] = {
    {"movies", &MovieSeeds::AddMovies},
};

void MovieSeeds::AddMovies()
{
    auto* pInterface = Add<CKFlashUI>();
    pInterface->m_pMovie = std::make_unique<gfx::Movie>();
    Clip panel = Clip(pInterface->m_pMovie->m_Stage).AddClip({0.6f, -0.5f});
    panel.AddPicture({}, {0.2f, 0.2f}, m_pTexture);
    panel.AddText("label", {}, 0.1f, 0.2f, {}, "letters");
    panel.On("", {{0.02f, {.m_fDegrees = 9.0f}}}, {{0.01f, "call"}});
    panel.GetObject().m_aScenes.back().m_bRepeat = true;

    const auto addElement = [&]<class Element>(std::vector<Element*>& a_raList, const std::string& a_sName)
    {
        a_raList.push_back(m_rLevel.New<Element>());
        a_raList.back()->m_sName = a_sName;
        return a_raList.back();
    };
    addElement(pInterface->m_apTexts, "label")->m_pTextSource = Add<CKLocTextAccessor>();
    CKFlashMessageIn* pCall = addElement(pInterface->m_apMessagesIn, "call");
    auto* pSound = m_rLevel.New<CKFlashPlaySoundEvent>();
    pSound->m_pElement = pCall;
    pCall->m_apReactions = {pSound, m_rLevel.New<CKFlashStartEventEvent>()};
    addElement(pInterface->m_apMessagesOut, "");
    CKFlashAnimation* pPlace = addElement(pInterface->m_apAnimations, "");
    pPlace->m_aEntries = {{.m_sName = panel.GetName()}};
    pInterface->m_pSector = m_rLevel.m_pLevel->GetSector(0);
    pInterface->m_apListeners = {pInterface};

    auto* pText = m_rLevel.New<CText2d>();
    pText->m_ui8Flags = CWidget2dBase::k_Visible;
    pText->m_vBox = {0.3f, 0.2f};
    pText->m_i32Font = 0;
    pText->m_pTextSource = Add<CKLocTextAccessor>();
    pText->m_pTextSource->m_apTexts = {m_rWorld.AddText({u"#$2# %n% a\\nb", u"%n%#$3#"})};
    auto* pPicture = m_rLevel.New<CBillboard2d>();
    pPicture->m_vSize = {0.1f, 0.1f};
    pPicture->SetTexture(m_pTexture);
    auto* pHotSpot = m_rLevel.New<CFlashHotSpot>();
    pHotSpot->m_pTarget = pPlace;
    pHotSpot->m_aWidgets = {{pText, {}}, {pPicture, {}}};
    pHotSpot->m_aNodes = {{AddNode(), {}}};
    pInterface->m_apHotSpots = {pHotSpot};

    CManager2d& rManager = *m_rLevel.m_pManager2d;
    m_rLevel.m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
    m_rLevel.m_pFlashManager->m_apUIs = {pInterface};
    m_rLevel.m_Contents.m_apObjects.push_back(m_rLevel.m_pFlashManager);
    rManager.m_pSceneB = m_rLevel.New<CScene2d>();
    rManager.m_pSceneB->AddWidget(*pText);
    rManager.m_pSceneB->AddWidget(*pPicture);
    rManager.m_pMenuManager = m_rLevel.New<CMenuManager>();
    rManager.m_pMenuManager->m_pScene = m_rLevel.New<CScene2d>();

    std::vector<gfx::Font::Glyph> aGlyphs;
    rManager.m_pLetters = std::make_unique<gfx::TextureDictionary>();
    GlyphSheet("dots", {{u'a', gfx::Image(2, 2)}, {u' ', gfx::Image(1, 2)}}).AddTo(*rManager.m_pLetters, aGlyphs);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs(std::move(aGlyphs));
    rManager.SetFont(0, "letters", std::move(pFont));
}
} // namespace
