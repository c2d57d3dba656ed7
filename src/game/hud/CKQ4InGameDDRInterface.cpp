#include "game/hud/CKQ4InGameDDRInterface.h"

#include "core/CKClass.h"

static const CKClassDescriptor<CKQ4InGameDDRLeftInterface> s_Left;
static const CKClassDescriptor<CKQ4InGameDDRRightInterface> s_Right;

CKQ4InGameDDRLeftInterface::CKQ4InGameDDRLeftInterface()
    : CKClass({.m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount,
               .m_ui32InMessages = 8,
               .m_aui32Markers = {4, 4}})
{
}

CKQ4InGameDDRRightInterface::CKQ4InGameDDRRightInterface()
    : CKClass({.m_ui32BoundObjects = k_BoundCount,
               .m_ui32OutMessages = k_OutCount,
               .m_ui32InMessages = 7,
               .m_aui32Markers = {4, 4}})
{
}

void CKQ4InGameDDRInterface::Start(CKBaseObject&) {}

void CKQ4InGameDDRInterface::Stop() {}

void CKQ4InGameDDRInterface::SetTempo(f32) {}

bool CKQ4InGameDDRInterface::SpawnArrow(u8)
{
    return false;
}

void CKQ4InGameDDRInterface::DropOldestArrow() {}

void CKQ4InGameDDRInterface::MarkMiss() {}

void CKQ4InGameDDRInterface::ShowRating(const CKLocText*) {}

void CKQ4InGameDDRInterface::SetScore(u32) {}

void CKQ4InGameDDRInterface::SetArrowsHidden(bool) {}

u8 CKQ4InGameDDRInterface::GetOldestArrowDirection() const
{
    return 0;
}

f32 CKQ4InGameDDRInterface::GetOldestArrowTime() const
{
    return -1.0f;
}
