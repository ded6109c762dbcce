/*
 * Carries values between a GUI model and the generic result fields of a record in a job. Callers
 * first register items and values under keys; Write and Read then run through both lists, whatever
 * kind of record the fields are attached to. Load and Save use the record that LoadDbApplication
 * found last, so that call comes first, while SaveToApplication and SaveToPointResult get theirs
 * from the caller. Changes to a job run inside ODM::StoreWhole, and the two free functions create
 * records to save into.
 */
#include "GUIEx_GModelJvqPersistence.h"

#include "ABL_AppConfigModel.h"
#include "ABL_AppSystemInfo.h"
#include "ABL_ReportDbError.h"
#include "ABL_Version.h"
#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "GUI_GModel.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbError.h"
#include "ODM_DbGenericResultAccessor.h"
#include "ODM_StoreWhole.h"

namespace GUIEx {
namespace {

class GModelJvqPersistenceAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PersistenceAppResult"; }
};

class GModelJvqPersistencePointAccessor : public ODM::DbGenericResultAccessorC {
public:
    const char* GetAccessorName() const override { return "PersistencePointResult"; }
};

// The terminating null does not count: with the limit of 16, a key of 16 characters passes and one
// of 17 does not.
bool IsKeyShort(const char* key)
{
    return std::string_view(key).size() <= ODM::DbGenericResultAccessorC::MAX_KEY_NAME_SIZE;
}

/// False when the item is empty or of another type.
template <class ValueT>
bool ReadAs(const GUI::GModelC& model, int itemId, int unit, ODM::DbVariantC& out)
{
    ValueT value{};
    if (!model.GetItemVal(itemId, value)) {
        return false;
    }
    out = ODM::DbVariantC(value, unit);
    return true;
}

bool ReadItem(const GUI::GModelC& model, int itemId, int unit, ODM::DbVariantC& out)
{
    // The fold stops at the first type that the item accepts, and `out` is set only then. The
    // tuple pointer merely carries the list of types and is never dereferenced.
    const auto readAs = [&]<class... ValueT>(std::tuple<ValueT...>*) {
        return (ReadAs<ValueT>(model, itemId, unit, out) || ...);
    };
    return readAs(static_cast<std::tuple<bool, signed char, unsigned char, short, unsigned short, int, unsigned, float,
                                         double, StringC>*>(nullptr));
}

/// The item takes the value of its own type and refuses all others.
bool WriteItem(GUI::GModelC& model, int itemId, const ODM::DbVariantC& value)
{
    // The return type of each getter picks the overload of SetItemVal. An int item refuses the
    // first five, takes GetIntVal, and the rest is skipped. These are the ten types of ReadItem; a
    // type added to one list alone could be stored but not loaded, or the reverse.
    return model.SetItemVal(itemId, value.GetBooleanVal()) || model.SetItemVal(itemId, value.GetCharVal()) ||
           model.SetItemVal(itemId, value.GetUCharVal()) || model.SetItemVal(itemId, value.GetShortVal()) ||
           model.SetItemVal(itemId, value.GetUShortVal()) || model.SetItemVal(itemId, value.GetIntVal()) ||
           model.SetItemVal(itemId, value.GetUIntVal()) || model.SetItemVal(itemId, value.GetFloatVal()) ||
           model.SetItemVal(itemId, value.GetDoubleVal()) || model.SetItemVal(itemId, value.GetWStringVal());
}

}  // namespace

GModelJvqPersistence& GModelJvqPersistence::AddItem(int itemId, const char* key, int unit)
{
    // Only the item's number is kept here; its value is read from the model when saving.
    VERIFY(IsKeyShort(key));
    m_items.push_back({itemId, key, unit});
    return *this;
}

GModelJvqPersistence& GModelJvqPersistence::AddTextValue(const char* key, const StringC& text)
{
    VERIFY(IsKeyShort(key));
    m_values.push_back({key, ODM::DbVariantC(text)});
    return *this;
}

GModelJvqPersistence& GModelJvqPersistence::AddPointValue(const char* key, const ODM::DbTechnicalPointRefC& point)
{
    VERIFY(IsKeyShort(key));
    // A null point leaves no entry, so Write neither sets nor removes a field for this key.
    if (!point.IsNull()) {
        m_values.push_back({key, ODM::DbVariantC(point)});
    }
    return *this;
}

GModelJvqPersistence& GModelJvqPersistence::AddRealValue(const char* key, double value, int unit)
{
    VERIFY(IsKeyShort(key));
    m_values.push_back({key, ODM::DbVariantC(value, unit)});
    return *this;
}

// The record found by LoadDbApplication stays, so new items can be registered for it.
void GModelJvqPersistence::Clear()
{
    m_items.clear();
    m_values.clear();
}

// Finds the record only; Load then fills the model. Without a job the result is false and no error
// is reported.
bool GModelJvqPersistence::LoadDbApplication(int applicationId, const StringC& name)
{
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    try {
        m_refApp = job != nullptr ? ODM::DbApplicationC::Find(job, name, applicationId) : ODM::DbApplicationRefC();
    } catch (const ODM::DbErrorC& error) {
        // Drops a record from an earlier call, so that Load and Save cannot go on with it.
        m_refApp = {};
        ABL::ReportDbError(error);
    }
    return !m_refApp.IsNull();
}

bool GModelJvqPersistence::Load(GUI::GModelC* model)
{
    if (!VERIFY(model != nullptr) || !VERIFY(!m_refApp.IsNull())) {
        return false;
    }
    try {
        GModelJvqPersistenceAccessor fields;
        fields.Attach(*m_refApp);
        // Items are set one by one: after an error halfway, those before it already have their
        // loaded values.
        Read(*model, fields);
        return true;
    } catch (const ODM::DbErrorC& error) {
        ABL::ReportDbError(error);
        return false;
    }
}

bool GModelJvqPersistence::Save(GUI::GModelC* model)
{
    return SaveToApplication(model, m_refApp);
}

bool GModelJvqPersistence::SaveToApplication(GUI::GModelC* model, const ODM::DbApplicationRefC& application)
{
    if (!VERIFY(!application.IsNull()) || !VERIFY(model != nullptr) || !VERIFY(m_eKind != PK_PointResult)) {
        return false;
    }
    // Fields and time stamp are stored together or not at all.
    return ODM::StoreWhole(application.GetDatabase(), [&] {
        GModelJvqPersistenceAccessor fields;
        fields.Attach(*application);
        Write(*model, fields);
        application->SetTimeStamp(GMAT::Now());
    });
}

bool GModelJvqPersistence::SaveToPointResult(GUI::GModelC* model, const ODM::DbPointResultRefC& pointResult)
{
    if (!VERIFY(model != nullptr) || !VERIFY(!pointResult.IsNull())) {
        return false;
    }
    return ODM::StoreWhole(pointResult.GetDatabase(), [&] {
        GModelJvqPersistencePointAccessor fields;
        fields.Attach(*pointResult);
        Write(*model, fields);
        // A result without an application still gets its fields; there is just no record to mark
        // and date.
        if (const auto application = pointResult->GetApplication(); !application.IsNull()) {
            constexpr unsigned hasPointResults = 1;
            application->SetFlags(hasPointResults);
            application->SetTimeStamp(GMAT::Now());
        }
    });
}

void GModelJvqPersistence::Write(const GUI::GModelC& model, ODM::DbGenericResultAccessorC& fields) const
{
    ODM::DbVariantC value;
    for (const ItemT& item : m_items) {
        // When ReadItem fails, `value` still holds the item before, so it must not be written. The
        // field is removed instead, or the next Read would bring back what the user had cleared.
        if (ReadItem(model, item.m_iItemId, item.m_iUnit, value)) {
            fields.SetValue(item.m_strKey.c_str(), value);
        } else {
            fields.GetResult()->RemoveField(item.m_strKey.c_str());  // settings may have had a value
        }
    }
    for (const ValueT& named : m_values) {
        fields.SetValue(named.m_strKey.c_str(), named.m_value);
    }
}

void GModelJvqPersistence::Read(GUI::GModelC& model, const ODM::DbGenericResultAccessorC& fields)
{
    ODM::DbVariantC value;
    for (const ItemT& item : m_items) {
        if (fields.GetValue(item.m_strKey.c_str(), value)) {
            VERIFY(WriteItem(model, item.m_iItemId, value));
        }
    }
    // Loaded values replace the registered ones, which is why Read is not const: a Save after a
    // Load writes what was loaded. A key without a field keeps its registered value.
    for (ValueT& named : m_values) {
        fields.GetValue(named.m_strKey.c_str(), named.m_value);
    }
}

ODM::DbApplicationRefC CreateDbApplication(int applicationId, const StringC& name)
{
    VERIFY(name.GetLength() <= ODM::DbApplicationC::MAX_APPLICATION_ID_SIZE);
    ODM::DbDatabaseC* const job = ABL::GetMeasurementJob();
    ODM::DbApplicationRefC application;
    if (job == nullptr) {
        return application;
    }
    ABL::VersionC version;
    VERIFY(ABL::AppConfigModelC::ReadAppVersion(applicationId, version));
    constexpr int ownResults = 1;
    const bool isStored = ODM::StoreWhole(job, [&] {
        application = ODM::DbApplicationC::Create(job, name, ownResults, applicationId);
        application->SetVersion(version.GetNumber());
    });
    // `application` is assigned inside the block and may be set although storing failed, so the
    // caller gets a null reference then.
    return isStored ? application : ODM::DbApplicationRefC();
}

ODM::DbPointResultRefC CreatePointResult(const char* role, const ODM::DbTechnicalPointRefC& point,
                                         const ODM::DbApplicationRefC& application)
{
    VERIFY(std::string_view(role).size() <= ODM::DbPointResultC::MAX_ROLE_ID_SIZE);
    ODM::DbPointResultRefC result;
    // One of the two must exist, since the job to write to is taken from the point or else from
    // the application.
    if (point.IsNull() && application.IsNull()) {
        return result;
    }
    const bool isStored = ODM::StoreWhole(point.IsNull() ? application.GetDatabase() : point.GetDatabase(), [&] {
        // The given application wins over the point's own. Without one, the check above guarantees
        // a point to ask.
        const auto owner = application.IsNull() ? point->GetApplication() : application;
        if (owner.IsNull()) {
            // A point that belongs to no application ends here, and the caller gets null.
            return false;
        }
        result = ODM::DbPointResultC::Create(owner.GetDatabase(), role, *owner, point);
        return true;
    });
    return isStored ? result : ODM::DbPointResultRefC();
}

}  // namespace GUIEx
