/*
 * Turns the model's factors and offsets into a plane scale and shift, and stores them in the job
 * as a local transformation on top of the base system. That transformation is a hybrid of a plane
 * and a height part, held under the system's name and two names derived from it. WriteGroundSystem
 * first makes sure that no other system relies on a transformation it would overwrite, then
 * unlinks the old local one, writes the parts, and links everything to the set.
 */
#include "FSL_GroundSystem.h"

#include "GMAT_DateTime.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbTransformationParam.h"

namespace FSL {
namespace {

using ODM::DbTransformationC;
using ODM::DbTransformationParamC;
using ODM::DbTransformationRefC;
using ODM::DbTransformationSetRefC;

// The transformation itself comes first, followed by the location and height parts that its
// parameters refer to; null gives an empty list.
std::vector<DbTransformationRefC> GetWithParts(const DbTransformationRefC& transformation)
{
    if (transformation.IsNull()) {
        return {};
    }
    std::vector<DbTransformationRefC> all{transformation};
    const DbTransformationParamC parameters = transformation->GetParameters();
    for (const auto& part : {parameters.GetLocationTransformation(), parameters.GetHeightTransformation()}) {
        if (!part.IsNull()) {
            all.push_back(part);
        }
    }
    return all;
}

/// Another system than this one works with the transformation.
bool IsUsedElsewhere(const DbTransformationRefC& transformation, const DbTransformationSetRefC& own)
{
    // Walks through the systems in the job until a user is found. A null own, as for a new name,
    // excludes no system.
    for (auto set = ODM::DbTransformationSetExtentC(transformation.GetDatabase()).Query(); !set.IsAtEnd(); set.Next()) {
        const DbTransformationSetRefC other = set.Get();
        if (other == own) {
            continue;
        }
        for (const auto& used :
             {other->GetDatumTransformation(), other->GetProjectedTransformation(), other->GetLocalTransformation()}) {
            const auto all = GetWithParts(used);
            if (std::ranges::find(all, transformation) != all.end()) {
                return true;
            }
        }
    }
    return false;
}

DbTransformationRefC Write(ODM::DbDatabaseC* job, const StringC& name, int kind,
                           const DbTransformationParamC& parameters)
{
    // An existing transformation of this name is overwritten in place, so whatever refers to it
    // changes too; WriteGroundSystem checks its names for other users beforehand.
    DbTransformationRefC transformation = DbTransformationC::Find(job, name);
    if (transformation.IsNull()) {
        transformation = DbTransformationC::Create(job, name);
    }
    transformation->SetKind(kind, 0);
    transformation->SetTimeStamp(GMAT::Now());
    transformation->SetParameters(parameters);
    return transformation;
}

/// Systems without a datum transformation refer to one that changes nothing.
DbTransformationRefC GetDatumTransformation(ODM::DbDatabaseC* job, const FastsoilModelC::BaseSystemT& base)
{
    constexpr const char* none = "_NULL";
    constexpr int kind = 2;
    if (!base.m_datumTransformation.IsNull()) {
        return base.m_datumTransformation;
    }
    const DbTransformationRefC found = DbTransformationC::Find(job, none);
    // One already in the job is taken as it is.
    return found.IsNull() ? Write(job, none, kind, ODM::DbHelmert3dTrfParamC(1, 1, 0, 0, 0, 0, 0, 0, 1.0, 0, 0, 0))
                          : found;
}

}  // namespace

GroundTransformationT GetGroundTransformation(const FastsoilModelC& model)
{
    using M = FastsoilModelC;
    GroundTransformationT result{1.0, 0.0, 0.0};
    model.GetItemVal(M::MI_GROUND_SCALE_FACTOR, result.m_dScale);
    if (model.IsOn(M::MI_SHIFT_GROUND_COORD)) {
        model.GetItemVal(M::MI_NORTHING_OFFSET, result.m_dNorthingShift);
        model.GetItemVal(M::MI_EASTING_OFFSET, result.m_dEastingShift);
    }
    const bool isEntered = model.GetChoice(M::MI_SCALE_METHOD) == M::SM_Entered;
    if (model.IsOn(isEntered ? M::MI_HOLD_LOCAL_SITE : M::MI_HOLD_SCALE_POINT)) {
        // Typed offsets and the holding shift add up. With an offset of 1000 and a shift of −250
        // at scale 1.0005, easting 500000 becomes 500250 + 750 = 501000, so the point moves by
        // exactly the offset.
        result.m_dNorthingShift += model.m_dNorthingShift;
        result.m_dEastingShift += model.m_dEastingShift;
    }
    return result;
}

DbTransformationSetRefC WriteGroundSystem(ODM::DbDatabaseC* job, const StringC& name,
                                          const FastsoilModelC::BaseSystemT& base,
                                          const GroundTransformationT& transformation)
{
    const StringC planeName = name + "~2d";
    const StringC heightName = name + "~1d";
    DbTransformationSetRefC set = ODM::DbTransformationSetC::Find(job, name);
    // The base system may be the one that is replaced: read before it is written.
    const DbTransformationRefC datum = GetDatumTransformation(job, base);
    for (const StringC& changed : {name, planeName, heightName}) {
        const DbTransformationRefC found = DbTransformationC::Find(job, changed);
        // The datum transformation may itself bear one of these names, and overwriting it would
        // change the base that is being built on.
        if (!found.IsNull() && (found == datum || IsUsedElsewhere(found, set))) {
            return {};
        }
    }
    const DbTransformationParamC datumParameters = datum->GetParameters();
    // The height kind follows a Helmert datum transformation; without a datum transformation it is
    // 1, and with one of another type 0.
    const int heightKind = base.m_datumTransformation.IsNull() ? 1
                           : datumParameters.GetType() == DbTransformationParamC::TP_Helmert3D
                               ? datumParameters.GetHeightKind()
                               : 0;
    if (set.IsNull()) {
        set = ODM::DbTransformationSetC::Create(job, name);
    } else {
        // Collected before the link is cut, because the set no longer leads to them afterwards. A
        // part that another system shares is kept.
        const auto old = GetWithParts(set->GetLocalTransformation());
        set->SetLocalTransformation(DbTransformationC());
        for (const DbTransformationRefC& part : old) {
            if (!IsUsedElsewhere(part, set)) {
                part->Delete();
            }
        }
    }
    constexpr int localKind = 1;
    DbTransformationParamC plane(
        DbTransformationParamC::TP_Helmert2D,
        {0.0, 0.0, 0.0, transformation.m_dNorthingShift, transformation.m_dEastingShift, transformation.m_dScale});
    DbTransformationParamC height(DbTransformationParamC::TP_Affine1D, {0.0, 0.0, 0.0, 0.0, 0.0});
    height.SetHeightKind(heightKind);
    // Both parts have to exist before the hybrid transformation that is made from them.
    const auto planePart = Write(job, planeName, localKind, plane);
    const auto heightPart = Write(job, heightName, localKind, height);
    const auto local = Write(job, name, localKind, ODM::DbHybrid3dTrfParamC(heightKind, *planePart, *heightPart));

    constexpr int twoSteps = 3;
    set->SetKind(twoSteps);
    set->SetResidualDistribution(1);
    set->SetTimeStamp(GMAT::Now());
    set->SetEllipsoid(base.m_ellipsoid);
    set->SetProjection(base.m_projection);
    set->SetDatumTransformation(datum);
    set->SetLocalTransformation(local);
    // A set that is being replaced may still carry a projected transformation or a correction from
    // before, so both are emptied explicitly.
    set->SetProjectedTransformation(DbTransformationC());
    set->SetGeoidModel(base.m_geoidModel);
    set->SetCscsModel(ODM::DbCscsModelC());
    return set;
}

}  // namespace FSL
