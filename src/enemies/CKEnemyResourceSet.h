#pragma once

// What one enemy looks and sounds like. Nothing of it can be shared with another one: nodes and sounds go with him.

#include "core/CKBaseObject.h"

#include <vector>

class CAnimatedNode;
class CAnimationDictionary;
class CKSoundList;
class CNode;
class CSGHotSpot;

class CKEnemyResourceSet : public CKClass<CKEnemyResourceSet, CKBaseObject, 12, 604>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Unload() override;

    std::vector<CAnimatedNode*> m_apModels;
    std::vector<CAnimationDictionary*> m_apClips; // of each model
    std::vector<CNode*> m_apNodes;                // what he wears and holds
    std::vector<CSGHotSpot*> m_apHotSpots;
    CKSoundList* m_pSounds = nullptr;
};
