#pragma once

// A step that does something as long as it is active: it moves an actor, plays a sound, drives the view. Whether it
// runs at all, and that it ends exactly once, is decided here; the classes say what happens then.

#include "core/CKMath.h"
#include "script/cinematics/CKCinematicNodeBase.h"

class CAnimBlendDriver;
class CKCinematicSceneData;
class CKHkBase;
class CKSekensElementBase;
class CNode;

class CKCinematicBlocBase : public CKClass<CKCinematicBlocBase, CKCinematicNodeBase, 12, 33>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Start() final;
    void Update(const CKTimer& a_rTimer) final;
    void Finish() final;
    void Stop() override;
    void Abort() final;

    virtual bool NeedsHeldActor() const { return false; }
    virtual bool ClaimsActor() const { return false; } // only one such step can have him
    virtual u32 GetActorAnimCount() const { return 0; }
    virtual i32 GetActorAnim(u32 a_ui32Index) const { return -1; }

    // Who acts; null while he is missing or his sector is away. Ask anew in every frame.
    CKHkBase* GetActorObject() const;
    CNode* GetActorNode() const;
    bool IsActorMissing() const { return m_pActor && !GetActorNode(); } // not so for a step without an actor

    CKCinematicSceneData* m_pActor = nullptr;
    CKSekensElementBase* m_pSpeechElement = nullptr; // the step ends when it has been spoken
    f32 m_fBlendTime = 0.0f;                         // into the actor's animations

protected:
    enum class End : u8
    {
        Finished,
        Stopped,
        Aborted,
    };

    // It has joined the scene. It may finish at once.
    virtual void OnStart() {}
    virtual void OnUpdate(const CKTimer& a_rTimer) {}
    // Once for each start: gives back all that it has taken. Its links fire afterwards.
    virtual void OnEnd(End a_eEnd) {}

    void EndNow(End a_eEnd); // unless it has ended

    // The actor's animations, by their index in his list. Without the clip or the actor nothing happens.
    bool HasActorAnim(i32 a_i32Index) const;
    void PlayActorAnim(i32 a_i32Index, f32 a_fStartTime = 0.0f); // faded in over the blend time
    f32 GetActorAnimDuration(i32 a_i32Index) const;
    f32 GetActorAnimTime() const; // in the current loop
    void AdvanceActorAnim(f32 a_fTime);
    bool IsActorAnimEnding(f32 a_fWithin) const; // or there is nothing that could end

    CKVector3 m_ActorScale = {1.0f, 1.0f, 1.0f}; // along his at, right and up axes

private:
    bool MayRun();
    bool TakeActor();       // from other steps; false: somebody is being stopped for his sake already
    bool HasSpeechPassed(); // and the step has ended with it
    void ReadActorScale();

    bool m_bHeardSpeech = false;
};
