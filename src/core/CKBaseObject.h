#pragma once

// The roots of all engine classes and the phases that the game loop sends them.

#include "core/CKLoadContext.h"
#include "core/CKTypes.h"
#include "core/CKUniqueId.h"

class CKBodyIo;
class CKCallbackDescriptor;
class CKMessagePayload;
class CKStateRecord;
class CKTimer;
struct CKAppConfig;

// Identity of a class: the category in bits 0-5, the class id in bits 6-16.
using CKFullClassId = u32;

constexpr CKFullClassId MakeFullClassId(u32 a_ui32Category, u32 a_ui32ClassId)
{
    return a_ui32Category | a_ui32ClassId << 6;
}
constexpr u32 GetCategoryOf(CKFullClassId a_FullId)
{
    return a_FullId & 0x3F;
}
constexpr u32 GetClassIdOf(CKFullClassId a_FullId)
{
    return a_FullId >> 6 & 0x7FF;
}

// Category of the bases that only exist for type tests.
constexpr u32 k_ui32AbstractCategory = 62;

// Root of everything that the class registry creates.
class CKRegisteredBase
{
public:
    // Non-zero: created and destroyed with the file that lists the object. A class that differs from its base declares
    // its own constant: the loader has to know before there is an object.
    static constexpr u8 k_ui8FileOwned = 0;

    CKRegisteredBase() = default;
    CKRegisteredBase(const CKRegisteredBase&) = delete;
    CKRegisteredBase& operator=(const CKRegisteredBase&) = delete;
    virtual ~CKRegisteredBase() = default;

    virtual bool IsKindOf(CKFullClassId) const { return false; }
    virtual u32 GetCategory() const = 0;
    virtual u32 GetClassId() const = 0;
    CKFullClassId GetFullClassId() const { return MakeFullClassId(GetCategory(), GetClassId()); }
    virtual u8 IsFileOwned() const { return k_ui8FileOwned; }

    virtual void ReleaseLinks() {}
    virtual void Unload() {}
    // Answers a CKMessageAnswer: 0 when the message was handled.
    virtual i32 HandleMessage(u16 a_ui16Message, const CKMessagePayload& a_rPayload) { return 1; }
    virtual bool FindObject(u32 a_ui32Category, u32 a_ui32ClassId, u32 a_ui32Index, CKRegisteredBase*& a_rpObject)
    {
        return false;
    }
};

// Root of the objects that files hold.
class CKBaseObject : public CKRegisteredBase
{
public:
    static constexpr CKFullClassId k_FullClassId = MakeFullClassId(12, 0);
    static constexpr u8 k_ui8FileOwned = 1;

    bool IsKindOf(CKFullClassId a_FullId) const override { return a_FullId == k_FullClassId; }
    u8 IsFileOwned() const override { return k_ui8FileOwned; }

    // The object's fields in a file or a save, for reading and writing alike.
    virtual void TransferBody(CKBodyIo& a_rIo) {}
    // Reading has ended, perhaps early, and nobody has followed a reference yet: cuts those that lead in a circle.
    virtual void CheckLinks() {}
    // Every object of a file has been read.
    virtual void AfterLoad(CKLoadContext a_eContext) {}
    // Whoever has something to store in this kind of save hands itself to the saving manager.
    virtual void RegisterForSave(CKLoadContext a_eSave) {}

    // What sectors usually hold. It makes itself known to nobody while its body is read, so the game may go on
    // meanwhile.
    virtual bool IsScenery() const { return false; }
    // 0: a level is about to have its stored state restored and to start; 1: the level is about to restart.
    virtual void Notify(u32 a_ui32Kind) {}
    virtual i32 ApplyState(const CKStateRecord& a_rState) { return 1; }
    // Fills in the callback of a numbered action or condition; 0 when the object serves it.
    virtual i32 BindAction(CKCallbackDescriptor& a_rDescriptor, u32 a_ui32Kind) { return 1; }

    virtual const CKUniqueId* GetUid() const { return nullptr; }
    virtual void SetUid(const CKUniqueId& a_rUid);
    virtual const char* GetDebugName() const;
};

// The type test of every class, and the checked cast. Works for null.
template <class T>
bool IsA(const CKRegisteredBase* a_pObject)
{
    return a_pObject && a_pObject->IsKindOf(T::k_FullClassId);
}
template <class T>
T* CastTo(CKRegisteredBase* a_pObject)
{
    return IsA<T>(a_pObject) ? static_cast<T*>(a_pObject) : nullptr;
}
template <class T>
const T* CastTo(const CKRegisteredBase* a_pObject)
{
    return IsA<T>(a_pObject) ? static_cast<const T*>(a_pObject) : nullptr;
}

// Gives a class its identity: class CKHkDoor : public CKClass<CKHkDoor, CKHkMecaBase, 2, 101>.
template <class Self, class Base, u32 Category, u32 ClassId>
class CKClass : public Base
{
public:
    using Super = Base;
    using ClassSelf = Self;
    static constexpr CKFullClassId k_FullClassId = MakeFullClassId(Category, ClassId);

    using Base::Base;

    bool IsKindOf(CKFullClassId a_FullId) const override
    {
        return a_FullId == k_FullClassId || Base::IsKindOf(a_FullId);
    }
    u32 GetCategory() const override { return Category; }
    u32 GetClassId() const override { return ClassId; }
    u8 IsFileOwned() const override { return Self::k_ui8FileOwned; }
};

// Base of managers, services, groups, game objects, bundles, the level and the game loop.
class CKUpdatableBase : public CKClass<CKUpdatableBase, CKBaseObject, k_ui32AbstractCategory, 15>
{
public:
    static constexpr u32 k_ui32DefaultPriority = 0x7FFFFFFF;

    virtual void OnLevelStart() {}
    virtual void OnLevelRestart() {}
    virtual void OnRestartBegin() {} // begins a level restart
    virtual void PrepareEvent() {}   // ends a level restart
    virtual void OnStopBegin() {}    // begins a level stop
    virtual void OnLevelStop() {}
    virtual void Freeze() {}
    virtual void Unfreeze() {}
    virtual void Update(const CKTimer& a_rTimer) {}

    virtual void OnSectorLoadedEarly(u32 a_ui32Sector) {}
    virtual void OnSectorLoaded(u32 a_ui32Sector) {}
    virtual void OnSectorUnloaded(u32 a_ui32Sector) {}
    virtual void OnSectorUnloadedLate(u32 a_ui32Sector) {}

    CKUpdatableBase* m_pNextUpdate = nullptr;
    u32 m_ui32Priority = k_ui32DefaultPriority; // higher ones are updated first
};

// Graphics, input, sound and the services' manager.
class CKManagerBase : public CKClass<CKManagerBase, CKUpdatableBase, k_ui32AbstractCategory, 12>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    // 1 on success, otherwise a failure code.
    virtual i32 Init(CKAppConfig& a_rConfig) { return 1; }
    virtual void Shutdown() {}
    virtual void PreUpdate(const CKTimer& a_rTimer) {}
    virtual void PostUpdate(const CKTimer& a_rTimer) {}
    virtual void OnFirstFrame() {}
    virtual void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) {}
    virtual void OnLanguageUnloading() {}
};

// A subsystem of the levels. All exist for the whole run; a level file lists those that are active.
class CKSrvBase : public CKClass<CKSrvBase, CKUpdatableBase, 1, 0>
{
public:
    static constexpr u8 k_ui8FileOwned = 0;

    virtual i32 Init() { return 1; }
    virtual void Shutdown() {}
    virtual void OnFirstFrame() {}
    virtual void OnLanguageLoaded(u32 a_ui32Value, u32 a_ui32Unused) {}
    virtual void OnLanguageUnloading() {}
};
