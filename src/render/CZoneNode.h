#pragma once

// A part of the scene that is only there while the camera is in one of its zones.

#include "render/CNode.h"

#include <vector>

class CMultiGeometryBasic;

class CZoneNode : public CKClass<CZoneNode, CNode, 11, 34>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void RegisterForSave(CKLoadContext a_eSave) override;
    // Hides or shows the node, whoever did so before; with k_RulesBackground, its sector's background as well.
    void QueueForRender(const CRenderView& a_rView) override;

    bool HoldsCamera() const;
    bool IsOutsideAllZones(const CKVector3& a_vPoint) const;

    std::vector<CMultiGeometryBasic*> m_ZoneVolumes;

private:
    void RuleBackground() const;
};
