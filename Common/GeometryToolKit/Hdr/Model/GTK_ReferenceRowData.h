#pragma once

#include "GTK_RowData.h"
#include "ODM_DbFeature.h"

namespace GTK {

/// A line or area of a job; the row for none has a name only.
class GtkReferenceRowDataC : public RowDataC {
public:
    StringC m_strName;
    StringC m_strType;        ///< written when the row is first shown
    StringC m_strUniqueKey;   ///< id and job
    StringC m_strJobName;     ///< in lists of several jobs
    int m_nGeometryType = 0;  ///< TYPE_ReferenceT
    ODM::DbFeatureRefC m_oFeatureRef;
    ODM::DbDatabaseC* m_database = nullptr;
};

}  // namespace GTK
