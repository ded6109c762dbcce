/*
 * Holds the road settings as typed items and moves them to and from the config set archive. One
 * table gives each item its type and default, a second one the order of the fields in the archive.
 * The constructor adds the items, fills in the defaults and then loads; Load and Save both walk
 * the second table, so they agree on the layout. The remaining methods combine several items into
 * one answer, such as the orientation for the sensor in use or the limits that apply.
 */
#include "WP_RoadConfigModel.h"

#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "CPI_ConfigSetArchive.h"
#include "GMAT_Constants.h"
#include "GMP_Undefined.h"
#include "WP_ConfigContainer.h"
#include "WP_Tokens.h"

#include <cmath>
#include <variant>

namespace WP {

namespace {

using C = RoadConfigModelC;

// The kind of value held also fixes the type of the item, which is why the table spells out
// short{...} for its choices.
struct DefaultT {
    int m_iItem;
    std::variant<short, double, bool, const char*> m_value;

    API::ValueTypeT GetType() const
    {
        // The order must match the alternatives of m_value: 0.5 is held as a double with index 1
        // and so gives VT_Real. A new alternative needs its entry at the same place.
        constexpr API::ValueTypeT types[] = {API::VT_Short, API::VT_Real, API::VT_Boolean, API::VT_WString};
        return types[m_value.index()];
    }
};

// An item must be listed here before it can be read, set or stored, as the constructor adds items
// from this table. The lower height limit is negative because it is a bound below zero, and the
// chord length is 100 US survey feet in metres, about 30.48.
constexpr DefaultT s_defaults[] = {
    {C::MI_nOPTOrientateType, short{ORIENTATE_Alignment}},
    {C::MI_nGPSOrientateType, short{ORIENTATE_Alignment}},
    {C::MI_strLastPoint, ""},
    {C::MI_strDesignPoint, ""},
    {C::MI_strOrientatePoint, ""},
    {C::MI_nStakeModeType, short{STAKE_Orthogonal}},
    {C::MI_bBullsEyeNearestHalfMeter, true},
    {C::MI_bBeepFaster, false},
    {C::MI_nBeepFasterDistType, short{BEEPDISTANCE_2D}},
    {C::MI_dBeepStartDistance, 0.5},
    {C::MI_dWorkingCorridor, 200.0},
    {C::MI_bShowTangentPoint, false},
    {C::MI_nTangentType, short{TANGPNT_Hz_Vt}},
    {C::MI_nSlopeSignsType, short{SLOPESI_RelFrom}},
    {C::MI_bExtendLine, true},
    {C::MI_bForceInitialIntersection, false},
    {C::MI_nExtendSlopesType, short{SLOPEEXP_Yes_Warning}},
    {C::MI_bApplyScaleFactor, false},
    {C::MI_dScaleFactor, 1.0},
    {C::MI_bCalcChainAlongChord, false},
    {C::MI_dChainCalcChordLength, 100.0 / GMAT::M_TO_USFOOT},
    {C::MI_bQualityCheck, true},
    {C::MI_nQualityCheckType, short{QUAL_PosHt}},
    {C::MI_dChainageLimit, 0.02},
    {C::MI_dOffsetLimit, 0.02},
    {C::MI_dPositionLimit, 0.02},
    {C::MI_dHeightLimitUp, 0.02},
    {C::MI_dHeightLimitDown, -0.02},
    {C::MI_bUseManualHeight, false},
    {C::MI_bShowDisplayMask, false},
    {C::MI_bUpdateOnlyIsDistance, false},
    {C::MI_nAutoPositionType, short{AUTOPOS_3D}},
    {C::MI_dAutoPositLimit, 0.02},
    {C::MI_dAutoPositHgtLimit, 0.005},
    {C::MI_dAutoPositChainLimit, 0.02},
    {C::MI_dAutoPositOffsetLimit, 0.02},
    {C::MI_nAutoPositLayerOn, short{LASER_Off}},
    {C::MI_nAutoPositIterationsMax, short{MAXITE_Six}},
    {C::MI_ShowPointIdInOffsets, false},
    {C::MI_ShowStakeChainageInOffsets, false},
};

/// Stored beside the items.
enum StoredPropertyT { SP_DisplayMask = -5, SP_PositionsAtAll, SP_LogOn, SP_LogFile, SP_LogFormat };

// One field of the archive: an item of the model, or one of the negative properties above. Save
// tells the two apart by the sign, so the ids of items must not be negative.
struct StoredT {
    int m_iField;
    unsigned m_uSince = 0;  ///< version of the archive
};

// The order is the layout of the archive. New fields belong at the end, with the version that
// brings them; an entry put in between or moved would shift all later ones in archives already
// saved. MI_strLastPoint is left out on purpose of loading, as LoadConfigData carries it over
// itself.
constexpr StoredT s_stored[] = {
    {C::MI_nOPTOrientateType},
    {C::MI_nGPSOrientateType},
    {C::MI_strDesignPoint},
    {C::MI_strOrientatePoint},
    {C::MI_nStakeModeType},
    {C::MI_bBullsEyeNearestHalfMeter},
    {C::MI_bBeepFaster},
    {C::MI_nBeepFasterDistType},
    {C::MI_dBeepStartDistance},
    {C::MI_dWorkingCorridor},
    {C::MI_bShowTangentPoint},
    {C::MI_nTangentType},
    {C::MI_nSlopeSignsType},
    {C::MI_bExtendLine},
    {C::MI_nExtendSlopesType},
    {C::MI_bQualityCheck},
    {C::MI_nQualityCheckType},
    {C::MI_dChainageLimit},
    {C::MI_dOffsetLimit},
    {C::MI_dPositionLimit},
    {C::MI_dHeightLimitUp},
    {C::MI_dHeightLimitDown},
    {C::MI_bShowDisplayMask},
    {SP_DisplayMask},
    {C::MI_bUpdateOnlyIsDistance},
    {SP_PositionsAtAll},
    {C::MI_nAutoPositionType},
    {C::MI_dAutoPositLimit},
    {C::MI_dAutoPositHgtLimit},
    {C::MI_dAutoPositChainLimit},
    {C::MI_dAutoPositOffsetLimit},
    {C::MI_nAutoPositLayerOn},
    {C::MI_nAutoPositIterationsMax},
    {SP_LogOn},
    {SP_LogFile},
    {SP_LogFormat},
    {C::MI_bApplyScaleFactor},
    {C::MI_dScaleFactor},
    {C::MI_bUseManualHeight},
    {C::MI_bCalcChainAlongChord, 2},
    {C::MI_dChainCalcChordLength, 2},
    {C::MI_ShowPointIdInOffsets, 3},
    {C::MI_ShowStakeChainageInOffsets, 3},
    {C::MI_bForceInitialIntersection, 4},
};

// The setter runs only after a successful read, so a failed one leaves the setting as it was.
template <class T, class SetT>
bool ReadInto(CPI::ArchiveC& archive, SetT set)
{
    T value{};
    const bool isRead = archive.Read(value);
    if (isRead) {
        set(value);
    }
    return isRead;
}

bool ReadItem(CPI::ArchiveC& archive, C& settings, int item)
{
    const auto set = [&](const auto& value) { VERIFY(settings.SetItemVal(item, value)); };
    API::ValueTypeT type{};
    // The type given to the item in the constructor decides how the archive is read, and it must
    // be the one that Save used for the field.
    settings.GetItemType(item, type);
    switch (type) {
        case API::VT_Short:
            return ReadInto<short>(archive, set);
        case API::VT_Boolean:
            return ReadInto<bool>(archive, set);
        case API::VT_WString:
            return ReadInto<StringC>(archive, set);
        default:
            return ReadInto<double>(archive, [&](double value) {
                // NaN marks a number without a value; the item becomes empty instead of holding
                // NaN.
                std::isnan(value) ? VERIFY(settings.SetItemEmpty(item)) : VERIFY(settings.SetItemVal(item, value));
            });
    }
}

// The value passed in is the fallback and also selects the type written. Something is written
// whatever GetItemVal returns, since a field left out would shift those behind it.
template <class T>
void WriteItem(CPI::ArchiveC& archive, const C& settings, int item, T value)
{
    settings.GetItemVal(item, value);
    archive.Write(value);
}

}  // namespace

// The order counts: items must exist before they get defaults, and the defaults must be there
// before loading, because fields that an older archive lacks keep them.
RoadConfigModelC::RoadConfigModelC()
{
    constexpr int configuration = 9;
    SetConfigurationId(configuration);
    SetTitle(StringC(TEXTS, T_WP_ROAD_CONFIG_TOK));
    SetSensorKind(ABL_SystemState()->GetSensorKind());
    for (const DefaultT& item : s_defaults) {
        VERIFY(AddItem(item.m_iItem, item.GetType()));
    }
    // The class is named in these calls because parts of a derived class do not exist yet during
    // construction.
    RoadConfigModelC::Init();
    VERIFY(RoadConfigModelC::LoadConfigData());
}

void RoadConfigModelC::Init()
{
    for (const DefaultT& item : s_defaults) {
        // visit hands over each value in its own type, so the matching SetItemVal is chosen
        // without a switch.
        VERIFY(std::visit([&](auto value) { return SetItemVal(item.m_iItem, value); }, item.m_value));
    }
}

bool RoadConfigModelC::LoadConfigData()
{
    ConfigContainerC::Instance()->LoadInfoPages(static_cast<unsigned>(GetApplicationId()));
    const StringC lastPoint = GetItemWStr(MI_strLastPoint);  // no setting: stays also where defaults come back
    const bool isLoaded = BaseConfigModelC::LoadConfigData();
    // Written back whether or not loading worked, since Init sets the name to an empty text.
    VERIFY(SetItemVal(MI_strLastPoint, lastPoint));
    return isLoaded;
}

bool IsGpsSensorActive()
{
    return ABL_SystemState()->IsSensorActive(ABL::SystemStateC::SK_Gnss);
}

RoadConfigModelC::ItemT RoadConfigModelC::GetOrientationItem()
{
    // GNSS and the other sensors keep separate choices, so a change of sensor also changes the
    // orientation in use.
    return IsGpsSensorActive() ? MI_nGPSOrientateType : MI_nOPTOrientateType;
}

short RoadConfigModelC::GetOrientation() const
{
    short orientation = ORIENTATE_North;
    VERIFY(GetItemVal(GetOrientationItem(), orientation));
    return orientation;
}

StringC RoadConfigModelC::GetOrientationPointName() const
{
    // Only three kinds of orientation refer to a point; the others give an empty name.
    switch (GetOrientation()) {
        case ORIENTATE_LastPoint:
            return GetItemWStr(MI_strLastPoint);
        case ORIENTATE_DesignPoint:
            return GetItemWStr(MI_strDesignPoint);
        case ORIENTATE_Point:
            return GetItemWStr(MI_strOrientatePoint);
        default:
            return {};
    }
}

// A limit counts only while the quality check is on and its type covers that quantity. With the
// default QUAL_PosHt the position limit and both height limits are in use, but not those for
// chainage and offset.
bool RoadConfigModelC::IsLimitInUse(int limit) const
{
    bool checks = false;
    short type = 0;
    VERIFY(GetItemVal(MI_bQualityCheck, checks));
    VERIFY(GetItemVal(MI_nQualityCheckType, type));
    if (!checks) {
        return false;
    }
    switch (limit) {
        case MI_dChainageLimit:
        case MI_dOffsetLimit:
            return type == QUAL_ChOffHt || type == QUAL_ChOff;
        case MI_dPositionLimit:
            return type == QUAL_PosHt || type == QUAL_Pos;
        case MI_dHeightLimitUp:
        case MI_dHeightLimitDown:
            return type == QUAL_ChOffHt || type == QUAL_PosHt || type == QUAL_Ht;
        default:
            return false;
    }
}

// Undefined for a limit that is not in use, so callers need not ask for the kind of check.
double RoadConfigModelC::GetLimit(int limit) const
{
    double value = GMP::UNDEFINED;
    if (IsLimitInUse(limit)) {
        GetItemVal(limit, value);
    }
    return value;
}

// Fields are taken in the order of s_stored up to the version of the archive: version 2 ends with
// the chord length, and the last three entries are skipped. When a read fails, that field and the
// later ones keep their present values and the result is still true; false is returned only for a
// null archive.
bool RoadConfigModelC::Load(CPI::ConfigSetArchiveC* archive)
{
    constexpr unsigned alwaysPositions = 4;  // since this version there is no way to switch positioning off

    if (!VERIFY(archive != nullptr)) {
        return false;
    }
    unsigned version = 0;
    VERIFY(archive->GetVersionNumber(&version));
    // True unless an archive says otherwise, also when reading stops before this field.
    bool positions = true;
    const auto read = [&](int field) {
        switch (field) {
            case SP_DisplayMask:
                return ReadInto<StringC>(*archive, [this](const StringC& name) { SetDisplayMaskName(name); });
            case SP_PositionsAtAll:
                // Read in each version, even where the value no longer matters, because the fields
                // behind it depend on the position in the archive.
                return archive->Read(positions);
            case SP_LogOn:
                return ReadInto<bool>(*archive, [this](bool on) { SetLogOn(on); });
            case SP_LogFile:
                return ReadInto<StringC>(*archive, [this](const StringC& file) { SetLogFile(file); });
            case SP_LogFormat:
                return ReadInto<StringC>(*archive, [this](const StringC& format) { SetLogFormat(format); });
            default:
                return ReadItem(*archive, *this, field);
        }
    };
    for (const StoredT& stored : s_stored) {
        // A field of another type would put all that follow into the wrong settings.
        if (stored.m_uSince <= version && !read(stored.m_iField)) {
            break;
        }
    }
    if (version < alwaysPositions && !positions) {
        // An older archive with positioning switched off gets the 3D type in place of the type
        // stored with it.
        VERIFY(SetItemVal(MI_nAutoPositionType, short{AUTOPOS_3D}));
    }
    return true;
}

// Writes each field of the table, whatever version it came with, so what is written has the layout
// of the newest version.
void RoadConfigModelC::Save(CPI::ArchiveC& archive) const
{
    for (const StoredT& stored : s_stored) {
        const int field = stored.m_iField;
        API::ValueTypeT type{};
        GetItemType(field, type);
        // The negative fields are handled before the type is looked at, since they are no items.
        if (field == SP_PositionsAtAll) {
            // The switch itself is gone, but its place in the archive has to be filled.
            archive.Write(true);
        } else if (field == SP_LogOn) {
            archive.Write(GetLogOn());
        } else if (field < 0) {
            // Only the three texts are left among the negative fields here.
            archive.Write(field == SP_DisplayMask ? GetDisplayMaskName()
                          : field == SP_LogFile   ? GetLogFile()
                                                  : GetLogFormat());
        } else if (type == API::VT_Short) {
            WriteItem(archive, *this, field, short{0});
        } else if (type == API::VT_Boolean) {
            WriteItem(archive, *this, field, false);
        } else if (type == API::VT_Real) {
            // An item without a value goes out as undefined.
            WriteItem(archive, *this, field, GMP::UNDEFINED);
        } else {
            archive.Write(GetItemWStr(field));
        }
    }
}

}  // namespace WP
