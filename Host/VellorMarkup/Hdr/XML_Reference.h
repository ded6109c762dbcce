/*
 * Keeps objects alive by a count stored in the object itself. Each smart pointer adds one when it
 * takes an object and removes one when it goes, and the removal that reaches zero deletes the
 * object. Counted objects must therefore come from new.
 */
#pragma once

#include "API_Export.h"

#include <type_traits>
#include <utility>

namespace XML {

/// Count of holders. A new object has none, the last holder deletes it.
class VELLOR_EXPORT RGCRefCntC {
public:
    RGCRefCntC() = default;
    RGCRefCntC(const RGCRefCntC&) {}  ///< nobody holds the copy
    // Holders belong to the object and not to its value, so assignment leaves the count alone.
    RGCRefCntC& operator=(const RGCRefCntC&) { return *this; }
    virtual ~RGCRefCntC() = default;

    void AddRef() { ++m_iCount; }
    void Release()
    {
        if (--m_iCount == 0) {
            delete this;
        }
    }

private:
    int m_iCount = 0;
};

/// The pointer that counts.
template <class T>
class RGCRefC {
public:
    RGCRefC(T* object = nullptr) : m_pObject(object)
    {
        if (m_pObject != nullptr) {
            m_pObject->AddRef();
        }
    }
    RGCRefC(const RGCRefC& other) : RGCRefC(other.m_pObject) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> RGCRefC(const RGCRefC<U>& other) : RGCRefC(other.Get()) {}
    ~RGCRefC()
    {
        if (m_pObject != nullptr) {
            m_pObject->Release();
        }
    }
    // The parameter is already a counted copy. After the swap it carries the old object and
    // releases it on return, so assigning a pointer to itself does not drop the count to zero.
    RGCRefC& operator=(RGCRefC other) noexcept
    {
        std::swap(m_pObject, other.m_pObject);
        return *this;
    }

    T* operator->() const { return m_pObject; }
    T* Get() const { return m_pObject; }
    bool IsNull() const { return m_pObject == nullptr; }

private:
    T* m_pObject;
};

}  // namespace XML
