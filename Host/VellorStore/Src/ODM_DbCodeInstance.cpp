/*
 * Attaches codes to points and lines. An instance is a record that refers to its code through the
 * .Code field, and its attribute values are fields of that record, keyed by the id of the
 * attribute. Create makes the bare instance, CreateAttributeInstance adds values to it, and CopyTo
 * uses both to repeat an instance under another owner.
 */
#include "ODM_DbCodeInstance.h"

#include "GMAT_DateTime.h"
#include "ODM_DbRecord.h"

namespace ODM {

DbCodeInstanceRefC DbCodeInstanceC::Create(const DbCodeDescriptorC& code, const DbObjectC& owner)
{
    DbDatabaseC* job = code.GetDatabase();
    // FindCodeOwner may name another record to carry the code; 0 leaves it with the given owner.
    const unsigned point = FindCodeOwner(owner);
    DbStepC step;
    DbCodeInstanceRefC instance(
        job, InsertRecord(job, DK_CodeInstance, StringC(), point != 0 ? DbObjectC(owner.GetDatabase(), point) : owner));
    instance.SetCode(code);
    instance.SetTime(GMAT::Now());
    step.Commit();
    return instance;
}

DbCodeInstanceRefC DbCodeInstanceC::CopyTo(const DbObjectC& owner) const
{
    DbStepC step;
    // Create stamps the copy with the current time, so the time of the original isn't carried
    // over.
    const auto copy = Create(GetCode(), owner);
    for (const auto& attribute : GetAttributeInstances()) {
        copy->CreateAttributeInstance(attribute->GetDescriptor(), attribute->GetValue());
    }
    step.Commit();
    return copy;
}

DbCodeDescriptorRefC DbCodeInstanceC::GetCode() const
{
    return {GetDatabase(), GetReference(".Code")};
}

void DbCodeInstanceC::SetCode(const DbCodeDescriptorC& code)
{
    SetReference(".Code", code);
}

int DbCodeInstanceC::GetKind() const
{
    // The kind of the owning record decides. Without an owner the query finds no row, which counts
    // as 0 and makes the instance free.
    switch (ReadNumber(*this, "SELECT kind FROM object WHERE id = (SELECT owner FROM object WHERE id = ?)")) {
        case 0:
            return CI_Free;
        case DK_PointId:
        case DK_TechnicalPoint:
            return CI_Point;
        default:
            return CI_Line;
    }
}

std::vector<DbCodeAttributeInstanceRefC> DbCodeInstanceC::GetAttributeInstances() const
{
    std::vector<DbCodeAttributeInstanceRefC> instances;
    if (!IsNull()) {
        // A key of 57 joins object 57, while a key such as .Code casts to 0 and so matches no
        // attribute.
        DbStatementC select(GetDatabase()->GetStore(),
                            "SELECT a.id FROM field f JOIN object a ON a.id = CAST(f.key AS INTEGER) "
                            "WHERE f.object = ? AND a.kind = 12 ORDER BY a.id",
                            GetUniqueId());
        while (select.Step()) {
            instances.emplace_back(*this, DbCodeAttributeDescriptorC(GetDatabase(), select.GetId()));
        }
    }
    return instances;
}

DbCodeAttributeInstanceRefC DbCodeInstanceC::CreateAttributeInstance(const DbCodeAttributeDescriptorC& attribute,
                                                                     const DbVariantC& value)
{
    DbCodeAttributeInstanceRefC instance(*this, attribute);
    instance->SetValue(value);
    return instance;
}

}  // namespace ODM
