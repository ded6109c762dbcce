/*
 * Keeps transformations as records of a job and turns them into those that CVT computes with.
 * SetParameters spreads a parameter object over keyed values of the record, GetParameters puts it
 * together again, and GetTransformation maps the numbered values to the named fields of a
 * CVT::TransformationC. What a number means depends on the type, so Fill and the code that builds
 * the parameters must agree on the order. A hybrid takes its numbers from two other
 * transformations that it refers to.
 */
#include "ODM_DbTransformation.h"

#include "CVT_Transformation.h"
#include "ODM_DbRecord.h"
#include "ODM_DbTransformationParam.h"

namespace ODM {
namespace {

constexpr char TYPE[] = ".Type";
constexpr char HEIGHT_KIND[] = ".HeightKind";
constexpr char MODEL[] = ".Model";
constexpr char VALUE_COUNT[] = ".Values";
constexpr char LOCATION[] = ".LocationTransformation";
constexpr char HEIGHT[] = ".HeightTransformation";

std::string GetValueKey(int index)
{
    // Value 0 is stored as ".Values0", while ".Values" alone has the count.
    return VALUE_COUNT + std::to_string(index);
}

/// Takes over what the parameters of one type stand for.
void Fill(CVT::TransformationC& transformation, const DbTransformationParamC& parameters)
{
    int next = 0;
    // The fold over the comma operator runs from left to right, so values are taken in the order
    // of the arguments, and `next` goes on from one call to the following.
    const auto take = [&parameters, &next](auto&... values) { ((values = parameters.GetValue(next++)), ...); };

    switch (parameters.GetType()) {
        case DbTransformationParamC::TP_Helmert3D:
            // Values 0 to 2 are the rotation, 3 to 5 the origin, 6 to 8 the shift and 9 the scale,
            // the order in which DbHelmert3dTrfParamC stores them.
            for (auto* values : {&transformation.rotation, &transformation.origin, &transformation.shift}) {
                take((*values)[0], (*values)[1], (*values)[2]);
            }
            take(transformation.scale);
            break;
        case DbTransformationParamC::TP_Helmert2D:
            take(transformation.angle, transformation.origin[0], transformation.origin[1], transformation.shift[0],
                 transformation.shift[1], transformation.scale);
            break;
        case DbTransformationParamC::TP_Affine1D:
            take(transformation.a, transformation.b, transformation.c, transformation.x0, transformation.y0);
            break;
        // A hybrid ends here too, so one that is part of another adds nothing.
        default:
            break;
    }
}

}  // namespace

DbTransformationRefC DbTransformationC::Find(DbDatabaseC* job, const StringC& name)
{
    return {job, FindRecord(job, DK_Transformation, name)};
}

DbTransformationRefC DbTransformationC::Create(DbDatabaseC* job, const StringC& name)
{
    return {job, CreateId(job, DK_Transformation, name)};
}

void DbTransformationC::SetKind(int kind, int secondKind)
{
    DbStepC step;
    SetValue(".Kind", kind);
    SetValue(".SecondKind", secondKind);
    step.Commit();
}

DbTransformationParamC DbTransformationC::GetParameters() const
{
    DbTransformationParamC parameters(GetIntegerValue(TYPE));
    parameters.SetHeightKind(GetIntegerValue(HEIGHT_KIND));
    parameters.SetModel(GetIntegerValue(MODEL));
    for (int i = 0, count = GetIntegerValue(VALUE_COUNT); i < count; ++i) {
        parameters.SetValue(i, GetRealValue(GetValueKey(i).c_str()));
    }
    parameters.m_location = DbTransformationRefC(GetDatabase(), GetReference(LOCATION));
    parameters.m_height = DbTransformationRefC(GetDatabase(), GetReference(HEIGHT));
    return parameters;
}

void DbTransformationC::SetParameters(const DbTransformationParamC& parameters)
{
    DbStepC step;
    SetValue(TYPE, parameters.GetType());
    SetValue(HEIGHT_KIND, parameters.GetHeightKind());
    SetValue(MODEL, parameters.GetModel());
    const int count = static_cast<int>(parameters.GetValues().size());
    // Values stored beyond a smaller new count aren't removed here, but GetParameters stops at the
    // count and doesn't see them.
    SetValue(VALUE_COUNT, count);
    for (int i = 0; i < count; ++i) {
        SetValue(GetValueKey(i).c_str(), parameters.GetValue(i));
    }
    SetReference(LOCATION, parameters.GetLocationTransformation());
    SetReference(HEIGHT, parameters.GetHeightTransformation());
    step.Commit();
}

CVT::TransformationC DbTransformationC::GetTransformation() const
{
    const DbTransformationParamC parameters = GetParameters();
    CVT::TransformationC transformation;
    transformation.name = GetName();
    transformation.kind = parameters.GetType();
    transformation.heightKind = parameters.GetHeightKind();
    // 0 leaves the model that a new CVT::TransformationC starts with.
    if (parameters.GetModel() != 0) {
        transformation.model = parameters.GetModel();
    }
    if (parameters.GetType() == DbTransformationParamC::TP_Hybrid) {
        // Both parts write into the same object. A Helmert2D and an Affine1D set different fields
        // and don't disturb each other; of two parts with the same type, the values of the height
        // would remain. The name and the kinds stay those of the hybrid.
        Fill(transformation, parameters.GetLocationTransformation()->GetParameters());
        Fill(transformation, parameters.GetHeightTransformation()->GetParameters());
    } else {
        Fill(transformation, parameters);
    }
    return transformation;
}

}  // namespace ODM
