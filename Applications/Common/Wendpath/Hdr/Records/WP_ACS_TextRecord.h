#pragma once

#include "ODM_DbGenericResultAccessor.h"

#include <map>

namespace WP::ACS {

/// A record whose getters hand out texts: each stays valid until its field is read again.
template <class RecordT>
class TextRecordC : public RecordT {
protected:
    using RecordT::RecordT;

    const wchar_t* ReadText(const char* key) const { return Hold(key).GetWStringVal(); }
    const char* ReadNarrowText(const char* key) const { return Hold(key).GetStringVal(); }
    /// 0 when it was never written.
    double ReadNumber(const char* key) const
    {
        ODM::DbVariantC value(0.0);
        this->GetValue(key, value);
        return value.GetDoubleVal();
    }

private:
    const ODM::DbVariantC& Hold(const char* key) const
    {
        ODM::DbVariantC& value = m_held[key];
        value = ODM::DbVariantC(L"");
        this->GetValue(key, value);
        return value;
    }

    mutable std::map<std::string, ODM::DbVariantC> m_held;
};

}  // namespace WP::ACS
