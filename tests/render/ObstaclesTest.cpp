#include "authoring/stage/Batch.h"

#include <gtest/gtest.h>

namespace
{
constexpr Finish k_Wood = {Stuff::Wood, {1, 1, 1}};

// Two posts with a beam above them, on the way along z.
Model MakeGateway()
{
    Model gate;
    for (const f32 x : {-2.0f, 2.0f})
    {
        gate.AddBox(k_Wood, {x, 0, 0}, {0.4f, 4.0f, 0.4f});
        gate.AddSolidBox({x, 0, 0}, {0.4f, 4.0f, 0.4f});
    }
    gate.AddBox(k_Wood, {0, 4, 0}, {5.0f, 0.4f, 0.4f});
    return gate;
}
} // namespace

TEST(Obstacles, HideWhoIsBehindThem)
{
    for (const f32 turn : {0.0f, 33.0f})
    {
        const Place place = {{5, 1, -3}, turn};
        Model gate;
        gate.Add(MakeGateway(), place);
        const auto obstacle = Batch::FindObstacle(gate);
        ASSERT_TRUE(obstacle);
        struct Case
        {
            const char* m_szWhat;
            CKVector3 m_vWho, m_vEye;
            bool m_bHidden;
        };
        for (const Case& r : {Case{"through it", {0, 1, 3}, {0, 2, -3}, false},
                              {"behind a post", {2, 1, 3}, {2, 2, -3}, true},
                              {"before the post", {2, 1, -0.6f}, {2, 2, -4}, false},
                              {"behind the beam", {0, 1, 1.5f}, {0, 7, -1.5f}, true},
                              {"beside it", {3.5f, 1, 3}, {3.5f, 1, -3}, false}})
            EXPECT_EQ(obstacle->Hides(place.ToWorld(r.m_vWho), place.ToWorld(r.m_vEye), 0.3f), r.m_bHidden)
                << r.m_szWhat << turn;
    }
}

TEST(Obstacles, AreWhatOneMayLookThrough)
{
    Model bush, building = MakeGateway(), told = MakeGateway(), deck = MakeGateway();
    bush.AddBox({Stuff::Foliage, {1, 1, 1}}, {}, {1, 1, 1});
    bush.AddSolidBox({}, {1, 1, 1});
    building.m_bIsBuilding = told.m_bIsBuilding = true;
    for (Model::Solid& rSolid : told.m_aSolids)
        rSolid.m_bGivesWay = true;
    deck.AddPlatform({0, 4, 0}, {5, 0.4f, 2});
    EXPECT_FALSE(Batch::FindObstacle(bush));
    EXPECT_FALSE(Batch::FindObstacle(building));
    ASSERT_TRUE(Batch::FindObstacle(told) && Batch::FindObstacle(deck));
    EXPECT_FALSE(Batch::FindObstacle(told)->m_bStays);
    EXPECT_TRUE(Batch::FindObstacle(deck)->m_bStays);
}

// However high the solid is that keeps people from jumping over them.
TEST(Obstacles, NeverAreLowThings)
{
    constexpr CKVector3 k_vWho = {0, 1, 1.5f}, k_vEye = {0, 4, -4};
    for (const f32 height : {0.9f, 2.5f})
        for (const bool bTold : {false, true})
        {
            Model thing;
            thing.AddBox(k_Wood, {}, {2, height, 0.4f});
            thing.AddSolidBox({}, {2, 2.8f, 0.4f});
            thing.m_aSolids.front().m_bGivesWay = bTold;
            EXPECT_EQ(Batch::FindObstacle(thing)->Hides(k_vWho, k_vEye, 0.3f), height > 2.0f) << height << bTold;
        }
}

TEST(Obstacles, HideNobodyBesideThem)
{
    Model booth, turned;
    booth.AddBox(k_Wood, {}, {8, 3, 1});
    booth.AddSolidPost({4, 0, 0.6f}, 0.1f, 3.0f); // comes first, and says nothing of where the booth looks
    booth.AddSolidBox({}, {8, 3, 1});
    const Place place = {{}, 45.0f};
    turned.Add(booth, place);
    const Batch::Obstacle obstacle = *Batch::FindObstacle(turned);
    const auto hides = [&](f32 a_fAhead) {
        return obstacle.Hides(place.ToWorld({3, 1, a_fAhead}), place.ToWorld({-3, 4, a_fAhead}), 0.3f);
    };
    EXPECT_TRUE(hides(0.0f));
    EXPECT_FALSE(hides(2.0f));
}

// What somebody may want to use stays before him: a post as it is, a stall as a veil. A wall goes.
TEST(Obstacles, LeaveThingsToTheirUsers)
{
    constexpr CKVector3 k_vWho = {0, 1, 1.5f}, k_vEye = {0, 3, -4}, k_vNearEye = {0, 1.5f, -1};
    struct Case
    {
        const char* m_szWhat;
        Stuff m_eStuff;
        CKVector3 m_vSize;
        bool m_bSolid;
        f32 m_fMissing;
    };
    for (const Case& r : {Case{"post", Stuff::Wood, {0.4f, 2.5f, 0.4f}, true, 0.0f},
                          {"lamp", Stuff::Plain, {0.5f, 1.1f, 0.5f}, false, 0.0f},
                          {"cage", Stuff::Thatch, {0.9f, 0.6f, 0.9f}, false, 0.65f},
                          {"stall", Stuff::Wood, {3, 2.5f, 1}, true, 0.65f},
                          {"wall", Stuff::Stone, {3, 2.5f, 1}, true, 1.0f}})
    {
        Model thing;
        thing.AddBox({r.m_eStuff, {1, 1, 1}}, {0, r.m_bSolid ? 0.0f : 0.9f, 0}, r.m_vSize);
        if (r.m_bSolid)
            thing.AddSolidBox({}, r.m_vSize);
        const auto obstacle = Batch::FindObstacle(thing);
        ASSERT_TRUE(obstacle) << r.m_szWhat;
        EXPECT_EQ(obstacle->Hides(k_vWho, k_vEye, 0.3f) ? obstacle->m_fThins : 0.0f, r.m_fMissing) << r.m_szWhat;
        EXPECT_TRUE(obstacle->FillsPicture(k_vWho + CKVector3{0, 0, 5}, k_vNearEye, 0.3f)) << r.m_szWhat;
        EXPECT_EQ(obstacle->FillsPicture(k_vWho + CKVector3{0, 0, 5}, k_vNearEye - CKVector3{0, 0, 2.4f}, 0.3f),
                  r.m_fMissing == 1.0f)
            << r.m_szWhat << " some steps before the lens";
    }
    Model garland, deck, post;
    post.AddBox(k_Wood, {}, {0.2f, 2.5f, 0.2f});
    post.AddSolidBox({}, {0.2f, 2.5f, 0.2f});
    EXPECT_TRUE(Batch::FindObstacle(post)->Hides({0, 1, 6.5f}, k_vEye, 0.4f)) << "so near to the eye it covers a man";
    Model pole; // solid only at its foot
    pole.AddTurned(k_Wood, {}, {{0.1f, 0}, {0.1f, 5}}, 5);
    pole.AddSolidPost({}, 0.1f, 0.8f);
    EXPECT_FALSE(Batch::FindObstacle(pole)->Hides(k_vWho, k_vEye, 0.4f));
    pole.m_aSolids.front().m_bGivesWay = true;
    EXPECT_TRUE(Batch::FindObstacle(pole)->Hides(k_vWho, k_vEye, 0.4f)) << "nobody uses it";
    deck.AddBox(k_Wood, {0, 3, 0}, {5, 0.2f, 5});
    deck.AddPlatform({0, 3, 0}, {5, 0.2f, 5});
    EXPECT_TRUE(Batch::FindObstacle(deck)->Hides({0, 1, 0}, {0, 6, -1}, 0.3f)) << "who runs below";
    garland.AddBox(k_Wood, {0, 3, 0}, {6, 0.5f, 0.2f});
    EXPECT_FALSE(Batch::FindObstacle(garland)) << "it thins out where it hangs before somebody";
}

// Shreds of it would hang before the lens.
TEST(Obstacles, OfATreeAreItsCrownsWithAllTheirLeaves)
{
    Model tree;
    for (const f32 x : {-2.0f, 2.0f})
    {
        tree.AddEgg({Stuff::Foliage, {1, 1, 1}}, {x, 4, 0}, {1, 1, 1});
        for (const f32 height : {3.0f, 5.0f})
            tree.AddCard({Stuff::Leaves, {1, 1, 1}}, {x, height, 0}, {1, 0, 0}, {0, 1, 0}, {0, 0, 1});
    }
    const std::vector<Batch::Obstacle> aCrowns = Batch::FindCrowns(tree);
    ASSERT_EQ(aCrowns.size(), 2u);
    for (const auto& [eStuff, rPart] : tree.m_Parts)
    {
        Batch batch;
        batch.AppendCrowns(rPart, aCrowns);
        ASSERT_EQ(batch.m_aObstacles.size(), 2u);
        for (std::size_t i = 0; i < batch.m_aui32Indices.size(); ++i)
            EXPECT_EQ(batch.m_aVertices[batch.m_aui32Indices[i]].m_vPoint.x > 0.0f,
                      i >= batch.m_aObstacles[1].m_ui32First);
    }
    for (const bool bSecond : {false, true})
        EXPECT_NE(aCrowns[bSecond].FillsPicture({-3, 1, 3}, {-3, 2, -2}, 0.3f), bSecond) << "only beside the eye";
}

TEST(Obstacles, OfAFirAreAllItsTiersInOne)
{
    Model fir;
    for (const f32 height : {1.0f, 2.0f, 3.0f})
        fir.AddTurned({Stuff::Foliage, {1, 1, 1}}, {0, height, 0}, {{1, 0}, {0, 2}});
    const std::vector<Batch::Obstacle> aCrowns = Batch::FindCrowns(fir);
    ASSERT_EQ(aCrowns.size(), 1u);
    EXPECT_EQ(aCrowns.front().m_aBoxes.front().maximum.y, 5.0f);
}

TEST(Obstacles, AreTheSameTrianglesInTheMesh)
{
    Model tower, wall;
    tower.AddTurned(k_Wood, {}, {{1, 0}, {1, 3}, {0, 4}}); // closed on top, where no triangle is left
    wall.AddBox(k_Wood, {5, 0, 0}, {1, 1, 1});
    Batch batch;
    batch.Append(tower.m_Parts[Stuff::Wood], std::nullopt, false);
    batch.Append(wall.m_Parts[Stuff::Wood], Batch::Obstacle(), false);
    const gfx::Ref<gfx::Mesh> pMesh = batch.MakeMesh(nullptr);
    const std::vector<u16>& raui16Indices = pMesh->m_aParts[0].m_aIndices;
    for (std::size_t i = 0; i < raui16Indices.size(); ++i)
        EXPECT_EQ(pMesh->m_aPositions[raui16Indices[i]].x > 2.0f, i >= batch.m_aObstacles[0].m_ui32First) << i;
}
