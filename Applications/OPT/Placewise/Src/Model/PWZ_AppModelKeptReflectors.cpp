/*
 * Keeps the reflectors of a run on disk and brings them back after a power cut. KeepReflectors
 * rewrites the run record whenever the list changes, and at the next start
 * FindReflectorsFromBefore moves it to a second record, out of the way of the new run. Once a
 * prism is measured again, TakeUpReflectors compares it with the kept ones and adds those if the
 * instrument has not moved. Orientation and instrument height are stored along with them, so that
 * the measurements can be turned and shifted to the present setup.
 */
#include "ABL_AppSystemInfo.h"
#include "CPI_Record.h"
#include "ODM_DataJson.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

// The prisms measured so far wait on disk until their station is set up: a power cut must not cost the way to them.

namespace PWZ {
namespace {

using nlohmann::json;

constexpr int RUN_ARCHIVE = 101;
constexpr int BEFORE_ARCHIVE = 102;  ///< of a run that a power cut has ended
constexpr unsigned VERSION = 1;

struct KeptT {
    double m_dOrientation = 0.0;  ///< of the setup in force, as the next one
    double m_dInstrumentHeight = 0.0;
    // An empty JSON list, so a KeptT that was never filled counts no reflectors; text that is not
    // JSON would make json::parse throw.
    StringC m_strReflectors = "[]";

    template <class VisitT>
    bool Visit(VisitT visit)
    {
        // The order of the values in the record.
        return visit(m_dOrientation) && visit(m_dInstrumentHeight) && visit(m_strReflectors);
    }
};

json PackImages(const DbImageCollection& images)
{
    // Only the names are stored; UnpackImages finds the pictures again by them.
    json names = json::array();
    for (const ODM::DbImgImageRefC& image : images.GetAll()) {
        names.push_back(image->GetName().ToUtf8());
    }
    return names;
}

/// Of all jobs' pictures only one has this name.
void UnpackImages(const std::vector<std::string>& names, DbImageCollection& images)
{
    // A name without a picture in the job is passed over in silence.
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
        // ReadReflectorsFromBefore takes these three parts by position, so their order must not
        // change.
        reflectors.push_back({ODM::PackJson(reflector->GetMeasurement()),
                              ODM::PackJson(reflector->GetMeasuredPosition()), PackImages(reflector->GetImages())});
    }
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupOld();
    CPI::StoreRecord(APP_ID, RUN_ARCHIVE, VERSION,
                     KeptT{setup.GetOrientation(), setup.GetInstrumentHeight(), StringC(reflectors.dump())});
}

void AppModel::FindReflectorsFromBefore()
{
    KeptT run, before;
    CPI::LoadRecord(APP_ID, RUN_ARCHIVE, VERSION, run);
    CPI::LoadRecord(APP_ID, BEFORE_ARCHIVE, VERSION, before);
    const auto count = [](const KeptT& kept) { return json::parse(kept.m_strReflectors.ToUtf8()).size(); };
    // The battery may fail again while the first one is measured anew.
    if (count(run) > 0 && count(run) >= count(before)) {
        CPI::StoreRecord(APP_ID, BEFORE_ARCHIVE, VERSION, run);
    }
}

void AppModel::ForgetReflectorsFromBefore()
{
    CPI::StoreRecord(APP_ID, BEFORE_ARCHIVE, VERSION, KeptT());
}

int AppModel::TakeUpReflectors(const ReflectorT& again)
{
    constexpr double unmoved = 0.005;

    const auto getPlace = [](const ReflectorT& reflector) { return GetLocalPoint(reflector->GetMeasurement()); };
    const std::vector<ReflectorT> kept = ReadReflectorsFromBefore();
    const PointC instrument(0.0, 0.0, 0.0);
    const PointC place = getPlace(again);
    double farthest = GetDistance(instrument, place);
    // With nothing kept this stays infinite, and the test below returns 0.
    double moved = INFINITY;
    for (const ReflectorT& reflector : kept) {
        farthest = std::max(farthest, GetDistance(instrument, getPlace(reflector)));
        moved = std::min(moved, GetDistance(getPlace(reflector), place));
    }
    // A tripod that was twisted moves a near prism by little, and the far ones by much.
    if (moved * farthest > unmoved * GetDistance(instrument, place)) {
        return 0;
    }
    // The list is already in memory, so the record can be emptied; AddReflector puts the
    // reflectors into the record of this run.
    ForgetReflectorsFromBefore();
    const int before = GetReflectorCount();
    for (const ReflectorT& reflector : kept) {
        if (IsReflectorAlreadyMeasured(reflector->GetMeasurement()) ||
            GetDistance(getPlace(reflector), place) <= moved) {
            reflector->GetImages().DeleteImages();
        } else {
            AddReflector(reflector);
        }
    }
    return GetReflectorCount() - before;
}

std::vector<AppModel::ReflectorT> AppModel::ReadReflectorsFromBefore() const
{
    KeptT kept;
    CPI::LoadRecord(APP_ID, BEFORE_ARCHIVE, VERSION, kept);
    const SDI::OPTSetupDataC& setup = m_resection.GetSetupOld();
    ResectionTargetList reflectors;
    for (const json& packed : json::parse(kept.m_strReflectors.ToUtf8())) {
        auto measurement = ODM::UnpackJson<SDI::OPTMeasDataC>(packed[0]);
        // Takes off the orientation of that time and puts on the present one. In degrees, 100
        // measured with 30 becomes 120 with 50.
        measurement.SetHz(measurement.GetHz() + setup.GetOrientation() - kept.m_dOrientation);
        const ReflectorT reflector = ResectionTarget::Create();
        reflector->SetMeasurement(measurement, ODM::UnpackJson<SDI::PositionC>(packed[1]));
        UnpackImages(packed[2], reflector->GetImages());
        reflectors.Add(reflector);
    }
    // An instrument height of 1.60 now against 1.50 then shifts them all by 0.10.
    reflectors.ShiftInstrumentHeight(setup.GetInstrumentHeight() - kept.m_dInstrumentHeight);
    return reflectors.GetAll();
}

}  // namespace PWZ
