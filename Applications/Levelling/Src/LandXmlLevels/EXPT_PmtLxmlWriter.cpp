/*
 * Writes the document root, points with their coordinates and codes, and coded line features. A
 * point's data comes from the model, and its stored position is converted separately for each
 * datum and coordinate kind; a conversion without a result simply leaves its element or attribute
 * out. Codes, attributes and annotations are read from the database records. Numeric kinds are
 * turned into texts by small lookups that fall back to a neutral word for unknown numbers.
 */
#include "EXPT_PmtLxmlWriter.h"

#include "ABL_PointCode.h"
#include "EXPT_LxmlWriter.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"

#include <array>
#include <limits>

namespace EXPT {
namespace {

using SDI::CrsC;
using SDI::PositionC;

const char* GetClassText(int coordinateClass)
{
    switch (coordinateClass) {
        case PositionC::CC_Control:
            return "control";
        case PositionC::CC_Adjusted:
            return "adjusted";
        case PositionC::CC_Reference:
            return "reference";
        case PositionC::CC_Averaged:
            return "averaged";
        case PositionC::CC_Measured:
            return "measured";
        case PositionC::CC_Navigated:
            return "navigated";
        case PositionC::CC_Estimated:
            return "estimated";
        default:
            return "indefinite";
    }
}

// The sub class is itself the index, so the order of the texts must not change. 5 gives "level",
// while 12 or -1 lies outside the table and gives "none".
const char* GetSubClassText(int subClass)
{
    constexpr std::array texts = {"none",       "OPT",          "GPS code",          "GPS float",
                                  "GPS phase",  "level",        "GPS hidden point",  "coordGeom",
                                  "heightOnly", "positionOnly", "positionAndHeight", "GPS phase xRTK"};
    return subClass > 0 && subClass < static_cast<int>(texts.size()) ? texts[subClass] : texts[0];
}

// Indexed by the kind like the sub class table: 3 gives "Grid", and 5 falls back to "Undefined".
const char* GetSystemText(int systemKind)
{
    constexpr std::array texts = {"Undefined", "Cartesian", "Ellipsoidal", "Grid", "Vertical"};
    return texts[systemKind > 0 && systemKind < static_cast<int>(texts.size()) ? systemKind : 0];
}

const char* GetHeightText(int heightKind)
{
    constexpr std::array texts = {"undefined", "ellipsoidal", "orthometric"};
    return texts[heightKind > 0 && heightKind < static_cast<int>(texts.size()) ? heightKind : 0];
}

}  // namespace

// Leaves the root open for the content that follows. The landxml prefix has to be declared here
// because elements such as landxml:Start use it further down.
void PmtLxmlWriterC::WriteTagDocument()
{
    const std::string schema = "https://www.tesmark.example/schema/PmtXML-1.8";
    m_xml.Start("PemtorLandXML")
        .Add("xmlns", schema)
        .Add("xsi:schemaLocation", schema + ' ' + schema + ".xsd")
        .Add("xmlns:landxml", "http://www.landxml.org/schema/LandXML-1.2");
}

void PmtLxmlWriterC::WriteTagPoint(const ODM::DbTechnicalPointRefC& record)
{
    const PointDataC& point = m_model.GetPoint(record);
    m_xml.Start("Point")
        .Add("uniqueID", point.m_strReference)
        .Add("class", GetClassText(point.m_iCoordinateClass))
        .Add("subclass", GetSubClassText(point.m_stored.GetCoordinateSubClass()));
    // The attribute appears only if the record has the field.
    if (ODM::DbVariantC flag; record->GetGenericResult()->GetField("_LineworkFlag", flag)) {
        m_xml.Add("lineworkFlag", flag.GetStringVal());
    }
    WriteTagCoordinates(point);
    if (!point.m_code.IsNull()) {
        WriteTagPointCode(point.m_code);
    }
    WriteTagAnnotations(record);
    m_xml.End();
}

// Describes the stored system first, then gives the position itself under WGS84 and Local. A point
// with a height alone has nothing to convert, so at most Local appears, holding just a Grid
// element.
void PmtLxmlWriterC::WriteTagCoordinates(const PointDataC& point)
{
    const CrsC& crs = point.m_stored.GetCRS();
    const int datum = crs.GetDatumKind();
    m_xml.Start("Coordinates")
        .Add("originalCoordSysKind", GetSystemText(crs.GetSystemKind()))
        .Add("originalGeodeticDatumKind", datum == CrsC::GD_WGS84   ? "WGS84"
                                          : datum == CrsC::GD_Local ? "Local"
                                                                    : "Unknown")
        .Add("originalHeightKind", GetHeightText(crs.GetHeightKind()));

    // Conversion between systems needs a real place: a schematic position or a lone height is not
    // put through it.
    const bool hasPlace = !point.m_bSchematic && point.m_stored.GetNumOfDimensions() >= 2;
    for (const auto& [group, groupDatum] : {std::pair("WGS84", CrsC::GD_WGS84), std::pair("Local", CrsC::GD_Local)}) {
        std::optional<PositionC> cartesian;
        std::optional<PositionC> geodetic;
        if (hasPlace) {
            cartesian = ConvertPosition(point.m_stored, {CrsC::CS_Cartesian, groupDatum, CrsC::HK_Ellipsoidal});
            geodetic = ConvertPosition(point.m_stored, {CrsC::CS_Geodetic, groupDatum, CrsC::HK_Ellipsoidal});
        }
        // Grid coordinates belong to the local datum, so the WGS84 group never gets them.
        const bool hasGrid = groupDatum == CrsC::GD_Local && point.m_grid;
        // Decided before Start, so that no empty group is written.
        if (!cartesian && !geodetic && !hasGrid) {
            continue;
        }
        m_xml.Start(group);
        if (cartesian) {
            WriteTagCartesian(*cartesian);
        }
        if (geodetic) {
            WriteTagGeodetic(*geodetic);
        }
        if (hasGrid) {
            WriteTagGrid(*point.m_grid, point.m_bSchematic);
        }
        m_xml.End();
    }
    m_xml.End();
}

// x is read from the northing and y from the easting of the position, the same order in which the
// geodetic form reads latitude and longitude.
void PmtLxmlWriterC::WriteTagCartesian(const PositionC& position)
{
    m_xml.Start("Cartesian")
        .Add("x", FormatValue(position.GetNorthing(), VK_Length))
        .Add("y", FormatValue(position.GetEasting(), VK_Length))
        .Add("z", FormatValue(position.GetHeight(), VK_Length))
        .End();
}

void PmtLxmlWriterC::WriteTagGeodetic(const PositionC& position)
{
    m_xml.Start("Geodetic")
        .Add("lat", FormatValue(position.GetNorthing(), VK_LatLong))
        .Add("lon", FormatValue(position.GetEasting(), VK_LatLong));
    AddHeights(position);
    m_xml.End();
}

// With a real plan position both heights are derived by conversion. A schematic point or a lone
// height has no usable place for that, so its own height is written, and only if it is already
// orthometric.
void PmtLxmlWriterC::WriteTagGrid(const PositionC& position, bool schematic)
{
    const bool hasPlan = position.GetNumOfDimensions() >= 2;
    m_xml.Start("Grid");
    if (hasPlan) {
        m_xml.Add("e", FormatValue(position.GetEasting(), VK_Length))
            .Add("n", FormatValue(position.GetNorthing(), VK_Length));
    }
    if (hasPlan && !schematic) {
        AddHeights(position);
    } else if (position.GetCRS().GetHeightKind() == CrsC::HK_Orthometric) {
        m_xml.Add("hghthO", FormatValue(position.GetHeight(), VK_Length));
    }
    m_xml.End();
}

// The converter changes the position it is given, so the second conversion starts from a fresh
// copy, not from the result of the first. Either height is left out if its conversion fails.
void PmtLxmlWriterC::AddHeights(const PositionC& position)
{
    PositionC converted = position;
    if (GetConverter().ToEllipsoidal(converted)) {
        m_xml.Add("hghtE", FormatValue(converted.GetHeight(), VK_Length));
    }
    converted = position;
    if (GetConverter().ToOrthometric(converted)) {
        m_xml.Add("hghthO", FormatValue(converted.GetHeight(), VK_Length));
    }
}

void PmtLxmlWriterC::WriteTagPointCode(const ODM::DbCodeInstanceRefC& given)
{
    // Attribute values of points are cut to this many characters: a text of 20 keeps its first 16.
    constexpr int longestValue = 16;

    const ODM::DbCodeDescriptorRefC code = given->GetCode();
    m_xml.Start("PointCode").Add("code", code->GetName());
    if (const StringC description = code->GetDescription(); !description.IsEmpty()) {
        m_xml.Add("codeDesc", description);
    }
    if (const auto group = code->GetGroup(); !group.IsNull()) {
        m_xml.Add("codeGroup", group->GetName());
    }
    const int lineWork = code->GetLineWork();
    m_xml.Add("codeLinework", lineWork == ODM::DbCodeDescriptorC::LW_Line   ? "open line"
                              : lineWork == ODM::DbCodeDescriptorC::LW_Area ? "open area"
                                                                            : "none");
    WriteTagAttributes(given, longestValue);
    m_xml.End();
}

void PmtLxmlWriterC::WriteTagAttributes(const ODM::DbCodeInstanceRefC& given, int longestValue)
{
    for (const auto& attribute : given->GetAttributeInstances()) {
        // Attributes without a value are skipped instead of being written empty.
        if (const auto value = attribute->GetValue(); !value.IsNull()) {
            m_xml.Start("Attribute")
                .Add("name", attribute->GetDescriptor()->GetName())
                .Add("value", ABL::FormatAttributeValue(value).Left(longestValue))
                .End();
        }
    }
}

// Writes one code element for each code of the line, repeating the line's colour and style in
// each.
void PmtLxmlWriterC::WriteTagPlanFeatureWithCodes(const ODM::DbFeatureRefC& line)
{
    const bool isArea = line->IsClosed();
    const char* element = isArea ? "AreaCode" : "LineCode";
    m_xml.Start(isArea ? "Parcel" : "PlanFeature").Add("name", line->GetName());
    auto codes = line->GetCodeInstances().Query();
    // Without codes a single element with a blank code is written, since colour and style would
    // otherwise be lost. The loop below then has nothing to do.
    if (codes.IsAtEnd()) {
        m_xml.Start(element).Add("code", "").Add("color", GetColourText(*line)).Add("style", GetStyleText(*line)).End();
    }
    for (; !codes.IsAtEnd(); codes.Next()) {
        const ODM::DbCodeDescriptorRefC code = codes.Get()->GetCode();
        m_xml.Start(element)
            .Add("code", code->GetName())
            .Add("codeDesc", code->GetDescription())
            .Add("color", GetColourText(*line))
            .Add("style", GetStyleText(*line));
        if (const auto group = code->GetGroup(); !group.IsNull()) {
            m_xml.Add("codeGroup", group->GetName());
        }
        // The largest int as limit means that values of lines are in effect not cut, unlike those
        // of points.
        WriteTagAttributes(codes.Get(), std::numeric_limits<int>::max());
        m_xml.End();
    }
    m_xml.End();
}

// Opens the Annotations element at the first text that is not empty, so a point without texts gets
// none. The numbers follow the slots, not the count of texts: slots 0 and 2 filled give
// annotation1 and annotation3.
void PmtLxmlWriterC::WriteTagAnnotations(const ODM::DbTechnicalPointRefC& record)
{
    const ODM::DbTechnicalPointGenResultAccessorC annotations(record);
    bool started = false;
    for (int i = 0; i < 4; ++i) {
        StringC text;
        annotations.GetPointAnnotation(i, text);
        if (!text.IsEmpty()) {
            if (!std::exchange(started, true)) {
                m_xml.Start("Annotations");
            }
            m_xml.Add(("annotation" + std::to_string(i + 1)).c_str(), text);
        }
    }
    if (started) {
        m_xml.End();
    }
}

}  // namespace EXPT
