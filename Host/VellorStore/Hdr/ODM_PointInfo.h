#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace ODM {

/// Remark on a point.
class VELLOR_EXPORT PointInfoC {
public:
    const StringC& GetText() const { return m_strText; }
    void SetText(const StringC& text) { m_strText = text; }
    /// No effect.
    void SetKind(int, int = 0) {}

private:
    StringC m_strText;
};

}  // namespace ODM
