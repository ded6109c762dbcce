/*
 * Keeps the stakeout on a track: which points the map shows, which comes next, how the line runs
 * and when the track is changed, turned or read again. The model holds the present track and its
 * neighbours, m_unstaked what is left of the present one, and m_uRevision the state of the job
 * they stand for; UseTracks and ShowTracks bring these into step. Outside line mode the overrides
 * hand over to the base class. New tracks have to be in place, with their zones, before a point is
 * chosen, and the line is aligned last.
 */
#include "ABL_DMPointFilterSetting.h"
#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PointPlace.h"
#include "ABL_ReportDbError.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbKind.h"
#include "QKP_ConfigModel.h"
#include "QKP_Messages.h"
#include "QKP_Seismic.h"
#include "QKP_StakeDialog.h"
#include "STO_StakeCalculator.h"

#include <algorithm>

namespace QKP {

bool QuakepinControllerC::IsLineMode() const
{
    const QuakepinModelC& model = GetSeismicModel();
    // The setting alone is not enough: without points read, everything falls back to the stakeout
    // without tracks.
    return model.GetConfigModel()->m_lines.m_bUseTracks && !model.m_tracks.m_points.empty();
}

/// The map has the present track and its neighbours, from which one is chosen by a tap.
void QuakepinControllerC::ShowTracks()
{
    if (!IsLineMode()) {
        return;
    }
    const TracksT& tracks = GetSeismicModel().m_tracks;
    GSV::ObjectVecT objects;
    for (const TrackPointsT* const track : {&tracks.m_previous, &tracks.m_points, &tracks.m_next}) {
        for (const TrackPointT& point : *track) {
            objects.push_back({GetStakeoutJob(), GSV::OT_Point, point.m_uId});
        }
    }
    GetGsvCtrl()->SetObjects(objects);
    m_unstaked.Read(GetStakeoutJob(), tracks.m_points);
    // Goes with the points just read; HasDesignChanged looks only at what came later.
    m_uRevision = GetStakeoutJob()->GetRevision();
}

bool QuakepinControllerC::FindNextPoint(const SDI::PositionC& position, bool onlyUnstaked,
                                        ODM::DbTechnicalPointRefC& point)
{
    if (!IsLineMode()) {
        return GpsStakeoutControllerC::FindNextPoint(position, onlyUnstaked, point);
    }
    // Without a position nothing is nearest, and the caller's point stays as it was.
    if (position.GetCoordinates().IsEmpty()) {
        return false;
    }
    const VertexT place{position.GetEasting(), position.GetNorthing()};
    const TrackPointT* const nearest =
        onlyUnstaked ? m_unstaked.FindNearest(place) : FindNearest(GetSeismicModel().m_tracks.m_points, place);
    if (nearest != nullptr) {
        point = ODM::DbTechnicalPointRefC(GetStakeoutJob(), nearest->m_uId);
    }
    return nearest != nullptr;
}

void QuakepinControllerC::PassTarget()
{
    Reset();
    SeismicStakePageDialogC& page = *GetStakePage();
    if (!IsLineMode()) {
        if (!StepOn()) {
            page.SetNoPoint();
        }
        return;
    }
    const QuakepinModelC& model = GetSeismicModel();
    ODM::DbTechnicalPointRefC next;
    // PassBy takes the target out and gives the point that follows it. If none does, the nearest
    // of those left is looked for from the target's place, so points skipped earlier get their
    // turn.
    if (const TrackPointT* const behind = m_unstaked.PassBy(model.GetTarget().GetUniqueId())) {
        next = ODM::DbTechnicalPointRefC(GetStakeoutJob(), behind->m_uId);
    } else {
        FindNextPoint(model.GetTargetPosition(), true, next);
    }
    if (!page.SetPoint(next)) {
        page.SetNoPoint();
    }
}

bool QuakepinControllerC::BuildOrientationLine()
{
    QuakepinModelC& model = GetSeismicModel();
    const TrackPointsT& track = model.m_tracks.m_points;
    if (!IsLineMode() || model.GetConfigModel()->GetOrientation() != ConfigModelC::OT_Line || track.size() < 2) {
        return GpsStakeoutControllerC::BuildOrientationLine();
    }
    const auto toPoint = [](const TrackPointT& point) {
        return GMP::Point3DC(point.m_place.m_dX, point.m_place.m_dY, GMP::UNDEFINED);
    };
    GMP::LineC line;
    // Only the two ends count. Points at (0,0), (10,1) and (20,0) give a line from (0,0) to
    // (20,0), and after a reversal one from (20,0) to (0,0). Heights are left undefined.
    line.Create(toPoint(track.front()), toPoint(track.back()));
    model.SetOriLine(line);
    return !line.IsEmpty();
}

/// The same target, seen along a line that has turned.
void QuakepinControllerC::AlignAgain()
{
    if (GetSeismicModel().GetConfigModel()->GetOrientation() == ConfigModelC::OT_Line && BuildOrientationLine()) {
        // The calculator is given the line explicitly after the model has it; only then does a new
        // calculation follow the turn.
        GetStakeCalculator()->SetAlignment(GetSeismicModel().GetOriLine());
        Recalculate();
    }
}

void QuakepinControllerC::ReverseDirection()
{
    SeismicStakePageDialogC* const page = GetStakePage();
    // With fewer than two points there is no order to turn.
    if (page == nullptr || page->GetPointCtrl()->GetCount() < 2) {
        return;
    }
    if (IsLineMode()) {
        int& direction = GetSeismicModel().GetConfigModel()->m_lines.m_nTrackDirection;
        direction = direction == 0 ? 1 : 0;
        // Track and remaining points are turned together, since the next point is taken from the
        // one and the line from the other. The direction is kept in the settings because
        // ReadTracks goes by it later.
        GetSeismicModel().m_tracks.Reverse();
        m_unstaked.Reverse();
        TellLinesChanged();
    } else if (!ReverseJobOrder()) {
        return;
    }
    // Asked before the list is filled, which may bring another target. One that was known before
    // ends with no control zones listed, which RenewTracks reads as answered.
    const bool isKnown = !GetSeismicModel().GetTarget().IsNull();
    page->FillPointList();  // at the end of a track, what is left on the way back
    if (isKnown) {
        GetSeismicModel().m_vecControlInsideZones.clear();
    }
    AlignAgain();
}

bool QuakepinControllerC::ReverseJobOrder()
{
    constexpr unsigned noTurn = 8016;
    ODM::DbDatabaseC* const job = GetStakeoutJob();
    try {
        ABL::DMPointFilterSettingC setting;
        setting.ReadFromJob(job);
        const int order = setting.GetOrder();
        // Only orders in this range come in pairs; for others the user is told, and
        // ReverseDirection stops without touching the list.
        if (order < ABL::DMPointFilterSettingC::PO_Id || order > ABL::DMPointFilterSettingC::PO_TimeDown) {
            GUI::Tell(noTurn, Text(M_QKP_NO_TURN));
            return false;
        }
        // An odd order and the even one after it belong together: 3 becomes 4, and 4 becomes 3
        // again.
        setting.SetOrder(order % 2 == 1 ? order + 1 : order - 1);  // each order is followed by its reverse
        return setting.WriteToJob(job);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

bool QuakepinControllerC::OnMapSelection(int id, int type)
{
    constexpr unsigned changeTrack = 8017;
    const GSV::SelectionC& selection = *GetGsvCtrl()->GetSelection();
    if (!IsLineMode() || type != GSV::OT_Point || selection.GetItemCount() == 0) {
        return GpsStakeoutControllerC::OnMapSelection(id, type);
    }
    const TracksT& tracks = GetSeismicModel().m_tracks;
    // Of several selected items the last one counts.
    const auto tapped = ABL::FindPlaceOfRow(selection.GetItem(selection.GetItemCount() - 1).GetPointRef());
    if (tapped.IsNull() || tracks.HasPoint(tapped.GetUniqueId())) {
        return GpsStakeoutControllerC::OnMapSelection(id, type);
    }
    // The track is the start of the point's name, as long as the present track's name. With
    // present track "1001", a tap on "10020015" gives "1002", so track names must have equal
    // length.
    const StringC track = tapped->GetName().Left(tracks.m_strName.GetLength());
    m_bMessageOpen = true;
    const bool isWanted = GUI::Ask(changeTrack, GUI::FormatText(APP_ID, M_QKP_CHANGE_TRACK, track, tracks.m_strName));
    m_bMessageOpen = false;
    if (isWanted) {
        SwitchTrack(track, tapped);
    }
    RunDeferredCheck();
    // The tap is used up even when the answer was no, and the base class doesn't see it.
    return true;
}

TracksT QuakepinControllerC::ReadTracks(const StringC& track) const
{
    const bool isDescending = GetSeismicModel().GetConfigModel()->m_lines.m_nTrackDirection == 1;
    try {
        return FindTracks(ReadTrackPoints(GetStakeoutJob()), track, isDescending);
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        // Callers recognise the failure by the empty points and keep the tracks they have.
        return {};
    }
}

bool QuakepinControllerC::UseTracks(TracksT tracks)
{
    // Replaced first, because the map and the zones around the tracks are both taken from the
    // model. On false, callers must not go on to choose a point.
    GetSeismicModel().m_tracks = std::move(tracks);
    ShowTracks();
    const bool isWatched = GetSeismicModel().UpdateControlTestZones(true);
    if (!isWatched) {
        EndUnwatched();
    }
    return isWatched;
}

void QuakepinControllerC::SwitchTrack(const StringC& track, const ODM::DbTechnicalPointRefC& tapped)
{
    ConfigModelC::LineSettingsT& lines = GetSeismicModel().GetConfigModel()->m_lines;
    // Read before any setting changes, so that a failure leaves the present track in use.
    TracksT tracks = ReadTracks(track);
    if (tracks.m_points.empty()) {
        return;
    }
    // Points 1, 2, 3 with 3 tapped become 3, 2, 1, and the direction flips with them. A single
    // point is both ends at once and turns nothing.
    if (tracks.m_points.size() > 1 && tracks.m_points.back().m_uId == tapped.GetUniqueId()) {
        tracks.Reverse();  // the crew begins at this end
        lines.m_nTrackDirection = lines.m_nTrackDirection == 0 ? 1 : 0;
    }
    lines.m_strTrack = track;
    TellLinesChanged();
    // Has to come before UseTracks, where ShowTracks reads the new track's points into it.
    m_unstaked = {};  // nothing was passed by on this one
    // First the zones around the new track, then the point that is tested with them.
    if (UseTracks(std::move(tracks))) {
        GetStakePage()->SelectTrackPoint(tapped);
        AlignAgain();
    }
}

/// Since the tracks were read: the list that opens from the stake page makes, corrects and deletes points, too.
bool QuakepinControllerC::HasDesignChanged() const
{
    ODM::DbDatabaseC* const job = GetStakeoutJob();
    const auto changes = job->GetChanges(m_uRevision);
    // When the job can't list its changes, the design counts as changed. Otherwise a point of the
    // tracks shown, corrected or deleted, is enough, or a technical point that is given, which may
    // be new to a track.
    return !changes || std::ranges::any_of(*changes, [&](const auto& change) {
        return GetSeismicModel().m_tracks.HasPoint(change.m_uId) ||
               (change.m_iKind == ODM::DK_TechnicalPoint && ABL::IsGiven({job, change.m_uId}));
    });
}

void QuakepinControllerC::RenewTracks()
{
    QuakepinModelC& model = GetSeismicModel();
    // Target, its place on the track and the answer are noted now, because UseTracks and the
    // choice below replace what they are read from.
    const unsigned target = model.GetTarget().GetUniqueId();
    const bool wasOnTrack = model.m_tracks.HasPoint(target);
    const bool isAnswered = model.m_vecControlInsideZones.empty();  // whether to stake it in its zone
    TracksT tracks = ReadTracks(model.m_tracks.m_strName);
    // If nothing could be read, old tracks and old revision stay together.
    if (tracks.m_points.empty() || !UseTracks(std::move(tracks))) {
        return;
    }
    const bool isOnTrack = model.m_tracks.HasPoint(target);
    if (isOnTrack) {
        GetStakePage()->FillPointList();
    } else {
        OnTargetChosen();  // one that was typed for another track and chosen stays the target
    }
    // The earlier answer holds only while the target is on the track as before. If it has been
    // dropped from the track, or come onto it, the zones found stay listed.
    if (isAnswered && isOnTrack == wasOnTrack) {
        model.m_vecControlInsideZones.clear();  // he knows where it lies
    }
    // Even with the same target, the first or last point may have moved, and the line with it.
    AlignAgain();
}

}  // namespace QKP
