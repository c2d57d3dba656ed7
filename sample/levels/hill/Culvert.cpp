// Moss grows across the toll road, where a brook seeps through. Clean stones lead through between the cushions.

#include "authoring/Scripts.h"
#include "camera/CKCameraSector.h"
#include "camera/CKCameraTrackBase.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Fragile.h"
#include "sample/props/Rocks.h"
#include "script/speech/CKSekens.h"

namespace
{
constexpr f32 k_fAlong = 28.0f, k_fTurn = 8.0f; // whoever has got past the wagon comes from the left
// Aside and along.
constexpr CKVector2 k_avStones[] = {{0.1f, -4.6f}, {-0.1f, -3.1f}, {0.1f, -1.7f}, {0.2f, -0.4f},
                                    {0.1f, 1.0f},  {-0.1f, 2.5f},  {0.1f, 3.9f},  {-0.1f, 5.3f}};

Place GetMiddle()
{
    return GetHillWay(k_fAlong).At(0, 0, -k_fTurn);
}

// A few centimetres high, so that nobody stumbles. Two run there side by side.
void PutStones(Stage& a_rStage, Dice& a_rDice)
{
    constexpr Finish k_Clean = {Stuff::Stone, Rgb(0xE8DCC8)};
    constexpr f32 k_fAside = 0.66f;
    for (const CKVector2& v : k_avStones)
        for (const f32 side : {-k_fAside, k_fAside})
        {
            Model stone;
            stone.AddTurned(k_Clean, {}, {{0.62f, -0.2f}, {0.6f, 0.03f}, {0.5f, 0.06f}, {0, 0.07f}}, 9);
            a_rStage.Put(stone, GetMiddle().At(v.x + side, v.y, a_rDice.Spread(180.0f)), a_rDice.Roll(0.9f, 1.15f));
        }
}

// From the wagon to behind the moss it looks one way, along the stones: whoever runs ahead stays on them.
void AddViews(Workshop& a_rShop)
{
    constexpr f32 k_fLookAhead = 18.0f, k_fLow = 2.0f, k_fHigh = 5.0f;
    struct Stretch
    {
        CKVector3 m_vEye; // above the terrace
        f32 m_fFrom, m_fTo;
    };
    constexpr f32 k_fPastWagon = -21.5f;
    for (const Stretch& r : {Stretch{{-39.5f, 6.4f, -34.8f}, Hill::k_fCutTo + 1.9f, k_fPastWagon},
                             {{-26.5f, 4.7f, -37.6f}, k_fPastWagon, -7.0f}})
    {
        const Place below = {{r.m_vEye.x, Hill::k_fFoot, r.m_vEye.z}, GetMiddle().m_fHeading};
        AddStraightView(
            a_rShop, below.m_vPoint + k_vUpwards * r.m_vEye.y, below.At(0, k_fLookAhead).m_vPoint,
            {{r.m_fTo, Hill::k_fFoot + k_fHigh, -Hill::k_fInner}, {r.m_fFrom, Hill::k_fFoot - k_fLow, -Hill::k_fOuter}})
            .m_apCameras.front()
            ->m_ui32Flags |= CKCameraTrackBase::k_WaitsForKeys;
    }
}

// So early that whoever runs has read it.
void AddWarning(Workshop& a_rShop)
{
    constexpr f32 k_fBefore = 14.0f;
    constexpr CKVector3 k_vHalf = {2.0f, 4.0f, 0.5f * (Hill::k_fOuter - Hill::k_fInner)}; // the way leads along x here
    CKSekens* pWarning =
        a_rShop.m_rLevel.m_Speech.Add({{{k_Pell,
                                         {u"Stay on the stones!\\nThat thorny moss bursts under your feet.",
                                          u"Reste sur les pierres !\\nLa mousse piquante éclate sous le pied."}}}},
                                      {.m_fCoolDown = 300.0f});
    CKBox across;
    SetBoxFromCentre(across, a_rShop.m_Stage.m_Land.Drop(GetHillWay(k_fAlong - k_fBefore)).m_vPoint, k_vHalf);
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(scripts.AddZone(across).m_EnteredEvents)
        .Send(*pWarning, CKSekens::k_MessagePlay);
}
} // namespace

std::vector<CKVector3> GetCleanStones(const Land& a_rLand)
{
    std::vector<CKVector3> avStones;
    for (const CKVector2& v : k_avStones)
        avStones.push_back(a_rLand.Drop(GetMiddle().At(v.x, v.y)).m_vPoint);
    return avStones;
}

void AddCulvert(Workshop& a_rShop)
{
    // Aside and along, in two rows that are open only where the stones lie. No cushion throws anybody onto the next
    // row.
    constexpr CKVector2 k_avMoss[] = {{-6.8f, -2.4f}, {-5.7f, -2.5f}, {-4.5f, -2.3f}, {-3.4f, -2.5f},
                                      {3.4f, -2.5f},  {4.5f, -2.3f},  {5.7f, -2.5f},  {6.8f, -2.4f},
                                      {-6.8f, 2.2f},  {-5.7f, 2.0f},  {-4.5f, 2.2f},  {-3.4f, 2.1f},
                                      {3.4f, 2.1f},   {4.5f, 2.2f},   {5.7f, 2.0f},   {6.8f, 2.1f}};
    constexpr f32 k_fWide = 13.5f, k_fLong = 8.0f;
    Dice dice(121);
    Stage& rStage = a_rShop.m_Stage;
    const Place middle = GetMiddle();
    rStage.m_Ground.AddPatch(
        {.m_Place = middle, .m_vSize = {k_fWide, k_fLong}, .m_Tint = Rgb(0xB4AC80), .m_fRounding = 2.0f});
    PutStones(rStage, dice);
    for (const CKVector2& v : k_avMoss)
        AddMossCushion(a_rShop, middle.At(v.x, v.y, dice.Spread(180.0f)), dice);
    a_rShop.m_Sounds.AddSplashing(rStage.m_Land.Drop(middle.At(-6.5f, 0)).m_vPoint);
    AddWarning(a_rShop);
    AddViews(a_rShop);
}
