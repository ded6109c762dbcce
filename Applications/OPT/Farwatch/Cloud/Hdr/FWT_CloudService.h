#pragma once

#include "FWT_Internet.h"

namespace FWT {

/// Somebody who takes result files.
class CloudService {
public:
    virtual ~CloudService() = default;

    /// What goes along with a file: name, creator and time of the job that was measured. Empty: those of the present
    /// one. The user stays here.
    using JobT = Internet::ParametersT;

    virtual const char* GetId() const = 0;
    /// False for what was measured with another login, and waits until that is in force.
    virtual bool IsFor(const JobT& /*job*/) const { return true; }
    virtual bool SendFile(const StringC& path, const JobT& job) = 0;
    virtual bool SendText(const StringC& name, const std::string& text, const JobT& job) = 0;
    Internet::Errors GetError() const { return m_Error; }  ///< after a failure never E_NoError

protected:
    void SetError(Internet::Errors error) { m_Error = error; }

private:
    Internet::Errors m_Error = Internet::E_Unknown;
};

}  // namespace FWT
