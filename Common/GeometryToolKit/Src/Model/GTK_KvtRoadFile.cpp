/*
 * Reads the plan line or the height profile of a road from a text file of fixed-width words and
 * appends its elements to a reference line. The caller passes an empty line; the file is opened,
 * one header record is checked for its kind, and the records after it become points. A record
 * tells where an element begins and how it is shaped, so an element can be added only once the
 * next record has given its end. The first failure shows a message and ends the reading, which can
 * leave the line partly filled for the caller to discard.
 */
#include "GTK_KvtRoadFile.h"

#include "API_Assert.h"
#include "CTT_Compare.h"
#include "GMAT_Constants.h"
#include "GMAT_Length.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_Parabola2.h"
#include "GMP_TransitionCurve.h"
#include "GTK_Reference2D.h"
#include "GTK_Texts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IO_Path.h"

#include <charconv>
#include <cmath>

namespace GTK {
namespace {

// Numbers that open a word. W_Reserved only has to be present in a plan record; its value is not
// used.
enum WordT {
    W_Chainage = 11,
    W_Name = 41,
    W_Kind = 42,
    W_Format = 43,
    W_Element = 71,
    W_Parameter = 72,
    W_Reserved = 73,
    W_SecondParameter = 74,
    W_East = 81,
    W_North = 82,
    W_Height = 83,
};

// Both places count from the first character of a word. In "81..10+01234567 " the unit digit is
// the 0 at place 5 and the value begins with the plus at place 6, which makes 1234.567 metres.
constexpr std::size_t UNIT_PLACE = 5;
constexpr std::size_t VALUE_PLACE = 6;

/// Up to the first character that belongs to no number; nothing without any digit.
template <class NumberT>
std::optional<double> ToNumber(const std::string& text)
{
    NumberT number = 0;
    // from_chars accepts a minus but no plus, so a plus is skipped first. A number too large for
    // NumberT gives nothing either.
    const char* begin = text.c_str() + (text.starts_with('+') ? 1 : 0);
    const bool isNumber = std::from_chars(begin, text.c_str() + text.size(), number).ec == std::errc();
    return isNumber ? std::optional(static_cast<double>(number)) : std::nullopt;
}

}  // namespace

// A leading '*' means words of 24 characters from place 1, otherwise they are 16 wide from place
// 0. Only the beginnings of words are compared, so digits within a value can't pass for a word
// number.
std::size_t GtkKvtRecordC::FindWord(int word) const
{
    const bool isLong = m_strLine.starts_with('*');
    const std::size_t length = isLong ? 24 : 16;
    const std::string number = std::to_string(word);
    for (std::size_t place = isLong ? 1 : 0; place < m_strLine.size(); place += length) {
        if (m_strLine.compare(place, number.size(), number) == 0) {
            return place;
        }
    }
    return std::string::npos;
}

// Nothing if the word is absent or the line breaks off before the value; a line that ends exactly
// there gives an empty text instead. The value stops at the first blank.
std::optional<std::string> GtkKvtRecordC::GetWordText(int word) const
{
    const std::size_t place = FindWord(word);
    if (place == std::string::npos || place + VALUE_PLACE > m_strLine.size()) {
        return std::nullopt;
    }
    const std::string value = m_strLine.substr(place + VALUE_PLACE);
    return value.substr(0, value.find(' '));
}

// Takes the padding off the left: "+000CURVE" gives "CURVE". Padding alone gives an empty string,
// not nothing, which lets ReadAlignment tell a blank name from a missing word.
std::optional<std::string> GtkKvtRecordC::GetWordKeyword(int word) const
{
    const auto text = GetWordText(word);
    const std::size_t begin = text ? text->find_first_not_of("+0") : std::string::npos;
    return text ? std::optional(begin == std::string::npos ? std::string() : text->substr(begin)) : std::nullopt;
}

std::optional<double> GtkKvtRecordC::GetUnitsPerMetre() const
{
    const double foot = GMAT::GetLengthUnitInfo(GMAT::LU_UsSurveyFoot).m_dMetres;

    // The first of these words found sets the unit for all numbers of the record, chainage and
    // radius included. Without one of them, or with another unit digit, no number of the record
    // can be converted.
    for (const int word : {81, 82, 83, 35, 36}) {
        const std::size_t place = FindWord(word);
        if (place == std::string::npos) {
            continue;
        }
        switch (place + UNIT_PLACE < m_strLine.size() ? m_strLine[place + UNIT_PLACE] : ' ') {
            case '0':
                return 1000.0;
            case '1':
                return 1000.0 / foot;
            case '6':
                return 10000.0;
            case '7':
                return 10000.0 / foot;
            case '8':
                return 100000.0;
            default:
                return std::nullopt;
        }
    }
    return std::nullopt;
}

std::optional<double> GtkKvtRecordC::ToMetres(const std::optional<double>& number) const
{
    constexpr double largest = 1e10;  // also the flattest parabola stays below

    const auto unitsPerMetre = GetUnitsPerMetre();
    // A missing number or unit becomes GMP::UNDEFINED, which must not be below the limit, or it
    // would pass for a length. NaN fails the comparison as well.
    const double metres = number && unitsPerMetre ? *number / *unitsPerMetre : GMP::UNDEFINED;
    return std::abs(metres) < largest ? std::optional(metres) : std::nullopt;
}

// Parsing stops at a decimal point: "1234.9" in thousandths of a metre gives 1.234. GetWordReal
// keeps the fraction and serves coordinates and heights.
std::optional<double> GtkKvtRecordC::GetWordLong(int word) const
{
    return ToMetres(ToNumber<long long>(GetWordText(word).value_or("")));
}

std::optional<double> GtkKvtRecordC::GetWordReal(int word) const
{
    return ToMetres(ToNumber<double>(GetWordText(word).value_or("")));
}

bool GtkKvtRoadFileC::OpenFile(const StringC& path)
{
    // Kept before the attempt to open, because Refuse names the path.
    m_strPath = path;
    m_file.open(IO::Path::ToFilesystemPath(path), std::ios::binary);
    return m_file.is_open() || Refuse(FailureT::NotOpened);
}

// A line may end in LF, CR or CR LF; binary mode delivers these characters unchanged.
GtkKvtRecordC GtkKvtRoadFileC::ReadRecord()
{
    constexpr char endOfText = 0x1A;

    std::string line;
    for (char character = 0; m_file.get(character) && character != '\n';) {
        if (character == '\r') {
            if (m_file.peek() == '\n') {
                m_file.get();
            }
            break;
        }
        if (character != endOfText) {
            line += character;
        }
    }
    // fail() is set once a read finds no further character, so it marks a line cut off by the end
    // of the file. After a final CR, peek() sets only the end-of-file flag and the record still
    // counts as complete.
    return GtkKvtRecordC(line, m_file.fail());
}

std::optional<std::string> GtkKvtRoadFileC::ReadHeader(const char* kind)
{
    const GtkKvtRecordC header = ReadRecord();
    const auto name = header.GetWordKeyword(W_Name);
    // A missing kind or format word compares unequal to the expected text and is refused like a
    // wrong one.
    if (!name || header.GetWordKeyword(W_Kind) != kind || header.GetWordKeyword(W_Format) != "STACOORD") {
        Refuse(FailureT::OtherKind);
        return std::nullopt;
    }
    return name;
}

// The result is false for each failure, so that callers can report and fail in one expression.
bool GtkKvtRoadFileC::Refuse(FailureT failure) const
{
    const StringC name = IO::Path::GetFileName(m_strPath);
    const auto show = [](unsigned number, int text, const StringC& file) {
        GUI::Tell(number, GUI::FormatText(0, text, file), GUI::MessageDialogC::MT_Error);
    };
    switch (failure) {
        case FailureT::NotOpened:
            show(MSG_FileNotOpened, TX_FileNotOpened, m_strPath);
            break;
        case FailureT::OtherKind:
            show(MSG_NoRoadFile, TX_NoRoadFile, name);
            break;
        case FailureT::BadRecord:
            show(MSG_BadRecord, TX_BadRecord, name);
            break;
        case FailureT::BadElement:
            show(MSG_NotBuilt, TX_NotBuilt, name);
            break;
    }
    return false;
}

/// Where an element begins.
struct KvtPointT {
    std::string m_strElement;
    double m_dChainage;
    GMP::Point3DC m_place;  ///< in a profile the distance from the start of the line, and the height
    // The signed radius of an arc, the spiral parameter of SPIRIN and SPIROUT, or the start radius
    // of CURVEIN and CURVEOUT.
    double m_dParameter;
    // Used only as the end radius of CURVEIN and CURVEOUT.
    double m_dSecondParameter = 0.0;
};

bool GtkKvtRoadFileC::ReadElements(GtkReference2DC& line, const ReadPointT& read, AddElementT add)
{
    // The start of the element still open. Five records therefore make four elements.
    std::optional<KvtPointT> last;
    for (GtkKvtRecordC record = ReadRecord(); !record.IsEmpty(); record = ReadRecord()) {
        const auto point = read(record);
        // Only the end of the road may end the file within a line; elsewhere digits are missing.
        if (!point || (record.EndsFile() && point->m_strElement != "EOP")) {
            return Refuse(FailureT::BadRecord);
        }
        if (!last) {
            line.SetStartChainage(point->m_dChainage);
        } else if (!add(line, *last, *point)) {
            return Refuse(FailureT::BadElement);
        }
        last = point;
    }
    // Also reached when no record follows the header. The line is then still empty and the result
    // true, so the caller has to check for that.
    line.UpdateExtensions();
    return true;
}

namespace {

std::optional<KvtPointT> ReadPlanPoint(const GtkKvtRecordC& record)
{
    const auto element = record.GetWordKeyword(W_Element);
    const auto chainage = record.GetWordLong(W_Chainage);
    const auto east = record.GetWordReal(W_East);
    const auto north = record.GetWordReal(W_North);
    const auto parameter = record.GetWordLong(W_Parameter);
    const auto second = record.GetWordLong(W_SecondParameter);
    const bool isPart = element == "CURVEIN" || element == "CURVEOUT";
    const bool isCurved = isPart || element == "CURVE" || element == "SPIRIN" || element == "SPIROUT";
    // Words 72 and 73 must be there even for a straight, but their content matters only as far as
    // the element needs it.
    const bool hasParameters = record.GetWordText(W_Parameter) && record.GetWordText(W_Reserved) &&
                               (!isCurved || parameter) && (!isPart || second);
    if (!(isCurved || element == "STRAIGHT" || element == "EOP") || !chainage || !east || !north || !hasParameters) {
        return std::nullopt;
    }
    return KvtPointT{
        *element, *chainage, {*east, *north, GMP::UNDEFINED}, parameter.value_or(0.0), second.value_or(0.0)};
}

/// The file's coordinates are rounded: elements may miss their ends by this.
constexpr double FIT_TOLERANCE = 0.005;

bool AddArc(GtkReference2DC& reference, const GMP::Point3DC& from, const GMP::Point3DC& to, double radius,
            bool clockwise, double length)
{
    GMP::CircularArcC arc;
    const double halfChord = GMP::PlanDistance(from, to) / 2.0;
    radius = std::abs(radius);
    // Rounded ends can lie a little further apart than the diameter. With a chord of 20.004 and a
    // radius of 10.000, half the chord, 10.002, becomes the radius; a larger misfit goes to Create
    // unchanged.
    if (radius < halfChord && radius > halfChord - FIT_TOLERANCE) {
        radius = halfChord;
    }
    // More than half a circle: at a radius of 100 this begins beyond a length of 314.159.
    if (length > GMAT::PI * radius) {
        // The longer way round: the other turn has its centre.
        GMP::CircularArcC other;
        return other.Create(from, to, radius, !clockwise) == S_OK &&
               arc.Create(from, to, other.GetCenter(), clockwise) == S_OK && reference.AddSegment(arc) == 0;
    }
    return arc.Create(from, to, radius, clockwise) == S_OK && reference.AddSegment(arc) == 0;
}

bool AddAlignmentElement(GtkReference2DC& reference, const KvtPointT& start, const KvtPointT& end)
{
    // The length comes from the chainages, so the second record must lie further along the road
    // than the first.
    const double length = end.m_dChainage - start.m_dChainage;
    const double parameter = start.m_dParameter;
    const bool isClockwise = CTT::IsGreaterEqual(parameter, 0.0);
    const std::string& element = start.m_strElement;
    if (element == "STRAIGHT") {
        GMP::LineC line;
        return line.Create(start.m_place, end.m_place) == S_OK && reference.AddSegment(line) == 0;
    }
    if (element == "CURVE") {
        return AddArc(reference, start.m_place, end.m_place, parameter, isClockwise, length);
    }
    if (element == "EOP") {
        return false;  // nothing follows the end
    }
    // A parameter of 100 over a length of 50 ends in a radius of 200. Squaring drops the sign,
    // which has already given the turn.
    const double radius = parameter * parameter / length;
    // The straight end of a spiral has an undefined radius: the start for SPIRIN, the end for
    // SPIROUT. CURVEIN and CURVEOUT bring both radii along.
    const auto [startRadius, endRadius] = element == "SPIRIN" ? std::pair(GMP::UNDEFINED, radius)
                                          : element == "SPIROUT"
                                              ? std::pair(radius, GMP::UNDEFINED)
                                              : std::pair(std::abs(parameter), std::abs(start.m_dSecondParameter));
    GMP::TransitionCurveC spiral;
    return spiral.Create(start.m_place, end.m_place, startRadius, endRadius, length, isClockwise, FIT_TOLERANCE) ==
               S_OK &&
           reference.AddSegment(spiral) == 0;
}

std::optional<KvtPointT> ReadProfilePoint(const GtkKvtRecordC& record, double referenceChainage)
{
    const auto element = record.GetWordKeyword(W_Element);
    const auto chainage = record.GetWordLong(W_Chainage);
    const auto height = record.GetWordReal(W_Height);
    const auto parameter = record.GetWordLong(W_Parameter);
    const bool isCurved = element == "CURVE" || element == "PARABOLA";
    if (!(isCurved || element == "STRAIGHT" || element == "EOP") || !chainage || !height || (isCurved && !parameter)) {
        return std::nullopt;
    }
    // Distances count from the start of the plan: with a plan that starts at 1000, chainage 1250
    // lies at 250.
    return KvtPointT{
        *element, *chainage, {*chainage - referenceChainage, *height, GMP::UNDEFINED}, parameter.value_or(0.0)};
}

bool AddProfileElement(GtkReference2DC& profile, const KvtPointT& start, const KvtPointT& end)
{
    if (start.m_strElement == "STRAIGHT") {
        GMP::LineC line;
        return line.Create(start.m_place, end.m_place) == S_OK && profile.AddSegment(line) == 0;
    }
    if (start.m_strElement == "CURVE") {
        // Here a positive radius is a sag.
        return AddArc(profile, start.m_place, end.m_place, start.m_dParameter, start.m_dParameter <= 0.0, 0.0);
    }
    // EOP ends up here too and fails, so no record may follow the end of the road.
    GMP::Parabola2C parabola;
    return start.m_strElement == "PARABOLA" &&
           parabola.Create(start.m_place, end.m_place, start.m_dParameter) == S_OK && profile.AddSegment(parabola) == 0;
}

}  // namespace

bool GtkKvtAlignmentFileC::ReadAlignment(GtkReference2DC& reference, const StringC& path)
{
    if (!VERIFY(reference.IsEmpty()) || !OpenFile(path)) {
        return false;
    }
    const auto name = ReadHeader("HZALIGNM");
    if (!name) {
        return false;
    }
    // A header name made of padding alone is replaced by the name of the file.
    reference.SetName(name->empty() ? IO::Path::GetFileNameWithoutExtension(path) : StringC(*name));
    return ReadElements(reference, ReadPlanPoint, AddAlignmentElement);
}

// The plan has to be read first, since its start chainage is the zero of the distances here. The
// name in the header is checked for presence but not used.
bool GtkKvtProfileFileC::ReadProfile(GtkReference2DC& profile, const StringC& path, double referenceChainage)
{
    if (!VERIFY(profile.IsEmpty()) || !OpenFile(path) || !ReadHeader("VALIGNM")) {
        return false;
    }
    return ReadElements(
        profile, [=](const GtkKvtRecordC& record) { return ReadProfilePoint(record, referenceChainage); },
        AddProfileElement);
}

}  // namespace GTK
