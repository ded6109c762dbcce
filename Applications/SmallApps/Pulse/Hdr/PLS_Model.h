#pragma once

#include "GBL_SurveyModel.h"
#include "ODM_DbTechnicalPoint.h"

#include <array>

namespace PLS {

inline constexpr int APP_ID = 16023;

/// The GNSS survey, and the point that was stored for the last event.
class PulseModelC : public GBL::SurveyModelC {
public:
    /// Annotations of a point, as the job counts them. Count and time are the receiver's, the others the surveyor's.
    enum AnnotationT { AN_First = 0, AN_EventCount = 1, AN_EventTime = 2, AN_Last = 3 };

    ODM::DbTechnicalPointRefC GetEventPoint() const { return m_eventPoint; }
    void SetEventPoint(const ODM::DbTechnicalPointRefC& point);  ///< reads its annotations
    void ResetEventData();                                       ///< the last used code stays

    StringC GetEventAnnotation(AnnotationT index) const { return m_annotations[index]; }
    void SetEventAnnotation(AnnotationT index, const StringC& text) { m_annotations[index] = text; }

    /// Offered for the next point.
    StringC GetLastUsedPointCode() const { return m_strLastUsedPointCode; }
    void SetLastUsedPointCode(const StringC& code) { m_strLastUsedPointCode = code; }

private:
    ODM::DbTechnicalPointRefC m_eventPoint;
    std::array<StringC, ANNOTATION_COUNT> m_annotations;
    StringC m_strLastUsedPointCode;
};

}  // namespace PLS
