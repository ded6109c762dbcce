/*
 * Writes attempts to the competition log as text and reads them back into the list of marks.
 * FormatMark makes a block of header, athlete and result, and ReadLog expects these lines in the
 * same order, so a change of wording on one side needs the other. WriteMarkToLog first follows a
 * change of file, then adds the attempt to the list, and appends the block last.
 */
#include "API_File.h"
#include "ATH_AppModel.h"
#include "GMAT_DateTime.h"
#include "IO_IOException.h"
#include "IO_StreamReader.h"

#include <algorithm>
#include <string_view>

namespace ATH {
namespace {

std::string ToLines(const StringC& block)
{
    std::string lines;
    // Blocks must come with bare line feeds; a carriage return already in front of one would be
    // doubled.
    for (const char c : block.ToUtf8()) {
        lines += c == '\n' ? "\r\n" : std::string(1, c);
    }
    return lines;
}

/// The time of the attempt that the line begins; none for any other line.
std::optional<double> ReadHeader(const char* line)
{
    int year, month, day, hour, minute, second;
    // The name is skipped and doesn't count, so 6 means that the date and time were read in full.
    // It may have up to 64 letters and spaces; a digit in it makes the line no header.
    if (std::sscanf(line, ">>%*64[A-Za-z ](%4d-%2d-%2d %2d:%2d:%2d)", &year, &month, &day, &hour, &minute, &second) !=
        6) {
        return std::nullopt;
    }
    return GMAT::ComposeDateTime(year, month, day, hour, minute, second);
}

StringC ReadAthleteId(std::string_view line)
{
    constexpr std::string_view label = " Athlete ID: ";
    if (!line.starts_with(label)) {
        return {};
    }
    line.remove_prefix(label.size());
    // One space, because FormatMark puts one there; a further one belongs to the id.
    if (line.ends_with(' ')) {  // written behind the id
        line.remove_suffix(1);
    }
    return StringC(std::string(line));
}

double ReadMark(const char* line)
{
    constexpr double foul = -1.0;
    // The word Foul is no number, so the scan assigns nothing and -1 remains. Text behind a
    // number, such as the point, is ignored.
    double mark = foul;
    return std::sscanf(line, " %*[A-Za-z ]: %lf", &mark) == 1 ? mark : foul;
}

}  // namespace

StringC AppModelC::FormatTime(double time)
{
    long year, month, day, hour, minute;
    double second;
    GMAT::SplitDateTime(time, year, month, day, hour, minute, second);
    StringC text;
    text.Format(L"%04d-%02d-%02d %02d:%02d:%02d", year, month, day, hour, minute, static_cast<long>(second));
    return text;
}

StringC AppModelC::GetNowText()
{
    return FormatTime(GMAT::Now());
}

bool AppModelC::AppendToLog(const StringC& block) const
{
    return API::AppendToFile(GetConfigModel().GetLogFilePath(), ToLines(block));
}

StringC AppModelC::FormatMark() const
{
    StringC block;
    block.Format(L"\n>> %s distance measure (%s)\n Athlete ID: %s \n", GetEventName(), FormatTime(m_Event.m_dTime),
                 m_Event.m_strAthleteId);
    StringC result = L" Distance: Foul\n";
    if (m_Event.IsValid()) {
        result.Format(L" Distance: %f \tPoint: \t X = %f\t Y = %f\n", m_Event.m_dMark, m_currentPosition.GetX(),
                      m_currentPosition.GetY());
    }
    return block + result;
}

bool AppModelC::WriteMarkToLog()
{
    if (!GetConfigModel().m_bWriteLog) {
        return true;
    }
    if (m_Event.IsEmpty()) {
        return false;
    }
    FollowLog();  // or the attempt would join those of another competition
    if (IsLogged()) {
        return true;
    }
    AddMark(m_Event);  // it counts, also when the file can't be written or no scoreboard takes it
    if (!AppendToLog(FormatMark())) {
        return false;
    }
    // Set after a successful write alone: a failed one is tried again at the next call, where
    // AddMark replaces the entry rather than adding a second.
    m_logged = m_Event;
    return true;
}

bool AppModelC::WriteSetupToLog(int) const
{
    return false;
}

void AppModelC::ReadLog()
{
    m_marks.clear();
    if (const StringC path = GetConfigModel().GetLogFilePath(); m_strLogRead != path) {
        m_strLogRead = path;
        m_logged = {};  // that was another file
    }
    // Two letters tell the six events apart: a discus header begins with >> Di.
    const std::string key = ">> " + GetEventName().Left(2).ToUtf8();
    enum { NOTHING, ATHLETE, MARK } expected = NOTHING;
    try {
        IO::StreamReaderC reader(m_strLogRead);
        reader.Open(IO::StreamReaderC::SR_Text);
        while (const char* const line = reader.ReadLine()) {
            // A line that begins with > starts over in any state. After a header of this event the
            // next line is taken for the athlete and the one after it for the mark; other lines
            // are skipped.
            if (line[0] == '>') {
                const auto time = std::string_view(line).starts_with(key) ? ReadHeader(line) : std::nullopt;
                expected = time ? ATHLETE : NOTHING;
                if (time) {
                    m_marks.push_back({StringC(), *time, -1.0});
                }
            } else if (expected == ATHLETE) {
                m_marks.back().m_strAthleteId = ReadAthleteId(line);
                expected = MARK;
            } else if (expected == MARK) {
                MarkData mark = m_marks.back();
                mark.m_dMark = ReadMark(line);
                // The provisional entry has to go first: AddMark may put the mark in the place of
                // an earlier declaration, and the provisional one would remain as an extra foul.
                m_marks.pop_back();
                AddMark(mark);  // as when it was declared
                expected = NOTHING;
            }
        }
        reader.Close();
    } catch (const IO::IOException&) {
        return;  // what could be read counts
    }
    std::ranges::reverse(m_marks);
}

void AppModelC::FollowLog()
{
    // ReadLog notes the path before it opens the file, so one that can't be read isn't tried again
    // at each call.
    if (m_strLogRead != GetConfigModel().GetLogFilePath()) {
        ReadLog();
    }
}

}  // namespace ATH
