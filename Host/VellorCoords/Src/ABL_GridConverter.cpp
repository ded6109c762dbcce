/*
 * Converts positions to the default target of CVT::ConverterC and turns its exceptions into a
 * plain false or, where the reason is wanted, into a message number.
 */
#include "ABL_GridConverter.h"

#include "API_HostTexts.h"
#include "CVT_Converter.h"

namespace ABL {

bool GridConverterC::Initialise(const SDI::PositionC& position)
{
    SDI::PositionC converted = position;
    // Once true, the flag stays true and later positions are not tried.
    m_bInitialised = m_bInitialised || ToLocalGrid(converted);
    return m_bInitialised;
}

bool GridConverterC::ToLocalGrid(SDI::PositionC& position) const
{
    try {
        return CVT::ConverterC().Convert(position);
    } catch (const CVT::ErrorC&) {
        return false;
    }
}

int GridConverterC::FindFault(SDI::PositionC position)
{
    try {
        return position.GetCoordinates().IsEmpty() || CVT::ConverterC().Convert(position) ? 0 : HT_NotConverted;
    } catch (const CVT::ErrorC& error) {
        return CVT::ErrorC::GetMessageNumber(error.GetCode());
    }
}

}  // namespace ABL
