#pragma once

#include <memory>

namespace FWT {

class PositionSet;

/// A page that edits a set.
class PositionSetEditorI {
public:
    virtual void SetPositionSet(const std::shared_ptr<PositionSet>& set) = 0;

protected:
    ~PositionSetEditorI() = default;
};

}  // namespace FWT
