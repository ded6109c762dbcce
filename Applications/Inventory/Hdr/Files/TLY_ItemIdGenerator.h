#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace TLY {

/// Item ids one after the other. Digits and letters at the end of the last one count, each in its own alphabet: Z9 is
/// followed by AA0.
class VELLOR_EXPORT ItemIdGeneratorC {
public:
    void SetLastItemId(const StringC& id) { m_strLastItemId = id; }
    StringC GetLastItemId() const { return m_strLastItemId; }

    // The new one is the last from then on. Empty when there is none, and the last one stays.
    StringC GetNextItemId();
    StringC GetPreviousItemId();

private:
    StringC m_strLastItemId;
};

}  // namespace TLY
