// The two carts of the ride. Each has its colour, four ponies, and lanterns that light the road around it.

#include "authoring/Copies.h"
#include "authoring/Lights.h"
#include "contests/CKHkChar.h"
#include "core/CKQuaternion.h"
#include "fx/nodes/CGlowNodeFx.h"
#include "fx/shadow/CKShadowCpnt.h"
#include "render/CAnimationDictionary.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"
#include "render/CSGHotSpot.h"
#include "render/CSGRootNode.h"
#include "render/CSkinGeometry.h"
#include "sample/figures/AnimalParts.h"
#include "sample/figures/ContestClips.h"
#include "sample/figures/FigurePaint.h"
#include "sample/levels/Workshop.h"
#include "sample/levels/trials/Ride.h"
#include "sample/props/Furniture.h"
#include "sample/props/Signs.h"
#include "sample/props/Wheel.h"
#include "sample/sound/Noises.h"
#include "showcase/CShowLamplight.h"

#include <cmath>

namespace
{
using Chariot = CKHkChar;

constexpr f32 k_fFloor = 0.62f, k_fWheel = 0.6f;
constexpr std::array<f32, 4> k_afPonies = {0.99f, 0.33f, -0.33f, -0.99f}; // abreast
constexpr f32 k_fAhead = 2.5f;
constexpr u8 k_ui8Cart = 1; // the bone that jolts

struct Colours
{
    Tint m_Paint;
    CKColour m_Coat, m_Mane, m_Blanket;
};
constexpr Colours k_aColours[] = {{k_Red, {250, 226, 178, 255}, {255, 250, 236, 255}, {226, 70, 52, 255}},
                                  {k_Blue, {214, 216, 232, 255}, {120, 126, 156, 255}, {62, 126, 214, 255}}};

// Open at the back, with a curved board in front, and straw for whoever falls.
Model MakeRacingCart(const Tint& a_rPaint)
{
    const Finish paint = {Stuff::Plain, a_rPaint};
    Model cart;
    cart.AddBox(k_Planks, {0, k_fFloor - 0.12f, -0.05f}, {1.5f, 0.12f, 1.7f});
    cart.AddBeam(k_Timber, {-0.95f, k_fWheel, -0.2f}, {0.95f, k_fWheel, -0.2f}, 0.12f);
    constexpr u32 k_ui32Boards = 8;
    const auto getPoint = [](u32 a_ui32Board, f32 a_fHeight)
    {
        const f32 turn = k_fPi * (f32(a_ui32Board) / k_ui32Boards - 0.5f);
        return CKVector3{0.76f * std::sin(turn), a_fHeight, 0.2f + 0.62f * std::cos(turn)};
    };
    for (u32 i = 0; i < k_ui32Boards; ++i)
    {
        const f32 low = k_fFloor - 0.05f, high = k_fFloor + 0.82f;
        cart.AddCloth(i % 2 ? paint : k_Linen,
                      {getPoint(i, high), getPoint(i, low), getPoint(i + 1, low), getPoint(i + 1, high)});
        cart.AddBeam(k_Gold, getPoint(i, high), getPoint(i + 1, high), 0.09f);
    }
    for (const f32 side : {-1.0f, 1.0f})
    {
        cart.AddBeam(paint, {side * 0.76f, k_fFloor + 0.55f, 0.2f}, {side * 0.74f, k_fFloor + 0.3f, -0.86f}, 0.1f);
        cart.AddBeam(k_Timber, {side * 0.74f, k_fFloor - 0.05f, -0.86f}, {side * 0.74f, k_fFloor + 0.34f, -0.86f},
                     0.1f);
        cart.AddBeam(k_Timber, {side * 0.7f, k_fFloor + 0.8f, 0.42f}, {side * 0.86f, k_fFloor + 1.25f, 0.5f}, 0.06f);
        cart.AddEgg({Stuff::Glow, k_Candlelight}, {side * 0.86f, k_fFloor + 1.14f, 0.5f}, {0.12f, 0.16f, 0.12f}, 7);
        cart.AddEgg(k_Straw, {side * 0.45f, k_fFloor + 0.06f, -0.5f}, {0.3f, 0.16f, 0.34f}, 7);
    }
    cart.AddBeam(k_Timber, {0, k_fFloor, -0.88f}, {0, k_fFloor + 2.5f, -1.0f}, 0.05f);
    cart.AddCloth(paint, {{{0, k_fFloor + 2.45f, -1.0f},
                           {0, k_fFloor + 1.85f, -0.98f},
                           {0.1f, k_fFloor + 1.9f, -1.8f},
                           {0.1f, k_fFloor + 2.4f, -1.85f}}});
    return cart;
}

Model MakePole()
{
    Model pole;
    pole.AddBeam(k_Timber, {0, 0.55f, 0.7f}, {0, 0.72f, k_fAhead + 0.35f}, 0.09f);
    pole.AddBeam(k_Timber, {k_afPonies.front(), 0.98f, k_fAhead + 0.32f}, {k_afPonies.back(), 0.98f, k_fAhead + 0.32f},
                 0.09f);
    pole.AddBeam(k_Timber, {k_afPonies.front(), 0.5f, 1.2f}, {k_afPonies.back(), 0.5f, 1.2f}, 0.08f);
    return pole;
}

// --- How a cart moves: shifted, and turned by degrees.

struct Jolt
{
    CKVector3 m_vShift;
    CKVector3 m_vTurn;
};

gfx::Clip RecordCart(f32 a_fSeconds, Jolt (*a_pGetJolt)(f32 a_fPhase))
{
    constexpr u32 k_ui32Steps = 16;
    gfx::Clip clip;
    clip.m_fDuration = a_fSeconds;
    clip.m_fRadius = 4.0f;
    clip.m_aTracks.resize(2);
    for (u32 step = 0; step <= k_ui32Steps; ++step)
    {
        const f32 phase = f32(step) / f32(k_ui32Steps);
        const Jolt jolt = a_pGetJolt(phase);
        gfx::KeyFrame key = {{}, jolt.m_vShift};
        QuatFromEulerDegrees(key.rotation, jolt.m_vTurn);
        clip.m_aTracks[0].push_back({phase * a_fSeconds, {}});
        clip.m_aTracks[1].push_back({phase * a_fSeconds, key});
    }
    return clip;
}

f32 Sine(f32 a_fTurns)
{
    return std::sin(k_fTwoPi * a_fTurns);
}

Jolt Roll(f32 a_fPhase)
{
    return {{0, 0.02f + 0.03f * std::abs(Sine(a_fPhase)), 0}, {1.2f * Sine(2.0f * a_fPhase), 0, 1.6f * Sine(a_fPhase)}};
}

template <i32 Degrees>
Jolt Lean(f32 a_fPhase)
{
    Jolt jolt = Roll(a_fPhase);
    jolt.m_vTurn.z += f32(Degrees);
    return jolt;
}

constexpr f32 k_fLeap = 1.1f; // how high

std::vector<gfx::Clip> MakeCartClips()
{
    constexpr i32 k_i32Lean = 6;
    const auto leap = [](f32 a_fPhase) -> Jolt {
        return {{0, k_fLeap * Sine(0.5f * a_fPhase), 0}, {-10.0f * Sine(a_fPhase), 0, 0}};
    };
    const auto stagger = [](f32 a_fPhase) -> Jolt
    {
        const f32 left = 1.0f - a_fPhase;
        return {{0.12f * left * Sine(3.0f * a_fPhase), 0.22f * left * std::abs(Sine(1.5f * a_fPhase)), -0.2f * left},
                {8.0f * left * Sine(2.0f * a_fPhase), 10.0f * left * Sine(1.5f * a_fPhase), 0}};
    };
    const auto breakUp = [](f32 a_fPhase) -> Jolt
    {
        const f32 fallen = Ease(0.0f, 0.25f, a_fPhase), hop = std::abs(Sine(2.0f * a_fPhase)) * (1.0f - a_fPhase);
        return {{0, 0.7f * hop - 0.3f * fallen, 0}, {16.0f * fallen, 40.0f * a_fPhase, 24.0f * fallen}};
    };
    const auto stand = [](f32) -> Jolt { return {}; };
    return {RecordCart(1.0f, stand),
            RecordCart(0.5f, Roll),
            RecordCart(0.5f, Lean<k_i32Lean>),
            RecordCart(0.5f, Lean<-k_i32Lean>),
            RecordCart(0.6f, leap),
            RecordCart(0.6f, stagger),
            RecordCart(0.5f, Roll),
            RecordCart(0.5f, Roll),
            RecordCart(0.5f, Roll),
            RecordCart(0.5f, Roll),
            RecordCart(0.5f, Roll),
            RecordCart(2.0f, breakUp)};
}

// Of each driver his own clips, then those of the cart and the ponies, which all share.
std::array<CAnimationDictionary*, 12> AddClips(SampleLevel& a_rLevel, std::span<gfx::Clip> a_aPonyClips)
{
    constexpr std::array<u8, Chariot::k_ClipCount> k_aui8Ponies = {0, 1, 2, 3, 4, 5, 1, 1, 1, 1, 1, 5};
    std::vector<gfx::Clip> aCart = MakeCartClips();
    const std::vector<u32> aui32Cart = ::AddClips(a_rLevel, aCart), aui32Ponies = ::AddClips(a_rLevel, a_aPonyClips);
    const std::array<CAnimationDictionary*, 12> apDrivers = AddContestClips(a_rLevel, figure::MakeDriverClips());
    for (CAnimationDictionary* pClips : apDrivers)
        if (std::vector<u32>& raui32Clips = pClips->m_aui32References; pClips->m_ui32Columns == 1)
        {
            pClips->m_ui32Columns = 3;
            raui32Clips.insert(raui32Clips.end(), aui32Cart.begin(), aui32Cart.end());
            for (const u8 clip : k_aui8Ponies)
                raui32Clips.push_back(aui32Ponies[clip]);
        }
    return apDrivers;
}

// --- One of them

class CartBuilder
{
public:
    CartBuilder(Workshop& a_rShop, Chariot& a_rChariot)
        : m_rShop(a_rShop), m_rLevel(a_rShop.m_rLevel), m_rChariot(a_rChariot)
    {
    }
    void Build(const Colours& a_rColours);

private:
    void AddCart(const Colours& a_rColours);
    void AddPony(u32 a_ui32Pony, animal::Parts a_Parts);
    void AddStraps(u32 a_ui32Pony);
    void AddLights();
    CSGHotSpot* AddSpot(CSGBranch& a_rOwner, u8 a_ui8Bone, const CKVector3& a_vPlace)
    {
        auto* pSpot = m_rLevel.New<CSGHotSpot>();
        pSpot->m_pOwner = &a_rOwner;
        pSpot->m_ui8Bone = a_ui8Bone;
        pSpot->m_vPosition = a_vPlace;
        return pSpot;
    }
    CSGBranch& GetRoot() const { return *m_rLevel.m_pSceneRoot; }

    Workshop& m_rShop;
    SampleLevel& m_rLevel;
    Chariot& m_rChariot;
    Chariot::Model m_Cart;
};

void CartBuilder::Build(const Colours& a_rColours)
{
    const CKVector3 vStart = k_vRideStart + CKVector3{m_rChariot.m_ui8Player == 0 ? 3.0f : -3.0f, 0, 0};
    m_rChariot.m_pNode = m_rLevel.m_Scenery.AddNode(GetRoot(), vStart);
    AddCart(a_rColours);
    m_rChariot.m_aModels.fill(m_Cart);
    m_rChariot.m_apTeam[0] = m_rShop.m_Stage.AddJointed({Model(), MakePole()}, GetRoot(), Place{vStart});
    AddLights();
    for (u32 pony = 0; pony < k_afPonies.size(); ++pony)
    {
        AddPony(pony, animal::MakePony(a_rColours.m_Coat, a_rColours.m_Mane, a_rColours.m_Blanket));
        AddStraps(pony);
    }
}

void CartBuilder::AddCart(const Colours& a_rColours)
{
    m_Cart.m_pCart = m_rLevel.m_Scenery.AddNode(GetRoot(), k_vRideStart);
    m_Cart.m_pFigure = m_rShop.m_Stage.AddJointed({Model(), MakeRacingCart(a_rColours.m_Paint)}, *m_Cart.m_pCart, {});
    m_Cart.m_pPlatform = AddSpot(*m_Cart.m_pFigure, k_ui8Cart, {0, k_fFloor, -0.2f});
    for (const u32 side : {0, 1})
    {
        const f32 x = side == 0 ? 1.0f : -1.0f;
        Model wheel;
        AddWheel(wheel, {}, k_fWheel);
        m_Cart.m_apWheels[side] = m_rShop.m_Stage.AddMovable(std::move(wheel), *m_Cart.m_pCart, {});
        m_Cart.m_apHubs[side] = AddSpot(*m_Cart.m_pFigure, k_ui8Cart, {x * 0.92f, k_fWheel, -0.2f});
        m_Cart.m_apLamps[side] = AddSpot(*m_Cart.m_pFigure, k_ui8Cart, {x * 0.5f, k_fFloor + 0.4f, 0.2f});
    }
}

// Two lanterns, the road around them, and flames for the end.
void CartBuilder::AddLights()
{
    constexpr CKColour k_Glow = {255, 210, 120, 255}, k_Fire = {255, 120, 30, 255};
    constexpr u32 k_ui32Sides = 28, k_ui32Rings = 6;
    constexpr f32 k_fReach = 5.2f;
    constexpr Tint k_Light = {1.0f, 0.78f, 0.44f};
    const CKVector3 avLanterns[] = {{0.86f, k_fFloor + 1.14f, 0.5f}, {-0.86f, k_fFloor + 1.14f, 0.5f}};
    CNode& rHalo = AddNightGlow(m_rLevel, *m_Cart.m_pFigure, avLanterns, k_Glow, 1.0f);
    m_Cart.m_pFigure->AttachToBone(k_ui8Cart, rHalo);
    for (const u32 side : {0, 1})
    {
        const CKVector3 vFlame;
        CNode* pFire = &AddNightGlow(m_rLevel, *m_Cart.m_pCart, {&vFlame, 1}, k_Fire, 3.0f);
        pFire->SetHidden(true);
        m_rChariot.m_apSceneNodes[Chariot::k_FirstLight + side] = pFire;
    }
    const auto getVertex = [=](u32 a_ui32Side, u32 a_ui32Ring) -> Model::Vertex
    {
        const f32 share = f32(a_ui32Ring) / k_ui32Rings, turn = k_fTwoPi * f32(a_ui32Side) / k_ui32Sides;
        const f32 near = 1.0f - share * share;
        return {CKVector3{0.6f * std::sin(turn), 0, std::cos(turn)} * (share * k_fReach) + CKVector3{0, 0.05f, 1.6f},
                k_vUpwards,
                {},
                k_Light * (1.1f * near * near)};
    };
    CGeometry* pPool = m_rLevel.m_Scenery.AddGeometry<CShowLamplight>(
        *m_rLevel.m_Scenery.AddNode(*m_rChariot.m_apTeam[0], {}), // the pole stays level when the cart tilts
        Model::Part::MakeLattice(k_ui32Sides, k_ui32Rings, getVertex).MakeMesh(nullptr));
    CShowLamplight::Prepare(*pPool, true);
}

void CartBuilder::AddPony(u32 a_ui32Pony, animal::Parts a_Parts)
{
    constexpr CKBox k_Around = {{0.5f, 1.5f, 1}, {-0.5f, 0, -1}};
    auto& rPony = *m_rLevel.m_Scenery.New<CAnimatedNode>();
    GetRoot().AddChild(rPony);
    rPony.SetPosition(m_rChariot.m_pNode->GetPosition() + CKVector3{k_afPonies[a_ui32Pony], 0, k_fAhead});
    figure::PaintInOne(m_rLevel, *a_Parts.m_pMesh);
    m_rLevel.m_Scenery.AddGeometry<CSkinGeometry>(rPony, a_Parts.m_pMesh);
    const std::size_t bones = a_Parts.m_aBones.size();
    rPony.CreateSkeleton(a_Parts.m_aBones);
    rPony.m_FullNodeMask = CNodeMask::Range(0, u32(bones));
    ConnectBlender(rPony, *m_rLevel.New<CKBlenderController>(), *NewClipPlayer(m_rLevel, bones),
                   *NewClipPlayer(m_rLevel, bones));
    LightWith(rPony, AddLightSet(m_rLevel, &k_Around, &rPony));
    m_rChariot.m_apTeam[a_ui32Pony + 1] = &rPony;
}

// From its flanks to the cart, and from its head to the driver.
void CartBuilder::AddStraps(u32 a_ui32Pony)
{
    constexpr Finish k_Leather = {Stuff::Plain, Rgb(0x8C5030)};
    CAnimatedNode& rPony = *m_rChariot.m_apTeam[a_ui32Pony + 1];
    const f32 x = k_afPonies[a_ui32Pony];
    for (u32 strap = 0; strap < 3; ++strap)
    {
        const bool bRein = strap == 2;
        const f32 side = strap == 0 ? 0.2f : -0.2f;
        Model line;
        line.AddBeam(k_Leather, {}, {0, 0, 1}, bRein ? 0.025f : 0.035f);
        const u32 number = 3 * a_ui32Pony + strap;
        m_rChariot.m_apSceneNodes[Chariot::k_FirstStrap + number] =
            m_rShop.m_Stage.AddMovable(std::move(line), GetRoot(), Place{k_vRideStart});
        m_rChariot.m_apSpots[2 * number] =
            bRein ? AddSpot(rPony, 1, {0, 0.1f, 0.28f}) : AddSpot(rPony, 0, {side, 0.0f, 0.2f});
        m_rChariot.m_apSpots[2 * number + 1] =
            bRein ? AddSpot(*m_Cart.m_pFigure, k_ui8Cart, {0.14f * x, k_fFloor + 1.0f, 0.26f})
                  : AddSpot(*m_rChariot.m_apTeam[0], k_ui8Cart, {x + side, 0.5f, 1.2f});
    }
}

CKSoundList* AddSounds(Sounds& a_rSounds)
{
    std::vector<audio::Wave> aWaves(Chariot::k_SoundCount);
    aWaves[Chariot::k_Hooves] = MakeTrot();
    aWaves[Chariot::k_FirstBump] = MakeThud(0.3f, 90.0f, 0.9f);
    aWaves[Chariot::k_Scrape] = MakeDragging();
    aWaves[Chariot::k_SecondBump] = MakeBleat(300.0f, 0.5f);
    aWaves[Chariot::k_Landing] = MakeThud(0.4f, 60.0f, 0.8f);
    aWaves[Chariot::k_Catch] = MakeChime(990.0f, 2);
    aWaves[Chariot::k_Crash] = MakeBang();
    aWaves[Chariot::k_Wheels] = MakeRolling();
    return a_rSounds.AddList(std::move(aWaves), 12.0f, 90.0f);
}
} // namespace

void AddRideCarts(Workshop& a_rShop, CKHkVarnithGameChar& a_rRace)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    animal::Parts pony = animal::MakePony({}, {}, {});
    const std::array<CAnimationDictionary*, 12> apClips = AddClips(rLevel, pony.m_aClips);
    auto* pShadow = rLevel.New<CKShadowCpnt>();
    pShadow->m_fWidth = 2.4f;
    pShadow->m_fLength = 3.0f;
    for (Chariot*& rpChariot : a_rRace.m_apChariots)
        rpChariot = rLevel.AddMeca<Chariot>();
    for (const u32 player : {0, 1})
    {
        Chariot& rChariot = *a_rRace.m_apChariots[player];
        rChariot.m_ui8Player = u8(player);
        rChariot.m_pRace = &a_rRace;
        rChariot.m_pRival = a_rRace.m_apChariots[1 - player];
        rChariot.m_apClips = apClips;
        rChariot.m_pShadow = pShadow;
        rChariot.m_pSounds = AddSounds(a_rShop.m_Sounds);
        rChariot.m_fRamSpeed = 6.0f; // who steers into the other one with a swing hurts him
        rChariot.m_fDriveOff = 4.0f; // whoever has won stays large in the picture
        rChariot.m_fJumpRate = 5.0f; // whoever is leapt at has time to parry, from wherever it comes
        rChariot.m_fCounterWindow = 8.0f;
        rChariot.m_afDamage[Chariot::k_JumpedAt] = 9.0f;
        rChariot.m_afDamage[Chariot::k_Rammed] = 7.0f;
        rChariot.m_afDamage[Chariot::k_Lashed] = 4.0f; // who catches something sees what it is good for
        rChariot.m_afDamage[Chariot::k_ByMissile] = 9.0f;
        // By difficulty, the damage that it takes, and how its driver fares if it is the computer.
        constexpr f32 k_aafDamage[][2] = {{0.8f, 0.5f}, {0.9f, 0.5f}, {0.9f, 0.5f}};
        for (u32 row = 0; row < rChariot.m_aRows.size(); ++row)
        {
            rChariot.m_aRows[row].m_fDamage = k_aafDamage[row][0];
            rChariot.m_aRows[row].m_fDamageAttacking = k_aafDamage[row][1];
        }
        rChariot.m_aRows[0].m_Driver.m_ui8Dodges = 65;
        rChariot.m_aRows[1].m_Driver.m_fShoveTime = 1.2f; // side by side he begins gently
        for (const auto& [row, pause, attack, dodges, attacks, jumps, counters, catches, range] :
             {std::tuple{1u, 0.5f, 1.0f, u8(95), u8(90), u8(100), u8(50), u8(60), 6.5f},
              std::tuple{2u, 0.45f, 0.5f, u8(100), u8(90), u8(100), u8(90), u8(80), 8.0f}})
        {
            CKChariotDriver::Row& rDriver = rChariot.m_aRows[row].m_Driver;
            rDriver.m_fDodgePause = pause;
            rDriver.m_fAttackPause = attack;
            rDriver.m_ui8Dodges = dodges;
            rDriver.m_ui8Attacks = attacks;
            rDriver.m_ui8Jumps = jumps;
            rDriver.m_ui8Counters = counters;
            rDriver.m_ui8Catches = catches;
            rDriver.m_ui8Shoves = 100;
            rDriver.m_fAttackRange = range;
        }
        CartBuilder(a_rShop, rChariot).Build(k_aColours[player]);
    }
}
