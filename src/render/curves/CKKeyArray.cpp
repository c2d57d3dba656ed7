#include "render/curves/CKKeyArray.h"

#include <algorithm>
#include <cmath>

void CKKeyArray::TransferBody(CKBodyIo& a_rIo)
{
    a_rIo.Unused<u32>();
    a_rIo.Counted<u32>(m_aKeys);
}

f32 CKKeyArray::Evaluate(f32 a_fTime) const
{
    if (m_aKeys.empty())
        return 0.0f;
    const auto next =
        std::find_if(m_aKeys.begin(), m_aKeys.end(), [=](const Key& a_rKey) { return a_rKey.m_fTime >= a_fTime; });
    if (next == m_aKeys.begin())
        return next->m_fValue;
    const Key& rBefore = next[-1];
    if (next == m_aKeys.end())
        return rBefore.m_fValue;
    return std::lerp(rBefore.m_fValue, next->m_fValue, (a_fTime - rBefore.m_fTime) / (next->m_fTime - rBefore.m_fTime));
}

f32 CKKeyArray::EvaluateWithin(f32 a_fTime) const
{
    return !m_aKeys.empty() && a_fTime < m_aKeys.front().m_fTime ? m_aKeys.back().m_fValue : Evaluate(a_fTime);
}
