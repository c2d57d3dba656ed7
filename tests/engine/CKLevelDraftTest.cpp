#include "authoring/CKLevelDraft.h"

#include "core/CKClass.h"
#include "core/CKFileManager.h"
#include "engine/CKGameLoop.h"
#include "engine/CKGrpBase.h"
#include "engine/CKLoadingManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
class CWalker : public CKClass<CWalker, CKHkBase, 2, 2001>
{
public:
    void Update(const CKTimer&) override { ++m_i32Steps; }

    i32 m_i32Steps = 0;
};
class CWalkers : public CKClass<CWalkers, CKGrpTreeBase, 4, 2001>
{
};
const CKClassDescriptor<CWalker> s_Walker;
const CKClassDescriptor<CWalkers> s_Walkers;
} // namespace

TEST(CKLevelDraftTest, ItsObjectsLiveInTheLevel)
{
    EngineBox engine;
    const TempFolder data("CKLevelDraftTest");
    Pages().m_pFileManager->SetDataRoot(data.m_Path.string());
    {
        const CKServiceLife* pRunning = Pages().m_pServiceLife;
        CKLevelDraft draft;
        draft.NewGroup<CWalkers>()->AddMember(draft.New<CWalker>());
        CKWorldWriter writer(data.m_Path);
        ASSERT_TRUE(draft.Write(writer, 1));
        EXPECT_EQ(pRunning, Pages().m_pServiceLife);
    }
    ASSERT_EQ(1, Pages().m_pLoadingManager->ImportKLevel(1));
    auto* pWalker = static_cast<CWalker*>(Pages().m_pLoadingManager->GetObjectByIndex(2, 2001, 0));
    engine.Loop().OnLevelStart();
    engine.Loop().OnSectorLoaded(0);
    engine.StepFrame();
    EXPECT_EQ(1, pWalker->m_i32Steps);
    engine.Loop().OnLevelStop();
}
