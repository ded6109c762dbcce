#pragma once

#include "API_Export.h"
#include "API_String.h"

#include <map>
#include <string>
#include <variant>

namespace ABL {

/// Named values that set up a screen from outside. Callers find it with dynamic_cast from the controller's model.
class VELLOR_EXPORT DataExchangeC {
public:
    virtual ~DataExchangeC();

    // Each replaces the value before, whatever its type.
    void SetItem(const char* name, bool value) { m_items[name] = value; }
    void SetItem(const char* name, int value) { m_items[name] = value; }
    void SetItem(const char* name, double value) { m_items[name] = value; }
    void SetItem(const char* name, const StringC& value) { m_items[name] = value; }
    void SetItem(const char* name, const char* value) { SetItem(name, StringC(value)); }  ///< would end as a bool
    void SetItem(const char* name, const wchar_t* value) { SetItem(name, StringC(value)); }

    // False, and the value unchanged, when it was never set or has another type: callers preset their default.
    bool GetItem(const char* name, bool& value) const { return Get(name, value); }
    bool GetItem(const char* name, int& value) const { return Get(name, value); }
    bool GetItem(const char* name, double& value) const { return Get(name, value); }
    bool GetItem(const char* name, StringC& value) const { return Get(name, value); }

private:
    template <class T>
    bool Get(const char* name, T& value) const;

    std::map<std::string, std::variant<bool, int, double, StringC>> m_items;
};

}  // namespace ABL
