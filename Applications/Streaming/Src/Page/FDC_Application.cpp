/*
 * Runs the point survey with an additional page of its own. OnInitApplication sets up the
 * measuring controller, gives its survey model to a FeedcastModelC, adds the settings and inserts
 * the page. Prism search and telescope positioning run as temporary controllers;
 * OnActiveControllerClosed receives their exit codes and lets Tell pass the results on through the
 * model's subject. A change of the instrument ends the application.
 */
#include "FDC_Application.h"

#include "ABL_ApplicationCommandFactory.h"
#include "ABL_CreateController.h"
#include "ABL_DefaultExecuteTester.h"
#include "ABL_RunApplication.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Export.h"
#include "API_HostTexts.h"
#include "FDC_ConfigGui.h"
#include "FDC_FeedcastGUI.h"
#include "FDC_Model.h"
#include "FDC_Texts.h"
#include "GUI_Dialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_Resource.h"
#include "GUI_TabbedDialog.h"
#include "TBL_TelescopeControllers.h"

extern "C" VELLOR_EXPORT int Start15040(int a, int b)
{
    return ABL::RunApplication(new FDC::FeedcastApplicationC, new ABL::DefaultExecuteTesterC, FDC::AT_Feedcast, a, b);
}

namespace FDC {
namespace {

constexpr int CLOSED = -1;

ABL::ApplicationCommandFactoryC<FeedcastApplicationC, AT_Feedcast, 0, 0, 0, AT_Feedcast, ABL::DefaultExecuteTesterC>
    command;

}  // namespace

FeedcastApplicationC::FeedcastApplicationC()
    : ApplicationC(AT_Feedcast), m_sensorObserver([this](int, int) { OnInstrumentChanged(); })
{
    // From here on any notification of this subject counts as a change of the instrument; the
    // lambda ignores the values.
    m_sensorObserver.Attach(ABL_SystemState()->GetSubject());
}

void FeedcastApplicationC::OnInitApplication()
{
    std::unique_ptr<GUI::ControllerC> measuring(ABL::CreateController(ABL::HS_PointSurvey));
    if (!VERIFY(measuring != nullptr)) {
        return;
    }
    measuring->SetApplication(this);
    // Taken before the move, which hands the controller to the application.
    GUI::ControllerC* const shown = measuring.get();
    if (!VERIFY(AddController(CTL_OptMeasController, std::move(measuring)))) {
        return;
    }
    VERIFY(SetActiveController(CTL_OptMeasController, false));
    shown->OnControllerActivated();  // makes its pages
    auto* survey = dynamic_cast<TBL::SurveyModelC*>(shown->GetModel());
    if (!VERIFY(survey != nullptr)) {
        return;
    }
    auto* model = new FeedcastModelC(survey);
    // Tell gets this model back from GetModel and relies on its being a FeedcastModelC.
    SetModel(model);
    auto settings = std::make_unique<FDCConfigControllerC>(new FDCConfigModelC(model->GetConfig()));
    settings->SetApplication(this);
    VERIFY(AddController(CTL_Config, std::move(settings)));
    // Needs the tabs, which exist only after the activation above.
    AddPage(model);
}

void FeedcastApplicationC::AddPage(FeedcastModelC* model)
{
    constexpr int secondPage = 2;

    GUI::ControllerC* const measuring = GetController(CTL_OptMeasController);
    auto* const tabs = dynamic_cast<GUI::TabbedDialogC*>(measuring->GetActiveDialog());
    if (tabs == nullptr) {
        return;
    }
    // Right behind page 2, wherever that one stands.
    const int index = tabs->FindPage(secondPage) + 1;
    auto page = std::make_unique<FeedcastDlgC>(model, measuring, this);
    const StringC icon = GUI::GetAppResourceUrl(AT_Feedcast, "TabIcons/streamStart_$SCALEFACTOR$.png");
    if (VERIFY(tabs->InsertPage(index, page.get(), Text(TT_FDC_PAGE), icon))) {
        // Once inserted, the page belongs to the tabs; after a failure the unique_ptr still
        // deletes it.
        page.release();
        tabs->SetActivePage(index);
    }
}

bool FeedcastApplicationC::IsPageInFront() const
{
    GUI::ControllerC* const measuring = GetController(CTL_OptMeasController);
    const auto* const tabs =
        measuring != nullptr ? dynamic_cast<GUI::TabbedDialogC*>(measuring->GetActiveDialog()) : nullptr;
    return tabs != nullptr && tabs->GetActivePage() == tabs->FindPage(FeedcastDlgC::PAGE_ID);
}

void FeedcastApplicationC::OpenSettings()
{
    VERIFY(SetActiveController(CTL_Config, true));
}

bool FeedcastApplicationC::StartPrismSearch(int searchKind)
{
    // One search at a time: OnActiveControllerClosed removes a closed one, which clears the way
    // for the next. The outcome comes later, as NT_SearchClosed.
    if (GetController(CTL_PrismSearch) != nullptr) {
        return false;
    }
    auto search = std::make_unique<TBL::PrismSearchControllerC>(searchKind, 0, 1);
    search->AddDialog(1, new GUI::DialogC(StringC(0, HT_PrismSearch)), true);  // the surveyor sees why it turns
    return Open(CTL_PrismSearch, std::move(search));
}

bool FeedcastApplicationC::StartTelescopePositioning(double hz, double v)
{
    // Refused while another one runs, as with the search; the outcome comes as NT_PositClosed.
    if (GetController(CTL_PositTelescope) != nullptr) {
        return false;
    }
    auto turn = std::make_unique<TBL::PositTelescopeControllerC>();
    turn->SetTarget(hz, v);
    return Open(CTL_PositTelescope, std::move(turn));
}

void FeedcastApplicationC::Tell(int code, int value) const
{
    // There is no model before OnInitApplication has set it, nor when that gave up early; then
    // nobody is told.
    if (auto* model = static_cast<FeedcastModelC*>(GetModel())) {
        model->GetSubject()->Notify(code, value);
    }
}

void FeedcastApplicationC::OnActiveControllerClosed(int controllerId, int exitCode)
{
    // Any other exit code leaves new settings unannounced and makes a search or positioning report
    // its failure.
    const bool isDone = exitCode == EC_KEY_CONT;
    switch (controllerId) {
        case CTL_OptMeasController:
            Close(CLOSED);
            break;
        case CTL_Config:
            // This controller is not removed, unlike the two below, since OpenSettings activates
            // it again.
            if (isDone) {
                Tell(FeedcastModelC::NT_SettingsAccepted, 0);
            }
            break;
        case CTL_PrismSearch:
            // Removed before the model is told, so that a listener can start the next search at
            // once without being refused.
            RemoveController(controllerId);
            Tell(FeedcastModelC::NT_SearchClosed, isDone ? RC_Ok : RC_SearchFailed);
            break;
        case CTL_PositTelescope:
            RemoveController(controllerId);
            Tell(FeedcastModelC::NT_PositClosed, isDone ? RC_Ok : RC_PositFailed);
            break;
        default:
            break;
    }
}

void FeedcastApplicationC::OnInstrumentChanged()
{
    // Detached first, so that a further notification does not bring a second message and Close.
    m_sensorObserver.Detach();
    GUI::Tell(M_FDC_INSTRUMENT_CHANGED, Text(M_FDC_INSTRUMENT_CHANGED));
    Close(CLOSED);
}

}  // namespace FDC
