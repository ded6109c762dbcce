#pragma once

#include "API_Export.h"
#include "API_String.h"
#include "GMP_GeometryRecord.h"

#include <cstdio>

namespace GMP {

class GeometryBaseC;

/// File of typed records in their order.
class VELLOR_EXPORT GeometryFileC {
public:
    GeometryFileC() = default;
    ~GeometryFileC() { Close(); }
    GeometryFileC(const GeometryFileC&) = delete;
    GeometryFileC& operator=(const GeometryFileC&) = delete;

    bool Open(const StringC& path);  ///< creates a missing file
    bool IsOpen() const { return m_pFile != nullptr; }
    void Close();
    /// Empties the file, also after Close; it then is no valid store.
    bool Clear();
    /// Ready for writing.
    bool Prepare();

    bool AddRecord(int kind, const void* data, unsigned length);
    /// The caller's own fields stand behind the geometry.
    bool AddRecord(int kind, const GeometryBaseC& geometry, const void* fields, unsigned length);

    /// Back to the start, after Close too; false when there is no record or the file is damaged.
    bool OpenRecords();
    bool GetNextRecord(GeometryRecordC& record);  ///< false at the end

private:
    StringC m_strPath;
    FILE* m_pFile = nullptr;
    long m_iNext = 0;
};

}  // namespace GMP
