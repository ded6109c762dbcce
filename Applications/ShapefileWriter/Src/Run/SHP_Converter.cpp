/*
 * Turns points, lines and areas of a job into shapes with attribute columns and hands them to a
 * container that writes the files. WriteHeader makes the container and, if pictures are wanted,
 * the page writer; the writing methods depend on both, so it has to run first. Everything is made
 * in a hidden folder beside the destination, and WriteFooter swaps that in only after the files
 * are closed and the pictures copied. Convert clears up before and after, whatever the result.
 * Settings decide which columns a shape gets, while coordinates and lengths change from metres to
 * the user's unit on their way into it.
 */
#include "SHP_Converter.h"

#include "ABL_PointCode.h"
#include "ABL_PointRow.h"
#include "API_Log.h"
#include "GMP_CircularArc.h"
#include "GMP_Line.h"
#include "GMP_MultipointCurve.h"
#include "GUI_Format.h"
#include "ODM_DbApplication.h"
#include "ODM_DbCodeAttributeInstance.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeGroup.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbGenericResult.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "ODM_DbVariant.h"
#include "SHP_ConfigModel.h"
#include "SHP_FolderSwap.h"
#include "UTL_UtilitySettings.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace SHP {
namespace {

using F = FieldConfig;

const char* GetSourceText(int source)
{
    constexpr std::array words = {"", "OPT", "Level", "GNSS", "Office"};
    // Numbers outside 0 to 4 give an empty text instead of reading past the array; 3 gives "GNSS".
    return source >= 0 && source < static_cast<int>(words.size()) ? words[static_cast<std::size_t>(source)] : "";
}

const char* GetClassText(int coordinateClass)
{
    using P = SDI::PositionC;
    switch (coordinateClass) {
        case P::CC_Control:
            return "Control";
        case P::CC_Adjusted:
            return "Adjusted";
        case P::CC_Reference:
            return "Reference";
        case P::CC_Averaged:
            return "Averaged";
        case P::CC_Measured:
            return "Measured";
        case P::CC_Navigated:
            return "Navigated";
        case P::CC_Estimated:
            return "Estimated";
        // An empty text makes GetRoleText leave the word out, its blank included.
        default:
            return "";
    }
}

const char* GetSubclassText(int subclass)
{
    using P = SDI::PositionC;
    switch (subclass) {
        case P::CSC_GpsCode:
            return "Code";
        case P::CSC_GpsFloat:
            return "Float";
        case P::CSC_GpsPhase:
            return "Phase";
        case P::CSC_Level:
            return "Level";
        case P::CSC_GpsHiddenPoint:
            return "Hidden point";
        case P::CSC_GpsXrtk:
            return "Phase xRTK";
        case P::CSC_PppConverging:
            return "PPP converging";
        case P::CSC_PppConverged:
            return "PPP converged";
        default:
            return "";
    }
}

StringC GetRoleText(const SDI::PositionC& position)
{
    std::string role = GetSourceText(position.GetInstrumentGroup());
    for (const std::string word :
         {GetSubclassText(position.GetCoordinateSubClass()), GetClassText(position.GetCoordinateClass())}) {
        // A blank goes in only between two words that exist. Source 3 with a float solution of
        // class measured gives "GNSS Float Measured"; source 0 without a known subclass gives just
        // "Measured".
        role += (role.empty() || word.empty() ? "" : " ") + word;
    }
    return StringC(role);
}

StringC FormatDateTime(double time)
{
    return GUI::Date2String(time) + L" " + GUI::Time2String(time);
}

bool IsItem(const ODM::DbTechnicalPointRefC& record)
{
    // The ids count from 0, as in AddAnnotations, so this is the text that goes out as the third
    // annotation.
    constexpr int itemId = 2;
    StringC note;
    ODM::DbTechnicalPointGenResultAccessorC(*record).GetPointAnnotation(itemId, note);
    return note.BeginsWith(ODM::DbApplicationC::ITEM_ID_MARK);
}

/// What was typed keeps a code of its own when it is measured, and the attributes are with the code that it was
/// measured with. Another code there is that of a check, but an item has it as its own.
ODM::DbCodeInstanceExtentC FindCodes(const std::vector<ODM::DbTechnicalPointRefC>& records)
{
    // There has to be at least one record; the first one stands for the point here and in
    // WritePoint.
    const ODM::DbTechnicalPointRefC& point = records.front();
    const auto own = point->GetCodeInstances();
    const auto measured = point->GetAbstractPoint()->GetCodeInstances();
    // One record without the own-code flag is enough for the point to count as measured.
    const bool isMeasured = std::ranges::any_of(records, [](const ODM::DbTechnicalPointRefC& record) {
        return (record->GetStatus() & ODM::DbTechnicalPointC::TS_OwnCode) == 0;
    });
    if (!isMeasured || measured.IsEmpty()) {
        return own;
    }
    // A point without a code of its own takes the measured one. With "TREE" as its own and "CHECK"
    // as measured it keeps "TREE", unless one of the records is an item; then "CHECK" is taken.
    const bool isSame = own.IsEmpty() || own.Query().Get()->GetCode() == measured.Query().Get()->GetCode();
    return isSame || std::ranges::any_of(records, IsItem) ? measured : own;
}

/// Longer names end in their number, so that those with one beginning stay apart.
std::string MakeColumnName(const std::string& attribute, std::size_t number)
{
    if (attribute.size() <= MAX_FIELD_NAME) {
        return attribute;
    }
    // The end counts towards the limit. If that were 10, "Description" as attribute 3 would become
    // "Descript~3", and as attribute 12 "Descrip~12".
    const std::string end = "~" + std::to_string(number);
    return CutUtf8(attribute, MAX_FIELD_NAME - end.size()) + end;
}

}  // namespace

ShpConverterC::ShpConverterC(const EXP::BaseConfigC& config, const ShpConfigModelC& settings)
    : BaseConverterC(config),
      m_settings(settings),
      m_dEastingFactor(UTL::UtilitySettingsC::Get().GetEastingFlipped() ? -1.0 : 1.0),
      m_dNorthingFactor(UTL::UtilitySettingsC::Get().GetNorthingFlipped() ? -1.0 : 1.0)
{
}

ShpConverterC::~ShpConverterC() = default;

std::filesystem::path ShpConverterC::GetFolder(const EXP::BaseConfigC& config)
{
    return config.m_outputPath / config.m_strOutputName.ToUtf8();
}

EXP::ResultT ShpConverterC::Convert()
{
    // An unfinished folder left by an earlier run has to go first, because WriteHeader fails when
    // it finds one of the same name.
    SettleExports(GetConfig().m_outputPath);
    const EXP::ResultT result = BaseConverterC::Convert();
    // Closes what an early end has left open; nothing of it is wanted.
    m_pContainer.reset();
    m_pImages.reset();
    // After a failed or cancelled run this removes the unfinished folder; after a good one
    // SwapFolder has already moved it away. It has to follow the two resets, so that no file in
    // there is still in use.
    SettleExports(GetConfig().m_outputPath);
    return result;
}

EXP::ResultT ShpConverterC::WriteHeader()
{
    m_newFolder = GetUnfinishedFolder(GetFolder(GetConfig()));
    std::error_code error;
    // The result is also false for a folder that already exists, so a new export is never mixed
    // with leftovers that could not be removed.
    if (!std::filesystem::create_directory(m_newFolder, error)) {
        return EXP::RC_NotWritten;
    }
    // Codes are remembered for one run only; the next one reads their names and attributes from
    // the job again.
    m_codes.clear();
    m_pContainer = std::make_unique<ShpContainerC>(m_newFolder, GetConfig().m_strOutputName);
    // Without the images field the pointer stays null, and IsWritable, WriteFooter and AddImages
    // each test for that.
    if (IsOn(F::FI_Images)) {
        m_pImages = std::make_unique<ImagesToHtmlC>(GetConfig().m_pJob, m_newFolder);
    }
    return EXP::RC_Ok;
}

bool ShpConverterC::IsWritable() const
{
    return m_pContainer->IsGood() && (m_pImages == nullptr || m_pImages->IsGood());
}

EXP::ResultT ShpConverterC::WriteFooter()
{
    // The files must be closed before their folder is moved. An error met earlier, in a shape file
    // or a page, also ends the export here, while the previous one is still untouched.
    if (!m_pContainer->CloseFiles() || !IsWritable()) {
        return EXP::RC_NotWritten;
    }
    if (m_pImages != nullptr) {
        // The pages are already written, but the pictures are only copied below, so their total
        // size is checked against the free space first.
        if (const EXP::ResultT result = GetInfo().CheckSpace(m_newFolder, m_pImages->GetTotalSize());
            result != EXP::RC_Ok) {
            return result;
        }
        if (!m_pImages->CopyImages(GetInfo())) {
            // CopyImages returns false for a failed copy as well as for a cancel; as long as
            // IsGood holds, it is reported as a cancel.
            return m_pImages->IsGood() ? EXP::RC_Cancelled : EXP::RC_NotWritten;
        }
    }
    // The last point at which a cancel leaves the earlier export alone, since SwapFolder below
    // starts to replace it.
    if (!GetInfo().ReportProgress(100, EXP::ProgressI::PS_Exporting)) {
        return EXP::RC_Cancelled;
    }
    return SwapFolder(m_newFolder, GetFolder(GetConfig()), GetConfig().m_strOutputName) ? EXP::RC_Ok
                                                                                        : EXP::RC_NotWritten;
}

bool ShpConverterC::IsOn(int field) const
{
    return m_settings.GetField(field).m_bOn;
}

void ShpConverterC::AddString(ShpEntityC& shape, int field, const StringC& value) const
{
    if (IsOn(field)) {
        shape.AddString(m_settings.GetField(field).m_strName, value);
    }
}

void ShpConverterC::AddLength(ShpEntityC& shape, int field, double metres) const
{
    if (IsOn(field)) {
        // Callers pass metres and must not convert them beforehand; the area in WriteFeature is
        // the one exception.
        shape.AddDouble(m_settings.GetField(field).m_strName, GUI::ToUserDistance(metres));
    }
}

void ShpConverterC::AddVertex(ShpEntityC& shape, double x, double y, double z) const
{
    // A flipped axis changes its sign, so an easting of 100 m becomes -100 m before the unit is
    // applied.
    shape.m_x.push_back(GUI::ToUserDistance(x * m_dEastingFactor));
    shape.m_y.push_back(GUI::ToUserDistance(y * m_dNorthingFactor));
    // The height is kept only when the dimension setting is 1. A missing height becomes 0.0, so
    // that the three lists stay equally long and NaN does not reach the file.
    shape.m_z.push_back(m_settings.GetDimensions() != 1 || GMP::IsNAN(z) ? 0.0 : GUI::ToUserDistance(z));
}

bool ShpConverterC::WritePoint(const SDI::PositionC& position, const RecordsT& records)
{
    const ODM::DbTechnicalPointRefC& point = records.front();
    const ODM::DbAbstractPointRefC id = point->GetAbstractPoint();
    const StringC name = id->GetPointId();
    ShpEntityC shape;
    shape.m_eType = ST_Point;
    AddVertex(shape, position.GetEasting(), position.GetNorthing(), position.GetHeight());
    AddString(shape, F::FI_PointId, name);
    AddString(shape, F::FI_DateTime, FormatDateTime(point->GetTimeStamp()));
    AddString(shape, F::FI_PointRole, GetRoleText(position));
    AddCodeAttributes(shape, FindCodes(records));
    AddAnnotations(shape, records);
    // The same factor as in AddVertex, so that the column agrees with the shape's coordinate.
    AddLength(shape, F::FI_Easting, position.GetEasting() * m_dEastingFactor);
    AddLength(shape, F::FI_Northing, position.GetNorthing() * m_dNorthingFactor);
    AddLength(shape, F::FI_Height, position.GetHeight());
    AddQualities(shape, position);
    // Pictures may hang on any of the records, so the ids of all of them go to the one page of
    // this point.
    std::vector<unsigned> owners;
    std::ranges::transform(records, std::back_inserter(owners), &ODM::DbTechnicalPointRefC::GetUniqueId);
    AddImages(shape, ODM::DbImgImageInstanceC::IOT_POINT, owners, name);
    return m_pContainer->Write(shape);
}

bool ShpConverterC::WriteLine(const ODM::DbFeatureRefC& line)
{
    return WriteFeature(line, ST_Line);
}

bool ShpConverterC::WriteArea(const ODM::DbFeatureRefC& area)
{
    return WriteFeature(area, ST_Area);
}

bool ShpConverterC::WriteFeature(const ODM::DbFeatureRefC& feature, ShapeTypeT type)
{
    // Null when the geometry is not a polycurve; the check before AddPolycurve catches that, so
    // until then the pointer must be tested before use.
    auto line = feature->GetGeometry().Cast<GMP::PolycurveC>();
    if (!line.IsNull() && !line->GetSpatialReference()->IsGrid()) {
        line = ToGrid(*line);
    }
    ShpEntityC shape;
    shape.m_eType = type;
    // The order matters: each test relies on the one before it, and AddPolycurve is also the step
    // that fills in the vertices. A line that fails is logged and left out, and nothing of it
    // reaches the container.
    if (line.IsNull() || !line->IsValid() || !AddPolycurve(shape, *line)) {
        API::Log("SHP_Layerdrop", 4, "Line '%s': unhandled geometry type!", feature->GetName());
        return false;
    }
    const bool isArea = type == ST_Area;
    if (IsOn(F::FI_PointCount)) {
        // Asked of the line itself and not of the vertex list, where arcs are already split into
        // chords.
        shape.AddInteger(m_settings.GetField(F::FI_PointCount).m_strName, static_cast<int>(line->GetPointCount()));
    }
    AddLength(shape, isArea ? F::FI_Perimeter : F::FI_Length, line->GetLength());
    if (isArea) {
        // One conversion happens here and the second in AddLength. With feet, 100 square metres
        // become 328.08 and then 1076.39 square feet.
        AddLength(shape, F::FI_Area, GUI::ToUserDistance(line->GetArea()));  // twice, since it is square
    }
    const ODM::DbCodeInstanceExtentC codes = feature->GetCodeInstances();
    const auto first = ODM::DbTechnicalPointExtentC(GetConfig().m_pJob).Find(line->GetFromPoint()->GetVertexId());
    // The feature's own codes come first; without them those of its first point are used. If that
    // point is not in the job either, the empty list is passed on and adds no columns.
    if (!codes.IsEmpty() || first.IsNull()) {
        AddCodeAttributes(shape, codes);
    } else {
        AddCodeAttributes(shape, first->GetCodeInstances());
    }
    AddString(shape, isArea ? F::FI_AreaId : F::FI_LineId, feature->GetName());
    AddString(shape, F::FI_DateTime, FormatDateTime(feature->GetCreationTime()));
    AddImages(shape, ODM::DbImgImageInstanceC::IOT_FEATURE, {feature->GetUniqueId()}, feature->GetName());
    return m_pContainer->Write(shape);
}

/// Of a line in latitudes and longitudes: its vertices are points of the job, and those know their place in the grid.
/// The others are left out.
GMP::RefCountPtrC<GMP::PolycurveC> ShpConverterC::ToGrid(const GMP::PolycurveC& line) const
{
    // Gives nothing when the job has no such point or the point has no grid position.
    const auto find = [&](const GMP::Point3DC& vertex) -> std::optional<GMP::Point3DC> {
        const auto point = ODM::DbTechnicalPointExtentC(GetConfig().m_pJob).Find(vertex.GetVertexId());
        const auto position = point.IsNull() ? std::nullopt : GetGridPosition(point->GetPosition());
        if (!position) {
            return std::nullopt;
        }
        GMP::Point3DC place(position->GetEasting(), position->GetNorthing(), position->GetHeight());
        // WriteFeature later looks up the first point of the converted line by this id to find its
        // codes.
        place.SetVertexId(vertex.GetVertexId());
        return place;
    };

    auto converted = GMP::RefCountPtrC<GMP::GeometryBaseC>(GMP::GeometryBaseC::Create(line.GetGeometryType()))
                         .Cast<GMP::PolycurveC>();
    std::optional<GMP::Point3DC> from;
    const auto add = [&](const GMP::Point3DC& end, const GMP::CircularArcC* arc) {
        const auto to = find(end);
        // An arc is rebuilt from its new ends, with the radius made positive because the direction
        // is passed separately. If there is no arc, or it cannot be made, a straight line takes
        // its place.
        if (GMP::CircularArcC round; from && to && arc != nullptr &&
                                     round.Create(*from, *to, std::abs(arc->GetRadius()), arc->IsClockwise()) == S_OK) {
            converted->AddSegment(round);
        } else if (GMP::LineC straight; from && to && straight.Create(*from, *to) == S_OK) {
            converted->AddSegment(straight);
        }
        // An end without a place leaves the start where it was, so the next known vertex is joined
        // to the last known one: with A, B, C and B unknown, the result is a straight line from A
        // to C.
        from = to ? to : from;
    };
    for (unsigned i = 0; i < line.GetSegmentCount(); ++i) {
        GMP::RefCountPtrC<GMP::SegmentC> segment;
        if (line.GetSegment(i, segment) != S_OK || segment->IsEmpty()) {
            continue;
        }
        // The start is looked up only until a first place is known; from then on a segment begins
        // at the last end that was found.
        from = from ? from : find(*segment->GetFromPoint());
        const auto* curve = dynamic_cast<const GMP::MultipointCurveC*>(segment.Get());
        // Vertices count from 1 here. They are passed without an arc, so the curve becomes
        // straight pieces between them, and its end point follows after the loop. For other kinds
        // of segment the pointer is null and the loop does not run.
        for (unsigned vertex = 1; curve != nullptr && vertex <= curve->GetPointCount(); ++vertex) {
            add(curve->GetVertex(vertex), nullptr);
        }
        add(*segment->GetToPoint(), dynamic_cast<const GMP::CircularArcC*>(segment.Get()));
    }
    return converted;
}

bool ShpConverterC::AddPolycurve(ShpEntityC& shape, const GMP::PolycurveC& line)
{
    m_vertices.SetPolycurve(line);
    for (const GMP::Point3DC& vertex : m_vertices.GetVertices()) {
        AddVertex(shape, vertex.GetX(), vertex.GetY(), vertex.GetZ());
    }
    // The part indexes fit only because the vertices were added one for one to an empty shape. The
    // closing vertex below goes to the end and shifts none of them.
    shape.m_parts = m_vertices.GetParts();
    if (shape.m_eType == ST_Area && !shape.m_x.empty()) {
        // Closed by its point id alone; a ring has to end where it began.
        const GMP::Point3DC& first = m_vertices.GetVertices().front();
        const GMP::Point3DC& last = m_vertices.GetVertices().back();
        // Only the plan position is compared. A triangle that comes with three different corners
        // leaves with four vertices, the last equal to the first; one that already returns to its
        // start gets no second copy.
        if (first.GetX() != last.GetX() || first.GetY() != last.GetY()) {
            AddVertex(shape, first.GetX(), first.GetY(), first.GetZ());
        }
    }
    // A single vertex is no line; WriteFeature then drops the feature.
    return shape.m_x.size() > 1;
}

const ShpConverterC::CodeT& ShpConverterC::GetCode(const ODM::DbCodeInstanceRefC& instance)
{
    const ODM::DbCodeDescriptorRefC descriptor = instance->GetCode();
    // The descriptor is read from the job only when its id comes up for the first time; later
    // instances of the code get the stored entry.
    const auto [found, isNew] = m_codes.try_emplace(descriptor->GetUniqueId());
    CodeT& code = found->second;
    if (isNew) {
        code.m_strName = descriptor->GetName();
        code.m_strDescription = descriptor->GetDescription();
        code.m_strGroup = descriptor->GetGroup()->GetName();
        for (const auto& attribute : descriptor->GetAttributeDescriptors()) {
            // The order in this list gives the attributes their numbers in
            // AddCodeInstanceAttributes.
            code.m_attributes.push_back({attribute, attribute->GetName(), attribute->GetValueType()});
        }
    }
    return code;
}

void ShpConverterC::AddCodeAttributes(ShpEntityC& shape, const ODM::DbCodeInstanceExtentC& codes)
{
    // The last one decides about the file.
    for (auto hit = codes.Query(); !hit.IsAtEnd(); hit.Next()) {
        const ODM::DbCodeInstanceRefC instance = hit.Get();
        const CodeT& code = GetCode(instance);
        // The columns added in this round belong to this code; the empty owner after the loop ends
        // that, so that columns added later are not counted as the code's.
        shape.SetOwner(code.m_strName.ToUtf8());
        const std::pair<int, const StringC*> texts[] = {{F::FI_Code, &code.m_strName},
                                                        {F::FI_CodeDescription, &code.m_strDescription},
                                                        {F::FI_CodeGroup, &code.m_strGroup}};
        for (const auto& [field, text] : texts) {
            if (!text->IsEmpty()) {
                AddString(shape, field, *text);
            }
        }
        // A code without a name does not wipe out the name that an earlier one has set.
        if (!code.m_strName.IsEmpty()) {
            shape.m_strCodeName = code.m_strName;
        }
        if (IsOn(F::FI_CodeAttributes) && !code.m_attributes.empty()) {
            AddCodeInstanceAttributes(shape, code, instance);
        }
    }
    shape.SetOwner({});
}

void ShpConverterC::AddCodeInstanceAttributes(ShpEntityC& shape, const CodeT& code,
                                              const ODM::DbCodeInstanceRefC& instance) const
{
    using enum API::ValueTypeT;

    instance->GetGenericResult()->GetFieldCount();  // reads all values at once
    // The number goes up for empty values too, so an attribute keeps its number, and with it its
    // column, in every instance of the same code.
    for (std::size_t number = 1; const CodeT::AttributeT& attribute : code.m_attributes) {
        const ODM::DbVariantC value = ODM::DbCodeAttributeInstanceC(*instance, attribute.m_descriptor).GetValue();
        const bool isLength = value.GetUnit() == ODM::DbVariantC::VU_Length;
        const StringC text = isLength ? ABL::FormatAttributeValue(value) : StringC(value.GetWStringVal());
        // Without the encode setting, name and value share one numbered text column, such as
        // "Attr. 2" with "Height=1.5"; an empty value still gives "Height=". Otherwise each
        // attribute has a column under its own name.
        if (!m_settings.IsEncodeFieldOn()) {
            shape.AddString("Attr. " + std::to_string(number), attribute.m_strName + L"=" + text);
        } else if (const std::string name = MakeColumnName(attribute.m_strName.ToUtf8(), number); !text.IsEmpty()) {
            if (value.GetValueType() == VT_Long) {
                shape.AddInteger(name, value.GetIntVal());
            } else if (value.GetValueType() == VT_Real) {
                shape.AddDouble(name, ABL::GetAttributeNumber(value));
            } else {
                shape.AddString(name, text);
            }
        } else if (m_settings.IsExportEmptyOn()) {
            // There is no value to ask for its type, so the one declared in the descriptor
            // decides; that way the column can have a fitting type even where this shape has
            // nothing to put in it.
            shape.AddEmpty(name, attribute.m_iValueType == VT_Long   ? KindT::Integer
                                 : attribute.m_iValueType == VT_Real ? KindT::Double
                                                                     : KindT::Text);
        }
        ++number;
    }
}

void ShpConverterC::AddQualities(ShpEntityC& shape, const SDI::PositionC& position) const
{
    using P = SDI::PositionC;

    const std::pair<int, P::QualityKindT> qualities[] = {
        {F::FI_Quality3D, P::QK_Space}, {F::FI_Quality2D, P::QK_Plan}, {F::FI_Quality1D, P::QK_Height}};
    for (const auto& [field, kind] : qualities) {
        // A quality that the position cannot give is left out, since the 0.0 it starts with would
        // look like a perfect one.
        if (double metres = 0.0; position.GetCoordinateQuality(kind, metres)) {
            AddLength(shape, field, metres);
        }
    }
    const std::pair<int, P::AxisT> axes[] = {{F::FI_QualityEasting, P::AX_Easting},
                                             {F::FI_QualityNorthing, P::AX_Northing}};
    for (const auto& [field, axis] : axes) {
        if (double metres = 0.0; position.GetSigma(axis, metres)) {
            AddLength(shape, field, metres);
        }
    }
}

void ShpConverterC::AddAnnotations(ShpEntityC& shape, const RecordsT& records) const
{
    constexpr int annotations = 4;

    std::array<StringC, annotations> texts;
    for (const ODM::DbTechnicalPointRefC& record : records) {
        const ODM::DbTechnicalPointGenResultAccessorC accessor(*record);
        if (accessor.GetResult()->GetFieldCount() == 0) {
            continue;
        }
        for (int i = 0; i < annotations; ++i) {
            // The first record with a text wins, for each annotation separately. If record 1 has
            // only the first annotation and record 2 has the first and third, the first comes from
            // record 1 and the third from record 2.
            if (StringC& text = texts[static_cast<std::size_t>(i)]; text.IsEmpty()) {
                accessor.GetPointAnnotation(i, text);
            }
        }
    }
    for (int i = 0; i < annotations; ++i) {
        if (const StringC& text = texts[static_cast<std::size_t>(i)]; !text.IsEmpty()) {
            // Relies on the four annotation fields having consecutive numbers.
            AddString(shape, F::FI_Annotation1 + i, ABL::WithoutMark(text));
        }
    }
}

void ShpConverterC::AddImages(ShpEntityC& shape, ODM::DbImgImageInstanceC::OwnerTypeT kind,
                              const std::vector<unsigned>& owners, const StringC& name)
{
    if (m_pImages == nullptr) {
        return;
    }
    // The page is written at once, but the pictures it shows arrive only with CopyImages in
    // WriteFooter. An empty path means there are none, and the shape gets no column for them.
    if (const StringC page = m_pImages->WritePage(kind, owners, name); !page.IsEmpty()) {
        AddString(shape, F::FI_Images, page);
    }
}

}  // namespace SHP
