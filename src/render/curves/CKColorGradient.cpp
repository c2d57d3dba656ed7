#include "render/curves/CKColorGradient.h"

#include <algorithm>

void CKColorGradient::TransferBody(CKBodyIo& a_rIo)
{
    u32 ui32Version = 1;
    a_rIo.Fields(ui32Version);
    if (ui32Version != 0)
        a_rIo.Counted<u32>(m_aKeys);
}

CKColour CKColorGradient::Evaluate(f32 a_fTime) const
{
    if (m_aKeys.empty())
        return {0, 0, 0, 255};
    const auto next = std::ranges::find_if(m_aKeys, [=](const Key& a_rKey) { return a_rKey.m_fTime >= a_fTime; });
    if (next == m_aKeys.end())
        return m_aKeys.back().m_Color;
    if (next == m_aKeys.begin())
        return next->m_Color;
    const Key& rBefore = next[-1];
    const f32 share = (a_fTime - rBefore.m_fTime) / (next->m_fTime - rBefore.m_fTime);
    if (!(share < 1.0f)) // also when a key's time is no number
        return next->m_Color;
    CKColour colour;
    for (u8 CKColour::*pChannel : {&CKColour::r, &CKColour::g, &CKColour::b, &CKColour::a})
        colour.*pChannel = u8(std::lerp(f32(rBefore.m_Color.*pChannel), f32(next->m_Color.*pChannel), share));
    return colour;
}
