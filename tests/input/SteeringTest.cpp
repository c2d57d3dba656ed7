#include "authoring/CKLevelDraft.h"
#include "authoring/GroundMap.h"
#include "core/CKFileManager.h"
#include "engine/CKGrpStorage.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKSector.h"
#include "game/CKQ4GameManager.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "render/CViewManager.h"
#include "showcase/CKHkShowSteered.h"
#include "tests/input/InputBox.h"
#include "world/CKMeshKluster.h"

namespace
{
// In the middle of a yard of 10 by 10, seen along x.
class SteeringTest : public InputBox
{
protected:
    SteeringTest() : InputBox(CKQ4GameManager::k_FullClassId)
    {
        WriteYard();
        Pages().m_pFileManager->SetDataRoot(m_Data.m_Path.string());
        Pages().m_pGameManager->RequestLevel(1);
        Step(2);
        m_pSteered = CastTo<CKHkShowSteered>(Pages().m_pLoadingManager->GetObjectByIndex(2, 300, 0));
        Pages().m_pViewManager->m_pCameraNode->SetRotation({0, 1, 0}, 90.0f);
        Step();
    }

    void WriteYard()
    {
        CKLevelDraft draft;
        auto* pGround = draft.New<CCollisionMeshBase>();
        GroundMap(10, 10).Build(*pGround);
        draft.m_pLevel->GetSector(0)->m_pMeshKlusters->m_apMeshes.push_back(pGround);
        auto* pSteered = draft.New<CKHkShowSteered>();
        pSteered->m_pNode = draft.New<CNode>();
        pSteered->m_vStart = {5, 0, 5};
        pSteered->m_fAttentionTime = 0.5f;
        draft.m_pSceneRoot->AddChild(*pSteered->m_pNode);
        draft.NewGroup<CKGrpStorage>()->AddMember(pSteered);
        CKWorldWriter writer(m_Data.m_Path);
        EXPECT_TRUE(draft.Write(writer, 1));
    }

    const TempFolder m_Data{"SteeringTest"};
    CKHkShowSteered* m_pSteered = nullptr;
};

TEST_F(SteeringTest, KeysOrAPadLeadAwayFromTheCameraAndAlongWalls)
{
    ASSERT_TRUE(m_pSteered);
    const CKVector3& vPosition = m_pSteered->m_pNode->GetPosition();
    EXPECT_FALSE(m_pSteered->WasSteeredLately());
    PressKey(Key::W);
    Step(20);
    EXPECT_NEAR(m_pSteered->GetSpeed(), 5.0f, 0.01f);
    EXPECT_NEAR(m_pSteered->m_pNode->m_Frame.m_Modelling.at.x, 1.0f, 0.01f);
    Step(60);
    EXPECT_NEAR(vPosition.x, 10.0f - GroundWalker::k_fRadius, 0.02f);
    EXPECT_NEAR(vPosition.z, 5.0f, 0.02f);
    EXPECT_NEAR(m_pSteered->GetSpeed(), 0.0f, 0.1f);
    ReleaseKey(Key::W);
    Step(20);
    EXPECT_TRUE(m_pSteered->WasSteeredLately());
    Step(20);
    EXPECT_FALSE(m_pSteered->WasSteeredLately());

    VirtualPad pad;
    Step();
    pad.Move(PadAxis::LeftX, 1.0f);
    pad.Move(PadAxis::LeftY, -1.0f);
    Step(40);
    EXPECT_NEAR(vPosition.x, 10.0f - GroundWalker::k_fRadius, 0.02f);
    EXPECT_GT(vPosition.z, 6.5f);

    Pages().m_pGameManager->RestartAtSector(CKLevel::k_i32NoSector);
    EXPECT_EQ(vPosition, (CKVector3{5, 0, 5}));
}
} // namespace
