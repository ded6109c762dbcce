/*
 * Fills lists of exclusion zones and shows them in three columns. A reload takes its zones either
 * from the rows of another list, where a position test has found some, or from the model's zones,
 * narrowed to an area where there is one. Both ways end in AddRowData, which extends the rows and
 * m_zones together, so that a number found in m_zones is also a row number. The chosen row is kept
 * across a reload by its number.
 */
#include "QKP_ZonesList.h"

#include "API_Assert.h"
#include "API_File.h"
#include "GUI_ListRow.h"
#include "QKP_ConfigModel.h"
#include "QKP_Texts.h"

#include <algorithm>
#include <numeric>

namespace QKP {
namespace {

// Two opposite corners span the extent. A half side of 500 gives a square of 1000 by 1000, whose
// corners lie about 707 from the centre, so a zone there is taken although it is farther off than
// the radius.
GMP::ExtentC MakeSquare(const SDI::PositionC& centre, double halfSide)
{
    GMP::ExtentC square;
    square.Add(centre.GetEasting() - halfSide, centre.GetNorthing() - halfSide, GMP::UNDEFINED);
    square.Add(centre.GetEasting() + halfSide, centre.GetNorthing() + halfSide, GMP::UNDEFINED);
    return square;
}

StringC GetShapeText(const ExclusionZoneC& zone)
{
    switch (zone.GetShape()) {
        case ExclusionZoneC::ZS_Circle:
            return Text(V_QKP_CIRCLE);
        case ExclusionZoneC::ZS_Rectangle:
            return Text(V_QKP_RECTANGLE);
        case ExclusionZoneC::ZS_Polygon:
            return Text(V_QKP_POLYGON);
        default:
            return Text(V_QKP_OUTLINE);
    }
}

}  // namespace

ZonesListIteratorC::ZonesListIteratorC(QuakepinModelC* model, ContentT content)
    : m_poSeismicModel(model), m_eContent(content)
{
    ZonesListIteratorC::Refresh(true);
}

ZonesListIteratorC::~ZonesListIteratorC()
{
    // A newer list may have taken the place in the model meanwhile; its entry must stay. The model
    // has to outlive the list, since it is asked here.
    if (m_poSeismicModel->m_poZonesListIter == this) {
        m_poSeismicModel->m_poZonesListIter = nullptr;
    }
}

void ZonesListIteratorC::ClearVector()
{
    // Rows and zones go together; a rest in one would shift the numbers that FindInsideZones hands
    // out.
    m_zones.Clear();
    RowDataListIteratorC::ClearVector();
}

void ZonesListIteratorC::Refresh(bool reload)
{
    // Read before the rows go and Reset runs, as it is made from the present selection. A number
    // beyond the new rows changes nothing in SearchUnique.
    const StringC current = GetUniqueStr();
    if (reload) {
        const QuakepinModelC& model = *m_poSeismicModel;
        ClearVector();
        m_bLoaded = true;
        if (m_eContent == ZL_Inside && !model.m_vecNavigationInsideZones.empty()) {
            TakeInside(model.m_poNavigationTestZonesListIter.get(), model.m_vecNavigationInsideZones);
        } else if (m_eContent == ZL_Inside && !model.m_vecControlInsideZones.empty()) {
            TakeInside(model.m_poControlTestZonesListIter.get(), model.m_vecControlInsideZones);
        } else {
            m_bLoaded = LoadFromStore();
        }
    }
    Reset();
    SearchUnique(current);
}

bool ZonesListIteratorC::LoadFromStore()
{
    const auto zones = m_poSeismicModel->GetZones();
    if (zones == nullptr) {
        return false;
    }
    const GMP::ExtentC area = GetArea();
    std::vector<int> indices =
        area.IsEmpty() ? std::vector<int>(static_cast<std::size_t>(zones->GetCount())) : zones->FindAround(area);
    // An empty area stands for all zones: with 3 of them the indices become 0, 1, 2. Otherwise
    // FindAround has chosen them already.
    if (area.IsEmpty()) {
        std::iota(indices.begin(), indices.end(), 0);
    }
    // Just a ZL_Inside list is cut: 70000 zones leave its first 65001 and make IsWhole false. The
    // other contents keep all rows.
    m_bWhole = m_eContent != ZL_Inside || indices.size() <= MOST_ROWS;
    if (!m_bWhole) {
        indices.resize(MOST_ROWS);
    }
    for (const int index : indices) {
        AddRowData(zones->GetZone(index));
    }
    return true;
}

GMP::ExtentC ZonesListIteratorC::GetArea() const
{
    constexpr double halfLeast = 0.5;
    const ConfigModelC& config = *m_poSeismicModel->GetConfigModel();
    if (m_eContent == ZL_Nearby) {
        return MakeSquare(m_poSeismicModel->m_oNavigationListPos, config.m_zones.m_dNavigationRadius);
    }
    GMP::ExtentC area;
    if (config.m_lines.m_bUseTracks) {
        for (const TrackPointT& point : m_poSeismicModel->m_tracks.m_points) {
            // The half metre on both sides gives a single point or a straight track some width. A
            // track from (0, 20) to (40, 20) covers -0.5 to 40.5 and 19.5 to 20.5. Without points
            // the area stays empty.
            area.Add(point.m_place.m_dX - halfLeast, point.m_place.m_dY - halfLeast, GMP::UNDEFINED);
            area.Add(point.m_place.m_dX + halfLeast, point.m_place.m_dY + halfLeast, GMP::UNDEFINED);
        }
    }
    return area;
}

void ZonesListIteratorC::TakeInside(const ZonesListIteratorC* tested, const std::vector<ZoneIndex>& inside)
{
    if (!VERIFY(tested != nullptr)) {
        return;
    }
    for (const ZoneIndex& index : inside) {
        const ZoneRowDataC* row = tested->GetZoneRow(index.iListId);
        if (!VERIFY(row != nullptr)) {
            return;
        }
        AddRowData(row->m_pZone);
        // Relies on holes standing right behind their parent. With a parent in row 4, holes in 5
        // and 6 and another parent in 7, rows 4 to 6 are taken.
        for (int hole = index.iListId + 1; row->m_pZone->m_eRole == ExclusionZoneC::ZR_Parent; ++hole) {
            const ZoneRowDataC* const inner = tested->GetZoneRow(hole);
            if (inner == nullptr || inner->m_pZone->m_eRole != ExclusionZoneC::ZR_Inner) {
                break;
            }
            AddRowData(inner->m_pZone);
        }
    }
}

void ZonesListIteratorC::AddRowData(std::shared_ptr<ExclusionZoneC> zone)
{
    // Stored here before the next line moves the pointer away; the other way round m_zones would
    // get an empty one.
    m_zones.Add(zone);
    m_vecRowData.push_back(std::make_shared<ZoneRowDataC>(std::move(zone)));
}

std::vector<ZoneIndex> ZonesListIteratorC::FindInsideZones(const SDI::PositionC& place) const
{
    std::vector<ZoneIndex> found;
    if (!place.GetCoordinates().IsEmpty()) {
        for (const int index : m_zones.FindInside({place.GetEasting(), place.GetNorthing()})) {
            found.push_back({index, GetZoneRow(index)->m_lItemId});
        }
    }
    return found;
}

StringC ZonesListIteratorC::GetZoneText(const std::vector<ZoneIndex>& zones) const
{
    StringC text;
    for (const ZoneIndex& index : zones) {
        if (const ZoneRowDataC* const row = GetZoneRow(index.iListId); VERIFY(row != nullptr)) {
            text += (text.IsEmpty() ? StringC() : StringC(L" ")) + row->m_pZone->GetText();
        }
    }
    return text;
}

bool ZonesListIteratorC::Search(const StringC& text, bool nearest)
{
    // With equal names the present row wins, or the search could jump to a namesake.
    if (const ZoneRowDataC* const row = GetCurrentZoneRow(); row != nullptr && row->m_pZone->m_strName == text) {
        return true;
    }
    return SearchRow<ZoneRowDataC>(text, nearest, [](const ZoneRowDataC& row) { return row.m_pZone->m_strName; });
}

bool ZonesListIteratorC::SearchItemId(int itemId)
{
    for (int i = 0; i < GetItemCount(); ++i) {
        if (GetZoneRow(i)->m_lItemId == itemId) {
            return SetSelectedId(static_cast<unsigned short>(i));
        }
    }
    return false;
}

const StringC& ZonesListIteratorC::GetElementStr()
{
    static const StringC empty;
    const ZoneRowDataC* const row = GetCurrentZoneRow();
    return row != nullptr ? row->m_pZone->m_strName : empty;
}

const StringC& ZonesListIteratorC::GetUniqueStr()
{
    m_strUnique = StringC(std::to_string(GetSelectedId()));
    return m_strUnique;
}

bool ZonesListIteratorC::SearchUnique(const StringC& text, bool)
{
    const int row = static_cast<int>(API::ParseNumber(text.ToUtf8().c_str()));
    // The range is tested before the cast to 16 bits, which would turn 65536 into 0.
    return row >= 0 && row < GetItemCount() && SetSelectedId(static_cast<unsigned short>(row));
}

ZonesListCtrlC::ZonesListCtrlC(ZonesListIteratorC* zones)
{
    AddCol(Text(MD_QKP_ZONE), COL_Name);
    AddCol(Text(MD_QKP_SHAPE), COL_Shape);
    AddCol(Text(MD_QKP_DESCRIPTION), COL_Description);
    SetIterator(zones, true);
}

bool ZonesListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const ZoneRowDataC* const zone = static_cast<ZonesListIteratorC*>(list)->GetCurrentZoneRow();
    return VERIFY(zone != nullptr) && row->SetItemText(COL_Name, zone->m_pZone->m_strName) &&
           row->SetItemText(COL_Shape, GetShapeText(*zone->m_pZone)) &&
           row->SetItemText(COL_Description, zone->m_pZone->m_strDescription);
}

}  // namespace QKP
