/*
 * Collects the points of a drawing in a surface. ReadFile drives the parser, whose points arrive
 * in ProcessPoint, either directly or as face corners through AddFace. m_Surface and m_EntityType
 * must be set before Import.
 */
#include "PCC_DxfImporter.h"

#include "API_Assert.h"
#include "DXF_ParserData.h"
#include "PCC_ImportResult.h"
#include "PCC_Surface.h"

namespace PCC {

int DxfImporter::Import(ProgressI* progress)
{
    if (!VERIFY(m_Surface != nullptr)) {
        return IR_Failed;
    }
    if (!ReadFile(progress, 1.0)) {
        return IR_Cancelled;
    }
    m_Surface->AddImportedPoints();
    return m_Surface->GetPointCount() > 2 ? IR_Done : IR_TooLittle;
}

bool DxfImporter::BeginEntity(const DXF::ParserDataC& data)
{
    // For other types the match is exact and the base class isn't asked, so m_ResumePos stays 0.
    return m_EntityType == DXF::CE_3DFACE ? DxfFileProcessor::BeginEntity(data) : data.m_nEntity == m_EntityType;
}

void DxfImporter::ProcessPoint(const DXF::PointC& point)
{
    if (IsComplete(point)) {
        m_Surface->AddPoint(point.GetX(), point.GetY(), point.GetZ());
    }
}

void DxfImporter::AddFace(const DXF::PointC& c1, const DXF::PointC& c2, const DXF::PointC& c3, const DXF::PointC* c4)
{
    ProcessPoint(c1);
    ProcessPoint(c2);
    ProcessPoint(c3);
    if (c4 != nullptr) {
        ProcessPoint(*c4);
    }
}

}  // namespace PCC
