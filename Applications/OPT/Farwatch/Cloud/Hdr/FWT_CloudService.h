#pragma once

#include "FWT_Internet.h"

namespace FWT {

/// Somebody who takes result files.
class CloudService {
public:
    virtual ~CloudService() = default;

    virtual const char* GetId() const = 0;
    virtual bool SendFile(const StringC& path) = 0;
    Internet::Errors GetError() const { return m_Error; }  ///< after a failure never E_NoError

protected:
    void SetError(Internet::Errors error) { m_Error = error; }

private:
    Internet::Errors m_Error = Internet::E_Unknown;
};

}  // namespace FWT
