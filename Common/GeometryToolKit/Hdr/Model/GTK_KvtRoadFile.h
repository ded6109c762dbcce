#pragma once

#include "API_String.h"

#include <fstream>
#include <optional>
#include <string>

namespace GTK {

class GtkReference2DC;

/// A road-design file: a header, then a line of data words for each point where an element begins. The user is told
/// about failures.
class GtkKvtRoadFileC {
public:
    virtual ~GtkKvtRoadFileC() = default;

protected:
    bool OpenFile(const StringC& path);
    /// Empty at the end of the file too.
    std::string ReadLine();

    /// A line in its words.
    class RecordC {
    public:
        explicit RecordC(std::string line) : m_strLine(std::move(line)) {}
        bool IsEmpty() const { return m_strLine.empty(); }
        std::optional<std::string> GetText(int word) const;
        std::optional<std::string> GetKeyword(int word) const;  ///< without leading "+" and "0"
        // Metres; nothing as well when the line's unit is unknown.
        std::optional<double> GetLength(int word) const;
        std::optional<double> GetCoordinate(int word) const;

    private:
        std::size_t FindWord(int word) const;
        struct UnitT {
            double m_dFactor;
            double m_dDivisor;
        };
        std::optional<UnitT> GetUnit() const;

        std::string m_strLine;
    };

    /// Name of the line; nothing, after telling the user, when this is no file of that kind.
    std::optional<std::string> ReadHeader(const char* kind);
    bool RefuseRecord() const;
    static bool RefuseElement();

private:
    void Refuse(unsigned number, int text) const;

    StringC m_strTitle;  ///< name without folder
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
