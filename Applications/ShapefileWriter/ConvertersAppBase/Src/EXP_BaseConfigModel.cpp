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
    unsigned flags = 0;
    unsigned short folder = 0;
    unsigned device = 0;
    if (!archive.Read(flags) || !archive.Read(filter) || !archive.Read(order) || !archive.Read(idFrom) ||
        !archive.Read(idTo) || !archive.Read(code) || !archive.Read(timeFrom) || !archive.Read(timeTo) ||
        !archive.Read(classes) || !archive.Read(folder) || !archive.Read(device)) {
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
    archive.Write(static_cast<unsigned short>(m_iFolderType));
    archive.Write(static_cast<unsigned>(m_iDevice));
}

}  // namespace EXP
