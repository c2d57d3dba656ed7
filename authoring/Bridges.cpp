#include "authoring/Bridges.h"

#include "authoring/PathMap.h"
#include "authoring/stage/Solids.h"
#include "mechanisms/CKHkButterflyBridge.h"
#include "mechanisms/CKHkFoldawayBridge.h"
#include "render/CNode.h"
#include "render/CSGRootNode.h"
#include "world/CDynamicGround.h"

CKHkBridgeBase& AddBridge(Stage& a_rStage, const Place& a_rBrink, const BridgeDraft& a_rDraft)
{
    SampleLevel& rLevel = a_rStage.m_rLevel;
    const bool bWings = a_rDraft.m_eParts == BridgeDraft::Parts::Wings;
    CKHkBridgeBase& rBridge = bWings ? static_cast<CKHkBridgeBase&>(*rLevel.AddMeca<CKHkButterflyBridge>())
                                     : *rLevel.AddMeca<CKHkFoldawayBridge>();
    const f32 reach = a_rDraft.m_fLength * f32(a_rDraft.m_ui32Segments);
    rBridge.m_pNode = rLevel.m_Scenery.AddNode(
        a_rStage.GetLastingRootAround(a_rBrink.m_vPoint + k_vUpwards * a_rDraft.m_fLength, reach), a_rBrink.m_vPoint,
        a_rBrink.m_fHeading);
    rBridge.m_fSegmentLength = a_rDraft.m_fLength;
    rBridge.m_pSounds = a_rDraft.m_pSounds;
    const auto add = [&](const Model& a_rModel, CNode& a_rParent, f32 a_fAlong = 0.0f)
    {
        CNode* pNode = a_rStage.AddMovable(a_rModel, a_rParent, {{0, 0, a_fAlong}});
        return std::pair(AddMovingPlatform(rLevel, *pNode, a_rModel.m_aSolids.front()), pNode);
    };
    // One wing is the other one, turned about the middle.
    const f32 middle = bWings ? -0.5f * a_rDraft.m_fLength : 0.0f;
    Model centred;
    centred.Add(a_rDraft.m_Part, Place{{0, 0, -middle}});
    CNode* pParent = rBridge.m_pNode;
    for (u32 i = 0; i < a_rDraft.m_ui32Segments; ++i)
    {
        const auto [pMesh, pNode] = add(a_rDraft.m_Segment, *pParent);
        rBridge.m_aSegments.push_back({pMesh, pNode});
        pParent = pNode;
        for (u32 part = 0; part < (bWings ? 2u : 1u); ++part)
        {
            const auto [pPartMesh, pPartNode] = add(centred, *pNode, middle);
            rBridge.m_aParts.push_back({pPartMesh, pPartNode});
        }
    }
    return rBridge;
}

std::array<CKPFGraphTransition*, 2> JoinDeck(SampleLevel& a_rLevel, const Place& a_rBrink, const CKVector2& a_vSize,
                                             f32 a_fOntoBanks)
{
    constexpr f32 k_fHeadroom = 3.0f, k_fEdge = 0.2f, k_fOnDeck = 1.0f, k_fOnBank = 3.0f, k_fAbove = 0.3f,
                  k_fOverBanks = 0.1f, k_fBeside = 0.1f, k_fHalfCell = 0.5f;
    const auto [width, length] = a_vSize;
    const CKMatrix place = a_rBrink.GetMatrix();
    const auto makeBox = [&](f32 a_fFrom, f32 a_fTo)
    {
        return MakeBoxBetween(TransformPoint(place, {-0.5f * width, 0, a_fFrom}),
                              TransformPoint(place, {0.5f * width, k_fHeadroom, a_fTo}));
    };
    const CKSrvPathFinding& rGraph = *a_rLevel.GetService<CKSrvPathFinding>();
    const auto findBank = [&](f32 a_fAlong) // the highest one there
    {
        const CKVector3 vPoint = TransformPoint(place, {0, k_fAbove, a_fAlong});
        u16 best = 0;
        for (u16 i = 0; i < rGraph.m_apNodes.size(); ++i)
            if (const CKPFGraphNode& rNode = *rGraph.m_apNodes[i];
                rNode.Contains(vPoint) && rNode.m_Box.minimum.y > rGraph.m_apNodes[best]->m_Box.minimum.y)
                best = i;
        return best;
    };
    const u16 nearBank = findBank(-k_fBeside), farBank = findBank(length + k_fBeside);
    PathMap map(a_rLevel);
    CKBox deck = makeBox(0.0f, length);
    deck.minimum.y += k_fOverBanks; // whoever stands where it lies on a bank is on the deck
    const u16 node = map.AddArea(deck.minimum, deck.maximum);
    const auto isOnDeck = [&](const CKVector3& a_vCell)
    {
        const CKVector3 v = InverseTransformPoint(place, a_vCell);
        return std::abs(v.x) <= 0.5f * width - k_fEdge && v.z >= -k_fHalfCell && v.z <= length + k_fHalfCell;
    };
    const auto isOnBoth = [&](const CKVector3& a_vCell)
    {
        const f32 along = InverseTransformPoint(place, a_vCell).z;
        return isOnDeck(a_vCell) && (along < a_fOntoBanks || along > length - a_fOntoBanks);
    };
    map.CloseWhereIn(node, [&](const CKVector3& a_vCell) { return !isOnDeck(a_vCell); });
    for (const u16 bank : {nearBank, farBank}) // nobody gets from one to the other in the same place
        map.CloseWhereIn(bank, isOnBoth);
    // The first way back to the bank never closes: a friend may stand at the brink when there is no bridge.
    const CKBox nearEnd = makeBox(-k_fOnBank, k_fOnDeck);
    map.Join(nearBank, node)->m_Box = nearEnd;
    CKPFGraphTransition* pNear = map.Join(nearBank, node);
    CKPFGraphTransition* pFar = map.Join(node, farBank);
    pNear->m_Box = nearEnd;
    pFar->m_Box = makeBox(length - k_fOnDeck, length + k_fOnBank);
    return {pNear, pFar};
}

void JoinBridge(SampleLevel& a_rLevel, CKHkBridgeBase& a_rBridge, const Place& a_rBrink, f32 a_fWidth, f32 a_fOntoBanks)
{
    const f32 length = a_rBridge.m_fSegmentLength * f32(a_rBridge.m_aSegments.size()) + 2.0f * a_fOntoBanks;
    const auto [pNear, pFar] = JoinDeck(a_rLevel, a_rBrink.At(0, -a_fOntoBanks), {a_fWidth, length}, a_fOntoBanks);
    a_rBridge.m_apPathLinks[0] = pFar;
    a_rBridge.m_apPathLinks[CKHkBridgeBase::k_NearEnd] = pNear;
}
