#include "core/CKErrorTable.h"

#include <gtest/gtest.h>

TEST(CKErrorTable, HasAnObjectOfEveryErrorClass)
{
    CKErrorTable table;
    table.CreateAll();
    ASSERT_EQ(table.m_aErrors.size(), 4u);
    EXPECT_EQ(table.m_aErrors[0], nullptr);
    EXPECT_STREQ(table.m_aErrors[1]->GetErrorText(0), "L'erreur n'est pas documentée par le module DAZ");
    EXPECT_STREQ(table.m_aErrors[2]->GetErrorText(0x20000), "Le fichier demandé n'a pu être ouvert.");
    EXPECT_STREQ(table.m_aErrors[2]->GetErrorText(0x30000), "L'erreur n'est pas documentée par le module DEvoz");
}
