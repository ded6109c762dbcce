/*
 * Runs the editor of a resection set, from loading or proposing one to storing it.
 * OnInitController gets the set from the model before it adds the pages, since they all work on
 * that one object. F1 and F4 both go through Store and differ in the exit code they close with.
 * Closing without Store leaves the mark of a proposal in place, and OnControllerClosed then drops
 * the set.
 */
#include "FWT_ResectionSetEditor.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_ResectionModel.h"
#include "FWT_ResectionSetEditPages.h"
#include "FWT_Texts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbOPTCorrection.h"
#include "ODM_StoreWhole.h"
#include "TBL_StationSetup.h"
#include "TPI_Correction.h"
#include "TPI_ReflectorConfig.h"
#include "TPI_Sensor.h"

#include <cmath>

namespace FWT {

ResectionSetEditorTabbedController::ResectionSetEditorTabbedController()
    : m_setObserver([this](int, int) { TakeReflector(); })
{
}

ResectionModel& ResectionSetEditorTabbedController::GetResectionModel() const
{
    // The cast is unchecked because OnInitController has tested the type of the model.
    return static_cast<ResectionModel&>(*GetModel());
}

void ResectionSetEditorTabbedController::OnInitController()
{
    if (!VERIFY(dynamic_cast<ResectionModel*>(GetModel()) != nullptr)) {
        return;
    }
    GetResectionModel().LoadOrCreateSet();
    const auto set = GetResectionModel().GetResectionSet();
    // Noted before any editing, as Store compares it with the setting at the end.
    m_bScaleBefore = set != nullptr && set->GetCalcScale();
    // The reflector is read after this configuration is active, since switching may change which
    // one is in use.
    if (TBL::STP::SetupHelperC::ActivateSetupMeasConfig()) {
        TakeReflector();
    }
    SetTitle(StringC(AT_AppId, T_FWT_RESECTION_CONFIG));
    const auto add = [this]<class PageT>(PageT* page, int title) {
        page->SetPositionSet(GetResectionModel().GetSet());
        VERIFY(AddPage(page, StringC(AT_AppId, title)));
    };
    add(new ResectionSetEditGeneralDialog, TT_FWT_SET_GENERAL);
    add(new ResectionSetEditQualityDialog, TT_FWT_RESECTION_QUALITY);
    SetKey(F4, StringC(0, HT_StoreAndSetUp));
    m_setObserver.Attach(TPI::Sensor()->GetConfigSubject());
    PositionSetEditorTabbedController::OnInitController();
}

/// New points get the reflector that is in use.
void ResectionSetEditorTabbedController::TakeReflector()
{
    TPI::ReflectorConfigC reflectors;
    const auto set = GetResectionModel().GetResectionSet();
    if (set != nullptr && reflectors.Get()) {
        set->SetDefaultReflector(reflectors.GetCurrentName());
    }
}

void ResectionSetEditorTabbedController::OnControllerClosed(int exitCode)
{
    m_setObserver.Detach();
    TBL::STP::SetupHelperC::ActivateSurveyConfig();
    // After a successful Store the record is no proposal any more, so this removes just a set
    // nobody accepted.
    GetResectionModel().DropProposal();
    PositionSetEditorTabbedController::OnControllerClosed(exitCode);
}

// Returns false with the editor still open when inputs are refused, points are too few or the
// model fails. The settings become the defaults for later jobs only after the set itself is
// stored.
bool ResectionSetEditorTabbedController::Store()
{
    const auto set = GetResectionModel().GetResectionSet();
    if (set == nullptr || !TakeInputs()) {
        return false;
    }
    // With two points and a least number of 3 the set is refused and the page with the points is
    // shown.
    if (set->GetCollection()->Count() < set->GetMinReflectors()) {
        constexpr unsigned number = 8010;
        GUI::Tell(number, GUI::FormatText(AT_AppId, M_FWT_ERR_RESECTION_CFG_MIN_POINTS, set->GetMinReflectors()),
                  GUI::MessageDialogC::MT_Error);
        ShowPoints();
        return false;
    }
    if (GetResectionModel().AcceptSet() != PositionSetModel::E_OK) {
        GUI::ShowHostMessage(HT_CheckInput, {set->GetName()});
        return false;
    }
    GetResectionModel().StoreAsConfiguredSettings(set);
    if (m_bScaleBefore && !set->GetCalcScale()) {
        OfferNoScale();
    }
    return true;
}

/// The last one that was computed would falsify each distance from now on, and no setup would correct it.
void ResectionSetEditorTabbedController::OfferNoScale() const
{
    constexpr unsigned number = 8025;
    // The message gives one decimal, so anything smaller would read as 0.0 and is not worth a
    // question; -51.0 is asked about.
    constexpr double shown = 0.05;  // ppm
    TPI::CorrectionC correction = TPI::Sensor()->GetCorrection();
    const StringC scale = GUI::FormatNumber(correction.GetPpm(), 1);
    if (std::abs(correction.GetPpm()) < shown ||
        !GUI::Ask(number, GUI::FormatText(AT_AppId, M_FWT_SCALE_STAYS, scale))) {
        return;
    }
    correction.SetPpm(0.0F);
    // Takes effect even if there is no job to record it in.
    correction.PutInForce();
    if (ODM::DbDatabaseC* const job = ABL::GetMeasurementJob(); job != nullptr) {  // its card may be out by now
        ODM::StoreWhole(job, [&] { ODM::DbOPTCorrectionC::Create(job, correction); });
    }
}

void ResectionSetEditorTabbedController::OnF1Pressed()
{
    if (Store()) {
        VERIFY(Close(EC_RESECTION_STORE));
    }
}

void ResectionSetEditorTabbedController::OnF4Pressed()
{
    if (Store()) {
        VERIFY(Close(EC_RESECTION_SETUP));
    }
}

}  // namespace FWT
