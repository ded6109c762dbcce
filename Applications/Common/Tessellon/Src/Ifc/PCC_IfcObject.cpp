/*
 * Writes one element of the building model as XML: its identity, type, attributes, bounding box
 * and, where there is one, its extruded profile. WriteXml asks the engine for the type and the
 * profile data and m_pObject for the rest, and passes the open writer on to the helpers. The
 * reference held beside the object is not written.
 */
#include "PCC_IfcObject.h"

#include "API_Assert.h"
#include "IO_XmlStreamWriter.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_IfcNames.h"
#include "PCC_ReferenceSerializerXml.h"

namespace PCC {

namespace {

/// By name where it has one, else by number.
void WriteType(IO::XmlStreamWriterC& writer, int type, const char* name)
{
    if (name != nullptr) {
        writer.WriteAttribute("type", name);
    } else {
        writer.WriteAttribute("type", type);
    }
}

void WritePoint(IO::XmlStreamWriterC& writer, const IfcPointT& point)
{
    ReferenceSerializerXml::WritePoint(writer, Point{point[0], point[1], point[2]});
}

void WriteAttributes(IO::XmlStreamWriterC& writer, IfcObjectApi& object)
{
    // The key is written as a value, not as the name of an attribute, so it needn't follow the
    // rules for names and may occur twice. The type of the value picks the overload: double, int
    // or text.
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
            // Row first, then column: d03 is the last value of the first row, d30 the first of the
            // last.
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
            // A parameter that the description doesn't have gives no Prop, so a value of 0 in the
            // file is one that was really found.
            if (description->GetParameter(id, value)) {
                writer.StartElement("Prop").WriteAttribute("name", name).WriteAttribute("value", value).EndElement();
            }
        }
        writer.EndElement();
    }
    writer.EndElement();
}

}  // namespace

void IfcObject::WriteXml(IO::XmlStreamWriterC& writer)
{
    IfcEngineI* engine = GetIfcEngine();
    if (!VERIFY(engine != nullptr) || !VERIFY(m_pObject != nullptr)) {
        return;
    }
    writer.StartElement("IfcObject")
        .WriteAttribute("id", GetId())
        .WriteAttribute("name", m_pObject->GetName().c_str())
        .WriteAttribute("className", m_pObject->GetClassName().c_str());
    const int type = engine->GetElementType(m_pObject);
    // Has to come before WriteAttributes: once that starts a child element, the type can no longer
    // be put on IfcObject.
    WriteType(writer, type, GetIfcElementTypeName(type));
    WriteAttributes(writer, *m_pObject);

    // Without an element the box and the profile are left out, but what was written before stays
    // and IfcObject is still closed.
    if (IfcElementApiI* element = m_pObject->GetElement(); VERIFY(element != nullptr)) {
        IfcPointT minimum, maximum;
        element->GetBoundingBox(minimum, maximum);
        writer.StartElement("BBox").StartElement("Max");
        WritePoint(writer, maximum);
        writer.EndElement().StartElement("Min");
        WritePoint(writer, minimum);
        writer.EndElement().EndElement();

        // Released only after a successful open, and then also when there is no instance. The
        // profile has to be written before the release, since it is read while being written.
        if (engine->OpenProfileData(m_pObject)) {
            if (IfcProfileInstanceApiI* profile = m_pObject->GetProfileInstance()) {
                WriteProfile(writer, *profile);
            }
            engine->ReleaseProfileData(m_pObject);
        }
    }
    writer.EndElement();
}

}  // namespace PCC
