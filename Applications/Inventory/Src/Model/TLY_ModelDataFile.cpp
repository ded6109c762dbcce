/*
 * Checks the chosen inventory data file against the job and the loaded code rules and makes its
 * items available. ValidateInventoryDataFile closes the previous file, then CheckItems reads the
 * new one line by line. A description line becomes a code in m_inventoryDataCodelist, and the item
 * lines after it are checked against that code until the next description. The first fault is told
 * and ends the reading, after which codelist and file are dropped again. CheckItem also uses
 * m_codelist, so ValidateCodeRulesFile has to run before for newly chosen rules to count.
 */
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "IO_File.h"
#include "TLY_AskJob.h"
#include "TLY_DataText.h"
#include "TLY_Fault.h"
#include "TLY_Folder.h"
#include "TLY_JobCode.h"
#include "TLY_Message.h"
#include "TLY_Model.h"

#include <algorithm>
#include <charconv>
#include <limits>
#include <ranges>

namespace TLY {
namespace {

// In characters: a value of 48 passes, one of 49 is refused.
constexpr int LONGEST_VALUE = 48;

// Removes one leading minus at most. The view points into value, which has to outlive it.
std::wstring_view WithoutSign(const StringC& value)
{
    std::wstring_view text = value.c_str();
    text.remove_prefix(text.starts_with(L'-') ? 1 : 0);
    return text;
}

bool IsDigit(wchar_t character)
{
    return character >= L'0' && character <= L'9';
}

/// As far as the job keeps them: bar codes and numbers of meters have more digits.
bool IsInteger(const StringC& value)
{
    // Read as long long, so that a number just beyond int can be told from a valid one: 2147483647
    // passes, 2147483648 doesn't. Still longer ones fail in from_chars.
    constexpr long long largest = std::numeric_limits<int>::max();
    const std::string text = ToBytes(value);
    const char* const end = text.data() + text.size();
    long long number = 0;
    const auto [rest, error] = std::from_chars(text.data(), end, number);
    // The whole text has to be used up, so 12a and 12.0 are refused. So is +5, as from_chars takes
    // no plus sign.
    return error == std::errc() && rest == end && -largest <= number && number <= largest;
}

bool IsNumber(const StringC& value)
{
    const std::wstring_view number = WithoutSign(value);
    const auto digits = std::ranges::count_if(number, IsDigit);
    const auto points = std::ranges::count(number, L'.');
    // Digits and points together must make up the whole text. In -12.5 three digits and one point
    // fill the four characters behind the sign; 12,5 and 1e5 have one character too many, and a
    // single point has no digit.
    return digits > 0 && points <= 1 && static_cast<std::size_t>(digits + points) == number.size();
}

/// The end of 12,05, which stands in the next column and makes the line longer than its description; empty without.
StringC GetDecimalComma(const std::vector<StringC>& fields, std::size_t column, std::size_t columns)
{
    const auto isWhole = [](const StringC& text) {
        return !text.IsEmpty() && std::ranges::all_of(WithoutSign(text), IsDigit);
    };
    const bool isLonger =
        std::ranges::any_of(fields | std::views::drop(columns), [](const StringC& field) { return !field.IsEmpty(); });
    // A line is longer only if a field with text stands behind the described columns. This is
    // tested first, as it also proves that column + 1 exists for a described column. With three
    // columns and the fields 12, 05, Oak, A, column 0 gives ,05.
    return isLonger && isWhole(fields[column]) && isWhole(fields[column + 1]) ? L"," + fields[column + 1] : StringC();
}

/// Also one with characters that the file can't write.
ODM::DbCodeDescriptorRefC FindJobCode(ODM::DbDatabaseC* job, const StringC& field)
{
    // The exact name is tried first, so a code whose name is written unchanged wins over one that
    // only looks alike in the file.
    if (const auto code = ODM::DbCodeDescriptorC::Find(job, field); !code.IsNull()) {
        return code;
    }
    std::vector<ODM::DbCodeDescriptorRefC> codes;
    for (auto all = ODM::DbCodeDescriptorExtentC(job).Query(); !all.IsAtEnd(); all.Next()) {
        // Only point codes are candidates for the looser comparison. They are collected first
        // because FindWritten searches a list.
        if (all.Get()->GetKind() == ODM::DbCodeDescriptorC::CK_Point) {
            codes.push_back(all.Get());
        }
    }
    const auto found = FindWritten(codes, field, [](const auto& code) { return code->GetName(); });
    return found != codes.end() ? *found : ODM::DbCodeDescriptorRefC();
}

/// The titles of the attributes, without those of the columns that the export adds behind them.
std::vector<StringC> GetAttributeTitles(const DataLineC& description, const std::vector<JobAttributeT>& attributes,
                                        const std::vector<StringC>& ownColumns)
{
    std::vector<StringC> titles = description.GetFields();
    // An attribute may have the name of such a column; what is there twice was added.
    const auto isAdded = [&](const StringC& title) {
        // Counts in titles as it is at that moment, so blocks already cut off no longer make a
        // name appear twice.
        return std::ranges::count(titles, title) > 1 ||
               std::ranges::find(attributes, title, &JobAttributeT::m_strName) == attributes.end();
    };
    const auto getTitle = [](int text) { return StringC(0, text); };
    const std::vector<StringC> columns[] = {
        ownColumns,
        {getTitle(HT_Easting), getTitle(HT_Northing), getTitle(HT_HeightLabel)},
        {getTitle(HT_Longitude), getTitle(HT_Latitude), getTitle(HT_HeightLabel)},
        {getTitle(HT_PointId)},
        {getTitle(HT_Date), getTitle(HT_EventTime)},
    };  // the last ones first
    for (const std::vector<StringC>& added : columns) {
        // Each block is optional and is cut off only if it stands complete at the end. Species,
        // Easting, Northing, Height becomes Species when one of the last three isn't an attribute
        // of the job or occurs twice. If all three are attributes and occur once, they stay. An
        // empty list of own columns removes nothing, since any_of is false for it.
        if (titles.size() >= added.size() && std::equal(added.rbegin(), added.rend(), titles.rbegin()) &&
            std::ranges::any_of(added, isAdded)) {
            titles.resize(titles.size() - added.size());
        }
    }
    return titles;
}

}  // namespace

bool InventoryModelC::ValidateInventoryDataFile()
{
    // The old codelist and file go first, so FindDataItem finds nothing of them if no file is
    // chosen or the user goes on without a missing one.
    m_inventoryDataCodelist.reset();
    m_oInventoryDataFile.Close();
    if (!VERIFY(!m_strLastInventoryDataFile.IsEmpty())) {
        return false;
    }
    if (m_strLastInventoryDataFile == StringC(0, HT_None)) {
        return true;
    }
    if (!IO::File::Exists(
            GetFilePath(m_eLastInventoryDataFilesDevice, FD_Inventory, m_strLastInventoryDataFile + L".tly"))) {
        return AskWithoutFile(m_strLastInventoryDataFile);
    }
    if (CheckItems()) {
        return true;
    }
    // CheckItems may have opened the file and added some codes before the fault; without this,
    // FindDataItem would go on using them.
    m_inventoryDataCodelist.reset();
    m_oInventoryDataFile.Close();
    return false;
}

bool InventoryModelC::CheckItems()
{
    const StringC& file = m_strLastInventoryDataFile;
    if (!m_oInventoryDataFile.Open(GetFilePath(m_eLastInventoryDataFilesDevice, FD_Inventory, file + L".tly"))) {
        const auto [number, text, inserts] = GetOpenFault(m_oInventoryDataFile, file);
        Tell(number, text, inserts[0], inserts[1], inserts[2]);
        return false;
    }
    std::optional<DataLineC> line = m_oInventoryDataFile.GetItemDataDescription();
    if (!line) {
        Tell(8426, M_DataNotDescribed, file);
        return false;
    }
    m_inventoryDataCodelist.emplace();
    std::size_t columns = 0;
    // The pointer leads into the codelist and is replaced at each description, the only place
    // where this loop adds a code. Until the first valid description it is null, which ends the
    // check.
    for (const CodeC* code = nullptr; line; line = m_oInventoryDataFile.ReadNextLine()) {
        if (line->IsDescription()) {
            code = ProcessItemDataDescription(*line);
            columns = line->GetFields().size();
        }
        // The reason has been told by the method that failed, so nothing more is said here.
        if (code == nullptr || (!line->IsDescription() && !CheckItem(*line, *code, columns))) {
            return false;
        }
    }
    // Indexed only after each line has passed.
    m_oInventoryDataFile.IndexItems();
    return true;
}

const CodeC* InventoryModelC::ProcessItemDataDescription(const DataLineC& line)
{
    const StringC& file = m_strLastInventoryDataFile;
    if (line.GetKey().IsEmpty()) {
        Tell(8423, M_DataDescription, file);
        return nullptr;
    }
    return AskJob([&]() -> const CodeC* {
        const auto descriptor = FindJobCode(GetJob(), line.GetKey());
        if (descriptor.IsNull()) {
            Tell(8412, M_CodeNotInJob, file, line.GetKey(), m_strCodelistName);
            return nullptr;
        }
        // Takes the job's name instead of the one in the file, so two spellings of the same code
        // are found as a repeat, and the rules can be looked up by the same name.
        CodeC code(descriptor->GetName());
        if (m_inventoryDataCodelist->FindCode(code.GetName()) != nullptr) {
            Tell(8435, M_DataCodeTwice, file, code.GetName());
            return nullptr;
        }
        const std::vector<JobAttributeT> attributes = ReadJobAttributes(descriptor);
        for (const StringC& name : GetAttributeTitles(line, attributes, GetOwnColumns())) {
            // The order of the titles is kept, because CheckItem matches attributes and values by
            // position.
            const auto found = FindWritten(attributes, name, &JobAttributeT::m_strName);
            if (found == attributes.end()) {
                Tell(8413, M_AttributeNotInJob, file, name, code.GetName(), m_strCodelistName);
                return nullptr;
            }
            AttributeC attribute(found->m_strName, found->m_eType);
            // The choices go into one filter, which CheckItem reads with front(). No filter means
            // that the type decides about the value.
            if (!found->m_choices.empty()) {
                AttributeChoiceListFilterC choices;
                std::ranges::for_each(found->m_choices, [&choices](const StringC& value) { choices.AddValue(value); });
                attribute.AddAttributeChoiceListFilter(choices);
            }
            code.AddAttribute(attribute);
        }
        // Gives the address of the code in the list, not of the local one.
        return &m_inventoryDataCodelist->AddCode(code);
    });
}

// First looks at each value by itself, for length, choice and type, then at values that depend on
// each other through the rules. Empty values are skipped in both passes, so a missing mandatory
// value isn't refused here.
bool InventoryModelC::CheckItem(const DataLineC& item, const CodeC& code, std::size_t columns) const
{
    const StringC& file = m_strLastInventoryDataFile;
    const auto refuse = [](unsigned number, TextT text, const auto&... inserts) {
        Tell(number, text, inserts...);
        return false;
    };
    const auto& attributes = code.GetAttributes();
    const std::vector<StringC> fields = item.GetFields();
    const std::vector<StringC> values = ReadDataValues(fields, code);

    for (std::size_t i = 0; i < values.size(); ++i) {
        const StringC& value = values[i];
        const AttributeC& attribute = attributes[i];
        if (value.IsEmpty()) {
            continue;
        }
        if (value.GetLength() > LONGEST_VALUE) {
            return refuse(8429, M_DataValueTooLong, file, item.GetKey());
        }
        // A choice list goes before the type: a number that isn't among the choices is refused,
        // and one that is needs no further test.
        if (const auto& choices = attribute.GetChoiceListFilters(); !choices.empty()) {
            if (!choices.front().HasValue(value)) {
                return refuse(8430, M_DataNoChoice, file, m_strCodelistName, value, attribute.GetName(),
                              code.GetName());
            }
        } else if (attribute.GetValueType() == AVT_Integer && !IsInteger(value)) {
            return refuse(8431, M_DataNoInteger, file, value, item.GetKey());
        } else if (attribute.GetValueType() == AVT_Real) {
            // If 12,05 was split at its comma, 12 alone would pass and the values behind it would
            // be read one column too far. Put together again, the text fails in IsNumber and the
            // message shows the whole number.
            const StringC number = value + GetDecimalComma(fields, i, columns);
            if (!IsNumber(number)) {
                return refuse(8432, M_DataNoNumber, file, number, item.GetKey());
            }
        }
    }

    // Null if no rules are loaded or they don't contain this code; the loop below then doesn't
    // run.
    const CodeC* rules = m_codelist.FindCode(code.GetName());
    for (std::size_t i = 0; rules != nullptr && i < values.size(); ++i) {
        const StringC name = attributes[i].GetName();
        const AttributeC* ruled = rules->FindAttribute(name);
        if (values[i].IsEmpty() || ruled == nullptr) {
            continue;
        }
        for (const AttributeChoiceListFilterC& filter : ruled->GetChoiceListFilters()) {
            const StringC parentName = filter.GetParentAttributeName();
            const auto parent = std::ranges::find(attributes, parentName, &AttributeC::GetName) - attributes.begin();
            // A parent that the description lacks has the position behind the last attribute and
            // gets an empty text, like a parent without a value. Both are refused, as the filter
            // can't be judged.
            const StringC parentValue =
                parent < std::ssize(values) ? values[static_cast<std::size_t>(parent)] : StringC();
            if (parentValue.IsEmpty()) {
                return refuse(8433, M_DataParentMissing, file, m_strLastCodeRulesFile, parentName, item.GetKey(), name);
            }
            // Only filters for the parent's present value count. If the rules allow Oak under
            // Tree, Pine is refused there, but this filter says nothing under Shrub.
            if (parentValue == filter.GetParentAttributeValue() && !filter.HasValue(values[i])) {
                return refuse(8434, M_DataAgainstRules, file, m_strLastCodeRulesFile, name, parentName, item.GetKey());
            }
        }
    }
    return true;
}

}  // namespace TLY
