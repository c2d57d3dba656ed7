#include "core/CKClass.h"
#include "core/CKTimer.h"
#include "engine/CKMessages.h"
#include "render/CKAABB.h"
#include "render/CKAACylinder.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKOBB.h"
#include "world/CKSrvCollision.h"

#include <gtest/gtest.h>

#include <functional>

namespace
{
using Volume = CKBoundingVolumeBase;
using Contact = CKContactAccessorBase;

class Owner : public CKBaseObject
{
public:
    u32 GetCategory() const override { return 12; }
    u32 GetClassId() const override { return 0; }
    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override
    {
        const CKContactList& contacts = *a_rPayload.GetRecord<CKContactList>();
        m_aMessages.push_back(a_ui16Message);
        m_ContactCount += contacts.size();
        if (m_OnContact)
            m_OnContact();
        return 0;
    }

    std::vector<u16> m_aMessages;
    std::size_t m_ContactCount = 0;
    std::function<void()> m_OnContact;
};

template <class T>
void Place(T& a_rVolume, const CKVector3& a_vPosition, f32 a_fDegrees = 0.0f)
{
    a_rVolume.SetPosition(a_vPosition);
    a_rVolume.SetRotation({0.0f, 1.0f, 0.0f}, a_fDegrees);
    a_rVolume.UpdateWorldMatrix();
}

class ContactTest : public testing::Test
{
protected:
    ContactTest()
    {
        m_Service.Init();
        m_Timer.m_i32Mode = CKTimer::k_Running;
    }
    ~ContactTest() override { m_Service.Shutdown(); }

    void Add(Volume& a_rVolume, CKBaseObject* a_pOwner, u16 a_ui16Mask = 1)
    {
        a_rVolume.m_pOwner = a_pOwner;
        a_rVolume.m_ui16VolumeMask = a_ui16Mask;
        m_Service.EnableVolume(&a_rVolume);
    }

    CKSrvCollision m_Service;
    CKTimer m_Timer;
    Owner m_Owner;
    Owner m_Other;
};

TEST_F(ContactTest, ShapesPushEachOtherApart)
{
    CKBoundingSphere sphere;
    CKBoundingSphere otherSphere;
    CKAACylinder cylinder;
    CKAACylinder otherCylinder;
    CKAABB box;
    CKOBB turned; // by 45 degrees: a corner points along x
    sphere.m_fRadius = otherSphere.m_fRadius = 1.0f;
    for (CKAACylinder* pCylinder : {&cylinder, &otherCylinder})
    {
        pCylinder->m_fCylinderRadius = 1.0f;
        pCylinder->m_fHalfHeight = 2.0f;
    }
    box.m_vHalfExtents = turned.m_vHalfExtents = {1.0f, 1.0f, 1.0f};

    struct Case
    {
        const char* m_szWhat;
        Volume& m_rFirst;
        Volume& m_rSecond;
        CKVector3 m_vSecond; // the first one stands at the origin
        f32 m_fDepth;        // 0: apart
        CKVector3 m_vNormal; // out of the first
    };
    const f32 corner = std::sqrt(2.0f);
    const Case cases[] = {
        {"spheres", sphere, otherSphere, {1.5f, 0.0f, 0.0f}, 0.5f, {1.0f, 0.0f, 0.0f}},
        {"spheres apart", sphere, otherSphere, {1.5f, 1.5f, 0.0f}, 0.0f, {}},
        {"sphere at a box's side", box, sphere, {0.5f, 0.0f, 1.75f}, 0.25f, {0.0f, 0.0f, 1.0f}},
        {"sphere at a box's edge", box, sphere, {1.75f, 0.0f, 1.75f}, 0.0f, {}},
        {"sphere in a box", box, sphere, {0.25f, 0.0f, 0.0f}, 1.75f, {1.0f, 0.0f, 0.0f}},
        {"sphere beside a cylinder", cylinder, sphere, {0.0f, 1.5f, -1.5f}, 0.5f, {0.0f, 0.0f, -1.0f}},
        {"sphere on a cylinder", cylinder, sphere, {0.25f, 2.75f, 0.0f}, 0.25f, {0.0f, 1.0f, 0.0f}},
        {"sphere at a turned box", turned, sphere, {corner + 0.75f, 0.0f, 0.0f}, 0.25f, {1.0f, 0.0f, 0.0f}},
        {"cylinders", cylinder, otherCylinder, {0.9f, 0.5f, 1.2f}, 0.5f, {0.6f, 0.0f, 0.8f}},
        {"cylinders, one above the other", cylinder, otherCylinder, {0.1f, 4.1f, 0.0f}, 0.0f, {}},
        {"cylinder at a box", box, cylinder, {1.75f, 0.5f, 0.0f}, 0.25f, {1.0f, 0.0f, 0.0f}},
        {"cylinder past a box's edge", box, cylinder, {1.75f, 0.5f, 1.75f}, 0.0f, {}},
        {"boxes", box, turned, {0.0f, 0.0f, corner + 0.75f}, 0.25f, {0.0f, 0.0f, 1.0f}},
        {"boxes past each other's corners", box, turned, {1.8f, 0.0f, 1.8f}, 0.0f, {}},
    };
    for (const Case& c : cases)
        for (const bool bSwap : {false, true})
        {
            SCOPED_TRACE(c.m_szWhat);
            Place(c.m_rFirst, {}, &c.m_rFirst == &turned ? 45.0f : 0.0f);
            Place(c.m_rSecond, c.m_vSecond, &c.m_rSecond == &turned ? 45.0f : 0.0f);
            Add(bSwap ? c.m_rSecond : c.m_rFirst, &m_Owner);
            Add(bSwap ? c.m_rFirst : c.m_rSecond, &m_Other);
            m_Service.Update(m_Timer);
            const CKContactList contacts = m_Service.GetContacts(&c.m_rSecond);
            ASSERT_EQ(contacts.size(), c.m_fDepth > 0.0f ? 1u : 0u);
            if (!contacts.empty())
            {
                EXPECT_EQ(contacts[0]->GetOther(&c.m_rSecond), &c.m_rFirst);
                EXPECT_EQ(contacts[0]->GetPairFlags(), Contact::k_Overlap | Contact::k_NormalValid);
                EXPECT_NEAR(contacts[0]->GetDepth(), c.m_fDepth, 1e-5f);
                EXPECT_LT(DistanceVector3(contacts[0]->GetPushFor(&c.m_rSecond), c.m_vNormal * c.m_fDepth), 1e-5f);
                EXPECT_LT(DistanceVector3(contacts[0]->GetPushFor(&c.m_rFirst), c.m_vNormal * -c.m_fDepth), 1e-5f);
            }
            m_Service.DisableVolume(&c.m_rFirst);
            m_Service.DisableVolume(&c.m_rSecond);
            for (const Contact* pContact : contacts)
                EXPECT_FALSE(pContact->IsActive());
        }
}

TEST_F(ContactTest, ProjectilesHitWhatLiesOnTheirWay)
{
    CKAABB box; // thin
    box.m_vHalfExtents = {0.05f, 2.0f, 2.0f};
    Place(box, {5.0f, 0.0f, 0.0f});
    Add(box, &m_Other);
    CKDynBSphereProjectile* pSphere = m_Service.TakeProjectileSphere();
    ASSERT_TRUE(pSphere);
    pSphere->m_fRadius = 0.5f;
    pSphere->m_pOwner = &m_Owner;
    pSphere->m_ui8VolumeFlags |= Volume::k_Target;
    pSphere->m_vMotion = {10.0f, 0.0f, 1.0f};

    m_Service.Update(m_Timer);
    EXPECT_TRUE(m_Service.GetContacts(pSphere).empty()) << "the box is no target";
    m_Service.EnableTargetVolume(&box);
    m_Service.Update(m_Timer);
    const CKContactList contacts = m_Service.GetContacts(pSphere);
    ASSERT_EQ(contacts.size(), 1u);
    EXPECT_EQ(m_Service.GetContacts(&box).size(), 1u);
    const Contact& contact = *contacts[0];
    EXPECT_EQ(contact.GetType(), Contact::k_ProjectileHit);
    EXPECT_EQ(contact.GetVolumeA(), pSphere);
    EXPECT_TRUE(contact.GetPairFlags() & Contact::k_Swept);
    EXPECT_NEAR(contact.GetDepth(), 0.445f, 1e-4f);
    EXPECT_LT(DistanceVector3(contact.GetPoint(), {4.95f, 0.0f, 0.445f}), 1e-3f);
    EXPECT_LT(DistanceVector3(contact.GetPushFor(pSphere), {-5.55f, 0.0f, 0.0f}), 1e-3f);
    EXPECT_EQ(m_Other.m_aMessages, std::vector<u16>{k_MsgProjectileHits});
    EXPECT_TRUE(m_Owner.m_aMessages.empty());

    pSphere->m_vPreviousPosition = {4.6f, 0.0f, 0.0f};
    m_Service.Update(m_Timer);
    EXPECT_EQ(m_Service.GetContacts(pSphere).size(), 1u) << "shot from so near that they overlapped";

    pSphere->m_vPreviousPosition = {};
    pSphere->m_vMotion = {10.0f, 0.0f, 6.0f}; // past its edge
    m_Service.Update(m_Timer);
    EXPECT_TRUE(m_Service.GetContacts(pSphere).empty());
}

TEST_F(ContactTest, OwnersHearOnceAndMaySwitchVolumes)
{
    CKBoundingSphere spheres[4];
    for (CKBoundingSphere& sphere : spheres)
    {
        sphere.m_fRadius = 1.0f;
        Place(sphere, {});
    }
    Add(spheres[0], &m_Owner);
    Add(spheres[1], &m_Owner, 0);
    Add(spheres[2], &m_Other, 0);
    Add(spheres[3], nullptr, 0);
    m_Service.Update(m_Timer);
    EXPECT_EQ(m_Owner.m_aMessages, std::vector<u16>{k_MsgContacts});
    EXPECT_EQ(m_Owner.m_ContactCount, 2u); // its own don't touch, nor do those that do nothing
    EXPECT_EQ(m_Other.m_ContactCount, 1u);

    m_Owner.m_OnContact = [&] { m_Service.DisableVolume(&spheres[0]); };
    m_Service.Update(m_Timer);
    EXPECT_EQ(m_Other.m_ContactCount, 1u);
    m_Timer.m_i32Mode = CKTimer::k_Paused;
    m_Service.Update(m_Timer);
    EXPECT_EQ(m_Service.GetContacts(&spheres[0]).size(), 2u) << "what touched stays known while the game stands";

    m_Timer.m_i32Mode = CKTimer::k_Running;
    m_Service.EnableVolume(&spheres[0]);
    m_Owner.m_ContactCount = m_Other.m_ContactCount = 0;
    m_Owner.m_OnContact = m_Other.m_OnContact = [&] { m_Service.OnSectorUnloaded(1); };
    m_Service.Update(m_Timer);
    EXPECT_NE(m_Owner.m_ContactCount == 0, m_Other.m_ContactCount == 0) << "the first to hear has sent a sector away";
}

TEST_F(ContactTest, LendsFiftySpheres)
{
    std::vector<CKDynBSphereProjectile*> taken;
    while (CKDynBSphereProjectile* pSphere = m_Service.TakeProjectileSphere())
        taken.push_back(pSphere);
    EXPECT_EQ(taken.size(), 50u);
    CKRegisteredBase* pObject = nullptr;
    EXPECT_TRUE(m_Service.FindObject(11, 6, 49, pObject));
    EXPECT_TRUE(IsA<CKDynBSphereProjectile>(pObject));
    EXPECT_FALSE(m_Service.FindObject(11, 6, 50, pObject));

    taken[3]->m_ui16VolumeMask = 7;
    m_Service.ReleaseProjectileSphere(taken[3]);
    EXPECT_EQ(m_Service.TakeProjectileSphere(), nullptr);
    m_Service.Update(m_Timer);
    EXPECT_EQ(m_Service.TakeProjectileSphere(), taken[3]);
    EXPECT_EQ(taken[3]->m_ui16VolumeMask, 0);
}
} // namespace
