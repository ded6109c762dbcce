/*
 * Holds the settings of the export and moves them to and from an archive. The template Visit fixes
 * the order of the stored values for reading and writing alike, so the two can't drift apart. Of
 * the fields, just id and mark are stored; names and texts come from MakeFields. When Read fails,
 * the model is back at its defaults.
 */
#include "SHP_ConfigModel.h"

#include "CPI_Archive.h"
#include "EXP_BaseConfig.h"
#include "GUI_Format.h"

#include <algorithm>

namespace SHP {
namespace {

// Raise this when Visit gains a value, and visit the new value from that version on, as is done
// for the dimensions.
constexpr unsigned VERSION = 6;

std::vector<FieldConfig> MakeFields()
{
    using F = FieldConfig;
    constexpr int annotations = 4;
    const auto text = [](int token) { return StringC(AT_ExportShp, token); };

    // The names in the middle column keep within the ten characters that a dBASE table allows for
    // a column; "Quality 3D" uses them up.
    std::vector<FieldConfig> fields{
        {F::FI_PointId, "Point Id", text(V_SHP_ATT_POINT_ID_TOK)},
        {F::FI_PointRole, "Point Role", text(V_SHP_ATT_POINT_ROLE_TOK)},
        {F::FI_Easting, "Easting", text(V_SHP_ATT_EASTING_TOK)},
        {F::FI_Northing, "Northing", text(V_SHP_ATT_NORTHING_TOK)},
        {F::FI_Height, "Height", text(V_SHP_ATT_HEIGHT_TOK)},
        {F::FI_Quality3D, "Quality 3D", text(V_SHP_ATT_QUALITY_3D_TOK)},
        {F::FI_Quality2D, "Quality 2D", text(V_SHP_ATT_QUALITY_2D_TOK)},
        {F::FI_Quality1D, "Quality 1D", text(V_SHP_ATT_QUALITY_1D_TOK)},
        {F::FI_QualityEasting, "Quality E", text(V_SHP_ATT_QUALITY_EASTING_TOK)},
        {F::FI_QualityNorthing, "Quality N", text(V_SHP_ATT_QUALITY_NORTHING_TOK)},
        {F::FI_LineId, "Line Id", text(V_SHP_ATT_LINE_ID_TOK)},
        {F::FI_PointCount, "Points", text(V_SHP_ATT_LINE_PTS_NUMBER_TOK)},
        {F::FI_Length, "Length", text(V_SHP_ATT_LINE_LENGTH_TOK)},
        {F::FI_AreaId, "Area Id", text(V_SHP_ATT_AREA_ID_TOK)},
        {F::FI_Area, "Area", text(V_SHP_ATT_AREA_TOK)},
        {F::FI_Perimeter, "Perimeter", text(V_SHP_ATT_PERIMETER_TOK)},
        {F::FI_DateTime, "Date/Time", text(V_SHP_ATT_DATE_TIME_TOK)},
        {F::FI_Code, "Code", text(V_SHP_ATT_CODE_TOK)},
        {F::FI_CodeDescription, "Code Descr", text(V_SHP_ATT_CODE_DES_TOK)},
        {F::FI_CodeGroup, "Code Group", text(V_SHP_ATT_CODE_GROUP_TOK)},
        {F::FI_CodeAttributes, "Attr.", text(V_SHP_ATT_CODE_ATTRIBUTES_TOK)},
        {F::FI_CodeInfo, "Code Info", text(V_SHP_ATT_CODE_INFO_TOK)},
    };
    for (int i = 1; i <= annotations; ++i) {
        // Relies on the annotation ids being consecutive: i = 3 gives FI_Annotation1 + 2 and the
        // name "Annot. 3".
        fields.push_back({F::FI_Annotation1 + i - 1, "Annot. " + std::to_string(i),
                          GUI::FormatText(AT_ExportShp, V_SHP_ATT_ANNOTATION_TOK, i)});
    }
    fields.push_back({F::FI_Images, "Images", text(V_SHP_ATT_IMAGES_TOK)});
    return fields;
}

}  // namespace

ShpConfigModelC::ShpConfigModelC()
{
    SetConfigurationId(1);
    SetApplicationId(AT_ExportShp);
    SetVersion(VERSION);
    SetTitle(StringC(AT_ExportShp, JM_SHP_APP_NAME_TOK));
    SetDefaults();
}

void ShpConfigModelC::SetDefaults()
{
    SetExportFlag(EXP::E_EXP_Points | EXP::E_EXP_Lines | EXP::E_EXP_Areas);
    m_bEncodeField = true;
    m_bExportEmpty = false;
    m_iDimensions = 1;
    // Replaces the whole list, so pointers got from GetField before are no longer valid.
    m_fields = MakeFields();
}

// Gives null for an unknown id, which Visit relies on to pass over fields that this list doesn't
// have.
FieldConfig* ShpConfigModelC::GetField(int id)
{
    const auto found = std::ranges::find(m_fields, id, &FieldConfig::m_iId);
    return found != m_fields.end() ? &*found : nullptr;
}

template <class VisitT>
bool ShpConfigModelC::Visit(unsigned version, VisitT visit)
{
    constexpr unsigned firstWithDimensions = 6;

    // A local copy: writing stores the size of the list, while reading overwrites it with the
    // number of entries in the archive.
    auto count = static_cast<int>(m_fields.size());
    if (!visit(m_bEncodeField) || !visit(m_bExportEmpty) || !visit(count) || count >= FieldConfig::FI_Last) {
        return false;
    }
    for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
        // When writing, this is the field itself and the assignment below changes nothing. When
        // reading, it is a buffer that the archive overwrites; the mark then goes to the field
        // with the stored id, so the order in the archive doesn't matter. An entry past the end of
        // the list starts from an empty FieldConfig.
        FieldConfig stored = i < m_fields.size() ? m_fields[i] : FieldConfig();
        if (!visit(stored.m_iId) || !visit(stored.m_bOn)) {
            return false;
        }
        if (FieldConfig* field = GetField(stored.m_iId)) {
            field->m_bOn = stored.m_bOn;
        }
    }
    // Version 5 ends before the dimensions, so m_iDimensions keeps the value it had.
    return version < firstWithDimensions || visit(m_iDimensions);
}

bool ShpConfigModelC::Read(CPI::ArchiveC& archive)
{
    constexpr unsigned firstWithFields = 5;

    unsigned version = 0;
    archive.GetVersionNumber(&version);
    // The base part lies first in the archive, as Write puts it there, so it has to be read first.
    // A failure halfway leaves some values changed, which is why the defaults are set afterwards.
    if (BaseConfigModelC::Read(archive) && version >= firstWithFields &&
        Visit(version, [&archive](auto& value) { return archive.ReadIfThere(value); })) {
        return true;
    }
    SetDefaults();
    return false;
}

void ShpConfigModelC::Write(CPI::ArchiveC& archive)
{
    BaseConfigModelC::Write(archive);
    Visit(VERSION, [&archive](const auto& value) { return archive.Write(value); });
}

}  // namespace SHP
