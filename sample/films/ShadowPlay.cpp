#include "sample/films/ShadowPlay.h"

#include "authoring/Pictures.h"
#include "sample/films/Puppets.h"
#include "sample/sound/Studio.h"

using namespace theatre;

namespace
{
void DrawHammer(Shadows& a_rShadows, CKVector2 a_vGrip, f32 a_fDegrees)
{
    constexpr f32 k_fShaft = 58.0f;
    const f32 turn = a_fDegrees * k_fTwoPi / 360.0f;
    const CKVector2 vAlong = {std::sin(turn), -std::cos(turn)};
    const CKVector2 vHead = a_vGrip + vAlong * k_fShaft;
    const CKVector2 vAcross = CKVector2{-vAlong.y, vAlong.x} * 15.0f;
    a_rShadows.Draw(a_vGrip - vAlong * 8.0f, vHead, 3.0f);
    a_rShadows.Draw(vHead - vAcross, vHead + vAcross, 9.0f);
}

constexpr f32 k_fTheftSeconds = 8.0f;
constexpr f32 k_fDepartureSeconds = 8.0f;

// Two blows; then a hook comes up on a long pole, and the hammer goes away with it.
class Theft
{
public:
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const
    {
        constexpr f32 k_fTower = 640.0f, k_fBelfry = 268.0f;
        constexpr f32 k_fHooked = 5.0f;
        const f32 time = f32(a_ui32Frame) / k_ui32Rate;
        Shadows far, near;
        far.DrawGround([](f32 x) { return 410.0f - 46.0f * std::sin(x / 170.0f) - 12.0f * std::sin(x / 47.0f); },
                       k_fHills);
        near.DrawGround([](f32 x) { return k_fFloor + 5.0f * std::sin(x / 130.0f); });
        DrawTower(near, k_fTower, k_fBelfry);

        const f32 blow = GetBlow(time, 0.9f) + GetBlow(time, 2.1f);
        const f32 rings = Ring(time, 0.9f) + Ring(time, 2.1f);
        DrawBell(near, {k_fTower + 20.0f, k_fBelfry - 170.0f}, rings);

        const f32 lost = Ease(k_fHooked, k_fHooked + 0.5f, time);
        const Puppet pell = {.m_vFeet = {k_fTower - 34.0f, k_fBelfry},
                             .m_fSize = 92.0f,
                             .m_fArm = std::lerp(30.0f + 95.0f * blow, 150.0f, lost)};
        const CKVector2 vHand = pell.Draw(near);

        const f32 comes = Ease(2.2f, 4.2f, time);
        const f32 goes = Ease(5.6f, 8.2f, time);
        const f32 x = -80.0f + 490.0f * comes - 560.0f * goes;
        const bool bWalks = (comes > 0.0f && comes < 1.0f) || goes > 0.0f;
        const Puppet thief = {.m_vFeet = {x, k_fFloor + 2.0f},
                              .m_fSize = 178.0f,
                              .m_fAhead = goes > 0.0f ? -1.0f : 1.0f,
                              .m_fSteps = bWalks ? x / 105.0f : 0.0f,
                              .m_fArm = 100.0f,
                              .m_fBelly = 0.14f,
                              .m_eHat = Puppet::Hat::Brim};
        const CKVector2 vGrip = thief.Draw(near);
        const CKVector2 vHooked = vHand + CKVector2{0.0f, -30.0f};
        const CKVector2 vCarried = vGrip + CKVector2{thief.m_fAhead * 40.0f, -190.0f};
        const f32 reach = Ease(4.2f, k_fHooked, time) * Ease(5.7f, k_fHooked + 0.1f, time);
        const CKVector2 vHook = vCarried + (vHooked - vCarried) * reach;
        near.Draw(vGrip + (vGrip - vHook) * 0.2f, vHook, 3.0f);
        near.Draw(vHook, vHook + CKVector2{14.0f, 6.0f}, 3.0f);
        near.Draw(vHook + CKVector2{14.0f, 6.0f}, vHook + CKVector2{13.0f, 16.0f}, 3.0f);
        if (time < k_fHooked)
            DrawHammer(near, vHand, 20.0f + 62.0f * blow);
        else
            DrawHammer(near, vHook + CKVector2{10.0f, 34.0f}, 20.0f + 12.0f * std::sin(time * 5.0f));
        m_Sheet.Show(far, near, 0.98f + 0.03f * std::sin(time * 9.0f) * std::sin(time * 4.0f), a_rPicture);
    }

private:
    static f32 GetBlow(f32 a_fTime, f32 a_fAt)
    {
        return Ease(a_fAt - 0.22f, a_fAt, a_fTime) * Ease(a_fAt + 0.6f, a_fAt + 0.05f, a_fTime);
    }
    static f32 Ring(f32 a_fTime, f32 a_fAt)
    {
        const f32 since = a_fTime - a_fAt;
        return since < 0.0f ? 0.0f : 0.3f * std::sin(since * 9.0f) * std::exp(-1.8f * since);
    }

    Sheet m_Sheet{{255, 222, 150}, {148, 62, 32}};
};

// The land passes by, and lightning shows them the way.
class Departure
{
public:
    void operator()(u32 a_ui32Frame, gfx::Image& a_rPicture) const
    {
        constexpr f32 k_fSpeed = 105.0f; // pixels a second
        const f32 time = f32(a_ui32Frame) / k_ui32Rate;
        const f32 way = time * k_fSpeed;
        Shadows far, near;
        far.DrawGround(
            [=](f32 x)
            {
                const f32 at = x + way * 0.35f;
                return 352.0f - 62.0f * std::sin(at / 150.0f) - 24.0f * std::sin(at / 61.0f);
            },
            k_fHills);
        const auto getFloor = [=](f32 x) { return k_fFloor - 9.0f * std::sin((x + way) / 120.0f); };
        near.DrawGround(getFloor);
        for (i32 i = 0; i < 9; ++i)
        {
            const f32 x = f32(i) * 260.0f + 90.0f * std::sin(f32(i) * 2.4f) - way;
            DrawTree(far, {x, getFloor(x)}, 170.0f + 50.0f * std::sin(f32(i) * 1.7f),
                     0.1f + 0.05f * std::sin(time * 4.0f));
        }

        const auto walk = [&](f32 a_fX, Puppet a_Puppet)
        {
            a_Puppet.m_vFeet = {a_fX, getFloor(a_fX) + 3.0f};
            a_Puppet.m_fSteps = way / (0.62f * a_Puppet.m_fSize) + a_fX / 97.0f;
            return a_Puppet.Draw(near);
        };
        walk(330.0f, {.m_fSize = 88.0f, .m_fArm = 20.0f});
        const CKVector2 vSack =
            walk(430.0f, {.m_fSize = 176.0f, .m_fArm = 155.0f, .m_fBelly = 0.12f, .m_eHat = Puppet::Hat::Bun});
        near.Draw(vSack + CKVector2{-44.0f, 16.0f}, vSack + CKVector2{-52.0f, 44.0f}, 24.0f);
        const CKVector2 vLamp = walk(550.0f, {.m_fSize = 166.0f, .m_fArm = 78.0f, .m_eHat = Puppet::Hat::Cap});
        near.Draw(vLamp, vLamp + CKVector2{0.0f, 16.0f}, 2.0f);
        for (const f32 y : {18.0f, 46.0f})
            near.Draw(vLamp + CKVector2{-9.0f, y}, vLamp + CKVector2{9.0f, y}, 3.0f);
        for (const f32 x : {-10.0f, 10.0f})
            near.Draw(vLamp + CKVector2{x, 18.0f}, vLamp + CKVector2{x, 46.0f}, 1.6f);

        const f32 flash = GetFlash(time, 2.6f) + GetFlash(time, 2.85f) + GetFlash(time, 5.7f);
        DrawRain(far, time);
        m_Sheet.Show(far, near, 0.9f + 0.75f * flash, a_rPicture);
        ShineBolt(time < 4.0f ? 700.0f : 240.0f, std::min(flash * 1.6f, 1.0f), a_rPicture);
        Shine(vLamp + CKVector2{0.0f, 33.0f}, 120.0f, 0.95f + 0.05f * std::sin(time * 23.0f), a_rPicture);
    }

private:
    static f32 GetFlash(f32 a_fTime, f32 a_fAt) { return a_fTime < a_fAt ? 0.0f : std::exp(-7.0f * (a_fTime - a_fAt)); }
    static void ShineBolt(f32 a_fX, f32 a_fLight, gfx::Image& a_rPicture)
    {
        Shadows bolt;
        CKVector2 vAt = {a_fX, -6.0f};
        for (i32 i = 1; i <= 11 && a_fLight > 0.03f; ++i)
        {
            const CKVector2 vNext = {a_fX + 34.0f * std::sin(f32(i) * 2.3f) + 5.0f * f32(i), f32(i) * 27.0f};
            bolt.Draw(vAt, vNext, 3.6f - 0.3f * f32(i));
            vAt = vNext;
        }
        for (std::size_t i = 0; i < a_rPicture.m_aPixels.size() && a_fLight > 0.03f; ++i)
            a_rPicture.m_aPixels[i] = Mix(a_rPicture.m_aPixels[i], {255, 252, 232}, a_fLight * bolt.GetShade(i));
    }
    static void DrawRain(Shadows& a_rShadows, f32 a_fTime)
    {
        for (i32 i = 0; i < 110; ++i)
        {
            const f32 y = std::fmod(f32(i * 197 % 540) + a_fTime * 820.0f, 600.0f) - 40.0f;
            const f32 x = std::fmod(f32(i * 331 % 1060) + 1060.0f - 0.3f * y, 1060.0f) - 40.0f;
            a_rShadows.Draw({x, y}, {x - 7.0f, y + 24.0f}, 0.35f);
        }
    }

    Sheet m_Sheet{{172, 190, 218}, {34, 38, 78}};
};

struct HarpNote
{
    f32 m_fTime;
    f32 m_fPitch;
};

// The notes that a film gives, over slow chords of three.
audio::Wave PlayAlong(f32 a_fSeconds, std::span<const HarpNote> a_aNotes, std::span<const f32> a_afRoots)
{
    constexpr f32 k_afChord[] = {1.0f, 1.5f, 2.4f, 1.5f}; // minor
    constexpr f32 k_fStep = 0.25f;
    Tape tape(a_fSeconds, 2);
    const u32 steps = u32(a_fSeconds / k_fStep) - 4;
    for (u32 i = 0; i < steps; ++i)
        tape.Add(PlayHarp(a_afRoots[i * a_afRoots.size() / steps] * k_afChord[i % 4], 1.0f), f32(i) * k_fStep, 0.25f,
                 i % 2 ? 0.4f : -0.4f);
    for (const HarpNote& rNote : a_aNotes)
        tape.Add(PlayHarp(rNote.m_fPitch, std::min(2.0f, a_fSeconds - rNote.m_fTime)), rNote.m_fTime, 0.6f);
    tape.AddRoom(0.2f);
    return tape.Finish(0.6f);
}

} // namespace

video::FilmDraft MakeTheftFilm()
{
    constexpr HarpNote k_aNotes[] = {{0.9f, 784.0f}, {2.1f, 784.0f}, {3.0f, 294.0f}, {3.5f, 311.1f}, {4.0f, 329.6f},
                                     {4.5f, 349.2f}, {5.0f, 740.0f}, {5.5f, 587.3f}, {6.0f, 466.2f}, {6.5f, 440.0f}};
    constexpr f32 k_afRoots[] = {146.8f, 116.5f, 110.0f, 146.8f};
    return MakeFilm<Theft>(k_fTheftSeconds, PlayAlong(k_fTheftSeconds, k_aNotes, k_afRoots));
}

video::FilmDraft MakeDepartureFilm()
{
    constexpr HarpNote k_aNotes[] = {{0.0f, 440.0f},  {0.75f, 523.3f}, {1.0f, 587.3f}, {2.0f, 659.3f},  {3.0f, 587.3f},
                                     {3.75f, 523.3f}, {4.0f, 440.0f},  {5.0f, 392.0f}, {5.75f, 440.0f}, {6.0f, 587.3f}};
    constexpr f32 k_afRoots[] = {146.8f, 174.6f, 130.8f, 146.8f};
    return MakeFilm<Departure>(k_fDepartureSeconds, PlayAlong(k_fDepartureSeconds, k_aNotes, k_afRoots));
}
