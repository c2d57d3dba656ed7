// How enemies get to their places: past each other, through a gate, and over a gap.

#include "authoring/GroundMap.h"
#include "authoring/PathMap.h"
#include "enemies/CKGrpQ4Enemy.h"
#include "render/CSGRootNode.h"
#include "tests/hero/Foe.h"
#include "tests/hero/HeroBox.h"

namespace
{
// Two of them, each in the other's way.
class WalkingField : public HeroBox
{
public:
    // Adds the land, and closes what can't be walked on.
    explicit WalkingField(void (*a_pAddLand)(WalkingField& a_rField))
    {
        m_rManager.m_pEnemyGroup = &m_rEnemies;
        m_Team.m_rGroup.m_apHeroes[0]->m_pNode->SetPosition({-15.0f, 0.0f, -15.0f});
        a_pAddLand(*this);
        for (u32 i = 0; i < 2; ++i)
        {
            Foe& rFoe = AddFoe(m_Draft, m_Scenery);
            rFoe.m_pTuning = &AddEnemyTuning(m_Draft, CKHkQ4Enemy::k_Rake, 0, false);
            m_rEnemies.AddMember(&rFoe);
        }
        Start();
        for (CKHkBase* pMember : CKGrpEnemyBase::Get()->GetMemberList())
            m_apFoes.push_back(static_cast<Foe*>(pMember));
    }

    // They change places. Answers how near they have come to each other, and fails when one doesn't arrive.
    f32 ChangePlaces(const CKVector3& a_vA, const CKVector3& a_vB, f64 a_fFrame, f64 a_fSeconds = 9.0)
    {
        constexpr f32 k_fThere = 0.8f;
        m_apFoes[0]->Bring(a_vA);
        m_apFoes[1]->Bring(a_vB);
        m_apFoes[0]->SendTo(a_vB);
        m_apFoes[1]->SendTo(a_vA);
        f32 nearest = DistanceXZ(a_vA, a_vB);
        for (f64 left = a_fSeconds; left > 0.0; left -= a_fFrame)
        {
            StepFrame(a_fFrame);
            nearest = std::min(nearest, DistanceXZ(m_apFoes[0]->m_vPosition, m_apFoes[1]->m_vPosition));
        }
        EXPECT_LT(DistanceXZ(m_apFoes[0]->m_vPosition, a_vB), k_fThere) << m_apFoes[0]->GetWhyLost();
        EXPECT_LT(DistanceXZ(m_apFoes[1]->m_vPosition, a_vA), k_fThere) << m_apFoes[1]->GetWhyLost();
        return nearest;
    }

    std::vector<Foe*> m_apFoes;

private:
    Scenery m_Scenery;
    CKGrpQ4Enemy& m_rEnemies = *m_Draft.NewGroup<CKGrpQ4Enemy>();
};

void AddMeadow(WalkingField& a_rField)
{
    a_rField.AddGround(GroundMap(40, 40, 1.0f, {-20.0f, 0.0f, -20.0f}, GroundMap::Cell::Solid));
    PathMap(a_rField.m_Draft).AddArea({-20.0f, 0.0f, -20.0f}, {20.0f, 4.0f, 20.0f});
}

constexpr f64 k_afFrames[] = {1.0 / 15.0, 1.0 / 30.0, 1.0 / 100.0};

TEST(EnemyWalkTest, TwoWhoMeetHeadOnPassEachOther)
{
    WalkingField field(AddMeadow);
    for (const f64 frame : k_afFrames)
    {
        SCOPED_TRACE(frame);
        EXPECT_GT(field.ChangePlaces({0, 0, -6.0f}, {0, 0, 6.0f}, frame), 0.15f)
            << "they squeeze past, and not through";
    }
}

TEST(EnemyWalkTest, AGateIsWideEnoughForBoth)
{
    WalkingField field(
        [](WalkingField& a_rField)
        {
            AddMeadow(a_rField);
            PathMap(a_rField.m_Draft)
                .CloseWhere([](const CKVector3& v) { return std::abs(v.z) < 1.0f && std::abs(v.x) > 1.6f; });
        });
    for (const f64 frame : k_afFrames)
    {
        SCOPED_TRACE(frame);
        field.ChangePlaces({4.0f, 0, -5.0f}, {-4.0f, 0, 5.0f}, frame, 12.0);
    }
}

TEST(EnemyWalkTest, TheyJumpOverAGap)
{
    WalkingField field(
        [](WalkingField& a_rField)
        {
            constexpr f32 k_fGap = 2.0f;
            for (const f32 z : {-20.0f, k_fGap})
                a_rField.AddGround(GroundMap(10, 18, 1.0f, {-5.0f, 0.0f, z}, GroundMap::Cell::Open));
            PathMap paths(a_rField.m_Draft);
            const u16 first = paths.AddArea({-5.0f, 0, -20.0f}, {5.0f, 4.0f, -2.0f});
            paths.Join(first, paths.AddArea({-5.0f, 0, k_fGap}, {5.0f, 4.0f, 20.0f}), CKPFPassability::k_Jump);
        });
    for (const f64 frame : k_afFrames)
    {
        SCOPED_TRACE(frame);
        field.ChangePlaces({-2.0f, 0, -7.0f}, {2.0f, 0, 7.0f}, frame);
    }
}
} // namespace
