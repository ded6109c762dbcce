#include "EXP_BaseConfigModel.h"

#include "CPI_Archive.h"

namespace EXP {

bool BaseConfigModelC::Read(CPI::ArchiveC& archive)
{
    short filter = 0;
    short order = 0;
    StringC idFrom, idTo, code;
    double timeFrom = 0.0;
    double timeTo = 0.0;
    unsigned classes = 0;
    short value10 = 0;
    short value11 = 0;
    double value12 = 0.0;
    StringC value14, value15;
    unsigned flags = 0;
    unsigned short folder = 0;
    unsigned device = 0;
    if (!archive.Read(flags) || !archive.Read(filter) || !archive.Read(order) || !archive.Read(idFrom) ||
        !archive.Read(idTo) || !archive.Read(code) || !archive.Read(timeFrom) || !archive.Read(timeTo) ||
        !archive.Read(classes) || !archive.Read(value10) || !archive.Read(value11) || !archive.Read(value12) ||
        !archive.Read(value14) || !archive.Read(value15) || !archive.Read(folder) || !archive.Read(device)) {
        return false;
    }
    m_uExportFlags = flags;
    m_filter.SetFilter(filter);
    m_filter.SetOrder(order);
    m_filter.SetIdFrom(idFrom);
    m_filter.SetIdTo(idTo);
    m_filter.SetCode(code);
    m_filter.SetTimeFrom(timeFrom);
    m_filter.SetTimeTo(timeTo);
    m_filter.SetClasses(classes);
    m_filter.SetValue10(value10);
    m_filter.SetValue11(value11);
    m_filter.SetValue12(value12);
    m_filter.SetValue14(value14);
    m_filter.SetValue15(value15);
    m_iFolderType = folder;
    m_iDevice = static_cast<int>(device);
    return true;
}

void BaseConfigModelC::Write(CPI::ArchiveC& archive) const
{
    archive.Write(m_uExportFlags);
    archive.Write(static_cast<short>(m_filter.GetFilter()));
    archive.Write(static_cast<short>(m_filter.GetOrder()));
    archive.Write(m_filter.GetIdFrom());
    archive.Write(m_filter.GetIdTo());
    archive.Write(m_filter.GetCode());
    archive.Write(m_filter.GetTimeFrom());
    archive.Write(m_filter.GetTimeTo());
    archive.Write(m_filter.GetClasses());
    archive.Write(static_cast<short>(m_filter.GetValue10()));
    archive.Write(static_cast<short>(m_filter.GetValue11()));
    archive.Write(m_filter.GetValue12());
    archive.Write(m_filter.GetValue14());
    archive.Write(m_filter.GetValue15());
    archive.Write(static_cast<unsigned short>(m_iFolderType));
    archive.Write(static_cast<unsigned>(m_iDevice));
}

}  // namespace EXP
