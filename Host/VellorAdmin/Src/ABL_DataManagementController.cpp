#include "ABL_DataManagementController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_ApplicationManager.h"
#include "ABL_CommandRegistry.h"
#include "ABL_DMPointEditController.h"
#include "ABL_DMPointNewController.h"
#include "ABL_GridConverter.h"
#include "ABL_IfcFeed.h"
#include "ABL_PointListCtrl.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRow.h"
#include "ABL_PointUse.h"
#include "API_HostTexts.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_ComboBoxCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedDialog.h"
#include "GUI_TableDialog.h"
#include "ODM_DbDatabase.h"

#include <bit>

namespace ABL {

void DataManagementModelC::SetList(GUI::ListIteratorC* list)
{
    m_pOwnList.reset(list);
    m_pList = list;
}

void DataManagementModelC::BorrowList(GUI::ListIteratorC* list)
{
    m_pOwnList.reset();
    m_pList = list;
}

ODM::DbTechnicalPointRefC DataManagementModelC::GetSelectedPoint() const
{
    if (m_selected.IsNull()) {
        if (const auto* points = dynamic_cast<const PointListIteratorC*>(m_pList)) {
            return points->GetPointRef();
        }
    }
    return m_selected;
}

ODM::DbAbstractPointRefC DataManagementModelC::GetAbstractPoint() const
{
    const ODM::DbTechnicalPointRefC point = GetSelectedPoint();
    return point.IsNull() ? ODM::DbAbstractPointRefC() : point->GetAbstractPoint();
}

DMPointEditModelC::DMPointEditModelC(ODM::DbDatabaseC* job, const ODM::DbTechnicalPointRefC& averagedPoint)
    : DataManagementModelC(job)
{
    SetSelectedPoint(averagedPoint);
}

namespace {

class MapPageC : public GSV::GeospatialViewDialogC {
public:
    void OnDialogActivated() override { IfcFeedC::Get().LookAgain(); }
};

enum ChildT { CH_New = 1, CH_Edit = 2 };

/// Rows of points have all their columns, others their text.
class DataListC : public GUI::ListDynCtrlC {
public:
    DataListC(GUI::ListIteratorC* list, bool canBeMarked)
    {
        SetIterator(list);
        SetMarkingMode(canBeMarked);
        if (dynamic_cast<PointListIteratorC*>(list) != nullptr) {
            AddPointColumns(*this);
        } else {
            AddCol(StringC(0, MD_NAME_TOK), 0);
        }
    }

    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        const auto* points = dynamic_cast<const PointListIteratorC*>(list);
        if (points == nullptr) {
            return ListDynCtrlC::FillRow(list, row);
        }
        const ODM::DbTechnicalPointRefC point = points->GetPointRef();
        if (!point.IsNull()) {
            FillPointRow(point, *row);
            TellFault(point->GetPosition());
        }
        return !point.IsNull();
    }

private:
    /// Once: why rows have no coordinates.
    void TellFault(const SDI::PositionC& position)
    {
        const int fault = m_bFaultTold ? 0 : GridConverterC::FindFault(position);
        if (fault != 0) {
            m_bFaultTold = true;
            GUI::ShowInfoText(StringC(0, fault));
        }
    }

    bool m_bFaultTold = false;
};

DataListC* GetList(const GUI::TabbedControllerC& controller)
{
    const GUI::BaseDialogC* page = controller.GetTabbedDialog()->GetPage(0);
    return page != nullptr ? dynamic_cast<DataListC*>(page->GetFirstCtrl()) : nullptr;
}

}  // namespace

DataManagementControllerC::DataManagementControllerC(ODM::DbDatabaseC* job)
    : DataManagementControllerC(job, std::make_unique<PointListIteratorC>(job))
{
}

DataManagementControllerC::DataManagementControllerC(ODM::DbDatabaseC* job, const DMSettingsC& settings)
    : DataManagementControllerC(job, settings.GetDataKind() == DMSettingsC::DK_Scans
                                         ? std::unique_ptr<GUI::ListIteratorC>(new ScanListIteratorC(job))
                                         : std::unique_ptr<GUI::ListIteratorC>(
                                               new PointListIteratorC(job, DMSettingsC(settings).GetPointFilter())))
{
    GetModel()->SetSettings(settings);
    m_bCanMark = true;
}

DataManagementControllerC::DataManagementControllerC(ODM::DbDatabaseC* job, GUI::ListIteratorC* list)
    : m_jobObserver([this](int event, int data) { OnJobDataChanged(event, data); }),
      m_tapObserver([this](int id, int type) { m_uTapped = type == GSV::OT_Point ? static_cast<unsigned>(id) : 0; })
{
    auto* model = new DataManagementModelC(job);
    model->BorrowList(list);
    SetModel(model);
}

DataManagementControllerC::DataManagementControllerC(ODM::DbDatabaseC* job, std::unique_ptr<GUI::ListIteratorC> list)
    : DataManagementControllerC(job, list.get())
{
    GetModel()->SetList(list.release());
}

DataManagementControllerC::~DataManagementControllerC() = default;

void DataManagementControllerC::HandleKey(GUI::FunctionKeyI*)
{
    constexpr int dataOfJob = 14003;
    CommandRegistryC::Instance()->Execute(dataOfJob);
}

DataManagementModelC* DataManagementControllerC::GetModel() const
{
    return static_cast<DataManagementModelC*>(TabbedControllerC::GetModel());
}

GSV::SelectionC* DataManagementControllerC::GetMapSelection() const
{
    return m_pMap != nullptr ? m_pMap->GetSelection() : nullptr;
}

void DataManagementControllerC::OnInitController()
{
    const bool hasPoints = dynamic_cast<PointListIteratorC*>(GetListIterator()) != nullptr;
    ODM::DbDatabaseC* const job = GetModel()->GetDatabase();
    const bool isOtherJob = job != nullptr && job != GetMeasurementJob();
    SetTitle(!hasPoints    ? StringC(0, HT_Data)
             : !isOtherJob ? StringC(0, TT_DM_POINTS_TOK)
                           : GUI::FormatText(0, HT_PointsOfJob, job->GetJobName()));
    SetKey(F1, StringC(0, HT_Continue));
    for (const auto& [key, text] : {std::pair(F2, HT_New), {F3, HT_Edit}, {F4, HT_Delete}}) {
        SetKey(key, StringC(0, text));
        ShowKey(key, hasPoints);
    }
    ShowKey(F4, CanDelete());
    if (m_bForEditing) {
        SetKey(F1, StringC(0, HT_Edit));
        RemoveKey(F3);
    }
    AddPage(new GUI::TableDialogC(new DataListC(GetListIterator(), m_bCanMark)),
            StringC(0, hasPoints ? TT_DM_POINTS_TOK : HT_Data));
    auto* map = new MapPageC;
    m_pMap = map->GetGsvCtrl();
    m_pMap->SetJobs({GetModel()->GetDatabase()});
    m_tapObserver.Attach(GetMapSelection()->GetSubject());
    AddPage(map, StringC(0, TT_MAP_TOK));
    m_jobObserver.Attach(ApplicationManagerC::Instance()->GetSubject());
}

void DataManagementControllerC::OnControllerActivated()
{
    GetModel()->SetSelectedPoint({});
}

void DataManagementControllerC::OnJobDataChanged(int event, int)
{
    if (event == ApplicationManagerC::AE_JobDataChanged) {
        ReadAgain();
    }
}

void DataManagementControllerC::ReadAgain()
{
    if (auto* points = dynamic_cast<PointListIteratorC*>(GetListIterator())) {
        points->Reload();
    }
    if (DataListC* list = GetList(*this)) {
        list->Refresh(true);
    }
}

/// False when the map is in front and no point of the list was tapped there last.
bool DataManagementControllerC::TakePointOfMap()
{
    return GetActivePage() != 1 ||
           (m_uTapped != 0 && GetListIterator()->SearchUnique(StringC(std::to_string(m_uTapped))));
}

bool DataManagementControllerC::HasPointForKey()
{
    const bool isTaken = TakePointOfMap();
    const auto* const points = dynamic_cast<const PointListIteratorC*>(GetListIterator());
    if (isTaken && points != nullptr && !points->IsNoneSelected() && !points->GetPointRef().IsNull()) {
        return true;
    }
    GUI::ShowInfoText(StringC(0, HT_ChoosePoint));
    return false;
}

/// A control job is opened to choose from, and other jobs use it, too.
bool DataManagementControllerC::CanDelete() const
{
    return dynamic_cast<PointListIteratorC*>(GetListIterator()) != nullptr &&
           GetModel()->GetDatabase() == GetMeasurementJob();
}

void DataManagementControllerC::OnF1Pressed()
{
    if (m_bForEditing) {
        OnF3Pressed();
        return;
    }
    TakePointOfMap();
    if (auto* const points = dynamic_cast<PointListIteratorC*>(GetListIterator())) {
        const ODM::DbTechnicalPointRefC place = FindPlaceOfTap(points->GetPointRef());
        points->Choose(place);  // whoever steps on goes on from there
        GetModel()->SetSelectedPoint(place);
    }
    Close(EC_KEY_CONT, true);
}

void DataManagementControllerC::OnF2Pressed()
{
    auto editor = std::make_unique<DMPointNewControllerC>(0);
    auto* model = new DMPointNewModelC;
    model->SetDatabase(GetModel()->GetDatabase());
    model->SetHeightEnough(true);
    model->SetCode(m_strLastCode);
    editor->SetModel(model);
    Open(CH_New, std::move(editor));
}

void DataManagementControllerC::OnF3Pressed()
{
    if (HasPointForKey()) {
        const auto* const points = static_cast<const PointListIteratorC*>(GetListIterator());
        auto* model = new DataManagementModelC(GetModel()->GetDatabase());
        model->SetSelectedPoint(points->GetPointRef());
        Open(CH_Edit, std::make_unique<DMPointEditControllerC>(model));
    }
}

void DataManagementControllerC::OnF4Pressed()
{
    DataListC* list = GetList(*this);
    if (list != nullptr && CanDelete() && HasPointForKey() && GetListIterator()->IsDeletable() &&
        ConfirmDeletePoint(static_cast<const PointListIteratorC*>(GetListIterator())->GetPointRef())) {
        list->DeleteSelectedItem();
    }
}

void DataManagementControllerC::OnActiveControllerClosed(int id, int exitCode)
{
    if (exitCode == EC_KEY_CONT) {
        StringC unique;
        if (const auto* created = dynamic_cast<DMPointNewControllerC*>(GetController(id))) {
            const auto* model = dynamic_cast<const DMPointNewModelC*>(created->GetModel());
            unique = StringC(std::to_string(model->GetStoredPoint().GetUniqueId()));
            m_strLastCode = model->GetCode();
            if (auto* points = dynamic_cast<PointListIteratorC*>(GetListIterator())) {
                points->TakeIn(model->GetStoredPoint());
            }
        }
        ReadAgain();
        if (DataListC* list = GetList(*this); list != nullptr && !unique.IsEmpty()) {
            list->SetSelectedStr(unique, true);
            MarkRowOnMap();
        }
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
}

/// What is chosen on one page is chosen on the other.
void DataManagementControllerC::OnTabChange(int entered, int left)
{
    TabbedControllerC::OnTabChange(entered, left);
    DataListC* const list = GetList(*this);
    if (entered == 1) {
        MarkRowOnMap();
    } else if (left == 1 && m_uTapped != 0 && !m_bCanMark && list != nullptr) {
        list->SetSelectedStr(StringC(std::to_string(m_uTapped)), true);
    }
}

void DataManagementControllerC::MarkRowOnMap()
{
    const auto* const points = dynamic_cast<const PointListIteratorC*>(GetListIterator());
    if (!m_bCanMark && points != nullptr && !points->IsNoneSelected() && !points->GetPointRef().IsNull()) {
        m_uTapped = points->GetPointRef().GetUniqueId();
        GetMapSelection()->Select({GetModel()->GetDatabase(), GSV::OT_Point, m_uTapped});
    }
}

bool DataManagementControllerC::ConfirmClose(bool leaving)
{
    return TabbedControllerC::ConfirmClose(leaving);
}

namespace {

enum FilterLineT { FL_Order = 1, FL_Classes, FL_IdFrom, FL_IdTo, FL_Code, FL_TimeFrom, FL_TimeTo };

constexpr std::pair<int, int> ORDERS[] = {{DMPointFilterSettingC::PO_Id, HT_PointId},
                                          {DMPointFilterSettingC::PO_Code, HT_Code},
                                          {DMPointFilterSettingC::PO_Time, HT_Time}};

class FilterPageC : public GUI::StandardDialogC {
public:
    explicit FilterPageC(const DMPointFilterSettingC& filter)
    {
        auto* order = new GUI::ComboLineCtrlC(FL_Order, StringC(0, HT_Sort), GUI::IC_ComboBox);
        for (const auto& [key, text] : ORDERS) {
            order->GetComboBoxInputCtrl()->AddItem(StringC(0, text) + L", " + StringC(0, HT_Ascending), key);
            order->GetComboBoxInputCtrl()->AddItem(StringC(0, text) + L", " + StringC(0, HT_Descending), key + 1);
        }
        order->GetComboBoxInputCtrl()->SetSelectedId(filter.GetOrder());
        AddCtrl(order);
        AddText(FL_IdFrom, HT_PointId, HT_From, filter.GetIdFrom());
        AddText(FL_IdTo, HT_PointId, HT_To, filter.GetIdTo());
        AddText(FL_Code, HT_Code, 0, filter.GetCode());
        AddDate(FL_TimeFrom, HT_StartDate, filter.GetTimeFrom());
        AddDate(FL_TimeTo, HT_EndDate, filter.GetTimeTo());
        Group(FL_IdFrom, FL_IdTo);
        Group(FL_TimeFrom, FL_TimeTo);
    }

    /// A filter is on when it has a value.
    void Read(DMPointFilterSettingC& filter) const
    {
        filter.SetOrder(GetLine(FL_Order).GetComboBoxInputCtrl()->GetSelectedId());
        filter.SetIdFrom(GetText(FL_IdFrom));
        filter.SetIdTo(GetText(FL_IdTo));
        filter.SetCode(GetText(FL_Code));
        const auto getDay = [&](int id) {
            return GetLine(id).IsEmpty() ? 0.0 : std::floor(GetLine(id).GetValueInputCtrl()->GetValueStd());
        };
        const double firstDay = getDay(FL_TimeFrom), lastDay = getDay(FL_TimeTo);
        filter.SetTimeFrom(firstDay);
        filter.SetTimeTo(lastDay > 0.0 ? lastDay + 86399.999 / 86400.0 : 0.0);  // the last day counts whole
        const bool hasTimes = firstDay > 0.0 || lastDay > 0.0;
        const bool hasIds = !filter.GetIdFrom().IsEmpty() || !filter.GetIdTo().IsEmpty();
        filter.SetFilter((filter.GetFilter() & DMPointFilterSettingC::PF_EnabledCodes) |
                         (hasIds ? DMPointFilterSettingC::PF_IdRange : 0) |
                         (hasTimes ? DMPointFilterSettingC::PF_TimeRange : 0) |
                         (!filter.GetCode().IsEmpty() ? DMPointFilterSettingC::PF_Code : 0));
    }

private:
    GUI::ComboLineCtrlC& GetLine(int id) const { return static_cast<GUI::ComboLineCtrlC&>(*GetCtrl(id)); }
    /// Keyboards on the screen add a blank to each word: the first point would be missing.
    StringC GetText(int id) const
    {
        StringC text = GetLine(id).GetStringInputCtrl()->GetString();
        text.Trim();
        return text;
    }

    void AddText(int id, int label, int detail, const StringC& value)
    {
        auto* line = new GUI::ComboLineCtrlC(
            id, detail == 0 ? StringC(0, label) : StringC(0, label) + L" " + StringC(0, detail), GUI::IC_String);
        line->SetEmptyAllowed(true);
        line->SetText(value);
        AddCtrl(line);
    }

    void AddDate(int id, int label, double value)
    {
        auto* line = new GUI::ComboLineCtrlC(id, StringC(0, label), GUI::IC_Date);
        line->SetEmptyAllowed(true);
        if (value > 0.0) {
            line->SetValue(value);
        } else {
            line->SetEmpty();
        }
        AddCtrl(line);
    }
};

}  // namespace

DMFilterControllerC::DMFilterControllerC(DMPointFilterSettingC* filter, ODM::DbDatabaseC* job)
    : m_pFilter(filter), m_pJob(job)
{
    SetTitle(StringC(0, HT_Filter));
}

void DMFilterControllerC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Continue));
    AddDialog(1, new FilterPageC(*m_pFilter), true);
}

void DMFilterControllerC::OnF1Pressed()
{
    static_cast<FilterPageC*>(GetDialog(1))->Read(*m_pFilter);
    Close(EC_KEY_CONT);
}

}  // namespace ABL
