#pragma once

// One of many copies of a model. It only finds out whether it can be seen; the clone manager draws them all together.

#include "render/CCloneBinding.h"
#include "render/CNode.h"

class CClone : public CKClass<CClone, CNode, 11, 12>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void AfterLoad(CKLoadContext a_eContext) override;
    void QueueForRender(const CRenderView& a_rView) override;

    void SetCloneTag(u16 a_ui16Tag) override { m_Binding.SetTag(a_ui16Tag); }
    u16 GetCloneTag() const override { return m_Binding.GetTag(); }

    CCloneBinding m_Binding;
};
