// The lines in use, drawn in plan over those of the job.

#include "API_Assert.h"
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "RCL_PolarPoint.h"
#include "WP_ConfigContainer.h"
#include "WP_ObjectWizardModel.h"
#include "WP_RoadLayer.h"
#include "WP_RoadMapHandlerData.h"
#include "WP_WorkingCorridor.h"

#include <numbers>

namespace WP {

namespace {

constexpr const char* CENTRELINE_COLOUR = "#78BF4D";
constexpr const char* WORKING_LINE_COLOUR = "#F7931E";

// Each sampled part is a flat run of numbers, three to a point, and every two points that follow
// each other become one segment. A segment needs six values, hence the test on i + 5: a part of
// nine values gives segments at i = 0 and i = 3. A part with a single point gives an empty path,
// which is left out.
GMP::Polyline3DC ConvertStringlineto3DPolyline(const RCL::StringlineC& line)
{
    constexpr double tolerance = 0.01;

    GMP::Polyline3DC polyline;
    std::vector<std::vector<double>> parts;
    line.GetSampledGeometry(tolerance, tolerance, parts);
    for (const std::vector<double>& part : parts) {
        GMP::PathC path;
        for (std::size_t i = 0; i + 5 < part.size(); i += 3) {
            path.AddSegment(GMP::LineC({part[i], part[i + 1], part[i + 2]}, {part[i + 3], part[i + 4], part[i + 5]}));
        }
        if (!path.IsEmpty()) {
            polyline.AddPath(path);
        }
    }
    return polyline;
}

}  // namespace

// An invalid identity counts as not visible, so a caller can pass an empty one to DrawLine to have
// a line taken away.
bool RoadMapHandlerC::DetermineLineVisibilityByDisplaySetting(const ElementIdentityC& line) const
{
    return line.IsValid() &&
           GetGsvCtrl()->IsObjectTypeShown(line.GetSourceData() == SD_RoadJob ? GSV::OT_RoadElement : GSV::OT_Line);
}

// Puts the whole record back to its initial state, not only the item numbers, since DrawLine
// decides by m_id and m_iItem what is on the map.
void RoadMapHandlerC::RemoveLine(RoadLineInfoT& drawn)
{
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager();
    for (int* const item : {&drawn.m_iItem, &drawn.m_iArrow}) {
        if (*item > 0) {
            VERIFY(manager.RemoveAppData(*item));
        }
    }
    drawn = RoadLineInfoT();
}

// Brings one record in line with the wanted identity: a line that may not be shown is removed, the
// same line is left as it is, and another line takes over the existing map item or gets a new one.
void RoadMapHandlerC::DrawLine(RoadLineInfoT& drawn, const ElementIdentityC& id, const char* colour, bool arrow)
{
    if (!DetermineLineVisibilityByDisplaySetting(id)) {
        // The hidden objects change only if something had been drawn: the job's own line must then
        // come back in its place.
        if (drawn.m_id.IsValid()) {
            RemoveLine(drawn);
            UpdateLineVisibility();
        }
        return;
    }
    if (drawn.m_id == id) {
        return;
    }
    const auto layer = GetSelectedLayer().Cast<RoadLayerC>();
    const auto line = layer.IsNull() ? GMP::RefCountPtrC<RCL::StringlineC>() : layer->GetStringlineByIdentity(id);
    if (!VERIFY(!line.IsNull())) {
        return;
    }
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager();
    const GMP::Polyline3DC polyline = ConvertStringlineto3DPolyline(*line);
    // Set before UpdateLineVisibility, which reads the identity and the item to hide the job's
    // line underneath.
    drawn.m_id = id;
    if (drawn.m_iItem == 0) {
        drawn.m_iItem = manager.AddPolyline(polyline, GSV::LS_Solid, colour, line->GetName(), GSV::ADF_Selectable);
        // The arrow hangs on the item by its number, so it is added once with the item and not
        // again when the item is given another line.
        drawn.m_iArrow = arrow ? manager.AddDirectionArrow(drawn.m_iItem, 3, GSV::LS_Solid, 2.0) : 0;
    } else if (!VERIFY(manager.UpdateAppData(drawn.m_iItem, polyline, line->GetName()))) {
        // Also empties the record, so the update below shows the job's own line again and the next
        // call starts with a new item.
        RemoveLine(drawn);
    }
    UpdateLineVisibility();
}

void RoadMapHandlerC::UpdateCenterline()
{
    const auto layer = GetSelectedLayer();
    if (GetGsvCtrl() == nullptr || !VERIFY(!layer.IsNull())) {
        return;
    }
    const auto centreline = layer->GetCentreline();
    DrawLine(m_pData->m_centreline, {centreline.IsNull() ? 0 : centreline->GetUniqueId(), SD_RoadJob, nullptr},
             CENTRELINE_COLOUR, false);
    // The extension has the colour of the centreline while one is drawn, and that of the working
    // line otherwise. UpdateWorkingline keeps to the same rule.
    m_pData->m_centrelineExtension.m_colour =
        m_pData->m_centreline.m_id.IsValid() ? CENTRELINE_COLOUR : WORKING_LINE_COLOUR;
}

void RoadMapHandlerC::UpdateWorkingline()
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (!VERIFY(wizard != nullptr)) {
        return;
    }
    const ElementIdentityC line = wizard->GetSelectedLineId(LINE_Mid);
    // SelectLineInPlanAndOrbitalView may have marked a line for this role already. Its arrow and
    // record go before the working line is drawn with an arrow, or the map would show two. If the
    // line may not be shown, the marking stays.
    if (const auto selected = m_pData->m_roleLines.find(LINE_Mid);
        DetermineLineVisibilityByDisplaySetting(line) && selected != m_pData->m_roleLines.end()) {
        // The line brings an arrow of its own.
        RemoveLineArrow(selected->second);
        m_pData->m_roleLines.erase(selected);
    }
    DrawLine(m_pData->m_workingLine, line, WORKING_LINE_COLOUR, true);
    if (!m_pData->m_centreline.m_id.IsValid()) {
        m_pData->m_centrelineExtension.m_colour = WORKING_LINE_COLOUR;
    }
}

void RoadMapHandlerC::UpdateAdditionalLine()
{
    const ObjectWizardModelC* const wizard = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (VERIFY(wizard != nullptr)) {
        // Without a projection to a second line the empty identity makes DrawLine remove what was
        // drawn.
        DrawLine(m_pData->m_additionalLine,
                 wizard->IsCalcProjToSecondLine() ? wizard->GetSelectedLineId(LINE_2nd) : ElementIdentityC(), "black",
                 true);
    }
}

// Builds the whole list anew from two sources: lines excluded from the layer that no setting
// brings back, and lines that an item of this handler covers. It must run after every change to
// the three records.
void RoadMapHandlerC::UpdateLineVisibility()
{
    const auto layer = GetSelectedLayer();
    if (!VERIFY(GetGsvCtrl() != nullptr) || !VERIFY(!layer.IsNull())) {
        return;
    }
    const DataT& data = *m_pData;
    GSV::ObjectVecT hidden;
    for (unsigned i = 0; i < layer->GetStringlineCount(); ++i) {
        const auto line = layer->GetStringline(i);
        // An excluded line is still shown if all excluded lines are, or if it is the centreline
        // and that has its own setting.
        const bool isShown = line->IsIncluded() || data.m_bShowExcludedInPlan ||
                             (data.m_bShowExcludedCentreline && line->GetUniqueId() == layer->GetCentrelineId());
        if (!isShown && GetRoadJob() != nullptr) {
            hidden.push_back({GetRoadJob(), GSV::OT_RoadElement, line->GetUniqueId()});
        }
    }
    for (const RoadLineInfoT* const drawn : {&data.m_centreline, &data.m_workingLine, &data.m_additionalLine}) {
        if (drawn->m_id.IsValid() && drawn->m_iItem > 0) {
            hidden.push_back(GetMapKey(drawn->m_id));
        }
    }
    GetGsvCtrl()->SetHiddenObjects(hidden);
}

// Lays one line across the centreline at the chainage, as far to each side as the corridor
// reaches. If no place is found there, a line drawn earlier stays where it is.
void RoadMapHandlerC::UpdateWorkingCorridorLine(const RCL::ChainageC& chainage)
{
    const auto layer = GetSelectedLayer();
    if (!VERIFY(GetGsvCtrl() != nullptr) || !VERIFY(!layer.IsNull())) {
        return;
    }
    const auto centreline = layer->GetCentreline();
    RCL::DoubleC distance;
    if (centreline.IsNull() || !centreline->GetDistance(chainage, distance)) {
        return;
    }
    const auto place = centreline->ComputePoint(distance);
    if (place.IsNull() || place->GetExtStatus(0, RCL::ALN_Horizontal) != RCL::EXT_None) {
        return;
    }
    // A quarter turn is taken off the direction to look to the right: a direction of pi / 2 gives
    // 0. The left end uses the same angle with the reach negated.
    const RCL::DoubleC right = place->GetDirection(RCL::ALN_Horizontal) - std::numbers::pi / 2.0;
    const RCL::DoubleC reach = GetHzWorkingCorridor();
    const GSV::CoordPntVecT ends(RCL::PolarPoint(place->GetPoint(), right, reach, 0.0),
                                 RCL::PolarPoint(place->GetPoint(), right, -reach, 0.0));
    GSV::AppDataManagerC& manager = *GetGsvCtrl()->GetAppDataManager();
    // Item 0 means that nothing has been added yet. After that the same item is moved.
    if (m_pData->m_iCorridorLine == 0) {
        m_pData->m_iCorridorLine = manager.AddLine(ends, GSV::LS_Solid, "limegreen", GSV::ADF_NoFit);
    } else {
        VERIFY(manager.UpdateAppData(m_pData->m_iCorridorLine, ends));
    }
}

}  // namespace WP
