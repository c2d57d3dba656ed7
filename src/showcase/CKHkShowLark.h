#pragma once

// A lark. In its cage it hops and chirps; let out, it rises singing, circles, and settles on its perch, from where it
// goes up again now and then.
//
// Its node stands on the bird's feet, faces along its `at`, and hangs from nothing that comes and goes.

#include "core/CKMath.h"
#include "showcase/CKHkShowSoundSource.h"

class CKHkShowLark : public CKClass<CKHkShowLark, CKHkShowSoundSource, 2, 441>
{
public:
    static constexpr f32 k_fInSight = 42.0f; // metres; farther away it isn't drawn

    void TransferBody(CKBodyIo& a_rIo) override;
    void Update(const CKTimer& a_rTimer) override;

    void SitInCage(const CKMatrix& a_rPlace); // in every frame that it spends there
    void LetOut();
    void SitOnPerch(); // at once

    CNode* m_pWings = nullptr; // spread; they hang from it
    CKVector3 m_vPerch;

private:
    enum class State : u8
    {
        InCage,
        Rises,
        Settles,
        Sits,
    };

    void Fly(f32 a_fFrameTime);
    void Sit();
    void Pose(const CKVector3& a_vFacing, f32 a_fHop);
    CKVector3 GetGoal() const;

    State m_eState = State::InCage;
    f32 m_fTime = 0.0f; // in this state
    f32 m_fRest = 0.0f; // how long it sits
    CKVector3 m_vStart; // of its flight
    CKVector3 m_vAway;  // from the viewer
    CKVector3 m_vPosition;
    CKVector3 m_vVelocity;
};
