/*
 * Writes objects of the building model as nested XML through one stream writer, either a single
 * object or the tree below a node. Both ways in store the engine in m_pEngine first, since the
 * private methods ask it for types and profile data. An object then passes through WriteIfcObject,
 * which writes its identity, attributes, mesh and profile in turn. Attributes belong to the
 * element started last, so a helper that adds them has to run before a child element is started.
 */
#include "PCC_IfcLogger.h"

#include "API_Assert.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "PCC_IfcNames.h"

#include <cstdint>
#include <set>
#include <string>

namespace PCC {

namespace {

/// Only tells objects of one file apart.
int GetAddress(const void* object)
{
    // On a 64-bit build this keeps only the low bits of the address, so the number can be negative
    // and can't be turned back into a pointer.
    return static_cast<int>(reinterpret_cast<std::uintptr_t>(object));
}

void WriteType(IO::XmlStreamWriterC& writer, int type, const std::string& prefix, const char* name)
{
    // The name wins, with its prefix: element type 1 is written as "eET_Wall". A number without a
    // name is written bare, so that it isn't lost.
    if (name != nullptr) {
        writer.WriteAttribute("type", (prefix + name).c_str());
    } else {
        writer.WriteAttribute("type", type);
    }
}

void WritePoint(IO::XmlStreamWriterC& writer, const IfcPointT& point)
{
    writer.WriteAttribute("x", point[0]).WriteAttribute("y", point[1]).WriteAttribute("z", point[2]);
}

void WritePoints(IO::XmlStreamWriterC& writer, const char* list, const char* element,
                 const std::vector<IfcPointT>& points)
{
    writer.StartElement(list).WriteAttribute("count", static_cast<int>(points.size()));
    int id = 0;
    for (const IfcPointT& point : points) {
        writer.StartElement(element).WriteAttribute("id", id++);
        WritePoint(writer, point);
        writer.EndElement();
    }
    writer.EndElement();
}

/// Keys come from the file; XML allows fewer characters in a name, and each name once.
std::string MakeAttributeName(const StringC& key, std::set<std::string>& used)
{
    std::string name;
    // Digits, '-' and '.' may follow but not begin a name, so "2nd Floor" becomes "_nd_Floor". The
    // test goes byte by byte: in the C locale a character of two bytes in UTF-8 turns into two
    // underscores.
    for (const char character : key.ToUtf8()) {
        const bool isLetter = std::isalpha(static_cast<unsigned char>(character)) != 0 || character == '_';
        const bool isOther =
            std::isdigit(static_cast<unsigned char>(character)) != 0 || character == '-' || character == '.';
        name += isLetter || (isOther && !name.empty()) ? character : '_';
    }
    // The insert is part of the test and books the name when it is free. A second "Width" becomes
    // "Width_", a third "Width__", and an empty key ends up as "_".
    while (name.empty() || !used.insert(name).second) {
        name += '_';
    }
    return name;
}

}  // namespace

IfcLogger::IfcLogger(const StringC& path) : m_writer(path)
{
    m_writer.WriteDeclaration();
}

void IfcLogger::WriteObject(IfcEngineI* engine, IfcObjectApi* ifcObject)
{
    if (!VERIFY(engine != nullptr) || !VERIFY(ifcObject != nullptr)) {
        return;
    }
    m_pEngine = engine;
    if (ifcObject->GetElement() != nullptr) {
        m_writer.StartElement("Ifc");
        WriteIfcObject(*ifcObject);
        m_writer.EndElement();
    }
}

void IfcLogger::WriteContainer(IfcEngineI* engine, IfcNodeI* container)
{
    if (!VERIFY(engine != nullptr) || !VERIFY(container != nullptr)) {
        return;
    }
    m_pEngine = engine;
    // The container itself gets no element, only the nodes below it.
    for (IfcNodeI* child = container->GetFirstChild(); child != nullptr; child = container->GetNextChild()) {
        WriteNode(*child);
    }
}

void IfcLogger::WriteNode(IfcNodeI& node)
{
    m_writer.StartElement("Ifc").WriteAttribute("childs", node.GetChildCount());
    // A node without an object still gets its element, so the nesting in the file follows the
    // tree.
    if (IfcObjectApi* const object = node.GetIfcObjectApi()) {
        WriteIfcObject(*object);
    }
    // GetNextChild is not told the current child, so the node itself keeps the place in its list.
    // The recursion moves on in the child's list and leaves this one alone.
    for (IfcNodeI* child = node.GetFirstChild(); child != nullptr; child = node.GetNextChild()) {
        WriteNode(*child);
    }
    m_writer.EndElement();
}

void IfcLogger::WriteIfcObject(IfcObjectApi& object)
{
    m_writer.StartElement("IfcObject");
    const int type = m_pEngine->GetElementType(&object);
    WriteType(m_writer, type, "eET_", GetIfcElementTypeName(type));
    m_writer.StartElement("IfcObjectApi")
        .WriteAttribute("name", object.GetName().c_str())
        .WriteAttribute("className", object.GetClassName().c_str())
        .WriteAttribute("globalID", object.GetGlobalId().c_str())
        .WriteAttribute("uniqueID", object.GetUniqueId())
        .WriteAttribute("handle", object.GetHandle())
        .WriteAttribute("p", GetAddress(&object))
        .EndElement();
    WriteAttributes(object);
    WriteElement(object);
    WriteProfile(object);
    m_writer.EndElement();
}

void IfcLogger::WriteAttributes(IfcObjectApi& object)
{
    // One set for all three loops, because they fill the same element: a key found both as a real
    // and as an integer must not give the same attribute twice.
    std::set<std::string> used;
    StringC key;
    m_writer.StartElement("Attrs");
    double real = 0.0;
    for (bool found = object.GetFirstReal(key, real); found; found = object.GetNextReal(key, real)) {
        m_writer.WriteAttribute(MakeAttributeName(key, used).c_str(), real);
    }
    int integer = 0;
    for (bool found = object.GetFirstInteger(key, integer); found; found = object.GetNextInteger(key, integer)) {
        m_writer.WriteAttribute(MakeAttributeName(key, used).c_str(), integer);
    }
    StringC text;
    for (bool found = object.GetFirstText(key, text); found; found = object.GetNextText(key, text)) {
        m_writer.WriteAttribute(MakeAttributeName(key, used).c_str(), text.c_str());
    }
    m_writer.EndElement();
}

void IfcLogger::WriteElement(IfcObjectApi& object)
{
    IfcElementApiI* const element = object.GetElement();
    if (element == nullptr || element->GetVertices().empty()) {
        return;
    }
    m_writer.StartElement("IfcElementApiI").WriteAttribute("p", GetAddress(element));

    IfcPointT minimum;
    IfcPointT maximum;
    element->GetBoundingBox(minimum, maximum);
    m_writer.StartElement("BBox").StartElement("Max");
    WritePoint(m_writer, maximum);
    m_writer.EndElement().StartElement("Min");
    WritePoint(m_writer, minimum);
    m_writer.EndElement().EndElement();

    const std::vector<IfcPointT>& vertices = element->GetVertices();
    WritePoints(m_writer, "Vertices", "V", vertices);
    WritePoints(m_writer, "Normals", "N", element->GetNormals());

    // Counts indices, not triangles: a box of 12 triangles gives 36. An index beyond the vertices
    // is passed over below, so there may be fewer F elements than the count says.
    m_writer.StartElement("Faces").WriteAttribute("count", static_cast<int>(element->GetFaces().size()));
    for (const unsigned index : element->GetFaces()) {
        if (index < vertices.size()) {
            m_writer.StartElement("F").WriteAttribute("vId", index);
            WritePoint(m_writer, vertices[index]);
            m_writer.EndElement();
        }
    }
    m_writer.EndElement().EndElement();
}

void IfcLogger::WriteProfile(IfcObjectApi& object)
{
    // Open and release form a pair, and the instance is read in between. When nothing could be
    // opened, nothing is written or released.
    if (!m_pEngine->OpenProfileData(&object)) {
        return;
    }
    IfcProfileInstanceApiI* const instance = object.GetProfileInstance();
    m_writer.StartElement("IfcProfileInstanceApiI").WriteAttribute("p", GetAddress(instance));
    // A missing instance leaves an element with nothing but its "p" in the file, and the profile
    // data is still released.
    if (instance != nullptr) {
        m_writer.StartElement("Location");
        WritePoint(m_writer, instance->GetLocation());
        m_writer.EndElement().StartElement("Extrusion").WriteAttribute("length", instance->GetExtrusionLength());
        WritePoint(m_writer, instance->GetExtrusionDirection());
        m_writer.EndElement().StartElement("Transf");
        const auto rows = instance->GetTransformation();
        for (std::size_t row = 0; row < 4; ++row) {
            for (std::size_t column = 0; column < 4; ++column) {
                const std::string name = "d" + std::to_string(row) + std::to_string(column);
                m_writer.WriteAttribute(name.c_str(), rows[row][column]);
            }
        }
        m_writer.EndElement();
        if (ProfileDescriptionApiI* const description = instance->GetProfileDescription()) {
            WriteDescription(*description);
        }
    }
    m_pEngine->ReleaseProfileData(&object);
    m_writer.EndElement();
}

void IfcLogger::WriteDescription(ProfileDescriptionApiI& description)
{
    constexpr int decimals = 9;

    const int kind = description.GetKind();
    m_writer.StartElement("ProfileDescriptionApiI");
    WriteType(m_writer, kind, "ePD_", GetIfcProfileKindName(kind));
    for (const auto& [id, name] : GetIfcParameters()) {
        double value = 0.0;
        // A parameter that the description doesn't have is left out, so the 0 set above can't pass
        // for a value.
        if (description.GetParameter(id, value)) {
            m_writer.StartElement("Prop")
                .WriteAttribute("name", (std::string("ePP_") + name).c_str())
                .WriteAttribute("value", value, decimals)
                .EndElement();
        }
    }
    m_writer.EndElement();
}

}  // namespace PCC
