/*
 * Fills a surface with the points of a text file. Each line goes from the reader through the line
 * processor, which leaves the coordinates in its own fields; from there they are scaled and added
 * to the surface. The file type and the surface must both be set before Import is called. A
 * cancelled import returns without AddImportedPoints.
 */
#include "PCC_AsciiImporter.h"

#include "API_Assert.h"
#include "PCC_ImportResult.h"
#include "PCC_LineStart.h"
#include "PCC_ProgressCounter.h"
#include "PCC_Surface.h"

#include <cmath>

namespace PCC {

void AsciiImporter::SetFileType(int fileType)
{
    m_LineProcessor = AsciiLineProcessor::Create(fileType);
    VERIFY(m_LineProcessor != nullptr);
}

int AsciiImporter::Import(ProgressI* progress)
{
    constexpr unsigned linesBetweenReports = 8192;
    constexpr unsigned lineSize = 255;

    if (!VERIFY(m_Surface != nullptr) || !VERIFY(m_LineProcessor != nullptr)) {
        return IR_Failed;
    }
    ProgressCounter counter(progress);
    counter.Init(m_Reader.GetFileSize());
    m_Reader.SetBufferSize(lineSize);
    m_Reader.Open(IO::StreamReaderC::SR_Text);

    bool isCancelled = false;
    unsigned lineCount = 0;
    std::string longLine;
    while (const char* const line = isCancelled ? nullptr : ReadLineStart(m_Reader, lineSize, longLine)) {
        if (m_LineProcessor->ParseLine(line)) {
            const Point point{m_LineProcessor->m_X * m_Scale, m_LineProcessor->m_Y * m_Scale,
                              m_LineProcessor->m_Z * m_Scale};
            // Checked after scaling: "nan" and "inf" pass the parser, and a large number can
            // overflow in the multiplication. Such a point is left out and the import goes on.
            if (std::isfinite(point.x) && std::isfinite(point.y) && std::isfinite(point.z)) {
                m_Surface->AddPoint(point.x, point.y, point.z);
            }
        }
        if (++lineCount % linesBetweenReports == 0) {
            isCancelled = !counter.SetPosition(m_Reader.Tell());
        }
    }
    m_Reader.Close();
    if (isCancelled) {
        return IR_Cancelled;
    }
    m_Surface->AddImportedPoints();
    return m_Surface->GetPointCount() > 2 ? IR_Done : IR_TooLittle;
}

}  // namespace PCC
