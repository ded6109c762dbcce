#pragma once

#include "API_Export.h"

#include <vector>

namespace GUI {

class FunctionKeyEventI;

/// The keys by their index.
enum KeyT { F1, F2, F3, F4, F5, F6, SHIFT_F1, SHIFT_F2, SHIFT_F3, SHIFT_F4, SHIFT_F5, SHIFT_F6 };

/// Handlers of the function keys. The bases pass the press on outwards: to the dialog, the controller, its parents and
/// the application.
class VELLOR_EXPORT FunctionKeyI {
public:
    using enum KeyT;

    FunctionKeyI() = default;
    FunctionKeyI(const FunctionKeyI&) {}  ///< keys stay with the handler that they were set for
    FunctionKeyI& operator=(const FunctionKeyI&) { return *this; }
    virtual ~FunctionKeyI();  ///< takes its keys with it

    virtual void OnF1Pressed() { PassOn(F1); }
    virtual void OnF2Pressed() { PassOn(F2); }
    virtual void OnF3Pressed() { PassOn(F3); }
    virtual void OnF4Pressed() { PassOn(F4); }
    virtual void OnF5Pressed() { PassOn(F5); }
    virtual void OnF6Pressed() { PassOn(F6); }
    virtual void OnSHF1Pressed() { PassOn(SHIFT_F1); }
    virtual void OnSHF2Pressed() { PassOn(SHIFT_F2); }
    virtual void OnSHF3Pressed() { PassOn(SHIFT_F3); }
    virtual void OnSHF4Pressed() { PassOn(SHIFT_F4); }
    virtual void OnSHF5Pressed() { PassOn(SHIFT_F5); }
    virtual void OnSHF6Pressed() { PassOn(SHIFT_F6); }

    virtual void SetConfigKey() {}

private:
    friend class FunctionKeyEventI;
    void PassOn(int index);

    std::vector<FunctionKeyEventI*> m_keyOwners;  ///< others that have a key with this handler
};

VELLOR_EXPORT void CallKeyHandler(FunctionKeyI& handler, int index);

}  // namespace GUI
