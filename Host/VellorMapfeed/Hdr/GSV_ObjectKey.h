#pragma once

#include "GSV_ObjectType.h"

#include <functional>
#include <vector>

namespace ODM {
class DbDatabaseC;
}

namespace GSV {

/// Names one map object: a record of a job, an item that the application drew, or an object of the IFC model.
struct ObjectKeyC {
    ODM::DbDatabaseC* job = nullptr;  ///< null for what belongs to none
    ObjectTypeT type = OT_None;
    unsigned id = 0;

    bool operator==(const ObjectKeyC&) const = default;
};

using ObjectVecT = std::vector<ObjectKeyC>;
using JobVecT = std::vector<ODM::DbDatabaseC*>;

}  // namespace GSV

template <>
struct std::hash<GSV::ObjectKeyC> {
    std::size_t operator()(const GSV::ObjectKeyC& key) const
    {
        return std::hash<const void*>()(key.job) ^ (std::size_t{key.id} << 4 | static_cast<std::size_t>(key.type));
    }
};
