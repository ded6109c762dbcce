/*
 * Copies a position member by member into a new object from Create, so a member added later has to
 * be added here too.
 */
#include "FWT_Position.h"

namespace FWT {

std::shared_ptr<Position> Position::Clone() const
{
    const auto copy = Create();
    copy->m_strName = m_strName;
    copy->m_strReflectorName = m_strReflectorName;
    copy->m_coordinates = m_coordinates;
    copy->m_expected = m_expected;
    copy->m_lastMeasured = m_lastMeasured;
    copy->m_alignmentAzimuth = m_alignmentAzimuth;
    return copy;
}

}  // namespace FWT
