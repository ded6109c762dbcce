#pragma once

#include "API_Export.h"

namespace OBS {
class SubjectC;
}
namespace SDI {
class PositionC;
}

namespace ABL {

/// Second interface of survey models that deliver positions.
class VELLOR_EXPORT SurveyModelPositionI {
public:
    virtual ~SurveyModelPositionI() = default;

    virtual SDI::PositionC GetCurrentPosition() = 0;
    /// (0, 0) on the GUI thread after each new position, also while a child screen is in front. A position that gets
    /// stored was announced before.
    virtual OBS::SubjectC* GetPositionSubject() = 0;
};

}  // namespace ABL
