#pragma once

#include <vector>

class IfcElementApiI;
class IfcNodeI;
class IfcObjectApi;

namespace PCC {

/// Visits the objects of a building model that have a body: each node before its children. Of the root only the first
/// child counts.
class IfcTreeWalker {
public:
    explicit IfcTreeWalker(IfcNodeI* root) : m_pNode(root) {}

    /// Body of the next object, null after the last.
    IfcElementApiI* Next();
    /// The object whose body Next gave.
    IfcObjectApi* GetCurrent() const { return m_pCurrent; }

private:
    IfcNodeI* m_pNode;  ///< to visit next; null when the last node of the path has no more children
    std::vector<IfcNodeI*> m_path;
    IfcObjectApi* m_pCurrent = nullptr;
};

unsigned CountIfcObjects(IfcNodeI* root);

}  // namespace PCC
