/*
 * Holds the settings as typed items and moves them to and from an archive. The constructor
 * declares the items and then fills them through SetDefaults. Read and Write both go through
 * VisitItems, so one list fixes the order and types of the record, with the three log values after
 * it. The getters turn items into the values in effect, where a tolerance depends on its switch as
 * well.
 */
#include "PWZ_AppConfigModel.h"

#include "API_Assert.h"
#include "CPI_Archive.h"
#include "GMAT_Constants.h"
#include "PWZ_Texts.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

namespace PWZ {
namespace {

using M = AppConfigModel;

// A half turn of pi radians is 200 gon, so this is 0.01 gon, about 0.000157 radians.
constexpr double DEFAULT_ORIENTATION_TOLERANCE = 0.01 * GMAT::PI / 200.0;
constexpr double DEFAULT_POSITION_TOLERANCE = 0.025;
constexpr double DEFAULT_HEIGHT_TOLERANCE = 0.025;

double GetDefaultTolerance(int item)
{
    return item == M::MI_CQ_Orientation ? DEFAULT_ORIENTATION_TOLERANCE
           : item == M::MI_CQ_Position  ? DEFAULT_POSITION_TOLERANCE
                                        : DEFAULT_HEIGHT_TOLERANCE;
}

using WeightT = unsigned short;

/// The items in the order of the record, each with a value of its type.
template <class VisitT>
bool VisitItems(VisitT visit)
{
    // The record holds bare values without ids, so a changed order or type would put old values
    // into the wrong items. The chain stops at the first visit that returns false.
    return visit(M::MI_UseTwoFaces, bool()) && visit(M::MI_CalculateScaleFromObs, bool()) &&
           visit(M::MI_UseHelmert, bool()) && visit(M::MI_SelectedHeightWeight, WeightT()) &&
           visit(M::MI_UseUserEnteredTolerances, bool()) && visit(M::MI_CQ_Orientation, double()) &&
           visit(M::MI_CQ_Position, double()) && visit(M::MI_CQ_Height, double()) &&
           visit(M::MI_FilterControlPoints, bool()) && visit(M::MI_UseGlintwide, bool());
}

}  // namespace

AppConfigModel::AppConfigModel()
{
    SetApplicationId(APP_ID);
    SetConfigurationId(1);
    SetVersion(1);
    SetTitle(StringC(APP_ID, EPMM_PWZ_APP_NAME_MENU));
    // Relies on ids without gaps from first to last: 5 becomes the short, 7 to 9 become reals, the
    // rest booleans.
    for (int item = MI_UseTwoFaces; item <= MI_UseGlintwide; ++item) {
        const bool isTolerance = item >= MI_CQ_Orientation && item <= MI_CQ_Height;
        VERIFY(AddItem(item, item == MI_SelectedHeightWeight ? VT_UShort : isTolerance ? VT_Real : VT_Boolean));
    }
    SetDefaults();
}

void AppConfigModel::SetDefaults()
{
    for (const int item : {MI_UseTwoFaces, MI_FilterControlPoints, MI_CalculateScaleFromObs, MI_UseHelmert,
                           MI_UseUserEnteredTolerances}) {
        VERIFY(SetItemVal(item, false));
    }
    VERIFY(SetItemVal(MI_SelectedHeightWeight, static_cast<unsigned short>(HHW_InverseDistance)));
    for (const int item : {MI_CQ_Orientation, MI_CQ_Position, MI_CQ_Height}) {
        VERIFY(SetItemVal(item, GetDefaultTolerance(item)));
    }
    // This default follows the instrument: on only where the device is available.
    SetUseGlintwide(TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_HasGW));
    ResetLog();
}

void AppConfigModel::Read(CPI::ArchiveC& archive)
{
    // Each item starts from its default, which readItem fetches before it reads.
    SetDefaults();
    bool isLogOn = false;
    StringC logFile;
    StringC logFormat;
    const auto readItem = [&](int item, auto value) {
        GetItemVal(item, value);
        return archive.ReadIfThere(value) && VERIFY(SetItemVal(item, value));
    };
    if (!VisitItems(readItem) || !archive.ReadIfThere(isLogOn) || !archive.ReadIfThere(logFile) ||
        !archive.ReadIfThere(logFormat)) {
        // Items read before the failure are already set. If the fifth value is missing, the first
        // four would otherwise stay mixed with defaults.
        SetDefaults();
        return;
    }
    SetLogOn(isLogOn);
    SetLogFile(logFile);
    SetLogFormat(logFormat);
}

void AppConfigModel::Write(CPI::ArchiveC& archive) const
{
    VisitItems([&](int item, auto value) {
        GetItemVal(item, value);
        return archive.Write(value);
    });
    // The same three values in the same order as Read expects them, after the items.
    archive.Write(GetLogOn());
    archive.Write(GetLogFile());
    archive.Write(GetLogFormat());
}

bool AppConfigModel::GetSwitch(int item) const
{
    bool isOn = false;
    VERIFY(GetItemVal(item, isOn));
    return isOn;
}

void AppConfigModel::SetUseGlintwide(bool use)
{
    VERIFY(SetItemVal(MI_UseGlintwide, use));
}

bool AppConfigModel::IsHeightWeightInverseDistance() const
{
    unsigned short weight = HHW_InverseDistance;
    VERIFY(GetItemVal(MI_SelectedHeightWeight, weight));
    return weight == HHW_InverseDistance;
}

double AppConfigModel::GetTolerance(int item) const
{
    // With the switch off an entered value is kept but not used: 0.010 entered for the position
    // still gives 0.025.
    double tolerance = GetDefaultTolerance(item);
    if (GetSwitch(MI_UseUserEnteredTolerances)) {
        GetItemVal(item, tolerance);  // one that was cleared has the default
    }
    return tolerance;
}

}  // namespace PWZ
