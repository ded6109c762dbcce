#pragma once

#include "API_String.h"
#include "GUI_FunctionKey.h"

#include <array>
#include <optional>

namespace GUI {

/// A key with an empty label works like any other.
struct KeyC {
    StringC Label;
    bool Shown = false;
    bool Enabled = false;
    FunctionKeyI* Handler = nullptr;
};

/// The keys of one application, controller or dialog, by their KeyT.
class VELLOR_EXPORT FunctionKeyEventI : public FunctionKeyI {
public:
    static constexpr int KeyCount = 12;

    ~FunctionKeyEventI() override;

    /// Without a handler it is this object's own.
    void SetKey(int index, const StringC& label, bool enabled = true, FunctionKeyI* handler = nullptr);
    void RemoveKey(int index);
    void ShowKey(int index, bool show);  ///< keeps the definition, as the next one
    void EnableKey(int index, bool enable);
    const KeyC* GetKey(int index) const;  ///< null when not set
    void RefreshKeys();

private:
    friend class FunctionKeyI;
    void RemoveKeysOf(const FunctionKeyI* handler);

    std::array<std::optional<KeyC>, KeyCount> m_keys;
};

}  // namespace GUI
