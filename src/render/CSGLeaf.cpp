#include "render/CSGLeaf.h"

#include "core/CKClass.h"
#include "core/CKLinks.h"
#include "render/CKGraphic.h"
#include "render/CRenderer.h"
#include "render/CSGBranch.h"

static const CKClassDescriptor<CSGLeaf> s_Descriptor;

CSGLeaf::~CSGLeaf()
{
    LeaveParent();
}

void CSGLeaf::Unload()
{
    LeaveParent();
    Super::Unload();
}

// Neither end of a link outlives the other, whatever goes first.
void CSGLeaf::LeaveParent()
{
    if (!m_pParent)
        return;
    CRenderLock lock;
    m_pParent->RemoveChild(*this);
}

void CSGLeaf::TransferBody(CKBodyIo& a_rIo)
{
    Super::TransferBody(a_rIo);
    a_rIo.Fields(m_pParent, m_ui32Flags, m_ui8BoneIndex, m_pNextSibling);
    if (a_rIo.IsReading())
        m_ui16FrameStamp = 0;
}

// The parent has yet to check its children, and drops it then.
void CSGLeaf::CheckLinks()
{
    if (IsTooDeep<CSGBranch>(m_pParent, &CSGLeaf::m_pParent))
        SetParent(nullptr, k_ui8NoBone);
}

void CSGLeaf::AfterLoad(CKLoadContext a_eContext)
{
    // Where a bone stands, only the animated parent knows.
    if (!m_pParent || m_ui8BoneIndex != k_ui8NoBone)
        return;
    CRenderLock lock;
    m_pParent->m_Frame.AddChild(m_Frame);
}

bool CSGLeaf::IsInPicture() const
{
    return m_ui16FrameStamp == CKGraphic::GetFrameStamp();
}

i32 CSGLeaf::GetSectorNumber() const
{
    return m_pParent ? m_pParent->GetSectorNumber() : k_i32NoSector;
}

void CSGLeaf::Stamp()
{
    m_ui16FrameStamp = CKGraphic::GetFrameStamp();
}

void CSGLeaf::QueueForRender(const CRenderView& a_rView)
{
    if (!IsHidden())
        Stamp();
}

void CSGLeaf::UpdateWorldMatrix()
{
    // A bone moves without a mark.
    if (m_ui8BoneIndex == k_ui8NoBone && !m_Frame.IsTreeDirty())
        return;
    if (m_pParent)
        m_pParent->UpdateChildWorldMatrix(*this);
    else
        ComputeWorldMatrix();
}

bool CSGLeaf::RefreshWorldMatrix(bool a_bForce)
{
    if (!a_bForce && !m_Frame.IsDirty())
        return false;
    ComputeWorldMatrix();
    return true;
}

void CSGLeaf::ComputeWorldMatrix()
{
    const CKMatrix& rModelling = m_Frame.m_Modelling;
    if (!m_pParent)
        m_Frame.m_World = rModelling;
    else if (m_ui8BoneIndex == k_ui8NoBone)
        MultiplyMatrices(m_Frame.m_World, rModelling, m_pParent->GetWorldMatrix());
    else
        MultiplyMatrices(m_Frame.m_World, rModelling, m_pParent->GetBoneWorldMatrix(m_ui8BoneIndex));
    m_Frame.m_bObjectsDirty = true;
}

void CSGLeaf::SetParent(CSGBranch* a_pParent, u8 a_ui8Bone)
{
    m_pParent = a_pParent;
    m_ui8BoneIndex = a_pParent ? a_ui8Bone : k_ui8NoBone;
}
