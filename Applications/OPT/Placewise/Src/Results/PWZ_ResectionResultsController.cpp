/*
 * Shows the computed station on the pages of a results screen and, on F1, stores it in the job and
 * makes it the setup of the instrument. Before that, and at each change of page, FollowKnownPoints
 * lets the model react to known points that were altered meanwhile. m_bStored separates storing
 * from activating, so that a failed activation can be repeated alone. It falls back to false as
 * soon as an observed item of the model changes.
 */
#include "PWZ_ResectionResultsController.h"

#include "ABL_AppSystemInfo.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FMT_PointLog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbTechnicalPoint.h"
#include "PWZ_AppModel.h"
#include "PWZ_ResectionMapController.h"
#include "PWZ_Texts.h"

namespace PWZ {
namespace {

using Dialog = GUI::MessageDialogC;

constexpr unsigned RESULT_MESSAGE = 8004;

/// A line for each id that was taken; the first is that of the station.
StringC DescribeChanges(const std::vector<StringC>& wanted, const std::vector<StringC>& stored)
{
    // Both lists come from GetPointIds, before and after storing, and so match by index. Wanted
    // S1, P1, P2 and stored S2, P1, P3 give two lines, the first with the station's text. Each
    // line begins with a break because the whole is appended to a message.
    StringC text;
    for (std::size_t i = 0; i < wanted.size(); ++i) {
        if (stored[i] != wanted[i]) {
            const int token = i == 0 ? M_PWZ_STATION_EXISTS : M_PWZ_OTHER_ID;
            text += StringC("\n") + GUI::FormatText(APP_ID, token, wanted[i], stored[i]);
        }
    }
    return text;
}

}  // namespace

bool ResectionResultsController::SetModel(GUI::ModelC* model)
{
    return VERIFY(dynamic_cast<AppModel*>(model) != nullptr) && ResultsScreen::SetModel(model);
}

AppModel* ResectionResultsController::GetAppModel() const
{
    return static_cast<AppModel*>(GetModel());
}

void ResectionResultsController::OnInitController()
{
    ResultsScreen::OnInitController();
    auto* const map = new ResectionMapController(ResectionMapController::MM_Results);
    VERIFY(map->SetModel(GetAppModel()));
    VERIFY(AddPage(map, StringC(0, HT_MapPage)));
    SetKey(F5, StringC(0, HT_MoreTargets));
    SetKey(SHIFT_F2, StringC());
    // A change to one of these means that what was stored no longer agrees with the model, so the
    // observer clears m_bStored and the next F1 stores again.
    for (const int item : {AppModel::MI_Easting,  // set by each computation
                           AppModel::MI_ApplyComputedHeight, AppModel::MI_ApplyComputedScale, AppModel::MI_PointCode}) {
        m_newResultObserver.Attach(GetAppModel()->GetItemSubject(item));
    }
}

/// The map offers to correct and to delete them. False when none has changed.
bool ResectionResultsController::FollowKnownPoints()
{
    // Once stored, a result is no longer compared with the known points; the model is not even
    // asked.
    if (m_bStored || !GetAppModel()->FollowKnownPoints()) {
        return false;
    }
    GUI::ShowInfoText(StringC(APP_ID, I_PWZ_COMPUTED_ANEW));
    return true;
}

void ResectionResultsController::OnTabChange(int entered, int left)
{
    FollowKnownPoints();
    ResultsScreen::OnTabChange(entered, left);
}

void ResectionResultsController::OnF1Pressed()
{
    AppModel& model = *GetAppModel();
    if (FollowKnownPoints()) {
        SetActivePage(0);  // nobody has seen this station yet
        return;
    }
    if (!ConfirmMissingHeight()) {
        return;
    }
    // Skipped if an earlier F1 stored the station but could not activate it; the points are then
    // not stored a second time.
    if (!m_bStored) {
        model.PrepareComputedSetup();
        // The ids have to be read after the setup is prepared and before Store, which may replace
        // those already taken.
        const std::vector<StringC> wanted = GetPointIds();
        m_bStored = model.Store();
        if (!m_bStored) {
            GUI::Tell(RESULT_MESSAGE, StringC(APP_ID, M_PWZ_NOT_STORED), Dialog::MT_Error);
            return;
        }
        m_strOtherIds = DescribeChanges(wanted, GetPointIds());
        model.KeepImages();
        LogPoints();
    }
    // On failure the screen stays open and m_bStored stays true, so F1 tries only the activation
    // again.
    if (!model.ActivateComputedSetup()) {
        GUI::Tell(RESULT_MESSAGE, GUI::FormatText(APP_ID, M_PWZ_NOT_ACTIVATED, StringC(0, HT_KeySet)),
                  Dialog::MT_Error);
        return;
    }
    // m_strOtherIds is a member because storing and this message can belong to different presses
    // of F1.
    GUI::Tell(RESULT_MESSAGE,
              StringC(0, model.GetApplyComputedHeight() ? L_STP_E_N_HT_ORI_TOK : L_STP_E_N_ORI_TOK) + m_strOtherIds,
              Dialog::MT_Information);
    Close(EC_KEY_CONT);
}

std::vector<StringC> ResectionResultsController::GetPointIds() const
{
    const Resection& resection = *GetAppModel()->GetResection();
    // The station must come first: DescribeChanges picks its text by index 0.
    std::vector<StringC> ids = {resection.GetSetupComputed().GetStationId()};
    for (const auto& target : resection.Targets()->GetAll()) {
        ids.push_back(target->GetPointId());
    }
    return ids;
}

void ResectionResultsController::LogPoints() const
{
    const Resection& resection = *GetAppModel()->GetResection();
    // The station's point is looked up in the job, so this works only after Store.
    std::vector points = {ODM::DbTechnicalPointC::Find(
        ABL::GetMeasurementJob(), resection.GetSetupComputed().GetStationId(), SDI::PositionC::CCF_Reference)};
    for (const auto& target : resection.Targets()->GetAll()) {
        points.push_back(target->GetTechPointComputed());
    }
    StringC error;
    // A failed log is reported but holds nothing up; OnF1Pressed goes on to activate the station.
    if (!FMT::AddToLog(*GetAppModel()->GetConfigModel(), points, error)) {
        GUI::Tell(RESULT_MESSAGE, error);
    }
}

void ResectionResultsController::OnF5Pressed()
{
    // The application answers this exit code by removing the screen and returning to the survey.
    Close(EC_KEY_ESC);
}

}  // namespace PWZ
