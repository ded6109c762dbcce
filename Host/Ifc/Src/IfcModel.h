/*
 * Answers the engine's interfaces from data held in memory. The model owns its objects in a map,
 * and the tree consists of plain pointers into that map. An object carries its texts and numbers,
 * and optionally a body and a profile. The walks with a first and a next call keep their place
 * inside the container or object, so one walk at a time can run on each.
 */
#pragma once

#include "IfcEngine.h"
#include "IfcObject.h"
#include "IfcRecord.h"

#include <map>
#include <memory>
#include <optional>

using IfcMatrixT = std::array<std::array<double, 4>, 4>;

// A body of triangles. m_normals runs parallel to m_vertices, and m_faces holds three vertex
// indices per triangle. Normals and outline don't follow changes by themselves; they have to be
// computed again.
class IfcElementC : public IfcElementApiI {
public:
    const std::vector<IfcPointT>& GetVertices() override { return m_vertices; }
    const std::vector<IfcPointT>& GetNormals() override { return m_normals; }
    const std::vector<unsigned>& GetFaces() override { return m_faces; }
    void GetBoundingBox(IfcPointT& min, IfcPointT& max) override;

    /// From the faces.
    void ComputeNormals();
    /// From the vertices.
    void ComputeOutline();

    std::vector<IfcPointT> m_vertices;
    std::vector<IfcPointT> m_normals;
    std::vector<unsigned> m_faces;
    std::vector<IfcPointT> m_outline;
};

// Plays both the profile instance and its description, so GetProfileDescription hands out the
// object itself. Direction and location aren't stored apart but read from columns 2 and 3 of the
// matrix.
class IfcProfileC : public IfcProfileInstanceApiI, public ProfileDescriptionApiI {
public:
    double GetExtrusionLength() override { return m_dLength; }
    IfcPointT GetExtrusionDirection() override { return GetColumn(2); }
    IfcPointT GetLocation() override { return GetColumn(3); }
    IfcMatrixT GetTransformation() override { return m_transformation; }
    ProfileDescriptionApiI* GetProfileDescription() override { return this; }
    int GetKind() override { return m_iKind; }
    bool GetParameter(int id, double& value) override;

    void Write(IfcWriterC& writer) const;
    void Read(IfcRecordC& record);

    double m_dLength = 0.0;
    IfcMatrixT m_transformation{};
    int m_iKind = ePD_Unknown;
    // Holds just the parameters that were found; GetParameter returns false for the rest and
    // leaves its output alone.
    std::map<int, double> m_parameters;

private:
    // The upper three rows, as the fourth has no part in a direction or location.
    IfcPointT GetColumn(std::size_t column) const
    {
        return {m_transformation[0][column], m_transformation[1][column], m_transformation[2][column]};
    }
};

/// Values of one type with their own place.
template <class T>
class IfcValuesC {
public:
    // Equal keys are kept side by side, in the order of their arrival.
    void Add(const StringC& key, const T& value) { m_values.emplace_back(key, value); }
    bool GetFirst(StringC& key, T& value)
    {
        m_uPlace = 0;
        return GetNext(key, value);
    }
    // At the end key and value keep what they had, and further calls return false until GetFirst
    // starts again.
    bool GetNext(StringC& key, T& value)
    {
        if (m_uPlace >= m_values.size()) {
            return false;
        }
        key = m_values[m_uPlace].first;
        value = m_values[m_uPlace++].second;
        return true;
    }
    void Write(IfcWriterC& writer) const
    {
        writer.Add(m_values.size());
        for (const auto& [key, value] : m_values) {
            writer.Add(key);
            writer.Add(value);
        }
    }
    void Read(IfcRecordC& record)
    {
        for (auto count = record.Get<std::size_t>(); count > 0 && !record.IsAtEnd(); --count) {
            // Read in a statement of its own, because the order of two reads within one call's
            // arguments isn't fixed.
            const StringC key = record.GetText();
            if constexpr (std::is_same_v<T, StringC>) {
                Add(key, record.GetText());
            } else {
                Add(key, record.Get<T>());
            }
        }
    }

private:
    std::vector<std::pair<StringC, T>> m_values;
    std::size_t m_uPlace = 0;
};

// An object and its node in the tree in one. The root is of this type too, but its id 0 makes
// GetIfcObjectApi return null.
class IfcObjectC : public IfcObjectApi, public IfcNodeI {
public:
    StringC GetName() override { return m_strName; }
    StringC GetClassName() override { return m_strClass; }
    StringC GetGlobalId() override { return m_strGlobalId; }
    int GetUniqueId() override { return m_iId; }
    int GetHandle() override { return m_iId; }
    bool GetFirstText(StringC& key, StringC& value) override { return m_texts.GetFirst(key, value); }
    bool GetNextText(StringC& key, StringC& value) override { return m_texts.GetNext(key, value); }
    bool GetFirstReal(StringC& key, double& value) override { return m_reals.GetFirst(key, value); }
    bool GetNextReal(StringC& key, double& value) override { return m_reals.GetNext(key, value); }
    bool GetFirstInteger(StringC& key, int& value) override { return m_integers.GetFirst(key, value); }
    bool GetNextInteger(StringC& key, int& value) override { return m_integers.GetNext(key, value); }
    // Null until a body has been stored. The pointer leads into the optional, so the object keeps
    // ownership.
    IfcElementApiI* GetElement() override { return m_element ? &*m_element : nullptr; }
    // A profile stays hidden as long as the body is missing.
    IfcProfileInstanceApiI* GetProfileInstance() override { return m_profile && m_element ? &*m_profile : nullptr; }

    int GetChildCount() override { return static_cast<int>(m_children.size()); }
    IfcNodeI* GetChildApi(int index) override;
    IfcNodeI* GetFirstChild() override
    {
        m_iPlace = 0;
        return GetNextChild();
    }
    // The place stops at the count. With two children the calls give child 0, child 1 and then
    // null, however often it is repeated.
    IfcNodeI* GetNextChild() override { return GetChildApi(m_iPlace < GetChildCount() ? m_iPlace++ : -1); }
    IfcObjectApi* GetIfcObjectApi() override { return m_iId != 0 ? this : nullptr; }

    int m_iId = 0;  ///< 0 for the root of the tree
    StringC m_strName;
    StringC m_strClass;
    StringC m_strGlobalId;
    int m_iElementType = 65535;
    IfcValuesC<StringC> m_texts;
    IfcValuesC<double> m_reals;
    IfcValuesC<int> m_integers;
    bool m_bShape = false;  ///< the file describes one
    std::optional<IfcElementC> m_element;
    std::optional<IfcProfileC> m_profile;
    // Not owned; they point into m_objects of the model.
    std::vector<IfcObjectC*> m_children;

private:
    int m_iPlace = 0;
};

// Fill it with Read and then ReadBody for the bodies. Copying it would leave the children pointing
// into the old map.
class IfcModelC : public IfcEngineI {
public:
    IfcNodeI* GetRoot() override { return &m_root; }
    IfcObjectApi* GetObject(int uniqueId) override;
    int GetElementType(IfcObjectApi* object) override;
    // Profiles lie ready in their objects, so there is nothing to load here or to release below.
    // The object must not be null.
    bool OpenProfileData(IfcObjectApi* object) override { return object->GetProfileInstance() != nullptr; }
    void ReleaseProfileData(IfcObjectApi*) override {}
    const std::vector<IfcPointT>& GetOutline(IfcObjectApi* object) override;
    int GetMissingCount() override;
    std::unordered_set<int>& GetHidden() override { return m_hidden; }

    // Without bodies, which follow one by one.
    void Write(IfcWriterC& writer);
    void Read(IfcRecordC& record);
    void ReadBody(IfcRecordC& record);

    IfcObjectC m_root;
    // A map, because its entries don't move while others are added, and m_children relies on that.
    std::map<int, IfcObjectC> m_objects;
    int m_iOutside = 0;  ///< objects with a shape that aren't in the tree

private:
    static std::vector<int> GetIds(const IfcObjectC& parent);

    // Handed out by reference for callers to change; Write leaves it out.
    std::unordered_set<int> m_hidden;
};
