#include "PCC_IfcObject.h"

#include "PCC_ReferenceSerializerXml.h"

namespace PCC {

void IfcObject::WriteXml(IO::XmlStreamWriterC& writer)
{
    ReferenceSerializerXml::WriteIfcObject(writer, GetId(), m_pObject);
}

}  // namespace PCC
