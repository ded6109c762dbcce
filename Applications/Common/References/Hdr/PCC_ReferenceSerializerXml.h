#pragma once

#include "GMATEx_Polyline.h"
#include "PCC_Point.h"

#include <vector>

class IfcObjectApi;

namespace GMP {
class PolycurveC;
}
namespace IO {
class XmlStreamWriterC;
}

namespace PCC {
class AxisPrimitive;
class Circle3D;
}  // namespace PCC

/// What references of several kinds write into a report.
namespace PCC::ReferenceSerializerXml {

/// As attributes of the present element.
void WritePoint(IO::XmlStreamWriterC& writer, const Point& point);

void WriteAxis(IO::XmlStreamWriterC& writer, const AxisPrimitive& primitive);
void WritePolyline(IO::XmlStreamWriterC& writer, const std::vector<Point>& vertices);
/// Bends as chords.
void WritePolycurve(IO::XmlStreamWriterC& writer, const GMP::PolycurveC& curve);
void WriteCircle(IO::XmlStreamWriterC& writer, const Circle3D& circle);
void WriteProfileSegments(IO::XmlStreamWriterC& writer, const GMATEx::PolylineTempl<double>& outline);

/// An element of the loaded building model, with the id of the reference that stands for it.
void WriteIfcObject(IO::XmlStreamWriterC& writer, int referenceId, IfcObjectApi* object);

}  // namespace PCC::ReferenceSerializerXml
