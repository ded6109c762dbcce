/*
 * Walks a list through the callbacks of a cursor and keeps m_iIndex in step with it. Steps back
 * and looks ahead go through m_setIndex. A cursor without m_isAtEnd counts as empty.
 */
#include "ABL_CommonDbListIterator.h"

namespace ABL {

void CommonDbListIteratorC::UpdateIndex()
{
    if (m_cursor.m_getIndex) {
        m_iIndex = m_cursor.m_getIndex();
    }
}

void CommonDbListIteratorC::RemoveElement()
{
    if (m_cursor.m_remove && !IsEmpty()) {
        m_cursor.m_remove();
        // With the last row gone the cursor is past the end: after removing index 4 of five rows
        // it goes to 3.
        if (m_cursor.m_isAtEnd() && m_iIndex > 0) {
            m_cursor.m_setIndex(--m_iIndex);
        }
    }
}

bool CommonDbListIteratorC::Advance()
{
    if (IsAtEnd()) {
        return false;
    }
    m_cursor.m_next();
    ++m_iIndex;
    return true;
}

bool CommonDbListIteratorC::StepBack()
{
    if (IsAtBegin()) {
        return false;
    }
    m_cursor.m_setIndex(--m_iIndex);
    return true;
}

void CommonDbListIteratorC::Reset(bool toEnd)
{
    if (!m_cursor.m_setIndex) {
        return;
    }
    m_cursor.m_setIndex(m_iIndex = 0);
    while (toEnd && Advance()) {
    }
}

bool CommonDbListIteratorC::IsAtBegin()
{
    return m_iIndex == 0;
}

bool CommonDbListIteratorC::IsAtEnd()
{
    if (IsEmpty()) {
        return true;
    }
    // Looks one element ahead and returns, so the end means standing on the last element, not
    // behind it.
    m_cursor.m_next();
    const bool isLast = m_cursor.m_isAtEnd();
    m_cursor.m_setIndex(m_iIndex);
    return isLast;
}

bool CommonDbListIteratorC::IsEmpty()
{
    return !m_cursor.m_isAtEnd || m_cursor.m_isAtEnd();
}

}  // namespace ABL
