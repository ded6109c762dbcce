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
    explicit IfcTreeWalker(IfcNodeI* root) : m_stack{{root, ST_New}} {}

    /// Body of the next object, null after the last.
    IfcElementApiI* Next();
    /// The object whose body Next gave.
    IfcObjectApi* GetCurrent() const { return m_pCurrent; }

private:
    enum StateT { ST_New, ST_Entered, ST_NextChild };
    struct EntryT {
        IfcNodeI* m_pNode;
        StateT m_state;
    };

    void Step();

    std::vector<EntryT> m_stack;
    IfcObjectApi* m_pCurrent = nullptr;
};

unsigned CountIfcObjects(IfcNodeI* root);

}  // namespace PCC
