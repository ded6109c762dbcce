/*
 * Reads triangle meshes from DXF and STL files and writes them as DXF. The readers map the file,
 * parse it in place and pass each triangle to MeshCollectorC, which leaves out flat ones, joins
 * equal corners and stores them relative to the first. Finish then gives the mesh away. A reader
 * that returns false may have added triangles before it failed. Writing goes to a second file,
 * which takes the target's name only when it is complete.
 */
#include "C3D_MeshFile.h"

#include "C3D_Stage.h"
#include "C3D_Vector.h"

#include <charconv>
#include <cstdio>
#include <cstring>
#include <optional>
#include <unordered_map>

#include <fcntl.h>
#include <sys/mman.h>
#include <sys/stat.h>
#include <unistd.h>

namespace C3D {
namespace {

/// A whole file, read only as far as it is looked at.
class FileViewC {
public:
    explicit FileViewC(const std::string& path)
    {
        const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC);
        struct stat state {};
        // An empty file is left out because mmap refuses a length of 0. Like a missing file or a
        // directory, it gives an empty text.
        if (file >= 0 && fstat(file, &state) == 0 && S_ISREG(state.st_mode) && state.st_size > 0) {
            m_uSize = static_cast<std::size_t>(state.st_size);
            m_pBytes = mmap(nullptr, m_uSize, PROT_READ, MAP_PRIVATE, file, 0);
        }
        if (file >= 0) {
            // The mapping stays valid after its file is closed.
            close(file);
        }
    }
    ~FileViewC()
    {
        if (m_pBytes != MAP_FAILED) {
            munmap(m_pBytes, m_uSize);
        }
    }
    // A copy would unmap the same bytes a second time.
    FileViewC(const FileViewC&) = delete;
    FileViewC& operator=(const FileViewC&) = delete;

    // Points into the mapping, so neither the text nor any part of it may outlive this object.
    std::string_view GetText() const
    {
        return m_pBytes == MAP_FAILED ? std::string_view()
                                      : std::string_view(static_cast<const char*>(m_pBytes), m_uSize);
    }

private:
    void* m_pBytes = MAP_FAILED;
    std::size_t m_uSize = 0;
};

std::string_view Trim(std::string_view text)
{
    // Taking off the carriage return makes files with Windows line ends read like others.
    const std::size_t start = text.find_first_not_of(" \t\r");
    return start == std::string_view::npos ? std::string_view()
                                           : text.substr(start, text.find_last_not_of(" \t\r") + 1 - start);
}

/// Without locale; a leading plus is allowed. Nothing for what is no finite number.
std::optional<double> ReadNumber(std::string_view text)
{
    // from_chars does not accept a plus.
    if (text.starts_with('+')) {
        text.remove_prefix(1);
    }
    double value = 0.0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // The whole text has to be used, so "1.5x" gives nothing. The check for finite values is
    // needed because from_chars also reads "inf" and "nan".
    return error == std::errc() && end == text.data() + text.size() && std::isfinite(value) ? std::optional(value)
                                                                                            : std::nullopt;
}

class LinesC {
public:
    explicit LinesC(std::string_view text) : m_text(text) {}

    bool Next(std::string_view& line)
    {
        if (m_uPlace >= m_text.size()) {
            return false;
        }
        // A last line without a line break reaches to the end of the text.
        const std::size_t end = std::min(m_text.find('\n', m_uPlace), m_text.size());
        line = Trim(m_text.substr(m_uPlace, end - m_uPlace));
        // Can land one past the end of the text, which Next checks for before it cuts.
        m_uPlace = end + 1;
        return true;
    }
    float GetDone() const
    {
        // Called only after Next has found a line, so the size is not 0.
        return static_cast<float>(static_cast<double>(m_uPlace) / static_cast<double>(m_text.size()));
    }

private:
    std::string_view m_text;
    std::size_t m_uPlace = 0;
};

}  // namespace

struct MeshCollectorC::VerticesT {
    struct HashT {
        std::size_t operator()(const Point3DT& point) const
        {
            std::size_t hash = 0;
            for (const double value : {point.x, point.y, point.z}) {
                // Multiplying between the coordinates makes their order count, and the shift
                // brings the high bits down to where small tables look.
                hash = (hash ^ std::hash<double>()(value)) * 0x9E3779B97F4A7C15U;
                hash ^= hash >> 32;
            }
            return hash;
        }
    };
    // The keys are corners as read, before the origin is taken off.
    std::unordered_map<Point3DT, unsigned, HashT> m_numbers;
};

MeshCollectorC::MeshCollectorC() : m_pMesh(std::make_shared<MeshC>()), m_pVertices(std::make_unique<VerticesT>()) {}
MeshCollectorC::~MeshCollectorC() = default;

unsigned MeshCollectorC::GetVertex(const Point3DT& corner)
{
    // Tries the number that a new vertex would get; for a known corner the map keeps the old one
    // and only that is returned.
    const auto [place, isNew] =
        m_pVertices->m_numbers.try_emplace(corner, static_cast<unsigned>(m_pMesh->m_vertices.size()));
    if (isNew) {
        m_pMesh->m_vertices.push_back(corner - m_pMesh->m_origin);
    }
    return place->second;
}

void MeshCollectorC::Add(const Point3DT corners[3])
{
    const Point3DT ab = corners[1] - corners[0];
    const Point3DT ac = corners[2] - corners[0];
    // The square of the longest side, since these are products of vectors with themselves.
    const double longest = std::max({Dot(ab, ab), Dot(ac, ac), Dot(ab - ac, ab - ac)});
    constexpr double flat = 1e-9;
    // Twice the area is the longest side times the height on it, so this compares height with
    // side: a side of 1000 needs a height above 0.000001. Written as a negation so that values
    // which are no numbers are counted as errors as well.
    if (!(Length(Cross(ab, ac)) > flat * longest)) {
        ++m_uErrors;
        return;
    }
    // Has to come before the first GetVertex, which subtracts the origin. It stays fixed from then
    // on.
    if (m_pMesh->m_vertices.empty()) {
        m_pMesh->m_origin = corners[0];
    }
    m_pMesh->m_triangles.push_back({GetVertex(corners[0]), GetVertex(corners[1]), GetVertex(corners[2])});
}

std::shared_ptr<MeshC> MeshCollectorC::Finish()
{
    // The table is needed only for joining. After this the collector has no mesh either, so
    // nothing may be added any more.
    m_pVertices.reset();
    return std::move(m_pMesh);
}

bool ReadDxfMesh(const std::string& path, MeshCollectorC& mesh, const StageC& stage)
{
    const FileViewC file(path);
    LinesC lines(file.GetText());

    // Three coordinates for each of four corners, x, y, z. Bit i of given tells that values[i] was
    // read for the present face.
    double values[12] = {};
    unsigned given = 0;
    bool isFace = false;
    // Ends the entity read so far, which is known to be complete only when the next one starts.
    // False for a face with less than three whole corners.
    const auto finish = [&] {
        constexpr unsigned threeCorners = 0x1FF;
        constexpr unsigned fourCorners = 0xFFF;
        if (isFace && (given & threeCorners) != threeCorners) {
            return false;
        }
        if (isFace) {
            Point3DT corners[4];
            for (int i = 0; i < 4; ++i) {
                corners[i] = {values[3 * i], values[3 * i + 1], values[3 * i + 2]};
            }
            // Add looks at the first three corners only.
            mesh.Add(corners);
            // A fourth corner equal to the third or the first means a triangle. Otherwise the face
            // is split from corner 0 to corner 2, and both halves run the same way.
            if (given == fourCorners && !(corners[3] == corners[2]) && !(corners[3] == corners[0])) {
                const Point3DT second[3] = {corners[0], corners[2], corners[3]};
                mesh.Add(second);
            }
        }
        return true;
    };

    std::string_view code;
    std::string_view value;
    for (unsigned count = 0; lines.Next(code); ++count) {
        if (count % 65536 == 0) {
            stage.Report(lines.GetDone());
        }
        int number = -1;
        const auto [end, error] = std::from_chars(code.data(), code.data() + code.size(), number);
        // Codes and values alternate line by line. A code that is no whole number, or has no value
        // after it, means that the file is damaged.
        if (error != std::errc() || end != code.data() + code.size() || !lines.Next(value)) {
            return false;
        }
        if (number == 0) {
            // Comes before the check for the end, or the last face would be lost.
            if (!finish()) {
                return false;
            }
            if (value == "EOF") {
                return true;
            }
            isFace = value == "3DFACE";
            given = 0;
        } else if (isFace && number >= 10 && number <= 33 && number % 10 <= 3) {
            const auto coordinate = ReadNumber(value);
            // The tens give the axis and the units the corner: code 21 becomes 1 * 3 + 2 - 1 = 4,
            // the y of the second corner.
            const int place = number % 10 * 3 + number / 10 - 1;
            if (!coordinate) {
                return false;
            }
            values[place] = *coordinate;
            given |= 1U << place;
        }
    }
    return false;  // no end: the file was cut off
}

namespace {

bool ReadBinaryStl(std::string_view bytes, std::uint32_t count, MeshCollectorC& mesh, const StageC& stage)
{
    // Skips the header of 80 bytes and the count of 4. The caller has checked that the size
    // matches the count, so no record reaches past the end.
    const char* place = bytes.data() + 84;
    for (std::uint32_t i = 0; i < count; ++i, place += 50) {
        if (i % 65536 == 0) {
            stage.Report(static_cast<float>(i) / static_cast<float>(count));
        }
        float values[9];
        // Skips the normal of 12 bytes. Records of 50 bytes leave the floats unaligned, so they
        // are copied instead of read in place.
        std::memcpy(values, place + 12, sizeof values);
        Point3DT corners[3];
        for (int corner = 0; corner < 3; ++corner) {
            corners[corner] = {values[3 * corner], values[3 * corner + 1], values[3 * corner + 2]};
            // One value that is not finite spoils the sum, while three finite floats cannot
            // overflow a double.
            if (!std::isfinite(corners[corner].x + corners[corner].y + corners[corner].z)) {
                return false;
            }
        }
        mesh.Add(corners);
    }
    return true;
}

bool ReadTextStl(std::string_view text, MeshCollectorC& mesh, const StageC& stage)
{
    LinesC lines(text);
    std::string_view line;
    if (!lines.Next(line) || !line.starts_with("solid")) {
        return false;
    }
    Point3DT corners[3];
    int corner = 0;
    for (unsigned count = 0; lines.Next(line); ++count) {
        if (count % 65536 == 0) {
            stage.Report(lines.GetDone());
        }
        if (line.starts_with("vertex")) {
            double values[3];
            line.remove_prefix(6);
            // With too few numbers the next piece is empty, which ReadNumber rejects.
            for (double& value : values) {
                line = Trim(line);
                const std::size_t end = std::min(line.find_first_of(" \t"), line.size());
                const auto number = ReadNumber(line.substr(0, end));
                if (!number) {
                    return false;
                }
                value = *number;
                line.remove_prefix(end);
            }
            // A fourth corner before the end of the facet would not fit into the array.
            if (corner == 3) {
                return false;
            }
            corners[corner++] = {values[0], values[1], values[2]};
        } else if (line.starts_with("endfacet")) {
            if (corner != 3) {
                return false;
            }
            mesh.Add(corners);
            // Gets the array ready for the next facet. Lines not named here, such as the one with
            // the normal, are passed over.
            corner = 0;
        } else if (line.starts_with("endsolid")) {
            return true;
        }
    }
    // Without its closing line the file counts as cut off.
    return false;
}

}  // namespace

bool ReadStlMesh(const std::string& path, MeshCollectorC& mesh, const StageC& stage)
{
    const FileViewC file(path);
    const std::string_view bytes = file.GetText();
    std::uint32_t count = 0;
    if (bytes.size() >= 84) {
        std::memcpy(&count, bytes.data() + 80, sizeof count);
        // Binary files may begin with "solid" as well, so the size decides.
        if (bytes.size() == 84 + std::uint64_t{50} * count) {
            return ReadBinaryStl(bytes, count, mesh, stage);
        }
    }
    return ReadTextStl(bytes, mesh, stage);
}

namespace {

void AppendNumber(std::string& text, double value)
{
    // The largest double has 309 digits before the point; with sign, point and three decimals it
    // still fits, so the conversion cannot fail.
    char digits[400];
    const auto [end, error] = std::to_chars(digits, digits + sizeof digits, value, std::chars_format::fixed, 3);
    text.append(digits, end);
}

bool WriteFully(int file, std::string& text)
{
    const char* place = text.data();
    // A single write may take only a part of the bytes, so it goes on from there.
    for (std::size_t left = text.size(); left > 0;) {
        const ssize_t written = write(file, place, left);
        if (written <= 0) {
            return false;
        }
        place += written;
        left -= static_cast<std::size_t>(written);
    }
    // The caller goes on filling the same text.
    text.clear();
    return true;
}

bool WriteDxf(int file, const MeshC& mesh)
{
    constexpr std::size_t blockSize = 1 << 20;
    std::string text = "0\nSECTION\n2\nENTITIES\n";
    for (unsigned triangle = 0; triangle < mesh.m_triangles.size(); ++triangle) {
        text += "0\n3DFACE\n8\n0\n";
        for (int i = 0; i < 4; ++i) {
            // The fourth corner repeats the third, which is how the reader recognises a triangle.
            // Adding the origin brings back the coordinates of the file.
            const Point3DT corner = mesh.m_origin + mesh.GetCorner(triangle, std::min(i, 2));
            const double values[3] = {corner.x, corner.y, corner.z};
            for (int axis = 0; axis < 3; ++axis) {
                // Writes the codes that the reader takes apart: axis 1 of corner 2 becomes "22".
                text += static_cast<char>('1' + axis);
                text += static_cast<char>('0' + i);
                text += '\n';
                AppendNumber(text, values[axis]);
                text += '\n';
            }
        }
        // Writing in blocks of about a megabyte keeps both the memory and the number of calls
        // small.
        if (text.size() > blockSize && !WriteFully(file, text)) {
            return false;
        }
    }
    text += "0\nENDSEC\n0\nEOF\n";
    // The bytes have to be on the disk before the rename, or a crash could leave an incomplete
    // file under the final name.
    return WriteFully(file, text) && fsync(file) == 0;
}

}  // namespace

bool WriteDxfMesh(const std::string& path, const MeshC& mesh)
{
    // In the same directory, so that rename can replace the target in one step.
    const std::string beside = path + ".part";
    const int file = open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0644);
    if (file < 0) {
        return false;
    }
    const bool isWritten = WriteDxf(file, mesh);
    // close comes first so that it runs even after a failed write. Its own failure also prevents
    // the rename, and the old file stays as it was.
    const bool isDone = close(file) == 0 && isWritten && std::rename(beside.c_str(), path.c_str()) == 0;
    if (!isDone) {
        unlink(beside.c_str());
    }
    return isDone;
}

}  // namespace C3D
