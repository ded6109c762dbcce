#include "SDI_Version.h"

namespace SDI {

// 8 bits each for the first two and 16 for the build.
VersionC::VersionC(unsigned number)
    : m_uMajor(static_cast<unsigned short>(number >> 24)),
      m_uMinor(static_cast<unsigned short>(number >> 16 & 0xFF)),
      m_uBuild(static_cast<unsigned short>(number & 0xFFFF))
{
}

unsigned VersionC::GetNumber() const
{
    return static_cast<unsigned>(m_uMajor) << 24 | (m_uMinor & 0xFFU) << 16 | m_uBuild;
}

StringC VersionC::GetText() const
{
    StringC text;
    text.Format(L"%u.%u.%u", m_uMajor, m_uMinor, m_uBuild);
    return text;
}

}  // namespace SDI
