#pragma once

#include "API_Export.h"

namespace UTL {

/// Whether an application or menu entry may start; asked before it is offered and before it runs.
class VELLOR_EXPORT ExecuteTesterI {
public:
    virtual ~ExecuteTesterI() = default;
    virtual bool CanExecute() const = 0;
};

}  // namespace UTL
