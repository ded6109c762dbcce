#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

namespace OBS {
class SubjectC;
}
namespace SDI {
class OPTMeasDataC;
}

namespace ABL {

/// Running Hz and zenith angle for screens that do not measure. Business object 7.
class VELLOR_EXPORT OptPositionHelperI : public BusinessI {
public:
    virtual void Start() = 0;
    virtual void Stop() = 0;
    /// Notifies at each reading between Start and Stop.
    virtual OBS::SubjectC* GetSubject() = 0;
    /// Takes the two notified values; false without a usable reading.
    virtual bool GetMeasurement(int a, int b, SDI::OPTMeasDataC& measurement) = 0;
};

}  // namespace ABL
