#pragma once

#include "ABL_SurveyModel.h"
#include "API_Export.h"

namespace ABL {

/// For a point-code line where nothing is measured.
class VELLOR_EXPORT CommonSurveyModelC : public SurveyModelC {
public:
    CommonSurveyModelC() = default;
};

}  // namespace ABL
