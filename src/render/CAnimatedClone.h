#pragma once

// A clone with a pose of its own. Its skeleton is its instance's.

#include "render/CAnimatedNode.h"
#include "render/CCloneBinding.h"

class CAnimatedClone : public CKClass<CAnimatedClone, CAnimatedNode, 11, 22>
{
public:
    void Unload() override;
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    void SetCloneTag(u16 a_ui16Tag) override { m_Binding.SetTag(a_ui16Tag); }
    u16 GetCloneTag() const override { return m_Binding.GetTag(); }

    void TakeSkeleton(); // the instance's, once there is one

    CCloneBinding m_Binding;
};
