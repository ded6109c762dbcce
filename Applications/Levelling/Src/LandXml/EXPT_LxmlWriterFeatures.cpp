/*
 * Writes the Feature elements that hang extra data on points, lines and setups: codes with
 * attributes, annotations, line work flags and the setup type. WriteFeature opens the element, the
 * WriteProperty calls fill it, and the method that asked for it ends it. The free functions turn
 * record values into texts; for one setup method the text depends on options, which are found
 * through the program linked to the setup. The writers test for themselves whether features are
 * on, but WriteFeature doesn't.
 */
#include "ABL_PointCode.h"
#include "EXPT_LxmlWriter.h"
#include "ODM_DbApplication.h"
#include "ODM_DbApplicationTypeFilter.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbResectionResultAccessor.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "SDI_OPTSetupData.h"

#include <array>

namespace EXPT {
namespace {

constexpr std::array LINE_STYLES = {"Solid", "Dash", "Dot", "DashDot", "DashDotDot"};

}  // namespace

StringC GetColourText(const ODM::DbFeatureC& line)
{
    StringC colour;
    // Pads to six hex digits, so 255 becomes 0x0000FF.
    colour.Format(L"0x%06X", line.GetColour());
    return colour;
}

const char* GetStyleText(const ODM::DbFeatureC& line)
{
    // A negative style turns into a huge unsigned number, so this one comparison catches it as
    // well as a style of 5 or more; both fall back to Solid.
    const auto style = static_cast<std::size_t>(line.GetLineStyle());
    return LINE_STYLES[style < LINE_STYLES.size() ? style : 0];
}

// Maps the unique ID of each setup to its program. One query per type from 10071 to 10078 fills
// it; try_emplace keeps the first hit, so if several programs share a setup, one with the lowest
// type stays.
std::unordered_map<unsigned, ODM::DbApplicationRefC> ReadSetupPrograms(ODM::DbDatabaseC* job)
{
    constexpr int firstType = 10071;
    constexpr int lastType = 10078;

    std::unordered_map<unsigned, ODM::DbApplicationRefC> programs;
    for (int type = firstType; type <= lastType; ++type) {
        const ODM::DbApplicationTypeFilterC filter(type);
        for (auto program = ODM::DbApplicationExtentC(job).Query(&filter); !program.IsAtEnd(); program.Next()) {
            if (const ODM::DbOPTInstrumentSetupRefC setup = program.Get()->GetSetup(); !setup.IsNull()) {
                programs.try_emplace(setup->GetUniqueId(), program.Get());
            }
        }
    }
    return programs;
}

// Gives a null reference if no program belongs to the setup. The map is built anew on each call,
// which means eight queries for a single lookup.
ODM::DbApplicationRefC FindSetupProgram(const ODM::DbOPTInstrumentSetupC& setup)
{
    const auto programs = ReadSetupPrograms(setup.GetDatabase());
    const auto found = programs.find(setup.GetUniqueId());
    return found != programs.end() ? found->second : ODM::DbApplicationRefC();
}

// Attach has to come before GetOptions, and the program must not be null, as it is dereferenced.
int GetSetupOptions(const ODM::DbApplicationRefC& program)
{
    ODM::DbResectionResultAccessorC results;
    results.Attach(*program);
    return results.GetOptions();
}

const char* GetSetupKindText(const ODM::DbOPTInstrumentSetupC& setup)
{
    switch (setup.GetSetupData().GetMethod()) {
        case SDI::OPTSetupDataC::SM_KnownAzimuth:
            return "knownAzimuth";
        case SDI::OPTSetupDataC::SM_KnownBacksight:
            return "knownBacksight";
        case SDI::OPTSetupDataC::SM_FreeStation:
            return "resection";
        case SDI::OPTSetupDataC::SM_Helmert:
            return "resectionHelmert";
        case SDI::OPTSetupDataC::SM_OrientationAndHeight:
            // This method covers two cases that only the program's options tell apart: with the
            // SO_Orientation bit set it is an orientation and height transfer, without it a height
            // transfer. If no program is found, the kind stays unknown.
            if (const auto program = FindSetupProgram(setup); !program.IsNull()) {
                const bool hasOrientation = (GetSetupOptions(program) & SO_Orientation) != 0;
                return hasOrientation ? "orientationAndHeightTransfer" : "heightTransfer";
            }
            return "unknown";
        case SDI::OPTSetupDataC::SM_LocalCoordinates:
            return "localCoordinates";
        case SDI::OPTSetupDataC::SM_System:
            return "system";
        case SDI::OPTSetupDataC::SM_LocalResection:
            return "localResection";
        case SDI::OPTSetupDataC::SM_FurtherStation:
            return setup.GetFurtherStation().IsNull() ? "unknown" : "knownAzimuth";
        default:
            return "unknown";
    }
}

// Leaves the Feature open, so each caller adds its properties and then ends it. Only 1.2 gets the
// name attribute, and an empty name is dropped.
void LxmlWriterC::WriteFeature(const char* code, const StringC& name)
{
    m_xml.Start("Feature");
    if (GetConfig().version == LxmlConfigModelC::LandXml12 && !name.IsEmpty()) {
        m_xml.Add("name", name);
    }
    m_xml.Add("code", code);
}

void LxmlWriterC::WriteFeatureCodes(const ODM::DbCodeInstanceExtentC& codes, const StringC& name,
                                    const ODM::DbFeatureRefC& line)
{
    if (!HasFeatures()) {
        return;
    }
    const char* lineCode = !line.IsNull() && line->IsClosed() ? "areaCode" : "lineCode";
    const auto writeLook = [&] {
        if (!line.IsNull()) {
            WritePropertyString("color", GetColourText(*line));
            WritePropertyString("style", GetStyleText(*line));
        }
    };
    // A line without codes still needs a Feature to carry its colour and style. The loop below
    // then has nothing to do, so the line isn't written twice.
    if (codes.IsEmpty() && !line.IsNull()) {
        WriteFeature(lineCode, name);
        writeLook();
        m_xml.End();
    }

    for (auto instance = codes.Query(); !instance.IsAtEnd(); instance.Next()) {
        const ODM::DbCodeInstanceRefC given = instance.Get();
        const ODM::DbCodeDescriptorRefC code = given->GetCode();
        const int kind = given->GetKind();
        // Free codes carry their time as a property and don't use the name, which is why
        // ExportFreeCodes can pass an empty one.
        if (kind == ODM::DbCodeInstanceC::CI_Free) {
            WriteFeature("freeCode");
            WritePropertyString("timeStamp", FormatDateTime(given->GetTime()));
        } else {
            WriteFeature(kind == ODM::DbCodeInstanceC::CI_Line ? lineCode : "pointCode", name);
        }
        WritePropertyString("code", code->GetName());
        WritePropertyString("codeDesc", code->GetDescription());
        writeLook();
        if (const auto group = code->GetGroup(); !group.IsNull()) {
            WritePropertyString("codeGroup", group->GetName());
        }
        if (kind == ODM::DbCodeInstanceC::CI_Point && code->GetLineWork() != ODM::DbCodeDescriptorC::LW_None) {
            WritePropertyString("codeLineWork",
                                code->GetLineWork() == ODM::DbCodeDescriptorC::LW_Area ? "Area" : "Line");
        }
        for (const auto& attribute : given->GetAttributeInstances()) {
            if (const auto value = attribute->GetValue(); !value.IsNull()) {
                WritePropertyString(attribute->GetDescriptor()->GetName().ToUtf8().c_str(),
                                    ABL::FormatAttributeValue(value));
            }
        }
        m_xml.End();
    }
}

void LxmlWriterC::WriteFeatureAnnotations(const ODM::DbTechnicalPointRefC& point, const StringC& name)
{
    const ODM::DbTechnicalPointGenResultAccessorC annotations(point);
    std::array<StringC, 4> texts;
    bool any = false;
    // All four texts are read first, so that a point without annotations gets no empty Feature.
    for (int i = 0; i < 4; ++i) {
        annotations.GetPointAnnotation(i, texts[i]);
        any = any || !texts[i].IsEmpty();
    }
    if (!HasFeatures() || !any) {
        return;
    }
    WriteFeature("annotations", name);
    for (int i = 0; i < 4; ++i) {
        if (!texts[i].IsEmpty()) {
            // Numbers follow the slot, not the count: if only slots 0 and 2 are filled,
            // annotation1 and annotation3 are written.
            WritePropertyString(("annotation" + std::to_string(i + 1)).c_str(), texts[i]);
        }
    }
    m_xml.End();
}

void LxmlWriterC::WriteFeatureLineWork(const ODM::DbTechnicalPointRefC& point, const StringC& name)
{
    ODM::DbVariantC flag;
    // GetField reports whether the point has the flag; without it no Feature is written.
    if (HasFeatures() && point->GetGenericResult()->GetField("_LineworkFlag", flag)) {
        WriteFeature("lineWork", name);
        WritePropertyString("lineWorkFlag", flag.GetWStringVal());
        m_xml.End();
    }
}

void LxmlWriterC::WriteFeatureOptSetup(const ODM::DbOPTInstrumentSetupRefC& setup)
{
    if (HasFeatures()) {
        WriteFeature("OPTSetup");
        WritePropertyString("type", GetSetupKindText(setup));
        m_xml.End();
    }
}

}  // namespace EXPT
