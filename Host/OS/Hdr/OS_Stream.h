/*
 * Gives code that reads or writes a stream one set of calls, whatever class stands behind it. The
 * three interfaces form a single chain, so an IStream pointer also serves where only sequential
 * reading and writing is asked for. Outcomes come back as the return value, counts and objects
 * through pointers.
 */
#pragma once

#include "API_Export.h"

#include <cstdint>

// Result codes and stream interfaces of the component model that reports and tables are written against.

using HRESULT = std::int32_t;  ///< failures are negative

inline constexpr HRESULT S_OK = 0;
// Not negative, so a test for failure lets it pass, while a comparison with S_OK does not.
inline constexpr HRESULT S_FALSE = 1;
// The literal is above the largest int32_t, and the cast wraps it: 2147549183 - 4294967296 =
// -2147418113, hence a failure.
inline constexpr HRESULT E_UNEXPECTED = static_cast<HRESULT>(0x8000FFFF);
inline constexpr HRESULT E_NOTIMPL = static_cast<HRESULT>(0x80004001);
inline constexpr HRESULT E_NOINTERFACE = static_cast<HRESULT>(0x80004002);

struct IID {
    std::uint32_t m_iValue;
    friend bool operator==(const IID&, const IID&) = default;
};

inline constexpr IID IID_IUnknown{0x00000000};
inline constexpr IID IID_ISequentialStream{0x0C733A30};
inline constexpr IID IID_IStream{0x0000000C};

class VELLOR_EXPORT IUnknown {
public:
    virtual ~IUnknown() = default;
    // The pointer comes back untyped, so it must be cast to the very interface that the id names.
    virtual HRESULT QueryInterface(const IID& id, void** object) = 0;
    virtual std::uint32_t AddRef() = 0;
    virtual std::uint32_t Release() = 0;
};

class VELLOR_EXPORT ISequentialStream : public IUnknown {
public:
    virtual HRESULT Read(void* data, std::uint32_t size, std::uint32_t* read) = 0;
    virtual HRESULT Write(const void* data, std::uint32_t size, std::uint32_t* written) = 0;
};

class VELLOR_EXPORT IStream : public ISequentialStream {
public:
    struct StatT {
        std::uint64_t m_iSize;
    };

    // The move is signed, so it can lead backwards from the origin.
    virtual HRESULT Seek(std::int64_t move, std::uint32_t origin, std::uint64_t* position) = 0;
    virtual HRESULT SetSize(std::uint64_t size) = 0;
    virtual HRESULT CopyTo(IStream* target, std::uint64_t size, std::uint64_t* read, std::uint64_t* written) = 0;
    virtual HRESULT Commit(std::uint32_t flags) = 0;
    virtual HRESULT Revert() = 0;
    virtual HRESULT LockRegion(std::uint64_t offset, std::uint64_t size, std::uint32_t type) = 0;
    virtual HRESULT UnlockRegion(std::uint64_t offset, std::uint64_t size, std::uint32_t type) = 0;
    virtual HRESULT Stat(StatT* stat, std::uint32_t flags) = 0;
    virtual HRESULT Clone(IStream** stream) = 0;
};
