/*
 * Writes the total station setups of one calibration, together with the corrections their sights
 * refer to, and the setup of a GNSS rover. WriteTagInstrumentSetups sorts the measurements by
 * setup and hands each group, with the program that set up the station, to
 * WriteTagInstrumentSetup. That method writes the sights and then lets WriteTagOPTSetupResult
 * choose the result element by setup method. Setup and correction ids join a record id with the
 * calibration id, so an id and its references must be composed in the same order.
 */
#include "API_HostTexts.h"
#include "EXPT_LxmlWriter.h"
#include "EXPT_PmtSurveyWriter.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbResectionPointResultAccessor.h"
#include "ODM_DbResectionResultAccessor.h"
#include "SDI_GpsMeasData.h"
#include "SDI_OPTCorrection.h"
#include "SDI_OPTMeasData.h"
#include "SDI_OPTSetupData.h"

#include <array>
#include <unordered_map>

namespace EXPT {
namespace {

// The caller supplies the text for numbers outside the table. Entries are returned unchecked, so a
// table used here must not contain null.
template <std::size_t N>
const char* GetText(const std::array<const char*, N>& texts, int number, const char* other)
{
    return number >= 0 && number < static_cast<int>(N) ? texts[number] : other;
}

constexpr std::array<const char*, 5> EDM_KINDS = {"unknown", "none", "reflector", "reflectorless", "longRange"};
constexpr std::array<const char*, 8> EDM_MODES = {"unknown",        "standard",  "fast",       "tracking",
                                                  "rapid tracking", "averaging", "pulsetrack", "precise"};
constexpr std::array<const char*, 3> ATR_MODES = {"ATR off", "ATR on", "ATR lock"};

/// The format's own spelling.
const char* GetResectionType(const ODM::DbResectionResultAccessorC& results)
{
    // The weighting is known by its text alone, which may be the English term or the host's text
    // for HT_StandardWeighting, so both are compared. A text that matches nothing gives none.
    const StringC weighting = results.GetWeightingText();
    if (weighting == StringC("Least Squares") || weighting == StringC(0, HT_StandardWeighting)) {
        return "LeastSqare";
    }
    return weighting == StringC("Robust") ? "Robust" : weighting == StringC("Helmert") ? "Helmert" : "none";
}

// The wording follows the setup method, except that SM_OrientationAndHeight covers two procedures.
// The SO_Orientation flag of the program tells them apart, so without a program the answer is
// unknown.
const char* GetSetupMethodText(const ODM::DbOPTInstrumentSetupRefC& setup, const ODM::DbApplicationRefC& program)
{
    switch (setup->GetSetupData().GetMethod()) {
        case SDI::OPTSetupDataC::SM_KnownBacksight:
            return "knownBacksight";
        case SDI::OPTSetupDataC::SM_FreeStation:
        case SDI::OPTSetupDataC::SM_Helmert:
            return "resection";
        case SDI::OPTSetupDataC::SM_OrientationAndHeight:
            return program.IsNull()                                   ? "unknown"
                   : (GetSetupOptions(program) & SO_Orientation) != 0 ? "multipleBacksights"
                                                                      : "heightTransfer";
        case SDI::OPTSetupDataC::SM_LocalResection:
            return "orientateLine";
        case SDI::OPTSetupDataC::SM_FurtherStation:
            return "setOrientation";
        default:
            return "unknown";
    }
}

}  // namespace

// Writes each correction record of the job under the given calibration, without checking whether a
// sight uses it. The calibration id is part of uniqueID because a call for another calibration
// writes the same records again: correction 7 gives 73 for calibration 3 and 74 for calibration 4.
void PmtSurveyWriterC::WriteTagOPTCorrection(const ODM::DbOPTCalibrationRefC& calibration)
{
    using SDI::OPTCorrectionC;

    const std::string calibrationId = std::to_string(calibration->GetUniqueId());
    for (auto record = ODM::DbOPTCorrectionExtentC(m_model.GetJobDataBase()).Query(); !record.IsAtEnd();
         record.Next()) {
        const OPTCorrectionC correction = record.Get()->GetCorrection();
        m_xml.Start("OPTCorrection")
            .Add("instrumentDetailsID", "OPT_" + calibrationId)
            .Add("uniqueID", std::to_string(record.Get()->GetUniqueId()) + calibrationId);
        AddAttributes({{"referenceRadius", correction.GetReferenceRadius(), VK_Radius},
                       {"offsetCentralMeridian", correction.GetCentralMeridianOffset()},
                       {"scaleFactorCentralMeridian", correction.GetCentralMeridianScale(), VK_Plain},
                       {"dryTemperature", correction.GetDryTemperature(), VK_Temperature},
                       {"wetTemperature", correction.GetWetTemperature(), VK_Temperature},
                       {"pressure", correction.GetPressure(), VK_Pressure},
                       {"refractionCoefficient", correction.GetRefraction(), VK_Plain},
                       {"atmosphericPPM", correction.GetPpm(OPTCorrectionC::PPM_Atmosphere), VK_Plain},
                       {"projectionPPM", correction.GetPpm(OPTCorrectionC::PPM_Projection), VK_Plain},
                       {"heightReductionPPM", correction.GetPpm(OPTCorrectionC::PPM_HeightReduction), VK_Plain},
                       {"individualPPM", correction.GetPpm(OPTCorrectionC::PPM_Individual), VK_Plain}});
        m_xml.End();
    }
}

void PmtSurveyWriterC::WriteTagInstrumentSetups(const ODM::DbOPTCalibrationRefC& calibration)
{
    // One pass over all measurements and programs, however many stations there are.
    auto programs = ReadSetupPrograms(m_model.GetJobDataBase());
    std::unordered_map<unsigned, std::vector<ODM::DbOPTMeasurementRefC>> measurements;
    for (auto record = ODM::DbOPTMeasurementExtentC(m_model.GetJobDataBase()).Query(); !record.IsAtEnd();
         record.Next()) {
        const ODM::DbOPTMeasurementRefC measurement = record.Get();
        const ODM::DbTechnicalPointRefC target = measurement->GetTechnicalPoint();
        // Sights without a target or to a deleted point are dropped here, so
        // WriteTagRawObservation can use the target unchecked.
        if (measurement->GetCalibration() == calibration && !target.IsNull() && !m_model.GetPoint(target).m_bDeleted) {
            measurements[measurement->GetSetup()->GetUniqueId()].push_back(measurement);
        }
    }
    for (auto record = ODM::DbOPTInstrumentSetupExtentC(m_model.GetJobDataBase()).Query(); !record.IsAtEnd();
         record.Next()) {
        const ODM::DbOPTInstrumentSetupRefC setup = record.Get();
        const ODM::DbTechnicalPointRefC station = setup->GetStationPoint();
        // Setups are matched by instrument, not by calibration. One whose sights all belong to
        // another calibration of that instrument gets this far with an empty list, and
        // WriteTagInstrumentSetup decides whether it is written.
        if (setup->GetInstrument() == calibration->GetInstrument() && !station.IsNull() &&
            !m_model.GetPoint(station).m_bDeleted) {
            const unsigned id = setup->GetUniqueId();
            // The index operator adds an empty list for a setup without sights, which is why the
            // map cannot be const.
            WriteTagInstrumentSetup(setup, programs[id], measurements[id], calibration->GetUniqueId());
        }
    }
}

void PmtSurveyWriterC::WriteTagInstrumentSetup(const ODM::DbOPTInstrumentSetupRefC& setup,
                                               const ODM::DbApplicationRefC& program,
                                               const std::vector<ODM::DbOPTMeasurementRefC>& measurements,
                                               unsigned calibrationId)
{
    // A setup with neither sights nor a program has nothing to report. With a program but no
    // sights it is still written, for the sake of the result.
    if (measurements.empty() && program.IsNull()) {
        return;
    }
    // Has to match setupID in LxmlSurveyWriterC::WriteTagRawObservation, setup id first and
    // calibration id second.
    const StringC setupId("OPTSetupID_" + std::to_string(setup->GetUniqueId()) + std::to_string(calibrationId));
    m_xml.Start("InstrumentSetup").Add("uniqueID", setupId).Add("optSetupMethod", GetSetupMethodText(setup, program));
    for (const ODM::DbOPTMeasurementRefC& measurement : measurements) {
        WriteTagRawObservation(measurement, calibrationId);
    }
    if (!program.IsNull()) {
        WriteTagOPTSetupResult(program, setupId);
    }
    m_xml.End();
}

// optCorrectionRef joins the correction id and the calibration id in the order used for uniqueID
// in WriteTagOPTCorrection; reversed, the two would no longer match. Numbers outside the tables
// give none for the EDM kind and mode, but unknown for the ATR mode.
void PmtSurveyWriterC::WriteTagRawObservation(const ODM::DbOPTMeasurementRefC& measurement, unsigned calibrationId)
{
    const SDI::OPTMeasDataC data = measurement->GetMeasData();
    m_xml.Start("RawObservation")
        .Add("targetPntRef", m_model.GetPoint(measurement->GetTechnicalPoint()).m_strReference)
        .Add("optCorrectionRef",
             std::to_string(measurement->GetCorrection()->GetUniqueId()) + std::to_string(calibrationId))
        .Add("meanFace", data.GetFaceKind() == SDI::OPTMeasDataC::FK_Mean ? "true" : "false")
        .Add("edmKind", GetText(EDM_KINDS, data.GetEDMKind(), "none"))
        .Add("edmMode", GetText(EDM_MODES, data.GetEDMMode(), "none"))
        .Add("atrMode", GetText(ATR_MODES, data.GetATRMode(), "unknown"))
        .Add("reflectorName", data.GetReflectorName())
        .Add("reflectorConstant", FormatValue(data.GetReflectorConstant(), VK_Length))
        .End();
}

void PmtSurveyWriterC::WriteTagOPTSetupResult(const ODM::DbApplicationRefC& program, const StringC& setupId)
{
    const int method = program->GetSetup()->GetSetupData().GetMethod();
    // The test relies on the numeric order of the methods. Those strictly between the two ends are
    // taken for resections further down, so a new method placed there would be written as one.
    // Methods outside the range get no result, though their setup is written.
    if (method < SDI::OPTSetupDataC::SM_KnownBacksight || method > SDI::OPTSetupDataC::SM_OrientationAndHeight) {
        return;
    }
    m_xml.Start("OPTSetupResult").Add("uniqueID", setupId);
    if (method == SDI::OPTSetupDataC::SM_KnownBacksight) {
        WriteTagKnownBacksightResults(program);
    } else if (method != SDI::OPTSetupDataC::SM_OrientationAndHeight) {
        WriteTagResectionResults(program);
    } else if ((GetSetupOptions(program) & SO_Orientation) != 0) {
        // Same flag as in GetSetupMethodText, so the result element agrees with optSetupMethod.
        WriteTagMultipleBacksightResults(program);
    } else {
        WriteTagHeightTransferResults(program);
    }
    m_xml.End();
}

void PmtSurveyWriterC::WriteTagKnownBacksightResults(const ODM::DbApplicationRefC& program)
{
    // Just the first point result is used for a known backsight; if there is none, the element is
    // left out.
    if (const auto backsight = program->GetPointResults().Query(); !backsight.IsAtEnd()) {
        ODM::DbResectionPointResultAccessorC residuals;
        residuals.Attach(*backsight.Get());
        WriteElement("KnownBacksightResults",
                     {{"deltaHzDist", residuals.GetDistance()}, {"deltaHgt", residuals.GetHeight()}});
    }
}

void PmtSurveyWriterC::WriteTagResectionResults(const ODM::DbApplicationRefC& program)
{
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    m_xml.Start("ResectionResults");
    // Adds attributes to ResectionResults, so it must run before the first child element is
    // written.
    AddScale(results);
    m_xml.Add("resectionType", GetResectionType(results));
    // Values other than 0 and 1 have no text, and the attribute is left out.
    if (const int weighting = results.GetHeightWeighting(); weighting == 0 || weighting == 1) {
        m_xml.Add("helmertHgtMethod", weighting == 0 ? "1/Distance" : "1/Distance^2");
    }
    WriteTagBacksightResults(program, results);
    WriteTagOrientationResults(results);
    WriteTagHeightResults(program, results);
    WriteElement("StationResults", {{"stdDevNorth", results.GetNorthSigma()},
                                    {"stdDevEast", results.GetEastSigma()},
                                    {"stdDevHgt", results.GetHeightSigma()}});
    m_xml.End();
}

// Height results are written even if the flag is not set; useHgtTransfer tells a reader whether
// height transfer was chosen.
void PmtSurveyWriterC::WriteTagMultipleBacksightResults(const ODM::DbApplicationRefC& program)
{
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    const bool hasHeight = (results.GetOptions() & SO_HeightTransfer) != 0;
    m_xml.Start("MultipleBacksightResults").Add("useHgtTransfer", hasHeight ? "true" : "false");
    AddScale(results);
    WriteTagBacksightResults(program, results);
    WriteTagOrientationResults(results);
    WriteTagHeightResults(program, results);
    m_xml.End();
}

// No scale and no orientation here: this method is chosen when the program lacks the
// SO_Orientation flag.
void PmtSurveyWriterC::WriteTagHeightTransferResults(const ODM::DbApplicationRefC& program)
{
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    m_xml.Start("HeightTransferResults");
    WriteTagBacksightResults(program, results);
    WriteTagHeightResults(program, results);
    m_xml.End();
}

void PmtSurveyWriterC::AddScale(const ODM::DbResectionResultAccessorC& results)
{
    const double scale = results.GetScale();
    // NaN and 0 both stand for no scale. NaN needs its own test because it compares unequal to 0
    // and would pass as a scale.
    const bool isUsed = !GMP::IsNAN(scale) && scale != 0.0;
    m_xml.Add("scaleUsed", isUsed ? "true" : "false");
    if (isUsed) {
        AddAttributes({{"calcScale", scale, VK_Precise}});
    }
}

void PmtSurveyWriterC::WriteTagOrientationResults(const ODM::DbResectionResultAccessorC& results)
{
    WriteElement("OrientationResults", {{"stdDevHzOrientation", results.GetOrientationSigma(), VK_Plain}});
}

// Walks the point results and the target slots side by side: the first result belongs to slot 1,
// the second to slot 2. The walk ends with the shorter of the two, so 3 targets with 2 results
// give 2 elements.
void PmtSurveyWriterC::WriteTagBacksightResults(const ODM::DbApplicationRefC& program,
                                                const ODM::DbResectionResultAccessorC& results)
{
    auto backsight = program->GetPointResults().Query();
    const int count = results.GetTargetCount();
    if (backsight.IsAtEnd() || count <= 0) {
        // A placeholder keeps the element present when there is nothing to list.
        m_xml.Start("BacksightResults").Add("id", "0").Add("useKind", "none").End();
        return;
    }
    for (int slot = 1; slot <= count && !backsight.IsAtEnd(); ++slot, backsight.Next()) {
        ODM::DbResectionPointResultAccessorC residuals;
        residuals.Attach(*backsight.Get());
        // The usage is read from its text, with the letter in either case. 3D counts for plan and
        // height, 2D for plan, 1D for height, and other texts for neither.
        const std::string use = residuals.GetUsageText().ToUtf8();
        const bool inPlan = use == "2D" || use == "2d" || use == "3D" || use == "3d";
        const bool inHeight = use == "1D" || use == "1d" || use == "3D" || use == "3d";
        const ODM::DbTechnicalPointRefC known = results.GetTargetSource(slot);
        // A slot without a source point gets an empty id.
        m_xml.Start("BacksightResults")
            .Add("id", known.IsNull() ? StringC() : m_model.GetPoint(known).m_strReference)
            .Add("useKind", inPlan     ? (inHeight ? "3d" : "2d")
                            : inHeight ? "1d"
                                       : "none");
        // The direction is converted with VK_LatLong beforehand and then formatted as VK_Plain;
        // giving VK_LatLong again would apply that kind twice.
        AddAttributes({{"deltaHz", ConvertValue(residuals.GetDirection(), VK_LatLong), VK_Plain},
                       {"deltaHzDist", residuals.GetDistance()},
                       {"deltaHgt", residuals.GetHeight()}});
        // Follows from the usage alone: 2d sets both Hz flags and neither Vz flag, 3d sets all
        // four.
        m_xml.Start("UseObs")
            .Add("bUseHz", inPlan ? "true" : "false")
            .Add("bUseHzDist", inPlan ? "true" : "false")
            .Add("bUseVz", inHeight ? "true" : "false")
            .Add("bUseVzDist", inHeight ? "true" : "false")
            .End();
        m_xml.End();
    }
}

// diffHgt is the new height minus the previous one, so 412.350 after 412.300 gives 0.050. If the
// station has no grid coordinates, calcHgt is GMP::UNDEFINED.
void PmtSurveyWriterC::WriteTagHeightResults(const ODM::DbApplicationRefC& program,
                                             const ODM::DbResectionResultAccessorC& results)
{
    const auto station = m_model.GetPoint(program->GetSetup()->GetStationPoint()).m_grid;
    const double height = station ? station->GetHeight() : GMP::UNDEFINED;
    const double before = results.GetOldStationHeight();
    WriteElement("HeightResults", {{"calcHgt", height},
                                   {"diffHgt", height - before},
                                   {"previousHgt", before},
                                   {"stdDevHgt", results.GetHeightSigma()}});
}

// A point without GNSS data gets no GPSSetup at all. Otherwise GPSQuality and SatelliteInfo are
// both written, even with nothing to put in them.
void PmtSurveyWriterC::WriteTagGPSRoverSetup(const ODM::DbTechnicalPointRefC& point)
{
    SDI::GpsMeasDataC data;
    if (!point->GetGnssData(data)) {
        return;
    }
    m_xml.Start("GPSSetup").Add("uniqueID", "GPSSetupID_" + std::to_string(point->GetUniqueId()));
    m_xml.Start("GPSPosition").Add("targetPntRef", m_model.GetPoint(point).m_strReference);
    m_xml.Start("GPSQuality");
    if (double h = 0, v = 0, t = 0, p = 0, g = 0; data.GetDop(h, v, t, p, g)) {
        AddAttributes({{"HDOP", h, VK_Plain},
                       {"GDOP", g, VK_Plain},
                       {"PDOP", p, VK_Plain},
                       {"VDOP", v, VK_Plain},
                       {"TDOP", t, VK_Plain}});
    }
    // Ends GPSQuality first, so that SatelliteInfo becomes its sibling inside GPSPosition.
    m_xml.End();
    m_xml.Start("SatelliteInfo");
    for (const auto& [name, system] : {std::pair("GPS", SDI::GpsMeasDataC::GS_Gps),
                                       {"GALILEO", SDI::GpsMeasDataC::GS_Galileo},
                                       {"GLONASS", SDI::GpsMeasDataC::GS_Glonass}}) {
        int used = 0;
        int tracked = 0;
        if (data.GetSatellites(system, used, tracked)) {
            m_xml.Add((std::string(name) + "SatTracked").c_str(), std::to_string(tracked))
                .Add((std::string(name) + "SatUsed").c_str(), std::to_string(used));
        }
    }
    // Closes SatelliteInfo, GPSPosition and GPSSetup, in this order.
    m_xml.End();
    m_xml.End();
    m_xml.End();
}

}  // namespace EXPT
