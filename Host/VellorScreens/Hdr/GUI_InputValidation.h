#pragma once

#include "API_Export.h"

namespace GUI {

/// The side of an input that a dialog checks before it closes.
class VELLOR_EXPORT InputValidationC {
public:
    virtual ~InputValidationC() = default;

    /// The user may clear a field all the same; only Validate objects.
    virtual void SetEmptyAllowed(bool allowed) { m_bEmptyAllowed = allowed; }
    virtual bool IsEmptyAllowed() const { return m_bEmptyAllowed; }

    virtual bool IsEmpty() const { return false; }
    /// 0 valid, 1 missing, 2 refused, after telling the user.
    virtual int Validate() { return IsEmpty() && !IsEmptyAllowed() ? 1 : 0; }

private:
    bool m_bEmptyAllowed = false;
};

}  // namespace GUI
