/*
 * Writes one total station sight as a RawObservation element, preceded by a Backsight element if
 * the sight served to set up the station. GetRole settles that from the application that took the
 * measurement and also looks for the known point behind the target. The sight is held twice,
 * reduced to the reflector for the polar values and as measured for the offsets. WriteTagPoint
 * serves both elements as well as the GNSS writers.
 */
#include "EXPT_CommonFunctions.h"
#include "EXPT_LxmlSurveyWriter.h"
#include "ODM_DbResectionResultAccessor.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"

#include <array>

namespace EXPT {
namespace {

/// Applications that set up a station.
enum SetupTypeT {
    // Compared with GetApplType, so the numbers have to stay those stored in the job.
    ST_KnownBacksight = 10071,
    ST_Orientation = 10072,
    ST_Resection = 10073,
    ST_Helmert = 10074,
    ST_SeveralBacksights = 10075,
    ST_LocalResection = 10078,
    ST_Any = 10080,
};

// The defaults describe an ordinary sight. GetRole fills the fields by position, so their order
// matters.
struct RoleT {
    const char* m_szPurpose = "normal";
    bool m_bBacksight = false;
    ODM::DbTechnicalPointRefC m_known;  ///< of a backsight; may be null
};

// Slots count from 1 and pair a computed target with its source point: a target found in slot 3
// yields the source of slot 3. A null reference comes back if no slot matches.
ODM::DbTechnicalPointRefC FindKnownPoint(const ODM::DbApplicationRefC& program, const ODM::DbTechnicalPointC& target)
{
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    for (int slot = 1; slot <= ODM::DbResectionResultAccessorC::MAX_TARGETS; ++slot) {
        if (results.GetTargetComputed(slot) == target) {
            return results.GetTargetSource(slot);
        }
    }
    return {};
}

RoleT GetRole(const ODM::DbOPTMeasurementRefC& measurement)
{
    ODM::DbApplicationRefC program = measurement->GetApplication();
    if (program.IsNull()) {
        return {};
    }
    const ODM::DbOPTInstrumentSetupRefC setup = measurement->GetSetup();
    const ODM::DbTechnicalPointRefC target = measurement->GetTechnicalPoint();
    // ST_Any does not tell how the station was set up, so for a sight to the setup's backsight
    // point the setup's own program decides. If there is none, the switch sees 0 and the sight
    // counts as normal.
    if (program->GetApplType() == ST_Any && target == setup->GetBacksightPoint()) {
        program = FindSetupProgram(*setup);
    }
    switch (program.IsNull() ? 0 : program->GetApplType()) {
        case ST_KnownBacksight:
            return {"backsight", true, setup->GetBacksightPoint()};
        case ST_Orientation: {
            ODM::DbResectionResultAccessorC results;
            results.Attach(*program);
            // An orientation takes its known point from slot 1, with no search by target.
            return {"backsight", true, results.GetTargetSource(1)};
        }
        case ST_SeveralBacksights:
            return {"backsight", true, FindKnownPoint(program, target)};
        case ST_Resection:
        case ST_Helmert:
        case ST_LocalResection:
            return {"resection", true, FindKnownPoint(program, target)};
        default:
            return {};
    }
}

// Numbers outside the table give none, at index 1, rather than unknown: 3 gives reflectorLess, 7
// gives none.
const char* GetEdmKind(int kind)
{
    constexpr std::array texts = {"unknown", "none", "reflector", "reflectorLess", "longRange"};
    return texts[kind >= 0 && kind < static_cast<int>(texts.size()) ? kind : 1];
}

}  // namespace

void LxmlSurveyWriterC::WriteTagRawObservation(const ODM::DbOPTMeasurementRefC& measurement, unsigned calibrationId)
{
    const SDI::OPTMeasDataC measured = measurement->GetMeasData();
    // Readers add the offsets to the sight to the reflector.
    const SDI::OPTMeasDataC data = ReduceOffsetObservation(measured).value_or(measured);
    const ODM::DbOPTCorrectionRefC correction = measurement->GetCorrection();
    // Setup id and calibration id are joined directly, so setup 12 with calibration 3 gives
    // OPTSetupID_123. PmtSurveyWriterC::WriteTagInstrumentSetup forms its uniqueID the same way;
    // change both together.
    const StringC setupId("OPTSetupID_" + std::to_string(measurement->GetSetup()->GetUniqueId()) +
                          std::to_string(calibrationId));
    const RoleT role = GetRole(measurement);
    if (role.m_bBacksight) {
        WriteTagBacksight(data, setupId, role.m_known);
    }

    const unsigned validity = data.GetValidity();
    m_xml.Start("RawObservation")
        .Add("setupID", setupId)
        .Add("purpose", role.m_szPurpose)
        .Add("targetHeight", FormatValue(data.GetReflectorHeight(), VK_Length))
        .Add("horizAngle", FormatValue(data.GetHz(), VK_Angle))
        .Add("zenithAngle", FormatValue(data.GetV(), VK_Angle));
    if ((validity & SDI::OPTMeasDataC::VF_HorizontalDistance) != 0) {
        m_xml.Add("horizDistance", FormatValue(data.GetHorizontalDistance(), VK_Length));
    }
    if ((validity & SDI::OPTMeasDataC::VF_SlopeDistance) != 0) {
        // Raw is before the atmosphere was taken into account.
        const double ppm =
            correction.IsNull() ? 0.0 : correction->GetCorrection().GetPpm(SDI::OPTCorrectionC::PPM_Atmosphere);
        // Dividing takes the atmospheric correction out again: 20 ppm is a scale of 1.00002, so
        // 500.010 becomes 500.000. Without a correction record ppm is 0 and the distance stays as
        // it is.
        const double scale = SDI::OPTCorrectionC::ConvertPPMToScaleFactor(ppm);
        m_xml.Add("slopeDistance", FormatValue(data.GetSlopeDistance() / scale, VK_Length));
    }
    // Anything but face 2 counts as direct, a mean of both faces included.
    m_xml.Add("directFace", data.GetFaceKind() == SDI::OPTMeasDataC::FK_Face2 ? "false" : "true")
        .Add("timeStamp", FormatDateTime(data.GetTime()));

    if (auto target = measurement->GetTechnicalPoint(); !target.IsNull()) {
        // Where the sight gave no coordinates, those of the known point tell where it went.
        if (role.m_bBacksight && m_model.GetPoint(target).m_iCoordinateClass == SDI::PositionC::CC_None) {
            // Looked up by name rather than taken from role.m_known, which may be null.
            target = ODM::DbTechnicalPointC::Find(m_model.GetJobDataBase(), target->GetName());
        }
        WriteTagPoint("TargetPoint", target);
    }
    // Taken from measured, since data may already be reduced by these offsets.
    if ((measured.GetValidity() & SDI::OPTMeasDataC::VF_Offsets) != 0) {
        m_xml.Start("OffsetVals")
            .Add("offsetInOut", FormatValue(measured.GetOffsetLength(), VK_Length))
            .Add("offsetLeftRight", FormatValue(measured.GetOffsetRight(), VK_Length))
            .Add("offsetUpDown", FormatValue(measured.GetOffsetUp(), VK_Length))
            .End();
    }
    WriteFeatureObservationInfo(measurement, data);
    m_xml.End();
}

void LxmlSurveyWriterC::WriteTagBacksight(const SDI::OPTMeasDataC& data, const StringC& setupId,
                                          const ODM::DbTechnicalPointRefC& backsight)
{
    const std::string direction = FormatValue(data.GetHz(), VK_Angle);
    m_xml.Start("Backsight")
        .Add("azimuth", direction)
        .Add("targetHeight", FormatValue(data.GetReflectorHeight(), VK_Length))
        .Add("circle", direction)
        .Add("setupID", setupId);
    if (!backsight.IsNull()) {
        WriteTagPoint("BacksightPoint", backsight);
    }
    m_xml.End();
}

// The grid coordinates become the text of the element, the name and reference its attributes. The
// observation writers test the record for null before they call.
void LxmlSurveyWriterC::WriteTagPoint(const char* element, const ODM::DbTechnicalPointRefC& record)
{
    const PointDataC& point = m_model.GetPoint(record);
    m_xml.Start(element)
        .Add("name", point.m_strPointId)
        .Add("pntRef", point.m_strReference)
        .End(FormatCoordinates(point.m_grid));
}

void LxmlSurveyWriterC::WriteFeatureObservationInfo(const ODM::DbOPTMeasurementRefC& measurement,
                                                    const SDI::OPTMeasDataC& data)
{
    if (!HasFeatures()) {
        return;
    }
    WriteFeature("observationInfo");
    if (const auto correction = measurement->GetCorrection(); !correction.IsNull()) {
        WritePropertyLong("OPTCorrectionRef", correction->GetUniqueId());
    }
    WritePropertyString("EDMType", GetEdmKind(data.GetEDMKind()));
    WritePropertyString("reflectorName", data.GetReflectorName());
    // The property takes a number, not formatted text, so the length is converted here by
    // ConvertValue.
    WritePropertyDouble("reflectorConstant", ConvertValue(data.GetReflectorConstant(), VK_Length), 6);
    m_xml.End();
}

}  // namespace EXPT
