#pragma once

#include "API_Export.h"
#include "API_String.h"

class IfcObjectApi;

/// Node of the spatial tree: project, site, building, storey, elements and their parts, in the file's order.
class IfcNodeI {
public:
    virtual ~IfcNodeI() = default;
    virtual int GetChildCount() = 0;
    virtual IfcNodeI* GetChildApi(int index) = 0;  ///< null beyond the last
    // This node's own run over its children; null after the last.
    virtual IfcNodeI* GetFirstChild() = 0;
    virtual IfcNodeI* GetNextChild() = 0;
    virtual IfcObjectApi* GetIfcObjectApi() = 0;  ///< null for the root only
};

/// The building model of the measurement job.
class IfcEngineI {
public:
    virtual ~IfcEngineI() = default;

    /// Has no object; its only child is the project.
    virtual IfcNodeI* GetRoot() = 0;
    /// By the id that map objects carry; null when unknown.
    virtual IfcObjectApi* GetObject(int uniqueId) = 0;
    /// 0 standard wall, 1 wall, 2 window, 3 member, 4 column, 5 flow segment, 6 flow fitting, 7 slab, 8 beam, 9 proxy,
    /// 10 reinforcement bar, 11 grid, 12 sphere, 13 cone, 14 cylinder, 65535 anything else.
    virtual int GetElementType(IfcObjectApi* object) = 0;
    /// True when the whole body is one profile, extruded square to its plane, with nothing cut off and no opening.
    virtual bool OpenProfileData(IfcObjectApi* object) = 0;
    virtual void ReleaseProfileData(IfcObjectApi* object) = 0;
};

/// Reads the file at the first call; null when there is none or it cannot be read.
VELLOR_EXPORT IfcEngineI* GetIfcEngine();

/// Empty = none. Objects handed out before stay valid until the program ends.
VELLOR_EXPORT void SetIfcFile(const StringC& path);
