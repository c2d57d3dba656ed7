#pragma once

// Those who walk about in the sample world. The level needs a path graph under them: see PathMap.h.

#include "sample/World.h"
#include "showcase/CKHkShowWalker.h"

// The node walks from where it stands to the first goal, and on.
inline CKHkShowWalker* AddWalker(SampleLevel& a_rLevel, CNode* a_pNode, std::vector<CKVector3> a_avGoals)
{
    auto* pWalker = a_rLevel.AddActor<CKHkShowWalker>();
    pWalker->m_pNode = a_pNode;
    pWalker->m_avGoals = std::move(a_avGoals);
    return pWalker;
}
