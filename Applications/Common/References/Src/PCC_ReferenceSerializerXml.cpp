#include "PCC_ReferenceSerializerXml.h"

#include "API_Assert.h"
#include "GMATEx_Transformations.h"
#include "GMP_Polycurve.h"
#include "GSV_CoordPnt.h"
#include "GSV_SampleCurve.h"
#include "IO_XmlStreamWriter.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_AxisPrimitive.h"
#include "PCC_Circle3D.h"
#include "PCC_IfcNames.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace PCC::ReferenceSerializerXml {

namespace {

constexpr double DEGREE = std::numbers::pi / 180.0;

/// By name where it has one, else by number.
void WriteType(IO::XmlStreamWriterC& writer, int type, const char* name)
{
    if (name != nullptr) {
        writer.WriteAttribute("type", name);
    } else {
        writer.WriteAttribute("type", type);
    }
}

void WriteAxisEnd(IO::XmlStreamWriterC& writer, const char* element, const Point& point, const StringC& name)
{
    writer.StartElement(element);
    if (!name.IsEmpty()) {
        writer.WriteAttribute("name", name.c_str());
    }
    WritePoint(writer, point);
    writer.EndElement();
}

void WritePoint(IO::XmlStreamWriterC& writer, const IfcPointT& point)
{
    ReferenceSerializerXml::WritePoint(writer, Point{point[0], point[1], point[2]});
}

void WriteAttributes(IO::XmlStreamWriterC& writer, IfcObjectApi& object)
{
    const auto write = [&writer](const StringC& key, const auto& value) {
        writer.StartElement("Attr").WriteAttribute("name", key.c_str()).WriteAttribute("value", value).EndElement();
    };
    writer.StartElement("Attrs");
    StringC key;
    double real = 0.0;
    for (bool found = object.GetFirstReal(key, real); found; found = object.GetNextReal(key, real)) {
        write(key, real);
    }
    int integer = 0;
    for (bool found = object.GetFirstInteger(key, integer); found; found = object.GetNextInteger(key, integer)) {
        write(key, integer);
    }
    StringC text;
    for (bool found = object.GetFirstText(key, text); found; found = object.GetNextText(key, text)) {
        write(key, text.c_str());
    }
    writer.EndElement();
}

void WriteProfile(IO::XmlStreamWriterC& writer, IfcProfileInstanceApiI& profile)
{
    writer.StartElement("IfcProfileApi");

    writer.StartElement("Location");
    WritePoint(writer, profile.GetLocation());
    writer.EndElement();

    writer.StartElement("Extrusion").WriteAttribute("length", profile.GetExtrusionLength());
    WritePoint(writer, profile.GetExtrusionDirection());
    writer.EndElement();

    writer.StartElement("Transf");
    const auto transformation = profile.GetTransformation();
    for (size_t row = 0; row < 4; ++row) {
        for (size_t column = 0; column < 4; ++column) {
            const std::string name = "d" + std::to_string(row) + std::to_string(column);
            writer.WriteAttribute(name.c_str(), transformation[row][column]);
        }
    }
    writer.EndElement();

    if (ProfileDescriptionApiI* description = profile.GetProfileDescription()) {
        writer.StartElement("ProfileDescription");
        WriteType(writer, description->GetKind(), GetIfcProfileKindName(description->GetKind()));
        for (const auto& [id, name] : GetIfcParameters()) {
            double value = 0.0;
            if (description->GetParameter(id, value)) {
                writer.StartElement("Prop").WriteAttribute("name", name).WriteAttribute("value", value).EndElement();
            }
        }
        writer.EndElement();
    }
    writer.EndElement();
}

/// In whole degrees: chords within 5 mm of the circle.
int ComputeStep(double radius)
{
    const double angle = 2.0 * std::acos((radius - 0.005) / radius) / DEGREE;
    return angle >= 2.0 ? static_cast<int>(angle) / 2 * 2 : 2;
}

}  // namespace

void WritePoint(IO::XmlStreamWriterC& writer, const Point& point)
{
    writer.WriteAttribute("x", point.x).WriteAttribute("y", point.y).WriteAttribute("z", point.z);
}

void WriteAxis(IO::XmlStreamWriterC& writer, const AxisPrimitive& primitive)
{
    writer.StartElement("Axis");
    WriteAxisEnd(writer, "Start", primitive.m_origin, primitive.GetNameA());
    WriteAxisEnd(writer, "End", primitive.GetEndPoint(), primitive.GetNameB());
    writer.EndElement();
}

void WritePolyline(IO::XmlStreamWriterC& writer, const std::vector<Point>& vertices)
{
    writer.StartElement("Polyline3D");
    for (const auto& vertex : vertices) {
        writer.StartElement("Pt");
        WritePoint(writer, vertex);
        writer.EndElement();
    }
    writer.EndElement();
}

void WritePolycurve(IO::XmlStreamWriterC& writer, const GMP::PolycurveC& curve)
{
    const auto points = GSV::SampleCurve(curve);
    std::vector<Point> vertices;
    for (size_t i = 0; i < points.size(); ++i) {
        vertices.push_back(Point::FromSensorPoint(points[i]));
    }
    WritePolyline(writer, vertices);
}

void WriteCircle(IO::XmlStreamWriterC& writer, const Circle3D& circle)
{
    std::vector<Point> vertices;
    std::vector<Point> basis{circle.GetNormal()};
    if (GMATEx::ComputeOrthogonalComplement(basis) > 1e-10) {
        const int step = ComputeStep(circle.GetRadius());
        for (int degrees = 0; degrees <= 360; degrees += step) {
            vertices.push_back(circle.GetCentre()
                                   .MoveAlong(basis[1], circle.GetRadius() * std::cos(degrees * DEGREE))
                                   .MoveAlong(basis[2], circle.GetRadius() * std::sin(degrees * DEGREE)));
        }
    }
    WritePolyline(writer, vertices);
}

void WriteProfileSegments(IO::XmlStreamWriterC& writer, const GMATEx::PolylineTempl<double>& outline)
{
    for (unsigned i = 0; i < outline.GetSegmentCount(); ++i) {
        const auto& segment = outline.GetSegment(i);
        writer.StartElement("Segment")
            .WriteAttribute("x0", segment.m_start.GetX())
            .WriteAttribute("y0", segment.m_start.GetY())
            .WriteAttribute("x1", segment.m_end.GetX())
            .WriteAttribute("y1", segment.m_end.GetY());
        if (segment.m_dRadius != 0.0) {
            writer.WriteAttribute("radius", segment.m_dRadius)
                .WriteAttribute("centerX", segment.m_centre.GetX())
                .WriteAttribute("centerY", segment.m_centre.GetY());
        }
        writer.EndElement();
    }
}

void WriteIfcObject(IO::XmlStreamWriterC& writer, int referenceId, IfcObjectApi* object)
{
    IfcEngineI* engine = GetIfcEngine();
    if (!VERIFY(engine != nullptr) || !VERIFY(object != nullptr)) {
        return;
    }
    writer.StartElement("IfcObject")
        .WriteAttribute("id", referenceId)
        .WriteAttribute("name", object->GetName().c_str())
        .WriteAttribute("className", object->GetClassName().c_str());
    const int type = engine->GetElementType(object);
    WriteType(writer, type, GetIfcElementTypeName(type));
    WriteAttributes(writer, *object);

    if (IfcElementApiI* element = object->GetElement(); VERIFY(element != nullptr)) {
        IfcPointT minimum, maximum;
        element->GetBoundingBox(minimum, maximum);
        writer.StartElement("BBox").StartElement("Max");
        WritePoint(writer, maximum);
        writer.EndElement().StartElement("Min");
        WritePoint(writer, minimum);
        writer.EndElement().EndElement();

        if (engine->OpenProfileData(object)) {
            if (IfcProfileInstanceApiI* profile = object->GetProfileInstance()) {
                WriteProfile(writer, *profile);
            }
            engine->ReleaseProfileData(object);
        }
    }
    writer.EndElement();
}

}  // namespace PCC::ReferenceSerializerXml
