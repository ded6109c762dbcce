#pragma once

#include "API_Export.h"

namespace GUI {
class FunctionKeyI;
}

namespace GBL {

/// What SHIFT F3 of a GNSS screen switches: remembered, without another effect.
class VELLOR_EXPORT OptionC {
public:
    void Bind(int /*keyIndex*/, GUI::FunctionKeyI*) {}
    void Reset() { m_bOn = false; }
    bool IsOn() const { return m_bOn; }
    void SetOn(bool on) { m_bOn = on; }

private:
    bool m_bOn = false;
};

}  // namespace GBL
