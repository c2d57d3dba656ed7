#pragma once

// What a speech sequence consists of: lines, and markers between them, which scenes wait for.

#include "core/CKBaseObject.h"

class CKLocText;
class CKSekens;

class CKSekensElementBase : public CKClass<CKSekensElementBase, CKBaseObject, 12, 406>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    virtual bool IsInterruptible() const = 0;
    virtual bool IsEntry() const = 0; // a start may begin here
    virtual const CKLocText* GetLineText() const = 0;

    f32 m_fTime = 0.0f;   // seconds
    bool m_bDone = false; // playback has passed it since the last start
    CKSekens* m_pSekens = nullptr;
};

// A line. Its time is the pause after its voice, or how long it is shown without one; below 0 it waits for a press.
class CKSekensBlock : public CKClass<CKSekensBlock, CKSekensElementBase, 12, 407>
{
public:
    void TransferBody(CKBodyIo& a_rIo) override;

    bool IsInterruptible() const override { return m_bInterruptible; }
    bool IsEntry() const override { return m_bEntry; }
    const CKLocText* GetLineText() const override { return m_pText; }
    bool WaitsForPress() const { return m_fTime < 0.0f; }

    CKLocText* m_pText = nullptr;
    f32 m_fRemaining = 0.0f; // of the time, while a line without voice is shown
    bool m_bInterruptible = true;
    bool m_bEntry = false;
};

class CKSekensMarker : public CKClass<CKSekensMarker, CKSekensElementBase, 12, 408>
{
public:
    bool IsInterruptible() const override { return true; }
    bool IsEntry() const override { return false; }
    const CKLocText* GetLineText() const override { return nullptr; }
};
