// Bram, the watchman, goes round the fountain. He waits at each of his posts until somebody greets him, or until he has
// waited long enough.

#include "authoring/Creatures.h"
#include "authoring/Curves.h"
#include "authoring/Scripts.h"
#include "enemies/CKPathStepCpnt.h"
#include "render/CKFlaggedPath.h"
#include "render/CKSpline4.h"
#include "sample/levels/valleys/Talk.h"
#include "sample/levels/valleys/Valleys.h"
#include "showcase/CKHkShowAvoided.h"
#include "showcase/CKHkShowTalker.h"

namespace
{
constexpr u32 k_ui32Posts = 3;

CKSpline4& AddRound(SampleLevel& a_rLevel, const Land& a_rLand, const Place& a_rFountain)
{
    constexpr f32 k_fRadius = 4.0f, k_fCorner = 30.0f, k_fBend = 0.9f;
    std::vector<CKVector3> avCorners;
    const auto add = [&](f32 a_fTurn, f32 a_fRadius)
    { avCorners.push_back(a_rLand.Drop(a_rFountain.Around(a_fTurn, a_fRadius).m_vPoint)); };
    add(-0.5f * k_fCorner, k_fRadius * std::cos(0.5f * k_fCorner * k_fDegreesToRadians));
    for (f32 turn = 0.0f; turn < 360.0f; turn += k_fCorner)
        add(turn, k_fRadius);
    auto& rRound = *a_rLevel.New<CKSpline4>();
    MakeRoundTrip(rRound, avCorners, k_fBend);
    return rRound;
}

// He waits from the moment on in which he passes the post's flag, and only then he is greeted.
void LetHimWait(Workshop& a_rShop, CKHkMovableCharacter& a_rWatchman)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    constexpr f32 k_fPatience = 30.0f, k_fGreeting = 4.0f, k_fNear = 2.8f;
    Scripts scripts(rLevel);
    CKTriggerDomain& rDomain = scripts.AddDomain();
    CKTimeCounter &rPatience = scripts.AddTimer(k_fPatience), &rGreeting = scripts.AddTimer(k_fGreeting);
    CKIntegerCounter& rPost = scripts.AddCounter(0, k_ui32Posts); // where nobody has greeted him yet
    CKSekens& rWords = *AddWatchmansWords(rLevel.m_Speech);
    for (u32 i = 0; i < k_ui32Posts; ++i)
    {
        CKFlaggedPath& rRound = *a_rWatchman.m_pPath;
        scripts.AddTrigger(rDomain)
            .When(rRound.m_aFlagEvents[i])
            .Send(rPost, CKCounterBase::k_MsgReset)
            .Send(rPost, CKCounterBase::k_MsgAdd, i32(i + 1))
            .Send(rPatience, CKCounterBase::k_MsgRunReset);
        CKDetectorEvent& rBeside =
            scripts.AddZone(CKSphere{rRound.m_pCurve->GetPointAt(rRound.m_aFlagDistances[i]), k_fNear});
        ScriptTrigger greets = scripts.AddTrigger(rDomain);
        KeepOutOfScenes(a_rShop, greets); // at the feast, they are carried past him
        greets.If(rBeside, CKDetectorEvent::k_ui32IsOccupied)
            .If(rPost, CKIntegerCounter::k_Value, CKComparator::k_Equal, i32(i + 1))
            .Send(rPost, CKCounterBase::k_MsgReset)
            .Send(rWords, CKSekens::k_MessagePlay)
            .Send(rPatience, CKCounterBase::k_MsgStopReset)
            .Send(rGreeting, CKCounterBase::k_MsgRunReset);
    }
    scripts.AddTrigger(rDomain)
        .WhenScripted(rPatience.m_EndEvents)
        .WhenScripted(rGreeting.m_EndEvents)
        .Send(rPost, CKCounterBase::k_MsgReset)
        .Send(a_rWatchman, CKHkMovableCharacter::k_MsgGoOn);
}
} // namespace

void AddWatchman(Workshop& a_rShop, CSGBranch& a_rPeople, const Place& a_rFountain)
{
    SampleLevel& rLevel = a_rShop.m_rLevel;
    figure::Look look = FigureMaker::GetLook(0);
    look.m_Tunic = {146, 58, 48, 255};
    look.m_Trim = {238, 200, 104, 255};
    CKSpline4& rRound = AddRound(rLevel, a_rShop.m_Stage.m_Land, a_rFountain);
    CKHkMovableCharacter& rWatchman = a_rShop.m_Figures.AddCharacter(a_rPeople, rRound.GetPointAt(0.0f), 0.0f, look);
    std::array<f32, k_ui32Posts> afPosts;
    for (u32 i = 0; i < k_ui32Posts; ++i)
        afPosts[i] = rRound.GetLength() * (f32(i) + 0.5f) / k_ui32Posts;
    LetPatrol(rLevel, rWatchman, rRound, afPosts);
    FigureMaker::FitGaits(rWatchman);
    rWatchman.m_pPath->m_aFlagDistances.assign(afPosts.begin(), afPosts.end());
    rWatchman.m_pPath->m_aFlagEvents.resize(k_ui32Posts);
    LetHimWait(a_rShop, rWatchman);
    rLevel.AddActor<CKHkShowAvoided>()->m_pNode = rWatchman.m_pNode;
    a_rShop.AddTalker(*static_cast<CAnimatedNode*>(rWatchman.m_pNode), k_Bram);
}
