// Four places on the way up where larks sit in baskets: on the toll house's store, in a hutch, in the gap and on the
// chapel's gallery.

#include "game/progress/CKQ4GameBirdCluster.h"
#include "levelobjects/collectibles/CKGrpQ4BirdCage.h"
#include "sample/levels/LarkCages.h"
#include "sample/levels/hill/Hill.h"
#include "sample/props/Palette.h"

namespace
{
// Open along z. The baskets stand in its middle. Nobody gets in beside them, not even from the yard's roof: he would
// hardly get out.
Model MakeHutch()
{
    constexpr f32 k_fHeight = 2.55f, k_fBoard = 0.08f;
    Model hutch;
    hutch.AddBox(k_Planks, {0, 0, -0.5f * k_fHutchDepth}, {k_fHutchWidth, k_fHeight, k_fBoard});
    for (const f32 side : {-0.5f, 0.5f})
    {
        hutch.AddBox(k_Planks, {side * k_fHutchWidth, 0, 0}, {k_fBoard, k_fHeight, k_fHutchDepth});
        hutch.AddBox(k_Timber, {side * k_fHutchWidth, 0, 0.5f * k_fHutchDepth}, {0.14f, k_fHeight, 0.14f});
    }
    hutch.AddCloth(k_Straw, {CKVector3{-0.62f * k_fHutchWidth, k_fHeight - 0.1f, -0.7f * k_fHutchDepth},
                             {0.62f * k_fHutchWidth, k_fHeight - 0.1f, -0.7f * k_fHutchDepth},
                             {0.62f * k_fHutchWidth, k_fHeight + 0.3f, 0.7f * k_fHutchDepth},
                             {-0.62f * k_fHutchWidth, k_fHeight + 0.3f, 0.7f * k_fHutchDepth}});
    hutch.AddPlatform({}, {k_fHutchWidth + 0.14f, k_fHeight + 0.1f, k_fHutchDepth + 0.14f});
    return hutch;
}
} // namespace

CKHkQ4BirdZone& AddHillLarks(Workshop& a_rShop)
{
    struct Stack // saved games know it by its name
    {
        const char* m_szName;
        u32 m_ui32Larks;
        Place m_Place;
        f32 m_fAbove = 0.0f;
    };
    const Stack aStacks[] = {{"toll house larks", 1, {{-27.2f, 0, -30.2f}, 180}, k_fHillLedge},
                             {"hay yard larks", 3, k_HayHutch},
                             {"gap larks", 1, {{-9.0f, 0, 36.4f}, 90}},
                             {"chapel larks", 3, {{-30.5f, 0, 7.8f}, 0}, k_fHillLedge}};
    constexpr f32 k_fOver = 5.0f, k_fRound = 7.0f, k_fBefore = 1.6f;
    Stage& rStage = a_rShop.m_Stage;
    LarkCages larks(a_rShop);
    CKQ4GameBirdCluster& rAll = larks.AddCluster("hill larks", {u"Larks of the hill", u"Alouettes de la colline"},
                                                 {u"The hill sings as well", u"La colline chante aussi"});
    constexpr std::size_t k_Hutch = 1;
    rStage.Put(MakeHutch(), aStacks[k_Hutch].m_Place);
    std::vector<CKHkQ4BirdZone*> apZones;
    for (const Stack& rStack : aStacks)
    {
        Place foot = rStage.m_Land.Drop(rStack.m_Place);
        foot.m_vPoint += k_vUpwards * rStack.m_fAbove;
        const Place away = {foot.m_vPoint, Place{}.Facing(FlattenXZ(foot.m_vPoint)).m_fHeading};
        const std::vector<CKVector3> avOut = {foot.ToWorld({0, 1.2f, k_fBefore}),
                                              foot.ToWorld({0, k_fOver, 2.0f * k_fBefore})}; // from below a roof
        apZones.push_back(
            &larks.AddZone({.m_szName = rStack.m_szName,
                            .m_pCluster = &rAll,
                            .m_aCages = {larks.PutStack(foot, rStack.m_ui32Larks, rStack.m_fAbove > 0.0f)},
                            .m_avFlight = LarkCages::FlyRound(avOut, away, k_fRound),
                            .m_vEarshot = {8.0f, 5.0f, 8.0f}}));
    }
    AddCompass(a_rShop, larks.m_rGroup);
    return *apZones[k_Hutch];
}
