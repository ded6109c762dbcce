/*
 * Draws the pipeline on the map: the reference line, dash-dotted pipes between neighbouring welds,
 * dashed bends, and the track from a position to the reference line. SetMap has to come first,
 * since the drawing goes through the map it stores. ReadBends keeps the bends in memory, and Draw
 * rebuilds pipes and bends from them and from the weld list the model points to. The ids of the
 * drawn lines lead back to item ids, so a selected pipe can offer its item just as a selected weld
 * does.
 */
#include "DCW_PipelineMap.h"

#include "ABL_DBCommonFunctions.h"
#include "ABL_TapMapCommand.h"
#include "API_Assert.h"
#include "DCW_ItemDetails.h"
#include "DCW_Message.h"
#include "DCW_Model.h"
#include "DCW_WeldList.h"
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GTK_Model.h"
#include "GUI_Controller.h"
#include "TLY_AskJob.h"
#include "TLY_ItemId.h"

#include <unordered_map>

namespace DCW {
namespace {

constexpr const char* REFERENCE = "darkorange";
constexpr const char* PIPE = "black";

// Leads the context menu entry to ShowItemDetails. It holds a plain reference, so the PipelineMapC
// must live as long as the entry can be used.
class ItemDetailsCommandC : public ABL::TapMapCommandC {
public:
    explicit ItemDetailsCommandC(PipelineMapC& map) : m_map(map) {}

    bool Execute() override
    {
        m_map.ShowItemDetails();
        return true;
    }
    // Stays available with nothing chosen, because ShowItemDetails answers that case with a
    // message.
    bool CanExecute() const override { return true; }

private:
    PipelineMapC& m_map;
};

// Empty for a null weld as well as for a point without a known position, so callers can pass a
// missing neighbour unchecked.
std::optional<GMP::Point3DC> GetPlace(const WeldRowDataC* weld)
{
    GMP::Point3DC place;
    const bool isKnown =
        weld != nullptr && ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(weld->m_refTP, place, 0, 0);
    return isKnown ? std::optional(place) : std::nullopt;
}

/// Of the reference line.
bool HasProfile(const PipelineModelC& model)
{
    const GTK::GtkReferenceGeometryC* line = model.GetGtkModel().GetReferenceGeometry();
    return line != nullptr && line->GetGeometryType() == GTK::RT_Line3D;
}

}  // namespace

PipelineMapC::PipelineMapC(PipelineModelC& model, GUI::ControllerC& screen)
    : m_model(model), m_screen(screen), m_selectionObserver([this](int, int) { TakeSelection(); })
{
}

void PipelineMapC::SetMap(GSV::GeospatialViewCtrlC& map)
{
    constexpr int details = 770;
    m_pMap = &map;
    // Pipes and bends are drawn as application data, so that type has to be selectable besides the
    // weld points.
    map.GetSelection()->SetSelectableTypes({GSV::OT_Point, GSV::OT_AppData});
    m_selectionObserver.Attach(map.GetSelection()->GetSubject());
    VERIFY(map.AddContextMenuItem(new ItemDetailsCommandC(*this), StringC(APP_ID, K_DCW_DETAILS_TOK), details));
}

void PipelineMapC::DrawReferenceLine()
{
    const GTK::GtkReferenceGeometryC* line = m_model.GetGtkModel().GetReferenceGeometry();
    if (line == nullptr) {
        return;
    }
    // The target of the export has to suit the line: a 3D polyline for one with a profile,
    // otherwise a flat one.
    const GMP::RefCountPtrC<GMP::PolycurveC> curve = HasProfile(m_model)
                                                         ? GMP::RefCountPtrC<GMP::PolycurveC>(new GMP::Polyline3DC)
                                                         : GMP::RefCountPtrC<GMP::PolycurveC>(new GMP::Polyline2DC);
    if (VERIFY(line->ExportGeometry(*curve) == 0)) {
        // The id is not kept in m_itemsByLine, so Draw leaves the reference line in place.
        m_pMap->GetAppDataManager()->AddPolyline(*curve, GSV::LS_Solid, REFERENCE);
    }
}

void PipelineMapC::ReadBends()
{
    // Without item ids the bends are emptied and DrawBends draws none. The qualified name is
    // needed because the member function hides the free one.
    m_bends = m_model.m_bUseItemId ? TLY::AskJob([this] { return DCW::ReadBends(m_model); }) : std::vector<BendT>();
}

void PipelineMapC::Draw()
{
    // The lines of the last drawing have to go before the map of ids is cleared, as nothing else
    // knows their ids.
    for (const auto& [id, item] : m_itemsByLine) {
        m_pMap->GetAppDataManager()->RemoveAppData(id);
    }
    m_itemsByLine.clear();
    DrawWelds();
    TLY::AskJob([this] {
        DrawBends();
        return true;
    });
}

void PipelineMapC::AddLine(const std::vector<GMP::Point3DC>& points, int style, const StringC& itemId)
{
    GSV::CoordPntVecT line;
    for (const GMP::Point3DC& point : points) {
        line.push_back(point);
    }
    m_itemsByLine[m_pMap->GetAppDataManager()->AddLine(line, style, PIPE, GSV::ADF_Selectable)] = itemId;
}

// Joins a weld to the row before it if both have a place and share a section number above 0.
// Sections 1, 1, 2, 0, 0 give one line, between the first two rows.
void PipelineMapC::DrawWelds()
{
    const WeldListIteratorC& welds = *m_model.m_pWeldListIter;
    const WeldRowDataC* previous = nullptr;
    std::optional<GMP::Point3DC> from;
    for (int i = 0; const WeldRowDataC* weld = welds.GetWeldRowData(i); ++i) {
        const std::optional<GMP::Point3DC> to = TLY::AskJob([weld] { return GetPlace(weld); });
        if (previous != nullptr && weld->m_iSection > 0 && weld->m_iSection == previous->m_iSection && from && to) {
            // The pipe between the two is the joint behind the later weld. Its id comes from
            // m_weld because the row's own m_strJointBehind may hold the text for none.
            AddLine({*from, *to}, GSV::LS_DashDotted, weld->m_weld.m_strJointBehind);
        }
        previous = weld;
        from = to;
    }
}

void PipelineMapC::DrawBends()
{
    struct EndsT {
        const WeldRowDataC* m_pBehind = nullptr;
        const WeldRowDataC* m_pAhead = nullptr;
    };
    std::unordered_map<std::wstring, EndsT> ends;  // by the joint or bend
    // At another place there may be a joint of the same name: two welds that follow each other belong together.
    const auto add = [&ends](const StringC& joint, const EndsT& found) {
        EndsT& known = ends[TLY::FoldItemId(joint)];
        const bool isKnown = known.m_pBehind != nullptr || known.m_pAhead != nullptr;
        const bool isWhole = known.m_pBehind != nullptr && known.m_pAhead != nullptr;
        // The first finding stays unless a later one knows both welds. If A and B share joint J, A
        // brings {A, B}, and the {null, B} that B brings next changes nothing.
        if (!isKnown || (!isWhole && found.m_pBehind != nullptr && found.m_pAhead != nullptr)) {
            known = found;
        }
    };
    const WeldListIteratorC& welds = *m_model.m_pWeldListIter;
    for (int i = 0; const WeldRowDataC* weld = welds.GetWeldRowData(i); ++i) {
        if (weld->m_bValid) {
            const WeldRowDataC* next = welds.GetWeldRowData(i + 1);
            const bool isJoined = next != nullptr && weld->m_iSection > 0 && next->m_iSection == weld->m_iSection;
            add(weld->m_strJointBehind, {nullptr, weld});
            add(weld->m_strJointAhead, {weld, isJoined ? next : nullptr});
        }
    }
    for (const BendT& bend : m_bends) {
        std::vector<GMP::Point3DC> points;
        for (const ODM::DbTechnicalPointRefC& point : GetRows(bend.m_points)) {
            GMP::Point3DC place;
            if (ABL::DBCommonFunctionsC::GetPoint3dFromTechPointRef(point, place, 0, 0)) {
                points.push_back(place);
            }
        }
        if (points.size() > 1) {
            // An unknown id gives two null pointers, which GetPlace turns into missing places for
            // ArrangeBend.
            const auto [behind, ahead] = ends[TLY::FoldItemId(bend.m_strItemId)];
            AddLine(ArrangeBend(std::move(points), GetPlace(behind), GetPlace(ahead)), GSV::LS_Dashed,
                    bend.m_strItemId);
        }
    }
}

// Draws a dotted line from the position to its foot, and beyond an end also a dashed one from the
// foot back to that end. The old lines are removed first, so an early return leaves no track on
// the map.
void PipelineMapC::RefreshTrackPos(const ReferenceLineC& line, const GMP::Point3DC& position,
                                   const std::optional<ReferenceLineC::PlaceT>& place)
{
    using PlaceT = ReferenceLineC::PlaceT;
    GSV::AppDataManagerC* drawing = m_pMap->GetAppDataManager();
    for (const int id : std::exchange(m_track, {})) {
        drawing->RemoveAppData(id);
    }
    const bool isBeyond = place && place->m_eWhere != PlaceT::On;
    if (!place || (isBeyond && HasProfile(m_model))) {
        return;  // a line with a profile is not continued beyond its ends
    }
    m_track.push_back(drawing->AddLine({position, place->m_foot}, GSV::LS_Dotted, PIPE, GSV::ADF_NoFit));
    if (isBeyond) {
        const GMP::Point3DC end = place->m_eWhere == PlaceT::Before ? line.GetStartPoint() : line.GetEndPoint();
        m_track.push_back(drawing->AddLine({place->m_foot, end}, GSV::LS_Dashed, REFERENCE, GSV::ADF_NoFit));
    }
}

void PipelineMapC::SelectWeld()
{
    m_pMap->GetSelection()->Clear();
    const WeldRowDataC* weld = m_model.m_pWeldListIter->GetWeldRowData();
    if (weld != nullptr) {
        m_pMap->GetSelection()->Select({m_model.GetJob(), GSV::OT_Point, weld->m_refTP.GetUniqueId()});
    }
    // Comes after the change of selection, to replace whatever TakeSelection may have offered in
    // response to it.
    Offer(weld != nullptr ? TLY::AskJob([weld] { return TLY::InventoryModelC::GetItemId(*weld->m_refTP); })
                          : StringC());
}

// With nothing or several things selected there is no single item to offer. A selected point is
// also searched in the weld list, so that list and map stay on the same weld.
void PipelineMapC::TakeSelection()
{
    const GSV::SelectionC& selection = *m_pMap->GetSelection();
    if (selection.GetItemCount() != 1) {
        Offer(StringC());
        return;
    }
    const GLL::SelectionItemC item = selection.GetItem(0);
    if (const auto point = item.GetPointRef(); !point.IsNull()) {
        m_model.m_pWeldListIter->Search(static_cast<int>(point.GetUniqueId()));
        Offer(TLY::AskJob([&point] { return TLY::InventoryModelC::GetItemId(*point); }));
    } else {
        // A line that AddLine did not draw is not found here and offers nothing.
        const auto line = m_itemsByLine.find(static_cast<int>(item.GetUniqueId()));
        Offer(line != m_itemsByLine.end() ? line->second : StringC());
    }
}

// Keeps the id for ShowItemDetails and shows it on the map; an empty one hides the text. When item
// ids are not in use, any id passed counts as empty.
void PipelineMapC::Offer(const StringC& itemId)
{
    m_strInfoItemID = m_model.m_bUseItemId ? itemId : StringC();
    m_pMap->SetInfoText(m_strInfoItemID);
    m_pMap->ShowInfoText(!m_strInfoItemID.IsEmpty());
}

void PipelineMapC::ShowItemDetails()
{
    if (m_strInfoItemID.IsEmpty()) {
        GUI::ShowInfoText(StringC(APP_ID, M_NothingChosen));
    } else {
        OpenItemDetails(m_screen, CTL_ItemDetails, m_model, m_strInfoItemID, StringC(APP_ID, K_DCW_DETAILS_TOK));
    }
}

}  // namespace DCW
