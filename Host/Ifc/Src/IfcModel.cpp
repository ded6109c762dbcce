#include "IfcModel.h"

#include "API_Log.h"

#include <algorithm>
#include <cmath>
#include <limits>

void IfcElementC::GetBoundingBox(IfcPointT& min, IfcPointT& max)
{
    min.fill(std::numeric_limits<double>::max());
    max.fill(std::numeric_limits<double>::lowest());
    for (const IfcPointT& vertex : m_vertices) {
        for (std::size_t axis = 0; axis < 3; ++axis) {
            min[axis] = std::min(min[axis], vertex[axis]);
            max[axis] = std::max(max[axis], vertex[axis]);
        }
    }
}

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
            value = length > 0.0 ? value / length : 0.0;
        }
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

IfcNodeI* IfcObjectC::GetChildApi(int index)
{
    return index >= 0 && index < GetChildCount() ? m_children[static_cast<std::size_t>(index)] : nullptr;
}

IfcObjectApi* IfcModelC::GetObject(int uniqueId)
{
    const auto found = m_objects.find(uniqueId);
    return found != m_objects.end() ? &found->second : nullptr;
}

int IfcModelC::GetElementType(IfcObjectApi* object)
{
    const auto* known = dynamic_cast<const IfcObjectC*>(object);
    return known != nullptr ? known->m_iElementType : 65535;
}

namespace {

struct StateT {
    StringC m_strPath;
    bool m_bRead = false;
    IfcModelC* m_pModel = nullptr;
    std::vector<std::unique_ptr<IfcModelC>> m_models;  ///< all read ones: references keep pointers into them
};

StateT& GetState()
{
    static auto& state = *new StateT;
    return state;
}

}  // namespace

IfcEngineI* GetIfcEngine()
{
    StateT& state = GetState();
    if (!state.m_bRead && !state.m_strPath.IsEmpty()) {
        state.m_bRead = true;
        if (auto model = ReadIfcFile(state.m_strPath.ToUtf8())) {
            state.m_pModel = model.get();
            state.m_models.push_back(std::move(model));
        } else {
            API::Log("Ifc", 1, "%S cannot be read as a building model", state.m_strPath);
        }
    }
    return state.m_pModel;
}

void SetIfcFile(const StringC& path)
{
    StateT& state = GetState();
    if (!(path == state.m_strPath)) {
        state.m_strPath = path;
        state.m_bRead = false;
        state.m_pModel = nullptr;
    }
}
