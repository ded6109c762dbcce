#pragma once

#include "ODM_DbApplication.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPoint.h"
#include "ODM_DbVariant.h"

#include <string>
#include <vector>

namespace GUI {
class GModelC;
}
namespace ODM {
class DbGenericResultAccessorC;
}

namespace GUIEx {

/// Stores items of a model and further values as one result in the job. Keys have up to 16 characters, units are those
/// of ODM::DbVariantC; an empty item and a null point write nothing.
class GModelJvqPersistence {
public:
    enum KindT {
        PK_Settings = 1,           ///< of an application record, always the same ones
        PK_ApplicationResult = 2,  ///< of a new application record
        PK_PointResult = 3,
    };

    explicit GModelJvqPersistence(KindT kind) : m_eKind(kind) {}

    GModelJvqPersistence& AddItem(int itemId, const char* key, int unit = ODM::DbVariantC::VU_None);
    GModelJvqPersistence& AddTextValue(const char* key, const StringC& text);
    GModelJvqPersistence& AddPointValue(const char* key, const ODM::DbTechnicalPointRefC& point);
    GModelJvqPersistence& AddRealValue(const char* key, double value, int unit = ODM::DbVariantC::VU_Length);
    void Clear();  ///< items and values

    /// The settings record of this name in the measurement job; false when there is none.
    bool LoadDbApplication(int applicationId, const StringC& name);
    /// Items that were not stored keep their value.
    bool Load(GUI::GModelC* model);
    bool Save(GUI::GModelC* model);

    // False: nothing was stored, and the user knows.
    bool SaveToApplication(GUI::GModelC* model, const ODM::DbApplicationRefC& application);
    bool SaveToPointResult(GUI::GModelC* model, const ODM::DbPointResultRefC& pointResult);

private:
    struct ItemT {
        int m_iItemId;
        std::string m_strKey;
        int m_iUnit;
    };
    struct ValueT {
        std::string m_strKey;
        ODM::DbVariantC m_value;
    };

    void Write(const GUI::GModelC& model, ODM::DbGenericResultAccessorC& fields) const;
    void Read(GUI::GModelC& model, const ODM::DbGenericResultAccessorC& fields);

    KindT m_eKind;
    std::vector<ItemT> m_items;
    std::vector<ValueT> m_values;
    ODM::DbApplicationRefC m_refApp;
};

/// Always a new record in the measurement job, with the application's version; null when that fails.
ODM::DbApplicationRefC CreateDbApplication(int applicationId, const StringC& name);
/// Under the given application, else the point's own; null when there is neither.
ODM::DbPointResultRefC CreatePointResult(const char* role, const ODM::DbTechnicalPointRefC& point,
                                         const ODM::DbApplicationRefC& application);

}  // namespace GUIEx
