// Corner J: a stage. Dunstan tells how it all began, and a press takes him to his next line.

#include "game/CKQ4GameManager.h"
#include "levelobjects/CKHkQ4SoundActivator.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Bonuses.h"
#include "sample/levels/OrganBand.h"
#include "sample/levels/grounds/Grounds.h"
#include "sample/props/BarrelOrgan.h"
#include "sample/props/Furniture.h"
#include "sample/props/Palette.h"
#include "showcase/CKHkShowTalker.h"

static CKSekens* AddStory(Speech& a_rSpeech)
{
    return a_rSpeech.Add({{{k_Dunstan,
                            {u"Sit down, and I'll tell you\\nhow the evening got lost.",
                             u"Asseyez-vous, je vous raconte\\ncomment le soir s'est perdu."}},
                           {k_Dunstan,
                            {u"Pell strikes the bell in our tower.\\nHe is made of limewood, and punctual.",
                             u"Pell sonne la cloche de la tour.\\nIl est en tilleul, et ponctuel."}},
                           {k_Dunstan,
                            {u"This morning his hammer was gone,\\nand the sun has been waiting since.",
                             u"Ce matin, plus de marteau,\\net depuis, le soleil attend."}},
                           {k_Dunstan,
                            {u"Joss can't light his lamps.\\nOrla can't win her race.",
                             u"Joss ne peut allumer ses lampes.\\nOrla ne peut gagner sa course."}},
                           {k_Dunstan,
                            {u"So the three set out together.\\nThe rest is up to you.",
                             u"Les trois sont donc partis ensemble.\\nLa suite dépend de vous."}}}},
                         {.m_fCoolDown = 60.0f, .m_ui32Flags = CKSekens::k_Interruptible | CKSekens::k_Skippable});
}

// Beside the stage. Its band stands before it.
static void AddOrgan(Workshop& a_rShop, const Place& a_rMiddle)
{
    CKHkQ4SoundActivator& rOrgan = AddBarrelOrgan(a_rShop, a_rMiddle.At(-5.0f, -5.6f, 25));
    AddMelody(rOrgan, {0, 1});
    AddMelody(rOrgan, {3, 2, 0, 1});
    rOrgan.m_ui8MelodiesToWin = 2;
    rOrgan.m_pReward = AddBonusData(a_rShop.m_rLevel, {{CKQ4GameManager::k_Coin, 5, 9, k_ThrownAhead}});
    AddOrganBand(a_rShop, rOrgan, a_rMiddle.At(0, 3.5f, 180));
}

void AddStage(Workshop& a_rShop, const Place& a_rMiddle)
{
    constexpr CKVector3 k_vSize = {6.0f, 0.6f, 3.6f};
    constexpr CKVector3 k_vSteps = {1.8f, 0.3f, 0.5f};
    constexpr CKVector3 k_vStepsAt = {0, 0, 0.5f * (k_vSize.z + k_vSteps.z)};
    Model planks;
    planks.AddBox(k_Planks, {}, k_vSize);
    planks.AddBox(k_Planks, k_vStepsAt, k_vSteps);
    planks.AddPlatform({}, k_vSize);
    planks.AddPlatform(k_vStepsAt, k_vSteps);
    const Place stage = a_rShop.m_Stage.Put(std::move(planks), a_rMiddle.At(0, -4.5f));
    for (f32 x : {-2.2f, 2.2f})
        a_rShop.m_Stage.Put(MakeBench(), a_rMiddle.At(x, 1.5f, 180));

    const Place post = {stage.ToWorld({0, k_vSize.y, 0.4f}), stage.m_fHeading};
    CAnimatedNode* pTeller =
        a_rShop.m_Figures.Add(*a_rShop.m_rLevel.m_pSceneRoot, post.m_vPoint, FigureMaker::GetLook(5));
    pTeller->SetRotation(k_vUpwards, post.m_fHeading);
    CKHkShowTalker* pMouth = a_rShop.AddTalker(*pTeller, k_Dunstan);
    pMouth->m_pSekens = AddStory(a_rShop.m_rLevel.m_Speech);
    pMouth->m_fRadius = 9.0f; // from the way in
    AddDisplayPlates(a_rShop, a_rMiddle);
    AddOrgan(a_rShop, a_rMiddle);
    AddTownWatch(a_rShop, {stage.ToWorld({0, k_vSize.y, 0}), stage.m_fHeading}, a_rMiddle.At(3.4f, -0.6f));
    AddShadowShow(a_rShop, a_rMiddle, *pTeller, post);
}
