#pragma once

// A step of a scene. Steps that have ended start and stop others through their links, which lie in the scene.

#include "core/CKBaseObject.h"

class CKCinematicScene;

class CKCinematicNodeBase : public CKClass<CKCinematicNodeBase, CKBaseObject, 8, 32>
{
public:
    enum Flag : u32
    {
        k_Active = 1 << 0,
        k_Ticked = 1 << 1, // updated in every frame while it is active
        k_Done = 1 << 2,   // it has ended in this run
        k_EndsScene = 1 << 3,
        k_FiresLinks = 1 << 4,
        k_Once = 1 << 5, // in each run
    };
    enum Message : u16
    {
        k_MessageStart = 0x500,
        k_MessageStop = 0x501,
    };
    static constexpr u16 k_ui16NoLink = 0xFFFF;

    i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) override;

    virtual void Prepare() {}
    virtual void Start() = 0;
    virtual void Update(const CKTimer& a_rTimer) = 0;
    virtual void Finish() = 0; // by itself
    virtual void Stop() = 0;   // by others; the links fire all the same
    virtual void Abort() = 0;  // the scene ends; nothing fires, and the scene has taken it from its list
    virtual void Pause() {}
    virtual void Resume() {}
    virtual void OnSectorUnloaded(u32 a_ui32Sector) {} // while it is active; the sector is still there
    virtual void OnSceneEnd() {}                       // whether it was active or not

    bool IsActive() const { return HasFlag(k_Active); }
    bool IsDone() const { return HasFlag(k_Done); }
    bool HasFlag(u32 a_ui32Flag) const { return (m_ui32Flags & a_ui32Flag) != 0; }
    bool HasLinks() const { return m_ui16FirstStart != k_ui16NoLink || m_ui16FirstStop != k_ui16NoLink; }

    // Its links are one run of the scene's list, first those that start others, then those that stop.
    u16 m_ui16FirstStart = k_ui16NoLink;
    u16 m_ui16FirstStop = k_ui16NoLink;
    u16 m_ui16LinkCount = 0;
    u32 m_ui32Flags = 0; // Flag; higher bits belong to the classes
    CKBaseObject* m_pReserved = nullptr;
    CKCinematicScene* m_pScene = nullptr;

protected:
    void Join();      // the scene's active steps
    bool Leave();     // them, done; false: it wasn't there
    void FireLinks(); // if it does so
};
