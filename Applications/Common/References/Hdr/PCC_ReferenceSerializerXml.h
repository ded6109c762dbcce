#pragma once

namespace IO {
class XmlStreamWriterC;
}

namespace PCC {
struct Point;
}

/// What references of all kinds write into a report.
namespace PCC::ReferenceSerializerXml {

/// As attributes of the present element.
void WritePoint(IO::XmlStreamWriterC& writer, const Point& point);

}  // namespace PCC::ReferenceSerializerXml
