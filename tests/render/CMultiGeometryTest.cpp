#include "core/CKClass.h"
#include "render/CKDisplayBox.h"
#include "tests/support/ObjectFile.h"

#include <gtest/gtest.h>

TEST(CMultiGeometry, ShapesKnowWhatIsInside)
{
    CKDisplayBox shape;
    shape.m_Box = {{2, 2, 2}, {0, 0, 0}};
    shape.m_Sphere = {{5, 0, 0}, 1};
    struct Case
    {
        u8 m_ui8Shape;
        std::size_t m_Bytes; // in a file
        CKVector3 m_vInside;
        CKVector3 m_vOutside;
        bool m_bHasInside;
    };
    const Case aCases[] = {{CMultiGeometryBasic::k_Box, 25, {2, 0, 1}, {2.1f, 0, 1}, true},
                           {CMultiGeometryBasic::k_Sphere, 21, {5, 1, 0}, {5.8f, 0.8f, 0}, true},
                           {CMultiGeometryBasic::k_Crossing, 22, {0, 0, 0}, {5, 0, 0}, false},
                           {CMultiGeometryBasic::k_None, 1, {0, 0, 0}, {5, 0, 0}, false}};
    for (const Case& rCase : aCases)
    {
        shape.m_ui8ShapeVariant = rCase.m_ui8Shape;
        ObjectFile file({&shape});
        ASSERT_TRUE(file.Read());
        EXPECT_EQ(file.m_aBytes.size(), rCase.m_Bytes + sizeof(u32)) << int(rCase.m_ui8Shape);
        const CKDisplayBox& rCopy = file.GetCopy(shape);
        EXPECT_EQ(rCopy.Contains(rCase.m_vInside), rCase.m_bHasInside) << int(rCase.m_ui8Shape);
        EXPECT_FALSE(rCopy.Contains(rCase.m_vOutside)) << int(rCase.m_ui8Shape);
    }
}
