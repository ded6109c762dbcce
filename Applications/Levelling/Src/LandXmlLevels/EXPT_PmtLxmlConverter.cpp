/*
 * Drives the writers over the model's levelling lines and the GNSS points of the job. Each export
 * returns before opening anything if its list is empty; otherwise StartSurvey opens a Survey
 * element that the export itself must close after its loop.
 */
#include "EXPT_PmtLxmlConverter.h"

#include "EXPT_LxmlSurveyWriter.h"
#include "EXPT_PmtSurveyWriter.h"
#include "ODM_DbDatabase.h"

namespace EXPT {

void PmtLxmlConverterC::WritePoint(const ODM::DbTechnicalPointRefC& point)
{
    // Points without a grid position are left out.
    if (m_model.GetPoint(point).m_grid) {
        m_writer.WriteTagPoint(point);
    }
}

void PmtLxmlConverterC::ExportSurvey()
{
    if (m_model.GetLines().empty()) {
        return;
    }
    StartSurvey();
    for (const LxmlModelC::LineT& line : m_model.GetLines()) {
        m_writer.WriteTagLevelSetups(line);
    }
    m_model.GetXml().End();
}

void PmtLxmlConverterC::StartSurvey()
{
    m_model.GetXml().Start("Survey").Add("name", m_model.GetJobDataBase()->GetJobName() + StringC("_0"));
}

void PmtLxmlConverterC::ExportSetups()
{
    const auto points = FindGnssPoints(m_model.GetJobDataBase());
    if (points.empty()) {
        return;
    }
    PmtSurveyWriterC writer(m_model);
    StartSurvey();
    for (const ODM::DbTechnicalPointRefC& point : points) {
        writer.WriteTagGPSRoverSetup(point);
    }
    m_model.GetXml().End();
}

}  // namespace EXPT
