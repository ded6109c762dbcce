/*
 * Exports a levelling line with HRN::ExportLandXml, parses the bytes again and compares single
 * elements and attributes with what was stored. The fixture builds on LineTest, and its Get turns
 * short paths into XPath that ignores namespaces. One test checks the content, the other the
 * units. Units are settings shared by the process, so they have to be set before an export, and
 * the fixture's destructor puts them back to 0.
 */
#include "HRN_LineExport.h"
#include "HRN_LineTest.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "OS_XmlDocument.h"
#include "TST_Utm32.h"
#include "UTL_UtilitySettings.h"

namespace {

class LandXml : public LineTest {
protected:
    ~LandXml() override
    {
        // Runs after a failed ASSERT too, so no later test inherits feet or radians.
        UTL::UtilitySettingsC::Get().SetDistanceUnit(0);
        UTL::UtilitySettingsC::Get().SetAngleUnit(0);
    }

    /// The text of an element or attribute; "none" without one.
    static std::string Get(const OS::XmlDocumentC& document, const std::string& path)
    {
        std::string xpath;
        for (std::size_t i = 0; i < path.size(); ++i) {
            const bool element = (i == 0 || path[i - 1] == '/') && std::isupper(static_cast<unsigned char>(path[i]));
            if (element) {
                const std::size_t end = std::min(path.find_first_of("/[", i), path.size());
                xpath += "*[local-name()='" + path.substr(i, end - i) + "']";
                // Stops one short, so that the ++i of the loop lands on the slash or bracket and
                // copies it.
                i = end - 1;
            } else {
                xpath += path[i];
            }
        }
        // The leading slashes find the path at any depth, and the first match in the document
        // wins.
        const auto node = document.SelectFirst(("//" + xpath).c_str());
        return node.IsNull() ? "none" : node.GetText().ToUtf8();
    }
};

TEST_F(LandXml, ALineWithItsPointsAndSights)
{
    TST::SetUtm32(GetJob(), "A & B");
    const auto line = MakeLineOfOneStation("Canal");
    HRN::ACS::DbApplSettingsAccessorC settings;
    settings.Attach(*line);
    settings.SetFirstBacksight(StorePoint("Church", GetJob(), SDI::PositionC::CC_Control));
    // The index counts from 0, so 2 comes out as annotation3. XML 1.0 does not allow U+0001, so
    // the export has to drop it and escape the "<".
    ODM::DbTechnicalPointGenResultAccessorC(FindPoint(line, "Gully")).SetPointAnnotation(2, L"a\u0001 < \u00DF");

    const auto file = HRN::ExportLandXml({line}, SDI::VersionC());
    ASSERT_TRUE(file);
    EXPECT_EQ(file->m_iCount, 5);
    OS::XmlDocumentC document;
    ASSERT_TRUE(document.LoadText(file->m_bytes)) << document.GetError();

    // Coordinates are written as north, east, height. The heights hang together: the horizon 101.5
    // less the staff reading 1.75 gives 99.75 for TP1, where the line ends.
    const struct {
        const char* m_szPath;
        const char* m_szText;
    } cases[] = {
        {"LandXML/@version", "1.2"},
        {"Metric/@linearUnit", "meter"},
        {"CoordinateSystem/@name", "A & B"},
        {"InstrumentDetails/@model", "TS <12>"},
        {"InstrumentDetails/@serialNumber", "1234567"},
        {"CgPoint[@oID='Church']", "5200000.000000 600000.000000 412.000000"},
        {"CgPoint[@oID='STN1']", "0.000000 40.000000 101.500000"},
        {"CgPoint[@oID='STN1']/@latitude", "none"},
        {"CgPoint[@oID='TP1']", "0.000000 0.000000 99.750000"},
        {"CgPoint[@oID='TP1']/@latitude", "none"},
        {"Point[@uniqueID='STN1']/Coordinates/WGS84/Geodetic/@lat", "none"},
        {"Point[@uniqueID='STN1']/Coordinates/Local/Grid/@hghthO", "101.500000"},
        {"Annotations/@annotation3", "a < \u00DF"},
        {"Survey/LevelSetups/@name", "Canal"},
        {"LevelSetups/@dHeightTotal", "-0.250000"},
        {"LevelSetups/Start/@name", "Church"},
        {"LevelSetup/@instrumentHorizon", "101.500000"},
        {"LevelSetup/LevelRawObservation[1]/@purpose", "backsight"},
        {"LevelSetup/LevelRawObservation[2]/@purpose", "sideshot"},
        {"LevelSetup/LevelRawObservation[3]/@staffReading", "1.750000"},
        {"LevelSetup/InstrumentPoint/@name", "STN1"},
        {"LevelSetups/End", "0.000000 0.000000 99.750000"},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Get(document, c.m_szPath), c.m_szText) << c.m_szPath;
    }
    // Worked out in Python with the series of Krueger.
    EXPECT_NEAR(std::stod(Get(document, "CgPoint[@oID='Church']/@latitude")), 46.945988325, 1e-9);
    // 1e-9 degrees is about 0.1 mm on the ground. On a "none" from Get, std::stod throws, which
    // fails the test as well.
    EXPECT_NEAR(std::stod(Get(document, "CgPoint[@oID='Church']/@longitude")), 10.314030877, 1e-9);
    // Points are known by the record, since each sight has its own.
    EXPECT_EQ(Get(document, "LevelSetups/End/@pntRef"), Get(document, "CgPoint[@oID='TP1']/@name"));
}

TEST_F(LandXml, UnitsOfTheUser)
{
    const auto line = MakeLineOfOneStation("Canal");
    // The heights follow from 101.5 m: divided by 0.3048 it is 333.005249 feet, times 3937 / 1200
    // it is 333.004583 US survey feet, divided by 1609.344 it is 0.063069176 miles. Miles have
    // nine decimals, since six would resolve only 1.6 mm.
    const struct {
        int m_iDistanceUnit, m_iAngleUnit;
        const char* m_szElement;
        const char* m_szLength;
        const char* m_szAngle;
        const char* m_szHeight;  ///< 101.5 m
    } cases[] = {
        {0, 0, "Metric", "meter", "grads", "101.500000"},
        {5, 1, "Metric", "meter", "decimal dd.mm.ss", "101.500000"},
        {1, 2, "Imperial", "foot", "decimal degrees", "333.005249"},
        {7, 3, "Imperial", "foot", "radians", "333.005249"},
        {4, 4, "Imperial", "USSurveyFoot", "radians", "333.004583"},
        {18, 0, "Imperial", "USSurveyFoot", "grads", "333.004583"},
        {6, 0, "Imperial", "mile", "grads", "0.063069176"},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.m_iDistanceUnit);
        UTL::UtilitySettingsC::Get().SetDistanceUnit(c.m_iDistanceUnit);
        UTL::UtilitySettingsC::Get().SetAngleUnit(c.m_iAngleUnit);
        OS::XmlDocumentC document;
        ASSERT_TRUE(document.LoadText(HRN::ExportLandXml({line}, SDI::VersionC())->m_bytes));
        EXPECT_EQ(Get(document, std::string(c.m_szElement) + "/@linearUnit"), c.m_szLength);
        EXPECT_EQ(Get(document, std::string(c.m_szElement) + "/@angularUnit"), c.m_szAngle);
        EXPECT_EQ(Get(document, "LevelSetup/@instrumentHorizon"), c.m_szHeight);
    }
}

}  // namespace
