#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "IfcObject.h"

#include <filesystem>
#include <functional>
#include <memory>
#include <unordered_set>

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
    /// Seen from above, as if a string were put around the body: the elements of a building that stands askew don't
    /// overlap. Closed, at the lowest height; empty without a body.
    virtual const std::vector<IfcPointT>& GetOutline(IfcObjectApi* object) = 0;
    /// Objects that have a shape in the file, but none here.
    virtual int GetMissingCount() = 0;
    /// Ids of what the user has hidden: neither for maps nor for whoever takes the whole model.
    virtual std::unordered_set<int>& GetHidden() = 0;
};

// The file is read in a process of its own, once: a broken or too large one gives no engine.

/// Waits until the model is read; null when there is none, it cannot be read, or the user doesn't want to wait.
VELLOR_EXPORT IfcEngineI* GetIfcEngine();
/// Null as well while the model is being read, which this begins. For maps.
VELLOR_EXPORT IfcEngineI* FindIfcEngine();
/// Tells the user why there is no model; empty when it is there, or not read yet.
VELLOR_EXPORT StringC GetIfcProblem();

/// Empty = none. False when it is in use already, and hasn't changed since; one that found too little memory is read
/// again. The former model goes, with its objects.
VELLOR_EXPORT bool SetIfcFile(const StringC& path);
/// The same with the first *.ifc file of a job's folder, by name. An empty folder's name = none.
VELLOR_EXPORT bool SetIfcFolder(const std::filesystem::path& folder);
/// For who keeps objects longer than a handler lasts: they live as long as this, whatever file is set.
VELLOR_EXPORT std::shared_ptr<const void> KeepIfcObjects();

/// Asked several times a second while somebody waits; false ends that.
using IfcWaitT = std::function<bool(int percent)>;
/// What a wait begins with, and what is called when a model was read, or wasn't.
VELLOR_EXPORT void SetIfcWatcher(std::function<IfcWaitT()> startWait, std::function<void()> onRead);
