/*
 * Fixes the order of an export, header, points, survey and footer, where the configuration can
 * switch off points and survey.
 */
#include "EXPT_BaseConverter.h"

namespace EXPT {

void BaseConverterC::Convert()
{
    WriteHeader();
    if (m_model.GetLxmlConfigModel().points) {
        ExportPoints();
    }
    if (m_model.GetLxmlConfigModel().survey) {
        ExportSurvey();
    }
    WriteFooter();
}

void BaseConverterC::ExportPoints()
{
    WritePointsHeader();
    for (const unsigned id : m_model.GetPointIds()) {
        const ODM::DbTechnicalPointRefC point(m_model.GetJobDataBase(), id);
        if (!m_model.GetPoint(point).m_bDeleted) {
            WritePoint(point);
        }
        // Deleted points count as steps too. Stopping leaves the loop only, so the footer is still
        // written.
        if (!m_model.GetProgress().Step()) {
            break;
        }
    }
    WritePointsFooter();
}

}  // namespace EXPT
