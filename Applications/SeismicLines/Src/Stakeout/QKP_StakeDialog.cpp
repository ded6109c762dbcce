/*
 * Builds the stakeout dialog with an added offset page, and the stake page whose list follows the
 * chosen track or, without tracks, the whole job. Filling the list first picks the point to go on
 * with, then loads the rows, selects that point and reports it to the controller. While the job's
 * list is being set up, m_bFilling mutes the selections made on the way. The line's azimuth comes
 * from the ends of the track or from neighbours in the list, which means moving the list's
 * selection and putting it back.
 */
#include "QKP_StakeDialog.h"

#include "ABL_DataManagementPointCtrl.h"
#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "GUI_Resource.h"
#include "ODM_DbTechnicalPointFilterList.h"
#include "QKP_ConfigModel.h"
#include "QKP_LineTools.h"
#include "QKP_OffsetPage.h"
#include "QKP_Seismic.h"
#include "QKP_Texts.h"
#include "STO_Grid.h"

#include <algorithm>
#include <cmath>

namespace QKP {
namespace {

/// To the next or the last row; from a point of the design to one of it: a check that was measured in between is not on
/// the way.
bool Step(ABL::DataManagementPointCtrlC& points, bool (ABL::DataManagementPointCtrlC::*step)(), bool inDesign)
{
    // Bounds the reading when many rows are deleted or not of the design. The search then counts
    // as failed, and the selection may stand on a skipped row, so callers select their point
    // again.
    constexpr int rowsLookedAt = 100;  // each is read on its own
    for (int row = 0; row < rowsLookedAt && (points.*step)(); ++row) {
        const ODM::DbTechnicalPointRefC point = points.GetRow();  // null when it was deleted in another list since
        if (!point.IsNull() && (!inDesign || ABL::IsGiven(point))) {
            return true;
        }
    }
    return false;
}

}  // namespace

QuakepinDialogC::QuakepinDialogC(QuakepinControllerC* controller, QuakepinModelC* model, int stakeValue)
    : GpsStakeoutDialogC(controller, model, stakeValue)
{
}

QuakepinControllerC& QuakepinDialogC::GetSeismicController() const
{
    // The cast holds because the constructor takes no other kind of controller.
    return static_cast<QuakepinControllerC&>(*GetController());
}

GUI::StandardDialogC* QuakepinDialogC::CreateStakePage()
{
    auto* const page = new SeismicStakePageDialogC(&GetSeismicController(), GetStakeValue());
    page->SetTitle(Text(TT_QKP_STAKE));
    page->SetHelpId(695);
    return page;
}

void QuakepinDialogC::SetTitle()
{
    GpsStakeoutDialogC::SetTitle(Text(T_QKP_NAME));
}

void QuakepinDialogC::OnInitDialog()
{
    auto* const offsets = new SeismicOffsetPageDialogC(&GetSeismicController());
    offsets->SetId(PG_Offset);
    VERIFY(AddPage(offsets, Text(TT_QKP_OFFSET_TOK),
                   GUI::GetAppResourceUrl(APP_ID, L"TabIcons/offset_$SCALEFACTOR$.png")));
    GpsStakeoutDialogC::OnInitDialog();
    SetKey(SHIFT_F5, Text(K_QKP_TURN));
}

void QuakepinDialogC::OnSHF5Pressed()
{
    GetSeismicController().ReverseDirection();
}

SeismicStakePageDialogC::SeismicStakePageDialogC(QuakepinControllerC* controller, int stakeValue)
    : GpsStakePageDialogC(APP_ID, controller, stakeValue), m_controller(*controller)
{
}

void SeismicStakePageDialogC::FillPointList()
{
    const QuakepinModelC& model = m_controller.GetSeismicModel();
    const TrackPointsT& track = model.m_tracks.m_points;
    ODM::DbTechnicalPointRefC chosen = model.GetTarget();
    // A target that is on the track is kept; only without one is a point looked for.
    if (chosen.IsNull() || !model.m_tracks.HasPoint(chosen.GetUniqueId())) {
        // The crew goes on behind the last peg, be it from yesterday: what lies before it was passed by.
        ODM::DbDatabaseC* const job = m_controller.GetStakeoutJob();
        const auto isStaked = [job](const TrackPointT& point) {
            return (ODM::DbTechnicalPointRefC(job, point.m_uId)->GetFlags() & ODM::DbTechnicalPointC::FL_Staked) != 0;
        };
        // The base of a reverse iterator is the element behind the one found. With A, B, C, D and
        // only B staked this gives C, even if A was left out. With none staked it gives A.
        auto next = std::find_if(track.rbegin(), track.rend(), isStaked).base();
        // The last point is staked, so the first one left out earlier is taken. If every point is
        // staked, or the track is empty, chosen stays as it was.
        if (next == track.end()) {
            next = std::ranges::find_if_not(track, isStaked);
        }
        if (next != track.end()) {
            chosen = ODM::DbTechnicalPointRefC(job, next->m_uId);
        }
    }
    SelectTrackPoint(chosen);
}

void SeismicStakePageDialogC::SelectTrackPoint(const ODM::DbTechnicalPointRefC& chosen)
{
    const QuakepinModelC& model = m_controller.GetSeismicModel();
    ABL::DataManagementPointCtrlC& points = *GetPointCtrl();
    if (model.GetConfigModel()->m_lines.m_bUseTracks && !model.m_tracks.m_points.empty()) {
        points.SetPoints(GetRecords(m_controller.GetStakeoutJob(), model.m_tracks.m_points));
    } else {
        // Configuring and selecting the first row may report targets that nobody chose; the flag
        // keeps them from the controller.
        m_bFilling = true;
        points.Configure(m_controller.GetStakeoutJob(), ABL::DMSettingsC());
        ShowJobOrder();
        SelectFirstPoint();
        m_bFilling = false;
    }
    // Comes after the filling, so that the wanted point replaces the first row. The call below
    // then reports the final choice.
    points.SelectPoint(chosen);
    OnTargetChanged(1, 0);
}

/// Points of a design were often stored in the same second: sorted the other way round they would stand as before.
void SeismicStakePageDialogC::ShowJobOrder()
{
    ODM::DbDatabaseC* const job = m_controller.GetStakeoutJob();
    ABL::DMPointFilterSettingC setting;
    // Without a stored setting the list stays as Configure has left it.
    if (!setting.ReadFromJob(job)) {
        return;
    }
    const int order = setting.GetOrder();
    // Orders come in pairs, the odd number upwards and the even one after it downwards. Upward
    // orders, and those of 0 or less, can go to the list as they are.
    if (order <= 0 || order % 2 == 1) {
        GetPointCtrl()->SetFilter(setting);
        return;
    }
    // Order 4, for instance, is queried as 3 and then reversed. Points that tie in the sort are
    // thereby turned round too: A, B becomes B, A.
    setting.SetOrder(order - 1);
    std::shared_ptr<ODM::DbTechnicalPointFilterListC> filters;
    std::shared_ptr<ODM::DbTechnicalPointSortCriterionC> upwards;
    setting.GetQuery(job, filters, upwards);
    std::vector<ODM::DbTechnicalPointRefC> points;
    for (auto point = ODM::DbTechnicalPointExtentC(job).Query(filters.get(), *upwards); !point.IsAtEnd();
         point.Next()) {
        points.push_back(point.Get());
    }
    std::ranges::reverse(points);
    GetPointCtrl()->SetPoints(points);
}

void SeismicStakePageDialogC::OnTargetChanged(int event, int value)
{
    if (!m_bFilling) {
        GpsStakePageDialogC::OnTargetChanged(event, value);
        m_controller.OnTargetChosen();
    }
}

double SeismicStakePageDialogC::FindLineAzimuth() const
{
    const QuakepinModelC& model = m_controller.GetSeismicModel();
    const TrackPointsT& track = model.m_tracks.m_points;
    if (model.GetConfigModel()->m_lines.m_bUseTracks && !track.empty()) {
        // A straight line from the first point to the last; bends between them don't count. With
        // the difference in x first, the angle runs clockwise from the y axis: from (0, 0) to (10,
        // 0) it is a quarter turn.
        const VertexT from = track.front().m_place, to = track.back().m_place;
        return CorrectAzimuth(std::atan2(to.m_dX - from.m_dX, to.m_dY - from.m_dY), 0.0);
    }
    ABL::DataManagementPointCtrlC& points = *GetPointCtrl();
    const ODM::DbTechnicalPointRefC chosen = points.GetRow();
    if (chosen.IsNull()) {
        return 0.0;
    }
    // Taken before the list is moved, as the rows read below replace the selected one.
    const SDI::PositionC here = STO::ToGrid(chosen->GetPosition());
    const bool isGiven = ABL::IsGiven(chosen);
    double azimuth = GMP::UNDEFINED;
    if (Step(points, &ABL::DataManagementPointCtrlC::Next, isGiven)) {
        // The failed step forward may have moved the selection over skipped rows, so the way back
        // has to start from the chosen point again.
        azimuth = STO::GetBearing(here, STO::ToGrid(points.GetRow()->GetPosition()));
    } else if (points.SelectPoint(chosen) && Step(points, &ABL::DataManagementPointCtrlC::Previous, isGiven)) {
        // Measured from the earlier point to this one, so the azimuth keeps the direction of the
        // list at its end too.
        azimuth = STO::GetBearing(STO::ToGrid(points.GetRow()->GetPosition()), here);
    }
    // Puts the user's selection back, whichever way the search went.
    points.SelectPoint(chosen);
    // A list without a usable neighbour gives 0, the same as one without a selection.
    return GMP::IsNAN(azimuth) ? 0.0 : CorrectAzimuth(azimuth, 0.0);
}

}  // namespace QKP
