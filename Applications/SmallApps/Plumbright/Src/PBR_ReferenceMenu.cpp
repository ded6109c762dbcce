/*
 * Lets the surveyor choose the reference point: the station itself, a point of the measurement
 * job, or one of the data job or control data set. The menu is built first and the last choice is
 * put back into it, then events keep the point lines in step with the selected button. Confirming
 * leads to ApplyChoice, which checks the station and the point, hands the reference to the
 * application model, saves the choice and closes the menu.
 */
#include "PBR_ReferenceMenu.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_JobSpaceController.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CPI_Record.h"
#include "CVT_Converter.h"
#include "GUIEx_RadioButtonMenuDialog.h"
#include "GUI_ExitCode.h"
#include "GUI_Message.h"
#include "GUI_RadioButtonCtrl.h"
#include "ODM_DbError.h"
#include "PBR_Models.h"
#include "PBR_Tokens.h"
#include "TPI_InstrumentSetup.h"

namespace PBR {
namespace {

using ABL::AppSystemInfoC;

// The menu keeps its selected item under one number and ChoiceT is stored under the other. Both
// belong to the same application id, so the numbers must differ.
constexpr int ITEM_ARCHIVE = 3;
constexpr int CHOICE_ARCHIVE = 4;
constexpr unsigned CHOICE_VERSION = 1;
// These ids share the menu with the IT_ items and GetCtrl looks up both kinds, so no value may
// occur twice.
enum PointLineT { PL_MeasJob = 3, PL_DataJob = 5 };

struct ChoiceT {
    int m_iItem = 0;
    StringC m_strPointId;

    // Loading and storing go through the fields in this order, and the first failure ends the
    // visit. Records already stored have this layout, so a change to the fields needs a new
    // CHOICE_VERSION.
    template <class VisitT>
    bool Visit(VisitT visit)
    {
        return visit(m_iItem) && visit(m_strPointId);
    }
};

StringC Text(int token)
{
    return StringC(AT_AppId, token);
}

}  // namespace

void ReferenceMenuController::OnInitController()
{
    SetTitle(Text(T_PBR_POSITION_MENU));
    BuildMenu();
    LoadSelection();
    ControllerC::OnInitController();
}

void ReferenceMenuController::BuildMenu()
{
    AppSystemInfoC& jobs = *AppSystemInfoC::Instance();
    m_pMenu = new GUIEx::RadioButtonMenuDialog(false);
    m_pMenu->SetText(Text(L_PBR_DEFINE_POSITION));
    // Returns the line with its own type, so that each call can be assigned to a member of that
    // type.
    const auto addPoint = [this](auto* line, int id) {
        line->SetLabel(StringC("      ") + Text(P_PBR_POSITION_REFERENCEPT));
        m_pMenu->AddCtrl(line, id);
        return line;
    };
    m_pMenu->AddItem(Text(P_PBR_POSITION_CURRENT_SETUP), IT_Station);
    m_pMenu->AddItem(Text(P_PBR_POSITION_PT_MEASJOB), IT_MeasJobPoint);
    m_pMeasJobPoint = addPoint(new ABL::DataManagementPointCtrlC(ABL::GetMeasurementJob()), PL_MeasJob);
    // The control data set comes before the data job, and at most one of the two lines is made. If
    // there is neither, the menu has no IT_DataJobPoint item, and the code that reads those lines
    // for that item is not reached.
    if (jobs.IsControlDataSetUsed()) {
        m_pMenu->AddItem(Text(P_PBR_POSITION_PT_DATASETJOBS), IT_DataJobPoint);
        m_pControlPoint = addPoint(new ABL::CdatPointSelectionCtrlC, PL_DataJob);
    } else if (jobs.IsJobAvailable(AppSystemInfoC::JM_DataJob)) {
        m_pMenu->AddItem(Text(P_PBR_POSITION_PT_DATAJOB), IT_DataJobPoint);
        m_pDataJobPoint =
            addPoint(new ABL::DataManagementPointCtrlC(jobs.GetJobDatabase(AppSystemInfoC::JM_DataJob)), PL_DataJob);
    }
    for (const int item : {IT_Station, IT_MeasJobPoint, IT_DataJobPoint}) {
        // The item for the data job may be missing, so the button has to be tested before it is
        // observed.
        if (GUI::CtrlC* button = m_pMenu->GetCtrl(item)) {
            m_menuObserver.Attach(button->GetSubject());
        }
    }
    m_menuObserver.Attach(&m_pMenu->m_selectionSubject);
    m_pMenu->SetPersistence(ITEM_ARCHIVE, AT_AppId, true);
    if (!AddDialog(DLG_Menu, m_pMenu)) {
        // The dialog was not taken over, so it is still owned here. The null pointer tells
        // LoadSelection that there is no menu to fill.
        delete m_pMenu;
        m_pMenu = nullptr;
        return;
    }
    VERIFY(SetActiveDialog(DLG_Menu, IsActive()));
}

void ReferenceMenuController::OnMenuEvent(int event)
{
    if (event == GUIEx::RadioButtonMenuDialog::EV_Confirmed) {
        ApplyChoice();
    } else if (event == GUIEx::RadioButtonMenuDialog::EV_Activated || event == EV_Ticked || event == EV_Switched) {
        EnableItemControls();
    }
}

/// A point can be chosen only below the button that is on.
void ReferenceMenuController::EnableItemControls()
{
    const int selected = m_pMenu->GetSelectedItem();
    for (const auto& [line, item] : {std::pair(PL_MeasJob, IT_MeasJobPoint), std::pair(PL_DataJob, IT_DataJobPoint)}) {
        // A line that was not added gives null and is skipped, so the loop needs no knowledge of
        // which jobs are available.
        if (auto* ctrl = dynamic_cast<GUI::BaseCtrlC*>(m_pMenu->GetCtrl(line))) {
            ctrl->SetCtrlState(selected == item ? GUI::CS_ReadWrite : GUI::CS_Disabled);
        }
    }
}

StringC ReferenceMenuController::GetChosenPointId() const
{
    switch (m_pMenu->GetSelectedItem()) {
        case IT_MeasJobPoint:
            return m_pMeasJobPoint->GetPointId();
        case IT_DataJobPoint:
            // A control line, if there is one, stands in for the line of the data job; the same
            // choice is made when loading and applying.
            return m_pControlPoint != nullptr ? m_pControlPoint->GetPointId() : m_pDataJobPoint->GetPointId();
        default:
            return StringC();
    }
}

void ReferenceMenuController::LoadSelection()
{
    ChoiceT choice;
    // The pointer is tested first, since the menu may have been refused. With nothing stored, or
    // with an item that this menu does not offer, for example a data job that is no longer
    // available, the menu stays as it opened.
    if (m_pMenu == nullptr || !CPI::LoadRecord<CPI::SystemArchiveC>(AT_AppId, CHOICE_ARCHIVE, CHOICE_VERSION, choice) ||
        !m_pMenu->SelectItem(choice.m_iItem)) {
        return;
    }
    // The station has no point to look for and counts as found. For the other items the stored id
    // must exist in the job that is open now.
    const bool isThere = choice.m_iItem == IT_MeasJobPoint   ? m_pMeasJobPoint->SelectPoint(choice.m_strPointId)
                         : choice.m_iItem != IT_DataJobPoint ? true
                         : m_pControlPoint != nullptr        ? m_pControlPoint->SelectPoint(choice.m_strPointId)
                                                             : m_pDataJobPoint->SelectPoint(choice.m_strPointId);
    if (!isThere) {  // of another job; the line below shows the first point, which nobody has chosen
        m_pMenu->SelectItem(IT_Station);
    }
}

void ReferenceMenuController::SaveSelection() const
{
    const ChoiceT choice{m_pMenu->GetSelectedItem(), GetChosenPointId()};
    VERIFY(CPI::StoreRecord<CPI::SystemArchiveC>(AT_AppId, CHOICE_ARCHIVE, CHOICE_VERSION, choice));
}

// The returns that come before SetReference leave the former reference in the model and the menu
// open, so the surveyor can correct the choice. A database error is the exception: it closes the
// menu with EC_KEY_QUIT, which tells it apart from a confirmed choice.
void ReferenceMenuController::ApplyChoice()
{
    auto* model = dynamic_cast<AppModel*>(GetModel());
    VERIFY(model != nullptr);
    if (model == nullptr) {
        return;
    }
    TPI::InstrumentSetupC setup;
    if (!setup.Get()) {  // measurements would have no coordinates, whatever the reference point
        GUI::ShowInfoText(Text(M_PBR_NO_STATION));
        return;
    }
    const int item = m_pMenu->GetSelectedItem();
    if (item == IT_DataJobPoint && !ABL::ConfirmControlJob()) {
        return;
    }
    if (item == IT_Station) {
        model->SetReference(setup.GetStationId(), setup.GetStationPosition());
        // The station is not a database point, so -1 takes the place of a record id.
        model->SetReferenceKind(0, -1);
    } else {
        try {
            const ODM::DbTechnicalPointRefC point = item == IT_MeasJobPoint      ? m_pMeasJobPoint->GetSelectedPoint()
                                                    : m_pControlPoint != nullptr ? m_pControlPoint->GetSelectedPoint()
                                                                                 : m_pDataJobPoint->GetSelectedPoint();
            if (point.IsNull()) {
                GUI::ShowInfoText(StringC(0, HT_ChoosePoint));
                return;
            }
            SDI::PositionC position = ABL::GetPlace(point);
            CVT::ConverterC().Convert(position);  // a point of the receiver has latitude and longitude
            // Must follow the conversion, as the numbers are plane coordinates from there on. Two
            // dimensions are enough: a reference without height still gives the horizontal
            // deviation.
            if (position.GetNumOfDimensions() < 2) {
                GUI::ShowHostMessage(HT_NoPlanCoordinates);
                return;
            }
            model->SetReference(point->GetName(), position);
            // The kind is 0 for the measurement job and 1 for the data job or control data set.
            // SessionGuard saves it together with the record id.
            model->SetReferenceKind(item == IT_MeasJobPoint ? 0 : 1, static_cast<int>(point.GetUniqueId()));
        } catch (const CVT::ErrorC& error) {
            GUI::ShowHostMessage(CVT::ErrorC::GetMessageNumber(error.GetCode()));
            return;
        } catch (const ODM::DbErrorC& error) {
            ABL::ReportDbError(error);
            Close(EC_KEY_QUIT);
            return;
        }
    }
    // Reached when the reference has been set, so a refused choice is not offered again as the
    // last one.
    SaveSelection();
    Close(EC_KEY_CONT);
}

}  // namespace PBR
