/*
 * Turns stored features into stringlines, layers and terrain models. A feature's data goes through
 * ReadSource into a StringlineSourceC, from which LoadStringline defines a new line; LoadLayer
 * does this for each link of a layer, and LoadLayers calls LoadLayer for each layer the job's
 * query finds. The loading methods catch database errors and log them, so their callers see a null
 * pointer or false instead.
 */
#include "RCL_Loader.h"

#include "API_Log.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbLayerLink.h"

#include <algorithm>

namespace RCL {
namespace {

// Stations are stored as whole numbers of this unit: 13000000 stands for chainage 1300.
constexpr double STATION_UNIT = 1e-4;

// A null field and a stored NaN both count as no shift, so the source gets a plain number either
// way.
double ReadShift(const ODM::DbFeatureRefC& feature)
{
    ODM::DbVariantC shift;
    feature.GetGenericResult()->GetField("_StaShift", shift);
    return shift.IsNull() || GMP::IsNAN(shift.GetDoubleVal()) ? 0.0 : shift.GetDoubleVal();
}

/// Reads what a line is made of; false for what is no line.
bool ReadSource(const ODM::DbFeatureRefC& feature, StringlineSourceC& source)
{
    // The test comes before the first write, so a feature without a polycurve leaves the source
    // untouched.
    const auto polyline = feature.GetGeometry().Cast<GMP::PolycurveC>();
    if (polyline.IsNull()) {
        return false;
    }
    source.uniqueId = feature.GetUniqueId();
    source.name = feature.GetName();
    source.feature = feature;
    source.chainageShift = ReadShift(feature);
    source.profileChainage = feature.GetChainage();
    // A chainage of its own marks the feature as a cross section at that place. Its geometry then
    // goes into profile instead of polyline, and stations and equations are not read.
    if (!GMP::IsNAN(source.profileChainage)) {
        source.profile = polyline;
        return true;
    }
    source.polyline = polyline;
    for (const long long station : feature.GetElementStations()) {
        source.elementStations.push_back(static_cast<double>(station) * STATION_UNIT);
    }
    // The stored start station comes first, then the station of the first element. Without either
    // the start chainage keeps its default.
    if (long long station = 0; feature.GetStartStation(station)) {
        source.startChainage = static_cast<double>(station) * STATION_UNIT;
    } else if (!source.elementStations.empty()) {
        source.startChainage = source.elementStations.front();
    }
    for (const auto& equation : feature.GetStationEquations()) {
        source.equations.push_back(
            {static_cast<double>(equation.ahead) * STATION_UNIT, static_cast<double>(equation.back) * STATION_UNIT});
    }
    return true;
}

}  // namespace

// Gives null for a missing job or feature, for one that is not in the database or has no
// polycurve, and after a database error. The last three are logged.
GMP::RefCountPtrC<StringlineC> LoaderC::LoadStringline(ODM::DbDatabaseC* job, const char*,
                                                       const ODM::DbFeatureRefC& feature, unsigned kind) const
{
    if (job == nullptr || feature.IsNull()) {
        return {};
    }
    try {
        StringlineSourceC source;
        if (feature.IsInDB() && ReadSource(feature, source)) {
            source.chordLength = GetChordLength();
            GMP::RefCountPtrC<StringlineC> line(CreateStringline(kind));
            line->Define(source);
            // A line that can't state its chainages after Define is dropped here and ends at the
            // same log entry as one without geometry.
            if (ChainageInfoC info; line->GetChainageInfo(info)) {
                return line;
            }
        }
        API::Log(nullptr, 4, "Line %u of job %s has no usable geometry", feature.GetUniqueId(), job->GetJobName());
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Line %u can't be read: %s", feature.GetUniqueId(), error.what());
    }
    return {};
}

// Without lines the layer carries just its id and name. With them it is built in two rounds: first
// all links are read, then the lines are sorted, added and tied to the centreline.
GMP::RefCountPtrC<LayerC> LoaderC::LoadLayer(ODM::DbDatabaseC* job, const ODM::DbFeatureRefC& feature, const char* path,
                                             bool withLines) const
{
    if (job == nullptr || feature.IsNull()) {
        return {};
    }
    try {
        if (!feature.IsInDB()) {
            return {};
        }
        GMP::RefCountPtrC<LayerC> layer(CreateLayer());
        layer->SetUniqueId(feature.GetUniqueId());
        layer->SetName(feature.GetName());
        if (!withLines) {
            return layer;
        }
        std::vector<GMP::RefCountPtrC<StringlineC>> lines;
        unsigned centrelineId = 0;
        for (const ODM::DbLayerLinkRefC& link : feature.GetLayerLinks()) {
            const auto line = LoadStringline(job, path, link.GetLine(), 0);
            // One unreadable line doesn't spoil the layer. If it was the centreline, its flag is
            // not looked at and the id stays as it was, 0 at first.
            if (line.IsNull()) {
                continue;
            }
            const unsigned flags = link.GetFlags();
            line->SetIncluded((flags & ODM::DbLayerLinkC::LLF_Excluded) == 0);
            // If several loaded lines carry the flag, the last one counts.
            if ((flags & ODM::DbLayerLinkC::LLF_Centreline) != 0) {
                centrelineId = line->GetUniqueId();
            }
            lines.push_back(line);
        }
        // Callers find a tunnel's profiles by their index, so those come first and the axis last.
        if (std::ranges::any_of(lines, [](const auto& line) { return !line->GetProfile().IsNull(); })) {
            // Keys are 0 for profiles, 1 for other lines and 2 for the centreline. The sort is
            // stable, so lines with the same key stay in the order of their links.
            std::ranges::stable_sort(lines, {}, [centrelineId](const auto& line) {
                return line->GetProfile() ? 0 : line->GetUniqueId() != centrelineId ? 1 : 2;
            });
        }
        for (const auto& line : lines) {
            layer->AddStringline(line);
        }
        layer->SetCentrelineId(centrelineId);
        // Runs after all lines are added, because the centreline is looked up in the layer and
        // stands behind the profiles.
        for (const auto& line : lines) {
            if (line->GetProfile()) {
                line->FollowShiftOf(layer->GetStringlineById(centrelineId));
            }
        }
        return layer;
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Layer %u can't be read: %s", feature.GetUniqueId(), error.what());
    }
    return {};
}

bool LoaderC::LoadLayers(ODM::DbDatabaseC* job, const char* path, CollectionC<GMP::RefCountPtrC<LayerC>>& layers,
                         bool withLines) const
{
    // Emptied before the job is checked, so old layers don't outlast a failed call. After an error
    // in the query the layers read so far stay in, although the result is false.
    layers.Clear();
    if (job == nullptr) {
        return false;
    }
    try {
        for (auto hit = ODM::DbLayerExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
            // LoadLayer catches its own database errors and gives null, so one bad layer is passed
            // over and the loop goes on.
            if (const auto layer = LoadLayer(job, hit.Get(), path, withLines)) {
                layers.Add(layer);
            }
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Layers can't be read: %s", error.what());
    }
    return false;
}

bool LoaderC::LoadDtms(ODM::DbDatabaseC* job, CollectionC<GMP::RefCountPtrC<DtmC>>& dtms) const
{
    dtms.Clear();
    if (job == nullptr) {
        return false;
    }
    try {
        for (auto hit = ODM::DbDtmExtentC(job).Query(); !hit.IsAtEnd(); hit.Next()) {
            // There is no catch for a single model as there is for a layer: a database error while
            // one is made ends the loop, and the models added before it stay.
            dtms.Add(new DtmC(hit.Get()));
        }
        return true;
    } catch (const ODM::DbErrorC& error) {
        API::Log(nullptr, 6, "Terrain models can't be read: %s", error.what());
    }
    return false;
}

// The caller takes over the bare pointer; LoadLayer puts it into a counted one at once.
LayerC* LoaderC::CreateLayer() const
{
    return new LayerC;
}

// The kind makes no difference here: each one gives a plain StringlineC.
StringlineC* LoaderC::CreateStringline(unsigned) const
{
    return new StringlineC;
}

DoubleC LoaderC::GetChordLength() const
{
    return {};
}

}  // namespace RCL
