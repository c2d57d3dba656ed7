#include "ui/movie/MovieIo.h"

#include "render/CDrawMode.h"
#include "render/TextureIo.h"

#include <algorithm>
#include <cmath>

using gfx::Movie;

template <>
inline constexpr bool k_bPlainInFile<Movie::Pose> = true;
static_assert(sizeof(Movie::Pose) == 24);

namespace
{
constexpr u32 k_ui32MovieChunk = 0x1B1;
constexpr u32 k_ui32Deepest = 16;
constexpr std::size_t k_LeastObject = 31; // bytes

enum class Kind : u8
{
    Clip,
    Picture,
    Text,
};

bool AreNumbers(std::initializer_list<f32> a_af)
{
    return std::ranges::all_of(a_af, [](f32 a_f) { return std::isfinite(a_f); });
}

bool IsSound(const Movie::Pose& a_rPose)
{
    return AreNumbers(
        {a_rPose.m_vPlace.x, a_rPose.m_vPlace.y, a_rPose.m_vScale.x, a_rPose.m_vScale.y, a_rPose.m_fDegrees});
}

// Times that go forwards.
template <class Step>
bool IsSound(const std::vector<Step>& a_aSteps)
{
    return std::ranges::all_of(a_aSteps,
                               [](const Step& a_r) { return std::isfinite(a_r.m_fTime) && a_r.m_fTime >= 0; }) &&
           std::ranges::is_sorted(a_aSteps, {}, &Step::m_fTime);
}

bool IsSound(const Movie::Scene& a_rScene)
{
    return IsSound(a_rScene.m_aKeys) && IsSound(a_rScene.m_aCalls) &&
           std::ranges::all_of(a_rScene.m_aKeys, [](const Movie::Key& a_r) { return IsSound(a_r.m_Pose); });
}

CDrawMode GetDrawMode(const Movie::Picture& a_rPicture)
{
    for (CDrawMode eMode : {CDrawMode::Opaque, CDrawMode::Additive, CDrawMode::Subtractive})
        if (const CBlendFactors factors = GetBlendFactors(eMode);
            factors.m_eSource == a_rPicture.m_eSource && factors.m_eDestination == a_rPicture.m_eDestination)
            return eMode;
    return CDrawMode::Blended;
}

void TransferPicture(CKBodyIo& a_rIo, Movie::Picture& a_rPicture)
{
    CDrawMode eMode = GetDrawMode(a_rPicture);
    a_rIo.Fields(a_rPicture.m_Brush.m_pTexture, a_rPicture.m_Brush.m_aColours, a_rPicture.m_Brush.m_aUvs, eMode);
    a_rPicture.m_eSource = GetBlendFactors(eMode).m_eSource;
    a_rPicture.m_eDestination = GetBlendFactors(eMode).m_eDestination;
}

void TransferText(CKBodyIo& a_rIo, Movie::Text& a_rText)
{
    a_rIo.Fields(a_rText.m_sFont, a_rText.m_fHeight, a_rText.m_fWidth, a_rText.m_eJustify, a_rText.m_Colour);
    a_rText.m_eJustify = std::min(a_rText.m_eJustify, Movie::Justify::Right);
}

void TransferScene(CKBodyIo& a_rIo, Movie::Scene& a_rScene)
{
    a_rIo.Fields(a_rScene.m_sButton, a_rScene.m_bRepeat);
    a_rIo.CountedRecords<u16>(a_rScene.m_aKeys,
                              [](CKBodyIo& r, Movie::Key& a_rKey) { r.Fields(a_rKey.m_fTime, a_rKey.m_Pose); });
    a_rIo.CountedRecords<u16>(a_rScene.m_aCalls,
                              [](CKBodyIo& r, Movie::Call& a_rCall) { r.Fields(a_rCall.m_fTime, a_rCall.m_sName); });
}

// False: what has been read can't be shown.
bool TransferObject(CKBodyIo& a_rIo, Movie::Object& a_rObject, u32 a_ui32Depth)
{
    if (a_ui32Depth > k_ui32Deepest)
        return false;
    Kind eKind = a_rObject.m_Picture ? Kind::Picture : a_rObject.m_Text ? Kind::Text : Kind::Clip;
    a_rIo.Fields(a_rObject.m_sName, a_rObject.m_Start, eKind);
    if (eKind == Kind::Picture)
        TransferPicture(a_rIo,
                        a_rObject.m_Picture ? *a_rObject.m_Picture : a_rObject.m_Picture.emplace(Movie::Picture()));
    else if (eKind == Kind::Text)
        TransferText(a_rIo, a_rObject.m_Text ? *a_rObject.m_Text : a_rObject.m_Text.emplace(Movie::Text()));
    a_rIo.CountedRecords<u16>(a_rObject.m_aScenes, TransferScene);

    u16 ui16Children = u16(a_rObject.m_aChildren.size());
    a_rIo.Fields(ui16Children);
    if (a_rIo.IsReading() && ui16Children <= a_rIo.GetBytesLeft() / k_LeastObject)
        for (u16 i = 0; i < ui16Children; ++i)
            a_rObject.AddChild({});
    bool bSound = eKind <= Kind::Text && ui16Children == a_rObject.m_aChildren.size() && IsSound(a_rObject.m_Start) &&
                  std::ranges::all_of(a_rObject.m_aScenes, [](const Movie::Scene& a_r) { return IsSound(a_r); }) &&
                  (!a_rObject.m_Text || AreNumbers({a_rObject.m_Text->m_fHeight, a_rObject.m_Text->m_fWidth}));
    for (auto child = a_rObject.m_aChildren.begin(); bSound && child != a_rObject.m_aChildren.end(); ++child)
        bSound = TransferObject(a_rIo, *child, a_ui32Depth + 1);
    return bSound;
}

void TransferMovie(CKBodyIo& a_rIo, std::unique_ptr<Movie>& a_rpMovie)
{
    const bool bDamagedBefore = a_rIo.IsDamaged();
    if (!a_rpMovie)
        a_rpMovie = std::make_unique<Movie>();
    CKVector2& rvSize = a_rpMovie->m_vSize;
    a_rIo.Fields(rvSize);
    const bool bSound = TransferObject(a_rIo, a_rpMovie->m_Stage, 0) && rvSize.x > 0.0f && rvSize.y > 0.0f &&
                        AreNumbers({rvSize.x, rvSize.y});
    if (bSound && a_rIo.IsDamaged() == bDamagedBefore)
        return;
    if (!bSound)
        a_rIo.MarkDamaged("holds a movie that can't be shown");
    if (a_rIo.IsReading())
        a_rpMovie.reset();
}
} // namespace

void TransferBody(CKBodyIo& a_rIo, std::unique_ptr<Movie>& a_rpMovie)
{
    if (a_rIo.IsReading())
        a_rpMovie.reset();
    else if (!a_rpMovie)
        return;
    a_rIo.Chunk(k_ui32MovieChunk, [&](CKBodyIo& r) { TransferMovie(r, a_rpMovie); });
}
