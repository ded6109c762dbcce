/*
 * Copies a record from one job to another together with its owner, what it refers to and what it
 * owns. Copy is the recursive centre: it settles the owner first, then looks for a record to
 * reuse, and otherwise inserts a new one and lets CopyRows, CopyFields and CopyOwned fill it,
 * which call Copy again for the ids they meet. The map of copies belongs to the target store, so
 * it ties separate calls together and stops the recursion from going in circles.
 */
#include "ODM_DbCopier.h"

#include "ODM_DbFieldSet.h"
#include "ODM_DbRecord.h"

#include <cstdlib>

namespace ODM {
namespace {

/// Copies records from one job to another, each one once in a transaction.
class CopierC {
public:
    CopierC(DbStoreC& source, DbDatabaseC& target)
        : m_source(source), m_pTargetJob(&target), m_target(target.GetStore())
    {
    }

    /// 0 for a record that is gone or doesn't go along.
    unsigned Copy(unsigned id);

private:
    /// What exists there under the same name and is used instead.
    unsigned FindSame(unsigned id, int kind, const std::string& name, unsigned owner);
    // Copies the rows that the side tables hold under the id of the record.
    void CopyRows(unsigned id, unsigned copy);
    void CopyFields(unsigned id, int kind, unsigned copy);
    void CopyOwned(unsigned id);
    // Turns an id of the source job into that of its copy, making the copy if need be; 0 if there
    // is none.
    DbIdT CopyReference(const DbStatementC& row, int column) { return {Copy(row.GetId(column))}; }

    DbStoreC& m_source;
    // The same job as m_target: this one for object handles, the store for statements.
    DbDatabaseC* m_pTargetJob;
    DbStoreC& m_target;
};

unsigned CopierC::Copy(unsigned id)
{
    // Keyed by source path and id, as the same id can occur in several source jobs. A known copy
    // counts here if it still exists in the target; it may have been deleted after it was made.
    auto& copies = m_target.GetCopies();
    const std::pair original(m_source.GetPath(), id);
    if (const auto known = copies.find(original);
        known != copies.end() && m_target.GetNumber("SELECT 1 FROM object WHERE id = ?", known->second) != 0) {
        return known->second;
    }
    DbStatementC record(m_source, "SELECT kind, name, owner, data FROM object WHERE id = ?", id);
    if (id == 0 || !record.Step()) {
        return 0;
    }
    const int kind = static_cast<int>(record.GetInteger(0));
    // Vertices of lines are tied to points by number, and each job has a record of its own.
    if ((kind >= DK_Feature && kind <= DK_SuperElevation) || kind == DK_Job) {
        return 0;
    }
    // The owner has to exist first, since its new id goes into the record below. An id of 0 can
    // mean two things: with a null column the record has no owner and is copied as such, otherwise
    // the owner stays behind and the record stays with it.
    const unsigned owner = CopyReference(record, 2).m_uId;
    if (owner == 0 && !record.IsNull(2)) {
        return 0;
    }
    // Copying the owner has copied this one, too.
    if (const auto known = copies.find(original); owner != 0 && known != copies.end()) {
        return known->second;
    }
    // A reused record keeps its own content, and what the source record owns isn't merged into it.
    // The exception is a point id that owns nothing in the target yet: it receives what the
    // original owns.
    if (const unsigned same = FindSame(id, kind, record.GetBytes(1), owner)) {
        copies[original] = same;
        if (kind == DK_PointId && m_target.GetNumber("SELECT 1 FROM object WHERE owner = ?", same) == 0) {
            CopyOwned(id);
        }
        return same;
    }
    const std::optional<StringC> name = record.IsNull(1) ? std::nullopt : std::optional(record.GetText(1));
    const unsigned copy = InsertRecord(m_pTargetJob, kind, name, DbObjectC(m_pTargetJob, owner), record.GetBytes(3));
    // Must be noted before the calls below. An owned record first asks for the copy of its owner,
    // and without this entry that would copy the owner again without end.
    copies[original] = copy;
    CopyRows(id, copy);
    CopyFields(id, kind, copy);
    CopyOwned(id);
    return copy;
}

unsigned CopierC::FindSame(unsigned id, int kind, const std::string& name, unsigned owner)
{
    // Attributes are matched by name within their copied code, and codes by name and .Kind
    // together, so two codes of one name but different kinds stay apart. The other kinds listed
    // match by name, the lowest id winning among several. Kinds not listed give 0 and are copied
    // as new records.
    switch (kind) {
        case DK_Attribute:
            return static_cast<unsigned>(
                m_target.GetNumber("SELECT id FROM object WHERE owner = ? AND name = ?", owner, name));
        case DK_Code:
            return static_cast<unsigned>(m_target.GetNumber(
                "SELECT o.id FROM object o JOIN field f ON f.object = o.id AND f.key = '.Kind' WHERE o.kind = 11 AND "
                "o.name = ? AND f.value = ?",
                name, m_source.GetNumber("SELECT value FROM field WHERE object = ? AND key = '.Kind'", id)));
        case DK_PointId:
        case DK_CodeGroup:
        case DK_TransformationSet:
        case DK_Transformation:
        case DK_Ellipsoid:
        case DK_Projection:
        case DK_GeoidModel:
        case DK_CscsModel:
            return static_cast<unsigned>(
                m_target.GetNumber("SELECT min(id) FROM object WHERE kind = ? AND name = ?", kind, name));
        default:
            return 0;
    }
}

void CopierC::CopyRows(unsigned id, unsigned copy)
{
    // The inserts here name no columns, so the values must follow the order of the table, with the
    // new id first. Columns that hold ids go through CopyReference; the others are taken over as
    // they are.
    DbStatementC point(m_source,
                       "SELECT point, class, time, application, status, flags FROM technical_point WHERE id = ?", id);
    if (point.Step()) {
        m_target.Write("INSERT INTO technical_point VALUES(?, ?, ?, ?, ?, ?, ?)", copy, CopyReference(point, 0),
                       point.GetInteger(1), point.GetReal(2), CopyReference(point, 3), point.GetInteger(4),
                       point.GetInteger(5));
    }
    DbStatementC region(m_source, "SELECT system0, system1, north0, north1, east0, east1 FROM region WHERE id = ?", id);
    if (region.Step()) {
        m_target.Write("INSERT INTO region VALUES(?, ?, ?, ?, ?, ?, ?)", copy, region.GetReal(0), region.GetReal(1),
                       region.GetReal(2), region.GetReal(3), region.GetReal(4), region.GetReal(5));
    }
    DbStatementC result(m_source, "SELECT application, time, flags FROM point_result WHERE id = ?", id);
    if (result.Step()) {
        m_target.Write("INSERT INTO point_result VALUES(?, ?, ?, ?)", copy, CopyReference(result, 0), result.GetReal(1),
                       result.GetInteger(2));
    }
    DbStatementC measurement(m_source,
                             "SELECT application, setup, calibration, correction FROM measurement WHERE id = ?", id);
    if (measurement.Step()) {
        m_target.Write("INSERT INTO measurement VALUES(?, ?, ?, ?, ?)", copy, CopyReference(measurement, 0),
                       CopyReference(measurement, 1), CopyReference(measurement, 2), CopyReference(measurement, 3));
    }
}

void CopierC::CopyFields(unsigned id, int kind, unsigned copy)
{
    DbStatementC fields(m_source, "SELECT key, number, type, unit, value FROM field WHERE object = ?", id);
    while (fields.Step()) {
        // Numeric keys matter for code instances alone. If attribute 57 has become 12 in the
        // target, key 57 is rewritten to 12, while .Code parses as 0 and stays. A value whose
        // attribute can't be copied is dropped.
        std::string key = fields.GetBytes(0);
        // Values of attributes stand under the number of their attribute, which may have been deleted since.
        if (const unsigned long attribute = std::strtoul(key.c_str(), nullptr, 10);
            kind == DK_CodeInstance && attribute != 0) {
            const unsigned copied = Copy(static_cast<unsigned>(attribute));
            if (copied == 0) {
                continue;
            }
            key = std::to_string(copied);
        }
        DbVariantC value = DbFieldSetC::ReadValue(fields, 2, nullptr);
        // Types from VT_Point on hold the id of a record, which has to be replaced by that of its
        // copy. If the record doesn't go along, as with a line, the reference is written with id
        // 0.
        if (value.GetValueType() >= API::VT_Point) {
            value = DbFieldSetC::MakeReference(value.GetValueType(),
                                               DbObjectC(m_pTargetJob, Copy(value.GetReferenceVal())));
        }
        // The value fills the last three columns: type, unit and value.
        m_target.Write("INSERT INTO field VALUES(?, ?, ?, ?, ?, ?)", copy, key, fields.GetInteger(1), value);
    }
}

/// What another run has stored for a point stays there: it would bring that run along.
void CopierC::CopyOwned(unsigned id)
{
    // Owned records without a row in point_result pass. Those with one must belong to the
    // application of the technical point that owns them; IS also matches when both are null.
    DbStatementC owned(m_source,
                       "SELECT o.id FROM object o LEFT JOIN point_result r ON r.id = o.id "
                       "LEFT JOIN technical_point p ON p.id = o.owner "
                       "WHERE o.owner = ? AND (r.id IS NULL OR r.application IS p.application) ORDER BY o.id",
                       id);
    while (owned.Step()) {
        Copy(owned.GetId());
    }
}

}  // namespace

unsigned CopyRecord(const DbObjectC& record, DbDatabaseC& target)
{
    // A record that is already in the target is its own copy, and a null record gives back its
    // null id.
    if (record.IsNull() || record.GetDatabase() == &target) {
        return record.GetUniqueId();
    }
    DbStepC step;
    const unsigned copy = CopierC(record.GetDatabase()->GetStore(), target).Copy(record.GetUniqueId());
    if (copy == 0) {
        // Leaves before the commit, so the step isn't completed for a refused record.
        throw DbErrorC(DbErrorC::DE_General, "this record can't be copied to another job");
    }
    step.Commit();
    return copy;
}

}  // namespace ODM
