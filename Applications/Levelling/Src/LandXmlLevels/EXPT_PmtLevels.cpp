/*
 * Writes one levelling line as a LevelSetups element, read straight from the database records.
 * Totals and start point come first, then the sights in query order. A backsight closes the setup
 * before it and opens its own, so the observations that follow nest inside it until the next
 * backsight or the end of the line.
 */
#include "EXPT_PmtLxmlWriter.h"
#include "HRN_Records.h"
#include "SDI_OPTMeasData.h"

namespace EXPT {
namespace {

// Roles other than the two named ones, Intermediate among them, become sideshot.
const char* GetPurpose(const std::string& role)
{
    return role == "Backsight" ? "backsight" : role == "Foresight" ? "foresight" : "sideshot";
}

}  // namespace

void PmtLxmlWriterC::WriteTagLevelSetups(const ODM::DbApplicationRefC& line)
{
    HRN::ACS::DbApplSettingsAccessorC settings;
    settings.Attach(line);
    m_xml.Start("LevelSetups")
        .Add("uniqueID", std::to_string(line->GetUniqueId()))
        .Add("name", settings.GetLineId())
        .Add("timeStamp", FormatDateTime(line->GetTimeStamp()))
        .Add("levelMethod", "BF")
        .Add("staff1", "")
        .Add("staff2", "");
    AddLength("dHeightTotal", settings.GetTotalHeight());
    AddLength("distanceBalance", settings.GetDistanceBalance());
    AddLength("distanceTotal", settings.GetTotalDistance());

    // The start element is written even without a first backsight, then with blank attributes and
    // no coordinates.
    if (const auto first = settings.GetFirstBacksight(); first.IsNull()) {
        m_xml.Start("landxml:Start").Add("name", "").Add("pntRef", "").End();
    } else {
        WriteTagPointReference("landxml:Start", first, "user entered point");
    }

    ODM::DbOPTInstrumentSetupRefC setup;  // whose element is open
    ODM::DbTechnicalPointRefC end;
    // The instrument point is the last child of its setup, so it is written on closing. The lambda
    // sees setup by reference and does not reset it; each call is followed by a new assignment or
    // by the end of the loop's work.
    const auto endSetup = [&] {
        if (!setup.IsNull()) {
            WriteTagPointReference("landxml:InstrumentPoint", setup->GetStationPoint());
            m_xml.End();
        }
    };
    const ODM::DbOPTMeasurementExtentC measurements(m_model.GetJobDataBase());
    for (auto sight = line->GetPointResults().Query(); !sight.IsAtEnd(); sight.Next()) {
        const ODM::DbPointResultRefC result = sight.Get();
        HRN::ACS::DbPointResultAccessorC values;
        values.Attach(result);
        const ODM::DbOPTMeasurementRefC measurement = measurements.Find(values.GetF1MeasId(0));
        // Skipped before the role is looked at: a backsight without its measurement neither closes
        // the open setup nor moves the end point.
        if (measurement.IsNull()) {
            continue;
        }
        const std::string role = result->GetRoleName();
        if (role == "Backsight") {
            // Has to run before setup is overwritten, or the old element would be closed with the
            // new station point.
            endSetup();
            setup = measurement->GetSetup();
            // Without a setup no element is opened, and endSetup later writes nothing either, so
            // the nesting stays balanced and the observations stand directly under LevelSetups.
            if (!setup.IsNull()) {
                WriteTagLevelSetup(values, setup);
            }
        }
        // Intermediate sights do not carry the line on. Backsight A, Intermediate B, Foresight C
        // leaves C as the end.
        if (role != "Intermediate") {
            end = result->GetTechnicalPoint();
        }
        WriteTagLevelRawObservation(result, measurement, values.GetHeightDiffAvg().value_or(0.0));
    }
    endSetup();
    if (!end.IsNull()) {
        WriteTagPointReference("landxml:End", end, "measured");
    }
    m_xml.End();
}

// Leaves LevelSetup open for the observations; endSetup closes it.
void PmtLxmlWriterC::WriteTagLevelSetup(const HRN::ACS::DbPointResultAccessorC& backsight,
                                        const ODM::DbOPTInstrumentSetupRefC& setup)
{
    m_xml.Start("LevelSetup")
        .Add("uniqueID", std::to_string(setup->GetUniqueId()))
        .Add("timeStamp", FormatDateTime(setup->GetTime()));
    AddLength("instrumentHorizon", backsight.GetInstrElevation());
    AddLength("distanceBalance", backsight.GetDistanceBalance());
    AddLength("deltaHeight", backsight.GetStnDeltaHeight());
    AddLength("distanceTotal", backsight.GetTotalDistance());
    AddLength("distanceBalanceStn", backsight.GetStnDistBalance());
}

void PmtLxmlWriterC::WriteTagLevelRawObservation(const ODM::DbPointResultRefC& result,
                                                 const ODM::DbOPTMeasurementRefC& measurement, double heightDifference)
{
    const ODM::DbTechnicalPointRefC point = result->GetTechnicalPoint();
    m_xml.Start("LevelRawObservation")
        .Add("purpose", GetPurpose(result->GetRoleName()))
        .Add("timeStamp", FormatDateTime(point->GetTimeStamp()))
        .Add("manualEntered", "false")
        .Add("measuredMode", "Single")
        .Add("staffReading", FormatValue(heightDifference, VK_Length))
        .Add("horizDistance", FormatValue(measurement->GetMeasData().GetHorizontalDistance(), VK_Length))
        .Add("numRepMeasurements", "1")
        .Add("bReduced", "false")
        .Add("bStaffUpsideDown", "false");
    WriteTagPointReference("TargetPoint", point);
    m_xml.End();
}

// A null role omits the attribute altogether, as for instrument and target points.
void PmtLxmlWriterC::WriteTagPointReference(const char* element, const ODM::DbTechnicalPointRefC& point,
                                            const char* role)
{
    m_xml.Start(element).Add("name", point->GetName()).Add("pntRef", GetPointReferenceText(point));
    if (role != nullptr) {
        m_xml.Add("role", role);
    }
    m_xml.Add("timeStamp", FormatDateTime(point->GetTimeStamp())).End(FormatCoordinates(GetGridPosition(point)));
}

// A missing value gives an empty attribute, so it can be told apart from a measured 0.
void PmtLxmlWriterC::AddLength(const char* attribute, const std::optional<double>& metres)
{
    m_xml.Add(attribute, metres ? FormatValue(*metres, VK_Length) : "");
}

}  // namespace EXPT
