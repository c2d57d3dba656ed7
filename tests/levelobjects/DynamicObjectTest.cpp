// Scenery that moves by itself goes as fast at any frame rate, and ends where it should.

#include "core/CKMessage.h"
#include "engine/CKGrpStorage.h"
#include "levelobjects/CKHkDynamicObject.h"
#include "tests/levelobjects/Range.h"

#include <gtest/gtest.h>

namespace
{
constexpr f64 k_aRates[] = {15.0, 30.0, 60.0};

class DynamicObjectTest : public testing::Test
{
protected:
    DynamicObjectTest()
    {
        m_Range.m_Draft.NewGroup<CKGrpStorage>()->AddMember(&m_rObject);
        m_rObject.m_pNode = m_Range.MakeNodes(1).front();
        SetMatrixPosition(m_rObject.m_StartPose, {1, 2, 3});
    }
    static CKHkDynamicObject& Get()
    {
        return static_cast<CKHkDynamicObject&>(
            *Pages().m_pLoadingManager->GetObjectsOfFile(CKHkDynamicObject::k_FullClassId, CKLevelFile::Level).front());
    }

    Range m_Range;
    CKHkDynamicObject& m_rObject = *m_Range.m_Draft.New<CKHkDynamicObject>();
};

TEST_F(DynamicObjectTest, SpinsWhereItStands)
{
    m_rObject.m_ui32Mode = CKHkDynamicObject::k_Spins | CKHkDynamicObject::k_AxisAt
                                                            << CKHkDynamicObject::k_ui32SpinAxisShift;
    m_rObject.m_fSpinSpeed = 90.0f;
    m_Range.Start();
    for (const f64 rate : k_aRates)
    {
        SCOPED_TRACE(rate);
        Get().OnLevelRestart();
        m_Range.Play(1.0, 1.0 / rate);
        const CKMatrix& rPose = Get().m_pNode->m_Frame.m_Modelling;
        EXPECT_LT(DistanceVector3(rPose.position, {1, 2, 3}), 0.001f);
        EXPECT_LT(DistanceVector3(rPose.right, {0, 1, 0}), 0.12f);
        EXPECT_NEAR(LengthVector3(rPose.up), 1.0f, 0.001f);
    }
}

TEST_F(DynamicObjectTest, GoesToAndFro)
{
    m_rObject.m_ui32Mode = CKHkDynamicObject::k_Moves | CKHkDynamicObject::k_ComesBack;
    m_rObject.m_vMoveDirection = {0, 1, 0};
    m_rObject.m_fMoveLength = 2.0f;
    m_rObject.m_fMoveSpeed = 2.0f;
    m_Range.Start();
    for (const f64 rate : k_aRates)
    {
        SCOPED_TRACE(rate);
        Get().OnLevelRestart();
        m_Range.Play(1.0, 1.0 / rate);
        EXPECT_NEAR(Get().m_pNode->GetPosition().y, 4.0f, 0.3f);
        m_Range.Play(1.0, 1.0 / rate);
        EXPECT_NEAR(Get().m_pNode->GetPosition().y, 2.0f, 0.3f);
    }
}

TEST_F(DynamicObjectTest, TurnsToTheAngleThatIsAskedFor)
{
    m_rObject.m_ui32Mode = CKHkDynamicObject::k_Turns;
    m_rObject.m_fTurnSpeed = 3.0f;
    m_Range.Start();
    for (const f32 angle : {90.0f, -150.0f, 0.0f})
    {
        SendMessage(Get(), CKHkDynamicObject::k_MsgTurnTo, angle);
        m_Range.Play(1.5, 1.0 / 30.0);
        CKMatrix wanted;
        RotateMatrixInPlace(wanted, k_vWorldUp, angle);
        EXPECT_LT(DistanceVector3(Get().m_pNode->m_Frame.m_Modelling.at, wanted.at), 0.001f) << angle;
    }
}
} // namespace
