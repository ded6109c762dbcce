/*
 * Lets the user choose a stored point, line or area, from one job or across several. The combo
 * controls wrap a box whose list iterator holds the chosen row, and the shown text is refreshed
 * from that row, so code that moves the iterator must update the text afterwards. The box for the
 * points of one job also lends its iterator to a full data screen and either takes over or undoes
 * the move when that screen closes. Selected points pass through FindPlaceOfTap before they are
 * handed out, while lines and areas come straight from their row.
 */
#include "ABL_DataManagementPointCtrl.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DataManagementController.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRow.h"
#include "ABL_RowList.h"
#include "API_HostTexts.h"
#include "GLL_SelectionItem.h"
#include "GMP_GeometryBase.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_GModel.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_TableDialog.h"
#include "ODM_DbAbstractPoint.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbFeatureTypeFilter.h"

#include <algorithm>
#include <set>

namespace ABL {

/// Opens the data screen of its job.
class DataManagementPointCtrlC::BoxC : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    void Configure(ODM::DbDatabaseC* job, std::unique_ptr<PointListIteratorC> points)
    {
        // The data screen works on the raw iterator pointer it got in OpenSelection, so it has to
        // go before the assignment below destroys that iterator.
        RemoveController(SCREEN);
        m_pJob = job;
        m_pPoints = std::move(points);
        m_pPoints->EndNone();
        ShowCurrent();
    }

    void ShowCurrent()
    {
        // The base version is called by name because the override in this class would also change
        // the iterator's selection, and here the text follows the iterator, not the other way
        // round.
        if (m_pPoints->IsEmpty() || m_pPoints->IsNoneSelected()) {
            ComboBoxDynCtrlC::ShowNothing();
        } else {
            UpdateShownText();
        }
    }

    void ShowNothing() override
    {
        GetPoints().SelectNone();
        ComboBoxDynCtrlC::ShowNothing();
    }

    // Asked before the first Configure, this builds an iterator without a filter, so
    // GetListIterator never returns null. Configure sets m_pPoints before it refreshes the text,
    // so the refresh does not lead back into this branch.
    PointListIteratorC& GetPoints()
    {
        if (m_pPoints == nullptr) {
            Configure(m_pJob, std::make_unique<PointListIteratorC>(m_pJob));
        }
        return *m_pPoints;
    }

    GUI::ListIteratorC* GetListIterator() override { return &GetPoints(); }
    void PositionList(int = 0) override {}

    /// The point may have been stored since the list was read.
    void ShowItem(const GUI::GModelC& model, int itemId) override
    {
        const StringC text = model.GetItemText(itemId);
        // The list is read again only when the text differs from the selected one and the first
        // attempt to select it fails. The result of the second attempt is dropped, so a text that
        // is still unknown causes no error here.
        if (!text.IsEmpty() && text != GetSelectedStr() && !SetSelectedStr(text)) {
            GetPoints().Reload();
            SetSelectedStr(text);
        }
    }

    // The screen gets this box's own iterator, so moving through points there moves the selection
    // here too. The unique string of the current point is kept first, as the way back if the user
    // leaves without choosing. Null is returned because the screen is opened as a controller and
    // there is no table dialog to hand over.
    GUI::TableDialogC* OpenSelection() override
    {
        GetPoints().Reload();
        m_strBefore = GetPoints().IsNoneSelected() ? StringC() : StringC(GetPoints().GetUniqueStr());
        auto list = std::make_unique<DataManagementControllerC>(m_pJob, m_pPoints.get());
        list->SetKey(GUI::SHIFT_F1, StringC());  // the field may stand in the settings that it would open
        Open(SCREEN, std::move(list));
        return nullptr;
    }

    /// Who types the point that is shown already means it, as in the list: he stands there now.
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override
    {
        const StringC before = GetSelectedStr(true);
        // The base call can run handlers that destroy this control. The mark tells whether members
        // may still be touched afterwards; the text before and the result are locals and stay
        // valid either way.
        const auto life = GetLifeMark();
        const bool isDone = ComboBoxDynCtrlC::Operate(call, arguments, error);
        // With P7 shown, entering P7 again leaves the text equal, so the event is raised here.
        // Entering P8 changes the text, and this branch raises nothing.
        if (isDone && call == "Enter" && !life.expired() && GetSelectedStr(true) == before) {
            RaiseEvent(GUI::EV_Chosen);
        }
        return isDone;
    }

    void OnActiveControllerClosed(int id, int exitCode) override
    {
        // Only the continue key with a point selected counts as a choice. Leaving in another way,
        // or continuing without a selection, goes to the branch that restores the earlier state.
        if (exitCode == EC_KEY_CONT && !GetPoints().IsEmpty() && !GetPoints().IsNoneSelected()) {
            ShowCurrent();
            SetInputChanged();
            const auto life = GetLifeMark();
            RaiseEvent(GUI::EV_Chosen);
            // A handler of the event may have deleted this control, and then the base class must
            // not be called on it.
            if (life.expired()) {
                return;
            }
        } else {
            // Read before the refresh and set back after it, so that refreshing the text cannot
            // alter whether the input counts as changed.
            const bool isChanged = IsInputChanged();
            // It may have been renamed or deleted there, and the next one must not take its place unseen.
            if (m_strBefore.IsEmpty() || !GetPoints().SearchUnique(m_strBefore)) {
                GetPoints().SelectNone();
            }
            ShowCurrent();
            SetInputChanged(isChanged);  // what was chosen before this look is still to be stored
        }
        ControllerC::OnActiveControllerClosed(id, exitCode);
    }

private:
    static constexpr int SCREEN = 1;
    ODM::DbDatabaseC* m_pJob = nullptr;
    std::unique_ptr<PointListIteratorC> m_pPoints;
    // Unique string of the point selected when the data screen was opened, empty if there was
    // none. It is read again when that screen closes.
    StringC m_strBefore;
};

DataManagementPointCtrlC::DataManagementPointCtrlC() : DataManagementPointCtrlC(GetMeasurementJob()) {}

DataManagementPointCtrlC::DataManagementPointCtrlC(ODM::DbDatabaseC* job, const DMSettingsC& settings)
    : ComboLineCtrlC(-1, StringC(0, HT_Point), GUI::IC_ComboBoxDyn), m_pBox(new BoxC)
{
    SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn);
    Configure(job, settings);
}

void DataManagementPointCtrlC::Configure(ODM::DbDatabaseC* job, const DMSettingsC& settings)
{
    // The filter is taken from a copy, so the caller's settings stay as they are.
    m_pBox->Configure(job, std::make_unique<PointListIteratorC>(job, DMSettingsC(settings).GetPointFilter()));
}

// Can differ from the row itself, since the row is passed through FindPlaceOfTap. GetPointId below
// names the row as listed.
ODM::DbTechnicalPointRefC DataManagementPointCtrlC::GetSelectedPoint() const
{
    return FindPlaceOfTap(GetRow());
}

StringC DataManagementPointCtrlC::GetPointId() const
{
    const ODM::DbTechnicalPointRefC point = GetRow();
    return point.IsNull() ? StringC() : point->GetName();
}

// A null reference stands for no selection, and callers have to test for it before they
// dereference.
ODM::DbTechnicalPointRefC DataManagementPointCtrlC::GetRow() const
{
    PointListIteratorC& points = m_pBox->GetPoints();
    return points.IsNoneSelected() ? ODM::DbTechnicalPointRefC() : points.GetPointRef();
}

bool DataManagementPointCtrlC::SelectPoint(const StringC& id)
{
    // The text is refreshed only after a hit; a failed search leaves the box showing what it
    // showed before.
    const bool isFound = m_pBox->GetPoints().Search(id);
    if (isFound) {
        m_pBox->ShowCurrent();
    }
    return isFound;
}

bool DataManagementPointCtrlC::SelectPoint(const ODM::DbTechnicalPointRefC& point)
{
    const bool isFound = m_pBox->GetPoints().Choose(point);
    if (isFound) {
        m_pBox->ShowCurrent();
    }
    return isFound;
}

bool DataManagementPointCtrlC::Next()
{
    const bool isMoved = m_pBox->GetPoints().Advance();
    // Refreshed whether or not the iterator moved, so the text matches its state at the end of the
    // list as well. Previous does the same.
    m_pBox->ShowCurrent();
    return isMoved;
}

bool DataManagementPointCtrlC::Previous()
{
    const bool isMoved = m_pBox->GetPoints().StepBack();
    m_pBox->ShowCurrent();
    return isMoved;
}

bool DataManagementPointCtrlC::IsAtEnd() const
{
    return m_pBox->GetPoints().IsAtEnd();
}

unsigned DataManagementPointCtrlC::GetCount() const
{
    return static_cast<unsigned>(m_pBox->GetPoints().GetItemCount());
}

// Replaces the list by exactly these points. They must all belong to the job of the first one,
// because only their ids are passed on, together with that single job. An empty vector keeps the
// current job.
void DataManagementPointCtrlC::SetPoints(const std::vector<ODM::DbTechnicalPointRefC>& points)
{
    std::vector<unsigned> ids;
    std::ranges::transform(points, std::back_inserter(ids), [](const auto& point) { return point.GetUniqueId(); });
    // The filter gets a bare pointer without a length, so a zero closes the ids: points 12 and 40
    // become 12, 40, 0, and no points at all become a single 0.
    ids.push_back(0);
    ODM::DbDatabaseC* job = points.empty() ? m_pBox->GetPoints().GetDatabase() : points.front().GetDatabase();
    m_pBox->Configure(job, std::make_unique<PointListIteratorC>(job, FilterSettingC(6, ids.data())));
}

void DataManagementPointCtrlC::SetFilter(const DMPointFilterSettingC& filter)
{
    // The job is read from the old iterator before Configure replaces it. The selection is not
    // carried over to the new one.
    ODM::DbDatabaseC* job = m_pBox->GetPoints().GetDatabase();
    m_pBox->Configure(job, std::make_unique<PointListIteratorC>(job, filter));
}

namespace {

/// Points of all jobs of the control data set, job after job.
class ControlPointsC : public RowListC {
public:
    // Reads the points once, at construction; points stored later do not appear until a new list
    // is made. The iterator for each job serves only to apply the filter and give the ids, and the
    // row number is the index into m_points.
    explicit ControlPointsC(const DMPointFilterSettingC& filter = DMPointFilterSettingC())
    {
        for (ODM::DbDatabaseC* job : AppSystemInfoC::Instance()->GetControlDataJobs()) {
            const PointListIteratorC points(job, filter);
            for (const unsigned id : points.GetIds()) {
                m_points.emplace_back(job, id);
            }
        }
    }

    ODM::DbTechnicalPointRefC GetPointRef() const
    {
        return GetRow() < 0 || IsNoneSelected() ? ODM::DbTechnicalPointRefC()
                                                : m_points[static_cast<std::size_t>(GetRow())];
    }

    // Fails for a point that exists in its job but was left out by the filter, since only the
    // collected references are searched.
    bool Choose(const ODM::DbTechnicalPointRefC& point)
    {
        const auto found = std::ranges::find(m_points, point);
        return found != m_points.end() && ChooseRow(static_cast<int>(found - m_points.begin()));
    }

    // Takes the first job, in control data order, that has a listed point of this name. If the
    // first job knows the id but none of its points are in the list, the search goes on to the
    // second.
    bool Choose(const StringC& id)
    {
        for (ODM::DbDatabaseC* job : AppSystemInfoC::Instance()->GetControlDataJobs()) {
            const auto record = ODM::DbAbstractPointC::Find(job, id);
            if (record.IsNull()) {
                continue;
            }
            // The preferred place of the record is tried first; its other technical points are
            // tried only if that place is not listed.
            if (Choose(FindPlace(record))) {
                return true;
            }
            for (auto point = record->GetTechnicalPoints().Query(); !point.IsAtEnd(); point.Next()) {
                if (Choose(point.Get())) {
                    return true;
                }
            }
        }
        return false;
    }

protected:
    int CountRows() const override { return static_cast<int>(m_points.size()); }
    StringC GetRowText(int row) const override { return m_points[static_cast<std::size_t>(row)]->GetName(); }

private:
    std::vector<ODM::DbTechnicalPointRefC> m_points;
};

}  // namespace

class CdatPointSelectionCtrlC::BoxC : public GUI::ComboBoxDynCtrlC {
public:
    GUI::ListIteratorC* CreateListIterator() override { return new ControlPointsC; }
    // The cast relies on CreateListIterator making a ControlPointsC; a change of type there must
    // be made here too.
    ControlPointsC& GetPoints() { return *static_cast<ControlPointsC*>(GetListIterator()); }

    // Serves both kinds of key, a name and a point reference, through the matching Choose of the
    // list.
    template <class KeyT>
    bool Choose(const KeyT& key)
    {
        const bool isFound = GetPoints().Choose(key);
        if (isFound) {
            UpdateShownText();
        }
        return isFound;
    }
};

CdatPointSelectionCtrlC::CdatPointSelectionCtrlC()
    : ComboLineCtrlC(-1, StringC(0, HT_Point), GUI::IC_ComboBoxDyn), m_pBox(new BoxC)
{
    SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn);
}

ODM::DbTechnicalPointRefC CdatPointSelectionCtrlC::GetSelectedPoint() const
{
    return FindPlaceOfTap(m_pBox->GetPoints().GetPointRef());
}

StringC CdatPointSelectionCtrlC::GetPointId() const
{
    // Names the point that GetSelectedPoint hands out, not the row as listed, unlike the control
    // for a single job.
    const ODM::DbTechnicalPointRefC point = GetSelectedPoint();
    return point.IsNull() ? StringC() : point->GetName();
}

bool CdatPointSelectionCtrlC::SelectPoint(const StringC& id)
{
    return m_pBox->Choose(id);
}

bool CdatPointSelectionCtrlC::SelectPoint(const ODM::DbTechnicalPointRefC& point)
{
    return m_pBox->Choose(point);
}

namespace {

class ControlPointListC : public GUI::ListDynCtrlC {
public:
    explicit ControlPointListC(const DMPointFilterSettingC& filter)
    {
        SetIterator(new ControlPointsC(filter), true);
        AddPointColumns(*this);
    }
    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override
    {
        // The cells filled here must match the columns set up by AddPointColumns in the
        // constructor.
        FillPointRow(static_cast<ControlPointsC*>(list)->GetPointRef(), *row);
        return true;
    }
};

}  // namespace

CdatPointSelectionListC::CdatPointSelectionListC(const DMPointFilterSettingC& filter) : m_filter(filter)
{
    SetTitle(StringC(0, TT_DM_POINTS_TOK));
}

void CdatPointSelectionListC::OnInitController()
{
    SetKey(F1, StringC(0, HT_Continue));
    AddDialog(1, new GUI::TableDialogC(new ControlPointListC(m_filter)), true);
}

void CdatPointSelectionListC::OnF1Pressed()
{
    auto* list = static_cast<ControlPointListC*>(GetDialog(1)->GetFirstCtrl());
    // Stored before Close, so that whoever reacts to the exit code already finds the point. The
    // casts rely on dialog 1 being the one added in OnInitController. Without a chosen row the
    // screen still closes with the continue code.
    m_selected = FindPlaceOfTap(static_cast<ControlPointsC*>(list->GetIterator())->GetPointRef());
    Close(EC_KEY_CONT);
}

namespace {

constexpr unsigned AREAS = 1U << GMP::GeometryBaseC::GT_Area2D;
constexpr unsigned LINES = 0xFFFF & ~AREAS;

/// Lines or areas by name, job after job.
class FeaturesC : public RowListC {
public:
    FeaturesC(const GSV::JobVecT& jobs, unsigned types)
    {
        for (ODM::DbDatabaseC* const job : jobs) {
            // A null job adds nothing, so a control made without a job has an empty list.
            if (job != nullptr) {
                AddJob(job, types);
            }
        }
    }

    ODM::DbFeatureRefC GetFeature() const
    {
        return GetRow() < 0 || IsNoneSelected() ? ODM::DbFeatureRefC() : m_features[static_cast<std::size_t>(GetRow())];
    }

    bool Choose(const GLL::SelectionItemC& item)
    {
        const auto found = std::ranges::find_if(m_features, [&item](const auto& feature) {
            // Both are compared because an id identifies a feature only within its own database.
            return feature.GetDatabase() == item.GetDatabase() && feature.GetUniqueId() == item.GetUniqueId();
        });
        return found != m_features.end() && ChooseRow(static_cast<int>(found - m_features.begin()));
    }

protected:
    int CountRows() const override { return static_cast<int>(m_features.size()); }
    StringC GetRowText(int row) const override { return m_features[static_cast<std::size_t>(row)]->GetName(); }

private:
    void AddJob(ODM::DbDatabaseC* job, unsigned types)
    {
        // A copy from before this job, so a name hides features of later jobs but not its
        // namesakes in the same job. With Kerb twice in the first job, and Kerb and Wall in the
        // second, the list is Kerb, Kerb, Wall. Testing m_names instead would lose the second
        // Kerb.
        const std::set<StringC> taken = m_names;
        const ODM::DbFeatureTypeFilterC filter(types);
        for (auto feature = ODM::DbFeatureExtentC(job).Query(&filter, {0, ODM::DbSortCriterionC::SC_Name});
             !feature.IsAtEnd(); feature.Next()) {
            const StringC name = feature.Get()->GetName();
            if (!taken.contains(name)) {
                m_features.push_back(feature.Get());
                m_names.insert(name);
            }
        }
    }

    std::vector<ODM::DbFeatureRefC> m_features;
    std::set<StringC> m_names;
};

}  // namespace

class DataManagementFeatureCtrlC::BoxC : public GUI::ComboBoxDynCtrlC {
public:
    // Jobs and types are copied because the list is created from them later, after the constructor
    // has returned.
    BoxC(const GSV::JobVecT& jobs, unsigned types) : m_jobs(jobs), m_uTypes(types) {}

    GUI::ListIteratorC* CreateListIterator() override { return new FeaturesC(m_jobs, m_uTypes); }
    FeaturesC& GetFeatures() { return *static_cast<FeaturesC*>(GetListIterator()); }

private:
    GSV::JobVecT m_jobs;
    unsigned m_uTypes;
};

DataManagementFeatureCtrlC::DataManagementFeatureCtrlC(ODM::DbDatabaseC* job, int)
    : DataManagementFeatureCtrlC(GSV::JobVecT{job}, AREAS)
{
}

DataManagementFeatureCtrlC::DataManagementFeatureCtrlC(const GSV::JobVecT& jobs, unsigned types)
    : ComboLineCtrlC(-1, StringC(0, types == AREAS ? HT_Area : HT_Line), GUI::IC_ComboBoxDyn),
      m_pBox(new BoxC(jobs, types))
{
    SetInputCtrl(m_pBox, GUI::IC_ComboBoxDyn);
}

ODM::DbFeatureRefC DataManagementFeatureCtrlC::GetFeature() const
{
    return m_pBox->GetFeatures().GetFeature();
}

bool DataManagementFeatureCtrlC::TakeMapItem(const GLL::SelectionItemC& item)
{
    const GSV::ObjectTypeT type = item.GetKey().type;
    // Other kinds of map item are refused before the list is searched. A line offered to an area
    // control passes the type test but is not among the features, so it is refused as well and the
    // selection stays.
    const bool fits = (type == GSV::OT_Line || type == GSV::OT_Area) && m_pBox->GetFeatures().Choose(item);
    if (fits) {
        m_pBox->UpdateShownText();
    }
    return fits;
}

bool DataManagementFeatureCtrlC::IsArea(const ODM::DbFeatureRefC& feature) const
{
    return !feature.IsNull() && feature->GetGeometryType() == GMP::GeometryBaseC::GT_Area2D;
}

DataManagementLineCtrlC::DataManagementLineCtrlC(ODM::DbDatabaseC* job, int)
    : DataManagementLineCtrlC(GSV::JobVecT{job})
{
}

DataManagementLineCtrlC::DataManagementLineCtrlC(const GSV::JobVecT& jobs) : DataManagementFeatureCtrlC(jobs, LINES) {}

}  // namespace ABL
