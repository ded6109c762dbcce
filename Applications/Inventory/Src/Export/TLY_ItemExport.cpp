/*
 * Turns inventory points into the bytes of an export file, either as inventory data with a header
 * and description lines, or as lines of quoted text. ExportItems groups the points by code and
 * hands the groups, in the order of the listed codes, to one ExporterC, which gathers bytes and
 * counts in m_export. ReadValues also loads the attributes of the code, so it has to run before
 * MakeDescription. TakeExport comes last, since it puts the header in front and moves the result
 * out.
 */
#include "TLY_ItemExport.h"

#include "ABL_PointPlace.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "CVT_Converter.h"
#include "GMAT_Angle.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Format.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "TLY_DataText.h"
#include "TLY_Export.h"
#include "TLY_Model.h"
#include "TLY_PointList.h"

#include <algorithm>
#include <unordered_map>

namespace TLY {
namespace {

// Five hyphens count as no text, just as an empty string does. This goes for ids, codes and
// attribute values alike.
bool IsNone(const StringC& text)
{
    return text.IsEmpty() || text == StringC(L"-----");
}

// Only the end is cut, so that the fields before it keep their columns: {a, "", b, "", ""} becomes
// {a, "", b}.
void DropEmptyEnd(std::vector<StringC>& fields)
{
    while (!fields.empty() && fields.back().IsEmpty()) {
        fields.pop_back();
    }
}

/// What the user has filtered, or all codes in the order in which the points bring them.
std::vector<StringC> ListCodes(const InventoryModelC& model, const std::vector<const PointRowDataC*>& points)
{
    std::vector<StringC> codes = model.GetFilteredCodes();
    if (codes.empty()) {
        for (const PointRowDataC* point : points) {
            codes.push_back(point->m_strCode);
        }
    }
    return codes;
}

class ExporterC {
public:
    ExporterC(const InventoryModelC& model, const ExtraColumnsT& extra, const ExportProgressT& progress)
        : m_model(model), m_extra(extra), m_progress(progress), m_bIsData(model.m_lExportSelection == EF_InventoryData)
    {
    }

    ExportT TakeExport();
    bool AddCode(const StringC& code, const std::vector<const PointRowDataC*>& points);

private:
    StringC GetKey(const PointRowDataC& point) const;
    void CheckKey(const StringC& key);
    bool HasNotes(const PointRowDataC& point) const;
    std::optional<std::vector<StringC>> ReadValues(const PointRowDataC& point);
    std::vector<StringC> GetCoordinates(const PointRowDataC& point) const;
    void AddLine(const StringC& line);
    StringC MakeDescription(const StringC& code) const;
    StringC MakeDataLine(const PointRowDataC& point, const std::vector<StringC>& values) const;
    StringC MakeTextLine(const PointRowDataC& point, std::vector<StringC> values) const;

    // These three are references, so what the constructor is given must outlive the exporter.
    const InventoryModelC& m_model;
    const ExtraColumnsT& m_extra;
    const ExportProgressT& m_progress;
    const bool m_bIsData;
    ODM::DbCodeDescriptorRefC m_code;  ///< whose attributes these are
    std::vector<ODM::DbCodeAttributeDescriptorRefC> m_attributes;
    // The first id met for each written form of a key, see CheckKey.
    std::unordered_map<std::string, StringC> m_idsByKey;
    ExportT m_export;
};

ExportT ExporterC::TakeExport()
{
    if (m_bIsData) {
        const std::string header = MakeDataHeader(m_model.m_strExportCompanyName, m_model.m_strExportComment);
        // AddLine ends each line with a break, so the header gets one only when lines follow it.
        // Without items the file is the header alone.
        m_export.m_bytes.insert(0, m_export.m_iItems > 0 ? header + std::string(LINE_BREAK) : header);
    }
    return std::move(m_export);
}

void ExporterC::AddLine(const StringC& line)
{
    m_export.m_iReplaced += CountUnwritable(line);
    m_export.m_bytes.append(ToBytes(line)).append(LINE_BREAK);
}

// In inventory data the setting alone decides, and a missing item id stays missing, so AddCode
// leaves the point out and counts it. The text formats fall back to the point id instead, and they
// use the item id only when m_bExportOption1 is set as well.
StringC ExporterC::GetKey(const PointRowDataC& point) const
{
    if (m_bIsData) {
        return m_model.m_bUseItemId ? point.m_strItemId : point.m_strPointId;
    }
    const bool byItem = m_model.m_bUseItemId && m_model.m_bExportOption1 && !IsNone(point.m_strItemId);
    return byItem ? point.m_strItemId : point.m_strPointId;
}

void ExporterC::CheckKey(const StringC& key)
{
    if (m_bIsData) {
        // try_emplace leaves an entry that is already there alone, so the comparison is with the
        // first id that had this written form. If ids A and B are written alike, A is stored and B
        // counts as one; a second A doesn't count, as it equals the stored id.
        const auto& [written, first] = *m_idsByKey.try_emplace(ToBytes(ToDataKey(key)), key).first;
        m_export.m_iSameId += first != key ? 1 : 0;
    }
}

bool ExporterC::HasNotes(const PointRowDataC& point) const
{
    constexpr int notes = 4;
    const ODM::DbTechnicalPointGenResultAccessorC annotations(*point.m_refTP);
    // Looks at the annotations from the model's first note up to index 3. One that GetItemId can
    // read an item id from is no note of the user.
    for (int i = m_model.GetFirstNote(); i < notes; ++i) {
        StringC note;
        annotations.GetPointAnnotation(i, note);
        if (!note.IsEmpty() && InventoryModelC::GetItemId(note).IsEmpty()) {
            return true;
        }
    }
    return false;
}

// False means that the export has to stop, because a point has lost its item or the user cancels.
// What m_export holds by then is incomplete, and ExportItems drops it.
bool ExporterC::AddCode(const StringC& code, const std::vector<const PointRowDataC*>& points)
{
    // The text formats have no description lines, so there it counts as written from the start.
    bool isDescribed = !m_bIsData;
    for (const PointRowDataC* point : points) {
        if (IsNone(GetKey(*point))) {
            ++m_export.m_iWithoutId;
            continue;
        }
        const auto values = ReadValues(*point);
        if (!values) {
            return false;
        }
        // Written only with the first point that has an id, so a code whose points all lack one
        // leaves no line behind.
        if (!isDescribed) {
            AddLine(MakeDescription(code));
            isDescribed = true;
        }
        CheckKey(GetKey(*point));
        m_export.m_bNotes = m_export.m_bNotes || HasNotes(*point);
        AddLine(m_bIsData ? MakeDataLine(*point, *values) : MakeTextLine(*point, *values));
        // The count runs across all codes, so 250 items ask for progress twice, at 100 and at 200.
        // The increment stands first in the condition because it must happen for each item.
        if (constexpr int interval = 100; ++m_export.m_iItems % interval == 0 && !m_progress(m_export.m_iItems)) {
            return false;
        }
    }
    return true;
}

/// One for each attribute of the code, empty when the item has none.
std::optional<std::vector<StringC>> ExporterC::ReadValues(const PointRowDataC& point)
{
    const auto instance = point.m_refTP->GetCodeInstances().Query().Get();
    if (!VERIFY(!instance.IsNull())) {
        return std::nullopt;
    }
    // The points come grouped by code, so the attributes are fetched again only when the code
    // changes, not for each point.
    if (const auto code = instance->GetCode(); code != m_code) {
        m_code = code;
        m_attributes = code->GetAttributeDescriptors();
    }
    // One slot for each attribute, in the order of the descriptors, so that the values fall under
    // the titles of MakeDescription. When only the third of three attributes has a value, the
    // result is {"", "", value}.
    std::vector<StringC> values(m_attributes.size());
    for (const auto& value : instance->GetAttributeInstances()) {
        const auto attribute = std::ranges::find(m_attributes, value->GetDescriptor());
        const StringC text =
            m_bIsData ? m_model.GetDataValue(instance, value) : InventoryModelC::GetVariantString(value->GetValue());
        if (attribute != m_attributes.end() && !IsNone(text)) {
            values[static_cast<std::size_t>(attribute - m_attributes.begin())] = text;
        }
    }
    return values;
}

/// In the order of the format; empty for a point that was only sighted.
std::vector<StringC> ExporterC::GetCoordinates(const PointRowDataC& point) const
{
    using SDI::CrsC;
    const SDI::PositionC position = ABL::GetPlace(ABL::FindPlaceOfRow(point.m_refTP), point.m_refTP);
    // The transformation changes its argument, so it works on a copy; the untouched position is
    // still needed for WGS84 below.
    SDI::PositionC grid = position;
    if (!InventoryModelC::TransformToLocalGrid(grid, true)) {
        // Three empty fields rather than none, so that the columns after them stay in place.
        return std::vector<StringC>(3);
    }
    StringC east = m_model.FormatExportLength(grid.GetEasting());
    StringC north = m_model.FormatExportLength(grid.GetNorthing());
    if (m_model.m_lExportCoordinatesType == EC_Wgs84) {
        SDI::PositionC geodetic = position;
        CVT::ConverterC().Convert(geodetic, CrsC(CrsC::CS_Geodetic, CrsC::GD_WGS84, CrsC::HK_Ellipsoidal));
        // After the conversion easting holds the longitude and northing the latitude, both in
        // radians. The format gives nine decimals and pads to twelve characters, so 9.5 degrees
        // has one blank in front.
        east.Format(L"%12.9lf", GMAT::FromRadians(geodetic.GetEasting(), GMAT::AU_Degrees));
        north.Format(L"%12.9lf", GMAT::FromRadians(geodetic.GetNorthing(), GMAT::AU_Degrees));
    }
    // Comes after the WGS84 step, so in that case the latitude is put before the longitude.
    if (m_model.m_lExportSelection == EF_NorthFirst) {
        std::swap(east, north);
    }
    return {east, north, m_model.FormatExportLength(grid.GetHeight())};
}

// The titles have to follow the order in which MakeDataLine adds its fields: attributes, date and
// time, point id, coordinates, extra columns. The code stands where the item lines have their key,
// so a code PIPE with the attributes Size and Year gives --PIPE,Size,Year.
StringC ExporterC::MakeDescription(const StringC& code) const
{
    StringC line = L"--" + ToDataField(code);
    for (const auto& attribute : m_attributes) {
        line += L"," + ToDataField(attribute.GetName());
    }
    const auto addTitles = [&line](std::initializer_list<int> texts) {
        for (const int text : texts) {
            line += L"," + StringC(0, text);
        }
    };
    if (m_model.m_bExportOption2) {
        addTitles({HT_Date, HT_EventTime});
    }
    if (m_model.m_bExportIncludePosition) {
        if (m_model.m_bUseItemId) {
            addTitles({HT_PointId});
        }
        if (m_model.m_lExportCoordinatesType == EC_LocalGrid) {
            addTitles({HT_Easting, HT_Northing, HT_HeightLabel});
        } else {
            addTitles({HT_Longitude, HT_Latitude, HT_HeightLabel});
        }
    }
    return line + m_extra.m_strHeader;
}

StringC ExporterC::MakeDataLine(const PointRowDataC& point, const std::vector<StringC>& values) const
{
    std::vector<StringC> fields = values;
    if (m_model.m_bExportOption2) {
        fields.push_back(GUI::Date2String(point.m_dTimeStamp));
        fields.push_back(GUI::Time2String(point.m_dTimeStamp));
    }
    if (m_model.m_bExportIncludePosition) {
        if (m_model.m_bUseItemId) {
            fields.push_back(point.m_strPointId);
        }
        std::ranges::copy(GetCoordinates(point), std::back_inserter(fields));
    }
    // An equal size means that neither time nor position was added. Only then, and without extra
    // columns, does nothing follow the attributes, and empty ones at the end can go without
    // shifting a column.
    if (fields.size() == values.size() && m_extra.m_strHeader.IsEmpty()) {
        DropEmptyEnd(fields);
    }
    StringC line = ToDataKey(GetKey(point));
    for (const StringC& field : fields) {
        line += L"," + ToDataField(field);
    }
    // The extra text is appended as it is, so it has to bring its own leading comma.
    return line + m_extra.m_itemData(point);
}

// The order is fixed: id, three coordinates, date and time if wanted, extra item data, code,
// attributes, extra attribute data. The values are taken as a copy because their empty end may be
// cut off.
StringC ExporterC::MakeTextLine(const PointRowDataC& point, std::vector<StringC> values) const
{
    StringC line = ToQuotedField(GetKey(point));
    const auto addField = [&line](const StringC& field) { line += L"," + ToQuotedField(field); };
    std::ranges::for_each(GetCoordinates(point), addField);
    if (m_model.m_bExportOption2) {
        addField(GUI::Date2String(point.m_dTimeStamp));
        addField(GUI::Time2String(point.m_dTimeStamp));
    }
    line += m_extra.m_itemData(point);
    addField(point.m_strCode);
    const StringC more = m_extra.m_attributeData(point);
    if (more.IsEmpty()) {
        DropEmptyEnd(values);  // else what follows would stand in their columns
    }
    std::ranges::for_each(values, addField);
    // Unlike the item data above, the attribute data gets its comma here.
    return more.IsEmpty() ? line : line + L"," + more;
}

}  // namespace

std::optional<ExportT> ExportItems(const InventoryModelC& model, const std::vector<const PointRowDataC*>& points,
                                   const ExtraColumnsT& extra, const ExportProgressT& progress)
{
    std::unordered_map<std::wstring, std::vector<const PointRowDataC*>> pointsByCode;
    int withoutCode = 0;
    for (const PointRowDataC* point : points) {
        if (IsNone(point->m_strCode)) {
            ++withoutCode;
        } else {
            // Within a code the points keep the order in which they were passed. Groups whose code
            // isn't listed later simply stay in the map; they are neither written nor counted.
            pointsByCode[point->m_strCode.c_str()].push_back(point);
        }
    }
    ExporterC exporter(model, extra, progress);
    for (const StringC& code : ListCodes(model, points)) {
        // Taken out: a code may be listed more than once.
        const auto found = pointsByCode.extract(code.c_str());
        if (found && !exporter.AddCode(code, found.mapped())) {
            return std::nullopt;
        }
    }
    ExportT file = exporter.TakeExport();
    // The exporter never sees the points without a code, so their count is added here.
    file.m_iWithoutCode = withoutCode;
    return file;
}

}  // namespace TLY
