/*
 * Loads an event point with its annotations into the model, or empties both.
 */
#include "PLS_Model.h"

#include "ODM_DbTechnicalPointGenResultAccessor.h"

namespace PLS {

void PulseModelC::SetEventPoint(const ODM::DbTechnicalPointRefC& point)
{
    // Goes first, so that no text of the previous point can remain.
    ResetEventData();
    m_eventPoint = point;
    const ODM::DbTechnicalPointGenResultAccessorC accessor(point);
    for (int i = 0; i < ANNOTATION_COUNT; ++i) {
        accessor.GetPointAnnotation(i, m_annotations[static_cast<std::size_t>(i)]);
    }
}

void PulseModelC::ResetEventData()
{
    m_eventPoint = {};
    m_annotations = {};
}

}  // namespace PLS
