#include "GUIEx_PointListController.h"

#include "ABL_CreateController.h"
#include "ABL_DMPointNewController.h"
#include "ABL_PointListCtrl.h"
#include "ABL_PointPlace.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_TableDialog.h"
#include "ODM_DbTechPointPurposeFilter.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "ODM_DbTechnicalPointSortCriterion.h"
#include "ODM_ManyPoints.h"

#include <algorithm>
#include <cwchar>
#include <map>

namespace GUIEx {
namespace {

ABL::PointListIteratorC MakeList(ODM::DbDatabaseC* job, std::vector<unsigned> ids)
{
    constexpr int theseIds = 6;
    ids.push_back(0);
    return {job, ABL::FilterSettingC(theseIds, ids.data())};
}

}  // namespace

std::vector<ODM::DbTechnicalPointRefC> ReadPoints(ABL::PointListIteratorC& list)
{
    std::vector<ODM::DbTechnicalPointRefC> points;
    std::map<unsigned, std::size_t> places;
    std::set<std::size_t> repeated;
    list.Reset();
    for (bool isMore = !list.IsEmpty(); isMore; isMore = list.Advance()) {
        const ODM::DbTechnicalPointRefC row = list.GetPointRef();
        const auto [known, isNew] = places.try_emplace(row->GetAbstractPoint().GetUniqueId(), points.size());
        if (isNew) {
            points.push_back(row);
        } else {
            repeated.insert(known->second);
        }
    }
    for (const std::size_t place : repeated) {
        points[place] = ABL::FindPlace(points[place]->GetAbstractPoint());
    }
    return points;
}

PointListIterator::PointListIterator(ODM::DbDatabaseC* job, const ABL::DMPointFilterSettingC& filter)
    : PointListIteratorC(MakeList(job, {})), m_filter(filter)
{
    Reload();
}

void PointListIterator::Reload()
{
    ODM::DbDatabaseC* const job = GetDatabase();
    if (job == nullptr) {
        return;
    }
    // What belongs to a run is no point to choose: a prism may have a million rounds.
    using PointT = ODM::DbTechnicalPointC;
    const ODM::DbTechPointPurposeFilterC ofPoints(
        {PointT::PU_Known, PointT::PU_Station, PointT::PU_Mean, PointT::PU_Point, PointT::PU_Peg, PointT::PU_Office});
    ABL::DMPointFilterSettingC settingOfJob;
    settingOfJob.ReadFromJob(job);
    std::shared_ptr<ODM::DbTechnicalPointFilterListC> ofJob;
    std::shared_ptr<ODM::DbTechnicalPointFilterListC> ofList;
    std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> order;
    settingOfJob.GetQuery(job, ofJob, order);
    m_filter.GetQuery(job, ofList, order);
    ODM::DbTechnicalPointFilterListC filters;
    filters.Add(&ofPoints);
    filters.Add(ofJob.get());
    filters.Add(ofList.get());
    const ODM::PointRowsC offered = ODM::ReadPointRows(job, filters, *order);
    std::vector<unsigned> rows;
    for (int row = 0; row < offered.GetCount(); ++row) {
        rows.push_back(offered[row]);
    }

    ABL::PointListIteratorC records = MakeList(job, std::move(rows));
    rows.clear();
    for (const ODM::DbTechnicalPointRefC& point : ReadPoints(records)) {
        rows.push_back(point.GetUniqueId());
    }
    const std::set<unsigned> listed(rows.begin(), rows.end());
    std::ranges::set_difference(m_marks, listed, std::back_inserter(rows));
    const StringC current = GetUniqueStr();
    PointListIteratorC::operator=(MakeList(job, std::move(rows)));
    SearchUnique(current);
}

unsigned PointListIterator::GetPointId()
{
    return static_cast<unsigned>(std::wcstoul(GetUniqueStr().c_str(), nullptr, 10));
}

bool PointListIterator::IsMarked()
{
    return m_marks.contains(GetPointId());
}

void PointListIterator::SetMarked(bool marked)
{
    const unsigned id = GetPointId();
    if (!marked) {
        m_marks.erase(id);
    } else if (id != 0) {
        m_marks.insert(id);
    }
}

PointListController::PointListController(ODM::DbDatabaseC* job, const ABL::DMSettingsC& settings) : m_settings(settings)
{
    if (job != nullptr) {
        VERIFY(m_job.AttachDatabase(job));
    } else {
        m_job.Open(ABL::JobHelperC::JUT_MeasJob);
    }
    m_pOwnPoints = std::make_unique<PointListIterator>(m_job.GetDatabase(), m_settings.GetPointFilter());
    m_pPoints = m_pOwnPoints.get();
}

PointListController::~PointListController() = default;

void PointListController::OnInitController()
{
    if (!VERIFY(m_job.IsOpen())) {
        return;
    }
    m_pListCtrl =
        new ABL::PointListCtrlC(m_job.GetDatabase(), m_pOwnPoints.release(), new ABL::DMSettingsC(m_settings));
    m_pListCtrl->SetMarkingMode(true);
    AddColumns();
    VERIFY(AddPage(new GUI::TableDialogC(m_pListCtrl), StringC(0, TT_DM_POINTS_TOK)));

    SetKey(F1, StringC(0, HT_Continue));
    SetKey(F2, StringC(0, HT_New));
    if (m_job.GetJobUse() == ABL::JobHelperC::JUT_MeasJob) {
        SetKey(F3, StringC(0, HT_MeasureTitle));
    }
    SetKey(F4, StringC(0, HT_Mark));
    SetKey(SHIFT_F4, StringC(0, HT_MarkAll));
    SetKey(SHIFT_F5, StringC(0, HT_MarkNone));
    TabbedControllerC::OnInitController();
}

void PointListController::AddColumns()
{
    using ListT = ABL::PointListCtrlC;
    constexpr std::pair<int, int> columns[] = {
        {MD_NAME_TOK, ListT::colName},        {MD_POINT_CODE_TOK, ListT::colCode},
        {MD_TIME_TOK, ListT::colTime},        {MD_COL_DATE_TOK, ListT::colDate},
        {MD_EASTING_TOK, ListT::colEasting},  {MD_NORTHING_TOK, ListT::colNorthing},
        {MD_HEIGHT_TOK, ListT::colElevation}, {MD_DM_3D_CQ_TOK, ListT::col3DCQ},
        {MD_DM_CLASS_TOK, ListT::colClass},
    };
    for (const auto& [title, column] : columns) {
        VERIFY(m_pListCtrl->AddCol(StringC(0, title), column));
    }
    VERIFY(m_pListCtrl->AddColumnView(
        {ListT::colName, ListT::colEasting, ListT::colNorthing, ListT::colElevation, ListT::colCode}));
    VERIFY(
        m_pListCtrl->AddColumnView({ListT::colName, ListT::colTime, ListT::colDate, ListT::colClass, ListT::col3DCQ}));
}

void PointListController::OnF1Pressed()
{
    if (!Close(EC_KEY_CONT, true) && m_pListCtrl != nullptr) {
        m_pListCtrl->Refresh(false);
    }
}

void PointListController::OnF2Pressed()
{
    auto* model = new ABL::DMPointNewModelC;
    model->SetDatabase(m_job.GetDatabase());
    auto editor = std::make_unique<ABL::DMPointNewControllerC>(1);
    editor->SetModel(model);
    Open(CTL_New, std::move(editor));
}

void PointListController::OnF3Pressed()
{
    if (m_job.GetJobUse() != ABL::JobHelperC::JUT_MeasJob) {
        return;
    }
    std::unique_ptr<GUI::ControllerC> survey(ABL::CreateController(ABL::HS_PointSurvey));
    auto* model = survey != nullptr ? dynamic_cast<ABL::SurveyModelC*>(survey->GetModel()) : nullptr;
    if (!VERIFY(model != nullptr)) {
        return;
    }
    model->SetOptions(model->GetOptions() | ABL::SurveyModelC::SO_CloseAfterStore);
    Open(CTL_Survey, std::move(survey));
}

void PointListController::OnF4Pressed()
{
    if (m_pListCtrl != nullptr) {
        m_pPoints->SetMarked(!m_pPoints->IsMarked());
        m_pListCtrl->Refresh(false);
    }
}

void PointListController::MarkAll(bool marked)
{
    if (m_pListCtrl == nullptr) {
        return;
    }
    PointListIterator all(*m_pPoints);
    all.Reset();
    for (bool more = !all.IsEmpty(); more; more = all.Advance()) {
        all.SetMarked(marked);
    }
    m_pPoints->SetMarks(all.GetMarks());
    m_pListCtrl->Refresh(false);
}

void PointListController::OnActiveControllerClosed(int id, int exitCode)
{
    const GUI::ControllerC* closed = GetController(id);
    if (exitCode == EC_KEY_CONT && closed != nullptr) {
        const auto* model = dynamic_cast<const ABL::PointIdModelC*>(closed->GetModel());
        if (VERIFY(model != nullptr) && !model->GetStoredPoint().IsNull()) {
            ShowNewPoint(model->GetStoredPoint());
        }
    }
    TabbedControllerC::OnActiveControllerClosed(id, exitCode);
}

void PointListController::ShowNewPoint(const ODM::DbTechnicalPointC& point)
{
    std::set<unsigned> marks = m_pPoints->GetMarks();
    marks.insert(point.GetUniqueId());
    m_pPoints->SetMarks(std::move(marks));
    m_pPoints->Reload();
    m_pPoints->SearchUnique(StringC(std::to_string(point.GetUniqueId())));
    m_pListCtrl->Refresh(false);
}

std::unique_ptr<ABL::PointListIteratorC> PointListController::GetMarkedPoints() const
{
    const std::set<unsigned>& marks = m_pPoints->GetMarks();
    return std::make_unique<ABL::PointListIteratorC>(
        MakeList(m_pPoints->GetDatabase(), std::vector<unsigned>(marks.begin(), marks.end())));
}

}  // namespace GUIEx
