#pragma once

#include "DXF_DxfEntities.h"

#include <vector>

namespace DXF {

enum EntityT {
    CE_NONE = 0,
    CE_VERTEX = 2,
    CE_POINT = 3,
    CE_LINE = 4,
    CE_POLYLINE = 5,
    CE_LWPOLYLINE = 6,
    CE_3DFACE = 7,
    CE_INSERT = 8,
    CE_ARC = 9,
    CE_CIRCLE = 10,
    CE_BLOCK = 13,
    CE_SEQEND = 14,
    CE_LAYER = 15,
};

/// What was read of the present entity.
class ParserDataC {
public:
    struct ArcT {
        double m_dRadius = GMP::UNDEFINED;
        double m_dStart = GMP::UNDEFINED;
        double m_dEnd = GMP::UNDEFINED;
    };

    int m_nEntity = CE_NONE;  ///< whose groups are being read
    /// What encloses it: a polyline, or a block that is passed over. CE_INSERT while the way into a block begins.
    int m_nParentEntity = CE_NONE;
    double m_dElevation = GMP::UNDEFINED;  ///< of all vertices of an LWPOLYLINE, when it has one
    bool m_bExtendedData = false;
    PointC m_PointTmp[3];
    VertexC m_Vertex;  ///< also the fourth corner of a 3DFACE
    InsertC m_Insert;
    ExtrusionC m_Extrusion;
    ArcT m_Arc;
    AttributesC m_Attributes;
    PolylineC m_Polyline;
    LayersC m_LayerTable;
    std::vector<VertexC> m_vecVertex;  ///< of the polyline, faces of a mesh included
};

}  // namespace DXF
