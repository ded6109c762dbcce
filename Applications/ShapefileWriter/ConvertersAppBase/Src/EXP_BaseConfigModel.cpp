#include "EXP_BaseConfigModel.h"

#include "CPI_Archive.h"

#include <functional>

namespace EXP {
namespace {

/// Hands over getter, setter and a value of the stored type for each setting of the filter, in the order of the record.
/// Ends with the first that is refused.
template <class VisitorT>
bool VisitFilter(VisitorT visit)
{
    using FilterT = ABL::DMPointFilterSettingC;

    return visit(&FilterT::GetFilter, &FilterT::SetFilter, short()) &&
           visit(&FilterT::GetOrder, &FilterT::SetOrder, short()) &&
           visit(&FilterT::GetIdFrom, &FilterT::SetIdFrom, StringC()) &&
           visit(&FilterT::GetIdTo, &FilterT::SetIdTo, StringC()) &&
           visit(&FilterT::GetCode, &FilterT::SetCode, StringC()) &&
           visit(&FilterT::GetTimeFrom, &FilterT::SetTimeFrom, double()) &&
           visit(&FilterT::GetTimeTo, &FilterT::SetTimeTo, double()) &&
           visit(&FilterT::GetClasses, &FilterT::SetClasses, unsigned()) &&
           visit(&FilterT::GetValue10, &FilterT::SetValue10, short()) &&
           visit(&FilterT::GetValue11, &FilterT::SetValue11, short()) &&
           visit(&FilterT::GetValue12, &FilterT::SetValue12, double()) &&
           visit(&FilterT::GetValue14, &FilterT::SetValue14, StringC()) &&
           visit(&FilterT::GetValue15, &FilterT::SetValue15, StringC());
}

}  // namespace

bool BaseConfigModelC::Read(CPI::ArchiveC& archive)
{
    unsigned flags = 0;
    ABL::DMPointFilterSettingC filter;
    unsigned short folder = 0;
    unsigned device = 0;
    const auto read = [&](auto, auto set, auto stored) {
        const bool isRead = archive.Read(stored);
        std::invoke(set, filter, stored);
        return isRead;
    };
    if (!archive.Read(flags) || !VisitFilter(read) || !archive.Read(folder) || !archive.Read(device)) {
        return false;
    }
    m_uExportFlags = flags;
    m_filter = filter;
    m_iFolderType = folder;
    m_iDevice = static_cast<int>(device);
    return true;
}

void BaseConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_uExportFlags);
    VisitFilter([&](auto get, auto, auto stored) {
        stored = static_cast<decltype(stored)>(std::invoke(get, m_filter));
        return archive.Write(stored);
    });
    archive.Write(static_cast<unsigned short>(m_iFolderType));
    archive.Write(static_cast<unsigned>(m_iDevice));
}

}  // namespace EXP
