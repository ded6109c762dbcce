#pragma once

#include "API_Assert.h"
#include "IO_File.h"
#include "PCC_AppModel.h"

namespace PCC {

/// The name of a temporary drawing. The file goes with it, however the work on it ends: measured points need the room.
class TempDxfFile {
public:
    TempDxfFile() { AppModel::MakeTempDxfFileName(m_path); }
    ~TempDxfFile() { VERIFY(IO::File::Delete(m_path)); }
    TempDxfFile(const TempDxfFile&) = delete;
    TempDxfFile& operator=(const TempDxfFile&) = delete;

    const StringC& GetPath() const { return m_path; }

private:
    StringC m_path;
};

}  // namespace PCC
