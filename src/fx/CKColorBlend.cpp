#include "fx/CKColorBlend.h"

static CKColourF ToFloats(CKColour a_Color)
{
    return {f32(a_Color.r), f32(a_Color.g), f32(a_Color.b), f32(a_Color.a)};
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

void CKColorBlend::Advance(f32 a_fSeconds)
{
    const CKColourF target = ToFloats(m_Target);
    const CKColourF way = {target.r - m_Current.r, target.g - m_Current.g, target.b - m_Current.b,
                           target.a - m_Current.a};
    const f32 distance = FastSqrt(way.r * way.r + way.g * way.g + way.b * way.b + way.a * way.a);
    const f32 step = a_fSeconds * m_fSpeed * 255.0f;
    if (distance <= step)
    {
        m_Current = target;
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
