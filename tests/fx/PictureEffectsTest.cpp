// Effects on the whole picture, and slow motion. There is one pass of each kind, for which they compete.

#include "authoring/GroundMap.h"
#include "core/CKClock.h"
#include "core/CKMessage.h"
#include "fx/effects/CKTimeScalingFx.h"
#include "fx/screen/CKBlurFx.h"
#include "fx/screen/CKDistortionFx.h"
#include "fx/screen/CKFilterFx.h"
#include "fx/screen/CKFlashFx.h"
#include "fx/screen/CKHDRFx.h"
#include "fx/screen/CKLensFlareFx.h"
#include "game/progress/CKQ4GameSpawnPoint.h"
#include "render/CDistortionScreenFx.h"
#include "render/CKGraphic.h"
#include "render/CLensFlareFx.h"
#include "render/CPostRenderingFx.h"
#include "render/CRenderer.h"
#include "render/CViewManager.h"
#include "showcase/CShowSun.h"
#include "tests/fx/EffectBox.h"
#include "ui/CManager2d.h"
#include "ui/CScene2d.h"
#include "ui/widgets/CBillboard2d.h"
#include "world/CKMarkerBeacon.h"

namespace
{
using Fx = CKFxDataBase;
using Look = CKHDRFxData;

class PictureEffects : public EffectBox
{
protected:
    template <class T>
    T* Add()
    {
        T* pObject = Draft().New<T>();
        Draft().m_Contents.m_apObjects.push_back(pObject);
        return pObject;
    }
    template <class Data, class Player>
    Data* AddEffect(u32 a_ui32Players = 1)
    {
        Data* pData = Add<Data>();
        AddFxPool<Player>(Draft(), *pData, a_ui32Players);
        return pData;
    }
    void AddScene()
    {
        CManager2d& rManager = *Draft().m_pManager2d;
        rManager.m_pSceneA = Draft().New<CScene2d>();
        Draft().m_pGraphic->m_pRenderer->AddUpdateManager(rManager);
    }
    static const CBillboardPart2d* GetWidget() // the last one in the scene
    {
        CWidget2dBase* pWidget = Pages().m_pManager2d->m_pSceneA->m_pLastWidget;
        return pWidget ? pWidget->GetPicture() : nullptr;
    }
    static bool IsOn(u32 a_ui32Flag) { return Get<CPostRenderingFx>().m_ui32RenderFlags & a_ui32Flag; }
    static CKClock& Clock() { return *Pages().m_pClock; }
};
} // namespace

TEST_F(PictureEffects, WhoeverLostThePassLeavesItToTheOther)
{
    Add<CPostRenderingFx>();
    Add<CDistortionScreenFx>();
    Add<CLensFlareFx>();
    for (u32 i = 0; i < 2; ++i)
    {
        AddEffect<CKBlurFxData, CKBlurNodeFx>()->m_pBlur = Add<CBlurData>();
        AddEffect<CKDistortionFxData, CKDistortionNodeFx>()->m_pScreenData = Add<CDistortionScreenData>();
        AddEffect<CKLensFlareFxData, CKLensFlareNodeFx>()->m_pFlare = Add<CLensFlareData>();
    }
    Play();
    struct Pass
    {
        const char* m_szName;
        std::array<Fx*, 2> m_apData;
        std::function<bool()> m_IsOn;
        u16 m_ui16Stop;
    };
    const Pass aPasses[] = {
        {"blur",
         {&Get<CKBlurFxData>(0), &Get<CKBlurFxData>(1)},
         [] { return IsOn(CPostRenderingFx::k_Blur); },
         Fx::k_MsgStopOnScreen},
        {"distortion",
         {&Get<CKDistortionFxData>(0), &Get<CKDistortionFxData>(1)},
         [] { return Get<CDistortionScreenFx>().m_pData != nullptr; },
         CKDistortionFxData::k_MsgStopAny},
        {"flare",
         {&Get<CKLensFlareFxData>(0), &Get<CKLensFlareFxData>(1)},
         [] { return Get<CLensFlareFx>().IsVisible(); },
         Fx::k_MsgStopOnScreen},
    };
    for (const Pass& rPass : aPasses)
    {
        SCOPED_TRACE(rPass.m_szName);
        std::vector<CKFxBase*> apPlayers;
        for (Fx* pData : rPass.m_apData)
        {
            EXPECT_EQ(k_Handled, SendMessage(*pData, Fx::k_MsgPlay));
            EXPECT_TRUE(rPass.m_IsOn());
        }
        for (const CKSrvFx::FxClass& rClass : Pages().m_pSrvFx->m_aClasses)
            if (rClass.m_FullId == rPass.m_apData[0]->GetNodeFxClassId())
                apPlayers = rClass.m_aVariants[0].m_apInstances;
        ASSERT_EQ(2u, apPlayers.size());
        Step(0.1f);
        EXPECT_TRUE(apPlayers[0]->IsIdle());
        EXPECT_FALSE(apPlayers[1]->IsIdle());
        EXPECT_TRUE(rPass.m_IsOn());
        SendMessage(*rPass.m_apData[1], rPass.m_ui16Stop);
        Step(0.1f);
        EXPECT_FALSE(rPass.m_IsOn());
        EXPECT_TRUE(apPlayers[1]->IsIdle());
    }
}

TEST_F(PictureEffects, TheSunGoesBehindTheGround)
{
    GroundMap(80, 80, 1.0f, {-40.0f, -1.0f, -40.0f}).Build(*Draft().NewGround(*Draft().m_pLevel->GetSector(0)));
    auto* pSun = Draft().New<CShowSun>();
    Draft().m_pGraphic->m_pRenderer->AddUpdateManager(*pSun);
    pSun->m_pEffect = Add<CLensFlareFx>();
    pSun->m_pFlare = AddEffect<CKLensFlareFxData, CKLensFlareNodeFx>()->m_pFlare = Add<CLensFlareData>();
    Play();
    SendMessage(Get<CKLensFlareFxData>(), Fx::k_MsgPlay);
    const CViewManager& rView = *Pages().m_pViewManager;
    const CKVector3 vAhead = rView.m_pCameraNode->GetWorldMatrix().at;
    const CKVector3 vSky = {0, 0.6f, 0.8f};
    for (const auto& [vToSun, vSeen] :
         {std::pair(vSky, vSky), {{0, -0.6f, 0.8f}, -vAhead}, {{0, -0.6f, -0.8f}, -vAhead}})
    {
        Get<CShowSun>().m_vToSun = vToSun;
        Step(0.1f);
        const CKVector3 vWay = Get<CLensFlareData>().m_vPosition - rView.m_pCameraNode->GetWorldPosition();
        EXPECT_NEAR(DotVector3(vWay, vSeen), 0.9f * rView.m_fFarClip, 0.1f);
    }
}

TEST_F(PictureEffects, ABlurFollowsItsCurveAndEnds)
{
    Add<CPostRenderingFx>();
    auto* pBlur = AddEffect<CKBlurFxData, CKBlurNodeFx>();
    pBlur->m_pBlur = Add<CBlurData>();
    pBlur->m_ui8BlurFlags = CKBlurFxData::k_Timed;
    pBlur->m_fDuration = 1.0f;
    pBlur->m_Opacity.m_aKeys = {{0.0f, 0.0f}, {0.5f, 1.0f}};
    Play();
    SendMessage(Get<CKBlurFxData>(), Fx::k_MsgPlay);
    EXPECT_EQ(0.0f, Get<CBlurData>().m_fOpacity);
    Step(0.25f);
    EXPECT_FLOAT_EQ(0.5f, Get<CBlurData>().m_fOpacity);
    EXPECT_NEAR(0.75f, StepWhile([] { return IsOn(CPostRenderingFx::k_Blur); }), 0.02f);
}

TEST_F(PictureEffects, LooksGoToTheLastOneThatIsLeftWithoutAJump)
{
    constexpr f32 k_afIntensities[] = {0.2f, 0.6f, 1.0f};
    Add<CPostRenderingFx>();
    for (const f32 intensity : k_afIntensities)
    {
        auto* pData = Add<Look>();
        pData->m_pLook = Add<CHDRData>();
        pData->m_pLook->m_fIntensity = intensity;
        pData->m_pLook->m_Color = {u8(100.0f * intensity), 0, 0, 255};
    }
    auto* pPlayer = AddFxPool<CKHDRNodeFx>(Draft(), Look(), 1)[0];
    pPlayer->m_Pushed.m_pShown = Add<CHDRData>();
    pPlayer->m_Own.m_pShown = Add<CHDRData>();
    Play();

    const auto getShown = []
    { return IsOn(CPostRenderingFx::k_Glow) ? Get<CPostRenderingFx>().m_pHDRData->m_fIntensity : 0.0f; };
    f32 before = 0.0f;
    const auto expectWithoutJump = [&](f32 a_fSeconds, f32 a_fAtEnd)
    {
        for (f32 time = 0.0f; time < a_fSeconds; time += 1.0f / 64.0f)
        {
            Step(1.0f / 64.0f);
            EXPECT_NEAR(before, getShown(), 0.04f);
            before = getShown();
        }
        EXPECT_NEAR(a_fAtEnd, before, 0.005f);
    };
    struct Turn
    {
        u16 m_ui16Message;
        u32 m_ui32Look;
        f32 m_fSeconds;
        f32 m_fAtEnd;
    };
    constexpr Turn k_aTurns[] = {
        {Look::k_MsgPush, 0, 1.0f, 0.2f},   {Look::k_MsgPush, 1, 0.4f, 0.36f},  // changes its mind on the way
        {Look::k_MsgPush, 2, 1.1f, 1.0f},   {Look::k_MsgRemove, 1, 0.2f, 1.0f}, // not the one that shows
        {Look::k_MsgPush, 0, 1.1f, 0.2f},                                       // there already: it moves to the top
        {Look::k_MsgRemove, 0, 1.1f, 1.0f}, {Look::k_MsgRemove, 2, 0.5f, 0.5f}, {Look::k_MsgPush, 1, 1.1f, 0.6f},
        {Look::k_MsgRemove, 1, 1.1f, 0.0f}, {Fx::k_MsgPlay, 0, 1.1f, 0.2f}, // the level's own
        {Look::k_MsgPush, 2, 1.1f, 1.0f},   {Look::k_MsgRemove, 2, 1.1f, 0.2f}, {Look::k_MsgClear, 2, 0.3f, 0.0f},
    };
    for (const Turn& rTurn : k_aTurns)
    {
        SCOPED_TRACE(&rTurn - k_aTurns);
        EXPECT_EQ(k_Handled, SendMessage(Get<Look>(rTurn.m_ui32Look), rTurn.m_ui16Message, 1.0f));
        expectWithoutJump(rTurn.m_fSeconds, rTurn.m_fAtEnd);
    }
    EXPECT_FALSE(IsOn(CPostRenderingFx::k_Glow));

    CKQ4GameSpawnPoint start;
    start.m_pFxData = &Get<Look>(1);
    start.Trigger();
    expectWithoutJump(0.6f, 0.6f);
}

TEST_F(PictureEffects, AFilterRisesAndFadesAtAnyFrameRate)
{
    AddScene();
    auto* pFilter = AddEffect<CKFilterFxData, CKFilterNode2dFx>(2);
    pFilter->m_StartColor = {200, 0, 0, 0};
    pFilter->m_EndColor = {200, 0, 0, 200};
    pFilter->m_fSpeed = 100.0f / 255.0f;
    Play();
    auto& rData = Get<CKFilterFxData>();
    for (const f32 fps : {16.0f, 100.0f})
    {
        SCOPED_TRACE(fps);
        SendMessage(rData, Fx::k_MsgPlay);
        Step(1.0f, fps);
        ASSERT_TRUE(GetWidget());
        EXPECT_NEAR(100, GetWidget()->m_Color.a, 1);
        Step(2.0f, fps);
        EXPECT_EQ(rData.m_EndColor, GetWidget()->m_Color);
        SendMessage(rData, CKFilterFxData::k_MsgFadeOut, 2.0f);
        Step(1.0f, fps);
        EXPECT_NEAR(100, GetWidget()->m_Color.a, 1);
        SendMessage(rData, Fx::k_MsgStopOnScreen); // it no longer belongs to the data
        EXPECT_NEAR(1.0f, StepWhile([] { return GetWidget() != nullptr; }, fps), 1.5f / fps);
    }
    rData.m_bOnce = true;
    SendMessage(rData, Fx::k_MsgPlay);
    EXPECT_NEAR(2.0f, StepWhile([] { return GetWidget() != nullptr; }), 0.05f);
}

TEST_F(PictureEffects, AFlashLeavesOutPhasesWithoutTime)
{
    AddScene();
    AddEffect<CKFlashFxData, CKFlashNode2dFx>();
    Play();
    struct Case
    {
        f32 m_fFadeIn, m_fHold, m_fFadeOut, m_fFadeOutSpeed;
        f32 m_fSeconds;
    };
    constexpr Case k_aCases[] = {
        {0, 1, 0, 0, 1.0f}, {1, 0, 0, 0, 0.5f}, {1, 0.25f, 1, 255, 1.75f}, {0, 0.5f, 1, 0, 0.5f}, {0, 0, 0, 0, 0.0f}};
    auto& rData = Get<CKFlashFxData>();
    rData.m_fFadeInSpeed = 510.0f;
    for (const Case& rCase : k_aCases)
        for (const f32 fps : {16.0f, 100.0f})
        {
            SCOPED_TRACE(testing::Message() << &rCase - k_aCases << " at " << fps);
            rData.m_fFadeInTime = rCase.m_fFadeIn;
            rData.m_fHoldTime = rCase.m_fHold;
            rData.m_fFadeOutTime = rCase.m_fFadeOut;
            rData.m_fFadeOutSpeed = rCase.m_fFadeOutSpeed;
            SendMessage(rData, Fx::k_MsgPlay);
            ASSERT_TRUE(GetWidget());
            EXPECT_EQ(rCase.m_fFadeIn == 0 && rCase.m_fHold > 0 ? 255 : 0, GetWidget()->m_Color.a);
            EXPECT_NEAR(rCase.m_fSeconds, StepWhile([] { return GetWidget() != nullptr; }, fps), 2.5f / fps);
        }
}

TEST_F(PictureEffects, SlowMotionLastsRealSecondsAndEndsOnlyItself)
{
    AddEffect<CKTimeScalingFxData, CKTimeScalingNodeFx>()->m_fDuration = 1.0f;
    Add<CKTimeScalingFxData>()->m_fDuration = 2.0f;
    for (u32 i = 0; i < 2; ++i)
        static_cast<CKTimeScalingFxData*>(Draft().m_Contents.m_apObjects.end()[-1 - i32(i)])->m_Speed.m_aKeys = {
            {0.0f, 0.25f}, {5.0f, 0.25f}};
    Play();
    auto& rFirst = Get<CKTimeScalingFxData>(0);
    auto& rSecond = Get<CKTimeScalingFxData>(1);
    const auto isSlow = [] { return Clock().m_fTimeScale != 1.0f; };

    SendMessage(rFirst, Fx::k_MsgPlay);
    Step(0.5f);
    EXPECT_EQ(0.25f, Clock().m_fTimeScale);
    SendMessage(rSecond, Fx::k_MsgPlay); // goes on where the first one was
    SendMessage(rFirst, Fx::k_MsgStopOnScreen);
    EXPECT_NEAR(1.5f, StepWhile(isSlow), 0.02f);

    SendMessage(rFirst, Fx::k_MsgPlay);
    Step(0.5f);
    Clock().m_fTimeScale = 0.8f; // a contest
    SendMessage(rFirst, Fx::k_MsgStopOnScreen);
    EXPECT_EQ(0.8f, Clock().m_fTimeScale);
    SendMessage(rFirst, Fx::k_MsgPlay);
    Step(0.1f);
    EXPECT_EQ(0.25f, Clock().m_fTimeScale) << "whoever comes last";
    SendMessage(rFirst, Fx::k_MsgStopOnScreen);
    EXPECT_FALSE(isSlow());

    SendMessage(rFirst, Fx::k_MsgPlay);
    Step(0.1f);
    m_Box.Loop().OnLevelRestart();
    EXPECT_FALSE(isSlow());
}
