#include "platform/gfx/Movie.h"

namespace gfx
{

Movie::Object& Movie::Object::AddChild(std::string a_sName)
{
    Object& rChild = m_aChildren.emplace_back();
    rChild.m_sName = std::move(a_sName);
    rChild.m_pParent = this;
    return rChild;
}

void Movie::Start() {}
void Movie::Press(i32 a_i32Button) {}
void Movie::Advance(f32 a_fSeconds) {}
void Movie::Draw() const {}

i32 Movie::FindClip(std::string_view a_sName) const
{
    return -1;
}

i32 Movie::FindButton(std::string_view a_sName) const
{
    return -1;
}

i32 Movie::FindCall(std::string_view a_sName) const
{
    return -1;
}

bool Movie::IsShown(const Object& a_rObject)
{
    return false;
}

CKVector2 Movie::GetPlace(const Object& a_rObject)
{
    return {};
}

CKVector2 Movie::GetScale(const Object& a_rObject)
{
    return {1.0f, 1.0f};
}

} // namespace gfx
