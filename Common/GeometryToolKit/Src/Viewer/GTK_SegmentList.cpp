/*
 * Turns an alignment into rows for a table: one for the start, one per segment and one for the
 * end, each with its chainage and its kind of element. The iterator builds the rows from the
 * alignment in its constructor and again on a reload, so in between they are a snapshot. The list
 * control lays out two columns and copies the texts of the iterator's current row into them.
 */
#include "GTK_SegmentList.h"

#include "GMP_TransitionCurve.h"
#include "GTK_DataManager.h"
#include "GTK_Model.h"
#include "GTK_Reference2D.h"
#include "GTK_Texts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_ListRow.h"

#include <algorithm>

namespace GTK {
namespace {

enum ColumnT { COL_Chainage = 0, COL_Element = 1 };

int GetTypeText(const GMP::SegmentC& segment)
{
    switch (segment.GetGeometryType()) {
        case GMP::GeometryBaseC::GT_LineSegment:
            return TX_Straight;
        case GMP::GeometryBaseC::GT_CircularArc:
            return TX_Arc;
        case GMP::GeometryBaseC::GT_Parabola2:
            return TX_Parabola;
        default:
            break;
    }
    // What is left counts as a spiral. A segment that is no transition curve gets TK_None and so
    // the plain text.
    const auto* curve = dynamic_cast<const GMP::TransitionCurveC*>(&segment);
    const int kind = curve != nullptr ? curve->GetTransitionKind() : GMP::TransitionCurveC::TK_None;
    const bool isPart = kind == GMP::TransitionCurveC::TK_ToSmaller || kind == GMP::TransitionCurveC::TK_ToLarger;
    return isPart ? TX_PartClothoid : TX_Clothoid;
}

}  // namespace

GtkSegmentListIteratorC::GtkSegmentListIteratorC(const GtkReference2DC* reference, const GtkModelC* model)
    : m_poAlignment(reference), m_poGtkModel(model)
{
    GtkSegmentListIteratorC::Refresh(true);
}

void GtkSegmentListIteratorC::AddRow(double chainage, int typeText)
{
    const auto row = std::make_shared<GtkSegmentRowDataC>();
    row->m_dChainage = chainage;
    row->m_strChainage = GUI::FormatValue(chainage, GUI::IC_Chainage, 0);
    row->m_strType = StringC(0, typeText);
    // The count before the row is added is its own index: the start gets "0", the first segment
    // "1".
    row->m_strPlace = StringC(std::to_string(GetItemCount()));
    m_vecRowData.push_back(row);
}

void GtkSegmentListIteratorC::Refresh(bool reload)
{
    if (!reload) {
        return;
    }
    const int place = GetSelectedId();
    ClearVector();
    const double start = m_poAlignment->GetStartChainage();
    AddRow(start, TX_Start);
    double along = 0.0;
    for (unsigned i = 0; i < m_poAlignment->GetSegmentCount(); ++i) {
        const GMP::SegmentC& segment = *m_poAlignment->GetSegment(i);
        // This setting is shared through the data manager. The last spiral of the line decides,
        // and a line without one leaves it as it was.
        if (segment.GetGeometryType() == GMP::GeometryBaseC::GT_Clothoid) {
            GtkDataManagerC::Instance()->SetSpiralType(ST_Clothoid);
        } else if (segment.GetGeometryType() == GMP::GeometryBaseC::GT_CubicParabola) {
            GtkDataManagerC::Instance()->SetSpiralType(ST_CubicParabola);
        }
        // A row shows where its segment begins, so the length is added afterwards. In a profile x
        // is the distance along the line, hence the difference in x and not the length on the
        // slope.
        AddRow(start + along, GetTypeText(segment));
        along += m_poAlignment->IsVerticalAlignment() ? segment.GetToPoint()->GetX() - segment.GetFromPoint()->GetX()
                                                      : segment.GetLength();
    }
    AddRow(start + along, TX_End);
    // After a deletion the old place may be gone: place 4 of formerly five rows becomes 3.
    SetSelectedId(static_cast<unsigned short>(std::min(place, GetItemCount() - 1)));
}

bool GtkSegmentListIteratorC::Search(const StringC& chainage, bool nearest)
{
    return SearchRow<GtkSegmentRowDataC>(chainage, nearest, &GtkSegmentRowDataC::m_strChainage);
}

bool GtkSegmentListIteratorC::SearchUnique(const StringC& place, bool)
{
    // The start and the first segment share a chainage; the row number tells them apart.
    return SearchRow<GtkSegmentRowDataC>(place, false, &GtkSegmentRowDataC::m_strPlace);
}

const StringC& GtkSegmentListIteratorC::GetElementStr()
{
    const GtkSegmentRowDataC* row = GetSegmentRowData();
    return row != nullptr ? row->m_strChainage : m_strNoText;
}

const StringC& GtkSegmentListIteratorC::GetUniqueStr()
{
    const GtkSegmentRowDataC* row = GetSegmentRowData();
    return row != nullptr ? row->m_strPlace : m_strNoText;
}

double GtkSegmentListIteratorC::GetChainage()
{
    // When inserting behind an element its end counts, which is the chainage of the next row.
    const bool isBehind = m_poGtkModel->m_bInsertSegment && !IsAtBegin();
    const GtkSegmentRowDataC* row = GetSegmentRowData(GetSelectedId() + (isBehind ? 1 : 0));
    return row != nullptr ? row->m_dChainage : 0.0;
}

GtkSegmentListCtrlC::GtkSegmentListCtrlC(GtkSegmentListIteratorC* list)
{
    AddCol(StringC(0, TX_Chainage), COL_Chainage);
    AddCol(StringC(0, TX_Element), COL_Element);
    SetIterator(list);
}

void GtkSegmentListCtrlC::RefreshList()
{
    if (auto* list = static_cast<GtkSegmentListIteratorC*>(GetIterator())) {
        list->Refresh(true);
    }
    Refresh(false);
}

bool GtkSegmentListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    const GtkSegmentRowDataC* segment = static_cast<GtkSegmentListIteratorC*>(list)->GetSegmentRowData();
    row->SetItemText(COL_Chainage, segment->m_strChainage);
    row->SetItemText(COL_Element, segment->m_strType);
    return true;
}

}  // namespace GTK
