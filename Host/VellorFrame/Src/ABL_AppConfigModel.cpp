/*
 * Holds the settings of an application while they are edited and can write them into a job as a
 * result. Store walks through the item ids, lets ReadItem turn each value into a variant by its
 * type and saves them as generic fields of a point result. The class also selects the
 * configuration set and tells observers about it through one subject for the whole process.
 */
#include "ABL_AppConfigModel.h"

#include "ABL_AppConfigBase.h"
#include "CPI_ConfigSetArchive.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbPointResult.h"
#include "ODM_StoreWhole.h"

namespace ABL {
namespace {

template <class T>
ODM::DbVariantC ReadItem(const GUI::GModelC& model, int id)
{
    T value{};
    // An item without a value gives an empty variant, not the 0 that value starts with.
    return model.GetItemVal(id, value) ? ODM::DbVariantC(value) : ODM::DbVariantC();
}

// Strings need their own version, because the variant is made from the characters and not from the
// StringC.
template <>
ODM::DbVariantC ReadItem<StringC>(const GUI::GModelC& model, int id)
{
    StringC value;
    return model.GetItemVal(id, value) ? ODM::DbVariantC(value.c_str()) : ODM::DbVariantC();
}

ODM::DbVariantC ReadItem(const GUI::GModelC& model, int id, API::ValueTypeT type)
{
    switch (type) {
        case API::VT_Char:
            return ReadItem<signed char>(model, id);
        case API::VT_UChar:
            return ReadItem<unsigned char>(model, id);
        case API::VT_Short:
            return ReadItem<short>(model, id);
        case API::VT_UShort:
            return ReadItem<unsigned short>(model, id);
        case API::VT_Long:
            return ReadItem<int>(model, id);
        case API::VT_ULong:
            return ReadItem<unsigned>(model, id);
        case API::VT_Float:
            return ReadItem<float>(model, id);
        case API::VT_Real:
            return ReadItem<double>(model, id);
        case API::VT_Boolean:
            return ReadItem<bool>(model, id);
        case API::VT_WString:
        case API::VT_String:
            return ReadItem<StringC>(model, id);
        default:
            return ODM::DbVariantC();
    }
}

}  // namespace

AppConfigModelC::AppConfigModelC(AppConfigBaseC* settings) : m_pSettings(settings)
{
    // The model holds a counted reference for as long as it lives, and the destructor gives it
    // back. Settings may be null; the controller then uses its archive hooks.
    if (settings != nullptr) {
        settings->IncrementRefCount();
    }
}

AppConfigModelC::~AppConfigModelC()
{
    if (m_pSettings != nullptr) {
        m_pSettings->DecrementRefCount();
    }
}

void AppConfigModelC::SetDisplayMaskName(const StringC& name)
{
    constexpr int longestName = 17;
    // Longer names are cut without notice: of 20 characters the first 17 stay.
    m_strDisplayMaskName = name.Left(longestName);
}

void AppConfigModelC::ResetLog()
{
    m_bLogOn = false;
    m_strLogFile = StringC();
    m_strLogFormat = StringC();
}

bool AppConfigModelC::Store(ODM::DbDatabaseC* job, const ODM::DbApplicationRefC& application) const
{
    if (job == nullptr || application.IsNull()) {
        return false;
    }
    ODM::DbGenericResultC fields;
    for (const int id : GetItemIds()) {
        // The type starts as VT_None, so an id for which GetItemType sets nothing is left out.
        API::ValueTypeT type = API::VT_None;
        GetItemType(id, type);
        if (type != API::VT_None) {
            // The field name is the id after an underscore: item 51 becomes _51. A type that
            // ReadItem does not handle still gets its field, with an empty variant.
            fields.SetField(("_" + std::to_string(id)).c_str(), ReadItem(*this, id, type));
        }
    }

    return ODM::StoreWhole(job, [&] {
        const auto result = ODM::DbPointResultC::Create(job, "Settings", *application, ODM::DbTechnicalPointC());
        result->SetGenericResult(fields);
    });
}

bool AppConfigModelC::ReadAppVersion(int applicationId, VersionC& version)
{
    return GetInstalledVersion(applicationId, version);
}

bool AppConfigModelC::SelectConfigSet(const StringC& name)
{
    constexpr int anotherSet = 0xFFFE;

    if (!CPI::ConfigSetArchiveC::SelectSet(name)) {
        return false;
    }
    // Observers hear of it after the selection has succeeded, so what they load then comes from
    // the new set.
    GetConfigSetSubject()->Notify(0, anotherSet);
    return true;
}

OBS::SubjectC* AppConfigModelC::GetConfigSetSubject()
{
    static auto* subject = new OBS::SubjectC;  // outlives the plug-ins
    return subject;
}

}  // namespace ABL
