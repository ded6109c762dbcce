/*
 * Shows the office program's point and axis on the map of the measurement job and sends back the
 * point that the user selects. A command event either selects the point named in the model or
 * limits the selection to points; the selection observer then takes up what was chosen. Both ways
 * share m_strPointToShow, and m_bPointWanted decides whether a selection is an answer to the
 * office program.
 */
#include "QRT_MapView.h"

#include "ABLEx_GsvTool.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_JobHelperRef.h"
#include "ABL_SystemState.h"
#include "GSV_AppDataManager.h"
#include "GSV_Selection.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "QRT_Communicator.h"
#include "QRT_DbHelper.h"
#include "QRT_DriverTas.h"
#include "QRT_Model.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"
#include "SDI_Position.h"

namespace QRT {

MapViewCtrlC::MapViewCtrlC(QuarrantModelC& model) : m_model(model)
{
    SetJob(ABL::JobHelperRefC());
    OfferViewType(GSV::VT_Navigation);
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        OfferViewType(GSV::VT_Camera);
    }
    constexpr unsigned allGroups = 4095;
    ABLEx::GsvTool(this).AddStandardItems(allGroups);
    m_selectionObserver.Attach(GetSelection()->GetSubject());
}

bool MapViewCtrlC::SelectJvqPoint(const StringC& pointId)
{
    // Id 0 means no point, so an empty name skips the search and ends like an unknown one.
    const unsigned id = pointId.IsEmpty() ? 0 : DbHelperC(m_model).GetPointObjectId(pointId);
    if (id == 0) {
        return false;
    }
    GetSelection()->Select({ABL::GetMeasurementJob(), GSV::OT_Point, id});
    constexpr double radius = 20.0;  // metres
    // Without a position the point still stays selected and the result is true; only the map isn't
    // moved.
    if (const auto position = DbHelperC(m_model).GetGridPosition(pointId)) {
        ShowPlace(position->GetCoordinates(), radius);
    }
    return true;
}

void MapViewCtrlC::HandleCommandEvent(int event)
{
    if (event == DriverTasC::TE_AxisChanged) {
        RefreshAxisOverlay();
    } else if (event == DriverTasC::TE_ShowPoint || event == DriverTasC::TE_ChoosePoint) {
        GetSelection()->Clear();
        GetSelection()->SetMultiSelectionMode(false);
        if (event == DriverTasC::TE_ChoosePoint) {
            GetSelection()->SetSelectableTypes({GSV::OT_Point});
            GUI::ShowInfoText(StringC(APP_ID, I_QRT_SELECT_POINT_IN_MAP));
        } else if (SelectJvqPoint(m_model.m_strPointToShow)) {
            GUI::ShowInfoText(GUI::FormatText(APP_ID, I_QRT_POINT_SELECTED, m_model.m_strPointToShow));
        } else {
            GUI::ShowInfoText(GUI::FormatText(APP_ID, I_QRT_POINT_UNKNOWN, m_model.m_strPointToShow));
        }
        UtilsC::ShowFieldApplication(m_model);
    }
}

void MapViewCtrlC::OnSelectionChanged(int type)
{
    if (type != GSV::OT_Point || GetSelection()->GetItemCount() == 0) {
        return;
    }
    m_model.m_strPointToShow = GetSelection()->GetItem(0).GetName();
    // Reading m_bPointWanted also takes it back, so one request gets one answer. An empty name
    // ends the test first and leaves the request open.
    if (m_model.m_strPointToShow.IsEmpty() || !std::exchange(m_model.m_bPointWanted, false)) {
        return;
    }
    GetSelection()->SetMultiSelectionMode(true);
    GetSelection()->SetSelectableTypes({GSV::OT_Point, GSV::OT_Line, GSV::OT_Area});
    DriverTasC& office = m_model.GetCommunicator().GetDriverTas();
    office.NotifyPointSelected(m_model.m_strPointToShow);
    office.MaximizeQuarrant();
}

void MapViewCtrlC::RefreshAxisOverlay()
{
    // The old item goes first and m_iAxis falls back to -1, so after an emptied axis the next call
    // has nothing to remove twice.
    if (m_iAxis >= 0) {
        GetAppDataManager()->RemoveAppData(std::exchange(m_iAxis, -1));
    }
    if (!m_model.m_axis.IsEmpty()) {
        m_iAxis = GetAppDataManager()->AddSegment(m_model.m_axis, GSV::LS_Solid, "red", m_model.m_strAxis);
    }
}

}  // namespace QRT
