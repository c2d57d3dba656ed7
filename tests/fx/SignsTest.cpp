// What points something out, and fires: how they come, change and go.

#include "authoring/Signs.h"
#include "core/CKMessage.h"
#include "engine/CKMessages.h"
#include "fx/effects/CKFireBallFx.h"
#include "fx/nodes/CGlowNodeFx.h"
#include "fx/nodes/CParticlesNodeFx.h"
#include "fx/signs/CKCounterFx.h"
#include "fx/signs/CKInputIconFx.h"
#include "fx/signs/CKTargetCursorFx.h"
#include "input/CKInput.h"
#include "input/CKSrvInput.h"
#include "platform/gfx/Font.h"
#include "showcase/CKHkShowButton.h"
#include "tests/fx/EffectBox.h"
#include "tests/support/Hands.h"
#include "ui/CManager2d.h"
#include "world/CKMarkerBeacon.h"

namespace
{
constexpr CKColour k_Red = {255, 0, 0, 255};
constexpr CKColour k_Green = {0, 255, 0, 255};
constexpr CKColour k_White = {255, 255, 255, 255};

class Signs : public EffectBox
{
protected:
    static constexpr CKVector3 k_vPlace = {0.0f, 0.0f, 8.0f};

    template <class Data>
    Data* AddData()
    {
        auto* pData = Draft().New<Data>();
        Draft().m_Contents.m_apObjects.push_back(pData);
        return pData;
    }
    static gfx::Font::Glyph MakeGlyph(u16 a_ui16Code, CKColour a_Colour)
    {
        return {a_ui16Code,
                gfx::Texture::Create(gfx::Raster::Create(gfx::Image(4, 4, a_Colour), false)),
                {0, 0, 1, 1},
                1.0f};
    }

    CKMarkerBeacon m_Owner;
};
} // namespace

TEST_F(Signs, AnIconFollowsAChangedKeyWhereverItIsDrawn)
{
    GetFlatRoot(Draft());
    auto* pIcon = AddData<CKInputIconFxData>();
    pIcon->m_i32Font = 0;
    pIcon->m_ui32IconKey = GameAction::k_Hit;
    AddFxPool<CKInputIconNodeFx>(Draft(), *pIcon, 1,
                                 {.m_pMesh = MakeSign(SignSide::Front),
                                  .m_eDrawMode = CDrawMode::Blended,
                                  .m_eMaterial = CMaterial::Kind::UvTransform});
    Play();
    CKInputControl& rControl = Pages().m_pInput->GetActionMap(k_GameControls)->m_aControls[GameAction::k_Hit];
    const u16 formerGlyph = Pages().m_pInput->GetGlyph(rControl, 0);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs(
        {MakeGlyph(formerGlyph, k_Red), MakeGlyph(CKInputBinding(platform::Key::F9).GetGlyph(0), k_Green)});
    Pages().m_pManager2d->SetFont(0, "Buttons", std::move(pFont));

    auto& rData = Get<CKInputIconFxData>();
    const struct
    {
        bool m_bProjected;
        bool m_bOnScreen;
        CKVector3 m_vPlace;
    } aWays[] = {{false, false, k_vPlace}, {false, true, {0.5f, 0.5f, 0.0f}}, {true, false, k_vPlace}};
    for (const auto& rWay : aWays)
    {
        rData.m_bProjected = rWay.m_bProjected;
        rData.m_bOnScreen = rWay.m_bOnScreen;
        auto* pShown = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(&rData, &m_Owner);
        ASSERT_TRUE(pShown);
        pShown->SetPositionWithOffset(rWay.m_vPlace);
        Step(0.1f);
        EXPECT_TRUE(Shows(k_vPlace, k_Red));
        const CKInputBinding former = rControl.m_aSlots[CKInputControl::k_OwnKeySlot];
        rControl.SetOwnKey(platform::Key::F9);
        Step(0.1f);
        EXPECT_TRUE(Shows(k_vPlace, k_Green));
        rControl.SetOwnKey(former);

        pShown->SetHidden(true);
        Pages().m_pSrvFx->Freeze();
        Pages().m_pSrvFx->Unfreeze();
        Step(0.1f);
        EXPECT_TRUE(Shows(k_vPlace, k_Nothing)) << "its caller hides it";
        pShown->ReleaseAndStop(&m_Owner);
    }
    auto* pShown = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(&rData, &m_Owner);
    pShown->SetPositionWithOffset(-k_vPlace);
    Step(0.1f);
    EXPECT_TRUE(Shows(k_vPlace, k_Nothing)) << "the thing is behind the viewer";
}

TEST_F(Signs, AContestsButtonIsSeenFromItsMomentOnUntilItIsDeaf)
{
    GetFlatRoot(Draft());
    auto* pIcon = AddData<CKInputIconFxData>();
    pIcon->m_i32Font = 0;
    AddFxPool<CKInputIconNodeFx>(Draft(), *pIcon, 1,
                                 {.m_pMesh = MakeSign(SignSide::Front),
                                  .m_eDrawMode = CDrawMode::Blended,
                                  .m_eMaterial = CMaterial::Kind::UvTransform});
    Play();
    CKHkShowButton button;
    button.m_ui32Block = CKSrvInput::k_EventButton;
    button.m_pKey = &Get<CKInputIconFxData>();
    button.m_vPlace = {0.5f, 0.5f, 0.0f};
    CKInputBlockSequential& rBlock = *Pages().m_pSrvInput->GetBlock(button.m_ui32Block);
    const CKInputStep* pStep = nullptr;
    const u16 glyph = rBlock.FindStepGlyph(0, pStep);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs({MakeGlyph(glyph, k_Red), MakeGlyph(u16(glyph + 1), k_Red)}); // it goes up and down
    Pages().m_pManager2d->SetFont(0, "Buttons", std::move(pFont));
    const auto isSeen = [&]
    {
        button.Update(CKTimer());
        Step(0.1f);
        return Shows(k_vPlace, k_Red);
    };
    for (const bool bRestart : {false, true})
    {
        rBlock.Activate();
        EXPECT_FALSE(isSeen()) << "it is heard, but of no use yet";
        SendMessage(button, k_MsgSwitchOn);
        EXPECT_TRUE(isSeen());
        bRestart ? button.OnLevelRestart() : rBlock.Deactivate();
        EXPECT_FALSE(isSeen());
    }
}

TEST_F(Signs, AStepThatIsDoneHasASizeOfItsOwn)
{
    GetFlatRoot(Draft());
    auto* pIcon = AddData<CKInputIconFxData>();
    pIcon->m_i32Font = 0;
    pIcon->m_vSize = {0.5f, 0.5f};
    pIcon->m_vFarSize = {0.1f, 0.1f};
    AddFxPool<CKInputIconNodeFx>(Draft(), *pIcon, 1,
                                 {.m_pMesh = MakeSign(SignSide::Front),
                                  .m_eDrawMode = CDrawMode::Blended,
                                  .m_eMaterial = CMaterial::Kind::UvTransform});
    Play();
    CKInputBlockSequential& rBlock = *Pages().m_pSrvInput->GetBlock(CKSrvInput::k_Javelin);
    const CKInputStep* pStep = nullptr;
    const u16 glyph = rBlock.FindStepGlyph(0, pStep);
    auto pFont = std::make_unique<gfx::Font>();
    pFont->SetGlyphs({MakeGlyph(glyph, k_Red), MakeGlyph(u16(glyph + 1), k_Red)});
    Pages().m_pManager2d->SetFont(0, "Buttons", std::move(pFont));
    auto& rData = Get<CKInputIconFxData>();
    rData.m_bOnScreen = true;
    rBlock.Activate();
    auto* pShown = Pages().m_pSrvFx->Take<CKInputIconNodeFx>(&rData, &m_Owner);
    ASSERT_TRUE(pShown);
    pShown->m_pInputBlock = &rBlock;
    pShown->m_i32Step = 0;
    pShown->SetPositionWithOffset({0.5f, 0.65f, 0.0f});
    Step(0.1f);
    EXPECT_TRUE(Shows(k_vPlace, k_Red)) << "it is due";
    TapKey(platform::Key::Space);
    Step(0.1f);
    Step(0.1f);
    EXPECT_TRUE(Shows(k_vPlace, k_Nothing));
    pShown->ReleaseAndStop(&m_Owner);
}

TEST_F(Signs, ACursorFadesAsFastAtAnyFrameRate)
{
    auto* pCursor = AddData<CKTargetCursorFxData>();
    pCursor->m_fFadeInTime = pCursor->m_fFadeOutTime = 0.5f;
    pCursor->m_fPulseAlphaSpeed = 50.0f;
    for (auto* pPlayer : AddFxPool<CKTargetCursorNodeFx>(
             Draft(), *pCursor, 1, {.m_pMesh = MakeSign(SignSide::Back), .m_eDrawMode = CDrawMode::Blended}))
        pPlayer->m_pCursorNode = pPlayer->m_pNode;
    Play();
    for (const f32 framesPerSecond : {24.0f, 96.0f})
    {
        auto* pShown = Pages().m_pSrvFx->Take<CKTargetCursorNodeFx>(&Get<CKTargetCursorFxData>(), &m_Owner);
        ASSERT_TRUE(pShown);
        const auto getAlpha = [&] { return pShown->m_pNode->m_pFirstGeometry->m_Color.a; };
        pShown->SetPosition(k_vPlace, &m_Owner);
        Step(0.6f, framesPerSecond);
        EXPECT_TRUE(Shows(k_vPlace, k_White) || getAlpha() < 255);
        Step(0.9f, framesPerSecond);
        EXPECT_NEAR(getAlpha(), 205, 6) << "it breathes slowly";

        pShown->FadeOutAndRelease(&Get<CKTargetCursorFxData>());
        EXPECT_TRUE(pShown->IsReservedBy(&m_Owner)) << "it isn't his";
        pShown->FadeOutAndRelease(&m_Owner);
        EXPECT_NEAR(0.5f, StepWhile([&] { return !pShown->IsFree(); }, framesPerSecond), 0.05f);
        EXPECT_TRUE(Shows(k_vPlace, k_Nothing));
    }
}

TEST_F(Signs, ACounterIsHeldByItsDataAndEmpties)
{
    auto* pCounter = AddData<CKCounterFxData>();
    pCounter->m_fMaximum = 4.0f;
    pCounter->m_fScale = 2.0f;
    pCounter->m_fFadeInTime = 0.0f;
    pCounter->m_Colours.m_aKeys = {{0.49f, k_Red}, {0.51f, k_Green}};
    for (auto* pPlayer :
         AddFxPool<CKCounterNodeFx>(Draft(), *pCounter, 2, {.m_pMesh = MakePie(26), .m_eDrawMode = CDrawMode::Blended}))
        pPlayer->m_pGaugeNode = pPlayer->m_pNode;
    Play();
    auto& rCounter = Get<CKCounterFxData>();
    CKMarkerBeacon marker;
    marker.m_vPosition = k_vPlace;
    const CKVector3 vLeft = k_vPlace + CKVector3{1.0f, 0.2f, 0.0f}; // the last quarters lie there
    const CKVector3 vRight = k_vPlace + CKVector3{-1.0f, 0.2f, 0.0f};

    SendMessage(rCounter, CKCounterFxData::k_MsgSubtractValue, 1.0f);
    SendMessage(rCounter, CKFxDataBase::k_MsgPlay, &marker);
    Step(0.1f);
    EXPECT_TRUE(Shows(vLeft, k_Green));
    EXPECT_TRUE(Shows(vRight, k_Green));
    SendMessage(rCounter, CKCounterFxData::k_MsgSubtractValue, 3.0f);
    Step(0.5f);
    EXPECT_TRUE(Shows(vLeft, k_Red));
    EXPECT_TRUE(Shows(vRight, k_Nothing));
    SendMessage(rCounter, CKCounterFxData::k_MsgSubtractValue, 3.0f);
    EXPECT_EQ(0.0f, rCounter.GetFill());
    rCounter.m_ui8CounterFlags = CKCounterFxData::k_SameSizeAnywhere;
    Step(0.1f);
    const f32 width = 2.0f * k_vPlace.z * Pages().m_pViewManager->GetViewWindow().x;
    const f32 scale = LengthVector3(Get<CKCounterNodeFx>(0).m_pGaugeNode->m_Frame.m_Modelling.right);
    EXPECT_NEAR(scale, rCounter.m_fScale * width / 3.0f, 0.01f) << "a share of the picture's width";

    SendMessage(rCounter, CKFxDataBase::k_MsgPlay, &marker);
    EXPECT_FALSE(Get<CKCounterNodeFx>(0).IsIdle()) << "it fades";
    EXPECT_TRUE(Get<CKCounterNodeFx>(1).IsReservedBy(&rCounter));
    Step(0.5f);
    EXPECT_TRUE(Get<CKCounterNodeFx>(0).IsFree());
    m_Box.Loop().OnLevelRestart();
    rCounter.SubtractValue(1.0f);
    EXPECT_EQ(1.0f, rCounter.GetFill()) << "the restart has taken its player away";
    Step(0.1f);
    EXPECT_TRUE(Shows(vLeft, k_Nothing));
}

TEST_F(Signs, LampsShineWhereTheyFace)
{
    auto* pGlow = Draft().New<CGlowNodeFx>();
    using Tank = gfx::ParticleTank;
    using Glow = CGlowNodeFx;
    pGlow->SetFlags(Glow::k_Directed | Glow::k_OwnDirections | Glow::k_DirectedAlpha | Glow::k_PointsOnNode, true);
    pGlow->m_avPoints = {{-1, 0, 0}, {1, 0, 0}};
    pGlow->m_avDirections = {{0, 0, -1}, {0, 0, 1}};
    pGlow->m_Colour = k_Green;
    pGlow->m_pFirstGeometry = AddFxGeometry(
        Draft(), {.m_ui32Particles = 2, .m_ui32ParticleArrays = Tank::k_Positions | Tank::k_Colours | Tank::k_Sizes});
    pGlow->SetPosition(k_vPlace);
    Root().AddChild(*pGlow);
    Play();
    const CKVector3 vFront = k_vPlace - CKVector3{1, 0, 0};
    const CKVector3 vBack = k_vPlace + CKVector3{1, 0, 0};
    Step(0.1f);
    EXPECT_FALSE(Shows(vFront, k_Nothing));
    EXPECT_TRUE(Shows(vBack, k_Nothing));
    Get<CGlowNodeFx>().SetRotation({0, 0, 1}, 180.0f); // each takes the other's place
    Step(0.1f);
    EXPECT_TRUE(Shows(vFront, k_Nothing));
    EXPECT_FALSE(Shows(vBack, k_Nothing));
}

TEST_F(Signs, AFireBallLeavesATailUntilItFades)
{
    auto* pFire = AddData<CKFireBallFxData>();
    pFire->m_fFadeInSpeed = pFire->m_fFadeOutSpeed = 510.0f;
    auto pTail = std::make_unique<gfx::Emitter>(50);
    pTail->m_i32PerEmission = 1;
    pTail->m_fEmissionGap = 0.05f;
    pTail->m_fLife = 0.3f;
    auto* pPlayer = AddFxPool<CKFireBallNodeFx>(Draft(), *pFire, 1, {.m_pMesh = MakeSign(SignSide::Front)})[0];
    pPlayer->m_pTrail = AddParticlesNode(Draft(), Root(), {}, std::move(pTail), nullptr);
    Play();
    CNode ball;
    Pages().m_pSceneRoot->AddChild(ball);
    ball.SetPosition(k_vPlace);
    auto* pShown = Pages().m_pSrvFx->Take<CKFireBallNodeFx>(&Get<CKFireBallFxData>(), &m_Owner);
    ASSERT_TRUE(pShown);
    pShown->SetTarget(&ball, &m_Owner);
    pShown->SetDirection({1, 0, 0}, &m_Owner);
    Step(0.4f);
    EXPECT_FALSE(pShown->m_pTrail->IsEmitting());
    Step(0.4f);
    EXPECT_TRUE(pShown->m_pTrail->HasLiveParticles());
    EXPECT_EQ(k_vPlace, pShown->m_pTrail->GetPosition());
    pShown->FadeOut(&m_Owner);
    pShown->Release(&m_Owner);
    EXPECT_NEAR(0.5f, StepWhile([&] { return !pShown->IsFree(); }), 0.05f);
    EXPECT_FALSE(pShown->m_pTrail->HasLiveParticles());
}
