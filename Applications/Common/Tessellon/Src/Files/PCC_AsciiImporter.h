#pragma once

#include "IO_StreamReader.h"
#include "PCC_AsciiLineProcessor.h"

#include <memory>

namespace PCC {

class ProgressI;
class Surface;

/// Reads a point file into a surface, which is meshed afterwards. One importer for one file.
class AsciiImporter {
public:
    virtual ~AsciiImporter() = default;

    void SetFileType(int fileType);  ///< RS_FromPts, RS_FromPtsXY or RS_FromPtsYX
    virtual void SetSurface(Surface* surface) { m_Surface = surface; }
    /// An ImportResultT. Lines without a point are passed over; trouble with the file is an IO::IOException.
    virtual int Import(ProgressI* progress);

    IO::StreamReaderC m_Reader;
    double m_Scale = 1.0;  ///< from the file's unit to metres

private:
    Surface* m_Surface = nullptr;
    std::unique_ptr<AsciiLineProcessor> m_LineProcessor;
};

}  // namespace PCC
