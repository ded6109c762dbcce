/*
 * Lets the user mark points in a list or on a map and takes the marked ones as positions of a set.
 * Both pages work on the marks of the one iterator: the map is redrawn from them when it opens,
 * and a tap changes them first and the drawing afterwards. On closing, the marked points are
 * checked one after the other, and those from another job are then copied to the measurement job.
 * A check that fails, or a question answered with no, keeps the dialog open.
 */
#include "FWT_PointManagementController.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_DBCommonFunctions.h"
#include "ABL_PointListIterator.h"
#include "ABL_PointPlace.h"
#include "ABL_PointUse.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CVT_Converter.h"
#include "FWT_Texts.h"
#include "GLL_SelectionItem.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_MessageDialog.h"
#include "ODM_DbDatabase.h"
#include "ODM_StoreWhole.h"
#include "TPI_InstrumentSetup.h"

#include <algorithm>

namespace FWT {
namespace {

bool HasPlaceAndHeight(const ODM::DbTechnicalPointRefC& point)
{
    constexpr int space = 3;
    return point->GetPosition().GetNumOfDimensions() == space;
}

/// The job has this id elsewhere: then the set watches another point than whoever looks there.
bool ConfirmPlace(const ODM::DbTechnicalPointRefC& point, ODM::DbDatabaseC* job)
{
    const auto id = ODM::DbAbstractPointC::Find(job, point->GetName());
    const auto present = id.IsNull() ? ODM::DbTechnicalPointRefC() : ABL::FindPlace(id);
    if (present.IsNull()) {
        // Without a placed point of this name in the job there is nothing to compare, so nobody is
        // asked.
        return true;
    }
    constexpr unsigned number = 8023;
    SDI::PositionC there = ABL::GetPlace(present);
    SDI::PositionC here = point->GetPosition();
    try {
        // The distance has a meaning only when both places are in the same system. The conversion
        // works on local copies, so the stored points keep their coordinates.
        CVT::ConverterC().Convert(there);
        CVT::ConverterC().Convert(here);
    } catch (const CVT::ErrorC&) {
        return true;  // nobody can say how far
    }
    const double distance = GetSeparation(there, here);
    // The comparison is negated so that a distance that is not a number counts as near and raises
    // no question.
    return !(distance > ABL::FAR_FROM_MEAN) ||
           GUI::Ask(number, GUI::FormatText(AT_AppId, M_FWT_POINT_ELSEWHERE, job->GetJobName(), point->GetName(),
                                            GUI::FormatValue(distance)));
}

/// False when it can't be a position, and the user knows why.
bool CanBePosition(const ODM::DbTechnicalPointRefC& point, const StringC& stationId)
{
    constexpr int plan = 2;
    SDI::PositionC position = point->GetPosition();
    if (position.GetNumOfDimensions() < plan) {
        GUI::ShowHostMessage(HT_NoPlanCoordinates);
        return false;
    }
    if (position.GetNumOfDimensions() == plan) {
        constexpr unsigned number = 8016;
        GUI::Tell(number, GUI::FormatText(AT_AppId, M_FWT_POINT_WITHOUT_HEIGHT, point->GetName()),
                  GUI::MessageDialogC::MT_Error);
        return false;
    }
    // The instrument can't sight the point that it stands on.
    if (point->GetName() == stationId) {
        GUI::ShowHostMessage(HT_StationChosen, {point->GetName()});
        return false;
    }
    try {
        // This is a trial: the converted position is dropped, and what counts is whether the
        // conversion throws.
        CVT::ConverterC().Convert(position);
        return true;
    } catch (const CVT::ErrorC&) {
        GUI::ShowHostMessage(HT_CheckCoordinateSystem);
        return false;
    }
}

}  // namespace

void PointManagementController::OnInitController()
{
    SetTitle(StringC(AT_AppId, T_FWT_POINT_SELECTION));
    PointListController::OnInitController();
    // The map comes after the pages of the base class, as OnTabChange takes page 0 for the list.
    AddMap();
}

// The map marks the same points as the list.

void PointManagementController::AddMap()
{
    auto* const map = new GSV::GeospatialViewDialogC;
    map->GetGsvCtrl()->SetJobs({GetIterator()->GetDatabase()});
    m_pMapSelection = map->GetSelection();
    m_pMapSelection->SetSelectableTypes({GSV::OT_Point});
    m_pMapSelection->SetMultiSelectionMode(true);
    m_tapObserver.Attach(m_pMapSelection->GetSubject());
    VERIFY(AddPage(map, StringC(0, TT_MAP_TOK)));
}

void PointManagementController::OnTabChange(int entered, int left)
{
    const bool isList = entered == 0;
    if (!isList) {
        // Marks may have changed in the list while the map was hidden, so the map gets them anew
        // each time it is entered.
        ShowMarksOnMap();
    }
    for (const int key : {int(F4), int(SHIFT_F4), int(SHIFT_F5)}) {
        ShowKey(key, isList);
    }
    RefreshKeys();
    PointListController::OnTabChange(entered, left);
}

void PointManagementController::ShowMarksOnMap()
{
    m_pMapSelection->Clear();
    for (const unsigned id : GetIterator()->GetMarks()) {
        m_pMapSelection->Select({GetIterator()->GetDatabase(), GSV::OT_Point, id});
    }
}

/// Each dot of a point stands for it, also that of a round: one tap marks the point, the next one takes the mark away.
void PointManagementController::OnTapped(unsigned id)
{
    ODM::DbDatabaseC* const job = GetIterator()->GetDatabase();
    const ODM::DbTechnicalPointRefC tapped = GLL::SelectionItemC({job, GSV::OT_Point, id}).GetPointRef();
    if (tapped.IsNull()) {
        return;
    }
    std::set<unsigned> marks = GetIterator()->GetMarks();
    // The tapped dot may be marked itself or through the row that holds the place of its point.
    // With 7 marked as the place, a tap on dot 9 of the same point finds no 9, takes 7 away and
    // inserts nothing; the next tap on 9 inserts 7.
    if (marks.erase(tapped.GetUniqueId()) == 0) {
        const unsigned place = ABL::FindPlaceOfRow(tapped).GetUniqueId();
        if (marks.erase(place) == 0) {
            marks.insert(place);
        }
    }
    GetIterator()->SetMarks(std::move(marks));
    // Drawn again from the marks, as the marked row can be another dot than the tapped one.
    ShowMarksOnMap();
}

bool PointManagementController::ConfirmClose(bool leaving)
{
    if (!PointListController::ConfirmClose(leaving)) {
        return false;
    }
    // Who leaves without choosing needs no valid marks, so the checks and the copying are skipped.
    if (leaving) {
        return true;
    }
    const auto marked = GetMarkedPoints();
    if (marked->IsEmpty()) {  // the one under the cursor looks chosen
        constexpr unsigned number = 8020;
        GUI::Tell(number, StringC(AT_AppId, M_FWT_NO_PTS_SELECTED), GUI::MessageDialogC::MT_Error);
        return false;
    }
    // All points are checked before the first one is copied, so a point that is refused leaves the
    // measurement job unchanged.
    return CanBePositions(*marked) && CopyToMeasurementJob(*marked);
}

/// All that can be positions.
void PointManagementController::OnSHF4Pressed()
{
    PointListController::OnSHF4Pressed();
    TPI::InstrumentSetupC setup;
    setup.Get();
    const auto marked = GetMarkedPoints();
    std::set<unsigned> possible;
    for (bool isMore = !marked->IsEmpty(); isMore; isMore = marked->Advance()) {
        const ODM::DbTechnicalPointRefC point = marked->GetPointRef();
        // These are the tests of CanBePosition for dimensions and station, without its messages.
        // The conversion isn't tried before closing.
        if (HasPlaceAndHeight(point) && point->GetName() != setup.GetStationId()) {
            possible.insert(point.GetUniqueId());
        }
    }
    GetIterator()->SetMarks(std::move(possible));
    Update();
}

/// The cursor goes to the first one that can't.
bool PointManagementController::CanBePositions(ABL::PointListIteratorC& points)
{
    TPI::InstrumentSetupC setup;
    setup.Get();
    API::Log(LOG, 3, "Selectable points: %ld", long{GetIterator()->GetItemCount()});
    points.Reset();
    for (bool isMore = !points.IsEmpty(); isMore; isMore = points.Advance()) {
        API::Log(LOG, 3, " selected: %S", points.GetElementStr());
        if (!CanBePosition(points.GetPointRef(), setup.GetStationId())) {
            // The points come from an iterator of their own, so the one of the list has to be
            // moved separately to show the user which point was refused.
            GetIterator()->SearchUnique(points.GetUniqueStr());
            Update();
            return false;
        }
    }
    return true;
}

bool PointManagementController::CopyToMeasurementJob(ABL::PointListIteratorC& points)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    if (points.GetDatabase() == job) {
        return true;
    }
    std::vector<ODM::DbTechnicalPointRefC> chosen = GUIEx::ReadPoints(points);
    std::ranges::transform(chosen, chosen.begin(), ABL::FindMeanOrSelf);  // where the set will have them
    // The questions come before anything is stored, and the first no ends them. They compare the
    // mean, where there is one, as that is what would be copied.
    if (!std::ranges::all_of(chosen, [job](const auto& point) { return ConfirmPlace(point, job); })) {
        return false;
    }
    return ODM::StoreWhole(job, [&] {
        for (const ODM::DbTechnicalPointRefC& point : chosen) {
            // An id that the job already has is left as it is; if its place is far away, the user
            // has agreed to that in ConfirmPlace.
            if (!ODM::DbTechnicalPointC::Find(job, point->GetName()).IsNull()) {
                continue;
            }
            const auto copy = ABL::DBCommonFunctionsC::CopyPoint(points.GetDatabase(), job, point);
            if (copy.IsNull()) {
                return false;
            }
            // FindControlPoint looks for this class when the set is stored. Without it the copy
            // would not be found as the control point of its id.
            copy->SetCoordinateClass(SDI::PositionC::CC_Control);
        }
        return true;
    });
}

}  // namespace FWT
