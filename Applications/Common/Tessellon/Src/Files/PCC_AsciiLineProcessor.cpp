#include "PCC_AsciiLineProcessor.h"

#include "PCC_ReferenceSource.h"

#include <boost/spirit/include/qi.hpp>
#include <cstring>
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
    if (!qi::phrase_parse(line, line + std::strlen(line), qi::double_ >> qi::double_ >> qi::double_, qi::ascii::space,
                          x, y, z)) {
        return false;
    }
    m_X = x;
    m_Y = y;
    m_Z = z;
    return true;
}

bool PtsXYAsciiLineProcessor::ParseLine(const char* line)
{
    // Rules, because an expression kept by itself would refer to temporaries that are gone.
    using RuleT = qi::rule<const char*, qi::ascii::blank_type>;
    static const RuleT name = qi::lexeme[+~qi::char_(",;\t ")];
    static const RuleT separator = -qi::char_(",;");
    double x = 0.0;
    double y = 0.0;
    double z = 0.0;
    if (!qi::phrase_parse(line, line + std::strlen(line),
                          name >> separator >> qi::double_ >> separator >> qi::double_ >> separator >> qi::double_,
                          qi::ascii::blank, x, y, z)) {
        return false;
    }
    m_X = x;
    m_Y = y;
    m_Z = z;
    return true;
}

bool PtsYXAsciiLineProcessor::ParseLine(const char* line)
{
    if (!PtsXYAsciiLineProcessor::ParseLine(line)) {
        return false;
    }
    std::swap(m_X, m_Y);
    return true;
}

}  // namespace PCC
