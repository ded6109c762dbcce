#pragma once

#include "API_String.h"

#include <fstream>
#include <functional>
#include <optional>
#include <string>

namespace GTK {

class GtkReference2DC;
struct KvtPointT;

/// A line of a road-design file: words that begin with their number.
class GtkKvtRecordC {
public:
    GtkKvtRecordC(std::string line, bool endsFile) : m_strLine(std::move(line)), m_bEndsFile(endsFile) {}

    bool IsEmpty() const { return m_strLine.empty(); }
    bool EndsFile() const { return m_bEndsFile; }  ///< without a line break
    std::optional<std::string> GetWordText(int word) const;
    std::optional<std::string> GetWordKeyword(int word) const;  ///< without leading "+" and "0"
    // Metres, whatever the file's unit; nothing as well when that is unknown, or for what no road can have.
    std::optional<double> GetWordLong(int word) const;
    std::optional<double> GetWordReal(int word) const;

private:
    std::size_t FindWord(int word) const;
    std::optional<double> GetUnitsPerMetre() const;
    std::optional<double> ToMetres(const std::optional<double>& number) const;

    std::string m_strLine;
    bool m_bEndsFile;
};

/// A road-design file: a header, then a record for each place where an element begins. A blank line ends it. The user
/// is told about failures.
class GtkKvtRoadFileC {
public:
    virtual ~GtkKvtRoadFileC() = default;

protected:
    bool OpenFile(const StringC& path);
    /// Name of the line; nothing for a file of another kind.
    std::optional<std::string> ReadHeader(const char* kind);

    using ReadPointT = std::function<std::optional<KvtPointT>(const GtkKvtRecordC&)>;
    using AddElementT = bool (*)(GtkReference2DC&, const KvtPointT& start, const KvtPointT& end);
    /// All that follows the header.
    bool ReadElements(GtkReference2DC& line, const ReadPointT& read, AddElementT add);

private:
    enum class FailureT { NotOpened, OtherKind, BadRecord, BadElement };

    GtkKvtRecordC ReadRecord();
    bool Refuse(FailureT failure) const;  ///< always false

    StringC m_strPath;
    std::ifstream m_file;
};

class GtkKvtAlignmentFileC : public GtkKvtRoadFileC {
public:
    /// Fills an empty line; a failure leaves the elements read so far.
    bool ReadAlignment(GtkReference2DC& reference, const StringC& path);
};

class GtkKvtProfileFileC : public GtkKvtRoadFileC {
public:
    /// @param referenceChainage at which the line to this profile starts
    bool ReadProfile(GtkReference2DC& profile, const StringC& path, double referenceChainage);
};

}  // namespace GTK
