#include "EXPT_BaseConverter.h"

namespace EXPT {

void BaseConverterC::ExportData()
{
    WriteHeader();
    if (m_model.GetConfig().points) {
        ExportPoints();
    }
    if (m_model.GetConfig().survey) {
        ExportSurvey();
    }
    WriteFooter();
}

void BaseConverterC::ExportPoints()
{
    WritePointsHeader();
    for (const unsigned id : m_model.GetPointIds()) {
        const ODM::DbTechnicalPointRefC point(m_model.GetJobDataBase(), id);
        if (point->IsInDB() && (point->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted) == 0) {
            WritePoint(point);
        }
    }
    WritePointsFooter();
}

}  // namespace EXPT
