#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <string>
#include <type_traits>

namespace CPI {

/// What an archive takes; no others, or a pointer would become a bool.
template <class T>
concept ArchiveValueT = std::is_same_v<T, bool> || std::is_same_v<T, char> || std::is_same_v<T, unsigned char> ||
    std::is_same_v<T, short> || std::is_same_v<T, unsigned short> || std::is_same_v<T, int> ||
    std::is_same_v<T, unsigned> || std::is_same_v<T, long long> || std::is_same_v<T, float> ||
    std::is_same_v<T, double> || std::is_same_v<T, StringC>;

/// A record of values without names, read in the order in which they were written. Made for one Load or one Store.
class VELLOR_EXPORT ArchiveC {
public:
    virtual ~ArchiveC() = default;
    /// False when nothing is stored or it is damaged: a normal answer.
    virtual bool Load();
    /// False: the old record is still whole. Nothing reaches the medium before, everything has when it is true.
    virtual bool Store();

    /// False when nothing was loaded or set.
    bool GetVersionNumber(unsigned* version) const;
    bool SetVersionNumber(unsigned version);

    /// Exactly what was written. Another type, or nothing left: false, and value and place unchanged.
    template <ArchiveValueT T>
    bool Read(T& value)
    {
        if constexpr (std::is_same_v<T, StringC>) {
            return ReadText(value);
        } else {
            return ReadBytes(GetType<T>(), &value, sizeof value);
        }
    }
    /// Everything that was written has been read. Settings that came later than the record begin here.
    bool IsAtEnd() const { return m_uPlace == m_strValues.size(); }
    /// For settings: one that the record lacks stays as it is, and the answer is true.
    template <ArchiveValueT T>
    bool ReadIfThere(T& value)
    {
        return IsAtEnd() || Read(value);
    }
    template <ArchiveValueT T>
    bool Write(const T& value)
    {
        if constexpr (std::is_same_v<T, StringC>) {
            WriteText(value);
        } else {
            WriteBytes(GetType<T>(), &value, sizeof value);
        }
        return true;
    }

protected:
    ArchiveC() = default;
    virtual bool LoadBytes(std::string& bytes) = 0;
    virtual bool StoreBytes(const std::string& bytes) = 0;

private:
    /// The numbers are stored.
    enum TypeT : char {
        AT_Bool = 1,
        AT_Char,
        AT_UChar,
        AT_Short,
        AT_UShort,
        AT_Int,
        AT_UInt,
        AT_Long,
        AT_Float,
        AT_Double,
        AT_Text
    };

    template <class T>
    static constexpr TypeT GetType()
    {
        return std::is_same_v<T, bool>             ? AT_Bool
               : std::is_same_v<T, char>           ? AT_Char
               : std::is_same_v<T, unsigned char>  ? AT_UChar
               : std::is_same_v<T, short>          ? AT_Short
               : std::is_same_v<T, unsigned short> ? AT_UShort
               : std::is_same_v<T, int>            ? AT_Int
               : std::is_same_v<T, unsigned>       ? AT_UInt
               : std::is_same_v<T, long long>      ? AT_Long
               : std::is_same_v<T, float>          ? AT_Float
                                                   : AT_Double;
    }
    bool ReadBytes(TypeT type, void* value, std::size_t size);
    void WriteBytes(TypeT type, const void* value, std::size_t size);
    bool ReadText(StringC& value);
    void WriteText(const StringC& value);

    std::string m_strValues;
    std::size_t m_uPlace = 0;
    unsigned m_uVersion = 0;
    bool m_bVersion = false;
};

}  // namespace CPI
