#pragma once

// Mixes what two controllers show.

#include "render/CAnimControllerBase.h"

class CKBlenderController : public CKClass<CKBlenderController, CAnimControllerBase, 13, 53>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void CheckLinks() override;
    void RegisterForSave(CKLoadContext a_eSave) override;

    void Reset() override;
    void UpdateTime() override;
    const CKSphere* GetBoundingSphere() override;
    CAnimControllerBase* GetActiveController() override;
    CAnimControllerBase* GetChild(u32 a_ui32Index) const { return a_ui32Index == 0 ? m_pChildA : m_pChildB; }

    CAnimControllerBase* m_pChildA = nullptr;
    CAnimControllerBase* m_pChildB = nullptr;
    f32 m_fBlend = 0.0f; // 0 shows child A, 1 child B

protected:
    CAnimPose ComputePose() override;
    void UpdateFlags() override;

private:
    bool Shows(u32 a_ui32Child) const;
    CAnimPose PassOn(const CAnimPose& a_rPose);
};
