/*
 * Declares the converter between the walk through a job and the shapefile container. The base
 * class calls the Write hooks, and the private Add methods each fill a part of one ShpEntityC, its
 * columns or its vertices. What is needed across shapes, such as the container, the pictures and
 * the codes read so far, is kept in members.
 */
#pragma once

#include "EXP_BaseConverter.h"
#include "ODM_DbCodeAttributeDescriptor.h"
#include "SHP_Container.h"
#include "SHP_ImagesToHtml.h"
#include "SHP_VertexList.h"

#include <map>

namespace ODM {
// Used only by reference here, so the declarations are enough.
class DbCodeInstanceExtentC;
class DbCodeInstanceRefC;
}  // namespace ODM

namespace SHP {

class ShpConfigModelC;

/// Writes a job as shapefiles into a folder of its own. They are made beside an older export and take its place only
/// when all are whole.
class ShpConverterC : public EXP::BaseConverterC {
public:
    ShpConverterC(const EXP::BaseConfigC& config, const ShpConfigModelC& settings);
    ~ShpConverterC() override;

    EXP::ResultT Convert() override;

    // Static, as the folder follows from the configuration alone and can be asked for without a
    // converter.
    static std::filesystem::path GetFolder(const EXP::BaseConfigC& config);

protected:
    EXP::ResultT WriteHeader() override;
    bool WritePoint(const SDI::PositionC& position, const RecordsT& records) override;
    bool WriteLine(const ODM::DbFeatureRefC& line) override;
    bool WriteArea(const ODM::DbFeatureRefC& area) override;
    EXP::ResultT WriteFooter() override;
    // Asked by the base class at every 500th element; false ends the run with RC_NotWritten.
    bool IsWritable() const override;

private:
    /// What a table needs of a code, read once for all that have it.
    struct CodeT {
        StringC m_strName;
        StringC m_strDescription;
        StringC m_strGroup;
        struct AttributeT {
            ODM::DbCodeAttributeDescriptorRefC m_descriptor;
            StringC m_strName;
            int m_iValueType;
        };
        std::vector<AttributeT> m_attributes;
    };

    bool IsOn(int field) const;
    void AddString(ShpEntityC& shape, int field, const StringC& value) const;
    // Takes metres, whereas the shape holds the units of the file.
    void AddLength(ShpEntityC& shape, int field, double metres) const;
    void AddVertex(ShpEntityC& shape, double x, double y, double z) const;
    GMP::RefCountPtrC<GMP::PolycurveC> ToGrid(const GMP::PolycurveC& line) const;
    bool AddPolycurve(ShpEntityC& shape, const GMP::PolycurveC& line);
    void AddCodeAttributes(ShpEntityC& shape, const ODM::DbCodeInstanceExtentC& codes);
    void AddCodeInstanceAttributes(ShpEntityC& shape, const CodeT& code, const ODM::DbCodeInstanceRefC& instance) const;
    void AddQualities(ShpEntityC& shape, const SDI::PositionC& position) const;
    void AddAnnotations(ShpEntityC& shape, const RecordsT& records) const;
    void AddImages(ShpEntityC& shape, ODM::DbImgImageInstanceC::OwnerTypeT kind, const std::vector<unsigned>& owners,
                   const StringC& name);
    bool WriteFeature(const ODM::DbFeatureRefC& feature, ShapeTypeT type);
    const CodeT& GetCode(const ODM::DbCodeInstanceRefC& instance);

    // Held by reference, so the settings must outlive the converter. The base class, in contrast,
    // keeps a copy of its configuration.
    const ShpConfigModelC& m_settings;
    std::filesystem::path m_newFolder;  ///< until the export is complete
    std::unique_ptr<ShpContainerC> m_pContainer;
    std::unique_ptr<ImagesToHtmlC> m_pImages;
    VertexListC m_vertices;
    // References to entries of a std::map stay valid while others are added, so a CodeT can be
    // kept while further codes are read.
    std::map<unsigned, CodeT> m_codes;
    double m_dEastingFactor;
    double m_dNorthingFactor;
};

}  // namespace SHP
