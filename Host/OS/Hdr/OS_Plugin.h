#pragma once

#include "API_Export.h"
#include "API_String.h"

namespace OS {

/// A library that is loaded while the program runs. An application's library comes first, then the sensor plug-ins
/// that link against it. It stays loaded until Unload, which needs that no object of the library lives.
class VELLOR_EXPORT PluginC {
public:
    bool Load(const StringC& path);
    StringC GetError() const { return m_strError; }
    void* Find(const char* symbol) const;  ///< null when there is none
    void Unload();

private:
    void* m_pLibrary = nullptr;
    StringC m_strError;
};

}  // namespace OS
