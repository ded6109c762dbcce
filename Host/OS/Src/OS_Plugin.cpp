/*
 * Loads one shared library at a time with dlopen, looks up its symbols by name and closes it
 * again; the methods share one handle, which is null while nothing is loaded.
 */
#include "OS_Plugin.h"

#include "API_Assert.h"
#include "API_File.h"

#include <dlfcn.h>

namespace OS {

bool PluginC::Load(const StringC& path)
{
    if (!VERIFY(m_pLibrary == nullptr)) {
        return false;
    }
    // A bare name would be looked for among the system's libraries.
    std::error_code ignored;
    const auto file = std::filesystem::absolute(API::ToSystemPath(path), ignored);
    m_pLibrary = dlopen(file.c_str(), RTLD_NOW | RTLD_LOCAL);
    // Reading dlerror also clears the message, so it is asked once and only after a failure.
    m_strError = m_pLibrary == nullptr ? dlerror() : "";
    return m_pLibrary != nullptr;
}

void* PluginC::Find(const char* symbol) const
{
    return m_pLibrary != nullptr ? dlsym(m_pLibrary, symbol) : nullptr;
}

void PluginC::Unload()
{
    if (m_pLibrary != nullptr) {
        dlclose(std::exchange(m_pLibrary, nullptr));
    }
}

}  // namespace OS
