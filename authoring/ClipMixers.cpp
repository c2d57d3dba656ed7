#include "authoring/ClipMixers.h"

#include "render/CAnimatedNode.h"
#include "render/CKAnmKeyFrameController.h"
#include "render/CKBlenderController.h"

CKBlenderController& AddMixer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rFigure, CAnimControllerBase& a_rA,
                              CAnimControllerBase& a_rB)
{
    CKBlenderController& rMixer = *a_rLevel.New<CKBlenderController>();
    rMixer.m_pOwner = &a_rFigure;
    rMixer.m_ui8NodeCount = static_cast<u8>(a_rFigure.m_pHierarchy->GetNodeCount());
    rMixer.m_aNodeMask = a_rA.m_aNodeMask | a_rB.m_aNodeMask;
    rMixer.m_pChildA = &a_rA;
    rMixer.m_pChildB = &a_rB;
    a_rA.m_pNext = a_rB.m_pNext = &rMixer;
    return rMixer;
}

CKBlenderController& AddClipMixer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rFigure, const CNodeMask& a_rBones)
{
    std::array<CKAnmKeyFrameController*, 2> apPlayers;
    for (CKAnmKeyFrameController*& rpPlayer : apPlayers)
    {
        rpPlayer = a_rLevel.New<CKAnmKeyFrameController>();
        rpPlayer->m_pOwner = &a_rFigure;
        rpPlayer->m_ui8NodeCount = static_cast<u8>(a_rFigure.m_pHierarchy->GetNodeCount());
        rpPlayer->m_aNodeMask = a_rBones;
    }
    return AddMixer(a_rLevel, a_rFigure, *apPlayers[0], *apPlayers[1]);
}
