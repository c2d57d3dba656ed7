#include "tests/script/SceneBox.h"

namespace
{
class SceneTest : public SceneBox
{
};
} // namespace

TEST_F(SceneTest, PlaysItsSteps)
{
    SceneDraft scene(m_rFirst);
    CKCinematicSceneData& rGuard = scene.AddActor(m_rGuard);
    ToyStep &rA = AddStep(scene, 'a', 0.1f, &rGuard), &rB = AddStep(scene, 'b', -1.0f), &rC = AddStep(scene, 'c', 0.0f);
    scene.Begin({rA, rB});
    scene.Then(rA, {rC});
    scene.Stop(rC, {rB});
    Start();
    GetScene().Start();
    EXPECT_EQ(ToyStep::TakeDiary(), "ab");
    Run(10);
    EXPECT_EQ(ToyStep::TakeDiary(), "AcCB");
    EXPECT_FALSE(GetScene().IsPlaying());
}
