#pragma once

// Finds the shortest way over the open cells of the whole graph, by A*. It keeps its memory from search to search.

#include "world/CKPFCellGrid.h"

#include <optional>
#include <vector>

class CKPFGraphTransition;
class CKSrvPathFinding;

// A cell of the graph.
struct CKPFPlace
{
    bool operator==(const CKPFPlace&) const = default;

    u16 m_ui16Node = CKPFPosition::k_ui16NoNode;
    CKPFCell m_Cell = {};
};

struct CKPFStep : CKPFPlace
{
    const CKPFGraphTransition* m_pTransition = nullptr; // that leads here from the step before
};

// Cell by cell, both ends included.
using CKPFPath = std::vector<CKPFStep>;

class CKPFSearch
{
public:
    explicit CKPFSearch(const CKSrvPathFinding& a_rGraph) : m_rGraph(a_rGraph) {}

    // Ends that are blocked move to their node's closest free cell. Without a way the path is empty.
    bool Find(const CKPFPosition& a_rFrom, const CKPFPosition& a_rTo, const CKPFPassability& a_rAgent,
              CKPFPath& a_rPath);

private:
    static constexpr u32 k_ui32None = 0xFFFFFFFF;

    struct Visit
    {
        CKPFStep m_Step;
        u32 m_ui32From = k_ui32None; // the visit before
        f32 m_fCost = 0.0f;          // from the start
    };
    struct Candidate
    {
        bool operator<(const Candidate& a_rOther) const { return m_fEstimate > a_rOther.m_fEstimate; }

        f32 m_fEstimate = 0.0f; // of the whole way through it
        u32 m_ui32Visit = 0;
    };

    void Begin();
    std::optional<CKPFPlace> FindEnd(const CKPFPosition& a_rPosition) const;
    u32& GetBestVisit(const CKPFPlace& a_rPlace);
    void Reach(const CKPFStep& a_rStep, u32 a_ui32From, f32 a_fLength);
    void VisitNeighbours(u32 a_ui32Visit);
    void Cross(u32 a_ui32Visit, const CKPFGraphTransition& a_rTransition);

    const CKSrvPathFinding& m_rGraph;
    CKPFPassability m_Agent;
    CKVector3 m_vGoal;
    std::size_t m_LandingsTried = 0;
    std::vector<u32> m_aui32FirstCells; // of each node, in the next list; none for a node that is shut
    std::vector<u32> m_aui32BestVisits; // of each cell
    std::vector<const CKPFGraphTransition*> m_apTransitions; // that the agent can take
    std::vector<Visit> m_aVisits;
    std::vector<Candidate> m_aCandidates; // a heap
};
