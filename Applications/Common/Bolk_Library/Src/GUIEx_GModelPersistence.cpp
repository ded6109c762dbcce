#include "GUIEx_GModelPersistence.h"

#include "API_Assert.h"
#include "CPI_Archive.h"
#include "CPI_ConfigSetArchive.h"
#include "GUI_GModel.h"

namespace GUIEx {
namespace {

/// Calls `use` with an empty value of the item's type; false for a type that is not stored.
template <class UseT>
bool WithValueOf(API::ValueTypeT type, UseT&& use)
{
    switch (type) {
        case API::VT_Char:
            use(char());
            return true;
        case API::VT_UChar:
            use(static_cast<unsigned char>(0));
            return true;
        case API::VT_Short:
            use(short());
            return true;
        case API::VT_UShort:
            use(static_cast<unsigned short>(0));
            return true;
        case API::VT_Long:
            use(0);
            return true;
        case API::VT_ULong:
            use(0U);
            return true;
        case API::VT_Float:
            use(0.0F);
            return true;
        case API::VT_Real:
            use(0.0);
            return true;
        case API::VT_WString:
        case API::VT_String:
            use(StringC());
            return true;
        case API::VT_Boolean:
            use(false);
            return true;
        default:
            return false;
    }
}

/// Stands for an empty item: an archive tells types apart, and no item of this type is stored as the other one.
template <class ValueT>
using EmptyMarkT = std::conditional_t<std::is_same_v<ValueT, StringC>, bool, StringC>;

}  // namespace

std::unique_ptr<CPI::ArchiveC> GModelPersistence::CreateArchive() const
{
    if (!VERIFY(m_AppId != 0)) {
        return nullptr;
    }
    switch (m_iArchiveKind) {
        case AK_ConfigSet:
            return std::make_unique<CPI::ConfigSetArchiveC>(m_AppId, m_iArchiveId);
        case AK_System:
            return std::make_unique<CPI::SystemArchiveC>(m_AppId, m_iArchiveId);
        case AK_Temporary:
            return std::make_unique<CPI::TemporaryArchiveC>(m_AppId, m_iArchiveId);
        default:
            VERIFY(!"archive kind");
            return nullptr;
    }
}

bool GModelPersistence::Load(GUI::GModelC* model, int version)
{
    const auto archive = CreateArchive();
    unsigned stored = 0;
    return archive != nullptr && archive->Load() && archive->GetVersionNumber(&stored) &&
           stored == static_cast<unsigned>(version) && ReadItems(model, archive.get());
}

bool GModelPersistence::Save(GUI::GModelC* model, int version)
{
    const auto archive = CreateArchive();
    return archive != nullptr && archive->SetVersionNumber(static_cast<unsigned>(version)) &&
           WriteItems(archive.get(), model) && archive->Store();
}

bool GModelPersistence::ReadItems(GUI::GModelC* model, CPI::ArchiveC* archive)
{
    if (!VERIFY(model != nullptr) || !VERIFY(archive != nullptr)) {
        return false;
    }
    for (const int id : m_items) {
        if (archive->IsAtEnd()) {
            break;
        }
        API::ValueTypeT type = API::VT_None;
        if (!VERIFY(model->GetItemType(id, type))) {
            return false;
        }
        bool isRead = true;
        VERIFY(WithValueOf(type, [&](auto value) {
            EmptyMarkT<decltype(value)> mark{};
            if (archive->Read(value)) {
                VERIFY(model->SetItemVal(id, value));
            } else if (archive->Read(mark)) {
                model->SetItemEmpty(id);
            } else {
                isRead = false;
            }
        }));
        // The next item would get the value of this one.
        if (!VERIFY(isRead)) {
            return false;
        }
    }
    return true;
}

bool GModelPersistence::WriteItems(CPI::ArchiveC* archive, GUI::GModelC* model)
{
    if (!VERIFY(model != nullptr) || !VERIFY(archive != nullptr)) {
        return false;
    }
    for (const int id : m_items) {
        API::ValueTypeT type = API::VT_None;
        if (!VERIFY(model->GetItemType(id, type))) {
            return false;
        }
        VERIFY(WithValueOf(type, [&](auto value) {
            if (model->GetItemVal(id, value)) {
                archive->Write(value);
            } else {
                archive->Write(EmptyMarkT<decltype(value)>{});
            }
        }));
    }
    return true;
}

}  // namespace GUIEx
