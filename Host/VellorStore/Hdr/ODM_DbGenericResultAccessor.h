#pragma once

#include "API_Base.h"
#include "API_Export.h"
#include "ODM_DbGenericResult.h"

#include <memory>
#include <string>

namespace ODM {

class DbObjectC;

/// Typed access to the fields of one record; applications derive from it, mostly on the stack. Copies share the fields.
class VELLOR_EXPORT DbGenericResultAccessorC : public API::BaseC {
public:
    static constexpr int MAX_KEY_NAME_SIZE = 16;

    /// Without fields it has some of its own, to be handed over with SetGenericResult(*accessor.GetResult()).
    DbGenericResultAccessorC(DbGenericResultC* fields = nullptr);
    ~DbGenericResultAccessorC() override;

    /// True when there is no field yet; accessors whose defaults are real ones then call their InitDefaults.
    bool Attach(DbGenericResultC* fields);
    bool Attach(const DbObjectC& record);

    bool GetValue(const char* key, DbVariantC& value) const;
    void SetValue(const char* key, const DbVariantC& value);
    DbGenericResultC* GetResult() const { return m_pResult.get(); }

    /// Name of the running operation, logged only with an error.
    void Trace(const char* text);

    /// Asked at the first write of a record.
    virtual const char* GetAccessorName() const { return ""; }
    /// Never called by the host: most hold sample values.
    virtual void InitDefaults() {}

private:
    std::shared_ptr<DbGenericResultC> m_pResult;
};

}  // namespace ODM
