/*
 * Writes the CoordinateSystem element of the job: names as attributes, then, if features are on,
 * nested Feature elements for transformations, projection, ellipsoid, geoid model and CSCS model.
 * Stored type numbers become texts through tables read by GetText, and the two GetParameterList
 * overloads say which numbers a type has, under which label and in which unit kind.
 * WriteTagCoordinateSystem drives the rest and decides where the projection goes: beside the datum
 * transformation or inside the projected one. The feature writers close the Feature they open, so
 * their calls can be nested.
 */
#include "CVT_Projection.h"
#include "EXPT_LxmlWriter.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationParam.h"

#include <array>

namespace EXPT {
namespace {

using KindT = BaseWriterC::ValueKindT;

// Looks up the text for a stored number. Numbers below 0 or past the end and slots holding null
// all give "undefined": in HEIGHT_KINDS 2 gives "orthometric", while 0 and 3 give "undefined".
template <std::size_t N>
const char* GetText(const std::array<const char*, N>& texts, int number)
{
    return number >= 0 && number < static_cast<int>(N) && texts[number] != nullptr ? texts[number] : "undefined";
}

// These tables are indexed by the numbers the records return, so entries must not be reordered;
// null marks a number without a text.
constexpr std::array<const char*, 3> HEIGHT_KINDS = {nullptr, "ellipsoidal", "orthometric"};
constexpr std::array<const char*, 3> MODELS = {nullptr, "bursaWolf", "molodensky"};
// Unlike in the other tables, 0 is a real kind here.
constexpr std::array<const char*, 3> DATUM_KINDS = {"WGS84", "local", "local2"};
constexpr std::array<const char*, 5> SYSTEM_KINDS = {nullptr, "cartesian", "ellipsoidal", "grid", "vertical"};
constexpr std::array<const char*, 4> CORRECTION_KINDS = {nullptr, "cartesian", "geodetic", "grid"};
constexpr std::array<const char*, 7> TRANSFORMATION_KINDS = {
    nullptr, "helmert3D", "helmert2D", "affine2D", "affine1D", "hybrid3D", "affine3DWithIsotropCollocation",
};
constexpr std::array<const char*, 12> PROJECTION_KINDS = {
    nullptr,
    "transverseMercator",
    "UTM",
    "lambertConformalConic",
    "customizedMapProjection",
    "obliqueMercator",
    "cassini-Soldner",
    "mercator",
    "lambertProjectionWithoutScale",
    "polarStereographic",
    "rectifiedSkewedOrthometric",
    "doubleStereographic",
};

// One number of a transformation: its property label and the unit kind for ConvertValue. The
// default kind lets factors be listed by label alone.
struct ParameterT {
    const char* m_szLabel;
    KindT m_kind = KindT::VK_Plain;
};

/// In the order in which the job keeps them.
std::vector<ParameterT> GetParameterList(int transformationType)
{
    using ParamC = ODM::DbTransformationParamC;
    constexpr KindT angle = KindT::VK_Angle;
    constexpr KindT length = KindT::VK_Length;
    // The position in each list is the index given to GetValue in WriteParameters. Adding,
    // dropping or moving an entry puts the values that follow under wrong labels.
    switch (transformationType) {
        case ParamC::TP_Helmert3D:
            return {{"rotationX", angle},          {"rotationY", angle},
                    {"rotationZ", angle},          {"rotationOriginalX", length},
                    {"rotationOriginalY", length}, {"rotationOriginalZ", length},
                    {"shiftdX", length},           {"shiftdY", length},
                    {"shiftdZ", length},           {"scale"}};
        case ParamC::TP_Helmert2D:
            return {{"rotation", angle}, {"rotationOriginalX", length}, {"rotationOriginalY", length},
                    {"shiftdX", length}, {"shiftdY", length},           {"scale"}};
        case ParamC::TP_Affine2D:
            return {{"A0"}, {"A1"}, {"A2"}, {"B0"}, {"B1"}, {"B2"}, {"X0", length}, {"Y0", length}};
        case ParamC::TP_Affine1D:
            return {{"parA"}, {"parB"}, {"parC"}, {"X0", length}, {"Y0", length}};
        // 14 entries, at indexes 0 to 13. WriteParameters counts on this, as it reads two more
        // values right after them.
        case ParamC::TP_Collocation:
            return {{"A11"},
                    {"A12"},
                    {"A21"},
                    {"A22"},
                    {"A31"},
                    {"A32"},
                    {"lambda0", angle},
                    {"phi0", angle},
                    {"X0", length},
                    {"Y0", length},
                    {"Z0", length},
                    {"characteristicDistance", length},
                    {"sigmaXY", length},
                    {"sigmaZ", length}};
        default:
            return {};
    }
}

// Ties a label to a field of the projection by member pointer, so that one loop can write the
// fields of whichever kind is at hand.
struct ProjectionParameterT {
    const char* m_szLabel;
    double CVT::ProjectionC::*m_pValue;
    KindT m_kind;
};

// Picks the fields to write for this projection kind. The order here only sets the order of
// output, since values are reached by member pointer and not by index.
std::vector<ProjectionParameterT> GetParameterList(const CVT::ProjectionC& projection)
{
    using CVT::ProjectionC;
    const ProjectionParameterT falseE = {"falseE", &ProjectionC::falseE, KindT::VK_Length};
    const ProjectionParameterT falseN = {"falseN", &ProjectionC::falseN, KindT::VK_Length};
    const ProjectionParameterT lambda0 = {"lambda0", &ProjectionC::lambda0, KindT::VK_Angle};
    const ProjectionParameterT phi0 = {"phi0", &ProjectionC::phi0, KindT::VK_Angle};
    const ProjectionParameterT phi1 = {"phi1", &ProjectionC::phi1, KindT::VK_Angle};
    const ProjectionParameterT phi2 = {"phi2", &ProjectionC::phi2, KindT::VK_Angle};
    const ProjectionParameterT angle = {"angle", &ProjectionC::angle, KindT::VK_Angle};
    const ProjectionParameterT zoneWidth = {"zoneWidth", &ProjectionC::zoneWidth, KindT::VK_Angle};
    // scale and scale0 read the same field scale0; only the label differs by projection kind.
    const ProjectionParameterT scale = {"scale", &ProjectionC::scale0, KindT::VK_Plain};
    const ProjectionParameterT scale0 = {"scale0", &ProjectionC::scale0, KindT::VK_Plain};
    switch (projection.kind) {
        case ProjectionC::PK_TransverseMercator:
            return {falseE, falseN, lambda0, phi0, zoneWidth, scale0};
        case ProjectionC::PK_Lambert:
        case ProjectionC::PK_DoubleStereographic:
            return {falseE, falseN, lambda0, phi0, scale};
        case ProjectionC::PK_ObliqueMercator:
            return {falseE, falseN, lambda0, phi0, angle, scale};
        case ProjectionC::PK_CassiniSoldner:
            return {falseE, falseN, lambda0, phi0};
        case ProjectionC::PK_Mercator:
            return {falseE, falseN, lambda0};
        case ProjectionC::PK_LambertTwoParallels:
            return {falseE, falseN, lambda0, phi0, phi1, phi2};
        case ProjectionC::PK_PolarStereographic:
            return {falseE, falseN, lambda0, phi0, scale0};
        case ProjectionC::PK_RectifiedSkewOrthomorphic:
            return {falseE, falseN, lambda0, phi0, angle, scale0};
        // UTM lands here too: WriteTagVornalProjection writes its hemisphere and zone number
        // instead.
        default:
            return {};
    }
}

}  // namespace

void LxmlWriterC::WriteTagCoordinateSystem()
{
    const ODM::DbTransformationSetRefC system = m_model.GetJobDataBase()->GetJob()->GetCoordinateSystem();
    // Without a coordinate system, or with kind 0, the element is still written, with the name
    // None and empty fields.
    if (system.IsNull() || system->GetKind() == 0) {
        m_xml.Start("CoordinateSystem")
            .Add("name", "None")
            .Add("horizontalDatum", "")
            .Add("verticalDatum", "")
            .Add("fileLocation", "")
            .End();
        return;
    }

    const ODM::DbEllipsoidRefC ellipsoid = system->GetEllipsoid();
    const ODM::DbProjectionRefC projection = system->GetProjection();
    m_xml.Start("CoordinateSystem")
        .Add("name", system->GetName())
        .Add("horizontalDatum", "Local")
        .Add("verticalDatum", "Local");
    if (!ellipsoid.IsNull()) {
        m_xml.Add("ellipsoidName", ellipsoid->GetName());
    }
    if (!projection.IsNull()) {
        m_xml.Add("projectedCoordinateSystemName", projection->GetName());
    }
    // Last attribute: the first Feature below closes the start tag, and Add would then write
    // outside it.
    m_xml.Add("fileLocation", "");

    if (HasFeatures()) {
        const auto datum = system->GetDatumTransformation();
        const auto projected = system->GetProjectedTransformation();
        const auto local = system->GetLocalTransformation();
        if (!datum.IsNull()) {
            WriteTagVornalTransformation("datumTransformation", datum, true);
            // Without a projected transformation the projection has no Feature to sit in, so it is
            // written here. Otherwise the call below may nest it, and writing it here as well
            // would double it.
            if (projected.IsNull()) {
                WriteTagVornalProjection(projection, true);
            }
        }
        // This call and the next two return at once for a null record, so missing parts need no
        // test here.
        WriteTagVornalTransformation("projectedTransformation", projected, true, system);
        WriteTagVornalTransformation("localTransformation", local, true);
        WriteTagVornalEllipsoid(ellipsoid);
        // The geoid and CSCS writers take the record by reference and don't test for null, so the
        // test stands here.
        if (const auto geoid = system->GetGeoidModel(); !geoid.IsNull()) {
            WriteTagVornalGeoidModel(geoid);
        }
        if (const auto corrections = system->GetCscsModel(); !corrections.IsNull()) {
            WriteTagVornalCsCsModel(corrections);
        }
    }
    m_xml.End();
}

// Writes one transformation and calls itself for its location and height parts, which become
// nested Features without a name. The recursion ends at a null transformation, and that same test
// lets callers pass parts that may be missing.
void LxmlWriterC::WriteTagVornalTransformation(const char* code, const ODM::DbTransformationRefC& transformation,
                                               bool writeName, const ODM::DbTransformationSetRefC& set)
{
    if (!HasFeatures() || transformation.IsNull()) {
        return;
    }
    const ODM::DbTransformationParamC parameters = transformation->GetParameters();
    WriteFeature(code);
    if (writeName) {
        WritePropertyString("name", transformation->GetName());
    }
    WritePropertyString("type", GetText(TRANSFORMATION_KINDS, parameters.GetType()));
    WriteParameters(parameters);
    WriteTagVornalTransformation("locationTransformation", parameters.GetLocationTransformation(), false);
    WriteTagVornalTransformation("heightTransformation", parameters.GetHeightTransformation(), false);

    constexpr int oneStep = 2;
    constexpr int twoSteps = 3;
    // Only sets of kind 2 or 3 nest the projection here, and only kind 3 adds its name.
    if (!set.IsNull() && (set->GetKind() == oneStep || set->GetKind() == twoSteps)) {
        WriteTagVornalProjection(set->GetProjection(), set->GetKind() == twoSteps);
    }
    m_xml.End();
}

void LxmlWriterC::WriteParameters(const ODM::DbTransformationParamC& parameters)
{
    using ParamC = ODM::DbTransformationParamC;
    const int type = parameters.GetType();
    int index = 0;
    // index moves in step with the list and ends just past it. For a collocation it is then 14, so
    // the observation count is read from index 14 and the position count from 15; both come as
    // doubles and are rounded to whole numbers.
    for (const ParameterT& parameter : GetParameterList(type)) {
        WritePropertyDouble(parameter.m_szLabel, ConvertValue(parameters.GetValue(index++), parameter.m_kind), 15);
    }
    if (type == ParamC::TP_Collocation) {
        WritePropertyLong("observations", std::lround(parameters.GetValue(index)));
        WritePropertyLong("positions", std::lround(parameters.GetValue(index + 1)));
    }
    // The two 2D types have no height to describe, so heightKind is left out for them.
    if (type != ParamC::TP_None && type != ParamC::TP_Helmert2D && type != ParamC::TP_Affine2D) {
        WritePropertyString("heightKind", GetText(HEIGHT_KINDS, parameters.GetHeightKind()));
    }
    if (type == ParamC::TP_Helmert3D || type == ParamC::TP_Helmert2D) {
        WritePropertyString("transformationModel", GetText(MODELS, parameters.GetModel()));
    }
}

void LxmlWriterC::WriteTagVornalProjection(const ODM::DbProjectionRefC& record, bool writeName)
{
    if (!HasFeatures() || record.IsNull()) {
        return;
    }
    const CVT::ProjectionC projection = record->GetProjection();
    WriteFeature("projection");
    if (writeName) {
        WritePropertyString("name", record->GetName());
    }
    WritePropertyString("type", GetText(PROJECTION_KINDS, projection.kind));
    // UTM is fixed by zone and hemisphere; 0 means north and any other value south.
    if (projection.kind == CVT::ProjectionC::PK_Utm) {
        WritePropertyString("hemisphere", projection.hemisphere == 0 ? "north" : "south");
        WritePropertyLong("zoneNumber", projection.zoneNumber);
    }
    for (const ProjectionParameterT& parameter : GetParameterList(projection)) {
        WritePropertyDouble(parameter.m_szLabel, ConvertValue(projection.*parameter.m_pValue, parameter.m_kind), 15);
    }
    const bool rectified = projection.kind == CVT::ProjectionC::PK_RectifiedSkewOrthomorphic;
    // Only these two kinds have an angle to choose: 0 is gamma, any other value alpha.
    if (rectified || projection.kind == CVT::ProjectionC::PK_ObliqueMercator) {
        WritePropertyString("angleChoice", projection.angleChoice == 0 ? "gamma" : "alpha");
    }
    if (rectified) {
        WritePropertyString("rectify", projection.rectify ? "true" : "false");
    }
    m_xml.End();
}

void LxmlWriterC::WriteTagVornalEllipsoid(const ODM::DbEllipsoidRefC& ellipsoid)
{
    if (!HasFeatures() || ellipsoid.IsNull()) {
        return;
    }
    WriteFeature("ellipsoid");
    WritePropertyString("name", ellipsoid->GetName());
    WritePropertyDouble("semiMajorAxis", ConvertValue(ellipsoid->GetSemiMajorAxis(), VK_Length), 15);
    // A sphere has flattening 0, and its inverse would be infinite, so the property is left out
    // then.
    if (const double flattening = ellipsoid->GetFlattening(); flattening > 0.0) {
        WritePropertyDouble("1/flattening", ConvertValue(1.0 / flattening, VK_Length), 15);
    }
    m_xml.End();
}

// Has no test for features or null; WriteTagCoordinateSystem does both before the call.
void LxmlWriterC::WriteTagVornalGeoidModel(const ODM::DbGeoidModelC& model)
{
    WriteFeature("geoidModel");
    WritePropertyString("name", model.GetName());
    WritePropertyString("fileName", model.GetFileName());
    WritePropertyString("geodeticDatumKind", GetText(DATUM_KINDS, model.GetDatumKind()));
    WritePropertyString("coordinateSystemKind", GetText(SYSTEM_KINDS, model.GetSystemKind()));
    m_xml.End();
}

void LxmlWriterC::WriteTagVornalCsCsModel(const ODM::DbCscsModelC& model)
{
    WriteFeature("CSCSModel");
    WritePropertyString("name", model.GetName());
    WritePropertyString("fileName", model.GetFileName());
    WritePropertyString("CSCSModelKind", GetText(CORRECTION_KINDS, model.GetType()));
    m_xml.End();
}

}  // namespace EXPT
