#pragma once

#include "PCC_Extrudable.h"
#include "PCC_Reference.h"

#include <memory>

class IfcEngineI;
class IfcObjectApi;
class IfcProfileInstanceApiI;
class ProfileDescriptionApiI;

namespace PCC {

/// Makes references of the elements of a building model: extruded profiles as exact bodies, everything else as meshes.
class IfcConverter {
public:
    explicit IfcConverter(IfcEngineI& engine) : m_engine(engine) {}

    /// Null for an object without a body.
    std::unique_ptr<ReferenceI> CreateReference(IfcObjectApi& object);

    // The box around the last object that had a body.
    const Point& GetBoxMinimum() const { return m_boxMinimum; }
    const Point& GetBoxMaximum() const { return m_boxMaximum; }

private:
    IfcEngineI& m_engine;
    Point m_boxMinimum{NOT_SET, NOT_SET, NOT_SET};
    Point m_boxMaximum{NOT_SET, NOT_SET, NOT_SET};
};

/// Null for a kind of profile that is not supported, and when its values make no body; the log tells why.
std::unique_ptr<ReferenceI> CreateProfileReference(IfcProfileInstanceApiI& instance,
                                                   ProfileDescriptionApiI& description);

}  // namespace PCC
