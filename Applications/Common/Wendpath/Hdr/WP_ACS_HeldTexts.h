#pragma once

#include "ODM_DbGenericResultAccessor.h"

#include <map>

namespace WP::ACS {

/// Texts that getters have handed out: each stays valid until its field is read again.
class HeldTextsC {
public:
    explicit HeldTextsC(const ODM::DbGenericResultAccessorC& record) : m_record(record) {}

    const wchar_t* Get(const char* key) const { return Read(key).GetWStringVal(); }
    const char* GetNarrow(const char* key) const { return Read(key).GetStringVal(); }

private:
    const ODM::DbVariantC& Read(const char* key) const
    {
        ODM::DbVariantC& value = m_held[key];
        value = ODM::DbVariantC(L"");
        m_record.GetValue(key, value);
        return value;
    }

    const ODM::DbGenericResultAccessorC& m_record;
    mutable std::map<std::string, ODM::DbVariantC> m_held;
};

}  // namespace WP::ACS
