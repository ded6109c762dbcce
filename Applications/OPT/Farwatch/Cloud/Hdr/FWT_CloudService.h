#pragma once

#include "FWT_Internet.h"

namespace FWT {

/// Somebody who takes result files.
class CloudService {
public:
    virtual ~CloudService() = default;

    /// What goes along with a file: name, creator and time of the job that was measured. Empty: those of the present
    /// one.
    using JobT = Internet::ParametersT;

    virtual const char* GetId() const = 0;
    virtual bool SendFile(const StringC& path, const JobT& job) = 0;
    virtual bool SendText(const StringC& name, const std::string& text, const JobT& job) = 0;
    bool IsPassedOver() const { return m_bPassedOver; }    ///< the failure concerns this file alone
    Internet::Errors GetError() const { return m_Error; }  ///< after a failure never E_NoError

protected:
    void SetError(Internet::Errors error) { m_Error = error; }

    bool m_bPassedOver = false;

private:
    Internet::Errors m_Error = Internet::E_Unknown;
};

}  // namespace FWT
