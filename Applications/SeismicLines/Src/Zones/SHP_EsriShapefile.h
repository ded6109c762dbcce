#pragma once

#include "QKP_Zones.h"

#include <shapefil.h>
#include <cstdint>
#include <cstdio>
#include <memory>

namespace QKP {

/// Reads the polygons of a shapefile set. Everything that the files say of themselves is tested against their sizes.
class EsriShapefileC {
public:
    enum ErrorT { SE_None = 0, SE_BadShp = 1, SE_NoShp = 2, SE_NoShx = 3, SE_NoDbf = 4, SE_BadDbf = 5, SE_BadShx = 6 };

    EsriShapefileC();
    ~EsriShapefileC();

    /// @param base the path without extension
    ErrorT Open(const StringC& base);

    /// Polygons, with or without heights and measures.
    bool HasPolygons() const { return m_iShapeType == 5 || m_iShapeType == 15 || m_iShapeType == 25; }
    int GetRecordCount() const { return m_iRecords; }
    // As the file says.
    VertexT GetLowest() const { return m_lowest; }
    VertexT GetHighest() const { return m_highest; }

    /// The parts of a shape, each as it stands in the file: its last point repeats the first. None for a shape without
    /// geometry. False for a damaged one.
    bool ReadShape(int index, std::vector<RingT>& parts);
    /// False when damaged.
    bool CountPoints(int index, unsigned& points);
    /// Of a text field, whatever the case of its name; numbers as they are written in the table.
    StringC GetAttribute(int index, const char* field) const;

private:
    struct FileCloserT {
        void operator()(FILE* file) const { std::fclose(file); }
    };
    struct TableCloserT {
        void operator()(DBFInfo* table) const;
    };
    using FileT = std::unique_ptr<FILE, FileCloserT>;
    struct ShapeHeadT;

    bool ReadHead(int index, ShapeHeadT& head);
    bool IsIndexOlder() const;

    FileT m_pShp;
    FileT m_pShx;
    std::unique_ptr<DBFInfo, TableCloserT> m_pTable;
    std::int64_t m_iSize = 0;  ///< of the .shp
    int m_iShapeType = 0;
    int m_iRecords = 0;
    VertexT m_lowest{};
    VertexT m_highest{};
};

}  // namespace QKP
