/*
 * Runs through two iterators one after the other as if they were one. Both have to hold at least
 * one value.
 */
#include "PCC_JoinScalarIterator.h"

#include "API_Assert.h"

namespace PCC {

// m_pCurrent is set from the member, because the parameter is empty after the move.
JoinScalarIterator::JoinScalarIterator(std::unique_ptr<ScalarIteratorI> first, std::unique_ptr<ScalarIteratorI> second)
    : m_pFirst(std::move(first)), m_pSecond(std::move(second)), m_pCurrent(m_pFirst.get())
{
    VERIFY(m_pFirst->GetTotalCount() > 0);
    VERIFY(m_pSecond->GetTotalCount() > 0);
}

void JoinScalarIterator::Reset()
{
    m_pFirst->Reset();
    m_pSecond->Reset();
    m_pCurrent = m_pFirst.get();
}

unsigned JoinScalarIterator::GetTotalCount() const
{
    return m_pFirst->GetTotalCount() + m_pSecond->GetTotalCount();
}

bool JoinScalarIterator::Next()
{
    if (m_pCurrent->Next()) {
        return true;
    }
    if (m_pCurrent == m_pSecond.get()) {
        return false;
    }
    // The switch is itself the step: the second iterator already stands on its first value, and
    // calling its Next would skip that.
    m_pCurrent = m_pSecond.get();
    return m_pSecond->GetTotalCount() > 0;
}

double JoinScalarIterator::GetValue() const
{
    return m_pCurrent->GetValue();
}

}  // namespace PCC
