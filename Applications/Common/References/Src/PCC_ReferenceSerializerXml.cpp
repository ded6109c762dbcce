/*
 * Writes the three coordinates of a point to an XML writer as attributes x, y and z.
 */
#include "PCC_ReferenceSerializerXml.h"

#include "IO_XmlStreamWriter.h"
#include "PCC_Point.h"

namespace PCC::ReferenceSerializerXml {

void WritePoint(IO::XmlStreamWriterC& writer, const Point& point)
{
    writer.WriteAttribute("x", point.x).WriteAttribute("y", point.y).WriteAttribute("z", point.z);
}

}  // namespace PCC::ReferenceSerializerXml
