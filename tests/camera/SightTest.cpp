#include "authoring/Sights.h"
#include "core/CKMessage.h"
#include "tests/camera/CameraBox.h"

TEST(SightTest, WordsWaitUntilThePictureShowsWhatTheyPointAt)
{
    constexpr CKVector3 k_vBehindTheEye = {0.0f, 1.0f, -8.0f};
    CameraBox box;
    Scripts scripts(box.m_Draft);
    CKIntegerCounter& rSaid = scripts.AddCounter(0, 9, 0);
    CKTimeCounter& rSoon = scripts.AddTimer(0.1f);
    WaitUntilSeen(box.m_Draft, scripts.AddTrigger(scripts.AddDomain()).WhenScripted(rSoon.m_EndEvents), k_vBehindTheEye,
                  20.0f)
        .Send(rSaid, CKCounterBase::k_MsgAdd, 1);
    box.Start();
    const auto getSaid = [&]
    {
        for (u32 frames = 0; frames < 30; ++frames)
            box.StepFrame();
        return box.GetLoaded<CKIntegerCounter>().GetValue();
    };
    SendMessage(box.GetLoaded<CKTimeCounter>(), CKCounterBase::k_MsgRunReset);
    EXPECT_EQ(getSaid(), 0);
    box.m_Target.AlignAtAxisWithRight({0, 0, -1}, k_vWorldUp);
    box.m_Target.SetPosition({0, 0, 5}); // too far for a step: the view begins anew behind him
    EXPECT_EQ(getSaid(), 1);
    EXPECT_EQ(getSaid(), 1) << "once";
}
