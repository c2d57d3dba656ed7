#include "core/CKGeometry.h"
#include "tests/hero/HeroBox.h"

namespace
{
// A yard in which one hero is told what to do.
class Yard : public HeroBox
{
public:
    explicit Yard(f64 a_fFrame) : m_fFrame(a_fFrame) {}

    void Run(const CKVector3& a_vDirection, f64 a_fSeconds, f32 a_fSpeed = 5.5f)
    {
        for (f64 left = a_fSeconds; left > m_fFrame * 0.5; left -= m_fFrame)
        {
            CKHkQ4Hero& rHero = GetHero();
            rHero.m_vWantedDirection = a_vDirection;
            rHero.m_Move.m_fWantedSpeed = a_fSpeed;
            StepFrame(m_fFrame);
        }
    }
    const f64 m_fFrame;
};

constexpr CKVector3 k_vAhead = {1.0f, 0.0f, 0.0f};

TEST(HeroMovesTest, Probe)
{
    for (const f64 rate : {15.0, 30.0, 60.0, 144.0})
    {
        Yard yard(1.0 / rate);
        yard.AddGround(GroundMap(40, 20, 1.0f, {-10.0f, 0.0f, -10.0f}));
        yard.Start();
        CKHkQ4Hero& rHero = yard.GetHero();
        yard.Run(k_vAhead, 1.0);
        std::printf("rate %g: x %g speed %g level %d\n", rate, rHero.m_vPosition.x, rHero.m_fSpeed, rHero.m_ui8SpeedLevel);
        const f32 x = rHero.m_vPosition.x;
        rHero.StartJump(true);
        f32 top = 0.0f;
        int frames = 0;
        do
        {
            yard.Run(k_vAhead, yard.m_fFrame);
            top = std::max(top, rHero.m_vPosition.y);
            ++frames;
        } while (rHero.IsInAir());
        std::printf("  jump %g high, %g far, %g s\n", top, rHero.m_vPosition.x - x, frames * yard.m_fFrame);
        yard.Run(k_vAhead, 1.0, 0.0f);
        std::printf("  stop %g y %g\n", rHero.m_fSpeed, rHero.m_vPosition.y);
        yard.Run({0.0f, 0.0f, -1.0f}, 1.0);
        std::printf("  side %g %g\n", rHero.m_vPosition.x, rHero.m_vPosition.z);
    }
}
} // namespace
