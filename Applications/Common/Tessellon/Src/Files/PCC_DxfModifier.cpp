/*
 * Copies the faces of a drawing into a new one, split into triangles. WriteTempDxfFaces writes the
 * head, lets ReadFile deliver each face to AddFace, and writes the tail; SetOutputFile must come
 * first.
 */
#include "PCC_DxfModifier.h"

#include "API_Assert.h"
#include "DXF_DxfEntities.h"
#include "IO_StreamWriter.h"
#include "PCC_ImportResult.h"

#include <charconv>

namespace PCC {

DxfModifier::DxfModifier() = default;

// Defined here because the header only declares StreamWriterC, and the unique_ptr needs the full
// type to delete it.
DxfModifier::~DxfModifier() = default;

void DxfModifier::SetOutputFile(const StringC& path)
{
    m_Writer = std::make_unique<IO::StreamWriterC>(path, false);
}

int DxfModifier::WriteTempDxfFaces(ProgressI* progress)
{
    if (!VERIFY(m_Writer != nullptr)) {
        return IR_Failed;
    }
    m_FaceCount = 0;
    m_Writer->Open();
    m_Writer->Write(
        "999\r\n   Tessellon temporary dxf file in metres\r\n"
        "  0\r\nSECTION\r\n  2\r\nENTITIES\r\n");
    const bool isRead = ReadFile(progress, 0.5);
    // Written after a cancellation too, so the sections are closed in either case.
    m_Writer->Write("  0\r\nENDSEC\r\n  0\r\nEOF\r\n");
    m_Writer->Close();
    if (!isRead) {
        return IR_Cancelled;
    }
    return m_FaceCount > 0 ? IR_Done : IR_TooLittle;
}

void DxfModifier::AddFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3, const DXF::PointC* c4)
{
    WriteFace(c1, c2, c3);
    if (c4 != nullptr) {
        // Split along the diagonal from c1 to c3; this order keeps the turning direction of the
        // quadrilateral.
        WriteFace(c3, *c4, c1);
    }
}

void DxfModifier::WriteFace(const DXF::PointC& a, const DXF::PointC& b, const DXF::PointC& c)
{
    m_Line = "  0\r\n3DFACE\r\n  8\r\n0\r\n";
    AppendCorner(0, a);
    AppendCorner(1, b);
    AppendCorner(2, c);
    // The third corner repeated as the fourth marks a triangle.
    AppendCorner(3, c);
    m_Writer->Write(m_Line.c_str());
    ++m_FaceCount;
}

void DxfModifier::AppendCorner(int number, const DXF::PointC& corner)
{
    const double coordinates[] = {corner.GetX(), corner.GetY(), corner.GetZ()};
    // Corner 1 gets the codes 11, 21 and 31 for x, y and z.
    int code = 10 + number;
    for (const double coordinate : coordinates) {
        char text[330];  // the largest double has 309 digits before the point
        // Sign, 309 digits, point and six decimals make 317 characters, so the buffer suffices.
        const auto end = std::to_chars(text, std::end(text), coordinate, std::chars_format::fixed, 6).ptr;
        m_Line.append(" ").append(std::to_string(code)).append("\r\n").append(text, end).append("\r\n");
        code += 10;
    }
}

}  // namespace PCC
