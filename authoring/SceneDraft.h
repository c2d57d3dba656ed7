#pragma once

// Writes a cinematic scene: who acts, and which step starts and stops which.
//
//     SceneDraft scene(rLevel);
//     CKCinematicSceneData& rGuard = scene.AddActor(*pGuard, &rGuardClips);
//     auto& rWalk = scene.Add<CKPathFindingCinematicBloc>(&rGuard);
//     auto& rIdle = scene.Add<CKPlayAnimationCinematicBloc>(&rGuard); // for ever
//     auto& rTalk = scene.Add<CKPlaySekensCinematicBloc>();
//     scene.Begin({rWalk});
//     scene.Then(rWalk, {rIdle, rTalk});
//     scene.End(rTalk);
//
// A scene is over when no step is active any more, or when one says so (End). Steps without an end of their own need
// somebody who stops them, or such an end. When an actor's step is over he stands as it has left him: an idle loop
// keeps him alive.

#include "authoring/CKLevelDraft.h"
#include "script/cinematics/CKCinematicGateBase.h"
#include "script/cinematics/CKCinematicScene.h"
#include "script/cinematics/CKCinematicSceneData.h"

#include <functional>
#include <initializer_list>

class SceneDraft
{
public:
    using Node = CKCinematicNodeBase;
    using Nodes = std::initializer_list<std::reference_wrapper<Node>>;

    explicit SceneDraft(CKLevelDraft& a_rLevel);

    // He does nothing of his own meanwhile. His steps name animations by their place in the list.
    CKCinematicSceneData& AddActor(CKHkBase& a_rObject, CAnimationDictionary* a_pAnimations = nullptr);
    template <class Bloc>
    Bloc& Add(CKCinematicSceneData* a_pActor = nullptr)
    {
        Bloc& rBloc = *m_rLevel.New<Bloc>();
        rBloc.m_pActor = a_pActor;
        AddNode(rBloc);
        return rBloc;
    }

    void Begin(Nodes a_First);               // with the scene
    void Then(Node& a_rNode, Nodes a_Next);  // start when it has ended
    void Stop(Node& a_rNode, Nodes a_Ended); // are stopped when it has ended
    Node& WhenAll(Nodes a_Nodes);            // a gate that opens when each of them has ended
    Node& WhenAny(Nodes a_Nodes);            // that opens with the first one
    void End(Node& a_rNode);                 // the scene is over with it

    // Black bars that slide in and out, with a picture of the usual size between them.
    void SlideBars(f32 a_fSeconds = 0.5f);

    CKCinematicScene& m_rScene;

private:
    struct Links
    {
        Node* m_pFrom = nullptr;
        std::vector<Node*> m_apStarts;
        std::vector<Node*> m_apStops;
    };

    void AddNode(Node& a_rNode);
    template <class Gate>
    Node& AddGate(Nodes a_Nodes, u32 a_ui32Needed);
    void Link(Node& a_rNode, std::vector<Node*> Links::*a_pList, Nodes a_Targets);
    void LayOutLinks();
    void AddLetterbox();

    CKLevelDraft& m_rLevel;
    std::vector<Links> m_aLinks;
};
