// What counts in the sports events, who is best at them, and the pages that tell.

#include "engine/CKLocTextAccessor.h"
#include "game/menus/records/CKQ4MenuRecord.h"
#include "game/menus/records/CKQ4MenuRecordInfo.h"
#include "game/menus/records/CKQ4MenuRecordName.h"
#include "sample/ui/Screens.h"
#include "ui/widgets/CKInterfaceButton.h"
#include "ui/widgets/CKInterfaceButtonDouble.h"

#include <cmath>

namespace
{
constexpr u32 k_ui32EventCount = CKQ4RecordTable::k_ui32EventCount;

struct Category
{
    Words m_aName;
    u32 m_ui32Weight;
    f32 m_fBest; // of the first record
    f32 m_fFifth;
};
const Category k_Difficulty = {{u"For difficulty", u"Pour la difficulté"}, 100, 1, 0};
const Category k_EasyOrNot = {{}, 0, 1, 0}; // where it isn't worth anything, nobody reads of it

const std::vector<Category> k_aaCategories[k_ui32EventCount] = {
    {k_EasyOrNot,
     {{u"Distance", u"Distance"}, 60, 19.42f, 9.6f},
     {{u"Run-up", u"Élan"}, 10, 10.5f, 7.5f},
     {{u"Points for take-off", u"Points de l'appel"}, 1, 170, 90},
     {{u"Hops", u"Rebonds"}, 25, 4, 1}},
    {k_Difficulty,
     {{u"First at the goal", u"Premier arrivé"}, 500, 1, 1},
     {{u"Seconds saved", u"Secondes gagnées"}, 100, 15.12f, 12.08f},
     {{u"Top speed", u"Vitesse de pointe"}, 20, 10.35f, 8.6f},
     {{u"Leap at the end", u"Plongeon final"}, 100, 1, 0},
     {{u"Lost by false starts", u"Perdu en faux départs"}, 150, 0, 0}},
    {k_Difficulty,
     {{u"Pulled into the water", u"Adversaire à l'eau"}, 500, 1, 1},
     {{u"Seconds left", u"Secondes restantes"}, 20, 22, 3.75f}, // more than any that he is ahead
     {{u"Seconds ahead", u"Secondes en tête"}, 5, 2, 3},
     {{u"Seconds far ahead", u"Secondes loin devant"}, 10, 3, 7}},
    {k_Difficulty,
     {{u"Fewer frogs", u"Moins de grenouilles"}, 700, 1, 1},
     {{u"Throws", u"Lancers"}, 10, 48, 22},
     {{u"Squibs gone off", u"Pétards éclatés"}, 20, 0, -1},
     {{u"Empty ponds", u"Bassins vidés"}, 50, 2, 0}},
    {k_Difficulty,
     {{u"Scarecrows beaten", u"Épouvantails battus"}, 20, 18, 6},
     {{u"Strong ones beaten", u"Costauds battus"}, 30, 6, 1},
     {{u"Seconds on the floor", u"Secondes sur l'aire"}, 2, 90, 41},
     {{u"Points for blows", u"Points des coups"}, 1, 120, 45},
     {{u"Points for throws", u"Points des lancers"}, 1, 60, 10},
     {{u"Points for leaps", u"Points des sauts"}, 1, 45, 5},
     {{u"Points for slams", u"Points d'écrasement"}, 1, 20, 0}},
    {k_EasyOrNot,
     {{u"Distance", u"Distance"}, 10, 72.5f, 50.3f},
     {{u"Speed", u"Vitesse"}, 2, 92, 70},
     {{u"Aim", u"Précision"}, 3, 94.5f, 70.25f}},
    {k_EasyOrNot,
     {{u"Distance", u"Distance"}, 15, 47.2f, 18.4f},
     {{u"Warm-up", u"Échauffement"}, 20, 5, 3},
     {{u"Speed", u"Vitesse"}, 10, 11, 8},
     {{u"Angle", u"Angle"}, 1, 170, 90},
     {{u"Rings of flowers", u"Anneaux fleuris"}, 60, 3, 1}},
    {k_EasyOrNot,
     {{u"Rounds won", u"Manches gagnées"}, 500, 1, 1},
     {{u"Right notes", u"Notes justes"}, 10, 44, 18},
     {{u"Longest run", u"Meilleure série"}, 10, 16, 4},
     {{u"Time", u"Temps"}, 1, 60, 15},
     {{u"Whole tunes", u"Airs complets"}, 200, 3, 1}},
    {k_Difficulty,
     {{u"Seconds left", u"Secondes restantes"}, 10, 24.6f, 3.35f},
     {{u"Things caught", u"Objets attrapés"}, 20, 17, 8},
     {{u"Better cart", u"Meilleur char"}, 500, 1, 0},
     {{u"Health of the cart", u"État du char"}, 5, 88, 34}},
};

struct Holder
{
    const char16_t* m_szName;
    u8 m_ui8Entrant;
};
constexpr Holder k_Champion = {u"POMFRET", 8}; // for nine years
constexpr Holder k_aOthers[] = {{u"GRIET", 6}, {u"BRAM", 2}, {u"YSA", 9},  {u"DUNSTAN", 10},
                                {u"FENNA", 5}, {u"MARL", 7}, {u"TOBIN", 3}};

// In steps from the best to the fifth; only what pages show.
f32 GetValue(u32 a_ui32Event, u32 a_ui32Category, u32 a_ui32Rank)
{
    const Category& rCategory = k_aaCategories[a_ui32Event][a_ui32Category];
    const f32 share = f32(a_ui32Rank) / f32(CKQ4RecordTable::k_ui32RankCount - 1);
    return std::stof(CKQ4RecordTable::WriteValue(a_ui32Event, a_ui32Category,
                                                 std::lerp(rCategory.m_fBest, rCategory.m_fFifth, share)));
}

void AddTable(Screens& r)
{
    using Page = CKQ4MenuRecord;
    auto page = r.AddPage<Page>(Screen::k_Record, {u"Records", u"Records"}, {.m_fWidth = 0.95f});
    std::vector<Words> aaNames;
    for (u32 event = 0; event < k_ui32EventCount; ++event)
        aaNames.push_back(GetEventName(event));
    page.AddSelector(Page::k_Event, {}, CKInterfaceButtonDouble::k_NoOption, aaNames);
    for (u32 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
        page.AddEntry(Page::k_FirstHolder + rank, Page::k_FirstPortrait + rank, Page::k_FirstScore + rank);
    page.AddBack(Page::k_Back, {u"Close", u"Fermer"}); // on to what comes after a record, too
    page->m_ui32Flags |= Page::k_SignedLeadsOn;
}

void AddDetails(Screens& r)
{
    using Page = CKQ4MenuRecordInfo;
    using enum gfx::Movie::Justify;
    constexpr f32 k_fRow = 0.058f, k_fGap = 0.03f, k_fSeesPage = 1.8f; // whoever still hammers as he did in play
    auto page = r.AddPage<Page>(Screen::k_RecordInfo, {u"Result", u"Résultat"},
                                {.m_fWidth = 1.28f, .m_afColumns = {0.4f, k_fGap, 0.75f}});
    page.AddPicture(Page::k_Portrait, 0.26f);
    page.AddCells(0.062f, {{Page::k_HeroText, 1.0f, Centre}});
    page.AddEither(Page::k_FirstMark, {{u"First player", u"Premier joueur"}, {u"Second player", u"Second joueur"}});
    page.AddLateButton(Page::k_GoOn, {u"Go on", u"Continuer"}, k_fSeesPage)->m_ui8ShortcutAction = MenuAction::k_Back;
    page.NextColumn(); // the gap
    page.NextColumn();
    page.AddCells(0.08f, {{Page::k_EventText, 1.0f}});
    for (u32 row = 0; row < CKQ4RecordTable::k_ui32MostCategories; ++row)
    {
        const u32 first = Page::k_FirstRow + row * Page::k_CellCount;
        page.AddCells(k_fRow, {{first + Page::k_Label, 0.56f},
                               {first + Page::k_Value, 0.18f, Right},
                               {first + Page::k_Times, 0.1f, Centre},
                               {first + Page::k_Weight, 0.15f, Right}});
    }
    page.AddCells(0.075f, {{Page::k_TotalLabel, 0.64f}, {Page::k_TotalText, 0.35f, Right}});
}

void AddResults(Screens& r)
{
    CKContestData& rData = r.m_rLevel.m_pGameManager->m_Contests;
    auto weight = rData.m_aui32Weights.begin();
    for (u32 event = 0; event < k_ui32EventCount; ++event)
    {
        auto* pNames = rData.m_apCategoryNames[event] = r.m_rLevel.New<CKLocTextAccessor>();
        for (u32 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
        {
            const Holder& rHolder = rank == 0 ? k_Champion : k_aOthers[(event + 3 * rank) % std::size(k_aOthers)];
            rData.m_DefaultRecords.m_aRanks[rank][event] = {rHolder.m_szName, rHolder.m_ui8Entrant, {}};
        }
        for (u32 i = 0; i < k_aaCategories[event].size(); ++i)
        {
            const Category& rCategory = k_aaCategories[event][i];
            pNames->m_apTexts.push_back(rCategory.m_ui32Weight > 0 ? r.m_rWorld.AddText(rCategory.m_aName) : nullptr);
            *weight++ = rCategory.m_ui32Weight;
            for (u32 rank = 0; rank < CKQ4RecordTable::k_ui32RankCount; ++rank)
                rData.m_DefaultRecords.SetValue(event, rank, i, GetValue(event, i, rank));
        }
    }
}
} // namespace

void AddRecords(Screens& r)
{
    AddResults(r);
    AddTable(r);
    AddDetails(r);
}

void AddNewRecord(Screens& r)
{
    using Page = CKQ4MenuRecordName;
    auto page = r.AddPage<Page>(Screen::k_RecordName, {u"Among the best five!", u"Parmi les cinq meilleurs !"},
                                {.m_fWidth = 1.05f, .m_afColumns = {0.18f, 0.18f, 0.18f, 0.38f}});
    for (u32 letter = 0; letter < k_ui32SignatureLength; ++letter)
    {
        page.AddLetter(Page::k_FirstLetter + letter, Page::k_FirstBack + 2 * letter, Page::k_FirstForward + 2 * letter);
        page.NextColumn();
    }
    page.AddHeading({u"Turn the letters!", u"Tournez les lettres !"});
    page.AddPicture(Page::k_Portrait, 0.22f);
    page.AddEither(Page::k_FirstMark, {{u"First player", u"Premier joueur"}, {u"Second player", u"Second joueur"}});
    page.AddButton(Page::k_Done, {u"Done", u"Terminé"});
    page->m_fLeastScale = 0.85f;
    page->m_fMostScale = 1.1f;
    page->m_fPulseSpeed = 0.5f;
}
