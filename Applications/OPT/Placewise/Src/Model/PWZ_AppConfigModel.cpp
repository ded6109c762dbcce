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

constexpr double DEFAULT_ORIENTATION_TOLERANCE = 0.01 * GMAT::PI / 200.0;
constexpr double DEFAULT_POSITION_TOLERANCE = 0.025;
constexpr double DEFAULT_HEIGHT_TOLERANCE = 0.025;

double GetDefaultTolerance(int item)
{
    return item == M::MI_CQ_Orientation ? DEFAULT_ORIENTATION_TOLERANCE
           : item == M::MI_CQ_Position  ? DEFAULT_POSITION_TOLERANCE
                                        : DEFAULT_HEIGHT_TOLERANCE;
}

template <class T>
bool ReadItem(M& model, int item, CPI::ArchiveC& archive)
{
    T value{};
    return archive.Read(value) && VERIFY(model.SetItemVal(item, value));
}

template <class T>
void WriteItem(const M& model, int item, CPI::ArchiveC& archive)
{
    T value{};
    model.GetItemVal(item, value);
    archive.Write(value);
}

}  // namespace

AppConfigModel::AppConfigModel()
{
    SetApplicationId(APP_ID);
    SetConfigurationId(1);
    SetVersion(1);
    SetTitle(StringC(APP_ID, EPMM_PWZ_APP_NAME_MENU));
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
    SetUseGlintwide(TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_HasGW));
    ResetLog();
}

void AppConfigModel::Read(CPI::ArchiveC& archive)
{
    const bool isWhole =
        ReadItem<bool>(*this, MI_UseTwoFaces, archive) && ReadItem<bool>(*this, MI_CalculateScaleFromObs, archive) &&
        ReadItem<bool>(*this, MI_UseHelmert, archive) &&
        ReadItem<unsigned short>(*this, MI_SelectedHeightWeight, archive) &&
        ReadItem<bool>(*this, MI_UseUserEnteredTolerances, archive) &&
        ReadItem<double>(*this, MI_CQ_Orientation, archive) && ReadItem<double>(*this, MI_CQ_Position, archive) &&
        ReadItem<double>(*this, MI_CQ_Height, archive) && ReadItem<bool>(*this, MI_FilterControlPoints, archive) &&
        ReadItem<bool>(*this, MI_UseGlintwide, archive);
    if (!isWhole) {
        SetDefaults();
        return;
    }

    // Older records end here.
    bool isLogOn = false;
    StringC logFile;
    StringC logFormat;
    archive.Read(isLogOn);
    archive.Read(logFile);
    archive.Read(logFormat);
    SetLogOn(isLogOn);
    SetLogFile(logFile);
    SetLogFormat(logFormat);
}

void AppConfigModel::Write(CPI::ArchiveC& archive) const
{
    WriteItem<bool>(*this, MI_UseTwoFaces, archive);
    WriteItem<bool>(*this, MI_CalculateScaleFromObs, archive);
    WriteItem<bool>(*this, MI_UseHelmert, archive);
    WriteItem<unsigned short>(*this, MI_SelectedHeightWeight, archive);
    WriteItem<bool>(*this, MI_UseUserEnteredTolerances, archive);
    WriteItem<double>(*this, MI_CQ_Orientation, archive);
    WriteItem<double>(*this, MI_CQ_Position, archive);
    WriteItem<double>(*this, MI_CQ_Height, archive);
    WriteItem<bool>(*this, MI_FilterControlPoints, archive);
    WriteItem<bool>(*this, MI_UseGlintwide, archive);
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
    double tolerance = GetDefaultTolerance(item);
    if (GetSwitch(MI_UseUserEnteredTolerances)) {
        GetItemVal(item, tolerance);  // one that was cleared has the default
    }
    return tolerance;
}

}  // namespace PWZ
