/*
 * Gets a point out of one line of text, in three layouts. Create picks the reader for the file
 * type, and ParseLine writes the fields m_X, m_Y and m_Z only when the whole point has been read.
 * The plain layout takes three numbers. The layouts with a name try strict splitting at separators
 * and a looser grammar, and the YX variant reuses the XY reading and swaps the result.
 */
#include "PCC_AsciiLineProcessor.h"

#include "PCC_ReferenceSource.h"

#include <algorithm>
#include <array>
#include <boost/spirit/include/qi.hpp>
#include <cstring>
#include <optional>
#include <string_view>
#include <utility>

namespace PCC {

namespace qi = boost::spirit::qi;

std::unique_ptr<AsciiLineProcessor> AsciiLineProcessor::Create(int fileType)
{
    switch (fileType) {
        case RS_FromPts:
            return std::make_unique<PtsAsciiLineProcessor>();
        case RS_FromPtsXY:
            return std::make_unique<PtsXYAsciiLineProcessor>();
        case RS_FromPtsYX:
            return std::make_unique<PtsYXAsciiLineProcessor>();
        default:
            return nullptr;
    }
}

bool PtsAsciiLineProcessor::ParseLine(const char* line)
{
    double x = 0.0;
    double y = 0.0;
    double z = 0.0;
    // The end of the line needn't be reached, so "1 2 3 77" gives 1, 2, 3. The local variables
    // take what a failed match has already read.
    if (!qi::phrase_parse(line, line + std::strlen(line), qi::double_ >> qi::double_ >> qi::double_, qi::ascii::space,
                          x, y, z)) {
        return false;
    }
    m_X = x;
    m_Y = y;
    m_Z = z;
    return true;
}

namespace {

using NumbersT = std::array<double, 3>;

/// The three fields behind the first separator, when each of them is one number, with a decimal comma or point.
std::optional<NumbersT> ParseFields(std::string_view text, std::string_view separators)
{
    NumbersT numbers{};
    std::size_t begin = text.find_first_of(separators);
    for (double& number : numbers) {
        if (begin == std::string_view::npos) {
            return std::nullopt;
        }
        // In "A 1;2,5;3;4" the first field starts behind the first semicolon, so the numbers are
        // 2.5, 3 and 4. Fields behind the third are never looked at.
        const std::size_t end = text.find_first_of(separators, ++begin);
        std::string field(text.substr(begin, end == std::string_view::npos ? end : end - begin));
        std::ranges::replace(field, ',', '.');
        const char* place = field.data();
        const char* const fieldEnd = place + field.size();
        // The number must fill its field, apart from blanks around it: "3 m" and an empty field
        // both fail.
        if (!qi::phrase_parse(place, fieldEnd, qi::double_, qi::ascii::space, number) || place != fieldEnd) {
            return std::nullopt;
        }
        begin = end;
    }
    return numbers;
}

bool HasCommaBetweenDigits(std::string_view text)
{
    const auto isDigit = [](char character) { return character >= '0' && character <= '9'; };
    // Starts at 1 and stops before the last character, so both neighbours exist; a text of fewer
    // than three characters gives false.
    for (std::size_t i = 1; i + 1 < text.size(); ++i) {
        if (text[i] == ',' && isDigit(text[i - 1]) && isDigit(text[i + 1])) {
            return true;
        }
    }
    return false;
}

}  // namespace

bool PtsXYAsciiLineProcessor::ParseLine(const char* line)
{
    // Rules, because an expression kept by itself would refer to temporaries that are gone.
    static const qi::rule<const char*, qi::ascii::blank_type> name = qi::lexeme[+~qi::char_(",;\t ")];
    // The attr branch matches without using up a character, so blanks alone can separate, and the
    // result tells whether a comma, a semicolon or neither stood there.
    static const qi::rule<const char*, char(), qi::ascii::blank_type> separator = qi::char_(",;") | qi::attr(' ');

    const char* place = line;
    const char* const end = line + std::strlen(line);
    if (!qi::phrase_parse(place, end, name, qi::ascii::blank)) {
        return false;
    }
    std::optional<NumbersT> numbers = ParseFields(line, ";\t");
    if (!numbers) {
        const char* const first = place;
        NumbersT read{};
        char beforeSecond = ' ';
        char beforeThird = ' ';
        // Without the post-skip, place stays right behind the third number, and what is joined to
        // it can still be examined below.
        const bool isRead = qi::phrase_parse(
            place, end, qi::omit[separator] >> qi::double_ >> separator >> qi::double_ >> separator >> qi::double_,
            qi::ascii::blank, qi::skip_flag::dont_postskip, read[0], beforeSecond, read[1], beforeThird, read[2]);
        const bool hasCommas = beforeSecond == ',' && beforeThird == ',';
        // "Pt 7,1,2,3" is read here as 7, 1, 2, but splitting at commas takes "Pt 7" as the name
        // and gives 1, 2, 3. For "P 1,2,3" the split finds too few fields, and the numbers in read
        // are used.
        if (!isRead || hasCommas) {
            numbers = ParseFields(line, ",");  // the name may have blanks, and numbers behind them
        }
        // With decimal commas it would be anyone's guess which one ends a number. In remarks they do no harm.
        if (!numbers && isRead && (hasCommas || !HasCommaBetweenDigits({first, place + std::strcspn(place, " \t")}))) {
            numbers = read;
        }
        if (!numbers) {
            return false;
        }
    }
    m_X = (*numbers)[0];
    m_Y = (*numbers)[1];
    m_Z = (*numbers)[2];
    return true;
}

bool PtsYXAsciiLineProcessor::ParseLine(const char* line)
{
    if (!PtsXYAsciiLineProcessor::ParseLine(line)) {
        return false;
    }
    // Only after a success: otherwise the fields still hold the previous point, and the swap would
    // turn that one round.
    std::swap(m_X, m_Y);
    return true;
}

}  // namespace PCC
