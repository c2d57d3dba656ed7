#include "authoring/MovieClip.h"

using gfx::Movie;

namespace
{
constexpr f32 k_fMoveTime = 0.3f;
constexpr f32 k_fSmall = 0.7f; // of a hidden clip
} // namespace

// Names tell clips apart: elements refer to them.
Clip Clip::AddClip(CKVector2 a_vPlace, Begin a_eBegin)
{
    Movie::Object& rObject = m_pObject->AddChild(GetName() + "/" + std::to_string(m_pObject->m_aChildren.size()));
    rObject.m_Start.m_vPlace = a_vPlace;
    if (a_eBegin == Hidden)
    {
        rObject.m_Start.m_vScale = {k_fSmall, k_fSmall};
        rObject.m_Start.m_Colour.a = 0;
    }
    return Clip(rObject);
}

Clip Clip::AddPicture(CKVector2 a_vPlace, CKVector2 a_vSize, gfx::Ref<gfx::Texture> a_pTexture, CKColour a_Colour)
{
    Clip picture = AddClip(a_vPlace);
    Movie::Object& rObject = picture.GetObject();
    rObject.m_Start.m_vScale = a_vSize;
    rObject.m_Picture.emplace(gfx::Movie::Picture()).m_Brush.m_pTexture = std::move(a_pTexture);
    rObject.m_Picture->m_Brush.SetColour(a_Colour);
    return picture;
}

Clip::Text Clip::AddText(std::string a_sName, CKVector2 a_vPlace, f32 a_fHeight, f32 a_fWidth, CKColour a_Colour,
                         const char* a_szFont)
{
    Movie::Object& rObject = m_pObject->AddChild(std::move(a_sName));
    rObject.m_Start.m_vPlace = a_vPlace - CKVector2{a_fWidth, a_fHeight} * 0.5f;
    rObject.m_Text = {.m_sFont = a_szFont,
                      .m_fHeight = a_fHeight,
                      .m_fWidth = a_fWidth,
                      .m_eJustify = Movie::Justify::Centre,
                      .m_Colour = a_Colour,
                      .m_sText = {}};
    return {rObject};
}

Movie::Pose Clip::GetShownPose() const
{
    Movie::Pose pose = m_pObject->m_Start;
    if (pose.m_Colour.a != 0)
        return pose;
    pose.m_vScale = {1.0f, 1.0f};
    pose.m_Colour.a = 255;
    return pose;
}

Clip::Button Clip::Show(std::string a_sName, std::string a_sCall)
{
    return On(std::move(a_sName), {{k_fMoveTime, GetShownPose()}}, {{k_fMoveTime, std::move(a_sCall)}});
}

Clip::Button Clip::Hide(std::string a_sName, CKVector2 a_vMove, std::string a_sCall)
{
    Movie::Pose pose = GetShownPose();
    pose.m_vPlace = pose.m_vPlace + a_vMove;
    pose.m_vScale = {k_fSmall, k_fSmall};
    pose.m_Colour.a = 0;
    return On(std::move(a_sName), {{k_fMoveTime, pose}}, {{k_fMoveTime, std::move(a_sCall)}});
}

// The clip's own scale is free for it when what comes and goes is a clip around.
Clip::Button Clip::Pulse(std::string a_sName, f32 a_fLargest)
{
    Movie::Pose large = GetShownPose();
    large.m_vScale = large.m_vScale * a_fLargest;
    return On(std::move(a_sName), {{0.08f, large}, {k_fMoveTime, GetShownPose()}});
}

Clip::Button Clip::On(std::string a_sName, std::vector<Movie::Key> a_aKeys, std::vector<Movie::Call> a_aCalls)
{
    std::erase_if(a_aCalls, [](const Movie::Call& a_rCall) { return a_rCall.m_sName.empty(); });
    m_pObject->m_aScenes.push_back({a_sName, false, std::move(a_aKeys), std::move(a_aCalls)});
    return {std::move(a_sName)};
}

Plate::Plate(Clip a_Parent, gfx::Ref<gfx::Texture> a_pTexture, f32 a_fBorder, f32 a_fHeight) : m_fHeight(a_fHeight)
{
    const f32 cuts[] = {0.0f, a_fBorder, 1.0f - a_fBorder, 1.0f};
    for (u32 row = 0; row < 3; ++row)
        for (u32 column = 0; column < 3; ++column)
        {
            Clip part = a_Parent.AddPicture({}, {}, a_pTexture);
            part.GetObject().m_Picture->m_Brush.m_aUvs =
                gfx::GetCorners({cuts[column], cuts[row], cuts[column + 1], cuts[row + 1]});
            m_aParts.push_back(part);
        }
}

void Plate::SetPlace(CKVector2 a_vPlace, CKVector2 a_vSize)
{
    const CKVector2 vInner = a_vSize - CKVector2{m_fHeight, m_fHeight} * 2.0f;
    const CKVector2 vShift = (a_vSize - CKVector2{m_fHeight, m_fHeight}) * 0.5f;
    for (u32 i = 0; i < m_aParts.size(); ++i)
    {
        const i32 column = i32(i % 3) - 1;
        const i32 row = 1 - i32(i / 3);
        Movie::Pose& rPose = m_aParts[i].GetObject().m_Start;
        rPose.m_vPlace = a_vPlace + CKVector2{vShift.x * f32(column), vShift.y * f32(row)};
        rPose.m_vScale = {column == 0 ? vInner.x : m_fHeight, row == 0 ? vInner.y : m_fHeight};
    }
}
