#pragma once

#include "EXP_BaseConfigModel.h"
#include "SHP_Texts.h"

#include <string>
#include <vector>

namespace SHP {

inline constexpr int AT_ExportShp = 14060;

/// A column of the tables. The ids are stored.
struct FieldConfig {
    enum FieldIdT {
        FI_DateTime = 1,
        FI_Code,
        FI_CodeDescription,
        FI_CodeGroup,
        FI_CodeInfo,
        FI_Annotation1,
        FI_CodeAttributes = 10,
        FI_PointId,
        FI_PointRole,
        FI_Easting,
        FI_Northing,
        FI_Height,
        FI_Quality3D,
        FI_Quality2D,
        FI_Quality1D,
        FI_QualityEasting,
        FI_QualityNorthing,
        FI_LineId,
        FI_PointCount,
        FI_Length,
        FI_AreaId,
        FI_Area,
        FI_Perimeter,
        FI_Images,
        FI_Last,
    };

    int m_iId;
    std::string m_strName;
    StringC m_strText;
    bool m_bOn = true;
};

/// Settings of the export; a new one has every column on.
class ShpConfigModelC : public EXP::BaseConfigModelC {
public:
    ShpConfigModelC();

    void SetDefaults();
    const std::vector<FieldConfig>& GetFields() const { return m_fields; }
    /// Null for an unknown one.
    FieldConfig* GetField(int id);
    const FieldConfig& GetField(int id) const { return *const_cast<ShpConfigModelC*>(this)->GetField(id); }

    bool IsEncodeFieldOn() const { return m_bEncodeField; }
    void SetEncodeField(bool on) { m_bEncodeField = on; }
    bool IsExportEmptyOn() const { return m_bExportEmpty; }
    void SetExportEmpty(bool on) { m_bExportEmpty = on; }
    int GetDimensions() const { return m_iDimensions; }  ///< 1 with heights, 0 without
    void SetDimensions(int dimensions) { m_iDimensions = dimensions; }

    /// False, and the defaults, for an archive that is none of these.
    bool Read(CPI::ArchiveC& archive);
    void Write(CPI::ArchiveC& archive);

private:
    /// The values of this class in the order of the record. One that comes later stands at the end, and has its default
    /// until the record is stored anew.
    template <class VisitT>
    bool Visit(unsigned version, VisitT visit);

    bool m_bEncodeField = true;
    bool m_bExportEmpty = false;
    int m_iDimensions = 1;
    std::vector<FieldConfig> m_fields;
};

}  // namespace SHP
