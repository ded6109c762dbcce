/*
 * Writes the coordinate system of the job as nested elements: ellipsoid, datum transformation,
 * projection, projected transformation, geoid model and CsCsModel. WriteTagCoordinateSystem
 * fetches the job's system and hands the first four to their own methods, which write nothing if
 * the record is null. Stored kind numbers turn into texts by their position in the tables, so an
 * entry may not be moved. Attributes go to the element opened last, so they must be added before a
 * child element starts.
 */
#include "CVT_Projection.h"
#include "EXPT_PmtSurveyWriter.h"
#include "ODM_DbCscsModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbGeoidModel.h"
#include "ODM_DbJob.h"
#include "ODM_DbTransformationParam.h"
#include "ODM_DbTransformationSet.h"

#include <array>

namespace EXPT {
namespace {

// Gives unknown both for a number outside the table and for an entry that is null. In
// CORRECTION_KINDS, for example, 3 gives grid, while 0, 5 and -1 give unknown.
template <std::size_t N>
const char* GetText(const std::array<const char*, N>& texts, int number)
{
    return number >= 0 && number < static_cast<int>(N) && texts[number] != nullptr ? texts[number] : "unknown";
}

// Entry 0 is never read: WriteTagCoordinateSystem turns away kinds below 1 first and then indexes
// the table directly.
constexpr std::array<const char*, 4> SYSTEM_TYPES = {nullptr, "classic", "1step", "2step"};
constexpr std::array<const char*, 5> DISTRIBUTIONS = {
    "no distribution", "distribution with 1/distance", "distribution with 1/distance^2",
    "distribution with 1/distance^(3/2)", "multi quadratic distribution"};
constexpr std::array<const char*, 3> HEIGHT_KINDS = {"undefined", "ellipsoidal", "orthometric"};
constexpr std::array<const char*, 3> MODELS = {"undefined", "bursaWolf", "molodensky"};
constexpr std::array<const char*, 2> DATUM_KINDS = {"WGS84", "Local"};
constexpr std::array<const char*, 5> SYSTEM_KINDS = {"undefined", "cartesian", "ellipsoidal", "grid", "vertical"};
constexpr std::array<const char*, 5> CORRECTION_KINDS = {nullptr, "cartesian", "geodetic", "grid", "ellipsoidal"};
// Each name starts with a capital. WriteTagProjection relies on this to tell a table entry from
// the lower-case unknown that GetText returns.
constexpr std::array<const char*, 18> NATIONAL_PROJECTIONS = {
    "Unknown",   "Swiss",        "New Zealand",     "Malayan RSO",    "Hungarian",       "Unknown",
    "Dutch",     "Finish KKJ",   "Swiss 95",        "DK Bornholm",    "DK Jylland",      "DK Sjelland",
    "SK Krovak", "Romania ST70", "DK S34 Bornholm", "DK S34 Jylland", "DK S34 Sjelland", "Czech S-JTSK"};
// Used as element names, so an entry must be a valid XML name. The size of the table also sets the
// highest kind that WriteTagProjection accepts, here 11.
constexpr std::array<const char*, 12> PROJECTIONS = {nullptr,
                                                     "TransverseMercatorProjection",
                                                     "UTMProjection",
                                                     "LambertConformalConicProjection",
                                                     "CustomizedProjection",
                                                     "ObliqueMercator",
                                                     "Cassini-SoldnerProjection",
                                                     "MercatorProjection",
                                                     "LambertProjectionWithoutScale",
                                                     "PolarStereographicProjection",
                                                     "RectifiedSkewedOrthometricProjection",
                                                     "DoubleStereographicProjection"};

}  // namespace

void PmtSurveyWriterC::WriteElement(const char* element, const std::vector<AttributeT>& attributes)
{
    m_xml.Start(element);
    AddAttributes(attributes);
    m_xml.End();
}

// Works on the element that is open at the time of the call and leaves it open, so several calls
// can add to the same one. An entry that names no kind is formatted with the default of
// AttributeT.
void PmtSurveyWriterC::AddAttributes(const std::vector<AttributeT>& attributes)
{
    for (const AttributeT& attribute : attributes) {
        m_xml.Add(attribute.m_szName, FormatValue(attribute.m_dValue, attribute.m_kind));
    }
}

void PmtSurveyWriterC::WriteTagCoordinateSystem()
{
    constexpr double noFlattening = 270.0;

    const ODM::DbTransformationSetRefC system = m_model.GetJobDataBase()->GetJob()->GetCoordinateSystem();
    // A job without a system is treated like one of an unsupported kind: 0 and 4 both lead to the
    // placeholder.
    const int kind = system.IsNull() ? 0 : system->GetKind();
    m_xml.Start("CoordinateSystem");
    // The check must come before system is used, since kind 0 may mean a null reference. It also
    // keeps SYSTEM_TYPES[kind] within entries 1 to 3.
    if (kind < 1 || kind >= static_cast<int>(SYSTEM_TYPES.size())) {
        m_xml.Add("name", "None");
        m_xml.Start("Ellipsoid").Add("name", "None");
        AddAttributes({{"SemiMajorAxis", 0.0}, {"ReciprocFlattening", noFlattening}});
        // The first End closes Ellipsoid, the second CoordinateSystem; the early return must leave
        // nothing open.
        m_xml.End();
        m_xml.End();
        return;
    }
    m_xml.Add("name", system->GetName())
        .Add("type", SYSTEM_TYPES[kind])
        .Add("residualDistributionKind", GetText(DISTRIBUTIONS, system->GetResidualDistribution()));
    // The four calls need no null checks here because each method makes its own. The two models
    // further down are written in place and so are tested here.
    WriteTagVornalEllipsoid(system->GetEllipsoid());
    WriteTagDatumTransformation(system->GetDatumTransformation());
    WriteTagProjection(system->GetProjection());
    WriteTagProjectedTransformation(system->GetProjectedTransformation());
    if (const auto model = system->GetGeoidModel(); !model.IsNull()) {
        m_xml.Start("GeoidModel")
            .Add("name", model->GetName())
            .Add("geodeticDatumKind", GetText(DATUM_KINDS, model->GetDatumKind()))
            .Add("coordinateSystemKind", GetText(SYSTEM_KINDS, model->GetSystemKind()));
        WriteTagDocFileRef(model->GetFileName());
        m_xml.End();
    }
    if (const auto model = system->GetCscsModel(); !model.IsNull()) {
        m_xml.Start("CsCsModel")
            .Add("name", model->GetName())
            .Add("csCsModelKind", GetText(CORRECTION_KINDS, model->GetType()));
        WriteTagDocFileRef(model->GetFileName());
        m_xml.End();
    }
    m_xml.End();
}

// The landxml prefix has to be declared on an enclosing element for a namespace-aware reader to
// accept the output.
void PmtSurveyWriterC::WriteTagDocFileRef(const StringC& fileName)
{
    m_xml.Start("landxml:DocFileRef").Add("name", fileName).Add("location", "-").End();
}

void PmtSurveyWriterC::WriteTagVornalEllipsoid(const ODM::DbEllipsoidRefC& ellipsoid)
{
    if (!ellipsoid.IsNull()) {
        m_xml.Start("Ellipsoid").Add("name", ellipsoid->GetName());
        // The record holds the flattening and the attribute takes its reciprocal: 0.00335281
        // becomes about 298.257.
        AddAttributes({{"SemiMajorAxis", ellipsoid->GetSemiMajorAxis()},
                       {"ReciprocFlattening", 1.0 / ellipsoid->GetFlattening()}});
        m_xml.End();
    }
}

void PmtSurveyWriterC::WriteTagDatumTransformation(const ODM::DbTransformationRefC& transformation)
{
    if (transformation.IsNull()) {
        return;
    }
    m_xml.Start("DatumTransformation").Add("name", transformation->GetName());
    const ODM::DbTransformationParamC parameters = transformation->GetParameters();
    // Other parameter types leave an element with just the name, as the indices below hold for a
    // 3D Helmert set.
    if (parameters.GetType() == ODM::DbTransformationParamC::TP_Helmert3D) {
        // Indices 0 to 2 are the rotations, 3 to 5 the rotation origin, 6 to 8 the shifts and 9
        // the scale.
        const auto value = [&](int index) { return parameters.GetValue(index); };
        m_xml.Start("Helmert3DTransformation");
        AddAttributes({{"rotationX", value(0), VK_Angle},
                       {"rotationY", value(1), VK_Angle},
                       {"rotationZ", value(2), VK_Angle},
                       {"rotationOriginalX", value(3)},
                       {"rotationOriginalY", value(4)},
                       {"rotationOriginalZ", value(5)},
                       {"shiftdX", value(6)},
                       {"shiftdY", value(7)},
                       {"shiftdZ", value(8)},
                       {"scale", value(9), VK_Precise}});
        m_xml.Add("heightKind", GetText(HEIGHT_KINDS, parameters.GetHeightKind()))
            .Add("transformationModel", GetText(MODELS, parameters.GetModel()))
            .End();
    }
    m_xml.End();
}

// A hybrid transformation consists of a plan part and a height part, each a record of its own and
// each optional. With both missing, Hybrid3DTransformation is still written, but empty.
void PmtSurveyWriterC::WriteTagProjectedTransformation(const ODM::DbTransformationRefC& transformation)
{
    if (transformation.IsNull()) {
        return;
    }
    m_xml.Start("ProjectedTransformation").Add("name", transformation->GetName());
    const ODM::DbTransformationParamC hybrid = transformation->GetParameters();
    if (hybrid.GetType() == ODM::DbTransformationParamC::TP_Hybrid) {
        m_xml.Start("Hybrid3DTransformation");
        if (const auto& location = hybrid.GetLocationTransformation(); !location.IsNull()) {
            const ODM::DbTransformationParamC plane = location->GetParameters();
            m_xml.Start("Helmert2DTransformation");
            // With one rotation and two axes the layout is shorter than in 3D: the scale is at 5,
            // not at 9.
            AddAttributes({{"rotation", plane.GetValue(0), VK_Angle},
                           {"rotationOriginalX", plane.GetValue(1)},
                           {"rotationOriginalY", plane.GetValue(2)},
                           {"shiftdX", plane.GetValue(3)},
                           {"shiftdY", plane.GetValue(4)},
                           {"scale", plane.GetValue(5), VK_Precise}});
            m_xml.Add("transformationModel", GetText(MODELS, plane.GetModel())).End();
        }
        if (const auto& height = hybrid.GetHeightTransformation(); !height.IsNull()) {
            const ODM::DbTransformationParamC tilt = height->GetParameters();
            m_xml.Start("Approx1DTransformation");
            AddAttributes({{"parA", tilt.GetValue(0), VK_Plain},
                           {"parB", tilt.GetValue(1), VK_Plain},
                           {"parC", tilt.GetValue(2), VK_Plain},
                           {"X0", tilt.GetValue(3)},
                           {"Y0", tilt.GetValue(4)}});
            m_xml.Add("heightKind", GetText(HEIGHT_KINDS, tilt.GetHeightKind())).End();
        }
        m_xml.End();
    }
    m_xml.End();
}

void PmtSurveyWriterC::WriteTagProjection(const ODM::DbProjectionRefC& record)
{
    using CVT::ProjectionC;

    // A null record is replaced by a default ProjectionC. The range check has to turn its kind
    // away, because record is dereferenced right after it.
    const ProjectionC projection = record.IsNull() ? ProjectionC() : record->GetProjection();
    const int kind = projection.kind;
    if (kind < 1 || kind >= static_cast<int>(PROJECTIONS.size())) {
        return;
    }
    m_xml.Start("Projection").Add("name", record->GetName());
    m_xml.Start(PROJECTIONS[kind]);
    // UTM is fixed by zone and hemisphere, so none of the general parameters are written.
    if (kind == ProjectionC::PK_Utm) {
        m_xml.Add("hemisphere", projection.hemisphere == 0 ? "north" : "south")
            .Add("zoneNumber", std::to_string(projection.zoneNumber));
    } else if (kind == ProjectionC::PK_Customized) {
        const char* name = GetText(NATIONAL_PROJECTIONS, projection.customKind);
        // An unlisted customKind such as 20 makes GetText return the lower-case unknown; the first
        // letter gives this away, and entry 0, spelled Unknown, is written instead.
        m_xml.Add("customizedProjectionKind", *name == 'u' ? NATIONAL_PROJECTIONS[0] : name);
    } else {
        // These three are common to the remaining kinds; the tests below add what else a kind
        // needs. Mercator gets nothing more, while transverse Mercator also gets phi0, zoneWidth
        // and scale0.
        AddAttributes({{"falseE", projection.falseE},
                       {"falseN", projection.falseN},
                       {"lambda0", projection.lambda0, VK_LatLong}});
        if (kind != ProjectionC::PK_Mercator) {
            AddAttributes({{"phi0", projection.phi0, VK_LatLong}});
        }
        if (kind == ProjectionC::PK_LambertTwoParallels) {
            AddAttributes({{"phi1", projection.phi1, VK_LatLong}, {"phi2", projection.phi2, VK_LatLong}});
        }
        if (kind == ProjectionC::PK_TransverseMercator) {
            AddAttributes({{"zoneWidth", projection.zoneWidth, VK_Angle}});
        }
        const bool isRectified = kind == ProjectionC::PK_RectifiedSkewOrthomorphic;
        if (isRectified || kind == ProjectionC::PK_ObliqueMercator) {
            // The rectified projection has its angle formatted as VK_Angle, the oblique Mercator
            // as VK_LatLong.
            AddAttributes({{"angle", projection.angle, isRectified ? VK_Angle : VK_LatLong}});
            m_xml.Add("angleChoice", projection.angleChoice == 0 ? "gamma" : "alpha");
        }
        if (kind != ProjectionC::PK_CassiniSoldner && kind != ProjectionC::PK_Mercator &&
            kind != ProjectionC::PK_LambertTwoParallels) {
            AddAttributes({{"scale0", projection.scale0, VK_Precise}});
        }
        if (kind == ProjectionC::PK_Lambert) {
            AddAttributes({{"phi", projection.phi1, VK_Plain}});
        }
        if (isRectified) {
            m_xml.Add("rectify", projection.rectify ? "true" : "false");
        }
    }
    // Closes the element named after the kind, then Projection.
    m_xml.End();
    m_xml.End();
}

}  // namespace EXPT
