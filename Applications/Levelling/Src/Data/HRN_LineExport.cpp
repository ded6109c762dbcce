/*
 * Turns levelling lines of a job into one file, either comma-separated text or XML. Both exports
 * do their work inside Read, which wraps it in one database transaction and gives no file when the
 * database fails or the progress is cancelled. The text export appends rows while VisitSights
 * walks through a line. The XML export first gathers point ids and sights of all lines in a model
 * and starts the converter afterwards.
 */
#include "HRN_LineExport.h"

#include "ABL_PointCode.h"
#include "API_HostTexts.h"
#include "EXPT_LxmlConverter.h"
#include "GUIEx_Progress.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_FileLength.h"
#include "GUI_Format.h"
#include "HRN_Records.h"
#include "HRN_Texts.h"
#include "ODM_DbError.h"
#include "ODM_DbPointResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbTransaction.h"
#include "SDI_OPTMeasData.h"

namespace HRN {
namespace {

using FieldsT = std::vector<StringC>;

/// What would end the field goes between quotation marks; feet and inches have some of their own.
std::string QuoteField(const StringC& field)
{
    const std::string text = field.ToUtf8();
    if (text.find_first_of(",\"\r\n") == text.npos) {
        return text;
    }
    std::string quoted = "\"";
    for (const char character : text) {
        // A quotation mark within the text is doubled, as readers of such files expect: 5'3" goes
        // out as "5'3""".
        quoted.append(character == '"' ? 2 : 1, character);
    }
    return quoted + '"';
}

// Empty fields at the end are dropped, so rows may be shorter than the column titles, while empty
// ones between others keep their comma: P1, nothing, x, nothing becomes P1,,x.
std::string MakeRow(FieldsT fields)
{
    while (fields.size() > 1 && fields.back().IsEmpty()) {
        fields.pop_back();
    }
    std::string row;
    for (const StringC& field : fields) {
        row += (row.empty() ? "" : ",") + QuoteField(field);
    }
    return row + "\r\n";
}

std::string MakeHeader(const ODM::DbApplicationRefC& line)
{
    ACS::DbApplSettingsAccessorC settings;
    settings.Attach(*line);
    // The order of the tests decides: a line that is both closed and adjusted is shown as
    // adjusted, and only one for which none of the three holds is open.
    const int status = settings.IsAdjusted() ? TX_Adjusted
                       : settings.IsClosed() ? TX_Closed
                       : settings.IsEnded()  ? TX_Ended
                                             : TX_Open;
    std::string header;
    const auto add = [&](const StringC& label, const StringC& value) {
        header += (label + StringC(": ") + value).ToUtf8() + "\r\n";
    };
    add(Text(TX_Line), settings.GetLineId());
    add(Text(TX_Description), settings.GetDescription());
    add(Text(TX_Operator), settings.GetOperator());
    add(StringC(0, MD_DATE_TOK), GUI::Date2String(line->GetCreationTime()));
    add(StringC(0, MD_TIME_TOK), GUI::Time2String(line->GetCreationTime()));
    add(Text(TX_Status), Text(status));
    // A line without a stored distance or balance gets zero here, not an empty value.
    add(Text(TX_TotalDistance), GUI::FormatFileLength(settings.GetTotalDistance().value_or(0.0), true));
    add(Text(TX_DistanceBalance), GUI::FormatFileLength(settings.GetDistanceBalance().value_or(0.0), true));

    // The order of these titles has to match the row built for a point below: four fields, three
    // lengths, four annotations, then the code and its attributes. The last title stands over the
    // first attribute; further attributes run on to its right without a title.
    return header + "\r\n" +
           MakeRow({StringC(0, HT_PointId), Text(TX_Role), StringC(0, MD_DATE_TOK), StringC(0, MD_TIME_TOK),
                    StringC(0, HT_ReflectorHeight), Text(TX_AxisAbovePoint), Text(TX_Elevation),
                    StringC(0, HT_Annotation1), StringC(0, HT_Annotation2), StringC(0, HT_Annotation3),
                    StringC(0, HT_Annotation4), Text(TX_Code), Text(TX_CodeAttributes)});
}

// Adds nothing for a point without a code; otherwise the name of the code and one field for each
// attribute the code describes.
void AddCode(FieldsT& fields, const ODM::DbTechnicalPointRefC& point)
{
    const ODM::DbCodeInstanceRefC given = ABL::GetPointCode(point);
    if (given.IsNull()) {
        return;
    }
    fields.push_back(given->GetCode()->GetName());
    const auto values = given->GetAttributeInstances();
    // The loop follows the descriptors of the code and not the values of the point, so that an
    // attribute without a value leaves an empty field and those after it stay in their columns.
    for (const auto& attribute : given->GetCode()->GetAttributeDescriptors()) {
        const auto value = std::ranges::find(values, attribute, &ODM::DbCodeAttributeInstanceRefC::GetDescriptor);
        const bool isEmpty = value == values.end() || (*value)->GetValue().IsNull();
        fields.push_back(isEmpty ? StringC() : ABL::FormatAttributeValue((*value)->GetValue()));
    }
}

/// @param lengths reflector height, height difference and elevation
std::string MakeRow(const ODM::DbTechnicalPointRefC& point, const StringC& role, const std::array<double, 3>& lengths)
{
    FieldsT fields = {point->GetName(), role, GUI::Date2String(point->GetTimeStamp()),
                      GUI::Time2String(point->GetTimeStamp())};
    for (const double length : lengths) {
        fields.push_back(GUI::FormatFileLength(length));
    }
    const ODM::DbTechnicalPointGenResultAccessorC annotations(point);
    for (int i = 0; i < 4; ++i) {
        // The new empty field is handed over by reference to be filled, so there are four
        // annotation fields whatever the point has, and the code always starts in the same column.
        annotations.GetPointAnnotation(i, fields.emplace_back());
    }
    AddCode(fields, point);
    return MakeRow(fields);
}

/// Without a mark at their beginning spreadsheets take files for those of an old code page.
void MarkAsUtf8(std::string& bytes)
{
    // Pure ASCII reads the same in either encoding and stays without the mark. The cast matters
    // where char is signed: byte 0xC3 would be -61 there and never reach 0x80.
    if (std::ranges::any_of(bytes, [](char byte) { return static_cast<unsigned char>(byte) >= 0x80; })) {
        bytes.insert(0, "\xEF\xBB\xBF");
    }
}

/// What the function makes of one state of the job.
template <class MakeT>
std::optional<ExportT> Read(const std::vector<ODM::DbApplicationRefC>& lines, GUIEx::ProgressI* progress, MakeT make)
{
    ODM::DbTransactionC transaction(lines.empty() ? nullptr : lines.front()->GetDatabase());
    transaction.Begin(0, 1);
    try {
        ExportT file = make();
        // Cancelling is looked at after the work, because a walk that was stopped still returns a
        // file, only a shorter one; without this test it would pass for a complete export.
        return progress != nullptr && progress->IsCanceled() ? std::nullopt : std::optional(std::move(file));
    } catch (const ODM::DbErrorC& error) {
        // The caller gets the same empty result as after cancelling. Exceptions of other types
        // pass through.
        transaction.HandleError(error);
        return std::nullopt;
    }
}

// Counts stored results, including those without a point that VisitSights leaves out, so the
// progress may end short of its maximum.
unsigned CountSights(const std::vector<ODM::DbApplicationRefC>& lines)
{
    unsigned count = 0;
    for (const ODM::DbApplicationRefC& line : lines) {
        count += static_cast<unsigned>(line->GetPointResults().Count());
    }
    return count;
}

// A backsight yields two rows, the point and then the station of the instrument, and the count
// goes up with each: one backsight and one foresight make three.
void AddRows(ExportT& file, const SightT& sight)
{
    // Without a measurement the reflector height goes out as zero, and so does a missing height
    // difference below; the station row passes on undefined values instead.
    const double reflector =
        sight.m_measurement.IsNull() ? 0.0 : sight.m_measurement->GetMeasData().GetReflectorHeight();
    file.m_bytes += MakeRow(sight.m_point, GetRoleText(sight),
                            {reflector, sight.m_heightDifference.value_or(0.0), GetElevation(sight.m_point)});
    ++file.m_iCount;
    if (sight.IsBacksight()) {
        file.m_bytes += MakeRow(sight.m_station, Text(TX_Station),
                                {GMP::UNDEFINED, GMP::UNDEFINED, sight.m_instrumentElevation.value_or(GMP::UNDEFINED)});
        ++file.m_iCount;
    }
}

}  // namespace

std::optional<ExportT> ExportText(const std::vector<ODM::DbApplicationRefC>& lines, GUIEx::ProgressI* progress)
{
    return Read(lines, progress, [&] {
        GUIEx::ProgressManager counter(progress);
        counter.SetMaximum(CountSights(lines));
        ExportT file;
        for (const ODM::DbApplicationRefC& line : lines) {
            file.m_bytes += MakeHeader(line);
            // A step that returns false ends the walk through this line only. The loop still goes
            // on to the next line, and Read throws the text away if the progress was cancelled.
            VisitSights(line, [&](const SightT& sight) {
                AddRows(file, sight);
                return counter.Step();
            });
            file.m_bytes += "\r\n";
        }
        // Has to wait for the last line, since a single character anywhere in the text decides
        // about the mark at its start.
        MarkAsUtf8(file.m_bytes);
        return file;
    });
}

std::optional<ExportT> ExportLandXml(const std::vector<ODM::DbApplicationRefC>& lines, const SDI::VersionC& version,
                                     GUIEx::ProgressI* progress)
{
    constexpr unsigned passes = 4;  // read, as points of the standard, as points and as sights of the maker's block

    // The model below needs the database of the first line. No lines give an empty file and not
    // the empty optional that stands for failure or cancelling.
    if (lines.empty()) {
        return ExportT();
    }
    EXPT::LxmlModelC model(lines.front()->GetDatabase(), version, progress);
    model.GetLxmlConfigModel().ApplyHostUnits();
    return Read(lines, progress, [&] {
        // Ten sights make a maximum of 40, of which the loop below uses up ten; the rest is left
        // to the conversion.
        model.GetProgress().SetMaximum(passes * CountSights(lines));
        for (const ODM::DbApplicationRefC& line : lines) {
            ACS::DbApplSettingsAccessorC settings;
            settings.Attach(*line);
            // Entered on its own, because a line without results has no sight that would bring
            // this point along.
            if (const auto first = settings.GetFirstBacksight(); !first.IsNull()) {
                model.AddPointId(first->GetUniqueId());
            }
            std::vector<SightT> sights;
            VisitSights(line, [&](SightT sight) {
                model.AddPointId(sight.m_point->GetUniqueId());
                // The station is not null even without a measurement: VisitSights then puts the
                // point itself in its place.
                model.AddPointId(sight.m_station->GetUniqueId());
                sights.push_back(std::move(sight));
                return model.GetProgress().Step();
            });
            model.AddLine(line, std::move(sights));
        }
        EXPT::LxmlConverterC(model).Convert();
        return ExportT{model.GetXml().TakeText(), model.GetCount()};
    });
}

}  // namespace HRN
