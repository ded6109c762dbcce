/*
 * Reads a drawing as pairs of group code and value and feeds them to the parser, which calls back
 * into this object. BeginEntity chooses the entities, and Process3DFace passes usable faces on to
 * AddFace of the derived class. SetFile must come before ReadFile. The reader is shared with the
 * parser, so its position can jump back while blocks are inserted.
 */
#include "PCC_DxfFileProcessor.h"

#include "DXF_DxfParser.h"
#include "DXF_Number.h"
#include "PCC_LineStart.h"
#include "PCC_Progress.h"
#include "PCC_ProgressCounter.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace PCC {
namespace {

constexpr unsigned LINE_SIZE = 2051;  ///< the longest text of a drawing, its end and a spare

}  // namespace

void DxfFileProcessor::SetFile(const StringC& path)
{
    m_Reader.SetPath(path);
    // Has to be the size that ReadFile gives to ReadLineStart, which recognises a cut line by it.
    m_Reader.SetBufferSize(LINE_SIZE);
}

bool DxfFileProcessor::BeginEntity(const DXF::ParserDataC& data)
{
    switch (data.m_nEntity) {
        case DXF::CE_INSERT:
            // The maximum matters for nested blocks: with an INSERT at 9000, another one met at
            // 2500 while its block is read again must not lower the mark.
            m_ResumePos = std::max(m_ResumePos, m_Reader.Tell());
            return true;
        case DXF::CE_VERTEX:
        case DXF::CE_POLYLINE:
        case DXF::CE_3DFACE:
        case DXF::CE_BLOCK:
        case DXF::CE_SEQEND:
            return true;
        default:
            return false;
    }
}

bool DxfFileProcessor::IsComplete(const DXF::PointC& point)
{
    return std::isfinite(point.GetX()) && std::isfinite(point.GetY()) && std::isfinite(point.GetZ());
}

bool DxfFileProcessor::Process3DFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3,
                                     const DXF::PointC& c4)
{
    if (IsComplete(c1) && IsComplete(c2) && IsComplete(c3)) {
        // A fourth corner equal to the third or the first would only add a triangle without area.
        const bool isTriangle = !IsComplete(c4) || c4 == c3 || c4 == c1;
        AddFace(c1, c2, c3, isTriangle ? nullptr : &c4);
    }
    return true;
}

bool DxfFileProcessor::ReadFile(ProgressI* progress, double share)
{
    constexpr unsigned pairsBetweenReports = 512;

    DXF::DxfParserC parser(*this);
    parser.m_Scale = m_UnitFactor;
    parser.SetReader(&m_Reader);
    m_Reader.Open(IO::StreamReaderC::SR_Text);
    ProgressCounter counter(progress);
    // A file of 1000 bytes with a share of 0.5 gives a total of 2000, so the bar stands at half
    // when reading ends.
    counter.Init(static_cast<unsigned long long>(m_Reader.GetFileSize() / share));
    m_ResumePos = 0;
    m_bWhole = false;

    bool isCancelled = false;
    unsigned pairCount = 0;
    std::string longValue;
    while (const char* const codeLine = isCancelled ? nullptr : m_Reader.ReadLine()) {
        const int code = DXF::ToInteger(codeLine);
        // Codes and values alternate, so a long text handed out in pieces would shift every pair
        // behind it.
        const char* const value = ReadLineStart(m_Reader, LINE_SIZE, longValue);
        if (value == nullptr) {
            break;
        }
        m_bWhole = m_bWhole || (code == 0 && std::strncmp(value, "EOF", 3) == 0);  // empty lines may follow
        parser.ProcessGroup(code, value);
        if (++pairCount % pairsBetweenReports == 0) {
            // Inside a block the bar stands still, but the user can cancel all the same.
            const long position = m_Reader.Tell();
            isCancelled = position > m_ResumePos ? !counter.SetPosition(position) : progress->IsCancelled();
        }
    }
    m_Reader.Close();
    return !isCancelled;
}

}  // namespace PCC
