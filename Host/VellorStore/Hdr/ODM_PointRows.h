#pragma once

#include "API_Export.h"

#include <string>
#include <vector>

namespace ODM {

/// Record ids in the order of a list. Those of points that were stored one after the other are equally far apart, so
/// even a list of millions takes little room.
class VELLOR_EXPORT PointRowsC {
public:
    PointRowsC() = default;
    PointRowsC(int count, const std::string& bytes);  ///< as they were packed

    int GetCount() const { return m_iCount; }
    unsigned operator[](int row) const;
    int Find(unsigned id) const;  ///< its row; -1 for one that isn't listed
    std::string Pack() const;

    void Append(unsigned id);
    void Append(const PointRowsC& rows);
    void Erase(int row);
    void Reverse();

private:
    /// Goes on to the row where the next one begins.
    struct RunT {
        int m_iRow;
        unsigned m_uId;  ///< of the first row
        int m_iStep;

        unsigned GetId(int row) const { return m_uId + static_cast<unsigned>((row - m_iRow) * m_iStep); }
    };
    using RunsT = std::vector<RunT>;

    int GetEnd(RunsT::const_iterator run) const;
    RunsT::iterator Split(int row);
    void Move(RunsT::iterator first, int rows);

    RunsT m_runs;
    int m_iCount = 0;
};

}  // namespace ODM
