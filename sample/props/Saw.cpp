#include "sample/props/Saw.h"

#include "authoring/Effects.h"
#include "authoring/Saws.h"
#include "authoring/Scripts.h"
#include "authoring/Sprites.h"
#include "camera/CKCamera.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKParticlesEffectFx.h"
#include "fx/effects/CKSparkFx.h"
#include "mechanisms/CKHkPushKillObject.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Blasts.h"
#include "sample/props/Palette.h"
#include "sample/props/Specks.h"
#include "sample/sound/Noises.h"
#include "showcase/CKHkShowMover.h"

namespace
{
constexpr f32 k_fRadius = 1.0f, k_fAxle = 0.2f; // it is sunk into its slot
constexpr u8 k_ui8SawdustVariant = 12, k_ui8ShredsVariant = 13;

// Of dark iron, with red rings.
Model MakeBlade()
{
    constexpr u32 k_ui32Teeth = 20;
    constexpr f32 k_fDisc = 0.86f * k_fRadius, k_fHalf = 0.03f;
    constexpr Finish k_Steel = {Stuff::Plain, Rgb(0x686874)}, k_Warning = {Stuff::Plain, k_Red};
    Model blade;
    const auto getPoint = [](f32 a_fRadius, f32 a_fTooth, f32 a_fZ)
    {
        const f32 angle = a_fTooth * k_fTwoPi / f32(k_ui32Teeth);
        return CKVector3{a_fRadius * std::cos(angle), a_fRadius * std::sin(angle), a_fZ};
    };
    for (const f32 side : {1.0f, -1.0f}) // towards z first
    {
        const auto addBand = [&](const Finish& a_rFinish, f32 a_fInner, f32 a_fOuter, f32 a_fZ, f32 a_fTooth)
        {
            const CKVector3 a = getPoint(a_fInner, a_fTooth, side * a_fZ),
                            b = getPoint(a_fOuter, a_fTooth, side * a_fZ),
                            c = getPoint(a_fOuter, a_fTooth + 1.0f, side * a_fZ),
                            d = getPoint(a_fInner, a_fTooth + 1.0f, side * a_fZ);
            side > 0.0f ? blade.AddQuad(a_rFinish, {a, b, c, d}) : blade.AddQuad(a_rFinish, {d, c, b, a});
        };
        for (u32 i = 0; i < k_ui32Teeth; ++i)
        {
            const f32 tooth = f32(i);
            addBand(k_Steel, 0.1f, k_fDisc, k_fHalf, tooth);
            addBand(k_Warning, 0.5f, 0.64f, k_fHalf + 0.006f, tooth);
            const CKVector3 a = getPoint(k_fDisc, tooth, side * k_fHalf), b = getPoint(k_fRadius, tooth + 0.9f, 0.0f),
                            c = getPoint(k_fDisc, tooth + 1.0f, side * k_fHalf);
            side > 0.0f ? blade.AddTriangle(k_Iron, {a, b, c}) : blade.AddTriangle(k_Iron, {c, b, a});
        }
    }
    blade.AddBeam(k_Iron, {0, 0, -0.12f}, {0, 0, 0.12f}, 0.24f);
    return blade;
}

// Flat enough to walk over.
Model MakeSlot()
{
    constexpr f32 k_fLong = k_fSawLane + 0.5f, k_fBeam = 0.3f, k_fTop = 0.07f;
    Model slot;
    slot.AddBox({Stuff::Plain, Rgb(0x28242C)}, {0, -0.2f, 0}, {k_fLong, 0.22f, 0.2f});
    for (const f32 z : {-0.25f, 0.25f})
        slot.AddBox(k_Timber, {0, -0.3f, z}, {k_fLong, 0.3f + k_fTop, k_fBeam});
    return slot;
}

// Switched off, it still ends its round. So its track sinks at once: whoever has seen the lever pulled runs.
void AddTrack(Workshop& a_rShop, CKHkPushKillObject& a_rSaw)
{
    constexpr f32 k_fSinks = 1.3f;
    SampleLevel& rLevel = a_rShop.m_rLevel;
    auto& rTrack = *rLevel.AddActor<CKHkShowMover>();
    rTrack.m_pNode = a_rShop.m_Stage.AddMovable({}, *a_rSaw.m_pNode->m_pParent, Place());
    rTrack.m_pNode->AddChild(*a_rSaw.m_pNode);
    rTrack.m_vWay = k_vUpwards * -k_fSinks;
    Scripts scripts(rLevel);
    CKTriggerDomain& rAlways = scripts.AddDomain();
    for (const bool bOn : {false, true})
        scripts.AddTrigger(rAlways)
            .If(a_rSaw, CKHkPushKillObject::k_ui32IsOn, bOn)
            .Send(rTrack, bOn ? k_MsgSwitchOff : k_MsgSwitchOn);
}
} // namespace

CKHkPushKillObject& AddSlotSaw(Workshop& a_rShop, const Place& a_rMiddle, f32 a_fRest)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    const Place middle = a_rShop.m_Stage.Put(MakeSlot(), a_rMiddle);
    CKSparkFxData* pSparks = AddSparkJet(rLevel, 0.0f);
    pSparks->m_ui16SparkFlags |= CKSparkFxData::k_Endless;
    pSparks->m_vDirection = {1.0f, 0.0f, 0.0f};
    pSparks->m_vDirectionSpread = {0.1f, 0.5f, 0.25f};
    pSparks->m_vPositionSpread = {0.1f, 0.3f, 0.05f};
    CKHkPushKillObject& rSaw = AddSaw(
        a_rShop.m_Stage, {middle.ToWorld({0, k_fAxle, 0}), middle.m_fHeading},
        {.m_Blade = MakeBlade(),
         .m_fRadius = k_fRadius,
         .m_fRest = a_fRest,
         .m_pSounds = a_rShop.m_Sounds.AddList({MakeCreak(), MakeWhine(), MakeThud(0.25f, 300.0f, 1.0f)}, 3.0f, 30.0f),
         .m_pSparks = pSparks,
         .m_pDust = AddScraps(rLevel, k_ui8SawdustVariant, false,
                              {.m_ui32Most = 50,
                               .m_fGap = 0.05f,
                               .m_fSpeed = 1.8f,
                               .m_fFall = 5.0f,
                               .m_fSize = 0.07f,
                               .m_fLife = 0.6f,
                               .m_Colour = {0.95f, 0.82f, 0.5f, 1.0f}}),
         .m_pShreds = AddScraps(rLevel, k_ui8ShredsVariant, true,
                                {.m_ui32Most = 24,
                                 .m_fSpeed = 2.6f,
                                 .m_fFall = 6.0f,
                                 .m_fSize = 0.12f,
                                 .m_fLife = 0.9f,
                                 .m_fSpread = 0.8f,
                                 .m_Colour = {0.95f, 0.92f, 0.85f, 1.0f}})});

    auto* pView = rLevel.New<CKCamera>(); // of a blow, from where one comes: "ahead" goes on leading through the lane
    pView->m_ui32Flags = CKCamera::k_KeepsTarget;
    pView->m_Lens = a_rShop.MakeLens();
    pView->m_v3Eye = middle.ToWorld({0, 3.6f, 7.5f});
    pView->m_v3TargetPoint = middle.ToWorld({0, 0.5f, 0});
    rSaw.m_pHitCamera = pView;
    AddTrack(a_rShop, rSaw);
    return rSaw;
}
