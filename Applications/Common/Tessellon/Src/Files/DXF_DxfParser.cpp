/*
 * Reads a drawing as a stream of group codes and values and reports its entities to the processor.
 * A pair with code 0 ends the entity in progress and begins the next; other codes only fill
 * m_data, so an entity is reported when the following record arrives, and the last one needs a
 * record after it. m_nEntity and m_nParentEntity hold the state between calls. Vertices collect in
 * m_vecVertex until their polyline or mesh is complete. A block's content is passed over where it
 * is defined and read at each insertion that enters it.
 */
#include "DXF_DxfParser.h"

#include "API_Assert.h"
#include "DXF_DxfProcessor.h"
#include "DXF_Number.h"
#include "GMAT_Constants.h"

#include <algorithm>
#include <cstdlib>

namespace DXF {
namespace {

struct NameT {
    std::string_view m_name;
    int m_nEntity;
};

constexpr NameT names[] = {
    {"VERTEX", CE_VERTEX},     {"POINT", CE_POINT},           {"LINE", CE_LINE},     {"3DFACE", CE_3DFACE},
    {"POLYLINE", CE_POLYLINE}, {"LWPOLYLINE", CE_LWPOLYLINE}, {"INSERT", CE_INSERT}, {"ARC", CE_ARC},
    {"CIRCLE", CE_CIRCLE},     {"BLOCK", CE_BLOCK},           {"SEQEND", CE_SEQEND}, {"LAYER", CE_LAYER},
};

// A name that isn't listed gives CE_NONE, and ProcessValue then drops the groups that follow.
int FindEntity(std::string_view name)
{
    const auto found = std::ranges::find(names, name, &NameT::m_name);
    return found != std::end(names) ? found->m_nEntity : CE_NONE;
}

short ToShort(const char* value)
{
    return static_cast<short>(ToInteger(value));
}

double ToAngle(const char* degrees)
{
    return ToReal(degrees) * GMAT::PI / 180.0;
}

}  // namespace

void DxfParserC::ProcessGroup(int code, const char* sGroupValue)
{
    if (code == 0) {
        ProcessRecord(sGroupValue);
    } else {
        ProcessValue(code, sGroupValue);
    }
}

void DxfParserC::ProcessRecord(std::string_view value)
{
    if (m_data.m_nParentEntity == CE_BLOCK) {
        // Read when it is inserted.
        if (m_data.m_nEntity == CE_BLOCK) {
            // The first record after BLOCK closes its head: name and base point go into the block
            // table. For an empty block that record is ENDBLK itself, so the test below has to
            // follow in the same call.
            EndEntity();
            m_data.m_nEntity = CE_NONE;
        }
        if (value == "ENDBLK") {
            m_data.m_nParentEntity = CE_NONE;
        }
        return;
    }
    if (m_data.m_nParentEntity == CE_LWPOLYLINE) {
        // An LWPOLYLINE has no SEQEND, and its last vertex still waits in m_PointTmp[0]. It has to
        // be stored before EndEntity reports the polyline and clears the point.
        EndLwVertex();
        m_data.m_nParentEntity = CE_NONE;
    }
    if (m_data.m_nEntity != CE_NONE) {
        EndEntity();
    }
    if (m_data.m_nParentEntity == CE_INSERT) {
        // The reader stands in the block now, and comes back to this record after it.
        m_data.m_nParentEntity = CE_NONE;
        return;
    }
    // Where a block's end is missing, it must not run on to the places that insert it.
    if (value == "ENDBLK" || (m_blocks.IsInside() && (value == "BLOCK" || value == "ENDSEC"))) {
        // An ENDBLK that gets here doesn't end a definition, which is dealt with above, but a
        // block being read for an INSERT.
        m_blocks.Leave();
        m_data.m_nEntity = CE_NONE;
        return;
    }
    BeginEntity(value);
}

void DxfParserC::BeginEntity(std::string_view value)
{
    // Needed below, after m_nEntity is overwritten: a VERTEX counts only directly after a POLYLINE
    // or another VERTEX. When the processor refuses the POLYLINE, this is CE_NONE and its vertices
    // are dropped too.
    const int previous = m_data.m_nEntity;
    const int entity = FindEntity(value);
    m_data.m_nEntity = entity;
    m_data.m_bExtendedData = false;
    switch (entity) {
        case CE_VERTEX:
            if (previous != CE_POLYLINE && previous != CE_VERTEX) {
                m_data.m_nEntity = CE_NONE;
            }
            break;
        case CE_SEQEND:
            if (m_data.m_nParentEntity != CE_POLYLINE) {
                m_data.m_nEntity = CE_NONE;
            }
            break;
        case CE_INSERT:
            // ClearEntity leaves m_Insert alone, so scale and rotation of the last insertion would
            // otherwise carry over.
            m_data.m_Insert.Reset();
            break;
        case CE_BLOCK:
            // Set before the processor is asked: the content of a refused block is still passed
            // over, but the block never gets into the table.
            m_data.m_nParentEntity = entity;
            break;
        case CE_POLYLINE:
        case CE_LWPOLYLINE:
            m_data.m_nParentEntity = entity;
            m_data.m_dElevation = GMP::UNDEFINED;
            [[fallthrough]];
        case CE_3DFACE:
            VERIFY(m_data.m_vecVertex.empty());
            // A polyline that broke off without SEQEND leaves its vertices behind, and they would
            // become part of this one. A 3DFACE needs the empty list as well, since End3DFace may
            // turn it into a polyline.
            m_data.m_vecVertex.clear();
            m_data.m_Polyline.Clear();
            break;
        default:
            break;
    }
    if (m_data.m_nEntity != CE_NONE && !m_processor.BeginEntity(m_data)) {
        m_data.m_nEntity = CE_NONE;
    }
}

void DxfParserC::ProcessValue(int code, const char* value)
{
    bool isRead = false;
    switch (m_data.m_nEntity) {
        case CE_NONE:
        // Groups of SEQEND must not reach ReadCommon: an extrusion there would replace the one of
        // the POLYLINE, which BuildPolyline still needs.
        case CE_SEQEND:
            return;
        case CE_BLOCK:
            ReadBlock(code, value);
            return;
        case CE_LAYER:
            ReadLayer(code, value);
            return;
        case CE_VERTEX:
            isRead = ReadVertex(code, value);
            break;
        case CE_POLYLINE:
            isRead = ReadPolyline(code, value);
            break;
        case CE_LWPOLYLINE:
            isRead = ReadLwPolyline(code, value);
            break;
        case CE_INSERT:
            isRead = ReadInsert(code, value);
            break;
        default:
            break;
    }
    // Codes change their meaning with the entity: 42 is a bulge in a VERTEX and a scale in an
    // INSERT, 50 a rotation in an INSERT and a start angle in an ARC. So the entity's own reader
    // goes first, and only what it declines is read here.
    if (!isRead) {
        ReadCommon(code, value);
    }
}

bool DxfParserC::ReadVertex(int code, const char* value)
{
    switch (code) {
        case 10:
        case 20:
        case 30:
            ReadCoordinate(code, value, m_data.m_Vertex);
            return true;
        case 42:
            m_data.m_Vertex.m_Bulge = ToReal(value);
            return true;
        case 71:
        case 72:
        case 73:
        case 74:
            m_data.m_Vertex.m_Index[code - 71] = ToInteger(value);
            return true;
        default:
            return false;
    }
}

bool DxfParserC::ReadPolyline(int code, const char* value)
{
    if (code == 70) {
        m_data.m_Polyline.m_nFlags = ToInteger(value);
    }
    return code == 70;
}

bool DxfParserC::ReadLwPolyline(int code, const char* value)
{
    switch (code) {
        case 10:
            // X opens a new vertex, so the one before it is complete and is stored first. False
            // then lets ReadCommon put the new X into the emptied m_PointTmp[0].
            EndLwVertex();
            return false;
        case 38:
            // EndLwVertex applies it as it stores a vertex, so it has to be read before the second
            // vertex begins.
            m_data.m_dElevation = ReadLength(value);
            return true;
        case 42:
            m_data.m_PointTmp[0].m_Bulge = ToReal(value);
            return true;
        default:
            return ReadPolyline(code, value);
    }
}

bool DxfParserC::ReadInsert(int code, const char* value)
{
    // Marked at each group, so the last mark belongs to the end of the INSERT, where reading goes
    // on after the block.
    m_blocks.MarkPosition();
    InsertC& insert = m_data.m_Insert;
    switch (code) {
        case 10:
            insert.m_X = ReadLength(value);
            return true;
        case 20:
            insert.m_Y = ReadLength(value);
            return true;
        case 30:
            insert.m_Z = ReadLength(value);
            return true;
        case 41:
            insert.m_ScaleX = ToReal(value);
            return true;
        case 42:
            insert.m_ScaleY = ToReal(value);
            return true;
        case 43:
            insert.m_ScaleZ = ToReal(value);
            return true;
        case 50:
            insert.m_Rotation = ToAngle(value);
            return true;
        default:
            return false;
    }
}

void DxfParserC::ReadBlock(int code, const char* sGroupValue)
{
    // Has to stay above the early return: the mark moves on to the last group of the head, behind
    // which the content begins.
    m_blocks.MarkPosition();
    PointC& basePoint = m_data.m_PointTmp[0];
    // The height doubles as the sign that the head has been read, so name, X and Y count only when
    // they come before group 30.
    if (!GMP::IsNAN(basePoint.GetZ())) {
        return;  // a second name and other groups that don't concern us
    }
    switch (code) {
        case 2:
            m_data.m_Attributes.m_szName = sGroupValue;
            break;
        case 10:
        case 20:
        case 30:
            ReadCoordinate(code, sGroupValue, basePoint);
            break;
        case 70:
            VERIFY((atoi(sGroupValue) & 4) != 4);  // its content stands in another file
            break;
        default:
            break;
    }
}

void DxfParserC::ReadLayer(int code, const char* value)
{
    LayersC::LayerT& layer = m_data.m_LayerTable.m_Current;
    // The name has to come first; a colour before it is passed over. The colour keeps its sign, by
    // which GetRGB finds nothing for a layer that is off.
    if (code == 2) {
        layer.m_szName = value;
    } else if (code == 62 && !layer.m_szName.empty()) {
        layer.m_nColor = ToShort(value);
    }
}

void DxfParserC::ReadCommon(int code, const char* value)
{
    switch (code) {
        case 10:
        case 20:
        case 30:
            ReadCoordinate(code, value, m_data.m_PointTmp[0]);
            break;
        case 11:
        case 21:
        case 31:
            ReadCoordinate(code, value, m_data.m_PointTmp[1]);
            break;
        case 12:
        case 22:
        case 32:
            ReadCoordinate(code, value, m_data.m_PointTmp[2]);
            break;
        case 13:
        case 23:
        case 33:
            ReadCoordinate(code, value, m_data.m_Vertex);
            break;
        case 40:
            m_data.m_Arc.m_dRadius = ReadLength(value);
            break;
        case 50:
            m_data.m_Arc.m_dStart = ToAngle(value);
            break;
        case 51:
            m_data.m_Arc.m_dEnd = ToAngle(value);
            break;
        case 2:
            m_data.m_Attributes.m_szName = value;
            break;
        case 6:
            m_data.m_Attributes.m_szLineType = value;
            break;
        case 8:
            m_data.m_Attributes.m_szLayer = value;
            break;
        case 62:
            m_data.m_Attributes.m_nColor = ToShort(value);
            break;
        case 210:
            m_data.m_Extrusion.m_X = ToReal(value);
            break;
        case 220:
            m_data.m_Extrusion.m_Y = ToReal(value);
            break;
        case 230:
            m_data.m_Extrusion.m_Z = ToReal(value);
            break;
        case 1001:
            m_data.m_bExtendedData = true;
            break;
        default:
            break;
    }
}

double DxfParserC::ReadLength(const char* value) const
{
    // Bulges, scale factors, angles and extrusions are no lengths and go through ToReal or ToAngle
    // without the scale.
    return ToReal(value) * m_Scale;
}

void DxfParserC::ReadCoordinate(int code, const char* value, GMP::Point3DC& point) const
{
    const double coordinate = ReadLength(value);
    // The tens of the code give the axis, the units the point: 21 is Y of the second point.
    if (code < 20) {
        point.SetX(coordinate);
    } else if (code < 30) {
        point.SetY(coordinate);
    } else {
        point.SetZ(coordinate);
    }
}

void DxfParserC::EndEntity()
{
    // The handlers below copy or report these points, so they are transformed first.
    for (PointC& point : m_data.m_PointTmp) {
        m_blocks.Transform(point);
    }
    m_blocks.Transform(m_data.m_Vertex);

    switch (m_data.m_nEntity) {
        case CE_POINT:
            EndPoint();
            break;
        case CE_LINE:
            EndLine();
            break;
        case CE_ARC:
            EndArc(m_data.m_Arc.m_dStart, m_data.m_Arc.m_dEnd);
            break;
        case CE_CIRCLE:
            EndArc(0.0, 2.0 * GMAT::PI);
            break;
        case CE_POLYLINE:
            ResolveColor();
            m_data.m_Polyline.SetAttributes(m_data.m_Attributes);
            return;  // attributes and extrusion hold for the vertices too
        case CE_VERTEX:
            EndVertex();
            return;
        case CE_LWPOLYLINE:
            ResolveColor();
            m_data.m_Polyline.SetAttributes(m_data.m_Attributes);
            ReportPolyline();
            break;
        case CE_SEQEND:
            EndSequence();
            break;
        case CE_3DFACE:
            End3DFace();
            break;
        case CE_INSERT:
            EndInsert();
            break;
        case CE_BLOCK:
            m_blocks.AddBlock(m_data.m_Attributes.m_szName, m_data.m_PointTmp[0]);
            break;
        case CE_LAYER:
            EndLayer();
            break;
        default:
            break;
    }
    ClearEntity();
}

void DxfParserC::EndPoint()
{
    ResolveColor();
    m_data.m_PointTmp[0].SetAttributes(m_data.m_Attributes);
    m_processor.ProcessPoint(m_data.m_PointTmp[0]);
}

void DxfParserC::EndLine()
{
    ResolveColor();
    LineC line(m_data.m_PointTmp[0], m_data.m_PointTmp[1]);
    line.SetAttributes(m_data.m_Attributes);
    m_processor.ProcessLine(line);
}

void DxfParserC::EndArc(double start, double end)
{
    ResolveColor();
    ArcC arc;
    arc.SetAttributes(m_data.m_Attributes);
    // Create applies the extrusion to the points it computes, so it has to be there before the
    // call.
    arc.m_Extrusion = m_data.m_Extrusion;
    if (arc.Create(m_data.m_PointTmp[0], m_data.m_Arc.m_dRadius, start, end) == S_OK) {
        m_processor.ProcessArc(arc);
    }
}

void DxfParserC::EndVertex()
{
    ResolveColor();
    m_data.m_Vertex.SetAttributes(m_data.m_Attributes);
    m_data.m_vecVertex.push_back(m_data.m_Vertex);
    // EndEntity skips ClearEntity after a vertex, so bulge and indices have to be reset here or
    // the next vertex would inherit them.
    m_data.m_Vertex.Clear();
}

void DxfParserC::EndLwVertex()
{
    PointC& point = m_data.m_PointTmp[0];
    // Without X no vertex is waiting. This is so at the first group 10 and for a polyline without
    // vertices.
    if (GMP::IsNAN(point.GetX())) {
        return;
    }
    if (!GMP::IsNAN(m_data.m_dElevation)) {
        point.SetZ(m_data.m_dElevation);
    }
    m_data.m_vecVertex.emplace_back(point);
    point.Clear();
}

void DxfParserC::EndSequence()
{
    m_data.m_nParentEntity = CE_NONE;
    // In a mesh the list holds positions and faces, which make no line, so it is reported face by
    // face.
    if (m_data.m_Polyline.Has(PolylineC::PF_PolyfaceMesh)) {
        BuildPolyfaceMesh();
        m_data.m_Polyline.Clear();
        m_data.m_vecVertex.clear();
    } else {
        ReportPolyline();
    }
}

void DxfParserC::End3DFace()
{
    PointC(&corners)[3] = m_data.m_PointTmp;
    const VertexC& last = m_data.m_Vertex;
    corners[0].SetAttributes(m_data.m_Attributes);
    if (m_processor.Process3DFace(corners[0], corners[1], corners[2], last)) {
        return;
    }
    ResolveColor();
    m_data.m_Polyline.SetAttributes(m_data.m_Attributes);
    // PF_3D makes BuildPolyline ignore the extrusion, because the corners are world coordinates
    // already. PF_Closed adds the side back to the first corner.
    m_data.m_Polyline.m_nFlags = PolylineC::PF_Closed | PolylineC::PF_3D;
    for (const PointC& corner : corners) {
        m_data.m_vecVertex.emplace_back(corner);
    }
    // A triangle has no fourth corner or repeats the third, and would get a side without length.
    if (!last.IsEmpty() && !(last == corners[2])) {
        m_data.m_vecVertex.push_back(last);
    }
    ReportPolyline();
}

void DxfParserC::EndInsert()
{
    if (m_data.m_bExtendedData) {
        return;
    }
    ResolveColor();
    InsertC& insert = m_data.m_Insert;
    insert.SetAttributes(m_data.m_Attributes);
    insert.m_Extrusion = m_data.m_Extrusion;
    if (!m_blocks.HasReader()) {
        // Without a reader nothing else can be shown of the block, so a point with the insertion's
        // attributes stands for it.
        m_data.m_PointTmp[0].SetPosition(*insert.GetInsertionPoint());
        insert.m_Extrusion.Transform(m_data.m_PointTmp[0]);
        EndPoint();
    } else if (m_blocks.Enter(insert)) {
        // Tells ProcessRecord, which called EndEntity, to drop its present record. When Enter
        // fails, the state stays as it is and reading goes on with that record.
        m_data.m_nParentEntity = CE_INSERT;
        m_data.m_nEntity = CE_NONE;
    }
}

void DxfParserC::EndLayer()
{
    LayersC::LayerT& layer = m_data.m_LayerTable.m_Current;
    if (!layer.m_szName.empty()) {
        m_data.m_LayerTable.AddLayer(layer.m_szName, layer.m_nColor);
        m_processor.ProcessLayer(layer.m_szName.c_str());
    }
    // The name has to be empty again, because ReadLayer and the test above take it as the sign
    // that a layer has begun.
    layer = LayersC::LayerT();
}

void DxfParserC::ClearEntity()
{
    // Insertion and elevation aren't cleared here, since BeginEntity resets them where they are
    // used; polyline and vertices last over several records and are cleared once reported.
    for (PointC& point : m_data.m_PointTmp) {
        point.Clear();
    }
    m_data.m_Vertex.Clear();
    m_data.m_Arc = ParserDataC::ArcT();
    m_data.m_Attributes.Clear();
    m_data.m_Extrusion = ExtrusionC();
}

void DxfParserC::ResolveColor()
{
    AttributesC& attributes = m_data.m_Attributes;
    // Colour and layer come in either order, so this has to wait for the end of the entity. Only a
    // SetAttributes after it hands on the result.
    attributes.m_RGB = m_data.m_LayerTable.GetRGB(attributes.m_nColor, attributes.m_szLayer);
}

void DxfParserC::ReportPolyline()
{
    std::vector<VertexC>& vertices = m_data.m_vecVertex;
    if (m_data.m_Polyline.Has(PolylineC::PF_Closed) && !vertices.empty()) {
        // The closing side becomes an ordinary segment and takes the last vertex's bulge: four
        // vertices make five entries and four segments.
        vertices.push_back(vertices.front());
    }
    if (BuildPolyline()) {
        m_processor.ProcessPolyline(m_data.m_Polyline);
    }
    m_data.m_Polyline.Clear();
    vertices.clear();
}

bool DxfParserC::BuildPolyline()
{
    std::vector<VertexC>& vertices = m_data.m_vecVertex;
    if (vertices.size() < 2) {
        return false;
    }
    for (VertexC& vertex : vertices) {
        // Has to come before AddSegment, because GetWorldPoint keeps its first result. A 3D
        // polyline is in world coordinates and gets the default normal, which changes nothing.
        vertex.m_Extrusion = m_data.m_Polyline.Has(PolylineC::PF_3D) ? ExtrusionC() : m_data.m_Extrusion;
    }
    for (std::size_t i = 1; i < vertices.size(); ++i) {
        if (!VERIFY(AddSegment(vertices[i - 1], vertices[i]))) {
            // One segment that fails drops the whole polyline.
            return false;
        }
    }
    return true;
}

bool DxfParserC::AddSegment(VertexC& from, VertexC& to)
{
    // The bulge belongs to the vertex where the segment starts; that of the other end is for the
    // next segment.
    if (from.m_Bulge == 0.0) {
        return m_data.m_Polyline.AddSegment(LineC(from.GetWorldPoint(), to.GetWorldPoint())) == S_OK;
    }
    ArcC arc;
    arc.m_Extrusion = from.m_Extrusion;
    return arc.CreateFromBulge(from, to, from.m_Bulge) == S_OK && m_data.m_Polyline.AddSegment(arc) == S_OK;
}

void DxfParserC::BuildPolyfaceMesh()
{
    std::vector<VertexC>& vertices = m_data.m_vecVertex;
    // Face indices count the positions in file order, so the partition has to be stable. Three
    // positions and a face (1, 2, -3, 0) give a positionCount of 3; the corners are vertices 0, 1
    // and 2, and the fourth stays empty and takes the third.
    const auto faces =
        std::stable_partition(vertices.begin(), vertices.end(), [](const VertexC& v) { return v.m_Index[0] == 0; });
    const auto positionCount = faces - vertices.begin();
    for (auto face = faces; face != vertices.end(); ++face) {
        PointC corners[4];
        for (unsigned corner = 0; corner < 4; ++corner) {
            const long number = std::labs(face->m_Index[corner]);
            // A number beyond the positions leaves its corner empty instead of reading a face or
            // past the end.
            if (number > 0 && number <= positionCount) {
                corners[corner] = vertices[number - 1];
            }
        }
        if (corners[3].IsEmpty()) {
            corners[3] = corners[2];
        }
        // The result isn't used: unlike a 3DFACE, a face that isn't handled doesn't come again as
        // a polyline.
        m_processor.Process3DFace(corners[0], corners[1], corners[2], corners[3]);
    }
}

}  // namespace DXF
