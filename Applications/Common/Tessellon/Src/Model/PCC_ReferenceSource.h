#pragma once

namespace PCC {

/// Where a design comes from; also the file types and kinds of content of the import screens. Stored in settings.
enum ReferenceSourceT {
    RS_Undefined = 0,
    RS_ScanMeas = 1,
    RS_ScanSelect = 2,
    RS_JobPoints = 3,
    RS_Primitive = 25,  ///< the shapes follow, up to RS_LastPrimitive
    RS_PlaneHz = 26,
    RS_PlaneVt = 27,
    RS_Plane = 28,
    RS_Cylinder = 30,
    RS_Cone = 31,
    RS_LastPrimitive = 33,
    RS_File = 100,
    RS_FromDxf = 101,
    RS_FromDxf3DFace = 102,
    RS_FromDxf3DFacePoints = 103,
    RS_FromDxfPoints = 104,
    RS_FromPts = 105,    ///< X Y Z
    RS_FromPtsXY = 106,  ///< name, X, Y, Z
    RS_FromPtsYX = 107,  ///< name, Y, X, Z
    RS_FromMsh = 108,
    RS_FromStl = 109,
    RS_DesignData = 200,
    RS_RoadLayer = 201,
    RS_TunnelLayer = 202,
    RS_Dtm = 204,
    RS_Ifc = 205,
};

}  // namespace PCC
