#include "EXPT_PmtLxmlConverter.h"

#include "ODM_DbApplicationTypeFilter.h"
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
    constexpr int levellingLine = 16007;

    ODM::DbDatabaseC* job = m_model.GetJobDataBase();
    XmlTextC& xml = m_model.GetXml();
    const ODM::DbApplicationTypeFilterC filter(levellingLine);
    bool started = false;
    for (auto line = ODM::DbApplicationExtentC(job).Query(&filter); !line.IsAtEnd(); line.Next()) {
        if (m_model.IsLineSelected(line.Get()->GetUniqueId())) {
            if (!std::exchange(started, true)) {
                xml.Start("Survey").Add("name", job->GetJobName() + StringC("_0"));
            }
            m_writer.WriteTagLevelSetups(line.Get());
        }
    }
    if (started) {
        xml.End();
    }
}

}  // namespace EXPT
