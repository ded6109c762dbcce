#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace SDI {

/// Version of an application or library. One that could not be read stays 0.
class VELLOR_EXPORT VersionC {
public:
    VersionC(unsigned number = 0);

    unsigned short GetMajor() const { return m_uMajor; }
    void SetMajor(unsigned short number) { m_uMajor = number; }
    unsigned short GetMinor() const { return m_uMinor; }
    void SetMinor(unsigned short minor) { m_uMinor = minor; }
    unsigned short GetBuild() const { return m_uBuild; }
    void SetBuild(unsigned short build) { m_uBuild = build; }
    /// As settings and records keep it.
    unsigned GetNumber() const;
    StringC GetText() const;  ///< "3.2.14"
    bool operator==(const VersionC&) const = default;

private:
    unsigned short m_uMajor = 0;
    unsigned short m_uMinor = 0;
    unsigned short m_uBuild = 0;
};

}  // namespace SDI
