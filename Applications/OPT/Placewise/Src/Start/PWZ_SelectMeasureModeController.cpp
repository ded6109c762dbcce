/*
 * Lets the user choose between automatic search and aiming by hand, and keeps the choice in the
 * configuration model. The menu is built once on initialisation; each activation then enables or
 * disables the automatic item to suit the instrument and sets the selection. Only continuing
 * stores the choice.
 */
#include "PWZ_SelectMeasureModeController.h"

#include "ABL_Business.h"
#include "ABL_OptSensorHelper.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_Format.h"
#include "PWZ_AppModel.h"
#include "PWZ_Texts.h"
#include "TPI_InstrumentInfo.h"
#include "TPI_Sensor.h"

namespace PWZ {
namespace {

/// What the instrument's maker calls its search.
StringC GetSearchName()
{
    constexpr int sensorHelper = 6;
    constexpr int secondProductFamily = 18;
    const auto sensor = std::dynamic_pointer_cast<ABL::OptSensorHelperI>(ABL::CreateBusiness(sensorHelper));
    // If the business object is not a sensor helper, the cast gives null and the ordinary search
    // name is used.
    const bool isWide = sensor != nullptr && sensor->HasFeature(secondProductFamily);
    return StringC(0, isWide ? HT_WidePrismSearch : HT_PrismSearch);
}

}  // namespace

bool SelectMeasureModeController::SetModel(GUI::ModelC* model)
{
    // Checking the type here is what permits the unchecked cast in GetAppModel. A model of another
    // type is not passed on to the base class.
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && ControllerC::SetModel(model);
}

AppModel* SelectMeasureModeController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void SelectMeasureModeController::OnInitController()
{
    SetTitle(StringC(APP_ID, T_PWZ_SELECT_MEASURE_MODE));
    m_pMenu = new GUIEx::RadioButtonMenuDialog(true);
    m_pMenu->SetText(StringC(APP_ID, P_PWZ_SELECT_MEASURE_REQUEST));
    m_pMenu->AddItem(GUI::FormatText(APP_ID, P_PWZ_SELECT_MEASURE_GL, GetSearchName()), MI_Automatic);
    m_pMenu->AddItem(StringC(APP_ID, P_PWZ_SELECT_MEASURE_MANUAL), MI_Manual);
    VERIFY(AddDialog(1, m_pMenu, true));
    ControllerC::OnInitController();
}

void SelectMeasureModeController::OnControllerActivated()
{
    ControllerC::OnControllerActivated();
    const bool canSearch = TPI::Sensor()->IsDeviceAvailable(TPI::InstrumentInfoC::DC_HasGW);
    canSearch ? m_pMenu->EnableItem(MI_Automatic) : m_pMenu->DisableItem(MI_Automatic);
    // On return the selection left in the menu counts, on first entry the stored setting. An
    // instrument without the search device overrides both: stored true and canSearch false select
    // MI_Manual, yet the stored setting stays true until the user continues.
    const bool wantsSearch =
        IsReturning() ? m_pMenu->GetSelectedItem() == MI_Automatic : GetAppModel()->GetConfigModel()->GetUseGlintwide();
    VERIFY(m_pMenu->SelectItem(canSearch && wantsSearch ? MI_Automatic : MI_Manual));
}

void SelectMeasureModeController::OnActiveDialogClosed(int, int exitCode)
{
    // Leaving in any other way keeps the setting as it was; the exit code is handed on in both
    // cases.
    if (exitCode == EC_KEY_CONT) {
        const bool isAutomatic = m_pMenu->GetSelectedItem() == MI_Automatic;
        GetAppModel()->GetConfigModel()->SetUseGlintwide(isAutomatic);
        API::Log(CHANNEL, 4, "Using Glintwide: %d", isAutomatic);
    }
    Close(exitCode);
}

}  // namespace PWZ
