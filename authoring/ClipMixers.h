#pragma once

// What a figure needs to show several clips at once.

#include "authoring/CKLevelDraft.h"
#include "render/CNodeMask.h"

class CAnimatedNode;
class CAnimControllerBase;
class CKBlenderController;

// It shows the first one until somebody says otherwise.
CKBlenderController& AddMixer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rFigure, CAnimControllerBase& a_rA,
                              CAnimControllerBase& a_rB);
// Of two players of clips, for these bones.
CKBlenderController& AddClipMixer(CKLevelDraft& a_rLevel, CAnimatedNode& a_rFigure, const CNodeMask& a_rBones);
