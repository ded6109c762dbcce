/*
 * Describes one picture by file name parts, caption, pixel size and time, without holding or
 * opening the picture itself. The path has to be put together from name and extension by the user
 * of the class.
 */
#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace SDI {

/// A picture of a job: <job folder>/Images/<name>.<extension>. An empty name ends every walk over a list.
class VELLOR_EXPORT ImgImageC {
public:
    // The reference shows later changes by SetName and must not outlive the image.
    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    const StringC& GetExtension() const { return m_strExtension; }
    void SetExtension(const StringC& extension) { m_strExtension = extension; }
    const StringC& GetDescription() const { return m_strDescription; }
    void SetDescription(const StringC& description) { m_strDescription = description; }
    /// Pixels.
    unsigned short GetWidth() const { return m_uWidth; }
    // Holds up to 65535; a larger value wraps on conversion, 65536 to 0.
    void SetWidth(unsigned short width) { m_uWidth = width; }
    /// Pixels.
    unsigned short GetHeight() const { return m_uHeight; }
    void SetHeight(unsigned short height) { m_uHeight = height; }
    /// Date-time.
    double GetTimeStamp() const { return m_dTimeStamp; }
    void SetTimeStamp(double timeStamp) { m_dTimeStamp = timeStamp; }

private:
    StringC m_strName;
    StringC m_strExtension;
    StringC m_strDescription;
    unsigned short m_uWidth = 0;
    unsigned short m_uHeight = 0;
    double m_dTimeStamp = 0.0;
};

}  // namespace SDI
