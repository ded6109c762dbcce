/*
 * Draws the rods of the model on the map and keeps the drawing up to date. DrawHelperC observes
 * the model: a notification erases the old items, and NF_Points draws the current state anew. The
 * ids of the items are collected in m_items while drawing, since erasing depends on them. MapPageC
 * owns the helper and sets up the view around it.
 */
#include "OCL_Map.h"

#include "ABLEx_GsvTool.h"
#include "ABL_SystemState.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GUI_Format.h"
#include "OCL_Model.h"

namespace OCL {

DrawHelperC::DrawHelperC(GSV::GeospatialViewCtrlC& map, OCLModelC& model)
    : m_map(map), m_model(model), m_observer([this](int code, int) {
          // Erasing comes first for every code, so a reset such as NF_Reset leaves an empty map,
          // and NF_Points doesn't draw over older items.
          Erase();
          if (code == OCLModelC::NF_Points) {
              Draw();
          }
      })
{
    m_observer.Attach(model.GetRodSubject());
    // The model may already hold points when the map is opened, and no notification would come for
    // those.
    Draw();
}

void DrawHelperC::Erase()
{
    // The exchange empties m_items before the loop starts, so no id can be removed twice.
    for (const int item : std::exchange(m_items, {})) {
        m_map.GetAppDataManager()->RemoveAppData(item);
    }
    m_map.ShowInfoText(false);
}

void DrawHelperC::DrawPoint(const RodPointC& point, int symbol, const StringC& label)
{
    // The reflector still to be measured is part of the rod too, but has no place to draw yet.
    if (point.HasCoordinates()) {
        m_items.push_back(
            m_map.GetAppDataManager()->AddSymbol(point.m_place, static_cast<GSV::SymbolT>(symbol), label));
    }
}

void DrawHelperC::DrawRod(const RodC& rod, int lineStyle)
{
    // A tip is calculated from measured reflectors, so with one present the first two points can
    // be taken without a check. The line runs from R1 through R2 to the tip.
    if (!rod.m_tip) {
        return;
    }
    GSV::CoordPntVecT line(rod.m_points[0].m_place, rod.m_points[1].m_place);
    line.push_back(rod.m_tip->m_point.m_place);
    m_items.push_back(m_map.GetAppDataManager()->AddLine(line, lineStyle, "black"));
}

void DrawHelperC::Draw()
{
    const StringC newPoint(APP_ID, V_OCL_NEW_POINT);
    const bool isAuxiliary = m_model.GetMode() == OCLModelC::MD_AuxiliaryRod;
    for (const RodC& rod : m_model.GetRods()) {
        DrawRod(rod, GSV::LS_Solid);
        for (const RodPointC& reflector : rod.m_points) {
            DrawPoint(reflector, GSV::SYM_MeasuredPoint);
        }
        // In auxiliary rod mode the tips of the measured rods are intermediate points, drawn with
        // another symbol and no label. The new point is then the tip of the auxiliary rod, drawn
        // below.
        if (rod.m_tip) {
            DrawPoint(rod.m_tip->m_point, isAuxiliary ? GSV::SYM_HiddenPoint : GSV::SYM_NewPoint,
                      isAuxiliary ? StringC() : newPoint);
        }
    }
    if (m_model.GetAuxRod().m_tip) {
        DrawRod(m_model.GetAuxRod(), GSV::LS_Dotted);
        DrawPoint(m_model.GetAuxRod().m_tip->m_point, GSV::SYM_NewPoint, newPoint);
    }
    if (const auto& hiddenPoint = m_model.GetResultRod().m_tip) {
        m_map.SetInfoText(GUI::FormatText(APP_ID, L_OCL_QUALITY, GUI::FormatValue(hiddenPoint->GetQuality())));
        m_map.ShowInfoText(true);
    }
}

MapPageC::MapPageC(OCLModelC& model) : m_drawing(*GetGsvCtrl(), model)
{
    GSV::GeospatialViewCtrlC& map = *GetGsvCtrl();
    map.SetJob(ABL::JobHelperRefC());
    map.OfferViewType(GSV::VT_Navigation);
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        map.OfferViewType(GSV::VT_Camera);
    }
    constexpr unsigned allGroups = 4095;
    ABLEx::GsvTool(&map).AddStandardItems(allGroups);
}

void MapPageC::ShowHiddenPoint(const RodC& rod)
{
    constexpr double radius = 3.0;
    // Without a calculated tip the view stays where it is.
    if (rod.m_tip) {
        GetGsvCtrl()->ShowPlace(rod.m_tip->m_point.m_place, radius);
    }
}

}  // namespace OCL
