#pragma once

namespace PCC {

/// Where a design comes from; also the file types and kinds of content of the import screens. Stored in settings.
enum ReferenceSourceT {
    RS_Undefined = 0,
    RS_FromDxf = 101,
    RS_FromDxf3DFace = 102,
    RS_FromDxf3DFacePoints = 103,
    RS_FromDxfPoints = 104,
    RS_FromPts = 105,    ///< X Y Z
    RS_FromPtsXY = 106,  ///< name, X, Y, Z
    RS_FromPtsYX = 107,  ///< name, Y, X, Z
    RS_FromMsh = 108,
    RS_FromStl = 109,
    RS_RoadLayer = 201,
    RS_TunnelLayer = 202,
};

}  // namespace PCC
