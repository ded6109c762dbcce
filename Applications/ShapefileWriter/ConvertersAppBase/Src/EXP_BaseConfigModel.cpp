/*
 * Reads and writes the export settings as one record. Visit lists the fields once for both
 * directions, so its order is the format of the stored data.
 */
#include "EXP_BaseConfigModel.h"

#include "CPI_Record.h"

#include <functional>

namespace EXP {

template <class VisitT>
bool BaseConfigModelC::ValuesT::Visit(VisitT visit)
{
    using FilterT = ABL::DMPointFilterSettingC;
    // The filter offers getters and setters instead of fields, so a value travels through a copy:
    // fetched, visited, put back. The third argument fixes the type in the record, such as short
    // for the order, whatever the getter returns.
    const auto filter = [&](auto get, auto set, auto stored) {
        stored = static_cast<decltype(stored)>(std::invoke(get, m_filter));
        const bool isWhole = visit(stored);
        std::invoke(set, m_filter, stored);
        return isWhole;
    };
    // The chain stops at the first visit that fails, and later fields keep their values. Swapping
    // two entries would misread records already stored.
    return visit(m_uExportFlags) && filter(&FilterT::GetFilter, &FilterT::SetFilter, short()) &&
           filter(&FilterT::GetOrder, &FilterT::SetOrder, short()) &&
           filter(&FilterT::GetIdFrom, &FilterT::SetIdFrom, StringC()) &&
           filter(&FilterT::GetIdTo, &FilterT::SetIdTo, StringC()) &&
           filter(&FilterT::GetCode, &FilterT::SetCode, StringC()) &&
           filter(&FilterT::GetTimeFrom, &FilterT::SetTimeFrom, double()) &&
           filter(&FilterT::GetTimeTo, &FilterT::SetTimeTo, double()) &&
           filter(&FilterT::GetClasses, &FilterT::SetClasses, unsigned()) &&
           filter(&FilterT::GetValue10, &FilterT::SetValue10, short()) &&
           filter(&FilterT::GetValue11, &FilterT::SetValue11, short()) &&
           filter(&FilterT::GetValue12, &FilterT::SetValue12, double()) &&
           filter(&FilterT::GetValue14, &FilterT::SetValue14, StringC()) &&
           filter(&FilterT::GetValue15, &FilterT::SetValue15, StringC()) && visit(m_uFolderType) && visit(m_uDevice);
}

bool BaseConfigModelC::Read(CPI::ArchiveC& archive)
{
    return CPI::ReadRecord(archive, m_values);
}

void BaseConfigModelC::Write(CPI::ArchiveC& archive)
{
    CPI::WriteRecord(archive, m_values);
}

}  // namespace EXP
