/*
 * Keeps one reference line in m_pReference and moves it between the job, road files and the
 * callers that edit it. A line is built from the feature of the chosen list row or from road
 * files, judged by CheckReference, and dropped by Accept unless it is good. The methods that
 * create a line discard the old one first, so after a failure there is none. Storing goes the
 * other way: the reference is exported to a geometry, written to a new or existing feature, and
 * its chainages are recorded beside it.
 */
#include "GTK_Model.h"

#include "ABL_DBCommonFunctions.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "CTT_Compare.h"
#include "GMAT_DateTime.h"
#include "GMP_Polycurve.h"
#include "GMP_Vector.h"
#include "GTK_FeatureAccessor.h"
#include "GTK_KvtRoadFile.h"
#include "GTK_Reference3D.h"
#include "GTK_ReferencesList.h"
#include "GTK_Texts.h"
#include "GUI_BusyIndicator.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IO_Path.h"
#include "ODM_DbDatabase.h"
#include "ODM_StoreWhole.h"

#include <cmath>

namespace GTK {
namespace {

constexpr double TOLERANCE = GtkReferenceGeometryC::TOLERANCE;

void ShowError(unsigned number, int text)
{
    GUI::Tell(number, StringC(0, text), GUI::MessageDialogC::MT_Error);
}

// The list entry for "none" counts as no file, just like an empty name.
bool IsNoFile(const StringC& name)
{
    return name.IsEmpty() || name == StringC(0, HT_None);
}

/// Two files that don't belong together give heights all the same, metres off.
void TellUncovered(const GtkReference2DC& plan, const GtkReference2DC& profile)
{
    constexpr double rounding = 0.1;  // between files

    // Both points are dereferenced at once, so the profile must have elements; the caller checks
    // that.
    const double start = profile.GetStartPoint()->GetX();  // along the plan
    const double end = profile.GetEndPoint()->GetX();
    // A profile from 0.05 to 499.95 covers a plan of 500 metres, one from 20 to 500 doesn't. A
    // profile that reaches beyond the plan is accepted.
    if (start > rounding || end < plan.GetLength() - rounding) {
        // Distances are shown as chainages: 20 metres along a plan that starts at 1000 appear as
        // 1020.
        const auto format = [&plan](double distance) {
            return GUI::FormatValue(plan.GetStartChainage() + distance, GUI::IC_Chainage);
        };
        GUI::Tell(MSG_ProfileElsewhere, GUI::FormatText(0, TX_ProfileElsewhere, format(start), format(end), format(0.0),
                                                        format(plan.GetLength())));
    }
}

}  // namespace

GtkModelC::GtkModelC() = default;

GtkModelC::~GtkModelC()
{
    // The list iterators are only checked here, not released: whoever set them must have cleared
    // them before the model goes.
    VERIFY(m_poReferencesListIter == nullptr && m_poSegmentListIter == nullptr && m_poPlanSegmentListIter == nullptr);
}

void GtkModelC::SetViewingVolumeJob(ODM::DbDatabaseC* job)
{
    m_viewingVolumeJob.AttachDatabase(job);
}

// Opens the job on demand and leaves an open one as it is. Callers must expect null, which is the
// result when opening fails.
ABL::JobHelperC* GtkModelC::GetViewingVolumeJob()
{
    const bool isOpen = m_viewingVolumeJob.IsOpen() || m_viewingVolumeJob.Open(ABL::JobHelperC::JUT_MeasJob) != nullptr;
    return isOpen ? &m_viewingVolumeJob : nullptr;
}

// The model keeps ownership. The pointer becomes invalid as soon as the reference is deleted,
// rebuilt or turned into a 3D one.
GtkReferenceGeometryC* GtkModelC::GetReferenceGeometry() const
{
    return m_pReference.get();
}

void GtkModelC::DeleteReferenceGeometry()
{
    m_pReference.reset();
    // The flag belongs to the line just dropped and must not outlive it.
    m_bElementsChanged = false;
}

// In vertical design the edits go to the profile of a 3D line; otherwise, or if the line has no
// profile, to the line itself. Null if there is no reference.
GtkReference2DC* GtkModelC::GetEditedReference() const
{
    auto* withProfile = dynamic_cast<GtkReference3DC*>(m_pReference.get());
    return m_eDesignState == DES_Vertical && withProfile != nullptr ? withProfile->GetVerticalAlignment()
                                                                    : m_pReference.get();
}

// False without a list: having nothing to choose from is not the same as having chosen nothing.
bool GtkModelC::IsNoneChosen() const
{
    return m_poReferencesListIter != nullptr && m_poReferencesListIter->IsNoneSelected();
}

// Null without a list or with "none" chosen. The feature and database getters below pass this on
// as an empty reference and a null pointer.
const GtkReferenceRowDataC* GtkModelC::GetCurrentRow() const
{
    return m_poReferencesListIter != nullptr && !IsNoneChosen() ? m_poReferencesListIter->GetReferenceRowData()
                                                                : nullptr;
}

ODM::DbFeatureRefC GtkModelC::GetCurrentFeatureRef() const
{
    const auto* row = GetCurrentRow();
    return row != nullptr ? row->m_oFeatureRef : ODM::DbFeatureRefC();
}

ODM::DbDatabaseC* GtkModelC::GetCurrentDatabase() const
{
    const auto* row = GetCurrentRow();
    return row != nullptr ? row->m_database : nullptr;
}

bool GtkModelC::CreateReferenceGeometry(bool showMessages)
{
    DeleteReferenceGeometry();
    const auto* row = GetCurrentRow();
    if (row == nullptr || row->m_oFeatureRef.IsNull()) {
        // True here means that having no line is a valid choice, so success does not promise a
        // reference. Without a list the result is false.
        return m_bNoneOption && (IsNoneChosen() || row != nullptr);
    }
    return Accept(BuildReference(*row, false), showMessages);
}

/// Keeps what was brought up to date in the job, unless that is only read.
GtkModelC::CheckT GtkModelC::BuildReference(const GtkReferenceRowDataC& row, bool asPlan)
{
    const StringC name = row.m_strName;
    const ODM::DbFeatureRefC feature = row.m_oFeatureRef;
    ODM::DbDatabaseC* const job = row.m_database;
    const bool isRoad = m_nImportDataSource == DSC_RoadJob || m_nImportDataSource == DSC_RailJob;
    const bool isOnlyRead = m_eDesignState == DES_Import;
    // Stays Broken until the line has been checked. The handler below uses it to tell a failed
    // build from a failed write.
    CheckT check = CheckT::Broken;
    ODM::DbTransactionC transaction(job);
    try {
        transaction.Begin();
        // The feature is brought up to date before the line is built from it, otherwise the line
        // would show the old state.
        bool isWritten = ABL::DBCommonFunctionsC::UpdateFeature(feature, job);
        if (!BuildFromFeature(feature, job, asPlan)) {
            return CheckT::Broken;
        }
        check = CheckReference();
        // A plan for an offset line skips the chainages: it is a working copy, and its feature
        // must not take over its values.
        if (!asPlan && check == CheckT::Good) {
            GtkFeatureAccessorC record;
            record.Attach(*feature);
            // Must come before UpdateChainages, which compares the record with the start chainage
            // set here. Road and rail jobs take it from the station and get no chainages written
            // back.
            m_pReference->SetStartChainage(isRoad ? GetRoadStartChainage(feature) : record.GetStartChainage());
            // UpdateChainages stands first on purpose: with isWritten in front, the || would skip
            // it whenever the feature had already been updated.
            isWritten = (!isRoad && !isOnlyRead && UpdateChainages(feature)) || isWritten;
        }
        if (isWritten && !isOnlyRead) {
            transaction.Commit();
        }
    } catch (const ODM::DbErrorC& error) {
        // An error after a good check came from writing, not from building, so the line is still
        // returned as good.
        if (check != CheckT::Good) {
            transaction.HandleError(error, 1, "GtkModelC::BuildReference", __LINE__);
            return CheckT::Broken;
        }
        transaction.Abort();  // the card is full: the line serves all the same, and is brought up to date next time
    }
    // Set for a line that failed the check too; Accept removes that one afterwards.
    m_pReference->SetName(name);
    return check;
}

// A 3D polyline becomes a reference with a profile, unless only its plan is wanted; other curves
// become 2D. Without a polycurve the result is false and no reference is made.
bool GtkModelC::BuildFromFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job, bool asPlan)
{
    const auto curve = feature->GetGeometry().Cast<GMP::PolycurveC>();
    if (curve.IsNull()) {
        return false;
    }
    const auto* line = dynamic_cast<const GMP::Polyline3DC*>(curve.Get());
    GtkFeatureAccessorC record;
    record.Attach(*feature);
    // A 3D area is stored as a 3D polyline, so only the flag in the record can tell it from a
    // plain line.
    const bool isArea =
        curve->GetGeometryType() == GMP::GeometryBaseC::GT_Area2D || (line != nullptr && record.GetArea3D());
    if (line != nullptr && !asPlan) {
        auto reference = std::make_unique<GtkReference3DC>(isArea ? RT_Area3D : RT_Line3D);
        const bool isBuilt = reference->BuildFromPolyline3D(line, job) == 0;
        // Handed over even if building failed; the caller must go by the result, not by the
        // pointer.
        m_pReference = std::move(reference);
        return isBuilt;
    }
    m_pReference = std::make_unique<GtkReference2DC>(isArea ? RT_Area2D : RT_Line2D);
    return m_pReference->BuildFromPolyline(curve.Get(), job) == 0;
}

GtkModelC::CheckT GtkModelC::CheckReference() const
{
    // Tested first, so that a line with other elements gets its own message even if it also has
    // gaps.
    if (m_bLinesAndArcsOnly && !m_pReference->HasOnlyLinesAndArcs()) {
        return CheckT::NotLinesAndArcs;
    }
    const unsigned type = m_pReference->GetGeometryType();
    const bool isClosed = type == RT_Area2D || type == RT_Area3D;
    const auto isWhole = [isClosed](const GtkReference2DC& line) {
        return !line.IsEmpty() && !line.FindGap() && !(isClosed && line.CheckClosure());
    };
    const auto* withProfile = dynamic_cast<const GtkReference3DC*>(m_pReference.get());
    // The plan must have elements, be free of gaps and, for an area, be closed. The profile meets
    // the same conditions except the first: it may be empty, as after reading a profile file with
    // nothing but a header.
    const bool isGood =
        isWhole(*m_pReference) &&
        (withProfile == nullptr || (!withProfile->GetVerticalAlignment()->FindGap() &&
                                    !(isClosed && withProfile->GetVerticalAlignment()->CheckClosure())));
    return isGood ? CheckT::Good : CheckT::Broken;
}

// Turns a verdict into the final state: a good line stays, another is deleted, with a message if
// wanted. After false, m_pReference is null.
bool GtkModelC::Accept(CheckT check, bool showMessages)
{
    if (check == CheckT::Good) {
        return true;
    }
    DeleteReferenceGeometry();
    if (showMessages && check == CheckT::NotLinesAndArcs) {
        ShowError(MSG_NotLinesAndArcs, TX_NotLinesAndArcs);
    } else if (showMessages) {
        ShowError(MSG_NotBuilt, TX_NotBuilt);
    }
    return false;
}

double GtkModelC::GetRoadStartChainage(const ODM::DbFeatureRefC& feature)
{
    constexpr double unitsPerMetre = 10000.0;

    long long station = 0;
    if (!feature->GetStartStation(station)) {
        return 0.0;
    }
    StationShiftAccessorC shift;
    shift.Attach(*feature);
    // Stations count ten-thousandths of a metre: 12345678 with a shift of 10 gives 1244.5678.
    // Without a station the result is 0 and the shift is left out.
    return static_cast<double>(station) / unitsPerMetre + shift.GetStationShift();
}

// Writes only if a value differs, and tells whether it did, so that opening an unchanged line
// causes no commit. The comparison is exact; even the smallest difference is written.
bool GtkModelC::UpdateChainages(const ODM::DbFeatureRefC& feature) const
{
    GtkFeatureAccessorC record;
    record.Attach(*feature);
    const double start = m_pReference->GetStartChainage();
    const double length = m_pReference->GetLength();
    if (record.GetStartChainage() == start && record.GetLength() == length &&
        record.GetEndChainage() == start + length &&
        record.GetArea3D() == (m_pReference->GetGeometryType() == RT_Area3D)) {
        return false;
    }
    StoreChainages(feature);
    return true;
}

void GtkModelC::StoreChainages(const ODM::DbFeatureRefC& feature) const
{
    GtkFeatureAccessorC record;
    record.Attach(*feature);
    const double start = m_pReference->GetStartChainage();
    const double length = m_pReference->GetLength();
    record.SetStartChainage(start);
    record.SetLength(length);
    record.SetEndChainage(start + length);
    // BuildFromFeature needs this flag to recognise a 3D area again. It stays off if areas are to
    // be imported as polylines.
    record.SetArea3D(!m_bImportAreaAsPolyline && m_pReference->GetGeometryType() == RT_Area3D);
}

bool GtkModelC::CreateOffsetReferenceGeometry(double offset)
{
    constexpr unsigned manySegments = 100;
    constexpr unsigned someSegments = 20;

    DeleteReferenceGeometry();
    const auto* row = GetCurrentRow();
    if (!VERIFY(m_bLinesAndArcsOnly) || row == nullptr || row->m_oFeatureRef.IsNull()) {
        return false;
    }
    // Built as a plan, so a 3D line is offset without its heights.
    if (!Accept(BuildReference(*row, true), true)) {
        return false;
    }
    const unsigned segments = m_pReference->GetSegmentCount();
    // Exactly 100 segments still pass without a question. A refusal leaves no reference behind.
    if (segments > manySegments &&
        !GUI::Ask(MSG_ManySegments,
                  L"The selected line has more than 100 segments. The offset line computation may take "
                  L"several minutes.\nDo you want to continue?")) {
        DeleteReferenceGeometry();
        return false;
    }
    int result = 0;
    {
        // The block ends the busy indicator before a message about the result can appear.
        const auto busy = segments > someSegments ? std::make_unique<GUI::BusyIndicatorC>() : nullptr;
        result = m_pReference->CreateOffsetLine(offset);
    }
    if (result != 0) {
        DeleteReferenceGeometry();
        // The result is compared as a whole, not bit by bit: a value other than 2, 4 or 8 gives
        // the general message.
        const auto [number, text] = result == 2   ? std::pair(MSG_OffsetRadius, TX_OffsetRadius)
                                    : result == 4 ? std::pair(MSG_OffsetNoJoint, TX_OffsetNoJoint)
                                    : result == 8 ? std::pair(MSG_OffsetShortElement, TX_OffsetShortElement)
                                                  : std::pair(MSG_OffsetFailed, TX_OffsetFailed);
        ShowError(number, text);
    }
    return result == 0;
}

bool GtkModelC::IsKvtAlignmentFileNameEmpty() const
{
    return IsNoFile(m_strKvtAlignmentFile);
}

bool GtkModelC::IsKvtProfileFileNameEmpty() const
{
    return IsNoFile(m_strKvtProfileFile);
}

bool GtkModelC::CreateReferenceFromKvtRoadFiles()
{
    DeleteReferenceGeometry();
    if (IsKvtAlignmentFileNameEmpty()) {
        return false;
    }
    GtkReference2DC* profile = nullptr;
    if (IsKvtProfileFileNameEmpty()) {
        m_pReference = std::make_unique<GtkReference2DC>(RT_Line2D);
    } else {
        auto reference = std::make_unique<GtkReference3DC>();
        // Fetched before the move. Only the ownership moves, not the object, so the pointer stays
        // valid.
        profile = reference->GetVerticalAlignment();
        m_pReference = std::move(reference);
    }
    // The order matters: the profile needs the start chainage that reading the plan has set, and
    // && evaluates that argument only after the plan has been read.
    const bool isRead =
        GtkKvtAlignmentFileC().ReadAlignment(
            *m_pReference, IO::Path::Combine(m_lastImport.m_strKvtAlignmentFolder, m_strKvtAlignmentFile)) &&
        (profile == nullptr || GtkKvtProfileFileC().ReadProfile(
                                   *profile, IO::Path::Combine(m_lastImport.m_strKvtProfileFolder, m_strKvtProfileFile),
                                   m_pReference->GetStartChainage()));
    if (!isRead) {
        DeleteReferenceGeometry();  // the reader has told why
        return false;
    }
    if (!Accept(CheckReference(), true)) {
        return false;
    }
    if (profile != nullptr && !profile->IsEmpty()) {
        TellUncovered(*m_pReference, *profile);
    }
    return true;
}

// Replaces the plan by a 3D line with the same course. False if there is no reference or it is 3D
// already.
bool GtkModelC::TransformToReference3D()
{
    if (!VERIFY(m_pReference != nullptr) || dynamic_cast<GtkReference3DC*>(m_pReference.get()) != nullptr) {
        return false;
    }
    // Built aside and swapped in only after the checks, so a failure leaves the 2D line in place.
    auto reference = std::make_unique<GtkReference3DC>();
    if (reference->CopyFrom2D(*m_pReference) != 0 || reference->FindGap() ||
        reference->GetVerticalAlignment()->FindGap()) {
        ShowError(MSG_NotBuilt, TX_NotBuilt);
        return false;
    }
    m_pReference = std::move(reference);
    return true;
}

// Returns null if the reference can't be exported. Although const, it may edit the reference: for
// a target in another job, the move by zero cuts the ties to the points of the old one.
GMP::RefCountPtrC<GMP::GeometryBaseC> GtkModelC::ExportReference(const ODM::DbDatabaseC* target, bool reverse) const
{
    // The points of another job have the same numbers as others here. An edit leaves them behind.
    if (m_pReference->GetDatabase() != target && m_pReference->MoveSegments(GMP::VectorC(0.0, 0.0, 0.0), 0) != 0) {
        return {};
    }
    GMP::RefCountPtrC<GMP::PolycurveC> curve;
    // This comes first, so a 3D area leaves as a polyline as well. Only a 2D area can become an
    // area geometry.
    if (dynamic_cast<const GtkReference3DC*>(m_pReference.get()) != nullptr) {
        curve = new GMP::Polyline3DC;
    } else if (m_pReference->GetGeometryType() == RT_Area2D && !m_bImportAreaAsPolyline) {
        curve = new GMP::Area2DC;
    } else {
        curve = new GMP::Polyline2DC;
    }
    const int result = reverse ? m_pReference->ExportReversedGeometry(*curve) : m_pReference->ExportGeometry(*curve);
    return result == 0 && !curve->IsEmpty() ? curve : GMP::RefCountPtrC<GMP::PolycurveC>();
}

int GtkModelC::CompareWithFeature(const ODM::DbFeatureRefC& feature, ODM::DbDatabaseC* job) const
{
    const auto stored = feature->GetGeometry().Cast<GMP::PolycurveC>();
    // A feature without a polycurve counts as different, so storing over it asks first.
    return stored.IsNull() ? 1 : m_pReference->CompareWithGeometry(*stored, job);
}

// Writes the geometry and the time, but not the chainages, and opens no transaction itself. On
// false the feature is untouched.
bool GtkModelC::StoreElements(const ODM::DbFeatureRefC& feature) const
{
    const auto geometry = CheckReference() == CheckT::Good ? ExportReference(feature->GetDatabase(), false)
                                                           : GMP::RefCountPtrC<GMP::GeometryBaseC>();
    if (!geometry.IsNull()) {
        feature->SetGeometry(geometry);
        feature->SetModificationTime(GMAT::Now());
    }
    return !geometry.IsNull();
}

ODM::DbFeatureRefC GtkModelC::StoreReferenceGeometry(ODM::DbDatabaseC* job, bool ask, bool reverse)
{
    if (!VERIFY(m_pReference != nullptr && job != nullptr)) {
        return {};
    }
    const unsigned type = m_pReference->GetGeometryType();
    // The type the line will have in the job, needed to find an earlier copy of it: a 3D area is
    // looked up among the 3D lines.
    const unsigned storedType = type == RT_Area3D                              ? unsigned{RT_Line3D}
                                : type == RT_Area2D && m_bImportAreaAsPolyline ? unsigned{RT_Line2D}
                                                                               : type;
    const StringC name = m_pReference->GetName();
    ODM::DbFeatureRefC feature = GetFeatureRef(name, job, GetGeometryTypeFilter(static_cast<int>(storedType)));
    const bool isNew = feature.IsNull();
    if (!isNew) {
        GtkFeatureAccessorC record;
        record.Attach(*feature);
        const int comparison = CompareWithFeature(feature, job);
        const bool isShifted =
            CTT::IsGreaterEqual(std::abs(record.GetStartChainage() - m_pReference->GetStartChainage()), TOLERANCE);
        // Reversing is meant for new features only; an existing one is not replaced by its
        // reverse.
        if (!VERIFY(!reverse)) {
            return {};
        }
        // Nothing has changed, so the feature is returned without a write and keeps its
        // modification time.
        if (comparison == 0 && !isShifted) {
            return feature;
        }
        // Other results than 0 and 1 overwrite without a question, provided the start chainage has
        // not shifted. Observers are told before the feature changes.
        if (comparison == 1 || isShifted) {
            if (ask && !GUI::Ask(MSG_ConfirmOverwrite, GUI::FormatText(0, TX_ConfirmOverwrite, job->GetJobName()))) {
                return {};
            }
            m_subject.Notify(EV_FeatureOverwritten, static_cast<int>(feature.GetUniqueId()));
        }
    }
    // Exported before anything is written, so a failure here leaves the job as it was.
    const auto geometry = ExportReference(job, reverse);
    if (geometry.IsNull()) {
        ShowError(MSG_NotBuilt, TX_NotBuilt);
        return {};
    }
    const bool isStored = ODM::StoreWhole(job, "GtkModelC::StoreReferenceGeometry", [&] {
        if (isNew) {
            // The name can still be taken by a feature of a type the search above left out. "Axis"
            // then becomes "Axis_001", then "Axis_002", until one is free.
            StringC freeName = name;
            for (int number = 1; !ODM::DbFeatureC::Find(job, freeName).IsNull(); ++number) {
                freeName.Format(L"%s_%03d", name, number);
            }
            feature = CreateFeature(*job, freeName, geometry);
        } else {
            feature->SetGeometry(geometry);
            feature->SetModificationTime(GMAT::Now());
        }
        // Must come last, since a new feature exists only from here on. Geometry and chainages are
        // written in the same call, as they belong together.
        StoreChainages(feature);
    });
    return isStored ? feature : ODM::DbFeatureRefC();
}

void GtkModelC::ProcessError(const char* text)
{
    // The text goes through "%s", so a percent sign in it is not taken for a format.
    API::Log(nullptr, 6, "%s", text);
    ShowError(MSG_NotBuilt, TX_NotBuilt);
}

// Logs the number, then leaves the text and the single message to the other overload.
void GtkModelC::ProcessError(int result, const char* text)
{
    API::Log(nullptr, 6, "LRESULT Error : %d", result);
    ProcessError(text);
}

}  // namespace GTK
