/*
 * Lets the user choose job points in a list or on a map and turns the choice into a PointList. The
 * marks of the rows and the selection of the map are two copies of one choice, and OnTabChange
 * carries it across whenever the map is entered or left. The page in front therefore has the
 * current copy, and TakeSelection reads just that one. Record ids connect the two, as text in the
 * rows and as keys on the map.
 */
#include "PCC_PointManagementController.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "GSV_Selection.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "PCC_PointCloud.h"
#include "PCC_Tokens.h"

#include <set>
#include <unordered_set>

namespace PCC {

namespace {

constexpr int PG_Map = 1;

/// The cursor stays.
template <class VisitT>
void ForEachRow(GUI::ListIteratorC& rows, VisitT visit)
{
    // The loop visits before it advances, so an empty list has to be turned away first.
    if (rows.IsEmpty()) {
        return;
    }
    // The row is remembered by its unique text, since the loop moves the one cursor that the list
    // has.
    const StringC current = rows.GetUniqueStr();
    rows.Reset();
    do {
        visit();
    } while (rows.Advance());
    rows.SearchUnique(current);
}

/// Each point once, and none without height, which can't be compared.
class CollectorC {
public:
    explicit CollectorC(PointList& list) : m_list(list) {}

    void FillPointListFromRows(ABL::PointListIteratorC& itr)
    {
        ForEachRow(itr, [&] {
            if (itr.IsMarked()) {
                Add(itr.GetPointRef());
            }
        });
    }

    void FillPointListFromMap(const GSV::SelectionC& selection)
    {
        for (unsigned i = 0; i < selection.GetItemCount(); ++i) {
            Add(selection.GetItem(i).GetPointRef());
        }
    }

private:
    void Add(const ODM::DbTechnicalPointRefC& point)
    {
        constexpr int withHeight = 1;

        GMP::Point3DC position;
        // The null test must come first, as the id is read right after it. The set drops a record
        // that turns up twice, and the last condition drops one whose position can't be had with a
        // height.
        if (!point.IsNull() && m_seen.insert(point.GetUniqueId()).second &&
            ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(point, position, 1, withHeight)) {
            m_list.Points.push_back(Point::FromGmpPoint(position));
            // Both lists grow together, because users of PointList rely on equal indexes.
            m_list.PointIds.push_back(point.GetUniqueId());
        }
    }

    PointList& m_list;
    std::unordered_set<unsigned> m_seen;
};

}  // namespace

PointManagementController::PointManagementController(int jobKind) : DataSelectionController(jobKind, ABL::DMSettingsC())
{
}

void PointManagementController::MarkPoints(const PointCloudI& cloud)
{
    GUI::ListIteratorC& rows = *GetListIterator();
    for (unsigned i = 0; i < cloud.GetIdCount(); ++i) {
        // Ids that the job does not have are passed over, and a cloud without ids ticks nothing.
        // Marks that are already set stay.
        if (rows.SearchUnique(StringC(std::to_string(cloud.GetId(i))))) {
            rows.SetMarked(true);
        }
    }
    // The searches have moved the cursor, so it goes back to the start.
    rows.Reset();
}

void PointManagementController::OnInitController()
{
    DataSelectionController::OnInitController();
    if (GSV::SelectionC* selection = GetMapSelection()) {
        selection->SetSelectableTypes({GSV::OT_Point});
        selection->SetMultiSelectionMode(true);
        m_tapObserver.Attach(selection->GetSubject());
    }
}

void PointManagementController::OnControllerActivated()
{
    DataSelectionController::OnControllerActivated();
    GUI::ShowInfoText(StringC(AT_AppId, I_OCC_SELECT_POINTS_FROM_MAP_TOK));
}

void PointManagementController::OnControllerClosed(int exitCode)
{
    GUI::ShowInfoText(StringC());
    DataSelectionController::OnControllerClosed(exitCode);
}

void PointManagementController::OnTabChange(int entered, int left)
{
    // The choice is carried over before the base class handles the change, so the page entered
    // already has it.
    if (entered == PG_Map) {
        ShowTicksOnMap();
    } else if (left == PG_Map) {
        TickWhatIsOnMap();
    }
    DataSelectionController::OnTabChange(entered, left);
}

GSV::ObjectKeyC PointManagementController::GetMapKey(unsigned record) const
{
    return {GetModel()->GetDatabase(), GSV::OT_Point, record};
}

void PointManagementController::ShowTicksOnMap()
{
    auto& rows = static_cast<ABL::PointListIteratorC&>(*GetListIterator());
    // Cleared first, so that points whose tick was removed in the list vanish from the map's
    // selection too.
    GetMapSelection()->Clear();
    ForEachRow(rows, [&] {
        if (rows.IsMarked()) {
            GetMapSelection()->Select(GetMapKey(rows.GetPointRef().GetUniqueId()));
        }
    });
}

void PointManagementController::TickWhatIsOnMap()
{
    std::set<StringC> chosen;
    for (unsigned i = 0; i < GetMapSelection()->GetItemCount(); ++i) {
        chosen.insert(StringC(std::to_string(GetMapSelection()->GetItem(i).GetKey().id)));
    }
    GUI::ListIteratorC& rows = *GetListIterator();
    // Sets each row's mark either way. With 12 and 15 chosen on the map, row 12 gets its tick and
    // row 13 loses one it had.
    ForEachRow(rows, [&] { rows.SetMarked(chosen.contains(rows.GetUniqueStr())); });
}

/// All records of a point lie under one dot: a tap that shall take the point out means the one that is chosen.
void PointManagementController::OnTapped(unsigned id)
{
    GSV::SelectionC& selection = *GetMapSelection();
    const ODM::DbTechnicalPointRefC tapped = GLL::SelectionItemC(GetMapKey(id)).GetPointRef();
    if (tapped.IsNull()) {
        return;
    }
    for (auto record = tapped->GetAbstractPoint()->GetTechnicalPoints().Query(); !record.IsAtEnd(); record.Next()) {
        const ODM::DbTechnicalPointRefC other = record.Get();
        // Only records at the same place count; one of the same point that lies elsewhere stays
        // chosen. If 21 is chosen and the tap hits 34 at its place, both are deselected and the
        // dot is free.
        if (!(other == tapped) && selection.IsSelected(GetMapKey(other.GetUniqueId())) &&
            ABL::FindPlaceOfRow(other) == ABL::FindPlaceOfRow(tapped)) {
            selection.Deselect(GetMapKey(other.GetUniqueId()));
            selection.Deselect(GetMapKey(id));
        }
    }
}

bool PointManagementController::TakeSelection()
{
    constexpr unsigned message = 8005;

    // F1 may be pressed again after a refusal, so nothing of the earlier attempt may remain.
    m_pointList = {};
    auto* itr = dynamic_cast<ABL::PointListIteratorC*>(GetListIterator());
    const GSV::SelectionC* gsvSelection = GetMapSelection();
    if (!VERIFY(itr != 0) || !VERIFY(gsvSelection != 0)) {
        return false;
    }
    try {
        CollectorC collector(m_pointList);
        // The other page's copy may be out of date, as the two are matched only on a change of
        // page.
        if (GetActivePage() == PG_Map) {
            collector.FillPointListFromMap(*gsvSelection);
        } else {
            collector.FillPointListFromRows(*itr);
        }
        m_pointList.Name = itr->GetDatabase()->GetJobName();
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error, 0);
    }
    // Counts what was collected, not what was ticked: three ticked points without height make 0,
    // which is below a minimum of 1, and the screen stays open.
    if (m_pointList.Points.size() < m_uMinimumCount) {
        GUI::Tell(message,
                  StringC(AT_AppId, m_uMinimumCount > 1 ? M_PCC_MINIMUM_3_POINTS_TOK : M_PCC_MINIMUM_1_POINT_TOK));
        return false;
    }
    return true;
}

}  // namespace PCC
