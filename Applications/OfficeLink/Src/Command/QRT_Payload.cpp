/*
 * Translates between the office program's XML and the model. Readers load a text through Load,
 * pick nodes by path and pass numbers through a NumbersC, so that one bad number turns down a
 * whole point, set-up or store request. A set-up is written into the model and marked pending.
 * Store requests come back as values, but their reflector or antenna height is put in force while
 * they are read. The way back is BuildPointElement, which looks a point up in the job and names
 * the reference systems that UpdateProjectInfo has put into the project.
 */
#include "QRT_Payload.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_SystemState.h"
#include "API_Assert.h"
#include "API_Log.h"
#include "GBL_SurveyModel.h"
#include "GMAT_Angle.h"
#include "OS_EscapeXml.h"
#include "OS_XmlDocument.h"
#include "QRT_DbHelper.h"
#include "QRT_Lines.h"
#include "SDI_Antenna.h"
#include "TBL_SurveyModel.h"
#include "TPI_MeasData.h"
#include "TPI_Sensor.h"

#include <algorithm>
#include <array>

namespace QRT {
namespace {

/// The text has been decoded by now, whatever encoding it declares.
bool Load(OS::XmlDocumentC& document, const StringC& xml)
{
    const std::string text = xml.ToUtf8();
    // The search gives the place of the closing pair, and two more characters skip the pair
    // itself: found at 36, loading starts at 38. A declaration without an end is handed over
    // whole.
    const std::size_t declared = text.starts_with("<?xml") ? text.find("?>") : std::string::npos;
    return document.LoadText(declared == std::string::npos ? text : text.substr(declared + 2));
}

// A missing node and an empty one both give an empty text. Where the difference counts, as in
// ProcessPolarSetup, the node itself has to be looked up.
StringC GetNodeText(const OS::XmlNodeC& node, const char* path)
{
    const OS::XmlNodeC found = node.SelectFirst(path);
    return found.IsNull() ? StringC() : found.GetText();
}

/// Numbers of one message. One like "1,3" spoils the whole message: without it the height from before would count.
class NumbersC {
public:
    /// Undefined when there is none.
    double Get(const OS::XmlNodeC& node, const char* path)
    {
        StringC text = GetNodeText(node, path);
        text.Trim();
        // Text that is blank or missing gives an undefined number without spoiling the message;
        // callers then keep or leave out the value.
        const double number = ParseWholeNumber(text.ToUtf8());
        if (GMP::IsNAN(number) && !text.IsEmpty()) {
            API::Log("QRT_Quarrant", 4, "%s is no number: %s", path, text);
            m_bSpoiled = true;
        }
        return number;
    }
    // To be asked after the last Get: the flag is never taken back while the object lives, so use
    // one object for each message.
    bool AreSpoiled() const { return m_bSpoiled; }

private:
    bool m_bSpoiled = false;
};

// Decides whether the averaged coordinates are read instead of the plain ones. A grade that is
// missing, unreadable or 0 means no mean, and unlike the numbers of NumbersC it does not spoil the
// message.
bool HasMean(const OS::XmlNodeC& node)
{
    const double grade = ParseWholeNumber(GetNodeText(node, "Mittelung/Stufe").ToUtf8());
    return !GMP::IsNAN(grade) && grade != 0.0;
}

/// The last one counts.
OS::XmlNodeC GetRequest(const OS::XmlDocumentC& document, const char* path)
{
    const auto requests = document.Select(path);
    // The null node stands for no match; callers test it before they read from it.
    return requests.empty() ? OS::XmlNodeC() : requests.back();
}

// Such points serve the office program's own set-up and are not stored. A request without a type
// is none of the three, so it is stored.
bool IsForSetup(const OS::XmlNodeC& request)
{
    const std::array types{L"Anschluss", L"AnschlussLage", L"AnschlussHoehe"};
    return std::ranges::any_of(types,
                               [type = GetNodeText(request, "Messungstyp")](auto known) { return type == known; });
}

/// For the case that the office program had none yet: the direction that it would have got until now.
void KeepDirection(QuarrantModelC& model)
{
    SDI::OPTMeasDataC now;
    // A direction kept earlier is not overwritten, and without a last measurement none is kept.
    if (!model.m_direction && TPI::Sensor()->GetMeasurement(TPI::Sensor()->GetMeasHandleLast(), now)) {
        model.KeepDirection(now.GetHz());
    }
}

// Finds the station's coordinates by the method and station of the set-up, so both have to be in
// the model already. With "Ebene" the job is asked at once. With a method outside the list, the
// two points received last are compared by name first, and the job is asked only when neither
// fits.
void TakeStationPosition(QuarrantModelC& model)
{
    SetupInfoC& setup = model.m_setup;
    const std::array known{L"Bekannt", L"BekanntTechnik", L"Ebene"};
    if (std::ranges::none_of(known, [&setup](auto method) { return setup.m_strMethod == method; })) {
        // A new one, which the office program has just told; stored by now it is the last one.
        for (const PointInfoC* point : {&model.m_point, &model.m_lastPoint}) {
            if (point->m_strId == setup.m_strStationId) {
                // In the office program's points Y is the easting and X the northing, so the
                // letters cross over here.
                setup.m_dEasting = point->m_dY;
                setup.m_dNorthing = point->m_dX;
                setup.m_dHeight = point->m_dZ;
                return;
            }
        }
    }
    DbHelperC(model).GetPointCoordinates(setup.m_strStationId, setup.m_dEasting, setup.m_dNorthing, setup.m_dHeight);
}

// Names go into attributes in quotes; a quote or an ampersand in one would break the element.
StringC Escape(const StringC& text)
{
    return StringC(OS::EscapeXmlText(text.ToUtf8()));
}

}  // namespace

// Parts that are absent leave their fields as a new PointInfoC has them; whether enough has come
// together is decided only at the end.
std::optional<PointInfoC> ReadPointNode(const OS::XmlNodeC& node)
{
    PointInfoC point;
    NumbersC numbers;
    if (!node.GetAttribute("Name", point.m_strId) || point.m_strId.IsEmpty()) {
        return std::nullopt;
    }
    if (const OS::XmlNodeC attributes = node.SelectFirst("Attribute"); !attributes.IsNull()) {
        point.m_strCode = GetNodeText(attributes, "PC");
        point.m_strAttibute1 = GetNodeText(attributes, "VC");
        point.m_strAttibute2 = GetNodeText(attributes, "VHTC");
    }
    if (const OS::XmlNodeC plan = node.SelectFirst("Lagen/Lage"); !plan.IsNull()) {
        // Asked once for both coordinates, so that X and Y never come from different sources. The
        // height decides for itself: a plan position with grade 2 reads its mean while a height
        // without a grade reads the plain Z.
        const bool hasMean = HasMean(plan);
        point.m_dX = numbers.Get(plan, hasMean ? "Mittelung/X" : "X");
        point.m_dY = numbers.Get(plan, hasMean ? "Mittelung/Y" : "Y");
    }
    if (const OS::XmlNodeC height = node.SelectFirst("Hoehen/Hoehe"); !height.IsNull()) {
        point.m_dZ = numbers.Get(height, HasMean(height) ? "Mittelung/Z" : "Z");
    }
    return point.HasCoordinates() && !numbers.AreSpoiled() ? std::optional(point) : std::nullopt;
}

std::optional<PointInfoC> ReadPoint(const StringC& xml)
{
    OS::XmlDocumentC document;
    // The root is looked at only after loading has worked. Any other root name gives nothing, even
    // when a point lies deeper in the text.
    return Load(document, xml) && document.GetRoot().GetName() == L"Punkt" ? ReadPointNode(document.GetRoot())
                                                                           : std::nullopt;
}

bool ProcessPolarSetup(QuarrantModelC& model, const StringC& xml)
{
    OS::XmlDocumentC document;
    StringC name;
    if (!Load(document, xml) || !document.GetRoot().GetAttribute("Name", name) || name != L"Polar" ||
        document.GetRoot().SelectFirst("Werte").IsNull()) {
        return false;
    }
    const OS::XmlNodeC values = document.GetRoot().SelectFirst("Werte");
    NumbersC numbers;
    const double gon = numbers.Get(values, "Orientierung");
    const double instrumentHeight = numbers.Get(values, "Instrumentenhoehe");
    // The last way out before the model is touched: up to here a refused text leaves the former
    // set-up as it was.
    if (numbers.AreSpoiled()) {
        return false;
    }
    KeepDirection(model);
    // A copy, because the set-up is changed in place and compared with its former state at the
    // end.
    const SetupInfoC before = model.m_setup;
    SetupInfoC& setup = model.m_setup;
    // An absent element keeps the former text, while one that is present but empty clears it.
    const auto takeText = [&values](const char* path, StringC& text) {
        if (const OS::XmlNodeC found = values.SelectFirst(path); !found.IsNull()) {
            text = found.GetText();
        }
    };
    setup.m_strJobName = ABL::AppSystemInfoC::Instance()->GetJobName(ABL::AppSystemInfoC::JM_MeasJob);
    // Cleared first, so that the ID of the former set-up cannot stay when this one brings none.
    setup.m_strId = StringC();
    document.GetRoot().GetAttribute("ID", setup.m_strId);
    takeText("Kennzeichen", setup.m_strStationId);
    takeText("Verfahren", setup.m_strMethod);
    if (!GMP::IsNAN(instrumentHeight)) {
        setup.m_dInstrumentHeight = instrumentHeight;
    }
    // Angles arrive in gon and are kept in radians: 100 gon become about 1.5708. Without a value
    // the orientation of the model goes on.
    setup.m_dBearing = GMP::IsNAN(gon) ? model.GetOrientation() : GMAT::ToRadians(gon, GMAT::AU_Gon);
    // Needs the station and method taken above.
    TakeStationPosition(model);
    setup.m_bRefused = false;
    // A set-up still waiting stays pending even when it is sent again unchanged. One already in
    // force and equal to the former is not pending, and the caller gets false.
    setup.m_bPending = before.m_bPending || !model.IsSetupInForce() || !setup.IsEqual(before);
    return setup.m_bPending;
}

std::optional<StoreRequestC> ReadOptMeasRequest(const QuarrantModelC& model, const StringC& xml)
{
    OS::XmlDocumentC document;
    const OS::XmlNodeC request = Load(document, xml) ? GetRequest(document, "//Messung") : OS::XmlNodeC();
    StoreRequestC wanted{ABL::SystemStateC::SK_Opt, {}, {}};
    // The name is assigned inside the condition, and only when there is a request to read it from.
    if (request.IsNull() || (wanted.m_strPointId = GetNodeText(request, "Kennzeichen")).IsEmpty()) {
        return std::nullopt;
    }
    wanted.SetPointId(*model.GetOptSurveyModel());
    NumbersC numbers;
    if (const double height = numbers.Get(request, "Reflektorhoehe"); !GMP::IsNAN(height)) {
        // Takes effect before the type is checked, so a request that serves the set-up changes the
        // reflector height too, although it returns nothing. Without a height the configuration
        // stays untouched.
        wanted.m_targetHeight = static_cast<float>(height);
        TPI::MeasDataC config;
        if (config.Get()) {
            config.SetReflectorHeight(*wanted.m_targetHeight, SDI::OPTMeasDataC::DS_UserSpecified);
            VERIFY(config.Activate());
        }
    }
    return IsForSetup(request) || numbers.AreSpoiled() ? std::nullopt : std::optional(wanted);
}

// Works like the reader for the total station, with another element and with the antenna in place
// of the reflector.
std::optional<StoreRequestC> ReadGnssMeasRequest(const QuarrantModelC& model, const StringC& xml)
{
    OS::XmlDocumentC document;
    const OS::XmlNodeC request = Load(document, xml) ? GetRequest(document, "//GNSSPunkt") : OS::XmlNodeC();
    StoreRequestC wanted{ABL::SystemStateC::SK_Gnss, {}, {}};
    if (request.IsNull() || (wanted.m_strPointId = GetNodeText(request, "Kennzeichen")).IsEmpty()) {
        return std::nullopt;
    }
    GBL::SurveyModelC& survey = *model.GetGnssSurveyModel();
    wanted.SetPointId(survey);
    NumbersC numbers;
    if (const double height = numbers.Get(request, "Antennenhoehe"); !GMP::IsNAN(height)) {
        wanted.m_targetHeight = static_cast<float>(height);
        // A copy is changed and then handed back, so that the other properties of the antenna
        // stay.
        SDI::AntennaC antenna = survey.GetAntenna();
        antenna.SetHeight(*wanted.m_targetHeight);
        survey.SetAntenna(antenna);
    }
    return IsForSetup(request) || numbers.AreSpoiled() ? std::nullopt : std::optional(wanted);
}

// An unreadable text keeps the former names; a readable one without these elements clears them.
bool UpdateProjectInfo(ProjectInfoC& project, const StringC& xml)
{
    OS::XmlDocumentC document;
    if (!Load(document, xml)) {
        return false;
    }
    project.m_strPlanSystem = GetNodeText(document.GetRoot(), "BEZUGLAGESYSTEM");
    project.m_strHeightSystem = GetNodeText(document.GetRoot(), "BEZUGHOEHENSYSTEM");
    return true;
}

void SetAxis(QuarrantModelC& model, const StringC& xml)
{
    // The former axis goes before anything is read, so an empty or unreadable text leaves none.
    model.m_strAxis = StringC();
    model.m_axis = GMP::LineC();
    OS::XmlDocumentC document;
    if (xml.IsEmpty() || !Load(document, xml)) {
        return;
    }
    const OS::XmlNodeC axis = document.GetRoot();
    axis.GetAttribute("Name", model.m_strAxis);
    NumbersC numbers;
    const auto getPoint = [&](const char* east, const char* north) {
        // The easting is converted to that of the job, the northing is taken as it is, and the
        // axis has no height.
        return GMP::Point3DC(ToJobEasting(numbers.Get(axis, east)), numbers.Get(axis, north), GMP::UNDEFINED);
    };
    model.m_axis.Create(getPoint("Anfang/Y", "Anfang/X"), getPoint("Ende/Y", "Ende/X"));
}

StringC BuildPointElement(QuarrantModelC& model, const StringC& pointId)
{
    double easting = 0.0, northing = 0.0, height = 0.0;
    if (!DbHelperC(model).GetPointCoordinates(pointId, easting, northing, height)) {
        return {};
    }
    StringC text;
    text.Format(L"<Punkt Name=\"%s\">", Escape(pointId));
    StringC part;
    // The plan part needs both coordinates; a point known only by its height gets just the height
    // part. Four decimals are written, so 12.34567 goes out as 12.3457.
    if (!GMP::IsNAN(easting) && !GMP::IsNAN(northing)) {
        part.Format(L"<Lagen><Lage Name=\"%s\"><Y>%.4f</Y><X>%.4f</X><Stufe>1</Stufe></Lage></Lagen>",
                    Escape(model.m_project.m_strPlanSystem), easting, northing);
        text += part;
    }
    if (!GMP::IsNAN(height)) {
        part.Format(L"<Hoehen><Hoehe Name=\"%s\"><Z>%.4f</Z><Stufe>1</Stufe></Hoehe></Hoehen>",
                    Escape(model.m_project.m_strHeightSystem), height);
        text += part;
    }
    return text + L"</Punkt>";
}

}  // namespace QRT
