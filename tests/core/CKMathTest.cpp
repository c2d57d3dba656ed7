#include "core/CKMath.h"

#include <gtest/gtest.h>

TEST(CKMath, FreshMatrixIsTheIdentity)
{
    EXPECT_EQ(CKMatrix().flags, 0x20003u);
}
