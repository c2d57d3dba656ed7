#pragma once

// Where the sports events take place: a sandy ground between the lake and a cheering stand, on a summer evening. An
// event's level is made of it:
//
//     Shore shore(a_rWorld, a_rLevel, {.m_vHalf = {60, 8}});
//     auto& rContest = shore.AddContest<CKHkVarnithGameRace>(CKHkVarnithGameBase::k_Race);
//     rContest.m_vStart = ...
//     shore.m_Shop.m_Stage.Put(...);
//     shore.Finish();

#include "authoring/Scripts.h"
#include "contests/CKHkVarnithGameBase.h"
#include "input/CKInputActions.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/trials/Honours.h"

class CKEventList;
class CKHkShowButton;
class CKInputIconFxData;

struct ShoreLayout
{
    CKVector2 m_vHalf = {21.0f, 10.0f};      // of the sand, along the shore and across
    f32 m_fToLake = 0.0f;                    // the heading of the way there; the stand is on the other side
    Place m_Start = {{16.4f, 0, 0}, -90.0f}; // of those who take part, side by side, until their contest places them
    std::vector<f32> m_afStands = {-6.5f, 6.5f};
    // Water where one may swim, so far from the middle of the sand.
    f32 m_fToPond = 0.0f;
    f32 m_fPond = 0.0f;           // its radius
    bool m_bSeenFromLake = false; // no lanterns hang there
    bool m_bCrowdIsFar = false;   // whoever competes runs past all stands
    // Only from the lake, from far away: neither faces nor sky nor distant woods are in the picture, nor the fire.
    bool m_bSeenFromAbove = false;
};

// What a contest needs of its level, wherever it takes place; it sees the place from there, and then as it likes.
void PrepareContest(const Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, u32 a_ui32Event, const CKVector3& a_vEye,
                    const CKVector3& a_vTarget);
// Answers where people stand on it. Those of all stands are one crowd, which shares its figures.
std::vector<Place> PutStand(Stage& a_rStage, const Place& a_rPlace, Dice& a_rDice);
void AddComments(const Workshop& a_rShop, CKHkVarnithGameBase& a_rContest, std::span<const Words> a_aComments);
// The two who play begin so far beside it, the first one up the x axis.
void StartFaceToFace(const Workshop& a_rShop, const CKVector3& a_vMiddle, f32 a_fAside);

class Shore
{
public:
    Shore(World& a_rWorld, SampleLevel& a_rLevel, ShoreLayout a_Layout = {});
    // It gets a view that it steers. Until then the players see the place from here.
    template <class T>
    T& AddContest(CKHkVarnithGameBase::Event a_eEvent, const CKVector3& a_vEye, const CKVector3& a_vTarget)
    {
        T& rContest = *m_Shop.m_rLevel.AddMeca<T>();
        PrepareContest(m_Shop, rContest, a_eEvent, a_vEye, a_vTarget);
        m_pHonours = &AddHonours(m_Shop, rContest, GetHonoursPlace());
        return rContest;
    }
    // What the crier says of an attempt, by the numbers of the contest's own enum.
    void AddComments(CKHkVarnithGameBase& a_rContest, std::span<const Words> a_aComments) const
    {
        ::AddComments(m_Shop, a_rContest, a_aComments);
    }
    static constexpr SpeechRules k_UnlessSomebodySpeaks = {.m_fSilence = 0.1f}, k_AtOnce = {},
                                 k_ToTheEnd = {.m_ui32Flags = 0}; // at once, and whoever speaks next waits
    void Announce(CKEventList& a_rEvents, const Words& a_rWords,  // by the crier
                  const SpeechRules& a_rRules = k_UnlessSomebodySpeaks) const;
    // To be read at once, and for so long: a voice would go on after the page with the result.
    void Show(ScriptTrigger a_Trigger, const Words& a_rWords, f32 a_fSeconds) const;
    // A list of events for each hero, as whoever has had his turn stays there.
    std::vector<CKEventList*> WatchArrivals(const CKBox& a_rWhere) const;
    void AddPrompts(CKHkVarnithGameBase& a_rContest, std::initializer_list<Words> a_aPrompts) const;
    // What is read of the contest's button from one of these moments on, and once somebody holds it.
    CKHkShowButton& ExplainButton(const std::vector<CKEventList*>& a_rapFrom, const Words& a_rHold,
                                  const Words& a_rLetGo) const;
    // Over a place of the world, but as large and as bright wherever that is. The size is a share of the picture.
    CKInputIconFxData* AddButton(GameAction::Id a_eAction, f32 a_fSize) const;
    static constexpr ::Finish k_YellowBoard = {Stuff::Plain, Rgb(0xF4FF58)};               // looks so at dusk
    void PutSlab(const ::Finish& a_rFinish, f32 a_fX, f32 a_fZ, const CKVector3& a_vSize); // sunk into the sand
    void Finish();

    // From the middle of the sand: along the shore, and towards the lake.
    Place At(f32 a_fAlong, f32 a_fToLake, f32 a_fTurn = 0.0f) const { return m_Frame.At(a_fAlong, a_fToLake, a_fTurn); }

private:
    HonoursPlace GetHonoursPlace() const; // before the crowd
    void AddDusk();
    void AddSand();
    void AddStands();
    void AddStrings();
    void AddLanterns();
    void AddCamp();
    void AddWaterfront();
    void AddTrees();

    const ShoreLayout m_Layout;
    const Place m_Frame;
    Dice m_Dice{71};

public:
    Workshop m_Shop;
    CKHkHonours* m_pHonours = nullptr; // of the contest

private:
    Stage& m_rStage = m_Shop.m_Stage;
};

// Where each event begins, and how its players get there from the story, and back.
void AddEventPlaces(World& a_rWorld, SampleLevel& a_rLevel);
void AddEventScripts(World& a_rWorld, SampleLevel& a_rLevel);
