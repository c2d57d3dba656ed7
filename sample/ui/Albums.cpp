// What there is to look at between two adventures: an album of post cards, and the films of the valleys.

#include "authoring/Scripts.h"
#include "engine/CKGameVideo.h"
#include "engine/CKLocTextAccessor.h"
#include "game/menus/CKQ4MenuPostCard.h"
#include "game/menus/CKQ4MenuVideo.h"
#include "render/CKVideoPlayerBase.h"
#include "render/CKVideoSegment.h"
#include "sample/films/Views.h"
#include "sample/sound/Sounds.h"
#include "sample/ui/PageFilms.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceScrollingMenu.h"

namespace
{
constexpr u32 k_ui32Cards = CKQ4MenuPostCard::k_ui8CardCount;
static_assert(k_ui32Cards == Views::k_ui32Count);

// A press shows so many frames of the film.
void ShowStretch(Screens& r, CKInterfaceWidgetBase& a_rButton, CKVideoPlayerBase& a_rFilm, u32 a_ui32Stretch,
                 u32 a_ui32Frames)
{
    auto* pSegment = r.m_rLevel.New<CKVideoSegment>();
    pSegment->m_pPlayer = &a_rFilm;
    pSegment->m_ui32StartFrame = pSegment->m_ui32JumpFrame = pSegment->m_ui32LoopFrame =
        a_ui32Stretch * a_ui32Frames + 1;
    pSegment->m_ui32EndFrame = (a_ui32Stretch + 1) * a_ui32Frames;
    pSegment->m_eDefaultEndMode = CKVideoSegment::k_StopAtEnd;
    auto& rButton = static_cast<CKInterfaceButton&>(a_rButton);
    rButton.m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms = {{&a_rFilm, pSegment}};
}

// Row by row, as one reads.
void AddCards(Screens& r, PageDraft& a_rPage, CKQ4MenuPostCard& a_rCards, const std::shared_ptr<Views>& a_pViews)
{
    constexpr u32 k_ui32Columns = 4;
    CKVideoPlayerBase& rFilm = *r.m_rWorld.AddFilm("FILMS\\CARDS.MKV", Views::MakePostCards(a_pViews));
    PrepareForPage(rFilm);
    for (u32 column = 0; column < k_ui32Columns; ++column, a_rPage.NextColumn())
        for (u32 card = column; card < k_ui32Cards; card += k_ui32Columns)
        {
            const std::string sName = "PostCard" + std::to_string(card);
            const Words& raTitle = Views::GetTexts(card).m_aTitle;
            CKInterfaceButton* pCard = a_rPage.AddPictureButton(
                card, r.m_rLevel.AddTexture(sName.c_str(), a_pViews->MakeSmall(card)), r.AddTexts({raTitle, raTitle}));
            ShowStretch(r, *pCard, *r.m_rWorld.AddPlayer(rFilm), card, Views::k_ui32CardFrames);
            a_rCards.m_aui32Prices[card] = 10 + 5 * (card / k_ui32Columns);
        }
    for (u32 card = 0; card < k_ui32Cards; ++card)
        AddWordsToFilm(r, a_rCards.m_Film, Views::GetTexts(card).m_aGreeting);
}

void AddPostCards(Screens& r, const std::shared_ptr<Views>& a_pViews)
{
    using Page = CKQ4MenuPostCard;
    auto page = r.AddPage<Page>(Screen::k_PostCard, {u"Post cards", u"Cartes postales"},
                                {.m_fWidth = 1.27f, .m_afColumns = {0.205f, 0.205f, 0.205f, 0.205f, 0.35f}});
    AddCards(r, page, *page.operator->(), a_pViews);
    page.AddLine(Page::k_Description, 2);
    page.AddLine(Page::k_Status);
    page.AddFact(Page::k_Price, {u"To pay", u"À payer"});
    page.AddFact(Page::k_Money, {u"Pennies", u"Sous"});
    page.AddBack(Page::k_Back, k_aBack, Screen::k_Bonus);
    page->m_pTexts = r.AddTexts({{u"Yours", u"À vous"},
                                 {u"For sale", u"À vendre"},
                                 {u"Too expensive", u"Trop cher"},
                                 {u"Buy this card?", u"Acheter cette carte ?"}});
    page->m_pSounds = Sounds(r.m_rWorld, r.m_rLevel).AddCoins();
}

// Offered as soon as it has been seen.
void ListFilm(World& a_rWorld, CKVideoPlayerBase& a_rFilm, const char* a_szName)
{
    SampleLevel& rValleys = a_rWorld.GetLevel(1);
    auto* pItem = a_rWorld.NewGameData<CKGameVideo>(a_szName);
    pItem->m_pVideo = &a_rFilm;
    pItem->m_pOwner = rValleys.m_pEntry;
    rValleys.m_pEntry->m_Items.push_back(pItem);
    rValleys.m_Contents.m_apObjects.push_back(pItem);
}

// Whoever has been in a place has seen what its film shows.
void ShowToVisitors(World& a_rWorld, CKVideoPlayerBase& a_rFilm, u32 a_ui32View)
{
    constexpr f32 k_fRadius = 8.0f;
    SampleLevel& rValleys = a_rWorld.GetLevel(1);
    Scripts scripts(rValleys);
    scripts.AddTrigger(scripts.AddDomain())
        .When(scripts.AddZone(CKSphere{Views::GetPlace(a_ui32View), k_fRadius}).m_EnteredEvents)
        .Send(*rValleys.m_pGameManager, CKVideoPlayerBase::k_MessageStop, &a_rFilm);
}

void AddGallery(Screens& r, const std::shared_ptr<Views>& a_pViews)
{
    using Page = CKQ4MenuVideo;
    constexpr u32 k_ui32InView = 6;
    std::vector<Words> aaTitles = {{u"The sun comes up", u"Le soleil se lève"}};
    for (u32 view = 0; view < Views::k_ui32Count; ++view)
        aaTitles.push_back(Views::GetTexts(view).m_aTitle);
    aaTitles.push_back({u"Evening at last", u"Enfin le soir"});
    auto page = r.AddPage<Page>(Screen::k_Video, {u"Films", u"Films"}, {.m_fWidth = 0.85f, .m_fRowStep = 0.088f});
    CKInterfaceScrollingMenu& rList = *page.AddList(Page::k_List, aaTitles, k_ui32InView);
    page.AddBack(Page::k_Back, k_aBack, Screen::k_Bonus);

    // This one is always there.
    CKVideoPlayerBase* pOpening = r.m_rWorld.AddPlayer(*r.m_rWorld.m_GameManager.m_pIntroVideo);
    PrepareForPage(*pOpening);
    static_cast<CKInterfaceButton&>(*rList.m_aItems[0]).m_aStates[CKInterfaceButton::k_Pressed].m_Actions.m_aFilms = {
        {pOpening}};
    AddWordsToFilm(r, page->m_Film,
                   {u"It has come up all right.\\nGoing down is the trouble.",
                    u"Se lever, il sait faire.\\nC'est se coucher qui pose problème."});

    CKVideoPlayerBase& rJourney = *r.m_rWorld.AddFilm("FILMS\\JOURNEY.MKV", Views::MakeJourney(a_pViews));
    PrepareForPage(rJourney);
    for (u32 view = 0; view <= Views::k_ui32Count; ++view)
    {
        CKVideoPlayerBase& rFilm = *r.m_rWorld.AddPlayer(rJourney);
        ShowStretch(r, *rList.m_aItems[view + 1], rFilm, view, Views::k_ui32JourneyFrames);
        ListFilm(r.m_rWorld, rFilm, ("film " + std::to_string(view)).c_str());
        if (view == Views::k_ui32Count) // comes with the end of the story
            AddWordsToFilm(r, page->m_Film, {u"The bell has rung.", u"La cloche a sonné."});
        else
        {
            ShowToVisitors(r.m_rWorld, rFilm, view);
            AddWordsToFilm(r, page->m_Film, Views::GetTexts(view).m_aTale);
        }
    }
}
} // namespace

void AddAlbums(Screens& r)
{
    const auto pViews = std::make_shared<Views>(r.m_rWorld);
    AddPostCards(r, pViews);
    AddGallery(r, pViews);
}
