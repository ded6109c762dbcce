#include "GRD_ColumnCentreMeasController.h"

#include "ABLEx_GsvTool.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointUse.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GRD_AppDbResults.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_DataManagementColumn.h"
#include "GRD_Texts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "TBL_MeasResults.h"
#include "TBL_SurveyModel.h"

#include <algorithm>

namespace GRD {
namespace {

constexpr double SAME_PLACE = 0.04;  // two corners of a slender post are 50 mm apart, and a column is moved by less

const DbPointCollection& GetPoints(const Column& column)
{
    return column.GetType() == Column::MT_Flanges ? *column.GetFlanges() : *column.GetCorners();
}

/// What is strange about where the points of a column lie; 0 when nothing is.
int FindDoubt(const Column& column)
{
    constexpr double widest = 2.0;
    const std::vector<Point> places = GetPoints(column).GetPoints();
    for (auto one = places.begin(); one != places.end(); ++one) {
        for (auto other = places.begin(); other != one; ++other) {
            const double distance = one->Distance2DTo(*other);
            if (distance > widest) {  // one belongs to the next column
                return M_GRD_FAR_APART;
            }
            if (distance < SAME_PLACE) {  // measured twice, or before and after the column was moved
                return M_GRD_SAME_PLACE;
            }
        }
    }
    return 0;
}

/// The page with the point id: the first one that is not the map.
GUI::StandardDialogC* FindMeasPage(const GUI::TabbedDialogC& dialog)
{
    for (int page = 0; page < dialog.GetPageCount(); ++page) {
        if (auto* const found = dynamic_cast<GUI::StandardDialogC*>(dialog.GetPage(page))) {
            return found;
        }
    }
    return nullptr;
}

}  // namespace

ColumnCentreMeasController::ColumnCentreMeasController(ColumnPtrT column) : m_spColumn(std::move(column)) {}

bool ColumnCentreMeasController::IsComplete() const
{
    return m_spColumn->GetPointCount() >= (m_spColumn->GetType() == Column::MT_Flanges ? 2 : 4);
}

// The screen.

void ColumnCentreMeasController::OnInitController()
{
    const Column::MeasureType type = m_spColumn->GetType();
    if (!VERIFY(type == Column::MT_Flanges || type == Column::MT_Corners)) {
        return;
    }
    SetTitle(StringC(AT_AppId, type == Column::MT_Flanges ? T_GRD_MEAS_COLUMN_FLANGE : T_GRD_MEAS_COLUMN_CORNER));
    MeasScreen::OnInitController();
    GetTabbedDialog()->SetText(StringC(AT_AppId, type == Column::MT_Flanges ? H_GRD_MEAS_FLANGES : H_GRD_MEAS_CORNERS));
    SetResultsApplication();  // a column can be finished without a new point
}

void ColumnCentreMeasController::InitGsv()
{
    enum CommandT { CMD_DeleteCorner = 56002, CMD_DeleteFlange = 56003 };
    MeasScreen::InitGsv();
    ABLEx::GsvTool menu(GetGsv());
    menu.AddSeparator();
    menu.AddPlainItem(new DeleteCommand(*this, Column::MT_Corners), StringC(AT_AppId, CM_GRD_DELETE_CORNER),
                      CMD_DeleteCorner);
    menu.AddPlainItem(new DeleteCommand(*this, Column::MT_Flanges), StringC(AT_AppId, CM_GRD_DELETE_FLANGE),
                      CMD_DeleteFlange);
}

void ColumnCentreMeasController::SetResultsApplication()
{
    NameResults(m_spColumn->GetType() == Column::MT_Flanges ? "GirderonColCalcCenterFlanges"
                                                            : "GirderonColCalcCenterCorners");
}

void ColumnCentreMeasController::OnControllerActivated()
{
    if (!IsReturning() && !m_spColumn->IsEmpty()) {
        UpdatePreview();
        GetGsvCanvas().ZoomToColumn(m_spColumn);
        if (m_spColumn->GetPointCount() > 0) {
            GUI::ShowInfoText(StringC(AT_AppId, IsComplete() ? I_GRD_COLUMN_COMPLETE : I_GRD_COLUMN_MOVED));
        }
    }
    MeasScreen::OnControllerActivated();
}

/// The page is made anew when the user puts together other lines, so the counter may be gone.
void ColumnCentreMeasController::UpdateCounter()
{
    GUI::ComboLineCtrlC* counter = GetComboLine(CT_Counter);
    if (counter == nullptr) {
        GUI::StandardDialogC* const page = FindMeasPage(*GetTabbedDialog());
        GUI::CtrlC* const pointId = page != nullptr ? page->GetCtrl(HT_PointId) : nullptr;
        GUI::CtrlC* const next = pointId != nullptr ? page->GetNextCtrl(pointId) : nullptr;
        if (next == nullptr) {
            return;
        }
        counter = new GUI::ComboLineCtrlC(CT_Counter, StringC(AT_AppId, P_GRD_CORNERS_COUNT), GUI::IC_Int);
        counter->SetCtrlState(GUI::CS_ReadOnly);
        VERIFY(page->InsertBeforeCtrl(next, counter));
    }
    counter->SetValue(m_spColumn->GetPointCount());
}

void ColumnCentreMeasController::UpdateDisplay(int state)
{
    MeasScreen::UpdateDisplay(state);
    UpdateCounter();
    if (IsComplete()) {
        for (const int key : {F1, F2, F3}) {
            RemoveKey(key);
        }
    }
    if (m_spColumn->GetPointCount() > 0) {
        constexpr int finish = 4709;
        SetKey(F5, StringC(0, finish));
    } else {
        RemoveKey(F5);
    }
    RefreshKeys();
}

// A removed key still reaches its handler.

void ColumnCentreMeasController::OnF1Pressed()
{
    if (!IsComplete()) {
        MeasScreen::OnF1Pressed();
    }
}

void ColumnCentreMeasController::OnF2Pressed()
{
    if (!IsComplete()) {
        MeasScreen::OnF2Pressed();
    }
}

void ColumnCentreMeasController::OnF3Pressed()
{
    if (!IsComplete()) {
        MeasScreen::OnF3Pressed();
    }
}

// Corners and flanges.

void ColumnCentreMeasController::OnMeasurementEvent(int event, int state)
{
    if (event == TBL::ME_Completed && !IsComplete()) {
        UpdatePreview(Point(GetSurveyModel()->GetCurrentPosition().GetCoordinates()));
    } else if (event == TBL::ME_Started || event == TBL::ME_Failed) {
        UpdatePreview();  // without the distance before, which nobody has stored
    }
    MeasScreen::OnMeasurementEvent(event, state);
}

void ColumnCentreMeasController::StopMeasurement()
{
    MeasScreen::StopMeasurement();
    UpdatePreview();
}

/// The column with the point that is being measured, if any; else as it is stored.
void ColumnCentreMeasController::UpdatePreview(const Point& measured)
{
    GetGsvCanvas().RemoveColumn(m_spColumn);
    GetGsvCanvas().ClearResults();
    bool isComputed = false;
    if (!measured.IsEmpty() && m_spColumn->GetType() == Column::MT_Flanges) {
        isComputed = m_spColumn->Calculate(measured);
    } else if (!measured.IsEmpty()) {
        std::vector<Point> corners = m_spColumn->GetCorners()->GetPoints();
        corners.push_back(measured);
        isComputed = m_spColumn->Calculate(corners);
    }
    if (!isComputed) {
        m_spColumn->Calculate();
    }
    if (!m_spColumn->GetCenter().IsEmpty()) {
        GetGsvCanvas().DrawColumn(m_spColumn, GsvCanvas::ColumnSide);
        GetGsvCanvas().DrawResultCenter(m_spColumn, StringC(AT_AppId, V_GRD_NEW_CENTER));
    }
}

/// There is one more or less.
void ColumnCentreMeasController::TakePoints()
{
    m_spColumn->SetCenterDesign(GetAppModel()->FindDesignPoint(*m_spColumn));
    UpdatePreview();
    UpdateDisplay(GetMeasState());
}

bool ColumnCentreMeasController::Store()
{
    // The same point once more is a correction, not another corner.
    const auto& points = GetPoints(*m_spColumn).GetDbPoints();
    const auto find = [&points](const StringC& id) {
        return std::ranges::find(points, id, [](const auto& point) { return point->GetName(); });
    };
    GetMeasResults()->SetAveraging(find(GetSurveyModel()->GetPointId()) == points.end());
    if (IsComplete() || !StorePoint([](const ODM::DbTechnicalPointRefC&) { return true; })) {
        return false;
    }
    const ODM::DbTechnicalPointRefC stored = GetMeasResults()->GetStoredPoint();
    const auto former = find(stored->GetName());
    if (former != points.end()) {
        DeletePoint(former->GetUniqueId());
    }
    m_spColumn->Add(stored);
    m_ownPoints.insert(stored.GetUniqueId());
    if (IsComplete() && IsMeasuring()) {
        StopMeasurement();  // tracking would go on
    }
    TakePoints();
    return true;
}

bool ColumnCentreMeasController::DeletePoint(unsigned id)
{
    const ODM::DbTechnicalPointRefC point = m_spColumn->Remove(id);
    if (!VERIFY(!point.IsNull())) {
        return false;
    }
    if (ABL::DBCommonFunctionsC::DeletePoint(point.GetDatabase(), point) != ABL::OD_DeleteSuccess) {
        m_spColumn->Add(point);
        return false;
    }
    m_bLostPoint |= m_ownPoints.erase(id) == 0;
    TakePoints();
    return true;
}

bool ColumnCentreMeasController::ConfirmClose(bool leaving)
{
    if (!MeasScreen::ConfirmClose(leaving)) {
        return false;
    }
    if (leaving && !m_ownPoints.empty()) {
        const unsigned id = *m_ownPoints.rbegin();
        const ODM::DbTechnicalPointRefC last =
            *std::ranges::find(GetPoints(*m_spColumn).GetDbPoints(), id, &ODM::DbTechnicalPointRefC::GetUniqueId);
        const StringC name = last->GetName();
        if (!ABL::ConfirmDeletePoint(last)) {
            return false;
        }
        if (!DeletePoint(id)) {
            return true;  // its card is out, as the user was told: he needs another job, and that is chosen elsewhere
        }
        GetSurveyModel()->StepBackPointId();
        GUI::ShowInfoText(GUI::FormatText(AT_AppId, I_GRD_POINT_DELETED, name));
        return false;
    }
    if (!m_spColumn->IsEmpty() && m_spColumn->GetPointCount() == 0) {
        m_spColumn->SetType(Column::MT_Single);  // its corners are deleted, the stored centre is not
    }
    // Without a point that was measured and not stored. What has to be asked counts only for who finishes the column.
    const bool isCertain = m_spColumn->Calculate() && !m_spColumn->IsAssumed();
    if (m_bLostPoint && m_spColumn->GetPointCount() > 1 && isCertain) {
        StoreCentre();
    } else {
        m_spColumn->CalculateOrKeep();
        if (m_bLostPoint) {
            GetAppModel()->TellColumns();  // a list of points may have the lost one
        }
    }
    return true;
}

// The centre.

void ColumnCentreMeasController::OnF5Pressed()
{
    if (m_spColumn->GetPointCount() == 0) {
        return;
    }
    if (IsMeasuring()) {
        StopMeasurement();
    }
    m_spColumn->Calculate();
    // Those of a stored column are as they are.
    const bool isStationMissing = std::ranges::any_of(GetPoints(*m_spColumn).GetDbPoints(), [this](const auto& point) {
        return m_ownPoints.contains(point.GetUniqueId()) && GetPlace(point).IsEmpty();
    });
    if (isStationMissing || m_spColumn->GetCenter().IsEmpty()) {
        const int reason = isStationMissing ? M_GRD_ERR_NO_STATION : M_GRD_ERR_NO_CENTRE;
        GUI::Tell(static_cast<unsigned>(reason), StringC(AT_AppId, reason));
    } else if (ConfirmCentre()) {
        m_spColumn->IsEmpty() ? OpenNewColumn() : StoreCentreAndEdit();
    }
}

/// Few points are enough for who knows what they are.
bool ColumnCentreMeasController::ConfirmCentre() const
{
    const auto confirm = [](int question) {
        return GUI::Ask(static_cast<unsigned>(question), StringC(AT_AppId, question));
    };
    if (const int doubt = FindDoubt(*m_spColumn); doubt != 0 && !confirm(doubt)) {
        return false;
    }
    const bool isOnePoint = m_spColumn->GetCornersCalculated().empty();  // also one that was measured twice
    if (!isOnePoint && !m_spColumn->IsAssumed()) {
        return true;
    }
    return confirm(isOnePoint                                          ? M_GRD_ONE_POINT
                   : m_spColumn->GetSubType() == Column::MST_Corners2F ? M_GRD_TWO_OF_FACE
                                                                       : M_GRD_TWO_OPPOSITE);
}

void ColumnCentreMeasController::OpenNewColumn()
{
    auto naming = std::make_unique<ColumnNewController>(m_spColumn, GetMeasResults()->GetApplication());
    Open(CTL_New, std::move(naming));
}

bool ColumnCentreMeasController::StoreCentre()
{
    const bool isStored = AppDbResults().StoreCentre(GetMeasResults()->GetApplication(), *m_spColumn);
    if (isStored) {
        m_ownPoints.clear();  // the stored column stands on them by now
        m_bLostPoint = false;
        GetAppModel()->AddMeasuredColumn(m_spColumn);
    }
    return isStored;
}

void ColumnCentreMeasController::StoreCentreAndEdit()
{
    if (!StoreCentre()) {
        return;
    }
    const ODM::DbTechnicalPointRefC center = m_spColumn->GetCenterMeasured();
    constexpr int theseIds = 6;
    const unsigned ids[] = {center.GetUniqueId(), 0};
    auto* const model = new ABL::DataManagementModelC(center.GetDatabase());
    model->SetList(new ABL::PointListIteratorC(center.GetDatabase(), ABL::FilterSettingC(theseIds, ids)));
    auto editor = std::make_unique<ColumnEditController>(model, m_spColumn);
    Open(CTL_Edit, std::move(editor));
}

void ColumnCentreMeasController::OnActiveControllerClosed(int id, int exitCode)
{
    MeasScreen::OnActiveControllerClosed(id, exitCode);
    if ((id != CTL_New && id != CTL_Edit) || exitCode == EC_KEY_ESC) {
        return;
    }
    if (exitCode == EC_KEY_CONT) {
        m_spColumn->SetName(m_spColumn->GetCenterMeasured()->GetName());
        m_ownPoints.clear();
        GetAppModel()->AddMeasuredColumn(m_spColumn);
    }
    Close(exitCode);
}

// The map's menu.

/// A finger takes the corner of another storey as easily, or the mean of a point that was measured before.
ODM::DbTechnicalPointRefC DeleteCommand::FindPoint() const
{
    const GSV::SelectionC* const selection = GetSelection();
    if (selection == nullptr || selection->GetCount(GSV::OT_Point) == 0) {
        return {};
    }
    const Point tapped = GetPlace(selection->GetItem(GSV::OT_Point, 0).GetPointRef());
    double nearest = SAME_PLACE;
    ODM::DbTechnicalPointRefC found;
    for (const auto& point : GetPoints(*m_controller.GetColumn()).GetDbPoints()) {
        if (const double distance = GetPlace(point).Distance2DTo(tapped); distance < nearest) {
            nearest = distance;
            found = point;
        }
    }
    return found;
}

bool DeleteCommand::CanExecute() const
{
    return m_controller.GetColumn()->GetType() == m_eType && !FindPoint().IsNull();
}

bool DeleteCommand::Execute()
{
    const ODM::DbTechnicalPointRefC point = FindPoint();
    return VERIFY(!point.IsNull()) && ABL::ConfirmDeletePoint(point) && m_controller.DeletePoint(point.GetUniqueId());
}

}  // namespace GRD
