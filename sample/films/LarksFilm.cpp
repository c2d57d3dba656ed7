// The larks' own film: three friends free them, and they sing the evening in.

#include "authoring/Ease.h"
#include "sample/films/Puppets.h"
#include "sample/films/ShadowPlay.h"
#include "sample/sound/Music.h"
#include "sample/sound/Noises.h"

using namespace theatre;

namespace
{
constexpr u32 k_ui32Larks = 12, k_ui32Cages = 3;

Score GetSong()
{
    constexpr std::size_t k_Bars = 8;
    Score song = ComposeSerenade();
    song.m_apLeads = {PlayFlute};
    song.m_aBars.resize(k_Bars);
    return song;
}

// Each of its notes does something: a cage opens, or a lark settles on the string of lanterns.
class Evensong
{
public:
    Evensong();
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const;
    f32 GetBlow(u32 a_ui32Cage) const { return m_afBeats[a_ui32Cage]; }

private:
    static constexpr CKVector2 k_vTower = {800.0f, 268.0f}; // its belfry
    static constexpr f32 k_afCages[k_ui32Cages] = {590.0f, 412.0f, 242.0f};
    static constexpr f32 k_fCageHeight = 92.0f;
    static constexpr CKVector2 k_vToLantern = {0.0f, 17.0f}; // from the perch above it

    f32 GetLanding(u32 a_ui32Lark) const { return m_afBeats[m_afBeats.size() - k_ui32Larks + a_ui32Lark]; }
    static CKVector2 GetString(f32 a_fShare); // from the tree to the tower
    static CKVector2 GetPerch(u32 a_ui32Lark) { return GetString(0.125f + 0.072f * f32(a_ui32Lark)); }
    CKVector2 GetLark(u32 a_ui32Lark, f32 a_fTime) const;
    void DrawLark(Shadows& a_rShadows, u32 a_ui32Lark, f32 a_fTime) const;
    void DrawCage(Shadows& a_rShadows, u32 a_ui32Cage, f32 a_fTime) const;
    void DrawFriend(Shadows& a_rShadows, u32 a_ui32Cage, f32 a_fTime, Puppet a_Puppet) const;

    std::vector<f32> m_afBeats = GetBeats(GetSong());
    Shadows m_Far, m_Near; // what stands still
    Sheet m_Day{{255, 222, 150}, {148, 62, 32}};
    Sheet m_Evening{{122, 112, 176}, {26, 26, 66}};
};

Evensong::Evensong()
{
    constexpr u32 k_ui32Pieces = 48;
    m_Far.DrawGround([](f32 x) { return 396.0f - 42.0f * std::sin(x / 190.0f + 0.6f) - 10.0f * std::sin(x / 51.0f); },
                     k_fHills);
    m_Near.DrawGround([](f32 x) { return k_fFloor + 4.0f * std::sin(x / 110.0f); });
    DrawTree(m_Near, {52.0f, k_fFloor + 6.0f}, 300.0f, 0.0f);
    DrawTower(m_Near, k_vTower.x, k_vTower.y);
    DrawBell(m_Near, k_vTower + CKVector2{0.0f, -170.0f}, 0.0f);
    for (u32 i = 0; i < k_ui32Pieces; ++i)
        m_Near.Draw(GetString(f32(i) / k_ui32Pieces), GetString(f32(i + 1) / k_ui32Pieces), 0.9f);
    for (u32 i = 0; i < k_ui32Larks; ++i)
    {
        m_Near.Draw(GetPerch(i), GetPerch(i) + k_vToLantern, 0.8f);
        m_Near.Draw(GetPerch(i) + k_vToLantern * 0.82f, GetPerch(i) + k_vToLantern * 1.18f, 5.5f);
    }
}

CKVector2 Evensong::GetString(f32 a_fShare)
{
    constexpr CKVector2 k_vTree = {78.0f, 226.0f}, k_vEaves = k_vTower + CKVector2{-62.0f, -150.0f};
    constexpr f32 k_fSag = 52.0f;
    return k_vTree + (k_vEaves - k_vTree) * a_fShare + CKVector2{0.0f, 4.0f * k_fSag * a_fShare * (1.0f - a_fShare)};
}

// Out of the cage, round the tower and onto the string.
CKVector2 Evensong::GetLark(u32 a_ui32Lark, f32 a_fTime) const
{
    constexpr f32 k_fRises = 2.0f, k_fSinks = 1.5f, k_fRound = 2.1f;
    const u32 cage = a_ui32Lark % k_ui32Cages, seat = a_ui32Lark / k_ui32Cages;
    const f32 free = GetBlow(cage) + 0.12f * f32(seat), lands = GetLanding(a_ui32Lark);
    const f32 hop = 3.0f * std::abs(std::sin(a_fTime * 5.0f + f32(a_ui32Lark) * 1.9f));
    const CKVector2 vCaged = {k_afCages[cage] + 14.0f * (f32(seat) - 1.5f),
                              k_fFloor - k_fCageHeight + 19.0f - (a_fTime < free ? hop : 0.0f)};
    const f32 turn = a_fTime * k_fRound + f32(a_ui32Lark) * 2.4f;
    const CKVector2 vRound = {k_vTower.x - 60.0f + 150.0f * std::sin(turn),
                              k_vTower.y - 120.0f + 54.0f * std::cos(turn) + 20.0f * std::sin(f32(a_ui32Lark))};
    const CKVector2 vAway = vCaged + (vRound - vCaged) * Ease(free, free + k_fRises, a_fTime);
    return vAway + (GetPerch(a_ui32Lark) - vAway) * Ease(lands - k_fSinks, lands, a_fTime);
}

void Evensong::DrawLark(Shadows& a_rShadows, u32 a_ui32Lark, f32 a_fTime) const
{
    constexpr f32 k_fStep = 0.04f, k_fSings = 0.5f;
    const CKVector2 vFeet = GetLark(a_ui32Lark, a_fTime), vWay = GetLark(a_ui32Lark, a_fTime + k_fStep) - vFeet;
    const bool bFlies = a_fTime > GetBlow(a_ui32Lark % k_ui32Cages) && a_fTime < GetLanding(a_ui32Lark);
    const f32 ahead = bFlies && vWay.x < 0.0f ? -1.0f : 1.0f;
    const f32 rise = bFlies ? std::clamp(-vWay.y / (std::abs(vWay.x) + 1.0f), -0.7f, 0.9f) : 0.6f;
    const CKVector2 vAlong = CKVector2{ahead, -rise} * (1.0f / std::hypot(1.0f, rise));
    const CKVector2 vUp = CKVector2{vAlong.y, -vAlong.x} * ahead;
    const auto draw = [&](CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius)
    {
        const auto at = [&](CKVector2 v) { return vFeet + vAlong * v.x + vUp * (v.y + 7.0f); };
        a_rShadows.Draw(at(a_vFrom), at(a_vTo), a_fRadius);
    };
    draw({-4, 0}, {4, 1}, 5.0f);
    draw({8, 5}, {9, 5}, 3.6f);
    draw({-8, 0}, {-17, -1}, 1.8f);
    const f32 alone = Ease(k_fSings, 0.0f, std::abs(a_fTime - GetLanding(a_ui32Lark) - 0.4f * k_fSings));
    const f32 all = Ease(0.4f, 0.8f, a_fTime - m_afBeats.back()) * std::abs(std::sin(a_fTime * 9.0f + f32(a_ui32Lark)));
    const f32 opens = 3.0f * std::max(alone, all);
    draw({12, 5.5f}, {16, 5 + opens}, 0.6f);
    draw({12, 4.5f}, {16, 4 - opens}, 0.6f);
    if (bFlies)
    {
        const f32 flap = std::sin(a_fTime * 38.0f + f32(a_ui32Lark));
        for (const f32 wing : {15.0f, 11.0f})
            draw({1, 2}, {-5, 2 + wing * flap}, 2.4f);
    }
}

// Wicker, on a crook. A blow scatters it.
void Evensong::DrawCage(Shadows& a_rShadows, u32 a_ui32Cage, f32 a_fTime) const
{
    constexpr f32 k_fCrook = 196.0f, k_fHalf = 33.0f, k_fHigh = 62.0f, k_fFall = 640.0f;
    const f32 x = k_afCages[a_ui32Cage], since = std::max(a_fTime - GetBlow(a_ui32Cage), 0.0f);
    const CKVector2 vFloor = {x, k_fFloor - k_fCageHeight + 22.0f};
    const f32 pole = x + 50.0f, top = k_fFloor - k_fCrook;
    a_rShadows.Draw({pole, k_fFloor + 8.0f}, {pole, top + 12.0f}, 4.0f);
    a_rShadows.Draw({pole, top + 12.0f}, {pole - 14.0f, top}, 3.6f);
    a_rShadows.Draw({pole - 14.0f, top}, {x, top + 6.0f}, 3.2f);
    a_rShadows.Draw({x, top + 6.0f}, {x, vFloor.y - k_fHigh - 8.0f}, 1.0f);
    const auto draw = [&](CKVector2 a_vFrom, CKVector2 a_vTo, f32 a_fRadius)
    {
        const CKVector2 vSide = (a_vFrom + a_vTo) * 0.5f;
        const CKVector2 vFlown = {since * (90.0f + 5.0f * vSide.x),
                                  since * (3.0f * vSide.y - 60.0f) + 0.5f * k_fFall * since * since};
        a_rShadows.Draw(vFloor + a_vFrom + vFlown, vFloor + a_vTo + vFlown, a_fRadius);
    };
    for (const f32 side : {-1.0f, -0.5f, 0.0f, 0.5f, 1.0f})
    {
        draw({side * k_fHalf, 0}, {side * k_fHalf, -0.6f * k_fHigh}, 1.3f);
        draw({side * k_fHalf, -0.6f * k_fHigh}, {0, -k_fHigh - 6.0f}, 1.3f);
    }
    draw({-k_fHalf - 2.0f, 0}, {k_fHalf + 2.0f, 0}, 3.0f);
    draw({-k_fHalf, -0.6f * k_fHigh}, {k_fHalf, -0.6f * k_fHigh}, 1.6f);
}

// He comes running, strikes, and looks after them.
void Evensong::DrawFriend(Shadows& a_rShadows, u32 a_ui32Cage, f32 a_fTime, Puppet a_Puppet) const
{
    constexpr f32 k_fSpeed = 215.0f;
    const f32 blow = GetBlow(a_ui32Cage), reach = 0.36f * a_Puppet.m_fSize + 30.0f;
    const f32 left = std::max(blow - 0.45f - a_fTime, 0.0f) * k_fSpeed;
    const f32 lifts = Ease(blow - 0.5f, blow - 0.15f, a_fTime), strikes = Ease(blow - 0.12f, blow, a_fTime);
    const f32 waves = Ease(blow + 0.8f, blow + 1.4f, a_fTime), listens = Ease(GetLanding(1), GetLanding(3), a_fTime);
    a_Puppet.m_vFeet = {k_afCages[a_ui32Cage] - reach - left, k_fFloor + 3.0f};
    const f32 hop =
        std::max(k_fCageHeight - a_Puppet.m_fSize * 0.9f, 0.0f) * Ease(0.3f, 0.0f, std::abs(a_fTime - blow));
    a_Puppet.m_vFeet.y -= hop;
    a_Puppet.m_fSteps = -left / (0.62f * a_Puppet.m_fSize);
    a_Puppet.m_fArm = 15.0f + 140.0f * lifts - 75.0f * strikes +
                      (34.0f + 11.0f * std::sin(a_fTime * 6.0f)) * waves * (1.0f - listens) - 65.0f * listens;
    a_Puppet.Draw(a_rShadows);
}

void Evensong::operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const
{
    constexpr u32 k_ui32Stars = 34;
    const f32 time = f32(a_ui32Frame) / k_ui32Rate;
    const f32 dusk = Ease(GetLanding(0) - 1.0f, GetLanding(k_ui32Larks - 1), time);
    Shadows near = m_Near;
    for (u32 i = 0; i < k_ui32Larks; ++i)
        DrawLark(near, i, time);
    for (u32 i = 0; i < k_ui32Cages; ++i)
        DrawCage(near, i, time);
    DrawFriend(near, 0, time, {.m_fSize = 166.0f, .m_eHat = Puppet::Hat::Cap});
    DrawFriend(near, 1, time, {.m_fSize = 172.0f, .m_fBelly = 0.1f, .m_eHat = Puppet::Hat::Bun});
    DrawFriend(near, 2, time, {.m_fSize = 88.0f});

    Sheet sheet = m_Day;
    for (std::size_t i = 0; i < sheet.m_Paper.m_aPixels.size() && dusk > 0.0f; ++i)
        sheet.m_Paper.m_aPixels[i] = Mix(sheet.m_Paper.m_aPixels[i], m_Evening.m_Paper.m_aPixels[i], dusk);
    Shine({668.0f, std::lerp(262.0f, 470.0f, dusk)}, 260.0f, 0.6f, sheet.m_Paper);
    for (u32 i = 0; i < k_ui32Stars; ++i) // low ones are behind the hills
        Shine({f32(i * i * 97 % 960), f32(i * (i * 61 + 37) % 330)}, 9.0f,
              Ease(0.6f, 1.0f, dusk) * (0.5f + 0.2f * f32(i % 3)), sheet.m_Paper);
    sheet.Show(m_Far, near, 1.0f, a_rPicture);
    for (u32 i = 0; i < k_ui32Larks; ++i)
        if (const f32 light = Ease(0.0f, 0.5f, time - GetLanding(i)); light > 0.0f)
            Shine(GetPerch(i) + k_vToLantern, 56.0f, light * (0.7f + 0.08f * std::sin(time * 7.0f + f32(i))),
                  a_rPicture);
}

// The larks are heard where they come free, and when the song is over.
audio::Wave PlayEvensong()
{
    const Score song = GetSong();
    const std::vector<f32> afBeats = GetBeats(song);
    audio::Wave wave = Perform(song);
    const auto add = [&](f32 a_fTime, u32 a_ui32Song)
    {
        constexpr i32 k_i32Softer = 3;
        const audio::Wave lark = MakeBirdSong(a_ui32Song);
        const std::size_t from = std::size_t(a_fTime * f32(wave.m_ui32Rate));
        for (std::size_t i = 0; i < lark.m_aSamples.size() && 2 * (from + i) + 1 < wave.m_aSamples.size(); ++i)
            for (const std::size_t side : {0, 1})
                wave.m_aSamples[2 * (from + i) + side] += i16(lark.m_aSamples[i] / k_i32Softer);
    };
    for (u32 cage = 0; cage < k_ui32Cages; ++cage)
        add(afBeats[cage] + 0.1f, 40 + cage);
    add(afBeats.back() + 0.6f, 41);
    return wave;
}
} // namespace

video::FilmDraft MakeLarksFilm()
{
    audio::Wave song = PlayEvensong();
    const f32 seconds = f32(song.m_aSamples.size() / song.m_ui32Channels) / f32(song.m_ui32Rate);
    return MakeFilm<Evensong>(seconds, std::move(song));
}
