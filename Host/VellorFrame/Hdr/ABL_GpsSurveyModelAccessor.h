#pragma once

#include "API_Export.h"

namespace SDI {
class AntennaC;
}

namespace ABL {

/// Second interface of GNSS survey models: the configured antenna.
class VELLOR_EXPORT GpsSurveyModelAccessorI {
public:
    virtual ~GpsSurveyModelAccessorI() = default;

    virtual SDI::AntennaC GetAntenna() = 0;
    virtual void SetAntenna(const SDI::AntennaC& antenna) = 0;
};

}  // namespace ABL
