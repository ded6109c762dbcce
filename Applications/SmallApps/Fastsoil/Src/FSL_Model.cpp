/*
 * Holds the values of the ground scale application as typed items and keeps a part of them between
 * two starts. The constructor registers the items, and after that the dialogs read and write them
 * through GetReal, GetChoice, IsOn and SetReal, where an empty number stands for "not known".
 * LoadLastState and SaveLastState run through the same list of items, so that both keep the same
 * order in the archive. ChooseSystem exchanges the grid coordinates when another coordinate system
 * is taken, as they mean nothing in a different grid.
 */
#include "FSL_Model.h"

#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "GMP_Undefined.h"

#include <algorithm>

namespace FSL {
namespace {

constexpr int LAST_STATE_ARCHIVE = 1;
// LoadLastState takes a record with exactly this number and no other, so a change to the order or
// the types in VisitLastState needs a new number.
constexpr unsigned LAST_STATE_VERSION = 2;

using M = FastsoilModelC;
// The order counts: VisitLastState writes and reads the points in the order of these arrays.
constexpr M::ItemT SCALE_POINT[] = {M::MI_EASTING,
                                    M::MI_NORTHING,
                                    M::MI_LONGITUDE,
                                    M::MI_LATITUDE,
                                    M::MI_HEIGHT,
                                    M::MI_PROJECT_MEAN_HEIGHT,
                                    M::MI_GROUND_SCALE_FACTOR};
constexpr M::ItemT OFFSETS[] = {M::MI_EASTING_OFFSET, M::MI_NORTHING_OFFSET};
constexpr M::ItemT SITE_POINT[] = {M::MI_SITE_EASTING, M::MI_SITE_NORTHING, M::MI_SITE_LONGITUDE, M::MI_SITE_LATITUDE};
constexpr M::ItemT CHOICES[] = {M::MI_SCALE_METHOD, M::MI_COORD_TYPE, M::MI_SITE_COORD_TYPE};
constexpr M::ItemT SWITCHES[] = {M::MI_SHIFT_GROUND_COORD, M::MI_SHOW_PPM, M::MI_HOLD_SCALE_POINT,
                                 M::MI_HOLD_LOCAL_SITE};

/// What is there again at the next start, in the order of the record: items with a value of their type.
template <class VisitT>
void VisitLastState(VisitT visit)
{
    // The second argument gives only the type and the start value. The PPM and combined factors
    // are left out, as LoadLastState derives them from the ground scale factor.
    visit(M::MI_COORD_SYSTEM, StringC());
    visit(M::MI_SCALE_METHOD, short());
    visit(M::MI_COORD_TYPE, short());
    for (const M::ItemT item : SCALE_POINT) {
        visit(item, double());
    }
    visit(M::MI_SHIFT_GROUND_COORD, bool());
    for (const M::ItemT item : OFFSETS) {
        visit(item, double());
    }
    visit(M::MI_SHOW_PPM, bool());
    visit(M::MI_HOLD_SCALE_POINT, bool());
    visit(M::MI_HOLD_LOCAL_SITE, bool());
    visit(M::MI_SITE_COORD_TYPE, short());
    for (const M::ItemT item : SITE_POINT) {
        visit(item, double());
    }
}

}  // namespace

CVT::CoordinateSystemC FastsoilModelC::BaseSystemT::GetCoordinateSystem() const
{
    constexpr int twoStep = 2;
    CVT::CoordinateSystemC system(twoStep);
    // A part that is null is skipped, so a base system without a geoid model, for example, still
    // gives a usable description of the rest.
    if (!m_ellipsoid.IsNull()) {
        system.SetEllipsoid(m_ellipsoid->GetName(), m_ellipsoid->GetSemiMajorAxis(), m_ellipsoid->GetFlattening());
    }
    if (!m_projection.IsNull()) {
        system.SetProjection(m_projection->GetProjection());
    }
    if (!m_datumTransformation.IsNull()) {
        system.SetDatumTransformation(m_datumTransformation->GetTransformation());
    }
    if (!m_geoidModel.IsNull()) {
        system.SetGeoidModel(m_geoidModel->GetName(), m_geoidModel->GetFileName(), m_geoidModel->GetType(),
                             m_geoidModel->GetDatumKind(), m_strGeoidPath);
    }
    return system;
}

FastsoilModelC::FastsoilModelC()
{
    VERIFY(AddItem(MI_COORD_SYSTEM, VT_WString));
    VERIFY(AddItem(MI_NEW_COORD_SYSTEM, VT_WString));
    // The type given here has to agree with the type in VisitLastState and with the getter: short
    // for choices, bool for switches, double for numbers.
    for (const ItemT item : CHOICES) {
        VERIFY(AddItem(item, VT_Short));
    }
    for (const ItemT item : SWITCHES) {
        VERIFY(AddItem(item, VT_Boolean));
    }
    for (const ItemT item : SCALE_POINT) {
        VERIFY(AddItem(item, VT_Real));
    }
    for (const ItemT item : OFFSETS) {
        VERIFY(AddItem(item, VT_Real));
    }
    for (const ItemT item : SITE_POINT) {
        VERIFY(AddItem(item, VT_Real));
    }
    for (const ItemT item : {MI_GROUND_PPM_FACTOR, MI_COMBINED_SCALE_FACTOR, MI_COMBINED_PPM_FACTOR}) {
        VERIFY(AddItem(item, VT_Real));
    }
}

void FastsoilModelC::SetConfigModel(ConfigModelC* model)
{
    VERIFY(model != nullptr);
    m_pConfigModel = model;
}

double FastsoilModelC::GetReal(ItemT item) const
{
    // An empty item gives UNDEFINED and not 0, which would be a valid coordinate.
    double value = GMP::UNDEFINED;
    GetItemVal(item, value);
    return value;
}

int FastsoilModelC::GetChoice(ItemT item) const
{
    short value = 0;
    GetItemVal(item, value);
    return value;
}

bool FastsoilModelC::IsOn(ItemT item) const
{
    bool value = false;
    GetItemVal(item, value);
    return value;
}

void FastsoilModelC::SetReal(ItemT item, double value)
{
    // NaN is turned into an empty item, so a caller can pass on an unknown result without a check
    // of its own.
    if (GMP::IsNAN(value)) {
        SetItemEmpty(item);
    } else {
        SetItemVal(item, value);
    }
}

void FastsoilModelC::ChooseSystem(const StringC& name)
{
    const StringC former = GetItemWStr(MI_COORD_SYSTEM);
    for (const ItemT item : {MI_EASTING, MI_NORTHING, MI_SITE_EASTING, MI_SITE_NORTHING}) {
        // Put away before the search, so choosing the same system again finds the values just
        // stored and changes nothing. With easting 500 in A, a first change to B empties the line,
        // and going back to A brings 500 again. Longitude and latitude are left alone.
        m_gridCoordinates[{former, item}] = GetReal(item);
        const auto own = m_gridCoordinates.find({name, item});
        SetReal(item, own != m_gridCoordinates.end() ? own->second : GMP::UNDEFINED);
    }
    SetItemVal(MI_COORD_SYSTEM, name);
}

void FastsoilModelC::LoadLastState()
{
    CPI::ConfigSetArchiveC archive(APP_ID, LAST_STATE_ARCHIVE);
    unsigned version = 0;
    bool isRead = archive.Load() && archive.GetVersionNumber(&version) && version == LAST_STATE_VERSION;
    VisitLastState([&](ItemT item, auto value) {
        // One failure ends the reading for good, as the values after it could no longer be matched
        // to their items. The remaining items get zero, false or an empty text.
        isRead = isRead && archive.ReadIfThere(value);
        if constexpr (std::is_same_v<decltype(value), double>) {
            SetReal(item, value);
        } else {
            SetItemVal(item, value);
        }
    });

    // The PPM items hold the plain difference from 1, not millionths. A scale of 1.0004 gives
    // 0.0004, a combined factor of about 0.99960016 and a combined difference of about
    // -0.00039984. A NaN scale, from an empty item, meets neither condition.
    if (const double scale = GetReal(MI_GROUND_SCALE_FACTOR); scale > 0.0) {
        SetItemVal(MI_GROUND_PPM_FACTOR, scale - 1.0);
        SetItemVal(MI_COMBINED_SCALE_FACTOR, 1.0 / scale);
        SetItemVal(MI_COMBINED_PPM_FACTOR, 1.0 / scale - 1.0);
    } else if (scale == 0.0) {  // nothing is stored, or nothing was worked out by an earlier version
        // SCALE_POINT includes the heights and the scale factor itself, so these zeros become
        // empty, too, and are not taken for entered values.
        const auto empty = [this](ItemT item) { SetItemEmpty(item); };
        std::ranges::for_each(SCALE_POINT, empty);
        std::ranges::for_each(SITE_POINT, empty);
    }
}

bool FastsoilModelC::SaveLastState() const
{
    CPI::ConfigSetArchiveC archive(APP_ID, LAST_STATE_ARCHIVE);
    archive.SetVersionNumber(LAST_STATE_VERSION);
    VisitLastState([&](ItemT item, auto value) {
        if constexpr (std::is_same_v<decltype(value), double>) {
            value =
                GetReal(item);  // or a point that nobody has entered would come back at 0, 0 and give a scale factor
        } else {
            GetItemVal(item, value);
        }
        archive.Write(value);
    });
    return archive.Store();
}

}  // namespace FSL
