#pragma once

#include <proj.h>
#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <string>

namespace CVT {

/// Operations of one coordinate system, with the grid files that they name.
class ProjContextC {
public:
    ProjContextC();

    ProjContextC(const ProjContextC&) = delete;
    ProjContextC& operator=(const ProjContextC&) = delete;

    /// Name under which operations find a file: paths may hold blanks and commas, definitions must not.
    void SetFile(const std::string& name, const std::filesystem::path& path) { m_files[name] = path.string(); }

    PJ_CONTEXT* Get() const { return m_pContext.get(); }

private:
    static const char* FindFile(PJ_CONTEXT* context, const char* name, void* self);

    std::map<std::string, std::string> m_files;
    std::unique_ptr<PJ_CONTEXT, decltype(&proj_context_destroy)> m_pContext;
};

/// Outcome of one point: its coordinates, or the library's error number.
struct ProjResultT {
    PJ_COORD m_coordinates{};
    int m_iError = 0;
};

/// One operation: radians (longitude first) and metres in and out.
class ProjOperationC {
public:
    /// Nothing when the library refuses the definition.
    static std::optional<ProjOperationC> Create(const ProjContextC& context, const std::string& definition);

    ProjResultT Run(PJ_DIRECTION direction, double first, double second, double third = 0.0) const;
    PJ_FACTORS GetFactors(double longitude, double latitude) const;

private:
    explicit ProjOperationC(PJ* operation) : m_pOperation(operation, proj_destroy) {}

    std::unique_ptr<PJ, decltype(&proj_destroy)> m_pOperation;
};

}  // namespace CVT
