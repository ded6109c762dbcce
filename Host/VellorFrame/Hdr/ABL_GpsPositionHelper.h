#pragma once

#include "ABL_Business.h"
#include "API_Export.h"

namespace OBS {
class SubjectC;
}
namespace SDI {
class PositionC;
}

namespace ABL {

/// The receiver's position for screens that do not measure. Business object 0.
class VELLOR_EXPORT GpsPositionHelperI : public BusinessI {
public:
    virtual void Start() = 0;
    virtual void Stop() = 0;
    /// Notifies at each position between Start and Stop.
    virtual OBS::SubjectC* GetSubject() = 0;
    /// Takes the two notified values; false without a usable position.
    virtual bool GetPosition(int a, int b, SDI::PositionC& position) = 0;
};

}  // namespace ABL
