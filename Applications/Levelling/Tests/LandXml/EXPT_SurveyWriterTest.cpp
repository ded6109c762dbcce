/*
 * Builds jobs with total station sights, GNSS points, free codes and a coordinate system, and
 * checks the survey part of the LandXML export in two forms, the general one and the maker's own.
 * The fixture supplies the records; MakeSight also fills m_calibration and m_setup, so a test that
 * uses these must call it first. Writers and converters append to a model, whose text is then
 * compared in whole or in part. Record ids go into names in that text, so some expected strings
 * are put together at run time.
 */
#include "CVT_Projection.h"
#include "EXPT_LxmlConverter.h"
#include "EXPT_LxmlSurveyWriter.h"
#include "EXPT_PmtLxmlConverter.h"
#include "EXPT_PmtSurveyWriter.h"
#include "GMAT_Constants.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbInstrument.h"
#include "ODM_DbJob.h"
#include "ODM_DbResectionResultAccessor.h"
#include "ODM_DbTransformationSet.h"
#include "SDI_GpsMeasData.h"
#include "SDI_OPTCalibration.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"
#include "TST_Job.h"

namespace {

class SurveyWriter : public TST::JobTestC {
protected:
    static void MakeUtm32()
    {
        const auto system = ODM::DbTransformationSetC::Create(GetJob(), "UTM");
        const auto ellipsoid = ODM::DbEllipsoidC::Create(GetJob(), "WGS84");
        ellipsoid->SetSemiMajorAxis(6378137.0);
        // Stored as the flattening but written as its reciprocal, rounded to 298.257224.
        ellipsoid->SetFlattening(1.0 / 298.257223563);
        const auto projection = ODM::DbProjectionC::Create(GetJob(), "32 <north>");
        CVT::ProjectionC utm;
        utm.kind = CVT::ProjectionC::PK_Utm;
        utm.zoneNumber = 32;
        projection->SetProjection(utm);
        system->SetKind(1);
        system->SetEllipsoid(ellipsoid);
        system->SetProjection(projection);
        // Until here the records merely exist. The export takes the system the job points to, and
        // writes one named "None" as long as there is none.
        GetJob()->GetJob()->SetCoordinateSystem(system);
    }

    /// Cartesian, as receivers deliver it.
    static ODM::DbTechnicalPointRefC MakeGnssPoint(const char* id, double x)
    {
        const auto point = StorePoint(id);
        SDI::PositionC position;
        position.SetCoordinateClass(SDI::PositionC::CC_Measured);
        position.SetCRS({SDI::CrsC::CS_Cartesian, SDI::CrsC::GD_WGS84, SDI::CrsC::HK_Ellipsoidal});
        // Only x differs between the points, so a vector between two of them has zero for dY and
        // dZ. The place lies at about 10.15 degrees east, within UTM zone 32.
        position.SetCoordinates({x, 768000.0, 4630000.0});
        point->SetPosition(position);
        point->SetTimeStamp(0.0);
        return point;
    }

    /// The second sight of a resection, to a church that is a control point.
    ODM::DbOPTMeasurementRefC MakeSight()
    {
        // Links the records of a resection: a program with targets and results points to the
        // setup, and the measurement points to setup, program, calibration and correction. Several
        // tests compare text that comes from these values, so a change here reaches all of them.
        SDI::OPTSetupDataC method;
        method.SetMethod(SDI::OPTSetupDataC::SM_FreeStation);
        const auto instrument = ODM::DbInstrumentC::Create(GetJob(), "TS");
        m_calibration = ODM::DbOPTCalibrationC::Create(instrument, SDI::OPTCalibrationC());
        m_setup = ODM::DbOPTInstrumentSetupC::Create(StorePoint("Station"), method, instrument);
        const auto church = StorePoint("Church", GetJob(), SDI::PositionC::CC_Control);
        // A second record of the same abstract point: church holds the known coordinates, measured
        // carries the sight. In the text the first is "Church", the second "Church@" followed by
        // its record id.
        const auto measured =
            ODM::DbTechnicalPointC::Create(GetJob(), church->GetAbstractPoint(), church->GetPosition());

        const auto program = ODM::DbApplicationC::Create(GetJob(), "Setup", 2, 10073);
        program->SetSetup(*m_setup);
        ODM::DbResectionResultAccessorC results;
        results.Attach(*program);
        results.SetTarget(1, StorePoint("Tower"), StorePoint("Tower2"), 1);
        // Pairs the known church with its measured record. Target 1 takes the place before it, so
        // that the sight is not simply the first.
        results.SetTarget(2, church, measured, 1);
        results.SetWeighting(L"Robust", 2);
        // The order is orientation, east, north, height. The four values differ, so a swapped pair
        // would show in the text.
        results.SetSigmas(0.0001, 0.002, 0.001, 0.003);
        // The station stands at 412, so the height results must show a difference of 412 - 411.5 =
        // 0.5.
        results.SetOldStation(600000.0, 5200000.0, 411.5);

        SDI::OPTMeasDataC data;
        data.SetHz(GMAT::PI / 2.0);
        data.SetV(GMAT::PI / 2.0);
        // The 10 ppm set below make 1 mm on 100 m. The export takes them out again and writes
        // 100.000000.
        data.SetSlopeDistance(100.001);
        data.SetReflectorHeight(1.5F, 3);
        data.SetFaceKind(SDI::OPTMeasDataC::FK_Face2);
        // The horizontal distance is not flagged, and the expected text has no horizDistance. Both
        // angles are written although their flags are missing here.
        data.SetValidity(SDI::OPTMeasDataC::VF_SlopeDistance);
        SDI::OPTCorrectionC air;
        air.SetPpm(SDI::OPTCorrectionC::PPM_Atmosphere, 10.0);
        const auto measurement = ODM::DbOPTMeasurementC::Create(measured, data);
        measurement->SetSetup(*m_setup);
        measurement->SetApplication(*program);
        measurement->SetCalibration(*m_calibration);
        measurement->SetCorrection(*ODM::DbOPTCorrectionC::Create(GetJob(), air));
        return measurement;
    }

    // This and m_setup stay empty until MakeSight has run.
    ODM::DbOPTCalibrationRefC m_calibration;
    ODM::DbOPTInstrumentSetupRefC m_setup;
    // Has to stand before m_writer, which is constructed from it.
    EXPT::LxmlModelC m_model{GetJob(), SDI::VersionC()};
    EXPT::LxmlSurveyWriterC m_writer{m_model};
};

TEST_F(SurveyWriter, ASightOfAResection)
{
    const auto measurement = MakeSight();
    m_writer.WriteTagRawObservation(measurement, 3);
    // The number passed to the writer ends the setup id: a setup with the record id 17 would
    // become OPTSetupID_173. Backsight and RawObservation both refer to it.
    const std::string id = "OPTSetupID_" + std::to_string(m_setup->GetUniqueId()) + "3";
    const std::string target = "Church@" + std::to_string(measurement->GetTechnicalPoint()->GetUniqueId());
    // The Backsight names the known point, the RawObservation the measured record. No time was set
    // for the sight, which comes out as 1858-11-17, the zero day of the Modified Julian Date.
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
    // The rover has a position but no GNSS data yet, so there is no reference station from which a
    // vector could start.
    m_writer.WriteTagGPSVector(rover);
    EXPECT_EQ(m_model.GetXml().GetText(), "") << "measured alone";

    SDI::GpsMeasDataC data;
    // This id links the rover to its base. The vector is rover less base, so dX is 4290012.5 -
    // 4290000 = 12.5.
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

TEST_F(SurveyWriter, TheSameStationInTheMakersFormat)
{
    const auto measurement = MakeSight();
    EXPT::PmtSurveyWriterC writer(m_model);
    writer.WriteTagInstrumentSetups(m_calibration);
    const std::string calibration = std::to_string(m_calibration->GetUniqueId());
    // Here the record id of the calibration ends the setup id, in place of a number chosen by the
    // caller. The reference to the correction below ends in the same way.
    const std::string id = "OPTSetupID_" + std::to_string(m_setup->GetUniqueId()) + calibration;
    const std::string target = "Church@" + std::to_string(measurement->GetTechnicalPoint()->GetUniqueId());
    const std::string correction = std::to_string(measurement->GetCorrection()->GetUniqueId()) + calibration;
    EXPECT_EQ(m_model.GetXml().GetText(),
              "<InstrumentSetup uniqueID=\"" + id +
                  "\" optSetupMethod=\"resection\">\n<RawObservation targetPntRef=\"" + target +
                  "\" optCorrectionRef=\"" + correction +
                  "\" meanFace=\"false\" edmKind=\"unknown\" edmMode=\"unknown\" atrMode=\"ATR off\" "
                  "reflectorName=\"\" reflectorConstant=\"0.000000\"/>\n"
                  "<OPTSetupResult uniqueID=\"" +
                  id +
                  "\">\n"
                  "<ResectionResults scaleUsed=\"false\" resectionType=\"Robust\" helmertHgtMethod=\"1/Distance\">\n"
                  "<BacksightResults id=\"0\" useKind=\"none\"/>\n"
                  "<OrientationResults stdDevHzOrientation=\"0.000100\"/>\n"
                  "<HeightResults calcHgt=\"412.000000\" diffHgt=\"0.500000\" previousHgt=\"411.500000\" "
                  "stdDevHgt=\"0.003000\"/>\n"
                  "<StationResults stdDevNorth=\"0.001000\" stdDevEast=\"0.002000\" stdDevHgt=\"0.003000\"/>\n"
                  "</ResectionResults>\n"
                  "</OPTSetupResult>\n"
                  "</InstrumentSetup>\n");
}

TEST_F(SurveyWriter, EachStationHasTheResultsOfItsOwnProgram)
{
    // Stores the first station with its program, whose north sigma is 0.001, and the instrument
    // the other stations share.
    MakeSight();
    SDI::OPTSetupDataC method;
    method.SetMethod(SDI::OPTSetupDataC::SM_FreeStation);
    // These setups get no sights. Standing on the same instrument is enough for them to be written
    // for m_calibration.
    const auto makeStation = [&](const char* id) {
        return ODM::DbOPTInstrumentSetupC::Create(StorePoint(id), method, m_setup->GetInstrument());
    };
    const auto storeProgram = [](const ODM::DbOPTInstrumentSetupRefC& setup, double northSigma) {
        const auto program = ODM::DbApplicationC::Create(GetJob(), "Setup", 2, 10073);
        program->SetSetup(*setup);
        ODM::DbResectionResultAccessorC results;
        results.Attach(*program);
        results.SetSigmas(0.0001, 0.002, northSigma, 0.003);
    };
    const auto second = makeStation("Second");
    const auto third = makeStation("Third");
    // Without a program this station has no results, and so adds no number to the list below.
    makeStation("Set up by hand");
    // The programs are stored in another order than the stations, so results must be matched by
    // their setup and not by their position. The text follows the order of the setups, and of the
    // two programs for "Third" the first one counts.
    storeProgram(third, 0.007);
    storeProgram(second, 0.005);
    storeProgram(third, 0.009);  // a later one changes nothing

    EXPT::PmtSurveyWriterC(m_model).WriteTagInstrumentSetups(m_calibration);
    const std::string text = m_model.GetXml().GetText();
    std::string sigmas;
    const std::string name = "stdDevNorth=\"";
    // Takes the five characters behind each stdDevNorth, such as "0.001", and leaves out the last
    // zeros of the six decimals.
    for (std::size_t at = text.find(name); at != text.npos; at = text.find(name, at + 1)) {
        sigmas += text.substr(at + name.size(), 5) + ' ';
    }
    EXPECT_EQ(sigmas, "0.001 0.005 0.007 ") << text;
}

TEST_F(SurveyWriter, BacksightsGiveOrientationOrHeightOrBoth)
{
    MakeSight();
    SDI::OPTSetupDataC method;
    method.SetMethod(SDI::OPTSetupDataC::SM_OrientationAndHeight);
    // Replaces the free station that MakeSight has set, since the options below are tried on a
    // setup with backsights.
    m_setup->SetSetupData(method);
    ODM::DbResectionResultAccessorC results;
    // The program stored by MakeSight; its options are overwritten in each case.
    results.Attach(*EXPT::FindSetupProgram(*m_setup));
    // The options are bits, and 2 stands for the height. On its own it gives a plain height
    // transfer. 5 = 4 + 1 lacks it, so useHgtTransfer is false, while 7 = 4 + 2 + 1 has it. The
    // general kind text is the same for 5 and 7.
    const struct {
        int m_iOptions;
        const char* m_szKind;
        const char* m_szMethod;
        const char* m_szResults;
    } cases[] = {
        {2, "heightTransfer", "optSetupMethod=\"heightTransfer\"", "<HeightTransferResults>"},
        {5, "orientationAndHeightTransfer", "optSetupMethod=\"multipleBacksights\"",
         "<MultipleBacksightResults useHgtTransfer=\"false\" scaleUsed=\"false\">"},
        {7, "orientationAndHeightTransfer", "optSetupMethod=\"multipleBacksights\"",
         "<MultipleBacksightResults useHgtTransfer=\"true\" scaleUsed=\"false\">"},
    };
    for (const auto& c : cases) {
        results.SetOptions(c.m_iOptions);
        // Each case needs an empty model, or text left by an earlier case could satisfy the
        // searches.
        EXPT::LxmlModelC model(GetJob(), SDI::VersionC());
        EXPT::PmtSurveyWriterC(model).WriteTagInstrumentSetups(m_calibration);
        const std::string text = model.GetXml().GetText();
        EXPECT_STREQ(EXPT::GetSetupKindText(*m_setup), c.m_szKind);
        EXPECT_NE(text.find(c.m_szMethod), text.npos) << text;
        EXPECT_NE(text.find(c.m_szResults), text.npos) << text;
    }
}

TEST_F(SurveyWriter, OffsetsStandBesideTheSightToTheReflector)
{
    SDI::OPTMeasDataC data;  // to a point 5 m right of a reflector that stands 12 m to the east
    // The point is seen at 90 + 22.62 degrees and sqrt(144 + 25) = 13 m. The export must write the
    // sight to the reflector instead, at 90 degrees and 12 m.
    data.SetHz(GMAT::PI / 2.0 + std::atan2(5.0, 12.0));
    data.SetV(GMAT::PI / 2.0);
    data.SetSlopeDistance(13.0);
    data.SetOffsetRight(5.0);
    data.SetValidity(SDI::OPTMeasDataC::VF_Hz | SDI::OPTMeasDataC::VF_V | SDI::OPTMeasDataC::VF_SlopeDistance |
                     SDI::OPTMeasDataC::VF_Offsets);
    m_writer.WriteTagRawObservation(ODM::DbOPTMeasurementC::Create(StorePoint("Corner"), data), 3);
    const std::string text = m_model.GetXml().GetText();
    EXPECT_NE(text.find("horizAngle=\"90.000000000000\" zenithAngle=\"90.000000000000\" "
                        "horizDistance=\"12.000000\" slopeDistance=\"12.000000\""),
              text.npos)
        << text;
    // The offsets are still written, since a reader needs them to get from the reflector back to
    // the point.
    EXPECT_NE(text.find("<OffsetVals offsetInOut=\"0.000000\" offsetLeftRight=\"5.000000\" "
                        "offsetUpDown=\"0.000000\"/>"),
              text.npos)
        << text;
}

/// The names of its elements, in their order.
std::string GetOutline(const std::string& xml)
{
    // Relies on well-formed text, in which a bare "<" opens a tag because one inside a value is
    // escaped. Closing tags are skipped, and a space follows each name, even the last, so expected
    // outlines end with a space.
    std::string names;
    for (std::size_t i = xml.find('<'); i != xml.npos; i = xml.find('<', i + 1)) {
        if (xml[i + 1] != '/') {
            names += xml.substr(i + 1, xml.find_first_of(" />", i + 1) - i - 1) + ' ';
        }
    }
    return names;
}

TEST_F(SurveyWriter, ReceiversHaveSurveysOfTheirOwn)
{
    MakeUtm32();
    EXPT::LxmlConverterC converter(m_model);
    // A point without GNSS data, which must not lead to a survey.
    StorePoint("Peg");
    converter.ExportSetups();
    EXPECT_EQ(m_model.GetXml().GetText(), "") << "nothing was measured with GNSS";

    SDI::GpsMeasDataC data;
    data.SetReferenceStationId(
        ODM::DbGpsReferenceStationC::Create(MakeGnssPoint("Base", 4290000.0), 1.8F).GetUniqueId());
    const auto rover = MakeGnssPoint("Rover", 4290012.5);
    rover->SetGnssData(data);
    const auto deleted = MakeGnssPoint("Deleted", 4290020.0);
    deleted->SetGnssData(data);
    // This point has the same GNSS data as the rover, so its status alone keeps it out: three GNSS
    // points give two surveys.
    deleted->SetStatus(ODM::DbTechnicalPointC::TS_LogDeleted, 0);
    converter.ExportSetups();
    // The base comes first, without a vector. The rover follows with its quality and the vector
    // from the base.
    EXPECT_EQ(GetOutline(m_model.GetXml().GetText()),
              "Survey SurveyHeader Equipment GPSReceiverDetails GPSSetup GPSPosition TargetPoint "
              "Survey SurveyHeader Equipment GPSReceiverDetails GPSSetup GPSPosition TargetPoint GPSQCInfoLevel2 "
              "GPSVector TargetPoint ");

    // A model of its own, so that the outline does not start with the surveys above. The maker's
    // form has only one setup for the same points.
    EXPT::LxmlModelC block(GetJob(), SDI::VersionC());
    EXPT::PmtLxmlConverterC(block).ExportSetups();
    EXPECT_EQ(GetOutline(block.GetXml().GetText()), "Survey GPSSetup GPSPosition GPSQuality SatelliteInfo ");
}

TEST_F(SurveyWriter, FreeCodesStandInASurveyOfTheirOwn)
{
    const auto group = ODM::DbCodeGroupC::Create(GetJob(), "Notes");
    const auto weather = ODM::DbCodeDescriptorC::Create(GetJob(), "Rain & wind", group);
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), "Tree", group);
    ODM::DbCodeInstanceC::Create(tree, StorePoint("Oak"));
    EXPT::LxmlConverterC converter(m_model);
    // Switched off, so that the empty text below can only come from the code being tied to a
    // point.
    m_model.GetLxmlConfigModel().makerBlock = false;
    converter.ExportFreeCodes();
    EXPECT_EQ(m_model.GetXml().GetText(), "") << "the code of a point is not free";

    // An empty object in place of the point makes this a free code. Its time of zero is the
    // 1858-11-17 expected below.
    ODM::DbCodeInstanceC::Create(weather, ODM::DbObjectC())->SetTime(0.0);
    m_model.GetLxmlConfigModel().makerBlock = true;
    converter.ExportFreeCodes();
    EXPECT_EQ(m_model.GetXml().GetText(), "") << "the maker's block replaces them";

    m_model.GetLxmlConfigModel().makerBlock = false;
    const std::string header = "<Survey>\n<SurveyHeader name=\"free codes_";
    const std::string codes =
        "<Feature code=\"freeCode\">\n"
        "<Property label=\"timeStamp\" value=\"1858-11-17T00:00:00\"/>\n"
        "<Property label=\"code\" value=\"Rain &amp; wind\"/>\n"
        "<Property label=\"codeDesc\" value=\"\"/>\n"
        "<Property label=\"codeGroup\" value=\"Notes\"/>\n"
        "</Feature>\n</Survey>\n";
    converter.ExportFreeCodes();
    // The number counts the surveys written: the two empty exports before used up none, so this
    // one gets 0 and the next gets 1.
    const std::string newest = header + "0\"/>\n" + codes;
    EXPECT_EQ(m_model.GetXml().GetText(), newest);

    // The converter looks at the configuration on each export, so the change works without a new
    // converter. With this version an Equipment element comes before the codes.
    m_model.GetLxmlConfigModel().version = EXPT::LxmlConfigModelC::LandXml10;
    converter.ExportFreeCodes();
    EXPECT_EQ(m_model.GetXml().GetText(),
              newest + header +
                  "1\"/>\n<Equipment>\n"
                  "<GPSReceiverDetails id=\"undefined\" manufacturer=\"Vornal Tesmark AG\"/>\n</Equipment>\n" +
                  codes);
}

TEST_F(SurveyWriter, ASightWithoutCoordinatesNamesTheKnownPoint)
{
    const auto measurement = MakeSight();
    SDI::PositionC none;
    none.SetCoordinateClass(SDI::PositionC::CC_None);
    // Only the measured record loses its coordinates; the control point keeps its own. The target
    // then falls back on the control point, so pntRef is "Church" without a record id.
    measurement->GetTechnicalPoint()->SetPosition(none);
    m_writer.WriteTagRawObservation(measurement, 3);
    const std::string text = m_model.GetXml().GetText();
    // The Backsight calls its point BacksightPoint, so this search can only hit the target of the
    // RawObservation.
    EXPECT_NE(text.find("<TargetPoint name=\"Church\" pntRef=\"Church\">5200000.000000 600000.000000 412.000000"),
              text.npos)
        << text;
}

TEST_F(SurveyWriter, CoordinateSystemsInTheMakersFormat)
{
    EXPT::PmtSurveyWriterC writer(m_model);
    // The job has no system yet, but the element is written all the same, with "None" for its name
    // and its ellipsoid.
    writer.WriteTagCoordinateSystem();
    const std::string none =
        "<CoordinateSystem name=\"None\">\n"
        "<Ellipsoid name=\"None\" SemiMajorAxis=\"0.000000\" ReciprocFlattening=\"270.000000\"/>\n"
        "</CoordinateSystem>\n";
    EXPECT_EQ(m_model.GetXml().GetText(), none);

    MakeUtm32();
    // The same writer finds the new system, so it is looked up on each call and not kept from the
    // first.
    writer.WriteTagCoordinateSystem();
    // The text of the first call stays in front. SetKind(1) comes out as "classic", and the
    // hemisphere, which MakeUtm32 leaves at its default, as "north".
    EXPECT_EQ(m_model.GetXml().GetText(),
              none +
                  "<CoordinateSystem name=\"UTM\" type=\"classic\" residualDistributionKind=\"no distribution\">\n"
                  "<Ellipsoid name=\"WGS84\" SemiMajorAxis=\"6378137.000000\" ReciprocFlattening=\"298.257224\"/>\n"
                  "<Projection name=\"32 &lt;north&gt;\">\n"
                  "<UTMProjection hemisphere=\"north\" zoneNumber=\"32\"/>\n"
                  "</Projection>\n"
                  "</CoordinateSystem>\n");
}

}  // namespace
