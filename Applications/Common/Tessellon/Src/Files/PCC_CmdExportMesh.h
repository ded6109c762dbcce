#pragma once

#include "API_String.h"
#include "UTL_Command.h"

namespace PCC {

class Surface;

/// Writes the triangles of a surface as a DXF file.
class CmdExportMesh : public UTL::CommandI {
public:
    bool Execute() override;
    /// What the user should know after a failure; may be empty.
    const StringC& GetErrorText() const { return m_ErrorText; }

    StringC m_FilePath;
    Surface* m_Surface = nullptr;  ///< null: the present surface of the host

private:
    StringC m_ErrorText;
};

}  // namespace PCC
