/*
 * Keeps a building model as a tree of objects and moves it through flat records. Write puts ids in
 * place of child pointers, and Read creates the objects first and links them afterwards. Bodies
 * arrive later through ReadBody, which finds its object by id, so Read has to run before it.
 * Normals are worked out again on arrival, while the outline travels with the body. Queries answer
 * with pointers and references into the model, which stays the owner.
 */
#include "IfcModel.h"

#include <algorithm>
#include <cmath>
#include <limits>

// Without vertices min stays at the largest double and max at the lowest, so min > max tells an
// empty box.
void IfcElementC::GetBoundingBox(IfcPointT& min, IfcPointT& max)
{
    min.fill(std::numeric_limits<double>::max());
    // Not min(), which for double is the smallest positive number and would spoil boxes that lie
    // below zero.
    max.fill(std::numeric_limits<double>::lowest());
    for (const IfcPointT& vertex : m_vertices) {
        for (std::size_t axis = 0; axis < 3; ++axis) {
            min[axis] = std::min(min[axis], vertex[axis]);
            max[axis] = std::max(max[axis], vertex[axis]);
        }
    }
}

// Adds the normal of each triangle to its three corners, then scales the sums to length 1. A cross
// product is twice as long as its triangle's area, so large triangles weigh more at a shared
// vertex. The corners aren't checked here; ReadBody does that before the call.
void IfcElementC::ComputeNormals()
{
    m_normals.assign(m_vertices.size(), {});
    for (std::size_t face = 0; face + 2 < m_faces.size(); face += 3) {
        const IfcPointT& a = m_vertices[m_faces[face]];
        const IfcPointT& b = m_vertices[m_faces[face + 1]];
        const IfcPointT& c = m_vertices[m_faces[face + 2]];
        // Clockwise from outside, so the product is taken the other way round.
        const IfcPointT ab = {b[0] - a[0], b[1] - a[1], b[2] - a[2]};
        const IfcPointT ac = {c[0] - a[0], c[1] - a[1], c[2] - a[2]};
        // With a = (0,0,0), b = (0,1,0) and c = (1,0,0), clockwise from above, this is (0,0,1) and
        // points up.
        const IfcPointT normal = {ac[1] * ab[2] - ac[2] * ab[1], ac[2] * ab[0] - ac[0] * ab[2],
                                  ac[0] * ab[1] - ac[1] * ab[0]};
        for (std::size_t corner = 0; corner < 3; ++corner) {
            for (std::size_t axis = 0; axis < 3; ++axis) {
                m_normals[m_faces[face + corner]][axis] += normal[axis];
            }
        }
    }
    for (IfcPointT& normal : m_normals) {
        const double length = std::hypot(normal[0], normal[1], normal[2]);
        for (double& value : normal) {
            // A vertex without triangles, or whose normals cancel out, gets zeros instead of a
            // division by zero.
            value = length > 0.0 ? value / length : 0.0;
        }
    }
}

// Convex hull seen from above, laid at the lowest height of the body. Needs at least one vertex,
// as the way back starts behind the last point. A unit square becomes (0,0), (1,0), (1,1), (0,1),
// (0,0): counterclockwise and closed by its first point.
void IfcElementC::ComputeOutline()
{
    IfcPointT min, max;
    GetBoundingBox(min, max);
    std::vector<IfcPointT> points = m_vertices;
    std::ranges::sort(points);
    // Reads the last two outline points, so there must be two. Zero counts as a right turn, which
    // drops repeated points and those on a straight edge.
    const auto turnsRight = [this](const IfcPointT& next) {
        const IfcPointT& a = m_outline[m_outline.size() - 2];
        const IfcPointT& b = m_outline.back();
        return (b[0] - a[0]) * (next[1] - a[1]) - (b[1] - a[1]) * (next[0] - a[0]) <= 0.0;
    };
    m_outline.clear();
    // From west to east along the south, then back.
    std::size_t fixed = 0;
    const auto add = [&](const IfcPointT& point) {
        while (m_outline.size() > fixed + 1 && turnsRight(point)) {
            m_outline.pop_back();
        }
        m_outline.push_back({point[0], point[1], min[2]});
    };
    std::ranges::for_each(points, add);
    // The southern chain is finished; the way back must not pop it.
    fixed = m_outline.size() - 1;
    // Leaves out the easternmost point, which is already in place.
    std::for_each(points.rbegin() + 1, points.rend(), add);
}

void IfcProfileC::Write(IfcWriterC& writer) const
{
    writer.Add(m_dLength);
    writer.Add(m_transformation);
    writer.Add(m_iKind);
    writer.Add(m_parameters.size());
    for (const auto& [id, value] : m_parameters) {
        writer.Add(id);
        writer.Add(value);
    }
}

// Takes the values in the order in which Write adds them; change both together.
void IfcProfileC::Read(IfcRecordC& record)
{
    m_dLength = record.Get<double>();
    m_transformation = record.Get<IfcMatrixT>();
    m_iKind = record.Get<int>();
    // The test for the end stops a count that is larger than the record.
    for (auto count = record.Get<std::size_t>(); count > 0 && !record.IsAtEnd(); --count) {
        const int id = record.Get<int>();
        m_parameters[id] = record.Get<double>();
    }
}

bool IfcProfileC::GetParameter(int id, double& value)
{
    const auto found = m_parameters.find(id);
    if (found == m_parameters.end()) {
        return false;
    }
    value = found->second;
    return true;
}

// An index out of range gives null, which GetNextChild uses to end its walk.
IfcNodeI* IfcObjectC::GetChildApi(int index)
{
    return index >= 0 && index < GetChildCount() ? m_children[static_cast<std::size_t>(index)] : nullptr;
}

IfcObjectApi* IfcModelC::GetObject(int uniqueId)
{
    const auto found = m_objects.find(uniqueId);
    return found != m_objects.end() ? &found->second : nullptr;
}

// Null and foreign objects get 65535, the same number as an object whose type was never set.
int IfcModelC::GetElementType(IfcObjectApi* object)
{
    const auto* known = dynamic_cast<const IfcObjectC*>(object);
    return known != nullptr ? known->m_iElementType : 65535;
}

void IfcModelC::Write(IfcWriterC& writer)
{
    writer.Add(m_iOutside);
    writer.Add(GetIds(m_root));
    writer.Add(m_objects.size());
    for (auto& [id, object] : m_objects) {
        writer.Add(id);
        writer.Add(object.m_strName);
        writer.Add(object.m_strClass);
        writer.Add(object.m_strGlobalId);
        writer.Add(object.m_iElementType);
        writer.Add(object.m_bShape);
        writer.Add(GetIds(object));
        object.m_texts.Write(writer);
        object.m_reals.Write(writer);
        object.m_integers.Write(writer);
        writer.Add(object.m_profile.has_value());
        if (object.m_profile) {
            object.m_profile->Write(writer);
        }
    }
}

// Meant for an empty model, because children and values are appended to what is there.
void IfcModelC::Read(IfcRecordC& record)
{
    m_iOutside = record.Get<int>();
    // Children are kept as ids until the objects exist, since a parent can come before its child.
    std::map<IfcObjectC*, std::vector<int>> children;
    children[&m_root] = record.GetList<int>();
    for (auto count = record.Get<std::size_t>(); count > 0 && !record.IsAtEnd(); --count) {
        const int id = record.Get<int>();
        IfcObjectC& object = m_objects[id];
        object.m_iId = id;
        object.m_strName = record.GetText();
        object.m_strClass = record.GetText();
        object.m_strGlobalId = record.GetText();
        object.m_iElementType = record.Get<int>();
        object.m_bShape = record.Get<bool>();
        children[&object] = record.GetList<int>();
        object.m_texts.Read(record);
        object.m_reals.Read(record);
        object.m_integers.Read(record);
        if (record.Get<bool>()) {
            object.m_profile.emplace().Read(record);
        }
    }
    for (const auto& [parent, ids] : children) {
        for (const int id : ids) {
            // Ids without an object are skipped. Pointers into a std::map stay valid when more
            // entries are added.
            if (const auto child = m_objects.find(id); child != m_objects.end()) {
                parent->m_children.push_back(&child->second);
            }
        }
    }
}

std::vector<int> IfcModelC::GetIds(const IfcObjectC& parent)
{
    std::vector<int> ids;
    for (const IfcObjectC* child : parent.m_children) {
        ids.push_back(child->m_iId);
    }
    return ids;
}

// Stores a body if it has triangles, the corners come in threes and each lies within the vertices.
// Otherwise the object stays without one and, if it has a shape, counts as missing.
void IfcModelC::ReadBody(IfcRecordC& record)
{
    const auto object = m_objects.find(record.Get<int>());
    IfcElementC element;
    element.m_vertices = record.GetList<IfcPointT>();
    element.m_faces = record.GetList<unsigned>();
    element.m_outline = record.GetList<IfcPointT>();
    const bool isWhole = element.m_faces.size() % 3 == 0 && std::ranges::all_of(element.m_faces, [&](unsigned corner) {
                             return corner < element.m_vertices.size();
                         });
    if (object != m_objects.end() && isWhole && !element.m_faces.empty()) {
        element.ComputeNormals();
        object->second.m_element = std::move(element);
    }
}

const std::vector<IfcPointT>& IfcModelC::GetOutline(IfcObjectApi* object)
{
    // Static, so that the returned reference outlives the call.
    static const std::vector<IfcPointT> none;
    const auto* known = dynamic_cast<const IfcObjectC*>(object);
    return known != nullptr && known->m_element ? known->m_element->m_outline : none;
}

// With m_iOutside = 2 and three shapes of which one has its body, the answer is 4. It falls as
// bodies arrive.
int IfcModelC::GetMissingCount()
{
    const auto isMissing = [](const auto& entry) { return entry.second.m_bShape && !entry.second.m_element; };
    return m_iOutside + static_cast<int>(std::ranges::count_if(m_objects, isMissing));
}
