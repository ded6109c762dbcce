#pragma once

#include "API_Base.h"
#include "API_Export.h"
#include "ODM_DbGenericResult.h"

#include <memory>
#include <string>

namespace ODM {

class DbErrorC;
class DbObjectC;
class DbTechnicalPointRefC;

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

protected:
    /// What was not set reads as undefined, 0 or empty.
    double GetRealValue(const char* key) const;
    int GetIntegerValue(const char* key) const { return GetStored(key).GetIntVal(); }
    StringC GetTextValue(const char* key) const { return GetStored(key).GetWStringVal(); }
    DbTechnicalPointRefC GetPointValue(const char* key) const;

private:
    DbVariantC GetStored(const char* key) const;
    void LogError(const char* key, const DbErrorC& error) const;

    std::shared_ptr<DbGenericResultC> m_pResult;
    std::string m_strOperation;
    bool m_bNamed = false;  ///< the fields have a type name, or need none
};

}  // namespace ODM
