/*
 * Manages the codes of a job, which are told apart by name and kind together. Find is the base of
 * the other two ways in: Create refuses a pair that exists, and FindOrCreate creates only when
 * Find came back empty. The group is a reference, while attributes point to their code as owner.
 */
#include "ODM_DbCodeDescriptor.h"

#include "GMAT_DateTime.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbRecord.h"

namespace ODM {

DbCodeDescriptorRefC DbCodeDescriptorC::Find(DbDatabaseC* job, const StringC& name, int kind)
{
    // The same name may stand for two codes, one of kind 1 and one of kind 2. Unlike the type in
    // DbApplicationC::Find, kind 0 is no wildcard and matches a stored 0 alone.
    return {job, job == nullptr ? 0
                                : static_cast<unsigned>(job->GetStore().GetNumber(
                                      "SELECT min(o.id) FROM object o JOIN field f ON f.object = o.id AND "
                                      "f.key = '.Kind' WHERE o.kind = 11 AND o.name = ? AND f.value = ?",
                                      name, kind))};
}

DbCodeDescriptorRefC DbCodeDescriptorC::Create(DbDatabaseC* job, const StringC& name, const DbCodeGroupC& group,
                                               int kind)
{
    // Checked before the step begins, so a refused code has written nothing.
    if (!Find(job, name, kind).IsNull()) {
        throw DbErrorC(DbErrorC::DE_General, "the code exists: " + name.ToUtf8());
    }
    DbStepC step;
    DbCodeDescriptorRefC code(job, InsertRecord(job, DK_Code, name));
    const double now = GMAT::Now();
    code.SetKind(kind);
    code.SetGroup(group);
    code.SetCreationTime(now);
    code.SetModificationTime(now);
    step.Commit();
    return code;
}

DbCodeDescriptorRefC DbCodeDescriptorC::FindOrCreate(DbDatabaseC* job, const StringC& name, int kind, bool fromList)
{
    const DbCodeDescriptorRefC code = Find(job, name, kind);
    // With fromList a missing code is not made, and the caller gets a null reference to test for.
    // A new one starts with an empty group.
    return code.IsNull() && !fromList ? Create(job, name, DbCodeGroupC(), kind) : code;
}

DbCodeGroupRefC DbCodeDescriptorC::GetGroup() const
{
    return {GetDatabase(), GetReference(".Group")};
}

void DbCodeDescriptorC::SetGroup(const DbCodeGroupC& group)
{
    SetReference(".Group", group);
}

std::vector<DbCodeAttributeDescriptorRefC> DbCodeDescriptorC::GetAttributeDescriptors() const
{
    std::vector<DbCodeAttributeDescriptorRefC> attributes;
    // Attributes are found through their owner, so the code keeps no list that would need updating
    // when one is added.
    const DbCodeAttributeDescriptorExtentC owned(GetDatabase(), DbExtentC::ES_Owner, GetUniqueId());
    for (auto attribute = owned.Query(); !attribute.IsAtEnd(); attribute.Next()) {
        attributes.push_back(attribute.Get());
    }
    return attributes;
}

}  // namespace ODM
