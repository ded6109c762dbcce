#pragma once

#include "GMP_RefCount.h"
#include "RCL_Double.h"

namespace RCL {

/// One run of chainages. Scope 0 begins at the line's start, every other one with an equation: where the chainage
/// "back" is reached, "ahead" goes on.
class ScopeC : public GMP::RefCountC {
public:
    ScopeC() = default;
    ScopeC(unsigned short id, const DoubleC& begin, const DoubleC& end, const DoubleC& ahead, const DoubleC& back)
        : m_uId(id), m_begin(begin), m_end(end), m_equationAhead(ahead), m_equationBack(back)
    {
    }

    unsigned short GetId() const { return m_uId; }
    DoubleC GetBegin() const { return m_begin; }
    DoubleC GetEnd() const { return m_end; }
    DoubleC GetEquationAhead() const { return m_equationAhead; }
    DoubleC GetEquationBack() const { return m_equationBack; }

private:
    unsigned short m_uId = 0;
    DoubleC m_begin;
    DoubleC m_end;
    DoubleC m_equationAhead;
    DoubleC m_equationBack;
};

}  // namespace RCL
