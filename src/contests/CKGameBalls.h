#pragma once

// What the ball game is played with.

#include "mechanisms/CKHkHeroBall.h"

class CKOBB;

struct CKBallPool
{
    void TransferBody(CKBodyIo& a_rIo);
    bool Contains(const CKVector3& a_vPoint) const;

    CKOBB* m_pBox = nullptr; // only its axes count
    CKVector3 m_vMiddle;
    CKVector3 m_vHalf = {4, 4, 4};
};

class CKHkFrogBall : public CKClass<CKHkFrogBall, CKHkHeroBall, 2, 129>
{
public:
    void Respawn(const CKVector3* a_pPosition = nullptr) override;
    void SetHidden(bool a_bHidden) override;
};

// A squib. Its fuse burns from the moment it lies on the ground. Towards the end it flashes, faster and faster; then it
// has exploded, until somebody puts it back into play.
class CKHkCrapombeBall : public CKClass<CKHkCrapombeBall, CKHkHeroBall, 2, 130>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;
    void Activate() override;
    void Update(const CKTimer& a_rTimer) override;
    void SetLifeTime(f32 a_fSeconds) override;
    void Respawn(const CKVector3* a_pPosition = nullptr) override;
    void SetHidden(bool a_bHidden) override;

    void SetBlinkRate(f32 a_fRate, f32 a_fStep); // flashes a second, and how many more after each
    void Disarm();
    bool HasExploded() const { return m_bExploded; }
    const CKVector3& GetExplosionPoint() const { return m_vExplosionPos; }

    f32 m_fFuseTime = 10.0f;
    f32 m_fBlinkThreshold = 4.0f; // seconds before the end
    CKSoundList* m_pBeepSounds = nullptr;

private:
    enum Sound : u32
    {
        k_BangSound = 2,
    };
    void Blink(f32 a_fSeconds);

    bool m_bExploded = false;
    CKVector3 m_vExplosionPos;
    f32 m_fBlinkRate = 2.0f;
    f32 m_fBlinkRateStep = 0.0f;
    f32 m_fBlinkTimer = 0.0f;
};
