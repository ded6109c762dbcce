#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

namespace PCC {

class ReferenceDrawer;
class ReferenceI;

/// One drawer for each kind of reference. Primitives that the user builds get theirs from their builders.
class ReferenceDrawerFactory {
public:
    ReferenceDrawerFactory();

    /// One that draws nothing for a kind that isn't known.
    std::shared_ptr<ReferenceDrawer> GetDrawer(const ReferenceI& reference) const;

private:
    std::unordered_map<std::type_index, std::shared_ptr<ReferenceDrawer>> m_drawers;
};

/// Gives the reference, or the geometry behind an element of the building model, its drawer; a composite's children
/// too.
void AssignDrawer(ReferenceI* reference, const ReferenceDrawerFactory& factory);

}  // namespace PCC
