#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <vector>

namespace ABL {

/// A display mask is a named page of survey values that the user put together. Each sensor has masks 0 to 2; the key is
/// the sensor kind.
class VELLOR_EXPORT DisplayMasksC {
public:
    static constexpr int MASK_COUNT = 3;

    static bool IsInUse(int mask, int, int key);
    static StringC GetName(int mask, int key);
    /// -1 when unknown.
    static int Find(const StringC& name, int key);

    /// Lines by kind of CreateCtrl; an empty list takes the mask out of use.
    static void SetLines(int mask, int key, const StringC& name, const std::vector<int>& kinds);
    static std::vector<int> GetLines(int mask, int key);
};

}  // namespace ABL
