/*
 * Walks down a tree of nodes without recursion, its place kept in m_path and m_pNode between
 * calls, and returns one element with vertices at a time.
 */
#include "PCC_IfcTreeWalker.h"

#include "IfcEngine.h"
#include "IfcObject.h"

namespace PCC {

IfcElementApiI* IfcTreeWalker::Next()
{
    for (;;) {
        if (m_pNode != nullptr) {
            IfcNodeI* node = m_pNode;
            m_path.push_back(node);
            // Set before the return below, so that the next call goes on with this node's
            // children, whether or not it had an element itself.
            m_pNode = node->GetFirstChild();
            m_pCurrent = node->GetIfcObjectApi();
            IfcElementApiI* element = m_pCurrent != nullptr ? m_pCurrent->GetElement() : nullptr;
            if (element != nullptr && !element->GetVertices().empty()) {
                return element;
            }
        } else if (m_path.size() > 2) {
            m_path.pop_back();
            m_pNode = m_path.back()->GetNextChild();
        } else {
            m_pCurrent = nullptr;
            return nullptr;
        }
    }
}

unsigned CountIfcObjects(IfcNodeI* root)
{
    IfcTreeWalker walker(root);
    unsigned count = 0;
    while (walker.Next() != nullptr) {
        ++count;
    }
    return count;
}

}  // namespace PCC
