#include "platform/gfx/Movie.h"

#include "platform/gfx/Font.h"

#include <algorithm>
#include <cmath>

namespace gfx
{

namespace
{

constexpr i32 k_i32Absent = -1;

// The object and all below it, parents first.
template <class Object, class Function>
void ForEach(Object& a_rObject, const Function& a_Function)
{
    a_Function(a_rObject);
    for (auto& rChild : a_rObject.m_aChildren)
        ForEach(rChild, a_Function);
}

// The number of a name is that of the first place where it stands, as the function lists them.
template <class List>
i32 FindNumber(std::string_view a_sName, const List& a_List)
{
    i32 found = k_i32Absent;
    i32 number = 0;
    a_List(
        [&](const std::string& a_sOther)
        {
            if (found == k_i32Absent && a_sOther == a_sName)
                found = number;
            ++number;
        });
    return a_sName.empty() ? k_i32Absent : found;
}

template <class Function>
void ListButtons(const Movie& a_rMovie, const Function& a_Function)
{
    ForEach(a_rMovie.m_Stage,
            [&](const Movie::Object& a_rObject)
            {
                for (const Movie::Scene& rScene : a_rObject.m_aScenes)
                    a_Function(rScene.m_sButton);
            });
}

CKVector2 Blend(const CKVector2& a_vA, const CKVector2& a_vB, f32 a_fB)
{
    return a_vA * (1.0f - a_fB) + a_vB * a_fB;
}

Movie::Pose Blend(const Movie::Pose& a_rA, const Movie::Pose& a_rB, f32 a_fB)
{
    const auto mix = [a_fB](u8 a_ui8A, u8 a_ui8B)
    { return u8(std::lround(std::lerp(f32(a_ui8A), f32(a_ui8B), a_fB))); };
    const CKColour a = a_rA.m_Colour;
    const CKColour b = a_rB.m_Colour;
    return {Blend(a_rA.m_vPlace, a_rB.m_vPlace, a_fB),
            Blend(a_rA.m_vScale, a_rB.m_vScale, a_fB),
            std::lerp(a_rA.m_fDegrees, a_rB.m_fDegrees, a_fB),
            {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), mix(a.a, b.a)}};
}

f32 GetDuration(const Movie::Scene& a_rScene)
{
    return std::max(a_rScene.m_aKeys.empty() ? 0.0f : a_rScene.m_aKeys.back().m_fTime,
                    a_rScene.m_aCalls.empty() ? 0.0f : a_rScene.m_aCalls.back().m_fTime);
}

Movie::Pose GetPose(const Movie::Scene& a_rScene, const Movie::Pose& a_rFrom, f32 a_fTime)
{
    const Movie::Pose* pBefore = &a_rFrom;
    f32 begin = 0.0f;
    for (const Movie::Key& rKey : a_rScene.m_aKeys)
    {
        if (a_fTime < rKey.m_fTime)
        {
            f32 part = (a_fTime - begin) / (rKey.m_fTime - begin);
            if (!a_rScene.m_bRepeat)
                part *= part * (3.0f - 2.0f * part);
            return Blend(*pBefore, rKey.m_Pose, part);
        }
        pBefore = &rKey.m_Pose;
        begin = rKey.m_fTime;
    }
    return *pBefore;
}

CKColour Multiply(CKColour a_A, CKColour a_B)
{
    const auto multiply = [](u8 a_ui8A, u8 a_ui8B) { return u8((u32(a_ui8A) * a_ui8B + 127) / 255); };
    return {multiply(a_A.r, a_B.r), multiply(a_A.g, a_B.g), multiply(a_A.b, a_B.b), multiply(a_A.a, a_B.a)};
}

void DrawPicture(const Movie::Picture& a_rPicture, CKColour a_Colour)
{
    Canvas::Piece piece = {-0.5f, -0.5f, 0.5f, 0.5f, a_rPicture.m_Brush.m_aUvs, a_rPicture.m_Brush.m_aColours};
    for (CKColour& rColour : piece.m_aColours)
        rColour = Multiply(rColour, a_Colour);
    const ScopedState states;
    GetState().m_eSource = a_rPicture.m_eSource;
    GetState().m_eDestination = a_rPicture.m_eDestination;
    GetCanvas().Fill({&piece, 1}, a_rPicture.m_Brush.m_pTexture.Get());
}

void DrawText(const Movie::Text& a_rText, CKColour a_Colour)
{
    const Font* pFont = FindFont(a_rText.m_sFont);
    if (!pFont || a_rText.m_sText.empty())
        return;
    f32 width = pFont->GetWidth(a_rText.m_sText, a_rText.m_fHeight);
    const f32 part = width > a_rText.m_fWidth ? a_rText.m_fWidth / width : 1.0f;
    width *= part;
    const f32 free = a_rText.m_fWidth - width;
    const f32 shares[] = {0.0f, 0.5f, 1.0f}; // by Justify
    const Font::Line line = {a_rText.m_sText,
                             {free * shares[u32(a_rText.m_eJustify)], a_rText.m_fHeight * (1.0f - part) * 0.5f},
                             Multiply(a_rText.m_Colour, a_Colour)};
    pFont->Draw({&line, 1}, a_rText.m_fHeight * part);
}

void DrawObject(const Movie::Object& a_rObject, CKColour a_Colour)
{
    const Movie::Pose& rPose = a_rObject.m_Shown;
    const CKColour colour = Multiply(a_Colour, rPose.m_Colour);
    if (colour.a == 0)
        return;
    Canvas& rCanvas = GetCanvas();
    rCanvas.Push();
    rCanvas.Translate(rPose.m_vPlace.x, rPose.m_vPlace.y);
    rCanvas.Rotate(rPose.m_fDegrees);
    rCanvas.Scale(rPose.m_vScale.x, rPose.m_vScale.y);
    if (a_rObject.m_Picture)
        DrawPicture(*a_rObject.m_Picture, colour);
    if (a_rObject.m_Text)
        DrawText(*a_rObject.m_Text, colour);
    for (const Movie::Object& rChild : a_rObject.m_aChildren)
        DrawObject(rChild, colour);
    rCanvas.Pop();
}

} // namespace

Movie::Object& Movie::Object::AddChild(std::string a_sName)
{
    Object& rChild = m_aChildren.emplace_back();
    rChild.m_sName = std::move(a_sName);
    rChild.m_pParent = this;
    return rChild;
}

void Movie::Object::Play(std::size_t a_Scene)
{
    m_Scene = a_Scene;
    m_fTime = 0.0f;
    m_NextCall = 0;
    m_From = m_Shown;
}

void Movie::Object::Advance(f32 a_fSeconds, const Movie& a_rMovie)
{
    if (!m_Scene)
        return;
    const Scene& rScene = m_aScenes[*m_Scene];
    const auto fireCalls = [&]
    {
        for (; m_NextCall < rScene.m_aCalls.size() && rScene.m_aCalls[m_NextCall].m_fTime <= m_fTime; ++m_NextCall)
            if (a_rMovie.m_fnCall)
                a_rMovie.m_fnCall(a_rMovie.FindCall(rScene.m_aCalls[m_NextCall].m_sName));
    };
    const f32 duration = GetDuration(rScene);
    m_fTime += a_fSeconds;
    fireCalls();
    const bool over = m_fTime >= duration;
    if (over && rScene.m_bRepeat && duration > 0.0f)
    {
        m_From = GetPose(rScene, m_From, duration);
        m_fTime = std::fmod(m_fTime, duration);
        m_NextCall = 0;
        fireCalls();
    }
    else if (over)
        m_Scene.reset();
    m_Shown = GetPose(rScene, m_From, m_fTime);
}

void Movie::Start()
{
    ForEach(m_Stage,
            [](Object& a_rObject)
            {
                a_rObject.m_Shown = a_rObject.m_Start;
                a_rObject.m_Scene.reset();
                for (std::size_t i = 0; i < a_rObject.m_aScenes.size() && !a_rObject.m_Scene; ++i)
                    if (a_rObject.m_aScenes[i].m_sButton.empty())
                        a_rObject.Play(i);
            });
}

void Movie::Press(i32 a_i32Button)
{
    const std::string* pName = nullptr;
    i32 number = 0;
    ListButtons(*this,
                [&](const std::string& a_sName)
                {
                    if (number++ == a_i32Button)
                        pName = &a_sName;
                });
    if (!pName || pName->empty())
        return;
    ForEach(m_Stage,
            [pName](Object& a_rObject)
            {
                const auto scene = std::ranges::find(a_rObject.m_aScenes, *pName, &Scene::m_sButton);
                const std::size_t index = std::size_t(scene - a_rObject.m_aScenes.begin());
                if (scene != a_rObject.m_aScenes.end() && a_rObject.m_Scene != index)
                    a_rObject.Play(index);
            });
}

void Movie::Advance(f32 a_fSeconds)
{
    ForEach(m_Stage, [&](Object& a_rObject) { a_rObject.Advance(a_fSeconds, *this); });
}

void Movie::Draw() const
{
    if (m_bVisible)
        DrawObject(m_Stage, {255, 255, 255, 255});
}

i32 Movie::FindButton(std::string_view a_sName) const
{
    return FindNumber(a_sName, [this](const auto& a_Function) { ListButtons(*this, a_Function); });
}

i32 Movie::FindCall(std::string_view a_sName) const
{
    const auto list = [this](const auto& a_Function)
    {
        ForEach(m_Stage,
                [&](const Object& a_rObject)
                {
                    for (const Scene& rScene : a_rObject.m_aScenes)
                        for (const Call& rCall : rScene.m_aCalls)
                            a_Function(rCall.m_sName);
                });
    };
    return FindNumber(a_sName, list);
}

Movie::Object* Movie::FindObject(std::string_view a_sName)
{
    Object* pFound = nullptr;
    ForEach(m_Stage,
            [&](Object& a_rObject)
            {
                if (!pFound && a_rObject.m_sName == a_sName)
                    pFound = &a_rObject;
            });
    return pFound;
}

bool Movie::IsShown(const Object& a_rObject)
{
    return a_rObject.m_Shown.m_Colour.a != 0 && (!a_rObject.m_pParent || IsShown(*a_rObject.m_pParent));
}

CKVector2 Movie::GetPlace(const Object& a_rObject)
{
    CKVector2 vPlace;
    for (const Object* pObject = &a_rObject; pObject; pObject = pObject->m_pParent)
    {
        const Pose& rPose = pObject->m_Shown;
        const f32 radians = rPose.m_fDegrees * k_fDegreesToRadians;
        const f32 c = std::cos(radians);
        const f32 s = std::sin(radians);
        const CKVector2 v = {vPlace.x * rPose.m_vScale.x, vPlace.y * rPose.m_vScale.y};
        vPlace = CKVector2{v.x * c - v.y * s, v.x * s + v.y * c} + rPose.m_vPlace;
    }
    return vPlace;
}

CKColour Movie::GetColour(const Object& a_rObject)
{
    CKColour colour = a_rObject.m_Text ? a_rObject.m_Text->m_Colour : CKColour{255, 255, 255, 255};
    for (const Object* pObject = &a_rObject; pObject; pObject = pObject->m_pParent)
        colour = Multiply(colour, pObject->m_Shown.m_Colour);
    return colour;
}

CKVector2 Movie::GetScale(const Object& a_rObject)
{
    CKVector2 vScale = {1.0f, 1.0f};
    for (const Object* pObject = &a_rObject; pObject; pObject = pObject->m_pParent)
        vScale = {vScale.x * pObject->m_Shown.m_vScale.x, vScale.y * pObject->m_Shown.m_vScale.y};
    return vScale;
}

} // namespace gfx
