#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "RCL_Stringline.h"

#include <unordered_map>
#include <vector>

namespace RCL {

/// A design layer: lines in a fixed order and a centreline. Copies share the lines.
class VELLOR_EXPORT LayerC : public GMP::RefCountC {
public:
    /// Of the layer's record in the job.
    unsigned GetUniqueId() const { return m_uId; }
    void SetUniqueId(unsigned id) { m_uId = id; }
    StringC GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }

    /// With true excluded lines count, too.
    unsigned GetStringlineCount(bool all = true) const;
    // Null when absent.
    GMP::RefCountPtrC<StringlineC> GetStringline(unsigned index) const;
    GMP::RefCountPtrC<StringlineC> GetStringlineById(unsigned uniqueId) const;
    /// False for null or an id that is there already.
    bool AddStringline(const GMP::RefCountPtrC<StringlineC>& line);

    unsigned GetCentrelineId() const { return m_uCentrelineId; }  ///< 0 is none
    /// False for a line that the layer doesn't hold. In memory only.
    bool SetCentrelineId(unsigned uniqueId);
    virtual GMP::RefCountPtrC<StringlineC> GetCentreline() const;

private:
    unsigned m_uId = 0;
    StringC m_strName;
    std::vector<GMP::RefCountPtrC<StringlineC>> m_lines;
    std::unordered_map<unsigned, unsigned> m_indexes;  ///< by id, asked for with each node of each cut
    unsigned m_uCentrelineId = 0;
};

}  // namespace RCL
