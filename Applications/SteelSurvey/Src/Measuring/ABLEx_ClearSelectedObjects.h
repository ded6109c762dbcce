#pragma once

#include "ABL_TapMapCommand.h"

namespace ABLEx {

/// What the selection of a map tells after one of these commands, in place of the type of a tapped object.
inline constexpr int SELECTION_CLEARED = 15;

class ClearSelectedObjectCommand : public ABL::ClearSelectedObjectCommandC {
public:
    bool Execute() override;
};

class ClearSelectedObjectsCommand : public ABL::ClearSelectedObjectsCommandC {
public:
    bool Execute() override;
};

}  // namespace ABLEx
