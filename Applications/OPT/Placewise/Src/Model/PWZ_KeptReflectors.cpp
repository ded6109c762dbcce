/*
 * Saves the measured reflectors as JSON in one record of the application and brings them back once
 * one of the same places is measured again. KeepReflectors writes each reflector's measurement,
 * position and picture names, together with the orientation and instrument height in force.
 * ReadKeptReflectors carries them over to the present setup, and TakeUpReflectors adds them only
 * if the new reflector coincides with one of them.
 */
#include "ABL_AppSystemInfo.h"
#include "CPI_Record.h"
#include "ODM_DataJson.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <utility>

// The prisms measured so far wait on disk until their station is set up: a power cut must not cost the way to them.

namespace PWZ {
namespace {

using nlohmann::json;

constexpr int ARCHIVE = 101;
constexpr unsigned VERSION = 1;

struct KeptT {
    double m_dOrientation = 0.0;  ///< of the setup in force, as the next one
    double m_dInstrumentHeight = 0.0;
    StringC m_strReflectors = "[]";

    // Fields are visited in this order, and the chain ends at the first one the visitor refuses.
    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_dOrientation) && visit(m_dInstrumentHeight) && visit(m_strReflectors);
    }
};

json PackImages(const DbImageCollection& images)
{
    json names = json::array();
    for (const ODM::DbImgImageRefC& image : images.GetAll()) {
        names.push_back(image->GetName().ToUtf8());
    }
    return names;
}

/// Of all jobs' pictures only one has this name.
void UnpackImages(const std::vector<std::string>& names, DbImageCollection& images)
{
    for (auto image = ODM::DbImgImageExtentC(ABL::GetMeasurementJob()).Query(); !image.IsAtEnd(); image.Next()) {
        if (std::ranges::find(names, image.Get()->GetName().ToUtf8()) != names.end()) {
            images.Add(image.Get());
        }
    }
}

}  // namespace

void AppModel::KeepReflectors() const
{
    json reflectors = json::array();
    for (const ReflectorT& reflector : m_reflectors) {
        // Three entries by position: measurement, measured position, picture names.
        // ReadKeptReflectors reads them by the same indexes 0, 1 and 2.
        reflectors.push_back({ODM::PackJson(reflector->GetMeasurement()),
                              ODM::PackJson(reflector->GetMeasuredPosition()), PackImages(reflector->GetImages())});
    }
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupOld();
    CPI::StoreRecord(APP_ID, ARCHIVE, VERSION,
                     KeptT{setup.GetOrientation(), setup.GetInstrumentHeight(), StringC(reflectors.dump())});
}

int AppModel::TakeUpReflectors(const ReflectorT& again)
{
    constexpr double unmoved = 0.01;

    // The record is read only while nothing has been measured; later calls work on what m_kept
    // still holds.
    if (m_reflectors.empty()) {
        m_kept = ReadKeptReflectors();
    }
    const PointC place = GetLocalPoint(again->GetMeasurement());
    if (std::ranges::none_of(m_kept, [&place](const ReflectorT& kept) {
            return GetPlanDistance(GetLocalPoint(kept->GetMeasurement()), place) < unmoved;
        })) {
        // No kept reflector lies within 0.01 of the new one in plan. m_kept stays filled, so the
        // next reflector can still match.
        return 0;
    }
    const int before = GetReflectorCount();
    // The exchange empties m_kept first, so no kept reflector is taken up twice.
    for (const ReflectorT& kept : std::exchange(m_kept, {})) {
        const SDI::OPTMeasDataC& measurement = kept->GetMeasurement();
        // The kept reflector that matches the new one is dropped along with its pictures, since
        // the new measurement replaces it.
        if (!IsReflectorAlreadyMeasured(measurement) && GetPlanDistance(GetLocalPoint(measurement), place) >= unmoved) {
            AddReflector(kept);
        } else {
            kept->GetImages().DeleteImages();
        }
    }
    return GetReflectorCount() - before;
}

std::vector<AppModel::ReflectorT> AppModel::ReadKeptReflectors() const
{
    KeptT kept;
    // If nothing is loaded, the defaults of KeptT stand: "[]" parses to an empty array and the
    // result is an empty list.
    CPI::LoadRecord(APP_ID, ARCHIVE, VERSION, kept);
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupOld();
    ResectionTargetList reflectors;
    for (const json& packed : json::parse(kept.m_strReflectors.ToUtf8())) {
        auto measurement = ODM::UnpackJson<SDI::OPTMeasDataC>(packed[0]);
        // The direction turns with the orientation: kept at 1.0 and now 1.5, a reading of 2.0
        // becomes 2.5.
        measurement.SetHz(measurement.GetHz() + setup.GetOrientation() - kept.m_dOrientation);
        const ReflectorT reflector = ResectionTarget::Create();
        reflector->SetMeasurement(measurement, ODM::UnpackJson<SDI::PositionC>(packed[1]));
        UnpackImages(packed[2], reflector->GetImages());
        reflectors.Add(reflector);
    }
    // Only the difference counts: kept with 1.50 and now 1.62, the shift is 0.12.
    reflectors.ShiftInstrumentHeight(setup.GetInstrumentHeight() - kept.m_dInstrumentHeight);
    return reflectors.GetAll();
}

}  // namespace PWZ
