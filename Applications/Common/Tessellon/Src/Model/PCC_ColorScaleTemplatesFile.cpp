/*
 * Writes colour scales to an XML file and reads them back. The writer builds the whole text in
 * memory and stores it in one step; the reader parses into a property tree and hands over scale
 * after scale, so those before a fault have already reached the caller when the exception comes.
 * Both halves must agree on the element and attribute names, since nothing else ties them
 * together.
 */
#include "API_File.h"
#include "IO_IOException.h"
#include "OS_XmlDocument.h"
#include "PCC_ColorScaleTemplates.h"

#include <boost/property_tree/xml_parser.hpp>
#include <charconv>

namespace PCC {

namespace {

/// The form of "%.16g".
std::string ToText(double value)
{
    // Sixteen digits with sign, point and a three-digit exponent take 23 characters at most, so
    // the buffer suffices. No terminating zero is written, which is why the string is built from
    // the end pointer.
    char text[32];
    const auto end = std::to_chars(text, text + sizeof text, value, std::chars_format::general, 16).ptr;
    return std::string(text, end);
}

StringC DecodeName(const std::string& bytes)
{
    // What is no UTF-8 would be taken for Windows-1252.
    const StringC name(bytes);
    if (name.ToUtf8() != bytes) {
        throw IO::IOException("The name of a colour scale is no UTF-8.", "PCC::ReadColorScaleFile");
    }
    return name;
}

}  // namespace

bool WriteColorScaleFile(const StringC& path, const ColorScaleListT& scales)
{
    // The writer of the property tree rounds numbers to 17 digits, which shows -0.04 as -0.040000000000000001.
    const auto escape = [](const std::string& text) {
        return boost::property_tree::xml_parser::encode_char_entities(text);
    };
    std::string xml = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";
    // An empty list gives a root that closes itself, so the end tag further down is written for a
    // filled list alone.
    xml += scales.empty() ? "<ColorScales/>" : "<ColorScales>";
    for (const auto& scale : scales) {
        xml += "<ColorScale id=\"" + escape(scale->m_strName.ToUtf8()) + "\">";
        for (const ColorStop& stop : scale->m_Stops) {
            xml += "<Stop value=\"" + ToText(stop.m_dValue) + "\" color=\"" + std::to_string(stop.m_color.ToNumber()) +
                   "\"/>";
        }
        xml += "</ColorScale>";
    }
    if (!scales.empty()) {
        xml += "</ColorScales>";
    }
    return API::WriteWholeFile(path, xml);
}

void ReadColorScaleFile(const StringC& path, const std::function<void(const std::shared_ptr<ColorScale>&)>& take)
{
    // Which refuses elements nested so deeply that the reader below would end the program.
    if (OS::XmlDocumentC checked; !checked.Load(path)) {
        throw IO::IOException(checked.GetError(), "PCC::ReadColorScaleFile");
    }
    boost::property_tree::ptree document;
    boost::property_tree::read_xml(API::ToSystemPath(path).string(), document);
    for (const auto& [scaleName, scaleNode] : document.get_child("ColorScales")) {
        if (scaleName != "ColorScale") {
            // The property tree also shows XML comments as children, under names of its own; they
            // are passed over here.
            continue;
        }
        const auto scale = ColorScale::Create();
        // A missing id throws here, as a missing or unreadable number does in the stops below.
        scale->m_strName = DecodeName(scaleNode.get<std::string>("<xmlattr>.id"));
        for (const auto& [stopName, stopNode] : scaleNode) {
            if (stopName == "Stop") {
                const Color color = Color::FromNumber(stopNode.get<unsigned>("<xmlattr>.color"));
                scale->AddStop({color, stopNode.get<double>("<xmlattr>.value")});
            }
        }
        // Handed over only when all its stops are read, so the caller gets no half-filled scale.
        take(scale);
    }
}

}  // namespace PCC
