#pragma once

// A path graph to build on, with the services that agents ask.

#include "authoring/PathMap.h"
#include "tests/support/EngineBox.h"
#include "world/CKSrvAvoidance.h"

class PathBox
{
public:
    static constexpr CKPFPassability k_Agent = {
        CKPFPassability::k_Kinds | CKPFPassability::k_Moves | CKPFPassability::k_AvoidsBlocked, 0.4f};

    PathBox() { Pages().m_pSrvPathFinding = &m_rGraph; }
    ~PathBox() { Pages().m_pSrvPathFinding = m_pEnginesGraph; }

    CKPFPosition Locate(const CKVector3& a_vPoint) const
    {
        CKPFPosition position = {a_vPoint};
        m_rGraph.LocateNode(position);
        return position;
    }

    EngineBox m_Engine;
    CKSrvPathFinding* const m_pEnginesGraph = Pages().m_pSrvPathFinding;
    CKLevelDraft m_Level;
    CKSrvPathFinding& m_rGraph = *m_Level.GetService<CKSrvPathFinding>();
    PathMap m_Map{m_Level};
};
