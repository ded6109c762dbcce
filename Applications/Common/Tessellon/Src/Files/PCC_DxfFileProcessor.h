#pragma once

#include "API_String.h"
#include "DXF_DxfProcessor.h"
#include "IO_StreamReader.h"

namespace PCC {

class ProgressI;

/// Reads the faces of a drawing file: 3DFACE entities and polyface meshes, also inside blocks.
class DxfFileProcessor : public DXF::DxfProcessorI {
public:
    void SetFile(const StringC& path);

    bool BeginEntity(const DXF::ParserDataC& data) override;
    bool Process3DFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3,
                       const DXF::PointC& c4) override;

    IO::StreamReaderC m_Reader;
    double m_UnitFactor = 1.0;  ///< from the file's unit to metres
    bool m_bWhole = false;      ///< the last file had an end

protected:
    static bool IsComplete(const DXF::PointC& point);

    /// False when the user cancelled. Reading takes this share of the progress.
    bool ReadFile(ProgressI* progress, double share);
    /// A triangle, or with a fourth corner a quadrilateral. All coordinates are numbers.
    virtual void AddFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3,
                         const DXF::PointC* c4) = 0;

private:
    /// Where the last block was inserted: what is read at or before it is read once more.
    long m_ResumePos = 0;
};

}  // namespace PCC
