#include "EXPT_PmtLxmlConverter.h"

#include "ODM_DbDatabase.h"

namespace EXPT {

void PmtLxmlConverterC::WritePoint(const ODM::DbTechnicalPointRefC& point)
{
    if (m_model.GetPoint(point).m_grid) {
        m_writer.WriteTagPoint(point);
    }
}

void PmtLxmlConverterC::ExportSurvey()
{
    if (m_model.GetLines().empty()) {
        return;
    }
    m_model.GetXml().Start("Survey").Add("name", m_model.GetJobDataBase()->GetJobName() + StringC("_0"));
    for (const LxmlModelC::LineT& line : m_model.GetLines()) {
        m_writer.WriteTagLevelSetups(line);
    }
    m_model.GetXml().End();
}

}  // namespace EXPT
