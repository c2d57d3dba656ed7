#include "sample/props/Milestones.h"

#include "authoring/Guides.h"
#include "authoring/Scripts.h"
#include "levelobjects/guides/CKHkLinkedBeacon.h"
#include "levelobjects/guides/CKLinkedBeaconSeq.h"
#include "sample/figures/HeroFigures.h"
#include "sample/levels/Workshop.h"
#include "sample/props/Palette.h"

// A little crooked, with a band in the colour of what can be used.
static Model MakeMilestone()
{
    constexpr f32 k_fWidth = 0.4f, k_fThick = 0.24f, k_fHeight = 0.5f;
    Model stone;
    stone.AddBox(k_Masonry, {0, -0.2f, 0}, {k_fWidth, k_fHeight + 0.2f, k_fThick});
    stone.AddEgg(k_Masonry, {0, k_fHeight, 0}, {0.5f * k_fWidth, 0.16f, 0.5f * k_fThick}, 10);
    stone.AddBox({Stuff::Plain, k_Red}, {0, 0.3f, 0}, {k_fWidth + 0.03f, 0.1f, k_fThick + 0.03f});
    stone.AddSolidBox({}, {k_fWidth, k_fHeight, k_fThick});
    return stone;
}

std::vector<CKHkLinkedBeacon*> PutMilestones(Workshop& a_rShop, const std::vector<Milestone>& a_raStones, f32 a_fFar)
{
    constexpr f32 k_fAside = 0.75f, k_fAskew = 12.0f, k_fSilence = 0.5f;
    constexpr f32 k_fCoolDown = 240.0f; // he waits there with other gestures
    SampleLevel& rLevel = a_rShop.m_rLevel;
    TourDraft tour = {.m_fFar = a_fFar};
    for (const Milestone& rStone : a_raStones)
    {
        a_rShop.m_Stage.Put(MakeMilestone(), rStone.m_Place.At(k_fAside, 0, k_fAskew));
        tour.m_aPosts.push_back(a_rShop.m_Stage.m_Land.Drop(rStone.m_Place));
    }
    const std::vector<CKHkLinkedBeacon*> apBeacons = AddTour(rLevel, tour);
    CAnimationDictionary* pClips = AddGuideClips(rLevel);
    for (std::size_t i = 0; i < apBeacons.size(); ++i)
    {
        const Words& raWords = a_raStones[i].m_aWords;
        CKSekens* pLine =
            raWords.front().empty()
                ? nullptr
                : rLevel.m_Speech.Add({{{k_Pell, raWords}}}, {.m_fCoolDown = k_fCoolDown, .m_fSilence = k_fSilence});
        apBeacons[i]->m_apSequences = {&AddActing(rLevel, pClips, pLine)};
    }
    CKHkLinkedBeacon& rLast = *apBeacons.back();
    rLast.m_ui32Flags &= ~u32{CKHkLinkedBeacon::k_Repeats};
    rLast.m_fNearDistance = 0.0f; // he ends his line
    Scripts scripts(rLevel);
    scripts.AddTrigger(scripts.AddDomain())
        .When(rLast.m_SequenceEndEvents)
        .Send(rLast, CKHkLinkedBeacon::k_MsgDisarmAll);
    return apBeacons;
}
