/*
 * Drives the export: WriteHeader opens the root element and WriteFooter closes it, so everything
 * else has to be called between them, and points between their own header and footer. The writers
 * append to the XML text kept by the model. Surveys come from calibrations, GNSS data and free
 * codes, each named through StartSurvey and ended by the method that started it.
 */
#include "EXPT_LxmlConverter.h"

#include "EXPT_LxmlSurveyWriter.h"
#include "EXPT_PmtLxmlConverter.h"
#include "GMAT_DateTime.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"

namespace EXPT {

void LxmlConverterC::WriteHeader()
{
    // Read once, so that the root and the Application element carry the same time.
    const double now = GMAT::Now();
    m_writer.WriteLandXmlRoot(now);
    m_writer.WriteTagUnits();
    m_writer.WriteTagCoordinateSystem();
    m_writer.WriteTagApplication(now);
}

void LxmlConverterC::WritePointsHeader()
{
    // With point groups WriteTagCgPoint opens a CgPoints per point, so a shared one would nest
    // them. The footer must make the same test.
    if (!m_model.GetLxmlConfigModel().HasPointGroups()) {
        m_model.GetXml().Start("CgPoints");
    }
}

void LxmlConverterC::WritePoint(const ODM::DbTechnicalPointRefC& point)
{
    m_writer.WriteTagCgPoint(point);
    m_model.CountPoint();
}

void LxmlConverterC::WritePointsFooter()
{
    if (!m_model.GetLxmlConfigModel().HasPointGroups()) {
        m_model.GetXml().End();
    }
}

void LxmlConverterC::ExportSurvey()
{
    for (auto calibration = ODM::DbOPTCalibrationExtentC(m_model.GetJobDataBase()).Query(); !calibration.IsAtEnd();
         calibration.Next()) {
        StartSurvey(m_model.GetJobDataBase()->GetJobName());
        m_writer.WriteTagEquipmentOpt(calibration.Get());
        m_model.GetXml().End();
    }
}

void LxmlConverterC::StartSurvey(const StringC& name)
{
    // One counter runs through all surveys, so their names stay distinct: with the counter at 0, a
    // job called Site gives Site_0, then Site_1.
    m_writer.WriteTagSurvey(name + StringC("_" + std::to_string(m_iSurveys++)));
}

void LxmlConverterC::ExportSetups()
{
    LxmlSurveyWriterC writer(m_model);
    if (auto station = ODM::DbGpsReferenceStationExtentC(m_model.GetJobDataBase()).Query(); !station.IsAtEnd()) {
        StartSurvey(m_model.GetJobDataBase()->GetJobName());
        writer.WriteTagEquipmentGpsUnknown("NA");
        for (; !station.IsAtEnd(); station.Next()) {
            writer.WriteTagGPSSetup(station.Get());
        }
        m_model.GetXml().End();
    }
    // Points don't tell which receiver measured them, so they stand in one survey.
    if (const auto points = FindGnssPoints(m_model.GetJobDataBase()); !points.empty()) {
        StartSurvey(m_model.GetJobDataBase()->GetJobName());
        writer.WriteTagEquipmentGpsUnknown("GPS_0");
        for (const ODM::DbTechnicalPointRefC& point : points) {
            writer.WriteTagGPSRoverSetup(point, 0);
        }
        // Second pass, so that all rover setups stand before the vectors.
        for (const ODM::DbTechnicalPointRefC& point : points) {
            writer.WriteTagGPSVector(point);
        }
        m_model.GetXml().End();
    }
}

void LxmlConverterC::ExportFreeCodes()
{
    const ODM::DbCodeInstanceExtentC codes(m_model.GetJobDataBase());
    if (m_model.GetLxmlConfigModel().makerBlock || codes.IsEmpty()) {
        return;
    }
    StartSurvey("free codes");
    if (m_model.GetLxmlConfigModel().version == LxmlConfigModelC::LandXml10) {
        LxmlSurveyWriterC(m_model).WriteTagEquipmentGpsUnknown("undefined");
    }
    m_writer.WriteFeatureCodes(codes, StringC());
    m_model.GetXml().End();
}

void LxmlConverterC::WriteFooter()
{
    const LxmlConfigModelC& config = m_model.GetLxmlConfigModel();
    // The maker's block belongs inside the root, so it has to be written before End.
    if (config.makerBlock && config.version == LxmlConfigModelC::LandXml12) {
        PmtLxmlConverterC(m_model).Convert();
    }
    m_model.GetXml().End();
}

}  // namespace EXPT
