/*
 * Writes shapes to shapefiles, with a file set for each combination of kind and code name.
 * ShpContainerC finds or creates the set; ShpFileSetC writes the geometry, then the table row of
 * the same number, and adds columns as new attributes turn up. The library's writing, seeking and
 * closing go through hooks that note failures in g_isGood. That flag is shared by all sets and
 * reset by the container's constructor, so one container should be in use at a time. The final
 * verdict is the result of CloseFiles, since closing still writes.
 */
#include "SHP_Container.h"

#include "API_Assert.h"
#include "IO_Path.h"

#include <shapefil.h>
#include <strings.h>
#include <sys/resource.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdio>

namespace SHP {
namespace {

/// The library forgets most failures of writing, so its files go through here.
bool g_isGood = true;

// Holds because the hook for opening stays the library's default, which hands out stdio streams.
FILE* ToFile(SAFile file)
{
    return reinterpret_cast<FILE*>(file);
}

/// Older releases of the library hand over plain, newer ones constant bytes.
template <class BytesT>
SAOffset WriteBytes(BytesT* bytes, SAOffset size, SAOffset count, SAFile file)
{
    const std::size_t written = std::fwrite(bytes, size, count, ToFile(file));
    // A short write, as on a full disk, clears the flag, and later successes don't set it again.
    g_isGood = g_isGood && written == count;
    return written;
}

SAOffset Seek(SAFile file, SAOffset offset, int whence)
{
    const int result = std::fseek(ToFile(file), static_cast<long>(offset), whence);
    g_isGood = g_isGood && result == 0;  // it writes what was buffered
    return static_cast<SAOffset>(result);
}

int Close(SAFile file)
{
    FILE* const stream = ToFile(file);
    // Asked before fclose, after which the stream may no longer be touched.
    const bool isWhole = std::fflush(stream) == 0 && std::ferror(stream) == 0;
    // fclose stands first in the chain, so the stream is closed even when an earlier step has
    // failed.
    g_isGood = (std::fclose(stream) == 0) && isWhole && g_isGood;
    return 0;
}

SAHooks* GetHooks()
{
    // Set up once and kept until the program ends, so the pointer stays valid for each file set.
    static SAHooks hooks = [] {
        SAHooks checked;
        SASetupDefaultHooks(&checked);
        checked.FWrite = WriteBytes;
        checked.FSeek = Seek;
        checked.FClose = Close;
        // The library's default would print its messages to stderr.
        checked.Error = [](const char*) {};
        return checked;
    }();
    return &hooks;
}

const char* GetKindWord(ShapeTypeT type)
{
    return type == ST_Point ? "Point" : type == ST_Line ? "Line" : "Area";
}

/// Each set keeps three files open, and a big code list has hundreds of sets: more than a program may open at first.
void AllowManyFiles()
{
    // Raises the soft limit to the hard one, which needs no special rights. For example, 400 sets
    // need 1200 open files, more than the common soft limit of 1024. A failure here is ignored; it
    // would show when a set can't be opened.
    rlimit limit{};
    if (getrlimit(RLIMIT_NOFILE, &limit) == 0) {
        limit.rlim_cur = limit.rlim_max;
        setrlimit(RLIMIT_NOFILE, &limit);
    }
}

// Room for 99999999 or -9999999; WriteNumber widens the column for longer values.
constexpr int INTEGER_WIDTH = 8;
// With the point and four decimals this leaves ten places in front: 1234567890.1234 just fits.
constexpr int DOUBLE_WIDTH = 15;
// The most that a dBASE text column takes.
constexpr int TEXT_WIDTH = 254;
constexpr int DECIMALS = 4;

}  // namespace

/// Geometry, its index and the table.
class ShpContainerC::ShpFileSetC {
public:
    // Either handle is null when its files can't be created; callers ask IsOpen before they write.
    ShpFileSetC(const std::string& path, ShapeTypeT type)
        : m_shapes(SHPCreateLL(path.c_str(), type, GetHooks())), m_table(DBFCreateLL(path.c_str(), "UTF-8", GetHooks()))
    {
    }
    // Closes whichever half was opened. The library finishes its headers here, so failures can
    // still reach g_isGood through the hooks.
    ~ShpFileSetC()
    {
        if (m_shapes != nullptr) {
            SHPClose(m_shapes);
        }
        if (m_table != nullptr) {
            DBFClose(m_table);
        }
    }
    ShpFileSetC(const ShpFileSetC&) = delete;
    ShpFileSetC& operator=(const ShpFileSetC&) = delete;

    bool IsOpen() const { return m_shapes != nullptr && m_table != nullptr; }

    void Write(const ShpEntityC& shape)
    {
        // The number of points is taken from m_x alone, so m_y, and m_z where it is filled, have
        // to be as long.
        SHPObject* object = SHPCreateObject(shape.m_eType, -1, static_cast<int>(shape.m_parts.size()),
                                            shape.m_parts.empty() ? nullptr : shape.m_parts.data(), nullptr,
                                            static_cast<int>(shape.m_x.size()), shape.m_x.data(), shape.m_y.data(),
                                            shape.m_z.data(), nullptr);
        if (shape.m_eType == ST_Area) {
            SHPRewindObject(m_shapes, object);  // a ring that runs anticlockwise is a hole
        }
        // With -1 the library appends and returns the new number. The table row takes the same
        // number, since a reader matches shape and row by position.
        const int row = SHPWriteObject(m_shapes, -1, object);
        SHPDestroyObject(object);
        g_isGood = g_isGood && row >= 0;
        if (row < 0) {
            return;
        }
        WriteDbfRecord(row, shape);
    }

private:
    // The place in m_columns is the column number in the table. The meaning is the key for finding
    // a column again, the name is what the file shows. Kind and width follow the table when a
    // column is altered.
    struct ColumnT {
        std::string m_strName;
        std::string m_strMeaning;
        KindT m_eKind;
        int m_iWidth;
    };

    void WriteDbfRecord(int row, const ShpEntityC& shape)
    {
        if (shape.GetAll().empty()) {
            // A shape without attributes still needs its row, or the table would fall behind the
            // geometry. A text column of width 1 serves for that.
            DBFWriteNULLAttribute(m_table, row, GetColumn({"NULL", {}, 0, KindT::Text, {}}, 1, shape));
            return;
        }
        for (const auto& attribute : shape.GetAll()) {
            const int width = attribute.m_eKind == KindT::Integer  ? INTEGER_WIDTH
                              : attribute.m_eKind == KindT::Double ? DOUBLE_WIDTH
                                                                   : TEXT_WIDTH;
            if (const int column = GetColumn(attribute, width, shape); column >= 0) {
                WriteCell(row, column, attribute.m_value);
            }
        }
    }

    /// The one that this attribute has in all rows; -1 when the table takes no more columns.
    int GetColumn(const AttributesC::AttributeT& attribute, int width, const ShpEntityC& shape)
    {
        // Owner, name and repeat number make up the key: the second "Height" of the owner "Tree"
        // gives "Tree", "Height" and "1" on three lines. It thus gets a column apart from the
        // first, and the same one again in later rows.
        const std::string meaning =
            attribute.m_strOwner + '\n' + attribute.m_strName + '\n' + std::to_string(attribute.m_iRepeat);
        const auto found = std::ranges::find(m_columns, meaning, &ColumnT::m_strMeaning);
        if (found != m_columns.end()) {
            return static_cast<int>(found - m_columns.begin());
        }
        const KindT kind = attribute.m_eKind;
        const std::string name = MakeUniqueName(attribute, shape);
        const DBFFieldType type = kind == KindT::Integer ? FTInteger : kind == KindT::Double ? FTDouble : FTString;
        if (DBFAddField(m_table, name.c_str(), type, width, kind == KindT::Double ? DECIMALS : 0) < 0) {
            return -1;
        }
        // Added after the library has taken the field, so that both count their columns alike.
        m_columns.push_back({name, meaning, kind, width});
        const int column = static_cast<int>(m_columns.size()) - 1;
        // The library fills the rows before with asterisks, which a spreadsheet shows.
        std::string blank(static_cast<std::size_t>(width), ' ');
        for (int row = 0; kind != KindT::Text && row < DBFGetRecordCount(m_table); ++row) {
            DBFWriteAttributeDirectly(m_table, row, column, blank.data());
        }
        return column;
    }

    /// The export's own names come before those of codes.
    std::string MakeUniqueName(const AttributesC::AttributeT& attribute, const ShpEntityC& shape) const
    {
        constexpr int most = 99;

        // A name is taken when a column has it. For an attribute with an owner, the ownerless
        // attributes of this shape count too, even before they have a column: a code's "Height"
        // becomes "Height_1" and leaves the plain name free.
        const auto isTaken = [&](const std::string& name) {
            const auto hasName = [&name](const auto& other) {
                return strcasecmp(other.m_strName.c_str(), name.c_str()) == 0;  // tables tell them not apart
            };
            const bool isOwn = attribute.m_strOwner.empty();
            return std::ranges::any_of(m_columns, hasName) ||
                   (!isOwn && std::ranges::any_of(shape.GetAll(), [&](const AttributesC::AttributeT& other) {
                       return other.m_strOwner.empty() && hasName(other);
                   }));
        };
        std::string unique = attribute.m_strName;
        for (int i = 1; i <= most && isTaken(unique); ++i) {
            const std::string end = "_" + std::to_string(i);
            // The name is cut, not the suffix, so the whole stays within MAX_FIELD_NAME. With a
            // limit of ten, "Code Descr" becomes "Code Des_1".
            unique = CutUtf8(attribute.m_strName, MAX_FIELD_NAME - end.size()) + end;
        }
        // The last resort when the suffixes up to 99 are used up. The number of columns grows with
        // each one added, so two such names differ.
        return isTaken(unique) ? "_Field_" + std::to_string(m_columns.size()) : unique;
    }

    // Brings the value into text first, then writes it according to the kind that the column has
    // by now, which may differ from the kind of the value. A value that is neither words nor
    // number leaves the cell blank.
    void WriteCell(int row, int column, const decltype(AttributesC::AttributeT::m_value)& value)
    {
        std::string text;
        if (const auto* words = std::get_if<std::string>(&value)) {
            text = *words;
        } else if (const auto* integer = std::get_if<int>(&value)) {
            text = std::to_string(*integer);
        } else if (const auto* number = std::get_if<double>(&value)) {
            // Enough for the largest finite double, which has 309 digits before the point, with
            // sign, decimals and the closing zero.
            std::array<char, 400> digits{};
            std::snprintf(digits.data(), digits.size(), "%.*f", DECIMALS, *number);
            text = digits.data();
        }
        ColumnT& target = m_columns[static_cast<std::size_t>(column)];
        if (text.empty()) {
            return;  // a new row is blank
        }
        // Some values of an attribute may be words, though others are numbers.
        if (std::holds_alternative<std::string>(value) && target.m_eKind != KindT::Text &&
            DBFAlterFieldDefn(m_table, column, target.m_strName.c_str(), 'C', TEXT_WIDTH, 0) != 0) {
            // Noted once the library has altered the column. It doesn't turn back into a number
            // column, so later numbers go in as text. If the library refuses, the words are left
            // out and the cell stays blank.
            target.m_eKind = KindT::Text;
            target.m_iWidth = TEXT_WIDTH;
        }
        if (target.m_eKind == KindT::Text) {
            // Cut between characters, so that a long text doesn't end in half of one.
            DBFWriteStringAttribute(m_table, row, column,
                                    CutUtf8(text, static_cast<std::size_t>(target.m_iWidth)).c_str());
        } else if (!std::holds_alternative<std::string>(value)) {
            WriteNumber(row, column, text);
        }
    }

    /// A number too long for its column would lose its last digits.
    void WriteNumber(int row, int column, const std::string& text)
    {
        // The length of -2147483648, the longest int. A value of nine digits thus widens an
        // integer column from 8 to 11 at once.
        constexpr int widerInteger = 11;
        constexpr int widest = 32;

        ColumnT& target = m_columns[static_cast<std::size_t>(column)];
        const int length = static_cast<int>(text.size());
        if (length > target.m_iWidth) {
            const bool isInteger = target.m_eKind == KindT::Integer;
            // A double column grows just as far as needed: 12345678901.5000 has 16 characters and
            // takes it from 15 to 16. Beyond 32 it doesn't grow.
            const int width = isInteger ? widerInteger : std::min(length, widest);
            if (DBFAlterFieldDefn(m_table, column, target.m_strName.c_str(), 'N', width, isInteger ? 0 : DECIMALS) !=
                0) {
                target.m_iWidth = width;
            }
        }
        if (length > target.m_iWidth) {
            // Still too long, or the library refused to widen: an empty cell is better than a
            // wrong number.
            DBFWriteNULLAttribute(m_table, row, column);
            return;
        }
        // Numbers stand at the right: 42 in a column of width 8 gets six blanks in front. The cell
        // is then exactly as wide as the column.
        std::string cell(static_cast<std::size_t>(target.m_iWidth - length), ' ');
        cell += text;
        DBFWriteAttributeDirectly(m_table, row, column, cell.data());
    }

    SHPHandle m_shapes;
    DBFHandle m_table;
    std::vector<ColumnT> m_columns;
};

ShpContainerC::ShpContainerC(const std::filesystem::path& folder, const StringC& prefix)
    : m_folder(folder), m_strPrefix(prefix)
{
    g_isGood = true;
    AllowManyFiles();
}

ShpContainerC::~ShpContainerC() = default;

// False means that the shape was not taken, because its set is not open or it has no points. True
// doesn't vouch for the disk: a failed write shows in IsGood.
bool ShpContainerC::Write(const ShpEntityC& shape)
{
    ShpFileSetC* set = GetSet(shape);
    if (set == nullptr || !VERIFY(!shape.m_x.empty())) {
        return false;
    }
    set->Write(shape);
    return true;
}

ShpContainerC::ShpFileSetC* ShpContainerC::GetSet(const ShpEntityC& shape)
{
    constexpr int longestCode = 31;

    // For example, the prefix "Job1" and a line with the code "Road" give "Job1_Line_Road";
    // without prefix and code it is just "Line".
    StringC name = m_strPrefix.IsEmpty() ? StringC() : m_strPrefix + L"_";
    name += GetKindWord(shape.m_eType);
    if (!shape.m_strCodeName.IsEmpty()) {
        name += L"_" + shape.m_strCodeName.Left(longestCode);
    }
    // Looked up by the full name before it is made fit for a file. A set that failed to open stays
    // in the map, so later shapes of that name fail at once and don't try again.
    auto& set = m_sets[name];
    if (set == nullptr) {
        // Codes that differ in letter case alone, or in what no file name may have, get files of their own.
        const StringC allowed = IO::Path::NormalizeFileName(name);
        const StringC folder(m_folder.string());
        StringC path = IO::Path::Combine(folder, allowed + L".shp");
        // Counts from 2 until the name is free: if Area_tree.shp exists, the next is
        // Area_tree(2).shp. Files left from before are thus not overwritten either.
        for (int i = 2; std::filesystem::exists(IO::Path::ToFilesystemPath(path)); ++i) {
            path.Format(L"%s(%d).shp", IO::Path::Combine(folder, allowed), i);
        }
        // The library puts .shx and .dbf in place of the ending for the other two files.
        set = std::make_unique<ShpFileSetC>(IO::Path::ToFilesystemPath(path).string(), shape.m_eType);
        g_isGood = g_isGood && set->IsOpen();
    }
    return set->IsOpen() ? set.get() : nullptr;
}

bool ShpContainerC::IsGood() const
{
    return g_isGood;
}

bool ShpContainerC::CloseFiles()
{
    // Destroying the sets closes their files, so the flag is read afterwards. A shape written
    // later would open a new set with a numbered name, as the old files exist by then.
    m_sets.clear();
    return g_isGood;
}

}  // namespace SHP
