#pragma once

// Doors and gates, which only lead from step to step.

#include "script/cinematics/CKCinematicNodeBase.h"

class CKCinematicGateBase : public CKClass<CKCinematicGateBase, CKCinematicNodeBase, 12, 34>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    void Start() override; // one more has arrived
    void Update(const CKTimer& a_rTimer) override;
    void Finish() override;
    void Stop() override {}
    void Abort() override;

    u32 m_ui32Arrivals = 0;
    u32 m_ui32ArrivalsNeeded = 0;

protected:
    virtual bool IsOpen() const { return true; } // with those who have arrived
    virtual bool OpensAtOnce() const { return true; }
};

// Goes on when all have arrived.
class CKLogicalAnd : public CKClass<CKLogicalAnd, CKCinematicGateBase, 8, 1>
{
protected:
    bool IsOpen() const override { return m_ui32ArrivalsNeeded == 0 || m_ui32Arrivals == m_ui32ArrivalsNeeded; }
};

// Goes on with the first one.
class CKLogicalOr : public CKClass<CKLogicalOr, CKCinematicGateBase, 8, 2>
{
protected:
    bool IsOpen() const override { return m_ui32Arrivals == 1; }
};

// Where a scene begins. It is never active itself.
class CKStartDoor : public CKClass<CKStartDoor, CKCinematicGateBase, 8, 17>
{
public:
    void Start() override;
    void Update(const CKTimer& a_rTimer) override {}
    void Finish() override {}
    void Abort() override {}
};

// Where a branch ends, and the whole scene if it says so.
class CKEndDoor : public CKClass<CKEndDoor, CKCinematicGateBase, 8, 31>
{
protected:
    bool OpensAtOnce() const override { return false; } // the scene must see it first
};
