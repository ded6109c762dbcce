/*
 * Drives the field application through its screens while a simulated office program talks to it
 * over local ports, and checks what reaches the job, the project file, the instrument and the
 * office program's record. The fixture prepares station, prism and template project; many tests
 * then open the project, send office lines with Say, which also lets the simulated clock run, and
 * read results with GetHeard, GetPosition and GetCode. Answers to questions are queued, or timers
 * started, before the step that raises the question, because the question stands while that step
 * is running. Some tests put a bare channel in the office program's place to play one that answers
 * badly.
 */
#include "ABL_PointPlace.h"
#include "ABL_SystemState.h"
#include "CVT_CoordinateSystem.h"
#include "GMAT_Angle.h"
#include "GUI_MessageDialog.h"
#include "GUI_Screen.h"
#include "IO_Utils.h"
#include "ODM_DbCodeDescriptor.h"
#include "ODM_DbCodeInstance.h"
#include "ODM_DbDatabase.h"
#include "ODM_DbScan.h"
#include "ODM_DbTechnicalPoint.h"
#include "OFP_Office.h"
#include "OS_Clock.h"
#include "OS_XmlDocument.h"
#include "QRT_Application.h"
#include "QRT_Driver.h"
#include "QRT_Model.h"
#include "QRT_ProjectFile.h"
#include "SDI_Scan.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"
#include "TST_FreePort.h"
#include "TST_Screen.h"

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>
#include <fstream>
#include <iterator>

namespace {

// The umlauts stand outside the raw strings because a raw string leaves escapes as they are; \xFC
// is the single byte for ü in ISO-8859-1, the encoding that the header declares. The points have
// three shapes: Q1 has a place without a height, Leer has nothing at all, Q2 has only a height. X
// is the northing and Y the easting, so Q1 lies at northing 994.5 and easting 1008.
constexpr const char* TEMPLATE =
    R"(<?xml version="1.0" encoding="ISO-8859-1"?>
<QuarrantProjekt><Konfiguration><Attribute><PROJEKTNAME>Vorlage</PROJEKTNAME><AMT>F)"
    "\xFC"
    R"(rth</AMT></Attribute></Konfiguration><Punktdaten><Punkte>
<Punkt Name="Q1"><Attribute><PC>Gr)"
    "\xFC"
    R"(n (alt)</PC><VC>Stein</VC></Attribute><Lagen><Lage><X>994.5</X><Y>1008</Y></Lage></Lagen></Punkt>
<Punkt Name="Leer"/>
<Punkt Name="Q2"><Hoehen><Hoehe><Z>99.95</Z></Hoehe></Hoehen></Punkt>
</Punkte></Punktdaten></QuarrantProjekt>)";

/// A prism 50 m away: 30 m to the east, 40 m to the north, as high as the telescope.
class QuarrantTest : public TST::ScreenTestC {
protected:
    QuarrantTest()
    {
        // The port members have their numbers before this body runs. They go into the
        // application's shared port set before any application starts, in the order command,
        // station, receiver, so that both programs meet on the same numbers.
        QRT::GetPorts() = {m_commandPort.Get(), m_stationPort.Get(), m_gnssPort.Get()};
        // The telescope stands at 100 + 1.5 = 101.5, the height of the prism, so the zenith angle
        // is 100 gon. The prism lies 30 east and 40 north, which gives the direction atan(30/40) =
        // 40.96655 gon and the distance 50. Expected texts and coordinates in many tests rest on
        // these numbers and have to change with them.
        m_world.PlaceStation(1000, 1000, 100, 1.5, 0.7);
        m_world.SetUpStation("S1");
        m_world.PlacePrism("P", 1030, 1040, 101.5);
        m_world.AimAt("P");
        m_world.SetTimes(1, 0.1, 3);
        // The template has to lie in the data folder before a project is opened, because a job
        // without a project file gets its project from it. Binary mode keeps the bytes exactly as
        // they stand in the literal.
        std::ofstream(GetDataFolder() + "Template.qrd", std::ios::binary) << TEMPLATE;
    }
    // The application is ended here because the members of this class, among them the office
    // program and the ports, are destroyed right after this body and before the destructor of the
    // base class runs.
    ~QuarrantTest() override { End(); }

    static std::string GetDataFolder() { return IO::Utils::GetFolderPath(IO::F_Data).ToUtf8(); }
    // Gives the raw bytes in the encoding of the file, so a test that wants text has to parse them
    // first. A file that can't be opened gives an empty string.
    std::string GetProject() const
    {
        std::ifstream file((GetJobsFolder() + L"Site/Site.qrd").ToUtf8(), std::ios::binary);
        return {std::istreambuf_iterator<char>(file), {}};
    }

    // Makes a new office program on the ports that the application uses. A failed ASSERT_TRUE
    // returns only from this helper: the failure is recorded, but the calling test goes on. The
    // callback is how a test learns that the office program was told to quit.
    void StartOffice()
    {
        const QRT::PortsT& ports = QRT::GetPorts();
        m_pOffice = std::make_unique<OFP::OfficeC>(OFP::PortsT{ports.m_iCommand, ports.m_iStation, ports.m_iGnss, 0},
                                                   [this] { m_bQuit = true; });
        ASSERT_TRUE(m_pOffice->Start());
    }

    /// Up to the survey screen, with the project made from the template.
    void OpenProject()
    {
        StartOffice();
        Start(new QRT::QuarrantApplicationC, 15036);
        m_clock.Pass(2000);
        // The answer is queued before the key is pressed because the question, whether to make a
        // project from the template, comes up while the key is handled. Keys are counted from
        // zero: key 0 is F1, key 3 is F4 and key 5 is F6.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
        Act(R"([["Key", 0]])");
        m_clock.Pass(2000);
        ASSERT_EQ(GetKeyLabel(GUI::F6), "Office");
        ASSERT_EQ(GetKeyLabel(GUI::F3), "");
    }

    // The application handles the line while the simulated time passes, and timers that are due
    // fire in that time too. Their callbacks may call Say again; the time of the inner call then
    // passes within that of the outer one. A longer time is needed where the telescope has to turn
    // or where a question stands until a timer answers it.
    void Say(const char* channel, const std::string& line, int milliseconds = 3000)
    {
        EXPECT_TRUE(m_pOffice->Send(channel, line)) << line;
        m_clock.Pass(milliseconds);
    }
    /// The last line that the office program got and that begins like this.
    std::string GetHeard(const char* channel, const std::string& begin) const
    {
        // Later matches overwrite earlier ones, so when an expected answer doesn't come, the
        // result is still the one before it. CountHeard can tell these two cases apart. Lines that
        // the office program itself sent are left out, and without a match the result is the word
        // "nothing".
        const auto state = nlohmann::json::parse(m_pOffice->Describe());
        std::string heard = "nothing";
        for (const auto& line : state["channels"][channel]["lines"]) {
            if (const std::string text = line["text"]; !line["isSent"] && text.starts_with(begin)) {
                heard = text;
            }
        }
        return heard;
    }

    // Searches the whole description as plain text. It therefore doesn't separate the channels or
    // tell received lines from sent ones, so the text has to be one that only the application
    // sends. The text must also be given as JSON writes it, which matters for quotation marks.
    int CountHeard(const std::string& text) const
    {
        const std::string all = m_pOffice->Describe();
        int found = 0;
        for (std::size_t at = 0; (at = all.find(text, at)) != std::string::npos; ++at) {
            ++found;
        }
        return found;
    }

    // "none" means that there is no such point or that it has no code instance. That differs from
    // "<Empty>", the name of the code that a point gets when the project gives it none, as Q2
    // shows. With several codes only the first is looked at.
    static std::string GetCode(const StringC& pointId)
    {
        const auto id = ODM::DbAbstractPointC::Find(GetJob(), pointId);
        const auto given = id.IsNull() ? ODM::DbCodeInstanceRefC() : id->GetCodeInstances().Query().Get();
        return given.IsNull() ? "none" : given->GetCode()->GetName().ToUtf8();
    }
    // The classes narrow the search to measured, averaged or control positions; the tests pass 0
    // where the class doesn't matter. A point that isn't found fails the test but gives an empty
    // position, so the caller's next call doesn't work on a null reference.
    static SDI::PositionC GetPosition(const StringC& pointId, unsigned classes)
    {
        const auto point = ODM::DbTechnicalPointC::Find(GetJob(), pointId, classes);
        EXPECT_FALSE(point.IsNull()) << pointId;
        return point.IsNull() ? SDI::PositionC() : point->GetPosition();
    }

    // The easting comes first here, while the coordinates in the job start with the northing:
    // MakePoint("S1", "", 2000, 3000, 50) ends up as (3000, 2000, 50). std::to_string writes six
    // decimals.
    static std::string MakePoint(const std::string& name, const std::string& code, double y, double x, double z)
    {
        return "DOTNOTIFICATION(<Punkt Name=\"" + name + "\"><Attribute><PC>" + code +
               "</PC></Attribute><Lagen><Lage><Y>" + std::to_string(y) + "</Y><X>" + std::to_string(x) +
               "</X></Lage></Lagen><Hoehen><Hoehe><Z>" + std::to_string(z) + "</Z></Hoehe></Hoehen></Punkt>)";
    }
    // Asks for the last distance to be stored under this name. The height is a text and not a
    // number so that a test can also send one that can't be read, such as "1,3".
    static std::string MakeRequest(const std::string& name, const std::string& reflectorHeight)
    {
        return "PROGRAMNOTIFICATION(<Programm Name=\"Polar\" ID=\"1\"><Messung><Kennzeichen>" + name +
               "</Kennzeichen><Reflektorhoehe>" + reflectorHeight +
               "</Reflektorhoehe><Messungstyp>Polar</Messungstyp></Messung></Programm>)";
    }
    // The antenna height is a complete XML element, not a bare number. Left empty it is missing
    // from the line, and the height that was given with POINTINFO counts.
    static std::string MakeReceiverRequest(const std::string& name, const std::string& antennaHeight = "")
    {
        return "PROGRAMNOTIFICATION(<Programm Name=\"GNSS\"><GNSSPunkt><Kennzeichen>" + name + "</Kennzeichen>" +
               antennaHeight + "<Messungstyp>GNSS</Messungstyp></GNSSPunkt></Programm>)";
    }
    // The orientation is in gon and is what the office program adds to the directions it receives.
    // The id matters too: the same id with the same values is taken as a repetition, while the
    // same id with other values is a correction.
    static std::string MakeSetup(const std::string& id, const std::string& station, const std::string& gon,
                                 const std::string& instrumentHeight = "1.6")
    {
        return "PROGRAMNOTIFICATION(<Programm Name=\"Polar\" ID=\"" + id + "\"><Werte><Orientierung>" + gon +
               "</Orientierung><Kennzeichen>" + station + "</Kennzeichen><Instrumentenhoehe>" + instrumentHeight +
               "</Instrumentenhoehe><Verfahren>Bekannt</Verfahren></Werte></Programm>)";
    }

    TST::FreePortC m_commandPort;
    TST::FreePortC m_stationPort;
    TST::FreePortC m_gnssPort;
    // Declared after the ports and so destroyed before them. Tests that play the office program
    // through a channel of their own leave this null; Say, GetHeard and CountHeard must not be
    // called in them.
    std::unique_ptr<OFP::OfficeC> m_pOffice;
    bool m_bQuit = false;
};

// The height from before the start, 1.3, has to be in force again after the application has ended,
// although the 2.0 set in between was the last one and the instrument was disconnected while the
// application closed. The cable is put back only after End, so the restoring can't depend on the
// connection.
TEST_F(QuarrantTest, GivesTheReflectorHeightBackWithTheCableOut)
{
    // ASSERT_TRUE works in this lambda because the lambda returns nothing. After a failure only
    // the lambda is left, not the test.
    const auto setHeight = [](float height) {
        TPI::MeasDataC config;
        ASSERT_TRUE(config.Get());
        config.SetReflectorHeight(height, SDI::OPTMeasDataC::DS_UserSpecified);
        ASSERT_TRUE(config.Activate());
    };
    setHeight(1.3F);
    OpenProject();
    setHeight(2.0F);  // as the office program asks for it
    m_world.Connect(SIM::SE_Opt, false);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    End();
    m_world.Connect(SIM::SE_Opt, true);
    TPI::MeasDataC config;
    ASSERT_TRUE(config.Get());
    EXPECT_FLOAT_EQ(config.GetReflectorHeight(), 1.3F);
}

// Follows a project from the template into the job: the name becomes that of the job, the other
// attributes stay, and points arrive with just the dimensions they have. Q1 has no height, Q2 has
// one dimension, and Leer, which has neither place nor height, makes no point.
TEST_F(QuarrantTest, TheJobGetsAProjectAndItsPoints)
{
    OpenProject();
    OS::XmlDocumentC project;
    ASSERT_TRUE(project.LoadText(GetProject()));
    EXPECT_EQ(project.SelectFirst("//PROJEKTNAME").GetText(), L"Site");
    EXPECT_EQ(project.SelectFirst("//AMT").GetText(), L"F\u00FCrth");
    EXPECT_EQ(GetPosition(L"Q1", 0).GetCoordinates(), SDI::CoordinatePointC(994.5, 1008, GMP::UNDEFINED));
    EXPECT_EQ(GetPosition(L"Q2", 0).GetNumOfDimensions(), 1);
    EXPECT_EQ(GetCode(L"Q1"), "Gr\u00FCn (alt)");
    EXPECT_EQ(GetCode(L"Q2"), "<Empty>");
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"Leer").IsNull());

    // The file stays in the old code page, which has no sign for some names.
    const StringC name = L"M\u00FCller & <\u0141\u00F3d\u017A>";
    ASSERT_TRUE(QRT::ModifyInternalProjectName(GetJobsFolder() + L"Site/Site.qrd", name));
    ASSERT_TRUE(project.LoadText(GetProject()));
    EXPECT_EQ(project.SelectFirst("//PROJEKTNAME").GetText(), name);
    EXPECT_EQ(project.SelectFirst("//AMT").GetText(), L"F\u00FCrth");

    // Left and opened again nothing is done twice, unless the project was closed meanwhile.
    for (const int openings : {1, 2}) {
        Act(R"([["Escape"]])");
        EXPECT_EQ(GetTitle(), "Quarrant");
        Act(R"([["Key", 0]])");
        EXPECT_EQ(GetTitle(), "Site");
        EXPECT_EQ(CountHeard("PROJECT(OPEN,"), openings);
        Say("command", "PROJECTCHANGED(CLOSED)");
    }
}

// Takes one point through its whole life: measured, stored with the reflector height from the
// office program, queried, given a code by the office program, and measured once more.
TEST_F(QuarrantTest, MeasuresStoresAndAnswersForTheOffice)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), "MEASUREVALUES=HZ 40.96655Gon;VZ 100.00000Gon;SD 50.0000;");

    // A comma is not accepted as the decimal sign, so nothing is stored. The refused request
    // doesn't use up the distance, because the next one with "1.3" stores the point without a new
    // measurement.
    Say("command", MakeRequest("Mauer-1", "1,3"));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"Mauer-1").IsNull()) << "nobody knows how high it was";
    // The office program tells how high the reflector stands only with the point.
    Say("command", MakeRequest("Mauer-1", "1.3"));
    // The lambda is called on the spot to build the expected position. Its height is that of the
    // telescope, 101.5, with a level line of sight, less the reflector height of 1.3: 100.2. The
    // prism at easting 1030 and northing 1040 gives the other two values.
    EXPECT_EQ(GetPosition(L"Mauer-1", SDI::PositionC::CCF_Measured)
                  .Compare(
                      [] {
                          SDI::PositionC expected;
                          expected.SetCRS(SDI::CrsC(3, 1, 2));
                          expected.SetCoordinates({1040, 1030, 100.2});
                          return expected;
                      }(),
                      1e-4, 1e-4),
              14);
    Say("command", "DOTQUERY(Mauer-1)");
    EXPECT_EQ(GetHeard("command", "DotQueryAnswer("),
              "DotQueryAnswer(<Punkt Name=\"Mauer-1\"><Lagen><Lage Name=\"LS100\"><Y>1030.0000</Y><X>1040.0000</X>"
              "<Stufe>1</Stufe></Lage></Lagen><Hoehen><Hoehe Name=\"HS160\"><Z>100.2000</Z><Stufe>1</Stufe></Hoehe>"
              "</Hoehen></Punkt>)");
    // A point that the job doesn't have still gets an answer, an empty one, so the office program
    // doesn't wait for it.
    Say("command", "DOTQUERY(Mauer-2)");
    EXPECT_EQ(GetHeard("command", "DotQueryAnswer("), "DotQueryAnswer()");

    // Measured again it is still one point, with the code that it got meanwhile.
    Say("command", MakePoint("Mauer-1", "Fassade", 1030, 1040, 100.2));
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("Mauer-1", "1.3"));
    int count = 0;
    ODM::DbTechnicalPointC::ForEachListed(GetJob(), SDI::PositionC::CCF_Measured, [&count](const auto& point) {
        count += point.m_strPointId == L"Mauer-1" ? 1 : 0;
    });
    EXPECT_EQ(count, 1);
    EXPECT_EQ(GetCode(L"Mauer-1"), "Fassade");
}

// One distance makes one point, and only under the name that was asked for. The second half sends
// lines that are cut off, ambiguous or without a name, and none of them may change the points of
// the job.
TEST_F(QuarrantTest, NothingIsStoredUnderAnotherName)
{
    OpenProject();
    // The id that the host would propose next is taken by the office program at that moment.
    Say("command", MakePoint("1", "A", 1, 2, 3));
    Say("station", "MEASURE=HZ;VZ;SD;");
    // Both requests are sent directly and not with Say, so no time passes between them and the
    // second is already waiting when the first is handled. Request 1 uses up the distance, which
    // leaves none for 2.
    m_pOffice->Send("command", MakeRequest("1", "0"));
    m_pOffice->Send("command", MakeRequest("2", "0"));
    // Point 1 is known at easting 1 and was measured at easting 1030, so the user is asked and
    // this answer accepts the new place. SetAnswerAll takes care of the messages after it, such as
    // the one about point 2.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // it lies elsewhere
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    m_clock.Pass(3000);
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_NEAR(GetPosition(L"1", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"2").IsNull()) << "one distance is one point";

    Say("command", MakePoint("Long name of 20 char", "A", 5, 6, 7));
    for (const char* line :
         {"DOTRENAMED(1,B1", "DOTRENAMED(1,2,3)", "DOTRENAMED(1,Q1)", "DOTRENAMED(1,A name of 20 letters)",
          "DOTNOTIFICATION(<Punkt><Hoehen><Hoehe><Z>1</Z></Hoehe></Hoehen></Punkt>)",
          "DOTNOTIFICATION(<Punkt Name=\"X\"><Hoehen><Hoehe><Z>1)", "CADSHOW(DOT,)", "DOTQUERY()"}) {
        const int points = CountPoints();
        Say("command", line, 1000);
        EXPECT_EQ(CountPoints(), points) << line;
        EXPECT_FALSE(ODM::DbAbstractPointC::Find(GetJob(), L"1").IsNull()) << line;
    }
    // The name itself holds parentheses, so it has to be read up to the last one of the line and
    // not up to the first.
    Say("command", "DOTRENAMED(1,Ecke (Nord))");
    EXPECT_FALSE(ODM::DbAbstractPointC::Find(GetJob(), L"Ecke (Nord)").IsNull());
}

// A set-up from the office program turns the circle of the instrument by the orientation, but the
// office program adds that orientation itself. The directions sent to it must therefore stay as
// they were before the set-up.
TEST_F(QuarrantTest, ASetupKeepsTheDirectionsThatTheOfficeHas)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("F1", "0"));  // with it the host stores the station of the set-up in force
    Say("command", MakePoint("S1", "", 2000, 3000, 50));
    Say("station", "MEASURE=HZ;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), "MEASUREVALUES=HZ 40.96655Gon;");
    // This distance belongs to the set-up before. The new set-up makes it void, because with the
    // new station and orientation it would put F2 in a wrong place.
    Say("station", "MEASURE=HZ;VZ;SD;");
    m_world.TurnBy(1.0, 0.0);
    Say("command", MakeSetup("7", "S1", "10"));
    Say("command", MakeRequest("F2", "0"));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"F2").IsNull()) << "measured with the set-up before";

    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"S1");
    EXPECT_EQ(setup.GetStationPosition().GetCoordinates(), SDI::CoordinatePointC(3000, 2000, 50));
    EXPECT_FLOAT_EQ(setup.GetInstrumentHeight(), 1.6F);
    // The telescope was turned away before the set-up came, so it has to be aimed again to compare
    // directions. The instrument now shows 40.96655 + 10 = 50.96655 gon, while the office program
    // still gets 40.96655 with the orientation taken off.
    m_world.AimAt("P");
    m_clock.Pass(1000);
    SDI::OPTMeasDataC angles;
    TPI::Sensor()->GetAngles(angles);
    EXPECT_NEAR(GMAT::FromRadians(angles.GetHz(), GMAT::AU_Gon), 50.96655, 1e-5);
    Say("station", "MEASURE=HZ;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), "MEASUREVALUES=HZ 40.96655Gon;");

    // The same once more is none.
    const auto before = setup.GetTime();
    // The line is the same in id and values, and its station hasn't moved, so the set-up in force
    // is left alone. The unchanged time shows that it wasn't activated a second time.
    Say("command", MakeSetup("7", "S1", "10"));
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetTime(), before);
}

// The orientation of 30 gon has to be taken off the directions even after the application was
// ended and started again. The test opens it twice: once with the set-up untouched, once after the
// set-up was activated with another time.
TEST_F(QuarrantTest, OpenedAgainItSendsTheSameDirectionsAsLongAsTheStationIsThatOne)
{
    OpenProject();
    Say("command", MakePoint("S1", "", 1000, 1000, 100));
    Say("command", MakeSetup("41", "S1", "30"));
    Say("station", "MEASURE=HZ;VZ;SD;");
    const std::string direction = GetHeard("station", "MEASUREVALUES=");
    const auto openAgain = [this] {
        // The answer is for the question at the end of the application. With Yes the office
        // program is told to quit, as the test of its restart shows; with No it runs on and can
        // send the next lines.
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        End();
        Start(new QRT::QuarrantApplicationC, 15036);
        m_clock.Pass(2000);
        Act(R"([["Key", 0]])");
        m_clock.Pass(2000);
        Say("station", "MEASURE=HZ;");
        // The full measurement comes last because GetHeard returns the last line, and the
        // direction kept for comparison has all three values too.
        Say("station", "MEASURE=HZ;VZ;SD;");
    };
    openAgain();
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), direction);

    TPI::InstrumentSetupC other;
    ASSERT_TRUE(other.Get());
    // Only the time changes, by a small step. To the application this looks like a set-up that was
    // made elsewhere, although station and orientation are the same.
    other.SetTime(other.GetTime() + 1.0);
    ASSERT_TRUE(other.Activate());
    openAgain();
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), direction) << "whoever set up the station since";
}

// The office program may send the set-up and the measurement together in one line. As long as the
// set-up is the one in force, the distance measured just before must survive it, also directly
// after a restart.
TEST_F(QuarrantTest, TheFirstPointAfterAStartIsStoredWithTheSameSetupAgain)
{
    const auto request = [this](const std::string& name) {
        std::string line = MakeSetup("41", "S1", "30");
        const std::string measurement = MakeRequest(name, "0");
        const std::size_t begin = measurement.find("<Messung>");
        // Cuts the part from <Messung> up to the closing tag out of the one line and puts it
        // before the closing tag of the other. The result is one Programm element with ID 41 that
        // holds Werte first and Messung after it.
        line.insert(line.find("</Programm>"), measurement, begin, measurement.find("</Programm>") - begin);
        Say("station", "MEASURE=HZ;VZ;SD;");
        Say("command", line);
        return !ODM::DbAbstractPointC::Find(GetJob(), StringC(name)).IsNull();
    };
    OpenProject();
    Say("command", MakePoint("S1", "", 1000, 1000, 100));
    Say("command", MakeSetup("41", "S1", "30"));
    EXPECT_TRUE(request("P1"));
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    End();
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(2000);
    EXPECT_TRUE(request("P2"));
}

// The distance is kept together with the direction in which it was measured. Angles measured later
// decide whether it still belongs to what the telescope points at.
TEST_F(QuarrantTest, ADistanceIsStoredOnlyWhereTheTelescopePoints)
{
    OpenProject();
    const auto isStored = [this](const char* name) {
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Say("command", MakeRequest(name, "0"));
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        return !ODM::DbAbstractPointC::Find(GetJob(), StringC(name)).IsNull();
    };
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("station", "MEASURE=HZ;VZ;");
    // In the other face the same target has other readings, 40.96655 + 200 = 240.96655 gon and 400
    // - 100 = 300 gon. They must be recognised as the same line of sight, so the distance stays
    // usable.
    Say("station", "CHANGEFACE=SWAP", 10000);
    EXPECT_TRUE(isStored("P1")) << "the same target in the other face";

    Say("station", "MEASURE=HZ;VZ;SD;");
    m_world.PlacePrism("P2", 1040, 1012, 101.2);
    m_world.AimAt("P2");
    Say("station", "MEASURE=HZ;VZ;");
    // The distance was measured to P, but the angles after it were measured to P2, so storing it
    // would mix two targets. Aiming at P again afterwards doesn't bring the distance back.
    EXPECT_FALSE(isStored("P2"));
    m_world.AimAt("P");
    EXPECT_FALSE(isStored("P3")) << "it was told that there is none";
}

// Sending a name that the job already has for a point elsewhere leads to a question. No leaves the
// stored point at easting 1030, Yes moves it to the new measurement at 1040.
TEST_F(QuarrantTest, AWrongNameCostsNoPoint)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("P1", "0"));
    m_world.PlacePrism("P2", 1040, 1012, 101.2);
    m_world.AimAt("P2");
    const auto storeAgain = [this](int answer, int milliseconds = 3000) {
        Say("station", "MEASURE=HZ;VZ;SD;");
        // Messages from earlier steps are cleared first, so that the count below holds only those
        // of this request: one when the user declines, two when he lets the point be replaced.
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(answer);
        Say("command", MakeRequest("P1", "0"), milliseconds);
        EXPECT_EQ(TakeMessages().size(), answer == GUI::MessageDialogC::MBR_No ? 1U : 2U);
        return GetPosition(L"P1", SDI::PositionC::CCF_Measured).GetEasting();
    };
    EXPECT_NEAR(storeAgain(GUI::MessageDialogC::MBR_No), 1030, 1e-4);
    EXPECT_NEAR(storeAgain(GUI::MessageDialogC::MBR_Yes), 1040, 1e-4);

    // What the question was about is stored, wherever the prism is carried meanwhile.
    m_world.AimAt("P");
    Say("station", "TRACKING=YES");
    // The timers have to be started before the request, because they fire while its 6000
    // milliseconds pass. The prism moves to 1030.5 after 1000 while the question stands, and the
    // answer follows after 4000. The stored easting must be 1030, the place that was measured when
    // the question was asked.
    OS::EventLoopC::Get().StartTimer(1000, 0, [this] { m_world.PlacePrism("P", 1030.5, 1040, 101.5); });
    OS::EventLoopC::Get().StartTimer(4000, 0, [] { Act(R"([["Answer", 4]])"); });
    Say("command", MakeRequest("P1", "0"), 6000);
    EXPECT_NEAR(GetPosition(L"P1", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
}

// Once the office program has asked for another point, a late yes to the question about A1 must
// not store anything. The user gets a notice instead, and A1 keeps its easting of 1030.
TEST_F(QuarrantTest, SaysThatAPointIsNotStoredWhenTheOfficeHasGoneOn)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("A1", "0"));
    m_world.PlacePrism("P2", 1040, 1012, 101.2);
    m_world.AimAt("P2");
    Say("station", "MEASURE=HZ;VZ;SD;");
    std::string question, notice;
    // The strings are captured by reference, which holds because both timers fire within the 8000
    // milliseconds of the request below. The first timer finds the question, lets the office
    // program ask for A2 and then answers; the second finds the notice at 5000.
    OS::EventLoopC::Get().StartTimer(1000, 0, [&] {
        question = GetScreen()["message"]["text"];
        Say("command", MakeRequest("A2", "0"), 1000);
        Act(R"([["Answer", 4]])");
    });
    OS::EventLoopC::Get().StartTimer(5000, 0, [&] {
        notice = GetScreen()["message"]["text"];
        Act(R"([["Answer", 2]])");
    });
    Say("command", MakeRequest("A1", "0"), 8000);
    EXPECT_NE(question.find("Replace it?"), std::string::npos) << question;
    EXPECT_NE(notice.find("A1 is not stored"), std::string::npos) << notice;
    EXPECT_NEAR(GetPosition(L"A1", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
}

// The measurement that a question is about must be kept apart from one that comes in while it
// stands. Point P1 gets the prism P2 at easting 1040, which the question was about, and point P2
// gets the prism P at 1030, which was measured during the question.
TEST_F(QuarrantTest, TheOfficeMeasuresTheNextPointWhileTheUserIsAsked)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("P1", "0"));
    m_world.PlacePrism("P2", 1040, 1012, 101.2);
    m_world.AimAt("P2");
    Say("station", "MEASURE=HZ;VZ;SD;");
    OS::EventLoopC::Get().StartTimer(1000, 0, [this] {
        m_world.AimAt("P");
        Say("station", "MEASURE=HZ;VZ;SD;");
        Act(R"([["Answer", 4]])");
    });
    Say("command", MakeRequest("P1", "0"), 8000);
    Say("command", MakeRequest("P2", "0"));
    EXPECT_NEAR(GetPosition(L"P1", SDI::PositionC::CCF_Measured).GetEasting(), 1040, 1e-4);
    EXPECT_NEAR(GetPosition(L"P2", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
}

// While the receiver's screen is in front, requests to the total station have to be answered with
// an error instead of silence. The same goes the other way round for a receiver request without a
// measurement.
TEST_F(QuarrantTest, TheOfficeHearsThatTheOtherInstrumentIsInUse)
{
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("gnss", "BRINGTOTOP");
    Say("command", MakeRequest("P9", "0"));
    EXPECT_TRUE(std::string(GetScreen()["info"]).starts_with("P9 is not stored")) << GetScreen()["info"];
    Say("station", "MEASURE=HZ;VZ;SD;");
    EXPECT_EQ(GetHeard("station", "MEASURERROR="), "MEASURERROR=AbortedOrOccupied");
    Say("station", "CHANGEFACE=SWAP");
    EXPECT_EQ(GetHeard("station", "CHANGEFACEERROR"), "CHANGEFACEERROR");
    Act(R"([["Escape"]])");
    Say("command", MakeReceiverRequest("G9"));  // opens the receiver's screen
    EXPECT_EQ(GetScreen()["info"], "There is no valid measurement.");
    Say("station", "BRINGTOTOP");
    // No new distance is measured before this request. The one from the beginning has survived the
    // switch to the receiver and the refused MEASURE, so P9 can be stored with it.
    Say("command", MakeRequest("P9", "0"));
    EXPECT_NEAR(GetPosition(L"P9", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
}

// Tracking goes on while the question stands. The values that come in during that time belong to
// the point in question, so after P1 is replaced with easting 1040 nothing is left to store as P2.
TEST_F(QuarrantTest, WhatWasTrackedWhileTheUserWasAskedIsNoOtherPoint)
{
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("P1", "0"));
    m_world.PlacePrism("P2", 1040, 1012, 101.2);
    m_world.AimAt("P2");
    Say("station", "TRACKING=YES");
    OS::EventLoopC::Get().StartTimer(1000, 0, [this] {
        Say("station", "TRACKING=NO");
        Act(R"([["Answer", 4]])");
    });
    Say("command", MakeRequest("P1", "0"), 8000);
    EXPECT_NEAR(GetPosition(L"P1", SDI::PositionC::CCF_Measured).GetEasting(), 1040, 1e-4);
    Say("command", MakeRequest("P2", "0"));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"P2").IsNull());
}

/// What other applications have measured stands in the job beside what the office program knows.
TEST_F(QuarrantTest, TheOfficeChangesNoPointOfOthers)
{
    // T1 is made here as a measured point of another application, at easting 1010 and northing
    // 1020 with the code TREE, before the project is opened. The handle "measured" is used to the
    // end of the test to check that this record stays as it is.
    const auto tree = ODM::DbCodeDescriptorC::Create(GetJob(), L"TREE", {});
    const auto id = ODM::DbAbstractPointC::Create(GetJob(), L"T1");
    SDI::PositionC place;
    place.SetCoordinateClass(SDI::PositionC::CC_Measured);
    place.SetCRS(SDI::CrsC(SDI::CrsC::CS_Grid, SDI::CrsC::GD_Local, SDI::CrsC::HK_Orthometric));
    place.SetCoordinates({1020, 1010, 100});
    const auto measured = ODM::DbTechnicalPointC::Create(GetJob(), id, place);
    ODM::DbCodeInstanceC::Create(tree, *measured);
    OpenProject();
    const auto ask = [this](const char* name) {
        Say("command", "DOTQUERY(" + std::string(name) + ")");
        return GetHeard("command", "DotQueryAnswer(");
    };
    EXPECT_NE(ask("T1").find("1010"), std::string::npos) << "read where nothing of its own is there: " << ask("T1");
    // The office program has nothing of its own under T1 yet, so a rename finds nothing that it
    // may change.
    Say("command", "DOTRENAMED(T1,T2)");
    EXPECT_EQ(measured->GetName(), StringC("T1"));
    // The new easting of 1010.5 becomes a control position beside the measured one at 1010. From
    // here on queries answer with the office program's own position, and the code of the point
    // stays although the line brings none.
    Say("command", MakePoint("T1", "", 1010.5, 1020, 100));
    EXPECT_EQ(measured->GetPosition().GetEasting(), 1010);
    EXPECT_NE(ask("T1").find("1010.5"), std::string::npos);
    EXPECT_EQ(GetCode(L"T1"), "TREE");
    // Now there is a position of the office program, and only this one goes to T2; the measured
    // one stays behind as T1. Both points need the code, which is why the two names joined give
    // TREETREE.
    Say("command", "DOTRENAMED(T1,T2)");
    EXPECT_EQ(measured->GetName(), StringC("T1"));
    EXPECT_EQ(GetPosition(L"T2", SDI::PositionC::CCF_Control).GetEasting(), 1010.5);
    EXPECT_EQ(GetCode(L"T1") + GetCode(L"T2"), "TREETREE");
    Say("station", "MEASURE=HZ;VZ;SD;");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    Say("command", MakeRequest("T2", "0"));
    // T2 has a control position and a measurement by now, and both are the office program's. The
    // rename has to take both along, so that the old name has no place left and can be used again.
    Say("command", "DOTRENAMED(T2,T3)");
    EXPECT_TRUE(ABL::FindPlace(ODM::DbAbstractPointC::Find(GetJob(), L"T2")).IsNull()) << "known and measured";
    EXPECT_NEAR(GetPosition(L"T3", SDI::PositionC::CCF_Measured).GetEasting(), 1030, 1e-4);
    Say("command", "DOTRENAMED(T3,T2)");
    EXPECT_EQ(GetPosition(L"T2", SDI::PositionC::CCF_Control).GetEasting(), 1010.5) << "the name is free again";

    Say("station", "MEASURE=HZ;VZ;SD;");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    // The yes allows T1 to be replaced by the new measurement, but this must not remove what the
    // other application measured: the record stays in the database and isn't marked as deleted.
    Say("command", MakeRequest("T1", "0"));
    EXPECT_TRUE(measured->IsInDB());
    EXPECT_EQ(measured->GetStatus() & ODM::DbTechnicalPointC::TS_LogDeleted, 0U);
}

// A point counts as staked only for the place where it was staked. A new code with the same
// coordinates keeps the flag; an easting that moves from 1010 to 1010.5 clears it.
TEST_F(QuarrantTest, WhatTheOfficeMovesIsStakedAgain)
{
    constexpr unsigned staked = ODM::DbTechnicalPointC::FL_Staked;
    OpenProject();
    Say("command", MakePoint("P1", "", 1010, 1020, 100));
    const auto point = ODM::DbTechnicalPointC::Find(GetJob(), L"P1");
    point->SetFlags(staked);
    Say("command", MakePoint("P1", "TREE", 1010, 1020, 100));
    EXPECT_EQ(point->GetFlags(), staked);
    Say("command", MakePoint("P1", "TREE", 1010.5, 1020, 100));
    EXPECT_EQ(point->GetFlags(), 0U);
}

// Both jobs use a station S1 and a set-up with the id 1, so neither the name nor the id may be
// enough to take a distance or a set-up from one job into the other.
TEST_F(QuarrantTest, AnotherJobHasItsOwnDistanceAndSetup)
{
    constexpr int slopeDistance = 323;
    OpenProject();
    Say("command", MakePoint("S1", "", 1000, 1000, 100));
    Say("command", MakeSetup("1", "S1", "0"));
    Say("station", "MEASURE=HZ;VZ;SD;");
    Act(R"([["Escape"]])");
    MakeJob("Levels");
    ASSERT_TRUE(Activate("Levels", ABL::AppSystemInfoC::JM_MeasJob));
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
    End();
    Start(new QRT::QuarrantApplicationC, 15036);
    EXPECT_EQ(GetText(2), "Levels") << "the job in use, not that of the last time";
    Act(R"([["Choose", 2, 1]])");
    ASSERT_EQ(GetText(2), "Site");
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(2000);
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeSetup("1", "S1", "0"));
    Say("station", "MEASURE=HZ;VZ;SD;");
    Act(R"([["Escape"], ["Choose", 2, 0]])");
    ASSERT_EQ(GetText(2), "Levels");
    // The two answers are used in the order in which they are queued: first the one for the
    // project, then the one for the station. SetAnswerAll covers whatever is asked after them.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // a project from the template
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // with the station of the other job
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    m_clock.Pass(2000);
    EXPECT_TRUE(GetCtrl(slopeDistance)["empty"]) << "measured in the job before";
    Say("command", MakeRequest("P1", "0"));
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"P1").IsNull()) << "nothing was measured here";

    Say("command", MakePoint("S1", "", 35, 14, 0));
    // In id, station name and orientation this line equals the one that was in force in the other
    // job. It still has to be applied, because S1 lies at northing 14 and easting 35 here and not
    // at 1000, 1000.
    Say("command", MakeSetup("1", "S1", "0"));
    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationPosition().GetCoordinates(), SDI::CoordinatePointC(14, 35, 0));
    // The id stays 1 but the instrument height differs, 1.75 instead of 1.6, so the line is a
    // correction and not a repetition.
    Say("command", MakeSetup("1", "S1", "0", "1.75"));
    ASSERT_TRUE(setup.Get());
    EXPECT_FLOAT_EQ(setup.GetInstrumentHeight(), 1.75F) << "corrected under the same id";
}

// Sends the same set-up line again and again and changes what lies around it. The line may be
// skipped only if it was applied before, its station hasn't moved since, and nobody else has set
// up the instrument in between.
TEST_F(QuarrantTest, ARefusedOrCorrectedSetupIsTakenWhenItComesAgain)
{
    TPI::InstrumentSetupC setup;
    OpenProject();
    Say("station", "MEASURE=HZ;");
    const std::string direction = GetHeard("station", "MEASUREVALUES=");
    // The station isn't known yet, so the set-up is refused and S1 stays in force. The refused
    // orientation of 30 gon must not be taken off the directions either.
    Say("command", MakeSetup("1", "New", "30"));
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"S1") << "the job has no such point";
    Say("station", "MEASURE=HZ;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), direction);
    Say("command", MakePoint("New", "", 2000, 3000, 50));
    Say("command", MakeSetup("1", "New", "30"));
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"New");
    Say("station", "MEASURE=HZ;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), direction);

    // The line stays the same but the station moves from easting 2000 to 2000.5, so the repetition
    // has to bring the new coordinates into the set-up.
    Say("command", MakePoint("New", "", 2000.5, 3000, 50));
    Say("command", MakeSetup("1", "New", "30"));
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationPosition().GetCoordinates(), SDI::CoordinatePointC(3000, 2000.5, 50));

    // Another time and another station id make the set-up in force a foreign one. The line with
    // the known id must then win it back instead of being skipped.
    setup.SetTime(setup.GetTime() + 1.0);
    setup.SetStationId(L"Other");
    ASSERT_TRUE(setup.Activate());
    Say("command", MakeSetup("1", "New", "30"));
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"New") << "another application had set up the instrument";
}

// Q1 comes from the template without a height. A station without a height can't give one to what
// is measured from it, so both Q1 and P1 have two dimensions and not a made-up zero for the third.
TEST_F(QuarrantTest, AStationWithoutAHeightGetsNone)
{
    OpenProject();
    Say("command", MakeSetup("1", "Q1", "0"));
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("P1", "0"));
    for (const wchar_t* name : {L"Q1", L"P1"}) {
        EXPECT_EQ(GetPosition(name, 0).GetNumOfDimensions(), 2) << StringC(name);
    }
}

// The set-up arrives while the question about the template is still open. It must not bring up the
// same question a second time, so exactly one message is counted.
TEST_F(QuarrantTest, ASetupDoesNotRepeatTheQuestionThatStands)
{
    StartOffice();
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    OS::EventLoopC::Get().StartTimer(1000, 0, [this] {
        Say("command", MakeSetup("1", "Q1", "0"));
        // Answers the question that stands, after the set-up was sent. Q1 comes into the job only
        // with the template, so the set-up can take effect only once the project has been made.
        Act(R"([["Key", 3]])");
    });
    Act(R"([["Key", 0]])");
    m_clock.Pass(4000);
    EXPECT_EQ(TakeMessages().size(), 1U);
    EXPECT_EQ(GetTitle(), "Site");
    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"Q1");
}

// Without a station the user gets a message before the survey begins. During that time measuring
// is refused as occupied, but a set-up is accepted and is in force when the survey screen is open.
TEST_F(QuarrantTest, ASetupMayComeBeforeTheSurveyBegins)
{
    m_world.SetUpStation("");
    StartOffice();
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // a project from the template
    // After 3000 milliseconds the first question has already been answered by the queued yes, so
    // the message found here is the one about the missing station.
    OS::EventLoopC::Get().StartTimer(3000, 0, [this] {
        EXPECT_FALSE(GetScreen()["message"].is_null()) << "without a station?";
        Say("station", "MEASURE=HZ;VZ;SD;");
        EXPECT_EQ(GetHeard("station", "MEASURERROR="), "MEASURERROR=AbortedOrOccupied");
        Say("command", MakeSetup("1", "Q1", "0"));
        Act(R"([["Key", 3]])");
    });
    Act(R"([["Key", 0]])");
    m_clock.Pass(8000);
    EXPECT_EQ(GetTitle(), "Site");
    TPI::InstrumentSetupC setup;
    EXPECT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"Q1");
}

// Without a station the distance can be measured, but it gives no coordinates. The request
// therefore stores nothing and tells the user what to do.
TEST_F(QuarrantTest, NothingIsStoredWithoutAStation)
{
    m_world.SetUpStation("");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // measures all the same
    OpenProject();
    Say("station", "MEASURE=HZ;VZ;SD;");
    Say("command", MakeRequest("NS", "0"), 1000);
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"NS").IsNull());
    EXPECT_EQ(GetScreen()["info"],
              "The instrument has no station. Send its set-up from the office program, then measure again.");
}

// The station of one job is taken off while the user works in another one without it, and it comes
// back when he leaves. Once the office program has sent a set-up for the second job, that one
// stays and the old one isn't brought back.
TEST_F(QuarrantTest, AStationThatNobodyWantsInThisJobMakesRoomForThatOfTheOffice)
{
    const auto getStation = [] { return TPI::Sensor()->GetSetup().GetStationId(); };
    // Queues No for taking over the station of the other job and Yes for working without one. On
    // the first call a Yes for the project is queued before them; on the second the project
    // already exists and the two answers are enough.
    const auto refuseStation = [this] {
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // without a station
        Act(R"([["Key", 0]])");
        m_clock.Pass(2000);
        EXPECT_EQ(GetTitle(), "Levels");
    };
    MakeJob("Levels");
    OpenProject();
    Say("command", MakeSetup("1", "Q1", "0"));
    Act(R"([["Escape"], ["Choose", 2, 0]])");
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);  // a project from the template
    refuseStation();
    EXPECT_EQ(getStation(), L"");
    Act(R"([["Escape"]])");
    EXPECT_EQ(getStation(), L"Q1") << "the other job still needs it";

    refuseStation();
    Say("station", "MEASURE=HZ;VZ;SD;");
    EXPECT_NE(GetHeard("station", "MEASUREVALUES="), "nothing");
    Say("command", MakePoint("New", "", 5000, 3000, 200));
    Say("command", MakeSetup("2", "New", "0"));
    Act(R"([["Escape"]])");
    // Only a station that was merely put aside is given back on leaving. New was set up since, so
    // Q1 must not replace it.
    EXPECT_EQ(getStation(), L"New");
}

// The request comes without any distance and brings up a notice. The set-up follows 500
// milliseconds later with a plain Send, so that no time passes inside the timer. The application
// has to take it without waiting for the notice to be closed.
TEST_F(QuarrantTest, ASetupMayComeWhileTheUserReadsThatNothingWasMeasured)
{
    OpenProject();
    TakeMessages();
    Say("command", MakePoint("S1", "", 1000, 1000, 100));
    EXPECT_TRUE(m_pOffice->Send("command", MakeRequest("P1", "0")));
    OS::EventLoopC::Get().StartTimer(500, 0, [this] { m_pOffice->Send("command", MakeSetup("2", "S1", "20")); });
    m_clock.Pass(3000);
    EXPECT_EQ(TakeMessages(), std::vector{0U}) << "a notice, which nobody has to answer";
    EXPECT_EQ(GetTitle(), "Site");
}

TEST_F(QuarrantTest, OnlyTheOfficeGivesThePrismHeight)
{
    constexpr int reflectorHeight = 321;
    OpenProject();
    // The raw strings and the number give [["Enter", 321, "1.3"]]. The input has to be refused,
    // since the height comes with the request of the office program.
    ActRefused(R"([["Enter", )" + std::to_string(reflectorHeight) + R"(, "1.3"]])");
}

// A set-up must take effect from the first screen, from the receiver's screen and from the level,
// and the survey screen comes to the front for it. One that can't be computed leaves the last
// station, C, in force and adds no point.
TEST_F(QuarrantTest, ASetupIsPutInForceWhateverScreenIsInFront)
{
    TPI::InstrumentSetupC setup;
    const auto getStation = [&setup] { return setup.Get() ? setup.GetStationId().ToUtf8() : "none"; };
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    for (const char* name : {"A", "B", "C"}) {
        Say("command", MakePoint(name, "", 2000, 3000, 50), 1000);
    }
    Act(R"([["Escape"]])");
    EXPECT_EQ(GetTitle(), "Quarrant");
    Say("command", MakeSetup("1", "A", "0"));
    EXPECT_EQ(getStation(), "A");
    EXPECT_EQ(GetTitle(), "Site");

    Say("gnss", "BRINGTOTOP");
    EXPECT_EQ(GetKeyLabel(GUI::F1), "Measure") << "the receiver's screen";
    Say("command", MakeSetup("2", "B", "0"));
    EXPECT_EQ(getStation(), "B");
    EXPECT_EQ(GetKeyLabel(GUI::F1), "");

    Say("station", "ACTION=LEVEL");
    Say("command", MakeSetup("3", "C", "0"));
    EXPECT_EQ(getStation(), "C");

    const int points = CountPoints();
    Say("command", MakeSetup("4", "Nowhere", "0"), 1000);
    EXPECT_EQ(getStation(), "C");
    EXPECT_EQ(GetScreen()["info"], "The station could not be computed.");
    EXPECT_EQ(CountPoints(), points);
}

// Runs the total station through tracking, lights, positioning and face changes, and checks the
// state that is reported with each.
TEST_F(QuarrantTest, TurnsAndTracks)
{
    OpenProject();
    Say("station", "TRACKING=YES", 1000);
    EXPECT_EQ(GetHeard("station", "TRACKINGVALUES="), "TRACKINGVALUES=HZ 40.96655Gon;VZ 100.00000Gon;SD 50.0000;");
    EXPECT_EQ(GetHeard("station", "STATE="), "STATE=TRACKING;");
    Say("station", "ACTION=TRACKLIGHT", 1000);
    // The prism now lies 33 east and 44 north, still at 3 to 4. The distance grows from 50 to 55
    // while the direction stays 40.96655, so the next tracked line differs only in SD.
    m_world.PlacePrism("P", 1033, 1044, 101.5);  // the light is for whoever carries it on
    m_clock.Pass(1000);
    EXPECT_EQ(GetHeard("station", "TRACKINGVALUES="), "TRACKINGVALUES=HZ 40.96655Gon;VZ 100.00000Gon;SD 55.0000;");
    Say("station", "MEASURE=HZ;VZ;SD;", 10000);
    EXPECT_EQ(GetHeard("station", "STATE="), "STATE=GUIDELIGHT;");
    EXPECT_EQ(CountHeard("MEASUREVALUES="), 1) << "one distance was asked for";

    Say("station", "CHANGEFACE=SWAP", 500);
    // Comes only 500 milliseconds after the face change began, while the telescope is still
    // turning. The new target ends the face change, which is reported as failed exactly once.
    Say("station", "POSITION=HZ 60Gon;VZ 90Gon;", 10000);
    EXPECT_EQ(CountHeard("CHANGEFACEERROR"), 1) << "it was turned elsewhere before";
    Say("station", "MEASURE=HZ;VZ;");
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), "MEASUREVALUES=HZ 60.00000Gon;VZ 90.00000Gon;");
    Say("station", "POSITION=VZ 90Gon;", 10000);
    Say("station", "CHANGEFACE=SWAP", 10000);
    Say("station", "MEASURE=HZ;VZ;");
    // The other face adds 200 gon to the direction and takes the zenith angle from 400: 60 + 200 =
    // 260 and 400 - 90 = 310. The direction of 60 also shows that the POSITION before, which named
    // only VZ, left HZ as it was.
    EXPECT_EQ(GetHeard("station", "MEASUREVALUES="), "MEASUREVALUES=HZ 260.00000Gon;VZ 310.00000Gon;");
    m_world.Fail(7);
    Say("station", "MEASURE=HZ;VZ;SD;", 10000);
    EXPECT_EQ(GetHeard("station", "MEASURERROR="), "MEASURERROR=EDMSignalTooWeak");
}

// A wish of the office program, for a picture or for running positions, has to outlast a
// measurement, a change of instrument and a visit to the first screen. It ends when it is
// fulfilled or withdrawn.
TEST_F(QuarrantTest, PicturesAndPositionsStayWantedWhateverComesBetween)
{
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    const auto lookAtFirstScreen = [] {
        Act(R"([["Escape"]])");
        Act(R"([["Key", 0]])");
    };
    Say("station", "PICTURE=SOURCE OVERVIEW;NAME " + GetDataFolder() + ";");
    Say("station", "MEASURE=HZ;VZ;SD;");
    lookAtFirstScreen();
    Act(R"([["Key", 3]])");
    m_clock.Pass(5000);
    EXPECT_TRUE(GetHeard("station", "PICTURE=").starts_with("PICTURE=SOURCE OVERVIEW;NAME "));
    // F4 loses its label once the picture has been sent, so the wish is fulfilled only once.
    EXPECT_EQ(GetKeyLabel(GUI::F4), "");

    Say("station", "CHANGEFACE=SWAP", 500);
    Say("gnss", "BRINGTOTOP");  // ends the turn
    Say("station", "BRINGTOTOP");
    Say("station", "PICTURE=SOURCE TELESCOPE;NAME " + GetDataFolder() + ";");
    Act(R"([["Key", 3]])");
    m_clock.Pass(5000);
    EXPECT_TRUE(GetHeard("station", "PICTURE=").starts_with("PICTURE=SOURCE TELESCOPE;NAME "));
    // The prefix fits both a finished face change and CHANGEFACEERROR, so neither may have been
    // sent. The turn that was cut off must not be mistaken for the task that the picture ends.
    EXPECT_EQ(GetHeard("station", "CHANGEFACE"), "nothing") << "a picture is no face change";

    Say("gnss", "POSITION=YES");
    Say("gnss", "BRINGTOTOP");
    EXPECT_EQ(CountHeard("INSTRUMENT="), 1) << "or it doesn't know whose positions these are";
    lookAtFirstScreen();
    int sent = CountHeard("POSITION=UTC");
    m_clock.Pass(3000);
    EXPECT_GT(CountHeard("POSITION=UTC"), sent);

    Act(R"([["Escape"]])");
    // The positions are switched off while the first screen is in front. Going back to the survey
    // must not switch them on again, so the count stays the same over 3000 milliseconds.
    Say("gnss", "POSITION=NO");
    Act(R"([["Key", 0]])");
    sent = CountHeard("POSITION=UTC");
    m_clock.Pass(3000);
    EXPECT_EQ(CountHeard("POSITION=UTC"), sent);
}

// The place that counts is the one that was reported at the end of the measurement, whatever the
// receiver shows when the office program finally names the point. The rover is moved or loses its
// solution in between to prove this.
TEST_F(QuarrantTest, ReceiverOccupiesAndStoresWhatItReported)
{
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    OpenProject();
    Say("gnss", "POINTINFO=NAME G7;AH 1.8;AHT 1.8;");
    Say("gnss", "POSITION=YES");
    EXPECT_EQ(GetHeard("gnss", "ACTIVE=YES"), "ACTIVE=YES");
    EXPECT_EQ(GetHeard("gnss", "INSTRUMENT="),
              R"(INSTRUMENT=PRODUCER "Vornal Tesmark AG";NAME "Simulated receiver";SERIAL "2000001";VERSION "";)");
    EXPECT_TRUE(GetHeard("gnss", "POSITION=UTC").starts_with("POSITION=UTC 2025-"));
    Say("gnss", "MEASURE=YES", 5000);
    Say("gnss", "MEASURE=NO");
    // The latitude of 0.8 radians is reported in degrees: 0.8 · 180 / π = 45.8366236105.
    EXPECT_NE(GetHeard("gnss", "MEASUREVALUES=").find(";B 45.8366236105;"), std::string::npos)
        << GetHeard("gnss", "MEASUREVALUES=");
    m_world.PlaceRoverWgs84(0.81, 0.21, 450.0);  // the surveyor walks on before the office program names the point
    m_clock.Pass(3000);
    Say("command", MakeReceiverRequest("G7"));
    EXPECT_NEAR(GetPosition(L"G7", 0).GetNorthing(), 0.8, 1e-9);
    // Two of the three are Q1 and Q2 from the template, the third is G7.
    EXPECT_EQ(CountPoints(), 3);

    // Whether the name fits depends on the place that was reported, not on where the surveyor is by now.
    const auto storeAgain = [this](double measured, double now) {
        m_world.PlaceRoverWgs84(measured, 0.2, 450.0);
        m_clock.Pass(3000);
        Say("gnss", "MEASURE=YES", 5000);
        Say("gnss", "MEASURE=NO");
        m_world.PlaceRoverWgs84(now, 0.2, 450.0);
        m_clock.Pass(3000);
        TakeMessages();
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_No);
        Say("command", MakeReceiverRequest("G7"));
        return CountPoints();
    };
    EXPECT_EQ(storeAgain(0.81, 0.8), 3) << "of another place";
    // Measured where G7 already lies, so nothing is refused: the second measurement and the mean
    // of both raise the count from 3 to 5.
    EXPECT_EQ(storeAgain(0.8, 0.81), 5) << "with the mean";

    Say("gnss", "MEASURE=YES", 5000);
    Say("gnss", "MEASURE=NO");
    m_world.SetSolution(0, 0.0, 0.0);  // under trees before the office program names the point
    m_clock.Pass(3000);
    Say("command", MakeReceiverRequest("G9"));
    EXPECT_NEAR(GetPosition(L"G9", 0).GetNorthing(), 0.81, 1e-9);
    EXPECT_NEAR(GetPosition(L"G9", 0).GetHeight(), 450.0, 1e-4);

    // The office has the height of the antenna, and the surveyor corrects how high it stood above the point.
    m_world.SetSolution(SDI::PositionC::CSC_GpsPhase, 0.01, 0.02);
    m_clock.Pass(3000);
    Say("gnss", "MEASURE=YES", 5000);
    Say("gnss", "MEASURE=NO");
    Say("command", MakeReceiverRequest("G10", "<Antennenhoehe>2.0</Antennenhoehe>"));
    // The height of 450.0 was reported with an antenna height of 1.8. With the 2.0 from the
    // request the point lies 0.2 lower, at 449.8.
    EXPECT_NEAR(GetPosition(L"G10", 0).GetHeight(), 449.8, 1e-4);

    Say("gnss", "MEASURE=YES", 5000);
    Say("gnss", "MEASURE=NO");
    Say("gnss", "POINTINFO=NAME G13;AH 2.5;AHT 2.5;");  // the pole is longer for the next point
    Say("command", MakeReceiverRequest("G12"));
    // G12 was measured with 1.8, and the 2.5 that came afterwards belongs to the next point. Used
    // for G12 it would give 449.3 instead of 450.0.
    EXPECT_NEAR(GetPosition(L"G12", 0).GetHeight(), 450.0, 1e-4);

    const int reported = CountHeard("MEASUREVALUES=");
    Say("gnss", "MEASURE=YES", 5000);
    Act(R"([["Key", 0]])");  // the surveyor stops it
    Say("gnss", "MEASURE=NO");
    // Stopping with the key already sends the result. The MEASURE=NO that follows must not send it
    // a second time.
    EXPECT_EQ(CountHeard("MEASUREVALUES="), reported + 1);

    // The slow rate leaves time to take the solution away before a position has come in. The
    // measurement then ends without a result, and there is nothing to store as G11.
    m_world.SetPositionRate(0.05);
    Say("gnss", "MEASURE=YES", 0);
    m_world.SetSolution(0, 0.0, 0.0);  // before the first position
    m_clock.Pass(60000);
    Say("gnss", "MEASURE=NO");
    Say("command", MakeReceiverRequest("G11"));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"G11").IsNull());

    Say("command", "DOTRENAMED(G7,G8)");
    const auto renamed = ODM::DbAbstractPointC::Find(GetJob(), L"G8");
    ASSERT_FALSE(renamed.IsNull());
    EXPECT_EQ(renamed->GetTechnicalPoints().Count(), 3) << "both measurements and their mean";
    EXPECT_TRUE(ABL::FindPlace(ODM::DbAbstractPointC::Find(GetJob(), L"G7")).IsNull())
        << "the next G7 is another point";
}

// While the user is asked about the second measurement of G1, the office program already has the
// next point occupied. The mean may contain only what the question was about: (0.8 + 0.82) / 2 =
// 0.81. With 0.83 in its place it would be 0.815.
TEST_F(QuarrantTest, TheOfficeOccupiesTheNextPointWhileTheUserIsAsked)
{
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    const auto occupy = [this](double northing) {
        m_world.PlaceRoverWgs84(northing, 0.2, 450.0);
        m_clock.Pass(3000);
        Say("gnss", "MEASURE=YES", 5000);
    };
    occupy(0.8);
    Say("gnss", "MEASURE=NO");
    Say("command", MakeReceiverRequest("G1"));
    occupy(0.82);
    Say("gnss", "MEASURE=NO");
    // The callback itself takes 3000 + 5000 milliseconds, so the answer comes about 9000 after the
    // request. The 12000 of the request have to cover that, or the question would still stand when
    // the mean is checked.
    OS::EventLoopC::Get().StartTimer(1000, 0, [&occupy] {
        occupy(0.83);
        Act(R"([["Answer", 4]])");
    });
    Say("command", MakeReceiverRequest("G1"), 12000);
    EXPECT_NEAR(GetPosition(L"G1", SDI::PositionC::CCF_Averaged).GetNorthing(), 0.81, 1e-9);
    Say("gnss", "MEASURE=NO");
    Say("command", MakeReceiverRequest("G2"));
    EXPECT_NEAR(GetPosition(L"G2", 0).GetNorthing(), 0.83, 1e-9);
}

// A point that was occupied by key and isn't stored yet must not get lost when the user switches
// to the total station. He is asked, and his answer alone decides whether it is in the job
// afterwards.
TEST_F(QuarrantTest, WhoChoosesTheTotalStationIsAskedAboutAnOccupiedPoint)
{
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    const auto occupyAndSwitch = [this](const char* name, int answer) {
        Say("gnss", "POINTINFO=NAME " + std::string(name) + ";AH 1.8;AHT 1.8;");
        // The first press starts the measurement and the second stops it. The point stays unstored
        // until the switch of the instrument brings up the question.
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        Act(R"([["Key", 0]])");
        GUI::ScreenC::Instance()->AnswerNext(answer);
        EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Opt));
        m_clock.Pass(1000);
        EXPECT_EQ(GetKeyLabel(GUI::F1), "") << "the total station waits for the office program";
        EXPECT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
        m_clock.Pass(1000);
        EXPECT_EQ(GetKeyLabel(GUI::F1), "Measure");
        return !ODM::DbAbstractPointC::Find(GetJob(), StringC(name)).IsNull();
    };
    EXPECT_TRUE(occupyAndSwitch("O1", GUI::MessageDialogC::MBR_Yes));
    EXPECT_FALSE(occupyAndSwitch("O2", GUI::MessageDialogC::MBR_No));
}

// When the office program goes on while an occupied point is still unstored, that point is stored
// first, with its own place and antenna height, and the new line is carried out after it.
TEST_F(QuarrantTest, AnOccupiedPointIsStoredBeforeTheOfficeGoesOn)
{
    ASSERT_TRUE(ABL_SystemState()->SetSensorKind(ABL::SystemStateC::SK_Gnss));
    m_world.PlaceRoverWgs84(0.8, 0.2, 450.0);
    OpenProject();
    const auto occupy = [this](const std::string& name, double northing) {
        m_world.PlaceRoverWgs84(northing, 0.2, 450.0);
        Say("gnss", "POINTINFO=NAME " + name + ";AH 1.8;AHT 1.8;");
        Act(R"([["Key", 0]])");
        m_clock.Pass(3000);
        Act(R"([["Key", 0]])");
        // The rover walks on to 0.85 after the measurement was stopped. A point stored with 0.85
        // instead of its own northing would show that the current place was used.
        m_world.PlaceRoverWgs84(0.85, 0.2, 450.0);
        m_clock.Pass(1000);
        GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    };
    occupy("O1", 0.81);
    Say("gnss", "POINTINFO=NAME G1;AH 2.0;AHT 2.0;");
    Say("gnss", "MEASURE=YES", 5000);
    Say("gnss", "MEASURE=NO");
    Say("command", MakeRequest("P1", "0"));  // of the other instrument: refused
    Say("command", MakeReceiverRequest("G1"));
    EXPECT_NEAR(GetPosition(L"O1", 0).GetNorthing(), 0.81, 1e-9);
    // O1 was occupied with 1.8. The 2.0 that came in for G1 would put it at 449.8.
    EXPECT_NEAR(GetPosition(L"O1", 0).GetHeight(), 450.0, 1e-4) << "with the antenna height that it was occupied with";
    EXPECT_NEAR(GetPosition(L"G1", 0).GetNorthing(), 0.85, 1e-9);

    occupy("O2", 0.82);
    Say("command", MakeSetup("1", "Q1", "0"));
    EXPECT_NEAR(GetPosition(L"O2", 0).GetNorthing(), 0.82, 1e-9);
    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationId(), L"Q1");
}

// The office program writes the zone number before the easting in UTM, the job doesn't have it:
// 32500010.5 less 32 million is 500010.5. The zone has to be taken off points, stations and axes
// that come in and put back in answers.
TEST_F(QuarrantTest, TheZoneStandsBeforeTheEastingsOfTheOfficeAlone)
{
    OpenProject();
    CVT::ProjectionC utm;
    utm.kind = CVT::ProjectionC::PK_Utm;
    utm.zoneNumber = 32;
    CVT::CoordinateSystemC system;
    system.SetProjection(utm);
    CVT::SetActiveSystem(&system);
    Say("command", MakePoint("U1", "A", 32500010.5, 5200000, 400));
    EXPECT_EQ(GetPosition(L"U1", 0).GetEasting(), 500010.5);
    Say("command", "DOTQUERY(U1)");
    EXPECT_NE(GetHeard("command", "DotQueryAnswer(").find("<Y>32500010.5000</Y>"), std::string::npos);
    Say("command", MakeSetup("3", "U1", "0"));
    TPI::InstrumentSetupC setup;
    ASSERT_TRUE(setup.Get());
    EXPECT_EQ(setup.GetStationPosition().GetCoordinates(), SDI::CoordinatePointC(5200000, 500010.5, 400));
    Say("command",
        "AXISNOTIFICATION(<Achse Name=\"A1\"><Anfang><X>5200000</X><Y>32500010.5</Y></Anfang>"
        "<Ende><X>5200030</X><Y>32500050.5</Y></Ende></Achse>)");
    // The cast holds because OpenProject has started a QuarrantApplicationC.
    auto* const link = static_cast<QRT::QuarrantApplicationC*>(GUI::ScreenC::Instance()->GetApplication());
    const GMP::LineC& axis = link->GetQuarrModel().m_axis;
    ASSERT_FALSE(axis.IsEmpty());
    // The axis counts the easting as X, unlike the office program, whose X is the northing. The
    // ends differ by 30 in northing and 40 in easting, so the length is 50.
    EXPECT_EQ(axis.GetFromPoint()->GetX(), 500010.5);
    EXPECT_EQ(axis.GetLength(), 50.0);
    // The projection is taken off again, since other tests work with plain local eastings such as
    // 1030.
    CVT::SetActiveSystem(nullptr);
}

// Once the scan is defined with the second key, it has to run without any further command. The
// 60000 milliseconds give it time to finish, and the stored scan must have the state of a measured
// one.
TEST_F(QuarrantTest, ADefinedScanIsMeasuredAtOnce)
{
    m_world.SetRoom(990, 990, 99, 30, 30, 5);
    OpenProject();
    Act(R"([["Key", 1]])");
    m_clock.Pass(1000);
    Act(R"([["Key", 0]])");
    m_clock.Pass(60000);
    const auto scan = ODM::DbScanExtentC(GetJob()).Query();
    ASSERT_FALSE(scan.IsAtEnd());
    EXPECT_EQ(scan.Get()->GetScan().GetState(), SDI::ScanC::SS_Measured);
}

TEST_F(QuarrantTest, TheUserChoosesAPointOnTheMap)
{
    OpenProject();
    Say("command", "CADSHOW(DOT,Q1)");
    EXPECT_EQ(GetScreen()["info"], "Q1 is chosen.");
    Say("command", "CADSELECTION(DOT)");
    // The map is tapped at easting first, then northing: 1008 and 994.5 are the place of Q1.
    Act(R"([["Tap", "#0", 1008.0, 994.5]])");
    m_clock.Pass(1000);
    EXPECT_EQ(GetHeard("command", "CADSELECTIONANSWER"), "CADSELECTIONANSWER(DOT,Q1)");
}

// A new office program doesn't have the project open. The application says so on F6 and opens the
// project again from the first screen, and then it also takes over what was changed in the file
// meanwhile.
TEST_F(QuarrantTest, AfterARestartOfTheOfficeItsProjectIsOpenedAgain)
{
    OpenProject();
    // Dropping the object cuts the lines at once, and the time that passes lets the application
    // notice it before the next office program starts.
    m_pOffice.reset();
    m_clock.Pass(2000);
    StartOffice();
    m_clock.Pass(2000);
    Act(R"([["Key", 5]])");
    EXPECT_EQ(GetScreen()["info"],
              "The office program has closed the project of this job. F1 on the first screen opens it again.");
    m_pOffice.reset();
    m_clock.Pass(2000);
    Act(R"([["Escape"]])");
    std::string project = GetProject();
    // Replaces five characters with five others and so moves Q1 by one metre in the file alone.
    // The job can only learn of it by reading the project again when it is opened.
    project.replace(project.find("994.5"), 5, "995.5");  // at the office program's own desk, after it went
    std::ofstream((GetJobsFolder() + L"Site/Site.qrd").ToUtf8(), std::ios::binary) << project;
    StartOffice();
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetKeyLabel(GUI::F3), "");
    EXPECT_NE(GetHeard("command", "PROJECT(OPEN,"), "nothing");
    EXPECT_EQ(GetPosition(L"Q1", 0).GetNorthing(), 995.5);
    Say("command", MakePoint("N1", "A", 1, 2, 3));
    EXPECT_EQ(GetCode(L"N1"), "A");

    // With Yes on closing, the application tells the office program to quit, which runs the
    // callback that sets m_bQuit.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_ESC);
    m_clock.Pass(2000);
    EXPECT_TRUE(m_bQuit);
}

// When the office program changes to another project, its points no longer belong to this job.
// They are refused, even a Q1 that has the same name here, until the user opens the job's own
// project again.
TEST_F(QuarrantTest, PointsOfAnotherProjectStayOut)
{
    OpenProject();
    // The distance is there, so Q8 below is refused because of the project and not for want of a
    // measurement.
    Say("station", "MEASURE=HZ;VZ;SD;");
    for (const char* change : {"CLOSED", "OPEN", "OPENED"}) {
        Say("command", std::string("PROJECTCHANGED(") + change + ")", 1000);
    }
    const int points = CountPoints();
    Say("command", MakePoint("Q1", "Other", 1, 2, 3));
    Say("command", "DOTRENAMED(Q1,Q9)");
    Say("command", MakeRequest("Q8", "0"));
    EXPECT_EQ(CountPoints(), points);
    EXPECT_EQ(GetPosition(L"Q1", 0).GetNorthing(), 994.5);
    EXPECT_NE(GetScreen()["info"], "");

    Act(R"([["Escape"]])");
    Act(R"([["Key", 0]])");
    Say("command", MakePoint("Q1", "Own", 1, 2, 3));
    // The point gives easting 1 and northing 2, so the 2 shows that the line is accepted again.
    EXPECT_EQ(GetPosition(L"Q1", 0).GetNorthing(), 2);
}

// The project of Site stays open at the office program while the user picks another job. A point
// that comes in then belongs to neither place on the screen: Levels must not get it, and Site gets
// it by opening the project once more.
TEST_F(QuarrantTest, PointsOfTheProjectStayOutOfAJobThatIsChosenMeanwhile)
{
    MakeJob("Levels");
    OpenProject();
    Act(R"([["Escape"], ["Choose", 2, "Levels"]])");
    ASSERT_EQ(GetJob()->GetJobName(), L"Levels");
    Say("command", MakePoint("N1", "A", 1, 2, 3));
    EXPECT_TRUE(ODM::DbAbstractPointC::Find(GetJob(), L"N1").IsNull());
    Act(R"([["Choose", 2, "Site"], ["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Site");
    EXPECT_EQ(CountHeard("PROJECT(OPEN,"), 2) << "its file has the point by now";
    Say("command", MakePoint("N2", "A", 1, 2, 3));
    EXPECT_EQ(GetCode(L"N2"), "A");
}

/// Office programs that are ill: what they answer to a line.
TEST_F(QuarrantTest, TheScreenComesBackFromAnOfficeThatHangs)
{
    struct CaseT {
        const char* m_szName;
        // An empty answer means that nothing is sent at all.
        std::function<std::string(const std::string& line)> m_answer;
        unsigned m_uMessage;
    };
    const CaseT cases[] = {
        {"silent from the start", [](const std::string&) { return ""; }, 8002},
        {"silent after the greeting", [](const std::string& line) { return line == "Ping" ? "OK" : ""; }, 8002},
        {"always one answer behind",
         [answer = std::string()](const std::string& line) mutable {
             return std::exchange(answer, line == "DialogState" ? "BUSY" : "OK");
         },
         8002},
        {"opens nothing", [](const std::string&) { return "OK"; }, 8004},
        {"waits for its user", [](const std::string& line) { return line == "DialogState" ? "BUSY" : "OK"; }, 8002},
    };
    // With a project file in place the question about the template doesn't come up, so the
    // messages counted below are only those about the office program.
    std::ofstream((GetJobsFolder() + L"Site/Site.qrd").ToUtf8()) << "<QuarrantProjekt/>";
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        std::unique_ptr<OFP::ChannelC> office;
        // The callback captures the pointer by reference and sends through it, so the pointer is
        // declared first and filled in a second step.
        office = std::make_unique<OFP::ChannelC>(QRT::GetPorts().m_iCommand, [&](const std::string& line) {
            if (const std::string answer = c.m_answer(line); !answer.empty()) {
                office->Send(answer);
            }
        });
        ASSERT_TRUE(office->Listen());
        Start(new QRT::QuarrantApplicationC, 15036);
        m_clock.Pass(2000);
        TakeMessages();
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Act(R"([["Key", 0]])");
        GUI::ScreenC::Instance()->SetAnswerAll(false);
        // Exactly one message is expected, and its number tells the causes apart: 8002 where the
        // answers are missing, late or busy, 8004 where each line is confirmed but the project
        // doesn't open.
        EXPECT_EQ(TakeMessages(), std::vector{c.m_uMessage});
        EXPECT_EQ(GetTitle(), "Quarrant");
        EXPECT_FALSE(GetScreen()["busy"]);
        // The application has to end within the round, because the channel is destroyed at the end
        // of it and the next round starts another application on the same port.
        End();
    }
}

// Opening works once, and only then does the office program fall silent. The second opening must
// not rely on the project being open from before but has to check that somebody still answers.
TEST_F(QuarrantTest, AnOfficeThatHangsBehindItsOpenProjectIsNoticed)
{
    bool hangs = false;
    std::unique_ptr<OFP::ChannelC> office;
    office = std::make_unique<OFP::ChannelC>(QRT::GetPorts().m_iCommand, [&](const std::string& line) {
        if (!hangs) {
            // Closing and opening are answered with two lines in one Send, the confirmation and
            // then the new state. Without the second line the application would not learn that the
            // project is open.
            office->Send(line == "PROJECT(CLOSE)"            ? "OK\nNOPROJECT"
                         : line.starts_with("PROJECT(OPEN,") ? "OK\nPROJECTCHANGED(OPENED)"
                                                             : "OK");
        }
    });
    ASSERT_TRUE(office->Listen());
    std::ofstream((GetJobsFolder() + L"Site/Site.qrd").ToUtf8()) << "<QuarrantProjekt/>";
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Site");
    Act(R"([["Escape"]])");
    hangs = true;
    TakeMessages();
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_EQ(TakeMessages(), std::vector{8002U});
    EXPECT_EQ(GetTitle(), "Quarrant");
}

// This office program keeps silent on lines that need no answer. Neither opening the project nor
// bringing the office program to the front with F6 may take that silence for a fault.
TEST_F(QuarrantTest, AnOfficeMayAnswerOnlyWhatIsAsked)
{
    std::unique_ptr<OFP::ChannelC> office;
    office = std::make_unique<OFP::ChannelC>(QRT::GetPorts().m_iCommand, [&](const std::string& line) {
        if (line == "Ping" || line == "DialogState") {
            office->Send("OK");
        } else if (line == "PROJECT(CLOSE)") {
            office->Send("OK\nNOPROJECT");
        } else if (line.starts_with("PROJECT(OPEN,")) {
            office->Send("OK\nPROJECTCHANGED(OPENED)");
        }
    });
    ASSERT_TRUE(office->Listen());
    std::ofstream((GetJobsFolder() + L"Site/Site.qrd").ToUtf8()) << "<QuarrantProjekt/>";
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetTitle(), "Site");
    TakeMessages();
    Act(R"([["Key", 5]])");
    GUI::ScreenC::Instance()->SetAnswerAll(false);
    EXPECT_TRUE(TakeMessages().empty()) << "it came to the front";
}

// The application listens on the station port and accepts one connection at a time. The test plays
// the other end with plain sockets, and a line that was closed must make room at once for the next
// one.
TEST_F(QuarrantTest, AnOfficeMayCloseALineAndConnectAgainAtOnce)
{
    const QRT::PortsT& ports = QRT::GetPorts();
    // The office program gets other ports for station and receiver, so that it leaves the real
    // station port to the sockets of this test.
    const TST::FreePortC nobodys;
    m_pOffice = std::make_unique<OFP::OfficeC>(OFP::PortsT{ports.m_iCommand, nobodys.Get(), nobodys.Get(), 0}, [] {});
    ASSERT_TRUE(m_pOffice->Start());
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    const auto connectToStation = [&ports] {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<std::uint16_t>(ports.m_iStation));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        const int line = socket(AF_INET, SOCK_STREAM, 0);
        EXPECT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        return line;
    };
    const auto isOpen = [](int line) {
        char byte;
        // recv returns 0 only when the other side has closed the line. With nothing to read it
        // returns -1 because of MSG_DONTWAIT, which counts as open, and MSG_PEEK leaves a waiting
        // byte where it is.
        return recv(line, &byte, 1, MSG_PEEK | MSG_DONTWAIT) != 0;
    };
    for (const std::string lastWords : {"", "TRACKING=NO\n"}) {
        const int before = connectToStation();
        m_clock.Pass(1000);
        EXPECT_TRUE(isOpen(before));
        EXPECT_EQ(send(before, lastWords.data(), lastWords.size(), 0), static_cast<ssize_t>(lastWords.size()));
        close(before);
        // No simulated time passes between close and this connect, so the application finds the
        // end of the old line and the new connection together. It has to drop the old one first
        // instead of refusing the new one. The second round adds unread data to the old line.
        const int again = connectToStation();
        m_clock.Pass(2000);
        EXPECT_TRUE(isOpen(again)) << lastWords;
        // A further connection while one is open is turned away, and the open one isn't affected
        // by it.
        const int other = connectToStation();
        m_clock.Pass(2000);
        EXPECT_FALSE(isOpen(other)) << "there is one office program";
        close(other);
        close(again);
        m_clock.Pass(2000);
    }
}

// The office program confirms each line but never reports the project as open. The user can stop
// the waiting with F6 and gets no message after that, since he ended it himself.
TEST_F(QuarrantTest, NobodyHasToWaitForAnOfficeThatOpensNothing)
{
    std::unique_ptr<OFP::ChannelC> office;
    office = std::make_unique<OFP::ChannelC>(QRT::GetPorts().m_iCommand, [&](const std::string& line) {
        office->Send(line == "PROJECT(CLOSE)" ? "OK\nNOPROJECT" : "OK");
    });
    ASSERT_TRUE(office->Listen());
    std::ofstream((GetJobsFolder() + L"Site/Site.qrd").ToUtf8()) << "<QuarrantProjekt/>";
    Start(new QRT::QuarrantApplicationC, 15036);
    m_clock.Pass(2000);
    TakeMessages();
    std::string notice;
    OS::EventLoopC::Get().StartTimer(3000, 0, [&notice] {
        notice = GetScreen()["progress"].value("title", "none");
        Act(R"([["Key", 5]])");
    });
    const unsigned start = OS::ClockC::Get().GetTickCount();
    Act(R"([["Key", 0]])");
    // The key comes after 3000 milliseconds, so less than 4000 in all shows that the waiting ended
    // with it and not at a time limit of its own.
    EXPECT_LT(OS::ClockC::Get().GetTickCount() - start, 4000U);
    EXPECT_EQ(notice, "Waiting for the office program ...");
    EXPECT_TRUE(TakeMessages().empty()) << "he knows why";
    EXPECT_EQ(GetTitle(), "Quarrant");
    EXPECT_TRUE(GetScreen()["progress"].is_null());
}

// The job is named after the project file, cut to 16 characters, and a number is added when that
// name is taken.
TEST_F(QuarrantTest, AJobIsMadeFromAProject)
{
    for (const char* project : {"Neubau Hauptstrasse 5.qrd", "Umbau Schulhaus Zug.qrd"}) {
        std::ofstream(GetDataFolder() + project, std::ios::binary) << TEMPLATE;
    }
    MakeJob("Neubau Hauptstra");
    StartOffice();
    Start(new QRT::QuarrantApplicationC, 15036);
    Act(R"([["Key", 2]])");
    Act(R"([["Choose", 2, 0]])");
    // The first 16 characters, "Neubau Hauptstra", are already the name of a job. To keep the
    // length the name is cut to 13 characters before "_01" is added.
    EXPECT_EQ(GetText(4), "Neubau Haupts_01");
    EXPECT_EQ(GetText(5), "Neubau Hauptstrasse 5.qrd");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(2), "Neubau Haupts_01");
    EXPECT_EQ(GetJob()->GetJobName(), L"Neubau Haupts_01");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetText(2), "Neubau Hauptstrasse 5.qrd");
    EXPECT_EQ(GetText(4), "Neubau Haupts_02") << "the same project once more";
    Act(R"([["Choose", 2, "Umbau Schulhaus Zug.qrd"], ["Key", 0]])");
    EXPECT_EQ(GetJob()->GetJobName(), L"Umbau Schulhaus") << "the 16th character is a blank";
    m_clock.Pass(2000);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetCode(L"Q1"), "Gr\u00FCn (alt)");
}

// Projects can be read from three devices, but jobs are made on only two of them. The job that
// lies on the stick doesn't appear in the list, which has the two jobs of the instrument.
TEST_F(QuarrantTest, AStickBringsProjectsButNoJobs)
{
    std::ofstream(GetDataFolder() + "Neubau Hauptstrasse 5.qrd", std::ios::binary) << TEMPLATE;
    MakeJob("Neubau Hauptstra");
    for (const char* device : {"SDCard", "USB"}) {
        std::filesystem::create_directory(m_folder.GetPath() / device);
    }
    StringC stick;
    ASSERT_EQ(CPI::Sensor()->GetPath(CPI::SensorC::DE_Usb, CPI::SensorC::ftAddJobs, stick), CPI::RC_OK);
    ODM::DbDatabaseC::Create(stick, ODM::DbDatabaseInfoC("Abroad"));
    Start(new QRT::QuarrantApplicationC, 15036);
    EXPECT_EQ(GetCtrl(2)["rowCount"], 2);
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetCtrl(1)["items"].size(), 3U);
    EXPECT_EQ(GetCtrl(3)["items"].size(), 2U);
    Act(R"([["Choose", 1, 1], ["Choose", 2, 0]])");
    // The name is checked on the device where the job is to be made. It is free on the card, and
    // after the change to the device that already has a job of that name the number is added.
    EXPECT_EQ(GetText(4), "Neubau Hauptstra") << "free on the card";
    Act(R"([["Choose", 3, 1]])");
    EXPECT_EQ(GetText(4), "Neubau Haupts_01");

    std::filesystem::create_directory(m_folder.GetPath() / "USB/Data");
    std::ofstream(m_folder.GetPath() / "USB/Data/Abroad.qrd") << TEMPLATE;
    // The SD card has no project, so both the project and the proposed name have to be empty
    // there. A name left over from the stick would belong to a project that isn't shown.
    const std::pair<const char*, std::string> devices[] = {{"USB stick", "Abroad"}, {"SD card", ""}};
    for (const auto& [device, project] : devices) {
        Act(R"([["Choose", 1, ")" + std::string(device) + R"("]])");
        EXPECT_EQ(GetText(2), project.empty() ? "" : project + ".qrd");
        EXPECT_EQ(GetText(4), project) << "the job is made from the project that is shown";
    }
    std::ofstream(m_folder.GetPath() / "USB/Data/Zug.qrd") << TEMPLATE;
    Act(R"([["Choose", 1, "USB stick"], ["Choose", 2, "Zug.qrd"], ["Choose", 1, 1], ["Choose", 1, "USB stick"]])");
    EXPECT_EQ(GetText(2), "Zug.qrd") << "after a look at another device";
    // A name that was typed by the user stays when the device changes, although proposed names are
    // worked out anew.
    Act(R"([["Enter", 4, "Bridge"], ["Choose", 3, 8], ["Choose", 3, 1]])");
    EXPECT_EQ(GetText(4), "Bridge") << "nobody proposes another name for it";
    Act(R"([["Choose", 1, 1]])");
    // The folder is emptied while another device is shown. The remembered Zug.qrd must not come
    // back when the stick is chosen again, because the file is no longer there.
    std::filesystem::remove_all(m_folder.GetPath() / "USB/Data");
    Act(R"([["Choose", 1, "USB stick"]])");
    EXPECT_EQ(GetText(2), "") << "another stick";
}

// The job lies on the card but the template lies in the data folder of the instrument. The project
// has to be made beside the job, in its folder on the card.
TEST_F(QuarrantTest, AJobOnACardGetsItsProjectFromTheTemplateOfTheInstrument)
{
    using ABL::AppSystemInfoC;
    ASSERT_TRUE(CPI::Sensor()->SetPresent(CPI::SensorC::DE_SDCard, true));
    const ODM::DbDatabaseInfoC job("Trip");
    StringC card;
    CPI::Sensor()->GetPath(CPI::SensorC::DE_SDCard, CPI::SensorC::ftAddJobs, card);
    ODM::DbDatabaseC::Create(card, job);
    ASSERT_TRUE(AppSystemInfoC::Instance()->ActivateJob(&job, AppSystemInfoC::eSDCard, AppSystemInfoC::JM_MeasJob));
    // Queued for the question whether to make the project from the template, which
    // GetJobProjectFile brings up when the job has none.
    GUI::ScreenC::Instance()->AnswerNext(GUI::MessageDialogC::MBR_Yes);
    StringC project;
    EXPECT_TRUE(QRT::GetJobProjectFile(project));
    EXPECT_TRUE(std::filesystem::exists((card + L"Trip/Trip.qrd").ToUtf8()));
}

}  // namespace
