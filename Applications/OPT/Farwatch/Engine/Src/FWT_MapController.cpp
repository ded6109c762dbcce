/*
 * Draws the targets of a measuring run on a map, with how far they have moved since their nominal
 * place. Refresh clears the drawing and builds it anew from the model: first the arrows of a
 * target, then its labelled symbol, which is selected when it is that target's turn. It runs when
 * the screen opens, at updates, and when the measuring controller renews its title.
 */
#include "FWT_MapController.h"

#include "ABL_SystemState.h"
#include "FWT_Line.h"
#include "FWT_MeasModel.h"
#include "FWT_MonitoringSet.h"
#include "FWT_Texts.h"
#include "GSV_AppDataManager.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GSV_Selection.h"
#include "GUI_Format.h"

#include <cmath>

namespace FWT {
namespace {

constexpr const char* ORANGE = "#f7931e";
constexpr const char* GREY = "#909090";
constexpr double SHORTEST = 0.001;  // metres

GSV::CoordPntVecT MakeLine(const Point& from, const Point& to)
{
    return {from.ToSDI(), to.ToSDI()};
}

/// On a map of the site nobody sees millimetres, nor that a prism has sunk.
StringC GetLabel(const Position& position, bool isMean)
{
    const StringC moved = GUI::FormatValue(Line(position.GetCoordinates(), position.GetLastMeasured()).Length());
    return !position.m_bLastMeasured ? position.GetName()
           : isMean                  ? position.GetName() + "  " + GUI::FormatText(AT_AppId, V_FWT_MEAN, moved)
                                     : position.GetName() + "  " + moved;
}

}  // namespace

MapController::MapController()
{
    auto* const dialog = new GSV::GeospatialViewDialogC;
    m_pGsv = dialog->GetGsvCtrl();
    AddDialog(1, dialog, true);
}

bool MapController::SetModel(GUI::ModelC* model)
{
    // Refusing other models here lets GetMeasModel cast without a check.
    return dynamic_cast<MeasModel*>(model) != nullptr && ControllerC::SetModel(model);
}

MeasModel& MapController::GetMeasModel() const
{
    return static_cast<MeasModel&>(*GetModel());
}

void MapController::OnInitController()
{
    if (ABL_SystemState()->HasOption(ABL::SystemStateC::OP_OverviewCamera)) {
        m_pGsv->OfferViewType(GSV::VT_Camera);
    }
    Setup(*m_pGsv);
    Refresh();
    ControllerC::OnInitController();
}

void MapController::OnUpdate()
{
    Refresh();
    ControllerC::OnUpdate();
}

void MapController::Setup(GSV::GeospatialViewCtrlC& map)
{
    map.OfferViewType(GSV::VT_Plan);
    map.OfferViewType(GSV::VT_Navigation);
}

void MapController::Refresh()
{
    MeasModel& model = GetMeasModel();
    // Null for a set of another kind; then only the names are drawn, since DrawPosition needs a
    // monitoring set for the alignment.
    const auto set = std::dynamic_pointer_cast<MonitoringSet>(model.GetPositionSet());
    const MeasModel::PositionData* const current = model.GetCurrent();
    GSV::AppDataManagerC& drawing = *m_pGsv->GetAppDataManager();
    // Without this, symbols would pile up with every refresh.
    drawing.Clear();
    for (const PositionPtrT& position : *model.GetPositionSet()->GetCollection()) {
        if (set != nullptr) {
            DrawPosition(*position, *set, drawing);
        }
        const int id = DrawName(*position, drawing);
        if (current != nullptr && current->Pos == position) {
            m_pGsv->GetSelection()->Select({nullptr, GSV::OT_AppData, static_cast<unsigned>(id)});
        }
    }
}

int MapController::DrawName(const Position& position, GSV::AppDataManagerC& map, bool isMean)
{
    return map.AddSymbol(position.GetCoordinates(), GSV::SYM_NominalPoint, GetLabel(position, isMean));
}

void MapController::DrawPosition(const Position& position, const MonitoringSet& set, GSV::AppDataManagerC& map)
{
    const Point nominal = position.GetCoordinates();
    // An unmeasured target counts as unmoved: the movement has length 0, and of the arrows only
    // that of the alignment is drawn.
    const Point measured = position.m_bLastMeasured ? Point(position.GetLastMeasured()) : nominal;
    Line moved(nominal, measured);

    // The target's own azimuth goes before the one of the set.
    const AlignmentAzimuth azimuth =
        position.m_alignmentAzimuth.IsActive() ? position.m_alignmentAzimuth : set.GetAlignmentAz();
    if (azimuth.IsActive()) {
        // A little longer than the movement, and never without length: 0.1 m moved gives 0.12 m,
        // none gives 0.01 m. The azimuth turns from Y towards X, hence the sine for X.
        const double length = 1.1 * moved.Length() + 0.01;
        const Line alignment(nominal, {nominal.GetX() + std::sin(azimuth.GetAzimuth()) * length,
                                       nominal.GetY() + std::cos(azimuth.GetAzimuth()) * length, nominal.GetZ()});
        map.AddArrow(MakeLine(alignment.GetStart(), alignment.GetEnd()), GSV::LS_Dashed, 3, ORANGE);
        // The foot splits the movement into a part across the alignment and one along it. The
        // alignment is level, so a change in height belongs to the part across.
        const Point foot = alignment.Project3D(measured);
        for (const Line& part : {Line(foot, measured), Line(foot, nominal)}) {
            if (part.Length() > SHORTEST) {
                map.AddLine(MakeLine(part.GetStart(), part.GetEnd()), GSV::LS_Dotted, ORANGE);
            }
        }
    }
    if (position.m_bLastMeasured) {
        // A target that has hardly moved would leave the arrow next to no length.
        if (moved.Length() < SHORTEST) {
            moved = moved.Enlarge(SHORTEST);
        }
        map.AddArrow(MakeLine(moved.GetStart(), moved.GetEnd()), GSV::LS_Solid, 3, GREY);
        map.AddSymbol(measured.ToSDI(), GSV::SYM_MeasuredPoint);
    }
}

}  // namespace FWT
