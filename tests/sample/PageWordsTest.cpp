// What the pages of the sample world say, in every language.

#include "authoring/World.h"
#include "engine/CKCoreManager.h"
#include "engine/CKLoadingManager.h"
#include "engine/CKLocText.h"
#include "engine/CKLocTextAccessor.h"
#include "sample/ui/Screens.h"
#include "tests/support/EngineBox.h"
#include "tests/support/TempFolder.h"
#include "tests/support/WrittenWorld.h"
#include "ui/widgets/CText2d.h"

#include <gtest/gtest.h>

TEST(PageWords, CaptionsOfOneLineAreSeenWhole)
{
    const TempFolder data("PageWordsTest");
    {
        World world(data.m_Path);
        SampleLevel& rLevel = world.AddLevel(1, "stage");
        world.AddStart(rLevel, 0, "stage");
        AddScreensOfPlay(world, rLevel);
        ASSERT_TRUE(world.Write());
    }
    EngineBox engine(CKFullClassId(0));
    StartWrittenWorld(data.m_Path);
    engine.StepFrame();
    u32 captions = 0;
    for (u16 language = 0; language < std::tuple_size_v<Words>; ++language)
    {
        Pages().m_pCoreManager->SetLanguage(language, 0);
        for (CText2d* pText : Pages().m_pLoadingManager->GetObjectsOfClass<CText2d>())
        {
            const CKLocText* pCaption = pText->m_pTextSource ? pText->m_pTextSource->GetText(0) : nullptr;
            if (!pCaption || pText->m_vBox.y > 1.5f * pText->Measure().y)
                continue;
            pText->BuildLines();
            ++captions;
            const std::u16string_view sCaption = pCaption->GetText();
            EXPECT_LE(pText->Measure().x, pText->m_vBox.x + 0.0001f) << std::string(sCaption.begin(), sCaption.end());
        }
    }
    EXPECT_GT(captions, 0u);
}
