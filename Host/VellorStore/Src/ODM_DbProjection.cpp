/*
 * Keeps a map projection as a named record with one field per parameter. ForEachValue is the one
 * list of parameters and keys, and both reading and writing go through it, so a parameter added
 * there is stored and read back alike.
 */
#include "ODM_DbProjection.h"

#include "CVT_Projection.h"
#include "ODM_DbRecord.h"

namespace ODM {
namespace {

/// Every value with the key that it is stored under.
template <class ProjectionT, class FunctionT>
void ForEachValue(ProjectionT& projection, FunctionT function)
{
    // The keys are what stored jobs contain. Under a changed key, the values of existing jobs
    // would no longer be found.
    function(".Kind", projection.kind);
    function(".FalseE", projection.falseE);
    function(".FalseN", projection.falseN);
    function(".Lambda0", projection.lambda0);
    function(".Phi0", projection.phi0);
    function(".Phi1", projection.phi1);
    function(".Phi2", projection.phi2);
    function(".Angle", projection.angle);
    function(".ZoneWidth", projection.zoneWidth);
    function(".Scale0", projection.scale0);
    function(".AngleChoice", projection.angleChoice);
    function(".Rectify", projection.rectify);
    function(".Hemisphere", projection.hemisphere);
    function(".ZoneNumber", projection.zoneNumber);
    function(".CustomKind", projection.customKind);
}

}  // namespace

DbProjectionRefC DbProjectionC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_Projection, name)};
}

DbProjectionRefC DbProjectionC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_Projection, name)};
}

CVT::ProjectionC DbProjectionC::GetProjection() const
{
    CVT::ProjectionC projection;
    projection.name = GetName();
    ForEachValue(projection, [this](const char* key, auto& value) {
        // A parameter that the record doesn't have keeps the value that a new CVT::ProjectionC
        // starts with.
        const DbVariantC stored = GetValue(key);
        if (!stored.IsNull()) {
            // Numbers are read as double and turned back into the type of the member, so a zone
            // stored as 32 comes back as 32. The parameter is a reference, hence remove_reference
            // to get at the plain type.
            value = static_cast<std::remove_reference_t<decltype(value)>>(stored.GetDoubleVal());
        }
    });
    return projection;
}

void DbProjectionC::SetProjection(const CVT::ProjectionC& projection)
{
    DbStepC step;
    // The name is not among these values: GetProjection takes it from the record, and it doesn't
    // change here.
    ForEachValue(projection, [this](const char* key, const auto& value) { SetValue(key, value); });
    step.Commit();
}

}  // namespace ODM
