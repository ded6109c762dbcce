#pragma once

#include "GBL_SurveyModel.h"

namespace PLS {

inline constexpr int APP_ID = 16023;

/// The GNSS survey.
class PulseModelC : public GBL::SurveyModelC {
public:
    /// Annotations of a point, as the job counts them. Count and time are the receiver's, the others the surveyor's.
    enum AnnotationT { AN_First = 0, AN_EventCount = 1, AN_EventTime = 2, AN_Last = 3 };

    StringC& GetLastUsedPointCode() { return m_strLastUsedPointCode; }  ///< offered for the next point

private:
    StringC m_strLastUsedPointCode;
};

}  // namespace PLS
