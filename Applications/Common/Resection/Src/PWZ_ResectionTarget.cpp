/*
 * Holds the measured side of a resection. A target takes over a measurement, its position and,
 * where there is one, its generic result. The list finds targets by point id through IndexOf,
 * whose -1 means no change in Remove and a new target in Get. The list can also correct its stored
 * measurements together when the instrument height or the distance scale changes.
 */
#include "PWZ_ResectionTarget.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "CVT_Error.h"
#include "TBL_SurveyModel.h"

#include <algorithm>

namespace PWZ {

void ResectionTarget::SetMeasurement(TBL::SurveyModelC& survey)
{
    SetMeasurement(survey.GetCurrentMeasurement(), survey.GetCurrentPosition());
    if (const ODM::DbGenericResultC* const result = survey.GetResult()) {
        m_genericResult = *result;
    }
}

void ResectionTarget::SetMeasurement(const SDI::OPTMeasDataC& measurement, const SDI::PositionC& position)
{
    m_measurement = measurement;
    m_measuredPosition = position;
}

StringC ResectionTarget::ReflectorUsageToString() const
{
    switch (m_iUsage) {
        case TU_PositionAndHeight:
            return "3D";
        case TU_Position:
            return "2D";
        case TU_Height:
            return "1D";
        default:
            VERIFY(m_iUsage == TU_None);
            return {0, HT_No};
    }
}

bool ResectionTarget::ConvertToLocalGrid(SDI::PositionC& position, const char* logChannel)
{
    try {
        const CVT::ConverterC converter;
        if (!converter.Convert(position)) {
            return false;
        }
        // An odd number of dimensions means that a height is present: 3 % 2 and 1 % 2 give 1,
        // while a plane position with 2 gives 0 and is done after the first conversion.
        const bool hasHeight = position.GetNumOfDimensions() % 2 == 1;
        // One height system is enough. The ellipsoidal one is tried only after the orthometric one
        // failed, as || stops at the first success.
        return !hasHeight || converter.ToOrthometric(position) || converter.ToEllipsoidal(position);
    } catch (const CVT::ErrorC& error) {
        API::Log(logChannel, 3, "Conversion error: %s", error.what());
        return false;
    }
}

void ResectionTargetList::Remove(const StringC& pointId)
{
    if (const int index = IndexOf(pointId); index >= 0) {
        m_vec.erase(m_vec.begin() + index);
    }
}

int ResectionTargetList::IndexOf(const StringC& pointId) const
{
    const auto found = std::ranges::find(m_vec, pointId, [](const TargetT& target) { return target->GetPointId(); });
    return found != m_vec.end() ? static_cast<int>(found - m_vec.begin()) : -1;
}

ResectionTargetList::TargetT ResectionTargetList::Get(const StringC& pointId) const
{
    const int index = IndexOf(pointId);
    // An unknown id gives a target that isn't entered in m_vec, so callers who must tell the two
    // apart should use IndexOf.
    return index >= 0 ? m_vec[static_cast<std::size_t>(index)] : ResectionTarget::Create();
}

std::unique_ptr<ResectionTargetList::IteratorT> ResectionTargetList::CreateIterator()
{
    // The list must not be empty here; callers check first.
    VERIFY(!m_vec.empty());
    return std::make_unique<IteratorT>(&m_vec);
}

void ResectionTargetList::ShiftInstrumentHeight(double difference)
{
    for (const TargetT& target : m_vec) {
        SDI::OPTMeasDataC& measurement = target->GetMeasurement();
        // The difference is relative to the height stored now, so two calls with 0.1 raise it by
        // 0.2. Instrument height and height difference move by the same amount and have to change
        // together to stay consistent.
        measurement.SetInstrumentHeight(static_cast<float>(measurement.GetInstrumentHeight() + difference));
        measurement.SetHeightDifference(measurement.GetHeightDifference() + difference);
    }
}

void ResectionTargetList::ScaleDistances(double factor)
{
    for (const TargetT& target : m_vec) {
        target->GetMeasurement().ScaleDistance(factor);
    }
}

}  // namespace PWZ
