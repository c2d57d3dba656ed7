#include "authoring/SceneDraft.h"

#include "authoring/Effects.h"
#include "script/CKSrvCinematic.h"
#include "ui/widgets/CBillboard2d.h"

#include <algorithm>

SceneDraft::SceneDraft(CKLevelDraft& a_rLevel) : m_rScene(*a_rLevel.New<CKCinematicScene>()), m_rLevel(a_rLevel)
{
    m_rScene.m_pStartDoor = m_rLevel.New<CKStartDoor>();
    AddNode(*m_rScene.m_pStartDoor);
    m_rLevel.GetService<CKSrvCinematic>()->m_apScenes.push_back(&m_rScene);
}

CKCinematicSceneData& SceneDraft::AddActor(CKHkBase& a_rObject, CAnimationDictionary* a_pAnimations)
{
    auto* pActor = m_rLevel.New<CKCinematicSceneData>();
    pActor->m_pObject = &a_rObject;
    pActor->m_pAnimations = a_pAnimations;
    pActor->m_ui8Flags = CKCinematicSceneData::k_Held;
    return *m_rScene.m_apActors.emplace_back(pActor);
}

void SceneDraft::AddNode(Node& a_rNode)
{
    a_rNode.m_pScene = &m_rScene;
    a_rNode.m_ui32Flags |= Node::k_Ticked | Node::k_FiresLinks;
}

void SceneDraft::Begin(Nodes a_First)
{
    Then(*m_rScene.m_pStartDoor, a_First);
}

void SceneDraft::Then(Node& a_rNode, Nodes a_Next)
{
    Link(a_rNode, &Links::m_apStarts, a_Next);
}

void SceneDraft::Stop(Node& a_rNode, Nodes a_Ended)
{
    Link(a_rNode, &Links::m_apStops, a_Ended);
}

template <class Gate>
SceneDraft::Node& SceneDraft::AddGate(Nodes a_Nodes, u32 a_ui32Needed)
{
    Gate& rGate = *m_rLevel.New<Gate>();
    rGate.m_ui32ArrivalsNeeded = a_ui32Needed;
    AddNode(rGate);
    for (Node& rNode : a_Nodes)
        Then(rNode, {rGate});
    return rGate;
}

SceneDraft::Node& SceneDraft::WhenAll(Nodes a_Nodes)
{
    return AddGate<CKLogicalAnd>(a_Nodes, static_cast<u32>(a_Nodes.size()));
}

SceneDraft::Node& SceneDraft::WhenAny(Nodes a_Nodes)
{
    return AddGate<CKLogicalOr>(a_Nodes, 1);
}

void SceneDraft::End(Node& a_rNode)
{
    AddGate<CKEndDoor>({a_rNode}, 0).m_ui32Flags = Node::k_EndsScene;
}

void SceneDraft::Link(Node& a_rNode, std::vector<Node*> Links::*a_pList, Nodes a_Targets)
{
    auto links = std::ranges::find(m_aLinks, &a_rNode, &Links::m_pFrom);
    if (links == m_aLinks.end())
        links = m_aLinks.insert(links, {&a_rNode, {}, {}});
    for (Node& rTarget : a_Targets)
        ((*links).*a_pList).push_back(&rTarget);
    LayOutLinks();
}

// Each step's links are one run, first those that start others.
void SceneDraft::LayOutLinks()
{
    std::vector<Node*>& rapAll = m_rScene.m_apLinks;
    const auto append = [&](const std::vector<Node*>& a_rapTargets)
    {
        const std::size_t first = rapAll.size();
        rapAll.insert(rapAll.end(), a_rapTargets.begin(), a_rapTargets.end());
        return a_rapTargets.empty() ? Node::k_ui16NoLink : static_cast<u16>(first);
    };
    rapAll.clear();
    for (const Links& rLinks : m_aLinks)
    {
        rLinks.m_pFrom->m_ui16FirstStart = append(rLinks.m_apStarts);
        rLinks.m_pFrom->m_ui16FirstStop = append(rLinks.m_apStops);
        rLinks.m_pFrom->m_ui16LinkCount = static_cast<u16>(rLinks.m_apStarts.size() + rLinks.m_apStops.size());
    }
}

void SceneDraft::SlideBars(f32 a_fSeconds)
{
    constexpr u32 k_ui32BothWays = u32(CKCinematicScene::Frame::Slide) << 1 | u32(CKCinematicScene::Frame::Slide) << 3;
    m_rScene.m_ui8Transitions = CKCinematicScene::k_HasTransitions | k_ui32BothWays;
    m_rScene.m_fBarHeight = 0.165f; // two lines of subtitles
    m_rScene.m_fStartSlideTime = m_rScene.m_fEndSlideTime = a_fSeconds;
    AddLetterbox();
}

void SceneDraft::AddLetterbox()
{
    CKLetterbox& rLetterbox = m_rLevel.GetService<CKSrvCinematic>()->m_Letterbox;
    for (CBillboard2d** ppPicture : {&rLetterbox.m_pUpperBar, &rLetterbox.m_pLowerBar, &rLetterbox.m_pFade})
        if (!*ppPicture)
            *ppPicture = static_cast<CBillboard2d*>(AddFxPicture(m_rLevel));
}
