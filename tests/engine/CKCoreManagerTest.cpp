#include "engine/CKCoreManager.h"

#include "core/CKClass.h"
#include "engine/CKGroupRoot.h"
#include "engine/CKLevel.h"
#include "engine/CKTrcMessageQueue.h"
#include "engine/CLocManager.h"
#include "tests/support/EngineBox.h"

#include <gtest/gtest.h>

namespace
{
class CNamed : public CKBaseObject
{
public:
    explicit CNamed(const CKUniqueId& a_rId) : m_Id(a_rId) {}
    u32 GetCategory() const override { return 12; }
    u32 GetClassId() const override { return 0; }
    const CKUniqueId* GetUid() const override { return &m_Id; }

    CKUniqueId m_Id;
};

class LanguageListener : public CKClass<LanguageListener, CKSrvBase, 1, 1003>
{
public:
    void OnLanguageUnloading() override { s_sHeard += "unloading "; }
    void OnLanguageLoaded(u32 a_ui32Value, u32) override { s_sHeard += "loaded" + std::to_string(a_ui32Value) + ' '; }

    static inline std::string s_sHeard;
};
const CKClassDescriptor<LanguageListener> s_ListenerDescriptor;

class Crew : public CKClass<Crew, CKGrpTreeBase, 4, 1003>
{
public:
    bool HoldsMembers() const override { return true; }
};
class Sailor : public CKClass<Sailor, CKHkBase, 2, 1003>
{
};
class Anchor : public CKClass<Anchor, CKHkBase, 2, 1004>
{
public:
    void OnHold() override
    {
        ++m_ui32Holds;
        Pages().m_pCoreManager->SetObjectHeld(*this, m_pOther, true);
    }
    void OnRelease() override { Pages().m_pCoreManager->ReleaseObjectsOf(*this); }

    Anchor* m_pOther = this;
    u32 m_ui32Holds = 0;
};
} // namespace

TEST(CKCoreManager, FindsObjectsByTheirIds)
{
    CKCoreManager manager;
    const CKUniqueId id(1, 2, 3, 4);
    CNamed older(id);
    CNamed newer(id);
    CNamed other({4, 3, 2, 1}); // same words in another order
    CNamed nameless({});
    for (CNamed* pObject : {&older, &newer, &other, &nameless})
        manager.AddUidObject(pObject);
    EXPECT_EQ(&newer, manager.FindUidObject(id));
    EXPECT_EQ(nullptr, manager.FindUidObject({}));

    manager.RemoveUidObject(&older); // never the one that is still there
    EXPECT_EQ(&newer, manager.FindUidObject(id));
    manager.RemoveUidObject(&newer);
    manager.RemoveUidObject(&newer);
    EXPECT_EQ(nullptr, manager.FindUidObject(id));
    EXPECT_EQ(&other, manager.FindUidObject(other.m_Id));
}

TEST(CKCoreManager, KnowsObjectsOutsideOfFiles)
{
    EngineBox engine;
    CKGroupRoot root;
    CKCoreManager& rManager = *Pages().m_pCoreManager;
    rManager.m_pRootGroup = &root;
    struct Case
    {
        CKFullClassId m_FullId;
        CKRegisteredBase* m_pObject;
    };
    for (const Case& rCase : {
             Case{CKGroupRoot::k_FullClassId, &root},
             Case{CKLevel::k_FullClassId, Pages().m_pLevel},
             Case{CKCoreManager::k_FullClassId, &rManager},
             Case{EmptyGame::k_FullClassId, Pages().m_pGameManager},
             Case{MakeFullClassId(12, 300), nullptr},
             Case{MakeFullClassId(3, 1), nullptr},
         })
    {
        CKRegisteredBase* pObject = nullptr;
        EXPECT_EQ(rCase.m_pObject != nullptr,
                  rManager.FindObject(GetCategoryOf(rCase.m_FullId), GetClassIdOf(rCase.m_FullId), 1, pObject));
        EXPECT_EQ(rCase.m_pObject, pObject);
    }
    rManager.Unload();
    EXPECT_EQ(nullptr, rManager.m_pRootGroup);
}

TEST(CKCoreManager, KeepsTheLanguageWhenTheNewOneIsMissing)
{
    EngineBox engine;
    CLocManager texts;
    Pages().m_pLocManager = &texts;
    CKTrcMessageQueue& rQueue = *Pages().m_pTrcMessageQueue;
    rQueue.m_bEnabled = true;
    LanguageListener::s_sHeard.clear();

    Pages().m_pCoreManager->SetLanguage(texts.m_ui16Language, 5);
    EXPECT_EQ("", LanguageListener::s_sHeard);
    Pages().m_pCoreManager->SetLanguage(7, 5);
    EXPECT_EQ("unloading loaded5 ", LanguageListener::s_sHeard);
    EXPECT_EQ(0, texts.m_ui16Language);
    EXPECT_TRUE(rQueue.m_bEnabled);
    Pages().m_pLocManager = nullptr;
}

TEST(CKCoreManager, HoldsMembersWithTheirGroupAsLongAsTheyBelongToIt)
{
    EngineBox engine;
    CKCoreManager& rManager = *Pages().m_pCoreManager;
    Crew crew;
    Sailor stays, goes, comes, scene;
    crew.AddMember(&stays);
    crew.AddMember(&goes);
    rManager.SetObjectHeld(scene, &crew, true);
    rManager.SetObjectHeld(scene, &stays, true);
    rManager.RemoveFromGroup(&goes, &crew);
    rManager.AddToGroup(&comes, &crew);
    EXPECT_TRUE(stays.IsHeld() && !goes.IsHeld() && comes.IsHeld());
    rManager.SetObjectHeld(scene, &crew, false);
    EXPECT_TRUE(stays.IsHeld() && !comes.IsHeld()) << "somebody else still holds him";
    rManager.ReleaseObjectsOf(scene);
    EXPECT_FALSE(stays.IsHeld());

    rManager.SetObjectHeld(scene, &crew, true);
    Crew full;
    full.m_ui32Flags |= CKGrpBase::k_Closed;
    EXPECT_FALSE(rManager.MoveToGroup(&stays, &full, &crew));
    EXPECT_TRUE(stays.IsHeld()) << "he is back among those who stand still";
    rManager.ReleaseObjectsOf(scene);
    EXPECT_FALSE(stays.IsHeld());
}

TEST(CKCoreManager, HoldsWhoeverHisFileHoldsUntilHeIsReleased)
{
    EngineBox engine;
    Sailor sailor, scene;
    sailor.m_ui32Flags = CKSectorObjectBase::k_Held;
    Pages().m_pCoreManager->SetObjectHeld(scene, &sailor, false);
    EXPECT_FALSE(sailor.IsHeld());

    Crew crew;
    crew.AddMember(&sailor);
    crew.m_ui32Flags |= CKSectorObjectBase::k_Held;
    sailor.m_ui32Flags = CKSectorObjectBase::k_Held;
    Pages().m_pCoreManager->SetObjectHeld(scene, &crew, false);
    EXPECT_FALSE(sailor.IsHeld()) << "he goes on with his crew";
    sailor.m_ui32Flags = CKSectorObjectBase::k_Held;
    Pages().m_pCoreManager->RemoveFromGroup(&sailor, &crew);
    EXPECT_TRUE(sailor.IsHeld()) << "nobody has released him";

    Sailor next;
    Pages().m_pCoreManager->SetObjectHeld(scene, &sailor, true);
    sailor.m_ui32Flags = 0; // his sector has gone, and has been read again
    Pages().m_pCoreManager->SetObjectHeld(next, &sailor, true);
    EXPECT_TRUE(sailor.IsHeld());
    Pages().m_pCoreManager->SetObjectHeld(next, &sailor, false);
    EXPECT_FALSE(sailor.IsHeld());
}

TEST(CKCoreManager, HoldsOnceWhoeverHoldsEachOther)
{
    EngineBox engine;
    Anchor left, right;
    Sailor scene;
    left.m_pOther = &right;
    right.m_pOther = &left;
    Pages().m_pCoreManager->SetObjectHeld(scene, &left, true);
    EXPECT_TRUE(left.IsHeld() && right.IsHeld());
    EXPECT_EQ(left.m_ui32Holds + right.m_ui32Holds, 2u);
}
