#include "sample/props/Lever.h"

#include "authoring/Offers.h"
#include "authoring/Scripts.h"
#include "game/progress/CKQ4GameModule.h"
#include "levelobjects/CKHkHeroActivator.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Ledges.h"

CKHkHeroActivator& AddLever(Workshop& a_rShop, const Place& a_rPlace, const Words& a_raPrompt, f32 a_fSize)
{
    constexpr f32 k_fReach = 2.0f; // from any side
    Model lever;
    lever.AddBox(k_Timber, {0, -0.2f, 0}, {0.26f, 0.85f, 0.26f});
    lever.AddBox(k_Iron, {0, 0.62f, 0}, {0.32f, 0.08f, 0.32f});
    AddStripes(lever, {0, 0.66f, 0}, {0.12f, 1.4f, 0.2f});
    lever.AddEgg(k_Gold, {0.13f, 1.46f, 0.21f}, {0.09f, 0.09f, 0.09f});
    lever.AddSolidPost({}, 0.2f, 1.0f);
    Model placed;
    placed.Add(lever, a_rPlace.GetMatrix(a_fSize));
    a_rShop.m_Stage.Put(placed);
    return AddOffer(a_rShop.m_rLevel, {a_rPlace.m_vPoint, k_fReach * a_fSize}, a_rShop.m_rWorld.AddText(a_raPrompt));
}

void Pull(Workshop& a_rShop, CKHkHeroActivator& a_rLever, CKBaseObject& a_rTarget, u16 a_ui16Message)
{
    Scripts scripts(a_rShop.m_rLevel);
    scripts.AddTrigger(scripts.AddDomain()).When(a_rLever.m_ActivateEvents).Send(a_rTarget, a_ui16Message);
}

void EndWith(CKQ4GameModule& a_rTask, CKHkHeroActivator& a_rLever)
{
    constexpr u32 k_ui32Enabled = 1;
    a_rLever.m_ui32Flags |= CKHkHeroActivator::k_WatchesWhenOff;
    a_rTask.m_aChanges.push_back({&a_rLever, k_ui32Enabled, 0, 1});
}
