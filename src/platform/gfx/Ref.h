#pragma once

#include "core/CKTypes.h"

#include <atomic>
#include <utility>

namespace gfx
{

// Counts its holders on any thread; the last Release destroys it. A fresh object has one holder, whoever made it.
class Counted
{
public:
    Counted(const Counted&) = delete;
    Counted& operator=(const Counted&) = delete;

    void AddRef() { m_i32References.fetch_add(1, std::memory_order_relaxed); }
    void Release();
    bool AddRefIfAlive(); // for lists that don't hold what they list
    i32 GetReferenceCount() const { return m_i32References.load(std::memory_order_relaxed); }

protected:
    Counted() = default;
    virtual ~Counted() = default;

private:
    std::atomic<i32> m_i32References = 1;
};

// One hold on a counted object. Made from a plain pointer it adds a hold of its own; Adopt takes over an existing one.
template <class T>
class Ref
{
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* a_pObject) : m_pObject(a_pObject)
    {
        if (m_pObject)
            m_pObject->AddRef();
    }
    Ref(const Ref& a_rOther) : Ref(a_rOther.m_pObject) {}
    Ref(Ref&& a_rOther) noexcept : m_pObject(std::exchange(a_rOther.m_pObject, nullptr)) {}
    ~Ref()
    {
        if (m_pObject)
            m_pObject->Release();
    }
    Ref& operator=(Ref a_Other) noexcept
    {
        std::swap(m_pObject, a_Other.m_pObject);
        return *this;
    }

    static Ref Adopt(T* a_pObject)
    {
        Ref ref;
        ref.m_pObject = a_pObject;
        return ref;
    }
    T* Detach() { return std::exchange(m_pObject, nullptr); } // the caller now owes the Release

    T* Get() const { return m_pObject; }
    T* operator->() const { return m_pObject; }
    T& operator*() const { return *m_pObject; }
    explicit operator bool() const { return m_pObject != nullptr; }
    bool operator==(const Ref& a_rOther) const { return m_pObject == a_rOther.m_pObject; }
    bool operator==(const T* a_pObject) const { return m_pObject == a_pObject; }

private:
    T* m_pObject = nullptr;
};

} // namespace gfx
