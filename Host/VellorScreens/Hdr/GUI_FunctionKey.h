#pragma once

#include "API_Export.h"

#include <vector>

namespace GUI {

class FunctionKeyEventI;

/// Handlers of the function keys. The bases pass the press on outwards: to the dialog, the controller, its parents and
/// the application.
class VELLOR_EXPORT FunctionKeyI {
public:
    FunctionKeyI() = default;
    FunctionKeyI(const FunctionKeyI&) {}  ///< keys stay with the handler that they were set for
    FunctionKeyI& operator=(const FunctionKeyI&) { return *this; }
    virtual ~FunctionKeyI();  ///< takes its keys with it

    virtual void OnF1Pressed() { PassOn(0); }
    virtual void OnF2Pressed() { PassOn(1); }
    virtual void OnF3Pressed() { PassOn(2); }
    virtual void OnF4Pressed() { PassOn(3); }
    virtual void OnF5Pressed() { PassOn(4); }
    virtual void OnF6Pressed() { PassOn(5); }
    virtual void OnSHF1Pressed() { PassOn(6); }
    virtual void OnSHF2Pressed() { PassOn(7); }
    virtual void OnSHF3Pressed() { PassOn(8); }
    virtual void OnSHF4Pressed() { PassOn(9); }
    virtual void OnSHF5Pressed() { PassOn(10); }
    virtual void OnSHF6Pressed() { PassOn(11); }

    virtual void SetConfigKey() {}

private:
    friend class FunctionKeyEventI;
    void PassOn(int index);

    std::vector<FunctionKeyEventI*> m_keyOwners;  ///< others that have a key with this handler
};

/// 0 to 5 are F1 to F6, 6 to 11 SHIFT F1 to SHIFT F6.
VELLOR_EXPORT void CallKeyHandler(FunctionKeyI& handler, int index);

}  // namespace GUI
