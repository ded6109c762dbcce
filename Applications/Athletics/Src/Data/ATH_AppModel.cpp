/*
 * Carries an attempt from measurement to declaration, scoreboard and ranking. The distance
 * measured last and the attempt are held apart: SetCurrentMark keeps the first, SetTimeAndMark
 * fills the second, and SetState turns the decision into the sign of the mark before the observers
 * hear of it. StoreEvent and RestoreSavedEvent keep a copy, so that the attempt before can be
 * corrected. AddMark merges declarations into a list, and MakeRanking works out places from such a
 * list.
 */
#include "ATH_AppModel.h"

#include "API_Assert.h"
#include "GMAT_DateTime.h"
#include "TBL_InterfaceOutput.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

namespace ATH {

double AppModelC::GetPlanScale()
{
    return SDI::OPTCorrectionC::ConvertPPMToScaleFactor(TPI::Sensor()->GetCorrection().GetPpm());
}

void AppModelC::Reset()
{
    m_iState = AS_Started;
    m_dCurrentMark = NO_MARK;
    m_points.clear();
    m_currentPosition.Clear();
    m_Event = {};
}

void AppModelC::SetState(int state)
{
    m_iState = state;
    // The distance survives a foul as a negative number: 62.5 becomes -62.5, and declaring the
    // attempt valid afterwards brings 62.5 back.
    if (state == AS_Valid) {
        m_Event.m_dMark = std::abs(m_Event.m_dMark);
    } else if (state == AS_Foul) {
        m_Event.m_dMark = -std::abs(m_Event.m_dMark);
        // A foul can be declared without a measurement, but an attempt without a time counts as
        // empty and could not be logged.
        if (m_Event.m_dTime < 0.0) {
            m_Event.m_dTime = GMAT::Now();
        }
    }
    m_subject.Notify(state);
}

void AppModelC::SetCurrentMark(double mark)
{
    // Six decimals, like %f in the log. 71.2349996 becomes 71.235 and stays so when cut to three
    // decimals; unrounded it would be cut to 71.234 now, but to 71.235 once read back.
    constexpr double steps = 1e6;  // in a metre
    m_dCurrentMark = IsNone(mark) ? NO_MARK : std::round(mark * steps) / steps;
}

void AppModelC::SetTimeAndMark(double time, double mark)
{
    m_Event.m_dTime = time;
    m_Event.m_dMark = mark;
}

void AppModelC::ClearEvent()
{
    m_Event = {};
    m_dCurrentMark = NO_MARK;
    m_currentPosition.Clear();
}

void AppModelC::StoreEvent()
{
    VERIFY(!m_Event.IsEmpty());
    m_EventSaved = m_Event;
    m_strSavedIn = GetConfigModel().m_strLogFile;
    m_savedPosition = m_currentPosition;
}

void AppModelC::RestoreSavedEvent()
{
    VERIFY(!m_EventSaved.IsEmpty());
    m_Event = m_EventSaved;
    // A foul comes back with its distance above 0, ready for a new decision; a missing mark stays
    // missing.
    if (!IsNone(m_Event.m_dMark)) {
        m_Event.m_dMark = std::abs(m_Event.m_dMark);
    }
    m_dCurrentMark = m_Event.m_dMark;
    m_currentPosition = m_savedPosition;
}

/// The same attempt with another decision or under another athlete: the later declaration counts. A foul of somebody
/// else doesn't take away a valid one: in older files the next athlete's has the time of the attempt before.
void AppModelC::AddMark(const MarkData& mark)
{
    // In days, like the times. Just under a second, so 12:00:05.9 still matches the 12:00:05 from
    // the log, while 12:00:05 and 12:00:06 stay two attempts.
    constexpr double second = 0.999 / 86400.0;  // the log cuts them
    const auto find = [&](auto isSame) {
        return std::ranges::find_if(m_marks, [&](const MarkData& other) {
            return std::abs(other.m_dTime - mark.m_dTime) < second && isSame(other);
        });
    };
    // The athlete's own entry is looked for first. Otherwise somebody else's foul at the same time
    // could be overwritten, and this athlete would be listed twice.
    auto known = find([&](const MarkData& other) { return other.m_strAthleteId == mark.m_strAthleteId; });
    if (known == m_marks.end()) {
        known = find([&](const MarkData& other) { return !other.IsValid() || other.m_dMark == mark.m_dMark; });
    }
    if (known != m_marks.end()) {
        *known = mark;
    } else {
        m_marks.push_back(mark);
    }
}

double AppModelC::ComputeMark(const GMP::Point3DC&)
{
    return NO_MARK;
}

StringC AppModelC::ShowMark(double mark, int decimals) const
{
    StringC text;
    if (mark > 0.0) {
        // Cut first, because the format rounds: at two decimals 8.999 becomes 8.99 and is shown
        // so, not as 9.00.
        text.Format(StringC("%." + std::to_string(decimals) + "f"), TruncateDecimals(mark, decimals));
    }
    return text;
}

bool AppModelC::SendResult(const StringC& athleteId, bool isValid, double mark) const
{
    const AppConfigModelC& config = GetConfigModel();
    if (!config.m_bOutput) {
        return true;
    }
    StringC message;
    if (config.m_nMessageFormat == AppConfigModelC::MF_Record) {
        message = FormatSentence(athleteId, isValid, mark);
    } else if (config.m_nMessageFormat != AppConfigModelC::MF_Mark) {
        return false;
    } else if (isValid) {
        // Six characters between the control bytes, for a foul as well: 8.5 goes out as two spaces
        // and 8.50. The format rounds, so a mark that is to be cut must come in cut.
        message.Format(L"\x02%6.2f\x03\r\n", mark);
    } else {
        message = L"\x02     x\x03\r\n";
    }
    const std::string bytes = message.ToCodePage();
    return TBL::InterfaceOutputC::Send(static_cast<unsigned char>(config.m_uPort), bytes.data(),
                                       static_cast<int>(bytes.size()));
}

StringC AppModelC::FormatSentence(const StringC& athleteId, bool isValid, double mark) const
{
    constexpr int longestId = 20;
    const auto format = [](const wchar_t* pattern, double value) {
        StringC text;
        text.Format(pattern, value);
        return text;
    };
    // Fields without a value stay empty but keep their commas, so the number of fields is the same
    // for a foul and a vault.
    const bool hasPosition = isValid && m_iEvent != AE_PoleVault && !m_currentPosition.IsEmpty();
    long year, month, day, hour, minute;
    double second;
    // The time comes from the present attempt, not from an argument, so the attempt must not be
    // cleared before it is sent.
    GMAT::SplitDateTime(m_Event.m_dTime, year, month, day, hour, minute, second);

    StringC fields;
    fields.Format(L"ATH01,1.0,%s,%d,%d,,%s,%s,%s,%04d,%02d,%02d,%02d,%02d,%02d", athleteId.Left(longestId), m_iEvent,
                  isValid ? 1 : 0, isValid ? format(L"%.2f", mark) : StringC(),
                  hasPosition ? format(L"%.4f", m_currentPosition.GetX()) : StringC(),
                  hasPosition ? format(L"%.4f", m_currentPosition.GetY()) : StringC(), year, month, day, hour, minute,
                  static_cast<long>(second));

    // Over the fields alone: the commas between them don't count.
    const std::string bytes = fields.ToCodePage();
    // Exclusive or of the bytes, written as two hexadecimal digits: A,B gives 41 xor 42, which is
    // 03. The dollar sign and the comma before the checksum are added later and don't enter it.
    const int checksum = std::accumulate(bytes.begin(), bytes.end(), 0, [](int sum, char c) {
        return c == ',' ? sum : sum ^ static_cast<unsigned char>(c);
    });
    StringC sentence;
    sentence.Format(L"$%s,%02X\r\n", fields, checksum);
    return sentence;
}

bool CompareByDistance(const AppModelC::MarkData& a, const AppModelC::MarkData& b)
{
    // Two fouls go by time, whatever distances they keep. In other pairs the larger mark is in
    // front, which also puts a valid one before a foul, whose mark isn't above 0.
    return (a.IsValid() || b.IsValid()) && a.m_dMark != b.m_dMark ? a.m_dMark > b.m_dMark : a.m_dTime < b.m_dTime;
}

bool CompareByAthlete(const AppModelC::MarkData& a, const AppModelC::MarkData& b)
{
    return a.m_strAthleteId == b.m_strAthleteId ? a.m_dTime < b.m_dTime : a.m_strAthleteId < b.m_strAthleteId;
}

RankingT MakeRanking(const AppModelC::MarksT& marks, int decimals, bool areBars)
{
    struct AthleteT {
        AppModelC::MarkData m_best;
        std::vector<double> m_results;
    };
    AppModelC::MarksT valid;
    std::ranges::copy_if(marks, std::back_inserter(valid), &AppModelC::MarkData::IsValid);
    std::ranges::stable_sort(valid, CompareByDistance);
    std::vector<AthleteT> athletes;
    // The best come first, so the first mark found for an athlete is the best, and further ones
    // are appended in falling order. For bars nothing is appended and the best height alone
    // decides.
    for (const AppModelC::MarkData& mark : valid) {
        const auto known = std::ranges::find_if(
            athletes, [&mark](const AthleteT& other) { return other.m_best.m_strAthleteId == mark.m_strAthleteId; });
        const double result = TruncateDecimals(mark.m_dMark, decimals);
        if (known == athletes.end()) {
            athletes.push_back({mark, {result}});
        } else if (!areBars) {
            known->m_results.push_back(result);
        }
    }
    // Vectors compare element by element, and a longer one beats its own beginning: 8.10 and 7.95
    // come before 8.10 and 7.90, and these before 8.10 alone. The stable sort leaves equal
    // athletes in the order of their uncut best marks, then of time.
    std::ranges::stable_sort(athletes, std::greater(), &AthleteT::m_results);
    RankingT ranking;
    const std::vector<double>* before = nullptr;
    for (const AthleteT& athlete : athletes) {
        ranking.m_marks.push_back(athlete.m_best);
        // A shared place uses up the next one: when the first two are equal, the places are 1, 1,
        // 3.
        const bool isShared = before != nullptr && *before == athlete.m_results;
        ranking.m_places.push_back(isShared ? ranking.m_places.back() : static_cast<int>(ranking.m_marks.size()));
        before = &athlete.m_results;
    }
    return ranking;
}

}  // namespace ATH
