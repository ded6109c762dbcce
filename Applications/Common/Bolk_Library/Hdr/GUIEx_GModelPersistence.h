#pragma once

#include <initializer_list>
#include <memory>
#include <vector>

namespace CPI {
class ArchiveC;
}
namespace GUI {
class GModelC;
}

namespace GUIEx {

/// Stores chosen items of a model in a configuration archive: a version, then the values in the order of the list. An
/// empty item comes back empty. Made on the stack for one Load or Save.
class GModelPersistence {
public:
    enum ArchiveKindT { AK_ConfigSet = 1, AK_System = 2, AK_Temporary = 3 };

    GModelPersistence() = default;  ///< for ReadItems and WriteItems only
    GModelPersistence(int applicationId, int archiveId, int archiveKind)
        : m_iArchiveId(archiveId), m_AppId(applicationId), m_iArchiveKind(archiveKind)
    {
    }

    void AddItems(std::initializer_list<int> ids) { m_items.insert(m_items.end(), ids); }

    /// Another version than the stored one changes nothing.
    bool Load(GUI::GModelC* model, int version);
    bool Save(GUI::GModelC* model, int version);
    /// Items that the archive lacks, as they came later, keep the model's values. So do all from one on whose value
    /// cannot be read, and the result is false.
    bool ReadItems(GUI::GModelC* model, CPI::ArchiveC* archive);
    bool WriteItems(CPI::ArchiveC* archive, GUI::GModelC* model);

    std::vector<int> m_items;  ///< model item ids in the order of storing

private:
    std::unique_ptr<CPI::ArchiveC> CreateArchive() const;

    int m_iArchiveId = 0;
    int m_AppId = 0;
    int m_iArchiveKind = 0;
};

}  // namespace GUIEx
