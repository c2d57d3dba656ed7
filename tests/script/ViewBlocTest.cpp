#include "authoring/Curves.h"
#include "camera/CKCamera.h"
#include "camera/CKCameraPath.h"
#include "render/CKSpline4.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKManageCameraCinematicBloc.h"
#include "tests/camera/CameraBox.h"

namespace
{
class ViewBlocTest : public testing::Test, public CameraBox
{
protected:
    using Bloc = CKManageCameraCinematicBloc;

    ViewBlocTest()
    {
        constexpr CKVector3 k_avLine[] = {{0, 5, 0}, {0, 5, 1}, {0, 5, 2}, {0, 5, 3}};
        MakeCurve(m_Curve, k_avLine);
        m_Flight.m_pCurve = &m_Curve;
        m_Flight.m_fSpeed = 2.0f;
        m_Bloc.m_pScene = &m_Scene;
        m_Bloc.m_pTarget = &m_Lamp;
        m_Lamp.SetPosition({9, 0, 9});
    }
    ~ViewBlocTest() override { m_rService.m_Holders.Set(m_Scene, false); }

    // Real seconds, twice as many as in the game.
    f32 Run(Bloc& a_rBloc)
    {
        a_rBloc.Start();
        f32 time = 0.0f;
        for (; a_rBloc.IsActive() && time < 10.0f; time += 0.02f)
        {
            CKTimer timer;
            timer.m_afFrameTime = {0.01f, 0.02f, 0.02f};
            a_rBloc.Update(timer);
            Update(0.02f);
        }
        return time;
    }

    CKSpline4 m_Curve;
    CKCameraPath m_Flight;
    CNode m_Lamp;
    CKCinematicScene m_Scene;
    Bloc m_Bloc;
};

TEST_F(ViewBlocTest, ShowsACameraForATimeOrToTheEndOfItsFlight)
{
    Start();
    m_Bloc.m_pCamera = &m_Flight;
    m_Bloc.m_ui32Flags = Bloc::k_EndsWithTrack;
    EXPECT_NEAR(Run(m_Bloc), 3.0f, 0.1f);
    EXPECT_EQ(m_rService.m_pTarget, &m_Lamp);
    Play(0.5f);
    EXPECT_TRUE(IsNear(m_rService.m_vEye, {0, 5, 3})) << "the view stays until the scene ends";

    CKCamera still;
    Bloc other;
    other.m_pScene = &m_Scene;
    other.m_pCamera = &still;
    other.m_fDuration = 1.5f;
    other.m_ui32Flags = Bloc::k_EndsWithTime;
    m_Bloc.Start();
    CKTimer timer;
    m_Bloc.Update(timer);
    Update(0.02f);
    EXPECT_NEAR(Run(other), 1.5f, 0.05f);
    m_Bloc.Update(timer);
    EXPECT_FALSE(m_Bloc.IsActive()) << "it waits for a flight that nobody sees";
}
} // namespace
