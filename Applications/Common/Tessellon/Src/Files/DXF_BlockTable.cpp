/*
 * Records where the content of blocks starts in a file and keeps a stack of the insertions being
 * read. MarkPosition notes the place, AddBlock stores it under a name, Enter jumps there and Leave
 * returns. The reader has to be set before a block is entered.
 */
#include "DXF_BlockTable.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "IO_StreamReader.h"

#include <algorithm>
#include <ranges>

namespace DXF {

// Starting from an empty table also drops open insertions and the old mark, which mean nothing in
// another file.
void BlockTableC::SetReader(IO::StreamReaderC* reader)
{
    *this = BlockTableC();
    m_Reader = reader;
}

void BlockTableC::MarkPosition()
{
    if (m_Reader != nullptr) {
        m_nPosition = m_Reader->Tell();
    }
}

void BlockTableC::AddBlock(const std::string& name, const GMP::Point3DC& basePoint)
{
    if (name.empty()) {
        return;  // an INSERT that lacks everything, the place to return to as well, would find it
    }
    // A missing coordinate is NaN and would spoil the points transformed with it; (NaN, 5, NaN)
    // becomes (0, 5, 0).
    const auto zeroIfMissing = [](double value) { return GMP::IsNAN(value) ? 0.0 : value; };
    m_Blocks.push_back({m_nPosition, name,
                        GMP::Point3DC(zeroIfMissing(basePoint.GetX()), zeroIfMissing(basePoint.GetY()),
                                      zeroIfMissing(basePoint.GetZ()))});
}

bool BlockTableC::Enter(const InsertC& insert)
{
    constexpr std::size_t deepest = 32;

    const auto itr = std::ranges::find(m_Blocks, insert.m_szName, &BlockT::m_Name);
    if (!VERIFY(itr != m_Blocks.end())) {
        return false;
    }
    // The open insertions reveal a block that contains itself, directly or through others, as in
    // A, B, A.
    const bool isInside = std::ranges::any_of(
        m_insertions, [&](const InsertionT& outer) { return outer.m_insert.m_szName == insert.m_szName; });
    if (isInside || m_insertions.size() >= deepest) {
        API::Log("PCC_Tessellon", 4, "DXF: block %s inserts itself or lies too deep; left out",
                 insert.m_szName.c_str());
        return false;
    }
    // Leave returns to the last mark, so the position after the INSERT must be marked before this
    // call.
    m_insertions.push_back({insert, m_nPosition});
    m_insertions.back().m_insert.m_BasePoint = itr->m_basePoint;
    m_Reader->Seek(itr->m_nPos);
    return true;
}

void BlockTableC::Leave()
{
    if (!m_insertions.empty()) {
        m_Reader->Seek(m_insertions.back().m_nReturnPos);
        m_insertions.pop_back();
    }
}

void BlockTableC::Transform(GMP::Point3DC& point) const
{
    // Innermost first, since each step leads to the coordinates of the block around it and the
    // last one to the drawing.
    for (const InsertionT& insertion : std::views::reverse(m_insertions)) {
        insertion.m_insert.Transform(point);
    }
}

}  // namespace DXF
