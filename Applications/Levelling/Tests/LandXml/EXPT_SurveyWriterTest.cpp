#include "EXPT_LxmlSurveyWriter.h"
#include "GMAT_Constants.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbResectionResultAccessor.h"
#include "SDI_GpsMeasData.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "TST_Job.h"

namespace {

class SurveyWriter : public TST::JobTestC {
protected:
    /// Cartesian, as receivers deliver it.
    static ODM::DbTechnicalPointRefC MakeGnssPoint(const char* id, double x)
    {
        const auto point = StorePoint(id);
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetCRS({SDI::CrsC::CS_Cartesian, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal});
        position.SetCoordinates({x, 768000.0, 4630000.0});
        point->SetPosition(position);
        point->SetTimeStamp(0.0);
        return point;
    }

    EXPT::LxmlModelC m_model{GetJob(), SDI::VersionC()};
    EXPT::LxmlSurveyWriterC m_writer{m_model};
};

TEST_F(SurveyWriter, ASightOfAResection)
{
    const auto instrument = ODM::DbInstrumentC::Create(GetJob(), "TS");
    const auto setup = ODM::DbOPTInstrumentSetupC::Create(StorePoint("Station"), SDI::OPTSetupDataC(), instrument);
    const auto church = StorePoint("Church", GetJob(), SDI::PositionC::CC_Control);
    const auto measured = ODM::DbTechnicalPointC::Create(GetJob(), church->GetAbstractPoint(), church->GetPosition());

    const auto program = ODM::DbApplicationC::Create(GetJob(), "Setup", 2, 10073);
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    results.SetTarget(1, StorePoint("Tower"), StorePoint("Tower2"), 1);
    results.SetTarget(2, church, measured, 1);

    SDI::OPTMeasDataC data;
    data.SetHz(GMAT::PI / 2.0);
    data.SetV(GMAT::PI / 2.0);
    data.SetSlopeDistance(100.001);
    data.SetReflectorHeight(1.5F, 3);
    data.SetFaceKind(SDI::OPTMeasDataC::FK_Face2);
    data.SetValidity(SDI::OPTMeasDataC::VF_SlopeDistance);
    SDI::OPTCorrectionC air;
    air.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, 10.0);
    const auto measurement = ODM::DbOPTMeasurementC::Create(measured, data);
    measurement->SetSetup(*setup);
    measurement->SetApplication(*program);
    measurement->SetCorrection(*ODM::DbOPTCorrectionC::Create(GetJob(), air));

    m_writer.WriteTagRawObservation(measurement, 3);
    const std::string id = "OPTSetupID_" + std::to_string(setup->GetUniqueId()) + "3";
    const std::string target = "Church@" + std::to_string(measured->GetUniqueId());
    EXPECT_EQ(m_model.GetXml().GetText(),
              "<Backsight azimuth=\"90.000000000000\" targetHeight=\"1.500000\" circle=\"90.000000000000\" setupID=\"" +
                  id +
                  "\">\n"
                  "<BacksightPoint name=\"Church\" pntRef=\"Church\">5200000.000000 600000.000000 412.000000"
                  "</BacksightPoint>\n"
                  "</Backsight>\n"
                  "<RawObservation setupID=\"" +
                  id +
                  "\" purpose=\"resection\" targetHeight=\"1.500000\" horizAngle=\"90.000000000000\" "
                  "zenithAngle=\"90.000000000000\" slopeDistance=\"100.000000\" directFace=\"false\" "
                  "timeStamp=\"1858-11-17T00:00:00\">\n"
                  "<TargetPoint name=\"Church\" pntRef=\"" +
                  target +
                  "\">5200000.000000 600000.000000 412.000000</TargetPoint>\n"
                  "</RawObservation>\n");
}

TEST_F(SurveyWriter, AVectorFromTheReferenceStation)
{
    const auto station = ODM::DbGpsReferenceStationC::Create(MakeGnssPoint("Base", 4290000.0), 1.8F);
    const auto rover = MakeGnssPoint("Rover", 4290012.5);
    m_writer.WriteTagGPSVector(rover);
    EXPECT_EQ(m_model.GetXml().GetText(), "") << "measured alone";

    SDI::GpsMeasDataC data;
    data.SetReferenceStationId(station->GetUniqueId());
    rover->SetGnssData(data);
    m_writer.WriteTagGPSVector(rover);
    EXPECT_EQ(m_model.GetXml().GetText(), "<GPSVector setupID_A=\"RefStationId-" +
                                              std::to_string(station->GetUniqueId()) + "\" setupID_B=\"GPSSetupID_" +
                                              std::to_string(rover->GetUniqueId()) +
                                              "\" dX=\"12.500000\" dY=\"0.000000\" dZ=\"0.000000\">\n"
                                              "<TargetPoint name=\"Rover\" pntRef=\"Rover\"></TargetPoint>\n"
                                              "</GPSVector>\n");
}

}  // namespace
