/*
 * Keeps the rows of lines and areas that may serve as reference, read from the model's job,
 * filtered by the model's settings and sorted by name. Refresh compares the job's revision and the
 * filters with those of the last reading; on a difference, or when forced, it builds the rows anew
 * and finds the former choice again. The iterator enters itself in the model for as long as it
 * lives, and the list control fetches it from there. What a row needs for its type column is
 * worked out when it is first shown.
 */
#include "GTK_ReferencesList.h"

#include "ABL_ReportDbError.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMP_Polycurve.h"
#include "GTK_ControlDataList.h"
#include "GTK_FeatureAccessor.h"
#include "GTK_Model.h"
#include "GTK_Texts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ListRow.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"

#include <algorithm>

namespace GTK {
namespace {

enum ColumnT { COL_Name = 0, COL_Type = 1, COL_Job = 2 };

StringC MakeUniqueKey(const ODM::DbDatabaseC& job, unsigned featureId)
{
    // The path keeps lines of different jobs apart: id 12 in a job at path P gives the key 12P.
    return StringC(std::to_string(featureId)) + job.GetPath();
}

const StringC& GetName(const RowDataC& row)
{
    return static_cast<const GtkReferenceRowDataC&>(row).m_strName;
}

}  // namespace

GtkReferencesListIteratorC::GtkReferencesListIteratorC(GtkModelC* model)
{
    m_model.SetModel(model);
    // A model holds one iterator at a time; the destructor clears the pointer, so the old one must
    // be gone before the next is made.
    VERIFY(model->m_poReferencesListIter == nullptr);
    model->m_poReferencesListIter = this;
}

GtkReferencesListIteratorC::~GtkReferencesListIteratorC()
{
    GetGtkModel().m_poReferencesListIter = nullptr;
}

GtkModelC& GtkReferencesListIteratorC::GetGtkModel() const
{
    return static_cast<GtkModelC&>(*m_model.GetModel());
}

unsigned GtkReferencesListIteratorC::GetRevision() const
{
    const ODM::DbDatabaseC* job = GetGtkModel().GetDatabase();
    // Without a job the revision is 0, so a job that appears later with another revision leads to
    // a new reading.
    return job != nullptr ? job->GetRevision() : 0;
}

void GtkReferencesListIteratorC::Refresh(bool reload)
{
    const GtkModelC& model = GetGtkModel();
    const SourceT source{GetRevision(), model.Is2DOnly(), model.IsPolylinesOnly(),
                         model.IsReferenceNoneOptionEnabled()};
    if (!reload && m_source == source) {
        return;
    }
    const GUI::BusyIndicatorC busy;
    // Name and key are copied because the getters return references into the current row, which
    // ClearVector drops.
    const StringC name = GetElementStr();
    const StringC unique = GetUniqueStr();
    const bool isNone = IsNoneSelected();
    ClearVector();
    if (model.IsReferenceNoneOptionEnabled()) {
        AddNoneRow();
    }
    try {
        ReadRows();
    } catch (const ODM::DbErrorC& error) {
        // Rows read before the error stay in the list. The source is still noted below, so an
        // unforced refresh won't try again until the revision or a filter changes.
        ABL::ReportDbError(error);
    }
    SortRows();
    m_source = source;
    // Lines may share a name, and a line may have got another one.
    if (!unique.IsEmpty() && !SearchUnique(unique)) {
        Search(name);
    }
    if (isNone) {
        SelectNone();
    }
}

// Must run while the list is empty, since HasNoneRow looks for this row at index 0. Its null
// feature marks it, and its text serves as key too, so SearchUnique can find it.
void GtkReferencesListIteratorC::AddNoneRow()
{
    const auto row = std::make_shared<GtkReferenceRowDataC>();
    row->m_strName = StringC(0, HT_None);
    row->m_strUniqueKey = row->m_strName;
    m_vecRowData.push_back(row);
}

void GtkReferencesListIteratorC::ReadRows()
{
    ODM::DbDatabaseC* job = GetGtkModel().GetDatabase();
    if (job == nullptr) {
        return;
    }
    for (auto line = ODM::DbFeatureExtentC(job).Query(); !line.IsAtEnd(); line.Next()) {
        if (auto row = CreateRowDataWithFeature(line.Get(), job)) {
            m_vecRowData.push_back(std::move(row));
        }
    }
}

bool GtkReferencesListIteratorC::HasNoneRow() const
{
    const GtkReferenceRowDataC* row = GetReferenceRowData(0);
    return row != nullptr && row->m_oFeatureRef.IsNull();
}

/// By name, the latest first among lines of one name; none stays first.
void GtkReferencesListIteratorC::SortRows()
{
    const auto first = GetFirstLine();
    // stable_sort keeps equal names in their present order, so turning the rows round first puts
    // the later one ahead. Lines read as A1, B2, A3, with the digit as id, become A3, B2, A1 and
    // then A3, A1, B2.
    std::reverse(first, m_vecRowData.end());
    std::stable_sort(first, m_vecRowData.end(), [](const auto& a, const auto& b) { return GetName(*a) < GetName(*b); });
}

// Removes a row and hands it to the caller, or returns null if the index has none.
std::shared_ptr<GtkReferenceRowDataC> GtkReferencesListIteratorC::TakeRowData(int index)
{
    if (GetReferenceRowData(index) == nullptr) {
        return nullptr;
    }
    const auto row = std::static_pointer_cast<GtkReferenceRowDataC>(m_vecRowData[static_cast<std::size_t>(index)]);
    m_vecRowData.erase(m_vecRowData.begin() + index);
    // Keeps the choice on its line. With rows 0 to 4 and row 4 chosen, taking row 2 moves the line
    // to 3, so the index steps back. Taking row 4 itself leaves four rows, and index 4 would lie
    // behind the last.
    if (index < GetSelectedId() || GetSelectedId() == GetItemCount()) {
        StepBack();
    }
    return row;
}

bool GtkReferencesListIteratorC::AddRowData(std::shared_ptr<GtkReferenceRowDataC> row, bool append)
{
    if (!VERIFY(row != nullptr)) {
        return false;
    }
    // The binary search needs rows sorted by name. It stops before equal names, which puts the new
    // line first among them, as SortRows does; with append the name plays no part.
    const auto place = append ? m_vecRowData.end()
                              : std::lower_bound(GetFirstLine(), m_vecRowData.end(), row->m_strName,
                                                 [](const auto& a, const StringC& name) { return GetName(*a) < name; });
    const auto added = m_vecRowData.insert(place, std::move(row));
    // A row put in at or before the chosen index pushes the chosen line one further: with 2
    // chosen, an insertion at 2 makes it 3. The first row of an empty list has no earlier choice
    // to keep.
    if (added - m_vecRowData.begin() <= GetSelectedId() && GetItemCount() > 1) {
        Advance();  // the chosen line stays chosen
    }
    return true;
}

// Makes a row for a feature, or returns null if the model's filters exclude its kind. Both the
// job's own list and the control data list build their rows here, so one set of filters holds for
// both.
std::shared_ptr<GtkReferenceRowDataC> GtkReferencesListIteratorC::CreateRowDataWithFeature(
    const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job) const
{
    int type = feature->GetGeometryType();
    // An area in space is reported as a 3D line too; its record tells the two apart.
    if (type == RT_Line3D) {
        GtkFeatureAccessorC record;
        record.Attach(*feature);
        type = record.GetArea3D() ? RT_Area3D : RT_Line3D;
    }
    const bool isArea = type == RT_Area2D || type == RT_Area3D;
    const bool isInSpace = type == RT_Line3D || type == RT_Area3D;
    const GtkModelC& model = GetGtkModel();
    // The range check relies on the RT_ values from RT_Line2D to RT_Area3D lying next to each
    // other.
    if (type < RT_Line2D || type > RT_Area3D || (isArea && model.IsPolylinesOnly()) ||
        (isInSpace && model.Is2DOnly())) {
        return nullptr;
    }
    auto row = std::make_shared<GtkReferenceRowDataC>();
    row->m_strName = feature->GetName();
    row->m_strUniqueKey = MakeUniqueKey(*job, feature.GetUniqueId());
    row->m_nGeometryType = type;
    row->m_oFeatureRef = feature;
    row->m_database = job;
    return row;
}

// The text is kept in the row, so the geometry is fetched once per row; a reload makes new rows
// and with them new texts.
const StringC& GtkReferencesListIteratorC::GetTypeText()
{
    GtkReferenceRowDataC* row = GetReferenceRowData();
    if (row == nullptr || row->m_oFeatureRef.IsNull()) {
        return m_strNoText;
    }
    if (row->m_strType.IsEmpty()) {
        int text = TX_TypeArea;
        if (row->m_nGeometryType == RT_Line2D || row->m_nGeometryType == RT_Line3D) {
            const auto curve = row->m_oFeatureRef->GetGeometry().Cast<GMP::PolycurveC>();
            GMP::RefCountPtrC<GMP::SegmentC> segment;
            // A curve of exactly one segment is called straight or arc by that segment. A missing
            // curve, several segments or a failed GetSegment end up as TX_TypeMixed.
            const bool isSingle =
                !curve.IsNull() && curve->GetSegmentCount() == 1 && curve->GetSegment(0, segment) == S_OK;
            const int type = isSingle ? segment->GetGeometryType() : GMP::GeometryBaseC::GT_None;
            text = type == GMP::GeometryBaseC::GT_CircularArc   ? TX_TypeArc
                   : type == GMP::GeometryBaseC::GT_LineSegment ? TX_TypeStraight
                                                                : TX_TypeMixed;
        }
        row->m_strType = StringC(0, text);
    }
    return row->m_strType;
}

bool GtkReferencesListIteratorC::Search(const StringC& name, bool nearest)
{
    const GtkReferenceRowDataC* row = GetReferenceRowData();
    // The current row is tried first because names may repeat, and a search could land on another
    // line of that name. The row for none is left out, as a line may be named like it.
    return (row != nullptr && !IsNoneSelected() && row->m_strName == name) ||
           SearchRow<GtkReferenceRowDataC>(name, nearest, &GtkReferenceRowDataC::m_strName);
}

bool GtkReferencesListIteratorC::SearchUnique(const StringC& key, bool)
{
    // A key has to match exactly, so the wish for the nearest row is ignored.
    return SearchRow<GtkReferenceRowDataC>(key, false, &GtkReferenceRowDataC::m_strUniqueKey);
}

const StringC& GtkReferencesListIteratorC::GetElementStr()
{
    const GtkReferenceRowDataC* row = GetReferenceRowData();
    return row != nullptr ? row->m_strName : m_strNoText;
}

const StringC& GtkReferencesListIteratorC::GetUniqueStr()
{
    const GtkReferenceRowDataC* row = GetReferenceRowData();
    return row != nullptr ? row->m_strUniqueKey : m_strNoText;
}

// Makes the feature's row current. False means that there is no job or that the list doesn't offer
// the feature, which the map page uses to take back a selection.
bool GtkReferencesListIteratorC::SelectFeature(const ODM::DbDatabaseC* job, unsigned featureId)
{
    return job != nullptr && SearchUnique(MakeUniqueKey(*job, featureId));
}

GtkReferencesListCtrlC::GtkReferencesListCtrlC(GtkModelC* model)
{
    m_model.SetModel(model);
    AddCol(StringC(0, MD_NAME_TOK), COL_Name);
    AddCol(StringC(0, TX_Type), COL_Type);
    // The kind of iterator decides on the job column, so the iterator must be in the model before
    // this control is built.
    if (dynamic_cast<const ControlDataListIteratorAdapterC*>(model->m_poReferencesListIter) != nullptr) {
        AddCol(StringC(0, TX_JobColumn), COL_Job);
    }
}

GUI::ListIteratorC* GtkReferencesListCtrlC::GetListIterator()
{
    return static_cast<GtkModelC&>(*m_model.GetModel()).m_poReferencesListIter;
}

void GtkReferencesListCtrlC::RefreshList(bool reload)
{
    // The model has no iterator before the box creates it; the control itself is refreshed either
    // way.
    if (auto* list = static_cast<GtkReferencesListIteratorC*>(GetListIterator())) {
        list->Refresh(reload);
    }
    Refresh(false);
}

bool GtkReferencesListCtrlC::FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row)
{
    auto& references = static_cast<GtkReferencesListIteratorC&>(*list);
    row->SetItemText(COL_Name, references.GetElementStr());
    row->SetItemText(COL_Type, references.GetTypeText());
    // The name is empty in the list of a single job, since just the control data adapter fills it
    // in.
    row->SetItemText(COL_Job, references.GetReferenceRowData()->m_strJobName);
    return true;
}

}  // namespace GTK
