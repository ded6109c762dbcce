/*
 * Shares one object among several pointers by counting holders. A constructor given a pointer or
 * another holder adds a reference through Take, a move hands the reference over without touching
 * the count, and the destructor gives it back with Release.
 */
#pragma once

#include "GMP_RefCount.h"

#include <cstddef>
#include <type_traits>
#include <utility>

namespace GMP {

/// Counted pointer. Null when new; copies share the object, and several holders change it in place.
template <class T>
class RefCountPtrC {
public:
    RefCountPtrC() = default;
    RefCountPtrC(std::nullptr_t) {}
    // Implicit, so a raw pointer can be assigned or returned where a counted one is expected.
    RefCountPtrC(T* object) : m_pObject(object) { Take(); }
    RefCountPtrC(const RefCountPtrC& other) : m_pObject(other.m_pObject) { Take(); }
    RefCountPtrC(RefCountPtrC&& other) noexcept : m_pObject(std::exchange(other.m_pObject, nullptr)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> RefCountPtrC(const RefCountPtrC<U>& other) : RefCountPtrC(other.Get()) {}
    ~RefCountPtrC()
    {
        if (m_pObject != nullptr) {
            m_pObject->Release();
        }
    }
    // Passing by value does the counting: the copy or move is made before the swap, and the
    // parameter's destructor releases the old object afterwards. Self-assignment leaves the count
    // as it was.
    RefCountPtrC& operator=(RefCountPtrC other) noexcept
    {
        std::swap(m_pObject, other.m_pObject);
        return *this;
    }

    T* Get() const { return m_pObject; }
    T* operator->() const { return m_pObject; }
    T& operator*() const { return *m_pObject; }
    bool IsNull() const { return m_pObject == nullptr; }
    explicit operator bool() const { return m_pObject != nullptr; }
    friend bool operator==(const RefCountPtrC& a, const RefCountPtrC& b) { return a.m_pObject == b.m_pObject; }

    /// Null when the object is of another class.
    template <class U>
    RefCountPtrC<U> Cast() const
    {
        return RefCountPtrC<U>(dynamic_cast<U*>(m_pObject));
    }

private:
    void Take()
    {
        if (m_pObject != nullptr) {
            m_pObject->AddRef();
        }
    }

    T* m_pObject = nullptr;
};

}  // namespace GMP
