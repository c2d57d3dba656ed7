#include "sample/films/FilmArt.h"

#include "authoring/PenLetters.h"
#include "authoring/Pictures.h"
#include "authoring/Tones.h"

#include <string_view>

namespace
{
constexpr i32 k_i32Width = 960;
constexpr i32 k_i32Height = 540;
constexpr u32 k_ui32Rate = 25;
constexpr u32 k_ui32OpeningFrames = 80;
constexpr f32 k_fOpeningSeconds = f32(k_ui32OpeningFrames) / k_ui32Rate;
constexpr CKColour k_Black = {0, 0, 0};
constexpr CKColour k_Gold = {255, 196, 88};
constexpr CKColour k_Sunlight = {255, 244, 208};

CKColour Mix(CKColour a_From, CKColour a_To, f32 a_fShare)
{
    const auto mix = [=](i32 a_i32From, i32 a_i32To)
    { return u8(f32(a_i32From) + f32(a_i32To - a_i32From) * a_fShare); };
    return {mix(a_From.r, a_To.r), mix(a_From.g, a_To.g), mix(a_From.b, a_To.b)};
}

// What doesn't change is painted once, and moved or faded from frame to frame.
class Sunrise
{
public:
    Sunrise();
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const;

private:
    struct Ridge
    {
        f32 m_fTop;   // of its valleys, from the top of the picture
        f32 m_fPeaks; // how much higher they are
        f32 m_fSpeed; // pixels per second; the near ones pass faster
        CKColour m_Colour;
    };
    static constexpr Ridge k_aRidges[] = {{432, 105, 5, {176, 98, 104}},
                                          {470, 100, 12, {112, 62, 96}},
                                          {508, 84, 24, {58, 38, 74}},
                                          {552, 70, 46, {20, 17, 38}}};
    static constexpr i32 k_i32Horizon = 440; // no sky is seen below
    static constexpr i32 k_i32Climb = 90;    // of the sun
    static constexpr i32 k_i32TitleHeight = 250;

    static CKColour GetSky(i32 a_i32X, i32 a_i32Y);
    static void PaintRidge(gfx::Image& a_rPicture, i32 a_i32Index, f32 a_fTime);
    void PaintSky(gfx::Image& a_rPicture, f32 a_fTime) const;
    void PaintTitle(gfx::Image& a_rPicture, f32 a_fTime) const;

    gfx::Image m_Sky{k_i32Width, k_i32Horizon + k_i32Climb + 1};
    gfx::Image m_Title{k_i32Width, k_i32TitleHeight, {0, 0, 0, 0}};
};

Sunrise::Sunrise()
{
    for (i32 y = 0; y < m_Sky.m_i32Height; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
            m_Sky.At(x, y) = GetSky(x, y);
    WritePenLine(m_Title, u"CORVUND VARNITH", 92, 52, 19, 3.2f);
    WritePenLine(m_Title, u"TRIALS", 178, 28, 26, 1.7f);
    DrawPenLine(m_Title, {190, 192}, {340, 192}, 0.6f);
    DrawPenLine(m_Title, {620, 192}, {770, 192}, 0.6f);
}

CKColour Sunrise::GetSky(i32 a_i32X, i32 a_i32Y)
{
    constexpr CKVector2 k_vSun = {k_i32Width / 2, 440};
    constexpr f32 k_fSunRadius = 40.0f;
    const f32 y = f32(a_i32Y);
    CKColour sky = Mix({8, 12, 44}, {70, 46, 112}, Ease(-40, 320, y));
    sky = Mix(sky, {244, 120, 84}, Ease(200, 490, y));

    const f32 distance = std::hypot(f32(a_i32X) - k_vSun.x, y - k_vSun.y);
    const f32 angle = std::atan2(f32(a_i32X) - k_vSun.x, k_vSun.y - y);
    const f32 rays = 0.88f + 0.12f * std::cos(angle * 17.0f) * std::cos(angle * 6.0f + 1.0f);
    sky = Mix(sky, k_Gold, rays * std::exp(-distance * distance / 42000.0f));
    sky = Mix(sky, k_Sunlight, std::exp(std::min(k_fSunRadius - distance, 0.0f) / 26.0f) * 0.6f);
    sky = Mix(sky, {255, 255, 240}, Ease(k_fSunRadius + 2.0f, k_fSunRadius - 2.0f, distance));

    const f32 star = Ease(0.9985f, 1.0f, GetNoise(a_i32X, a_i32Y, 1, 1024));
    return Mix(sky, k_Sunlight, star * Ease(300, 0, y));
}

void Sunrise::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const
{
    const f32 time = f32(a_ui32Frame) / k_ui32Rate;
    PaintSky(a_rPicture, time);
    for (i32 i = 0; i < i32(std::size(k_aRidges)); ++i)
        PaintRidge(a_rPicture, i, time);
    PaintTitle(a_rPicture, time);

    const f32 light = Ease(0.0f, 0.4f, time) * Ease(k_fOpeningSeconds, k_fOpeningSeconds - 0.3f, time);
    if (light < 1.0f)
        for (CKColour& rPixel : a_rPicture.m_aPixels)
            rPixel = Mix(k_Black, rPixel, light);
}

void Sunrise::PaintSky(gfx::Image& a_rPicture, f32 a_fTime) const
{
    const i32 risen = i32(k_i32Climb * Ease(-0.6f, k_fOpeningSeconds + 0.6f, a_fTime));
    std::copy_n(&m_Sky.At(0, risen), k_i32Width * k_i32Horizon, a_rPicture.m_aPixels.begin());
}

// Mist lies between it and the next one.
void Sunrise::PaintRidge(gfx::Image& a_rPicture, i32 a_i32Index, f32 a_fTime)
{
    constexpr CKColour k_Mist = {250, 156, 116};
    constexpr i32 k_i32Fine = 16; // steps of the noise in a pixel, so that slow ridges move evenly
    const Ridge& rRidge = k_aRidges[a_i32Index];
    const i32 bottom = std::min(i32(rRidge.m_fTop) + 42, k_i32Height);
    std::array<CKColour, k_i32Height> aColours;
    for (i32 y = 0; y < bottom; ++y)
        aColours[y] = Mix(rRidge.m_Colour, k_Mist,
                          Ease(rRidge.m_fTop - 70, rRidge.m_fTop + 30, f32(y)) * (0.6f - 0.19f * f32(a_i32Index)));

    for (i32 x = 0; x < k_i32Width; ++x)
    {
        const i32 along = i32((f32(x) + a_fTime * rRidge.m_fSpeed) * k_i32Fine);
        f32 height = 0.0f;
        for (i32 cell = 256; cell >= 16; cell /= 2)
        {
            const f32 noise = GetNoise(along, a_i32Index * 8192, cell * k_i32Fine, 1 << 16);
            height += (1.0f - std::abs(noise * 2.0f - 1.0f)) * f32(cell) / 400.0f;
        }
        const f32 pass = 0.45f + 0.55f * Ease(0, 330, std::abs(f32(x) - k_i32Width / 2)); // where the sun comes up
        const f32 top = rRidge.m_fTop - rRidge.m_fPeaks * height * pass;
        const i32 edge = i32(top);
        if (edge < bottom)
            a_rPicture.At(x, edge) = Mix(aColours[edge], a_rPicture.At(x, edge), top - f32(edge));
        for (i32 y = edge + 1; y < bottom; ++y)
            a_rPicture.At(x, y) = aColours[y];
    }
}

// It appears from its middle outwards; then a gleam runs over it.
void Sunrise::PaintTitle(gfx::Image& a_rPicture, f32 a_fTime) const
{
    for (i32 y = 0; y < k_i32TitleHeight; ++y)
        for (i32 x = 0; x < k_i32Width; ++x)
        {
            const u8 ui8Ink = m_Title.At(x, y).a;
            if (ui8Ink == 0)
                continue;
            const f32 shown = Ease(0.4f, 0.9f, a_fTime - std::abs(f32(x) - k_i32Width / 2) / 900.0f);
            const f32 gleam = Ease(90, 0, std::abs(f32(x + y) - (a_fTime - 1.2f) * 900.0f));
            const CKColour metal = Mix(Mix(k_Sunlight, k_Gold, Ease(80, 150, f32(y))), {}, gleam);
            a_rPicture.At(x, y) = Mix(a_rPicture.At(x, y), metal, shown * f32(ui8Ink) / 255.0f);
        }
}

// A call that climbs with the sun, a chord when the name stands, and the mountains' echo.
audio::Wave MakeFanfare()
{
    struct Voice
    {
        f64 m_fStart; // seconds
        f64 m_fFrequency;
        f32 m_fPan; // 0 left, 1 right
    };
    constexpr Voice k_aVoices[] = {{0.10, 130.81, 0.5f}, {0.10, 261.63, 0.2f}, {0.35, 392.00, 0.4f},
                                   {0.60, 523.25, 0.6f}, {0.85, 587.33, 0.8f}, {1.20, 130.81, 0.5f},
                                   {1.20, 392.00, 0.3f}, {1.22, 523.25, 0.7f}, {1.24, 659.26, 0.5f},
                                   {1.70, 783.99, 0.2f}, {1.85, 1046.5, 0.5f}, {2.00, 1318.5, 0.8f}};
    constexpr f64 k_fEchoDelay = 0.19;

    audio::Wave wave = {.m_ui32Channels = 2, .m_aSamples = {}};
    wave.m_aSamples.resize(std::size_t(k_fOpeningSeconds * f32(wave.m_ui32Rate)) * 2);
    for (const Voice& rVoice : k_aVoices)
    {
        const Note note = {rVoice.m_fFrequency, 1.4};
        const std::vector<i16> tone = MakeTune({&note, 1});
        for (u32 echo = 0; echo < 3; ++echo)
        {
            const f32 volume = 0.5f / f32(1 + 2 * echo);
            const f32 pan = echo % 2 ? 1.0f - rVoice.m_fPan : rVoice.m_fPan;
            std::size_t at = std::size_t((rVoice.m_fStart + echo * k_fEchoDelay) * wave.m_ui32Rate) * 2;
            for (std::size_t i = 0; i < tone.size() && at < wave.m_aSamples.size(); ++i, at += 2)
            {
                wave.m_aSamples[at] += i16(tone[i] * volume * (1.0f - pan));
                wave.m_aSamples[at + 1] += i16(tone[i] * volume * pan);
            }
        }
    }
    return wave;
}

void PaintRing(u32 a_ui32Frame, gfx::Image& a_rPicture)
{
    constexpr u32 k_ui32Beads = 12;
    constexpr f32 k_fRadius = 26.0f;
    std::ranges::fill(a_rPicture.m_aPixels, k_Black);
    for (u32 i = 0; i < k_ui32Beads; ++i)
    {
        const f32 turn = f32(i) / k_ui32Beads;
        const f32 age = std::fmod(f32(a_ui32Frame) / k_ui32Rate - turn + 1.0f, 1.0f);
        const f32 light = 0.15f + 0.85f * Ease(0.0f, 0.06f, age) * Ease(0.8f, 0.06f, age);
        const CKVector2 vBead = {f32(a_rPicture.m_i32Width) / 2 + k_fRadius * std::sin(turn * k_fTwoPi),
                                 f32(a_rPicture.m_i32Height) / 2 - k_fRadius * std::cos(turn * k_fTwoPi)};
        for (i32 y = i32(vBead.y) - 6; y <= i32(vBead.y) + 6; ++y)
            for (i32 x = i32(vBead.x) - 6; x <= i32(vBead.x) + 6; ++x)
            {
                const f32 inside = 2.5f + 2.0f * light - std::hypot(f32(x) - vBead.x, f32(y) - vBead.y);
                a_rPicture.At(x, y) = Mix(a_rPicture.At(x, y), k_Gold, light * Ease(-0.5f, 1.0f, inside));
            }
    }
}
} // namespace

video::FilmDraft MakeOpeningFilm()
{
    return {.m_i32Width = k_i32Width,
            .m_i32Height = k_i32Height,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = k_ui32OpeningFrames,
            .m_Paint = Sunrise(),
            .m_aSoundTracks = {MakeFanfare()}};
}

video::FilmDraft MakeLoadingFilm()
{
    return {.m_i32Width = 640,
            .m_i32Height = 360,
            .m_ui32Rate = k_ui32Rate,
            .m_ui32FrameCount = k_ui32Rate,
            .m_Paint = PaintRing};
}
