/*
 * Finds what depends on a point and asks the user before the point is deleted or moved. FindUses
 * collects sentences from the records' own applications and results; DescribeUses adds computed
 * columns and levelling lines, for which it goes through the job. ConfirmDelete first turns away
 * points that must stay, then puts the sentences into one question. Moving takes the same path
 * with isMoved set, which changes what is said about lines. The lists of records must not be
 * empty, since their first entry gives the name and the job.
 */
#include "ABL_PointUse.h"

#include "ABL_EditorInputs.h"
#include "ABL_PointMean.h"
#include "ABL_PointPlace.h"
#include "ABL_PointRecords.h"
#include "ABL_PointRow.h"
#include "API_HostTexts.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbPointResRolenameFilter.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_LevelledStation.h"
#include "SDI_Position.h"

#include <algorithm>
#include <iterator>
#include <vector>

namespace ABL {
namespace {

/// The name that the user gave to a set or line; empty for records that only collect measurements.
StringC GetGivenName(const ODM::DbApplicationRefC& application)
{
    // The set name is looked up first and is returned when its field exists, even if a line name
    // exists too.
    for (const char* const key : {ODM::DbApplicationC::SET_NAME, ODM::DbApplicationC::LINE_NAME}) {
        ODM::DbVariantC name;
        if (application->GetGenericResult()->GetField(key, name)) {
            return name.GetWStringVal();
        }
    }
    return {};
}

struct PointUsesT {
    bool m_bMoved = false;               ///< asked for a point that gets other coordinates
    std::vector<StringC> m_sentences{};  ///< each once
    // Set when a use forbids deleting. CanDelete reads it; moving a point doesn't.
    bool m_bKept = false;

    void Add(const StringC& sentence)
    {
        if (std::ranges::find(m_sentences, sentence) == m_sentences.end()) {
            m_sentences.push_back(sentence);
        }
    }

    /// Its heights don't follow that of its start, which it takes with the first station.
    void AddLine(const ODM::DbApplicationRefC& line)
    {
        // For a deletion each line is told. For a move a line without results is passed over,
        // since it can still take the new height. A null line is told in both cases, with an empty
        // name.
        if (!m_bMoved || line.IsNull() || !line->GetPointResults().IsEmpty()) {
            Add(GUI::FormatText(0, m_bMoved ? HT_LineKeepsHeight : HT_LineStandsOnPoint,
                                line.IsNull() ? StringC() : GetGivenName(line)));
        }
    }
};

void AddUses(const ODM::DbTechnicalPointRefC& point, PointUsesT& uses)
{
    const ODM::DbApplicationRefC creator = point->GetApplication();
    // A levelled point belongs to its line: it is marked as kept, and its results are not looked
    // at. The creator may be null, which AddLine allows for.
    if (ODM::IsLevelled(point->GetStatus())) {
        uses.m_bKept = true;
        uses.AddLine(creator);
        return;
    }
    for (auto result = point->GetPointResults().Query(); !result.IsAtEnd(); result.Next()) {
        const ODM::DbApplicationRefC application = result.Get()->GetApplication();
        if (application.IsNull()) {
            continue;
        }
        PointUseAccessorC use;
        use.Attach(*application);
        // The application's own text comes before the name that the user gave. With neither, the
        // result adds no sentence.
        if (!use.GetText().IsEmpty()) {
            // Or-ed in, so that one keeping use is enough and a later one can't take it back.
            uses.m_bKept |= use.IsKeeping();
            uses.Add(use.GetText());
        } else if (const StringC name = GetGivenName(application); !name.IsEmpty()) {
            uses.Add(GUI::FormatText(0, HT_StandsOnPoint, name));
        }
    }
}

PointUsesT FindUses(const RecordsT& records, bool isMoved = false)
{
    // The braces fill the first member, so m_bMoved has to stay the first one in the struct.
    PointUsesT uses{isMoved};
    for (const auto& record : records) {
        AddUses(record, uses);
    }
    return uses;
}

/// Its start is no result of a levelling line, but a field of the line's record.
class LevellingLineC : public ODM::DbGenericResultAccessorC {
public:
    ODM::DbTechnicalPointRefC GetStart() const { return GetPointValue(ODM::DbApplicationC::LINE_START); }
};

/// For the user, who decides.
std::vector<StringC> DescribeUses(const RecordsT& records, bool isMoved = false)
{
    PointUsesT uses = FindUses(records, isMoved);
    // The searches below go through the whole job, because they look for the point in other
    // records' fields. All records are taken to be of one job, that of the first.
    ODM::DbDatabaseC* const job = records.front().GetDatabase();
    const ODM::DbPointResRolenameFilterC ofColumns(ODM::DbApplicationC::COMPUTED_POINT);
    for (auto result = ODM::DbPointResultExtentC(job).Query(&ofColumns); !result.IsAtEnd(); result.Next()) {
        const ODM::DbTechnicalPointRefC centre = result.Get()->GetTechnicalPoint();
        const RecordsT corners = FindSources(result.Get());
        // One common record is enough: of the corners A, B and C, deleting B alone reports the
        // column. A column whose centre is null or hidden is left out.
        const bool isMadeFrom = std::ranges::find_first_of(corners, records) != corners.end();
        if (isMadeFrom && !centre.IsNull() && !IsHidden(centre)) {
            uses.Add(GUI::FormatText(0, HT_ColumnOnPoint, centre->GetName()));
        }
    }
    const ODM::DbApplicationTypeFilterC levelling(ODM::DbApplicationC::AT_Heightrun);
    for (auto record = ODM::DbApplicationExtentC(job).Query(&levelling); !record.IsAtEnd(); record.Next()) {
        LevellingLineC line;
        line.Attach(*record.Get());
        if (std::ranges::find(records, line.GetStart()) != records.end()) {
            uses.AddLine(record.Get());
        }
    }
    return uses.m_sentences;
}

StringC Join(const std::vector<StringC>& texts, const wchar_t* separator)
{
    StringC joined;
    for (const StringC& text : texts) {
        joined += (joined.IsEmpty() ? StringC() : StringC(separator)) + text;
    }
    return joined;
}

/// Class, place and notes: several rows of a list may have the same id.
StringC Describe(const ODM::DbTechnicalPointRefC& point)
{
    SDI::PositionC position = point->GetPosition();
    ShowInGrid(position);
    std::vector<StringC> values = {GetClassText(point->GetCoordinateClass())};
    // These are indices into plan: 0 and 1 put the easting first, 1 and 0 the northing. The height
    // follows in either case, and a value that formats to nothing is dropped along with its comma.
    const auto [first, second] = InUserOrder(0, 1);
    const double plan[] = {position.GetEasting(), position.GetNorthing()};
    for (const double value : {plan[first], plan[second], position.GetHeight()}) {
        if (const StringC text = GUI::FormatValue(value); !text.IsEmpty()) {
            values.push_back(text);
        }
    }
    const ODM::DbTechnicalPointGenResultAccessorC annotations(*point);
    for (int i = 0; i < 4; ++i) {
        StringC note;
        annotations.GetPointAnnotation(i, note);
        if (!note.IsEmpty()) {
            values.push_back(WithoutMark(note));
        }
    }
    return Join(values, L", ") + L".";
}

/// The first record is the one that was chosen.
bool CanDelete(const RecordsT& records)
{
    // Uses FindUses and not DescribeUses, since columns and lines that start at the point are
    // worth a question but don't set m_bKept.
    const PointUsesT uses = FindUses(records);
    if (uses.m_bKept) {
        GUI::Tell(HT_PointStays,
                  GUI::FormatText(0, HT_PointStays, records.front()->GetName(), Join(uses.m_sentences, L" ")));
    }
    return !uses.m_bKept;
}

/// What was put to the place that these records alone say: it doesn't follow who measures the point anew.
StringC DescribeItemsLeft(const RecordsT& records)
{
    const auto id = records.front()->GetAbstractPoint();
    std::vector<StringC> items;
    // When a place is found, the list stays empty and so does the returned sentence, which
    // ConfirmDelete then leaves out.
    if (FindPlace(id, records).IsNull()) {
        std::ranges::transform(FindItemsAt(id), std::back_inserter(items),
                               [](const ODM::DbTechnicalPointRefC& item) { return item->GetName(); });
    }
    return items.empty() ? StringC() : GUI::FormatText(0, HT_ItemsStay, Join(items, L", "));
}

bool ConfirmDelete(const RecordsT& records, const StringC& more)
{
    // A point that must stay gets a message and no question.
    if (!CanDelete(records)) {
        return false;
    }
    const ODM::DbTechnicalPointRefC& point = records.front();
    std::vector<StringC> sentences = DescribeUses(records);
    // The description goes to the front, so that the user first reads which record is meant, then
    // what depends on it, the items left there, and last the caller's own sentence.
    sentences.insert(sentences.begin(), Describe(point));
    for (const StringC& sentence : {DescribeItemsLeft(records), more}) {
        if (!sentence.IsEmpty()) {
            sentences.push_back(sentence);
        }
    }
    return GUI::Ask(HT_ConfirmDelete, GUI::FormatText(0, HT_ConfirmDeletePoint, point->GetName(),
                                                      point.GetDatabase()->GetJobName(), Join(sentences, L" ")));
}

}  // namespace

bool CanDeletePoint(const ODM::DbTechnicalPointRefC& point)
{
    return CanDelete({point});
}

bool ConfirmDeletePoint(const ODM::DbTechnicalPointRefC& point, const StringC& more)
{
    return ConfirmDelete({point}, more);
}

bool ConfirmDeleteRow(const ODM::DbTechnicalPointRefC& record, const StringC& more)
{
    const auto records = FindRecordsOfRow(record);
    std::vector<StringC> sentences;
    // The chosen record is not counted: three records in the row give the number 2, and a single
    // one gives no sentence.
    if (const int others = static_cast<int>(records.size()) - 1; others > 0) {
        sentences.push_back(GUI::FormatText(0, HT_MeasurementsGoToo, others));
    }
    if (!more.IsEmpty()) {
        sentences.push_back(more);
    }
    return ConfirmDelete(records, Join(sentences, L" "));
}

bool ConfirmMovePoint(const ODM::DbTechnicalPointRefC& point)
{
    // A point without uses is moved without a question. Nothing is changed here; MovePoint does
    // that.
    const std::vector<StringC> uses = DescribeUses({point}, true);
    return uses.empty() ||
           GUI::Ask(HT_ConfirmMove, GUI::FormatText(0, HT_ConfirmMove, point->GetName(), Join(uses, L" ")));
}

void MovePoint(const ODM::DbTechnicalPointRefC& point, const SDI::PositionC& position)
{
    constexpr double samePlace = 0.001;  // typed as the screen shows it
    // Measured before SetPosition overwrites the old place. Both go through the grid, as either
    // may be stored in another system.
    const bool isElsewhere = GetSeparation(InGrid(point->GetPosition()), InGrid(position)) > samePlace;
    point->SetPosition(position);
    if (isElsewhere) {
        // A peg staked for the old place says nothing about the new one, so the mark is taken from
        // the point and from its mean. A shift of 0.0004, from typing a rounded 600000.000 over
        // 600000.0004, is within samePlace and keeps the mark.
        for (const auto& staked : {point, FindMeanOrSelf(point)}) {
            staked->SetFlags(0, ODM::DbTechnicalPointC::FL_Staked);
        }
    }
}

}  // namespace ABL
