#include "render/curves/CKColorBlend.h"

static CKColourF ToFloats(CKColour a_Color)
{
    return {f32(a_Color.r), f32(a_Color.g), f32(a_Color.b), f32(a_Color.a)};
}

static f32 GetLength(const CKColourF& a_rWay)
{
    return FastSqrt(a_rWay.r * a_rWay.r + a_rWay.g * a_rWay.g + a_rWay.b * a_rWay.b + a_rWay.a * a_rWay.a);
}

void CKColorBlend::SetNow(CKColour a_Color)
{
    m_Target = a_Color;
    m_Current = ToFloats(a_Color);
}

void CKColorBlend::SetAlphaNow(u8 a_ui8Alpha)
{
    m_Current.a = f32(a_ui8Alpha);
}

void CKColorBlend::ArriveWithin(CKColour a_Target, f32 a_fSeconds)
{
    m_Target = a_Target;
    m_fSpeed = GetLength(GetWay()) / (a_fSeconds * 255.0f);
}

CKColourF CKColorBlend::GetWay() const
{
    const CKColourF target = ToFloats(m_Target);
    return {target.r - m_Current.r, target.g - m_Current.g, target.b - m_Current.b, target.a - m_Current.a};
}

void CKColorBlend::Advance(f32 a_fSeconds)
{
    const CKColourF way = GetWay();
    const f32 distance = GetLength(way);
    const f32 step = a_fSeconds * m_fSpeed * 255.0f;
    if (distance <= step)
    {
        m_Current = ToFloats(m_Target);
        return;
    }
    const f32 share = step / distance;
    m_Current = {m_Current.r + way.r * share, m_Current.g + way.g * share, m_Current.b + way.b * share,
                 m_Current.a + way.a * share};
}

CKColour CKColorBlend::GetColor() const
{
    return {u8(m_Current.r), u8(m_Current.g), u8(m_Current.b), u8(m_Current.a)};
}
