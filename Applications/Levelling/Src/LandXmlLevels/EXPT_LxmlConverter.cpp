#include "EXPT_LxmlConverter.h"

#include "EXPT_PmtLxmlConverter.h"
#include "GMAT_DateTime.h"
#include "ODM_DbDatabase.h"

namespace EXPT {

void LxmlConverterC::WriteHeader()
{
    const double now = GMAT::Now();
    m_writer.WriteLandXmlRoot(now);
    m_writer.WriteTagUnits();
    m_writer.WriteTagCoordinateSystem();
    m_writer.WriteTagApplication(now);
}

void LxmlConverterC::WritePointsHeader()
{
    m_model.GetXml().Start("CgPoints");
}

void LxmlConverterC::WritePoint(const ODM::DbTechnicalPointRefC& point)
{
    m_writer.WriteTagCgPoint(point);
    m_model.CountPoint();
}

void LxmlConverterC::WritePointsFooter()
{
    m_model.GetXml().End();
}

void LxmlConverterC::ExportSurvey()
{
    ODM::DbDatabaseC* job = m_model.GetJobDataBase();
    int number = 0;
    for (auto calibration = ODM::DbOPTCalibrationExtentC(job).Query(); !calibration.IsAtEnd(); calibration.Next()) {
        m_writer.WriteTagSurvey(job->GetJobName() + StringC("_" + std::to_string(number++)));
        m_writer.WriteTagEquipmentOpt(calibration.Get());
        m_model.GetXml().End();
    }
}

void LxmlConverterC::WriteFooter()
{
    const LxmlConfigModelC& config = m_model.GetConfig();
    if (config.makerBlock && config.version == LxmlConfigModelC::LandXml12) {
        PmtLxmlConverterC(m_model).Convert();
    }
    m_model.GetXml().End();
}

}  // namespace EXPT
