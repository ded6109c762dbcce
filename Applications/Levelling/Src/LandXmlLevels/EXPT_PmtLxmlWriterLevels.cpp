/*
 * Writes one levelling line from the sights collected in the model, using the database record of
 * the line for its identity and totals. Sights are taken in their stored order; a backsight ends
 * the open setup and begins the next, and the observations after it nest there. Points are looked
 * up in the model, so references and times match those held for the point itself.
 */
#include "EXPT_PmtLxmlWriter.h"
#include "HRN_Records.h"
#include "SDI_OPTMeasData.h"

namespace EXPT {
void PmtLxmlWriterC::WriteTagLevelSetups(const LxmlModelC::LineT& line)
{
    HRN::ACS::DbApplSettingsAccessorC settings;
    settings.Attach(*line.m_record);
    m_xml.Start("LevelSetups")
        .Add("uniqueID", std::to_string(line.m_record->GetUniqueId()))
        .Add("name", settings.GetLineId())
        .Add("timeStamp", FormatDateTime(line.m_record->GetTimeStamp()))
        .Add("levelMethod", "BF")
        .Add("staff1", "")
        .Add("staff2", "");
    AddLength("dHeightTotal", settings.GetTotalHeight());
    AddLength("distanceBalance", settings.GetDistanceBalance());
    AddLength("distanceTotal", settings.GetTotalDistance());

    // Start is present in either case; its attributes stay blank if the line has no first
    // backsight.
    if (const auto first = settings.GetFirstBacksight(); first.IsNull()) {
        m_xml.Start("landxml:Start").Add("name", "").Add("pntRef", "").End();
    } else {
        WriteTagPointReference("landxml:Start", first, "user entered point");
    }

    ODM::DbOPTInstrumentSetupRefC setup;  // whose element is open
    ODM::DbTechnicalPointRefC end;
    // Reads setup by reference and adds the instrument point as the last child before closing. A
    // null setup means that no element is open, so nothing is ended.
    const auto endSetup = [&] {
        if (!setup.IsNull()) {
            WriteTagPointReference("landxml:InstrumentPoint", setup->GetStationPoint());
            m_xml.End();
        }
    };
    for (const HRN::SightT& sight : line.m_sights) {
        // Leaves the loop, not the method, when the progress says stop: the open setup and
        // LevelSetups are still closed, and the end point is that of the last sight handled.
        if (!m_model.GetProgress().Step()) {
            break;
        }
        // Comes before the backsight test, so a sight without measurement leaves the open setup
        // and the end point as they are.
        if (sight.m_measurement.IsNull()) {
            continue;
        }
        if (sight.IsBacksight()) {
            // Must precede the assignment, as the lambda needs the old setup for its instrument
            // point.
            endSetup();
            setup = sight.m_measurement->GetSetup();
            if (!setup.IsNull()) {
                WriteTagLevelSetup(sight, setup);
            }
        }
        // Sideshots leave the end alone: after backsight A, sideshot B and foresight C, the end is
        // C.
        if (sight.IsBacksight() || sight.IsForesight()) {
            end = sight.m_point;
        }
        WriteTagLevelRawObservation(sight);
    }
    endSetup();
    if (!end.IsNull()) {
        WriteTagPointReference("landxml:End", end, "measured");
    }
    m_xml.End();
}

// The element stays open on return so that the observations can be nested in it.
void PmtLxmlWriterC::WriteTagLevelSetup(const HRN::SightT& backsight, const ODM::DbOPTInstrumentSetupRefC& setup)
{
    m_xml.Start("LevelSetup")
        .Add("uniqueID", std::to_string(setup->GetUniqueId()))
        .Add("timeStamp", FormatDateTime(setup->GetTime()));
    AddLength("instrumentHorizon", backsight.m_instrumentElevation);
    AddLength("distanceBalance", backsight.m_totalDistanceBalance);
    AddLength("deltaHeight", backsight.m_stationHeightDifference);
    AddLength("distanceTotal", backsight.m_totalDistance);
    AddLength("distanceBalanceStn", backsight.m_stationDistanceBalance);
}

// Expects a sight with a measurement, which the loop has checked. A missing height difference is
// written as 0, unlike the lengths of the setup, which stay blank.
void PmtLxmlWriterC::WriteTagLevelRawObservation(const HRN::SightT& sight)
{
    m_xml.Start("LevelRawObservation")
        .Add("purpose", sight.IsBacksight()   ? "backsight"
                        : sight.IsForesight() ? "foresight"
                                              : "sideshot")
        .Add("timeStamp", FormatDateTime(m_model.GetPoint(sight.m_point).m_dTimeStamp))
        .Add("manualEntered", "false")
        .Add("measuredMode", "Single")
        .Add("staffReading", FormatValue(sight.m_heightDifference.value_or(0.0), VK_Length))
        .Add("horizDistance", FormatValue(sight.m_measurement->GetMeasData().GetHorizontalDistance(), VK_Length))
        .Add("numRepMeasurements", "1")
        .Add("bReduced", "false")
        .Add("bStaffUpsideDown", "false");
    WriteTagPointReference("TargetPoint", sight.m_point);
    m_xml.End();
}

void PmtLxmlWriterC::WriteTagPointReference(const char* element, const ODM::DbTechnicalPointRefC& record,
                                            const char* role)
{
    const PointDataC& point = m_model.GetPoint(record);
    m_xml.Start(element).Add("name", point.m_strPointId).Add("pntRef", point.m_strReference);
    if (role != nullptr) {
        m_xml.Add("role", role);
    }
    m_xml.Add("timeStamp", FormatDateTime(point.m_dTimeStamp)).End(FormatCoordinates(point.m_grid));
}

// No value gives a blank attribute, so the attribute is there in either case.
void PmtLxmlWriterC::AddLength(const char* attribute, const std::optional<double>& metres)
{
    m_xml.Add(attribute, metres ? FormatValue(*metres, VK_Length) : "");
}

}  // namespace EXPT
