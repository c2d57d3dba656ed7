#pragma once

// Many copies of one model, for the sample data and the tests: clones, and the nodes of spawn pools.

#include "authoring/CKLevelDraft.h"
#include "core/CKShapes.h"
#include "platform/gfx/Clip.h"
#include "platform/gfx/Hierarchy.h"
#include "platform/gfx/Mesh.h"

#include <span>

class CAnimatedNode;
class CAnimationDictionary;
class CCloneManager;
class CGeometry;
class CKAnmKeyFrameController;
class CKBlenderController;
class CKSpawnPool;
class CNode;
class CSGBranch;
struct CSpawnBinding;

// What clones share.
struct CloneModel
{
    std::vector<u16> m_aui16Elements = {};
    CKSphere m_Sphere = {};
    std::vector<gfx::Hierarchy::Node> m_aBones = {}; // of animated ones
    u32 m_ui32Value = 0;                             // CCloneBinding's: whether they give way to what the camera shows
};

CCloneManager& GetCloneManager(CKLevelDraft& a_rLevel);

void AddCloneElement(CKLevelDraft& a_rLevel, CloneModel& a_rModel, gfx::Ref<gfx::Mesh> a_pMesh);

void AddClone(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CloneModel& a_rModel, CNode& a_rClone,
              const CKVector3& a_vPlace);
// A CClone or a CAnimatedClone.
template <class Clone>
Clone* AddClone(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, const CloneModel& a_rModel, const CKVector3& a_vPlace)
{
    auto* pClone = a_rLevel.New<Clone>();
    AddClone(a_rLevel, a_rParent, a_rModel, *pClone, a_vPlace);
    return pClone;
}

// Answers the numbers by which nodes name them.
std::vector<u32> AddClips(CKLevelDraft& a_rLevel, std::span<gfx::Clip> a_aClips);
u32 AddLoneClip(CKLevelDraft& a_rLevel, gfx::Clip a_Clip);
CAnimationDictionary* AddDictionary(CKLevelDraft& a_rLevel, std::vector<gfx::Clip> a_aClips, u32 a_ui32Columns = 1);

CKAnmKeyFrameController* NewClipPlayer(CKLevelDraft& a_rLevel, std::size_t a_BoneCount);

// A node with a skeleton plays one clip at a time.
void ConnectPlayer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rNode);

// The node plays the clip by itself, over and over.
void PlayForEver(CAnimatedNode& a_rNode, CKAnmKeyFrameController* a_pController, u32 a_ui32Clip);

// Lets a node with a skeleton fade from clip to clip: two controllers play, the blender mixes them.
void ConnectBlender(CAnimatedNode& a_rNode, CKBlenderController& a_rBlender, CKAnmKeyFrameController& a_rA,
                    CKAnmKeyFrameController& a_rB);

// With one variant, for copies that are always loaded. They fade between the two distances, and stand still.
CKSpawnPool* AddSpawnPool(CKLevelDraft& a_rLevel, f32 a_fFadeDistance, f32 a_fMaxDistance);

// The pool's copies bow forwards and backwards once in the period: when they are touched, or all the time.
void AddSway(CKLevelDraft& a_rLevel, CKSpawnPool& a_rPool, f32 a_fDegrees, f32 a_fPeriod, bool a_bContinuous,
             u32 a_ui32Slots);

void AddSpawnNode(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, CKSpawnPool& a_rPool, CGeometry& a_rModel,
                  CNode& a_rNode, CSpawnBinding& a_rBinding, const CKVector3& a_vPlace);
// A CSpawnNode or a CSpawnAnimatedNode that shows the model's mesh. Its parent stands at the world's origin.
template <class Node>
Node* AddSpawnNode(CKLevelDraft& a_rLevel, CSGBranch& a_rParent, CKSpawnPool& a_rPool, CGeometry& a_rModel,
                   const CKVector3& a_vPlace)
{
    auto* pNode = a_rLevel.New<Node>();
    AddSpawnNode(a_rLevel, a_rParent, a_rPool, a_rModel, *pNode, pNode->m_Binding, a_vPlace);
    return pNode;
}
