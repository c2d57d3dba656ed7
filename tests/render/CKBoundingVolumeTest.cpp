#include "core/CKClass.h"
#include "render/CKAACylinder.h"
#include "render/CKDynBSphereProjectile.h"
#include "render/CKDynamicAABB.h"
#include "render/CKOBB.h"
#include "render/CNode.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CKBoundingVolume, ShapesForTheCollisionService)
{
    using Volume = CKBoundingVolumeBase;
    struct Case
    {
        CKFullClassId m_Class;
        Volume::Shape m_eShape;
        Volume::Shape m_eSwept;
        bool m_bPooled = false;
    };
    const Case aCases[] = {
        {0x38B, Volume::Shape::Sphere, Volume::Shape::Sphere},
        {0x3CB, Volume::Shape::Sphere, Volume::Shape::SweptSphere},
        {0x18B, Volume::Shape::Sphere, Volume::Shape::SweptSphere, true},
        {0x48B, Volume::Shape::OrientedBox, Volume::Shape::OrientedBox},
        {0x44B, Volume::Shape::Box, Volume::Shape::Box},
        {0x1CB, Volume::Shape::Box, Volume::Shape::MovingBox},
        {0x60B, Volume::Shape::Cylinder, Volume::Shape::Cylinder},
    };
    for (const Case& rCase : aCases)
    {
        Volume* pVolume = CastTo<Volume>(CreateObjectById(rCase.m_Class));
        ASSERT_TRUE(pVolume) << rCase.m_Class;
        EXPECT_EQ(pVolume->GetVolumeKind(), rCase.m_eShape) << rCase.m_Class;
        pVolume->m_ui8VolumeFlags = Volume::k_Swept;
        EXPECT_EQ(pVolume->GetVolumeKind(), rCase.m_eSwept) << rCase.m_Class;
        EXPECT_EQ(pVolume->IsPooledVolume(), rCase.m_bPooled) << rCase.m_Class;
        DestroyObject(pVolume);
    }
}

TEST(CKBoundingVolume, Bodies)
{
    CNode owner;
    owner.SetPosition({1, 2, 3});
    CKDynamicAABB box;
    box.m_vHalfExtents = {1, 2, 3};
    box.m_vExtra = {4, 5, 6};
    CKAACylinder cylinder;
    cylinder.m_fCylinderRadius = 0.5f;
    cylinder.m_fHalfHeight = 2.0f;
    CKDynamicBoundingSphere sphere;
    CKDynBSphereProjectile lent; // to an arrow in flight
    CKDynBSphereProjectile free;
    lent.m_ui8VolumeFlags = CKBoundingVolumeBase::k_Pooled | CKBoundingVolumeBase::k_InUse;
    free.m_ui8VolumeFlags = CKBoundingVolumeBase::k_Pooled;
    for (CKBoundingVolumeBase* pVolume : std::initializer_list<CKBoundingVolumeBase*>{&box, &sphere, &lent, &free})
    {
        pVolume->m_pOwner = &owner;
        pVolume->m_fRadius = 4.0f;
        pVolume->m_ui16VolumeMask = 0x102;
        owner.AddChild(*pVolume);
    }

    ObjectFile file({&sphere, &owner, &box, &cylinder, &lent, &free});
    ASSERT_TRUE(file.Read());
    const CKDynamicAABB& rBox = file.GetCopy(box);
    EXPECT_EQ(rBox.m_vHalfExtents, box.m_vHalfExtents);
    EXPECT_EQ(rBox.m_vExtra, box.m_vExtra);
    EXPECT_EQ(rBox.m_ui16VolumeMask, 0x102);
    EXPECT_EQ(rBox.m_fRadius, 4.0f);
    EXPECT_EQ(rBox.m_pOwner, &file.GetCopy(owner));
    EXPECT_EQ(file.GetCopy(cylinder).m_fCylinderRadius, 0.5f);
    EXPECT_EQ(file.GetCopy(cylinder).m_fHalfHeight, 2.0f);
    EXPECT_EQ(file.GetCopy(sphere).m_vCurrentPosition, CKVector3(1, 2, 3)) << "where its owner carries it";
    EXPECT_EQ(file.GetCopy(sphere).m_vPreviousPosition, CKVector3(1, 2, 3));
    EXPECT_EQ(file.GetCopy(lent).m_ui8VolumeFlags, CKBoundingVolumeBase::k_Pooled);
    EXPECT_EQ(file.GetCopy(lent).m_pOwner, nullptr);
    EXPECT_EQ(file.GetCopy(free).m_pOwner, &file.GetCopy(owner));
}

// Written by another hand than the field lists.
TEST(CKBoundingVolume, BytesOfABox)
{
    std::vector<u8> aBytes;
    auto add = [&](std::initializer_list<int> a_aBytes)
    { aBytes.insert(aBytes.end(), a_aBytes.begin(), a_aBytes.end()); };
    for (int axis = 0; axis < 3; ++axis) // the matrix: unit axes, each with a word behind it
        for (int i = 0; i < 4; ++i)
            add({i == 3 && axis == 0 ? 3 : 0, 0, i == axis ? 0x80 : 0, i == axis ? 0x3F : 0});
    add({0, 0, 0, 0x40, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}); // position 2, 0, 0
    add({255, 255, 255, 255, 4, 0, 0, 0});                    // no parent; hidden
    add({255});                                               // bone
    add({255, 255, 255, 255});                                // next sibling
    add({0x11, 2, 0x34, 0x12});                               // volume flags, kind, mask
    add({0, 0, 0, 0x40, 255, 255, 255, 255});                 // radius 2, owner
    add({0, 0, 0x80, 0x3F, 0, 0, 0, 0x40, 0, 0, 0, 0x3F});    // 1, 2, 0.5
    CKOBB box;
    CKBodyIo read = CKBodyIo::Read(aBytes, nullptr, CKLoadContext::Level);
    box.TransferBody(read);
    EXPECT_EQ(read.GetBytesLeft(), 0u);
    EXPECT_FALSE(read.IsDamaged());
    EXPECT_EQ(box.GetPosition(), CKVector3(2, 0, 0));
    EXPECT_TRUE(box.IsHidden());
    EXPECT_EQ(box.m_ui8VolumeFlags, 0x11);
    EXPECT_EQ(box.m_ui8VolumeKind, 2);
    EXPECT_EQ(box.m_ui16VolumeMask, 0x1234);
    EXPECT_EQ(box.m_fRadius, 2.0f);
    EXPECT_EQ(box.m_vHalfExtents, CKVector3(1, 2, 0.5f));
}
