#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace UTL {

/// Counts the number at the end of a text up and keeps its width: "_01", "_02".
class VELLOR_EXPORT TextIncrementerC {
public:
    explicit TextIncrementerC(const StringC& text, int step = 1);

    bool Inc();  ///< false, and unchanged, when the text would pass 16 characters
    StringC GetText() const { return m_strText; }

private:
    StringC m_strText;
    int m_iStep;
};

}  // namespace UTL
