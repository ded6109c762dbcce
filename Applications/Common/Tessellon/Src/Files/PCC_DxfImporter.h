#pragma once

#include "PCC_DxfFileProcessor.h"

namespace PCC {

class Surface;

/// Reads the points of a drawing into a surface, which is meshed afterwards. One importer for one file.
class DxfImporter : public DxfFileProcessor {
public:
    /// An ImportResultT; trouble with the file is an IO::IOException.
    int Import(ProgressI* progress);

    bool BeginEntity(const DXF::ParserDataC& data) override;
    void ProcessPoint(const DXF::PointC& point) override;

    /// DXF::CE_3DFACE for the corners of all faces, DXF::CE_POINT for the points that stand outside of blocks.
    int m_EntityType = 0;
    Surface* m_Surface = nullptr;

protected:
    void AddFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3, const DXF::PointC* c4) override;
};

}  // namespace PCC
