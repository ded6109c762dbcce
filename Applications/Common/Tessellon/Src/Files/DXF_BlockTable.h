#pragma once

#include "DXF_DxfEntities.h"

#include <string>
#include <vector>

namespace IO {
class StreamReaderC;
}

namespace DXF {

/// Where the blocks of a drawing stand in its file, and the way into them and back. Blocks may insert others.
class BlockTableC {
public:
    /// Forgets all blocks.
    void SetReader(IO::StreamReaderC* reader);
    bool HasReader() const { return m_Reader != nullptr; }

    /// After each group of a BLOCK or INSERT: its content, or what comes after it, begins here at the earliest.
    void MarkPosition();
    void AddBlock(const std::string& name, const GMP::Point3DC& basePoint);

    /// Moves the reader to the content of the named block. False, and nothing is moved, when there is no such block or
    /// when it would never end.
    bool Enter(const InsertC& insert);
    bool IsInside() const { return !m_insertions.empty(); }
    /// Back to where the block was inserted.
    void Leave();
    /// From the block that is being read to the drawing.
    void Transform(GMP::Point3DC& point) const;

private:
    struct BlockT {
        long m_nPos;
        std::string m_Name;
        GMP::Point3DC m_basePoint;
    };
    struct InsertionT {
        InsertC m_insert;
        long m_nReturnPos;
    };

    std::vector<BlockT> m_Blocks;
    std::vector<InsertionT> m_insertions;  ///< the innermost last
    long m_nPosition = 0;
    IO::StreamReaderC* m_Reader = nullptr;
};

}  // namespace DXF
