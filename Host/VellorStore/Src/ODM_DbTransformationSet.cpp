/*
 * Ties the parts of a coordinate system together: a set is a record that refers to an ellipsoid, a
 * projection, transformations and models, under a fixed key for each. The setters store such a
 * reference, and the getters resolve it in the database of the set itself. GetCoordinateSystem
 * follows the references and copies what they lead to into a CVT::CoordinateSystemC, leaving out
 * parts whose reference is null.
 */
#include "ODM_DbTransformationSet.h"

#include "CVT_CoordinateSystem.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbEllipsoid.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbProjection.h"
#include "ODM_DbRecord.h"
#include "ODM_DbTransformation.h"

namespace ODM {

DbTransformationSetRefC DbTransformationSetC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_TransformationSet, name)};
}

DbTransformationSetRefC DbTransformationSetC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_TransformationSet, name)};
}

// The result can be null, so GetCoordinateSystem asks IsNull before it reads the axis and the
// flattening.
DbEllipsoidRefC DbTransformationSetC::GetEllipsoid() const
{
    return {GetDatabase(), GetReference(".Ellipsoid")};
}

void DbTransformationSetC::SetEllipsoid(const DbEllipsoidC& ellipsoid)
{
    // The key must be the one that GetEllipsoid reads. Stored jobs hold it as well, so with
    // another name their reference would no longer be found.
    SetReference(".Ellipsoid", ellipsoid);
}

DbTransformationRefC DbTransformationSetC::GetDatumTransformation() const
{
    return {GetDatabase(), GetReference(".DatumTransformation")};
}

void DbTransformationSetC::SetDatumTransformation(const DbTransformationC& transformation)
{
    SetReference(".DatumTransformation", transformation);
}

// GetCoordinateSystem turns to this one when the set has no local transformation.
DbTransformationRefC DbTransformationSetC::GetProjectedTransformation() const
{
    return {GetDatabase(), GetReference(".ProjectedTransformation")};
}

void DbTransformationSetC::SetProjectedTransformation(const DbTransformationC& transformation)
{
    SetReference(".ProjectedTransformation", transformation);
}

DbTransformationRefC DbTransformationSetC::GetLocalTransformation() const
{
    return {GetDatabase(), GetReference(".LocalTransformation")};
}

void DbTransformationSetC::SetLocalTransformation(const DbTransformationC& transformation)
{
    SetReference(".LocalTransformation", transformation);
}

DbProjectionRefC DbTransformationSetC::GetProjection() const
{
    return {GetDatabase(), GetReference(".Projection")};
}

void DbTransformationSetC::SetProjection(const DbProjectionC& projection)
{
    SetReference(".Projection", projection);
}

DbGeoidModelRefC DbTransformationSetC::GetGeoidModel() const
{
    return {GetDatabase(), GetReference(".GeoidModel")};
}

void DbTransformationSetC::SetGeoidModel(const DbGeoidModelC& model)
{
    SetReference(".GeoidModel", model);
}

DbCscsModelRefC DbTransformationSetC::GetCscsModel() const
{
    return {GetDatabase(), GetReference(".CscsModel")};
}

void DbTransformationSetC::SetCscsModel(const DbCscsModelC& model)
{
    SetReference(".CscsModel", model);
}

CVT::CoordinateSystemC DbTransformationSetC::GetCoordinateSystem(const StringC& geoidFolder,
                                                                 const StringC& cscsFolder) const
{
    CVT::CoordinateSystemC system(GetKind());
    system.SetName(GetName());
    // A part that is missing isn't an error: the system then keeps what its constructor gave it.
    if (const auto ellipsoid = GetEllipsoid(); !ellipsoid.IsNull()) {
        system.SetEllipsoid(ellipsoid.GetName(), ellipsoid.GetSemiMajorAxis(), ellipsoid.GetFlattening());
    }
    if (const auto projection = GetProjection(); !projection.IsNull()) {
        system.SetProjection(projection.GetProjection());
    }
    if (const auto transformation = GetDatumTransformation(); !transformation.IsNull()) {
        // GetTransformation has already put a hybrid together from its two parts, so the system
        // gets one complete object.
        system.SetDatumTransformation(transformation.GetTransformation());
    }
    // Systems of one and two steps have theirs in the other place.
    const auto local = GetLocalTransformation();
    // The local one goes first, and a projected one beside it is ignored.
    if (const auto transformation = local.IsNull() ? GetProjectedTransformation() : local; !transformation.IsNull()) {
        system.SetLocalTransformation(transformation.GetTransformation());
    }
    if (const auto model = GetGeoidModel(); !model.IsNull()) {
        // The system gets the bare file name and the whole path: the folder "geoids" and the file
        // "a.bin" give "geoids/a.bin". The "/" is added here, so the folder is expected without
        // one at its end.
        system.SetGeoidModel(model.GetName(), model.GetFileName(), model.GetType(), model.GetDatumKind(),
                             geoidFolder + "/" + model.GetFileName());
    }
    // Built like the geoid model, but from a folder of its own and without a kind of datum.
    if (const auto model = GetCscsModel(); !model.IsNull()) {
        system.SetCscsModel(model.GetName(), model.GetFileName(), model.GetType(),
                            cscsFolder + "/" + model.GetFileName());
    }
    return system;
}

}  // namespace ODM
