#pragma once

#include "API_String.h"
#include "GMP_RefCount.h"
#include "GMP_RefCountPtr.h"
#include "RCL_Double.h"
#include "WP_ElementIdentity.h"

namespace WP {

/// A line in a list to choose from, with its place in the cross section where there is one.
class ListItemC : public GMP::RefCountC, public ElementIdentityC {
public:
    /// Its index among what it was taken from: nodes, lines or additional lines.
    short GetItemId() const { return m_nItemId; }
    void SetItemId(short id) { m_nItemId = id; }
    const RCL::DoubleC& GetOffset() const { return m_offset; }
    void SetOffset(const RCL::DoubleC& offset) { m_offset = offset; }
    const RCL::DoubleC& GetHeight() const { return m_height; }
    void SetHeight(const RCL::DoubleC& height) { m_height = height; }
    const StringC& GetName() const { return m_strName; }
    void SetName(const StringC& name) { m_strName = name; }
    ElementIdentityC GetIdentity() const { return *this; }

private:
    short m_nItemId = -1;
    RCL::DoubleC m_offset = 0.0;
    RCL::DoubleC m_height = 0.0;
    StringC m_strName;
};

}  // namespace WP
