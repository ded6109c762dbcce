/*
 * Saves the unfinished sights of a station as JSON and restores them later. KeepSights writes the
 * text in a transaction of its own and only when it has changed; WriteSights does the bare writing
 * and also runs inside the storing of a sight. TakeUpSights reads the text back and rebuilds the
 * sights from their packed measurements. m_strKeptSights mirrors what the record of the line
 * holds, and KeepSights compares against it, so it must be set back when a write fails.
 */
#include "HRN_Model.h"
#include "HRN_Records.h"
#include "ODM_DataJson.h"

#include <nlohmann/json.hpp>

// The sights of the station that is being measured wait in the record of their line, as a text.

namespace HRN {
namespace {

nlohmann::json Pack(const LevelPointC& sight)
{
    // When just one face is marked old, only the other can be packed: with face 1 new and face 2
    // old the array holds face 1 alone. Two old faces are both kept.
    const bool isHalfNew = sight.m_faces[0].m_bOld != sight.m_faces[1].m_bOld;
    auto faces = nlohmann::json::array();
    for (const LevelPointC::FaceT& face : sight.m_faces) {
        if (face.m_bValid && !(isHalfNew && face.m_bOld)) {
            faces.push_back(ODM::PackJson(face.m_measurement));
        }
    }
    return {{"point", sight.m_strPointId.ToUtf8()},
            {"reflector", sight.m_bReflectorHeightEntered ? nlohmann::json(sight.m_dReflectorHeight) : nullptr},
            {"faces", faces}};
}

LevelPointC Unpack(const nlohmann::json& packed, double refraction)
{
    LevelPointC sight;
    sight.m_strPointId = StringC(packed.at("point").get<std::string>());
    if (!packed.at("reflector").is_null()) {
        sight.SetReflectorHeight(packed.at("reflector"));
    }
    // Only the measurements are packed; replaying each one through TakeMeasurement builds the
    // faces again with the present refraction.
    for (const nlohmann::json& face : packed.at("faces")) {
        sight.TakeMeasurement(ODM::UnpackJson<SDI::OPTMeasDataC>(face), refraction);
    }
    return sight;
}

bool IsOpen(const LevelPointC& sight)
{
    // Measured, but without a result record in the job yet.
    return sight.HasAnyFace() && sight.m_refPR.IsNull();
}

}  // namespace

bool ModelC::HasIntermediateResults() const
{
    return !m_station.m_oBacksightPoint.m_refPR.IsNull() && m_station.m_oForesightPoint.m_refPR.IsNull();
}

bool ModelC::HasOpenSights() const
{
    return IsOpen(m_station.m_oBacksightPoint) || IsOpen(m_station.m_oForesightPoint) ||
           IsOpen(m_station.m_oIntermediatePoint);
}

void ModelC::ResetSights()
{
    // The kept text outlives the reset, so KeepSights sees that it differs from the now empty
    // sights and clears the record.
    const StringC kept = m_station.m_strKeptSights;
    m_station = StationT();
    m_station.m_strKeptSights = kept;
    KeepSights();
}

StringC ModelC::PackSights() const
{
    if (!HasOpenSights() && !HasIntermediateResults()) {
        return {};
    }
    const LevelPointC& intermediate = m_station.m_oIntermediatePoint;
    const bool isStored = !intermediate.m_refPR.IsNull();  // and its code is being typed
    // The id of the backsight point ties the text to its station; TakeUpSights refuses the text
    // when the ids differ.
    const nlohmann::json sights = {{"from", m_station.m_refBacksight.GetUniqueId()},
                                   {"stored", HasIntermediateResults()},
                                   {"next", isStored ? SK_Foresight : m_sightKind},
                                   {"backsight", Pack(m_station.m_oBacksightPoint)},
                                   {"foresight", Pack(m_station.m_oForesightPoint)},
                                   {"intermediate", Pack(isStored ? LevelPointC() : intermediate)}};
    return StringC(sights.dump());
}

void ModelC::WriteSights()
{
    m_station.m_strKeptSights = PackSights();
    ACS::DbApplSettingsAccessorC line;
    line.Attach(*m_application);
    line.SetOpenSights(m_station.m_strKeptSights);
}

void ModelC::KeepSights()
{
    const StringC before = m_station.m_strKeptSights;
    if (PackSights() == before) {
        return;
    }
    ODM::DbTransactionC transaction(GetMeasJobDatabase());
    try {
        transaction.Begin();
        WriteSights();
        transaction.Commit();
    } catch (const ODM::DbErrorC& error) {
        constexpr int quietly = 0;  // or each face would tell it: storing the station does
        // Putting the old text back makes the next call see a difference and try again.
        m_station.m_strKeptSights = before;
        transaction.HandleError(error, quietly, "keeping sights");
    }
}

/// False when nothing waits, or for a station that began elsewhere: the line has gone on without these sights.
/// @param storedBacksight of a station that lacks its foresight
bool ModelC::TakeUpSights(const ODM::DbPointResultRefC& storedBacksight)
{
    ACS::DbApplSettingsAccessorC line;
    line.Attach(*m_application);
    m_station.m_strKeptSights = line.GetOpenSights();
    if (m_station.m_strKeptSights.IsEmpty()) {
        return false;
    }
    // Works on a copy, so a damaged text that throws halfway leaves the sights and m_sightKind as
    // they were.
    StationT station = m_station;
    try {
        const auto sights = nlohmann::json::parse(station.m_strKeptSights.ToUtf8());
        if (sights.at("from") != m_station.m_refBacksight.GetUniqueId()) {
            return false;
        }
        const double refraction = GetRefraction();
        station.m_oBacksightPoint = Unpack(sights.at("backsight"), refraction);
        station.m_oForesightPoint = Unpack(sights.at("foresight"), refraction);
        station.m_oIntermediatePoint = Unpack(sights.at("intermediate"), refraction);
        // One that was measured once more isn't the stored one. An earlier version didn't tell them apart.
        if (sights.value("stored", true)) {
            // With a result set here HasIntermediateResults holds again, and StoreSights won't
            // store the backsight a second time.
            station.m_oBacksightPoint.m_refPR = storedBacksight;
        }
        m_sightKind = sights.at("next");
    } catch (const nlohmann::json::exception&) {
        return false;  // damaged
    }
    m_station = station;
    SetPointId((m_sightKind == SK_Intermediate ? GetIntermediateSightPoint() : GetForesightPoint()).m_strPointId);
    return true;
}

}  // namespace HRN
