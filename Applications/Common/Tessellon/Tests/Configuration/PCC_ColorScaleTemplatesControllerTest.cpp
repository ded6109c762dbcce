/*
 * Plays the key presses and entries of a user on the page for colour scales and checks the stops,
 * the stored templates and the messages. The fixture opens the page in a tabbed screen with a
 * system scale; Act() then drives it with commands in JSON, and GetStops() turns the scale in use
 * into a text that can be compared. Stored templates are read back with LoadUserTemplates(), apart
 * from the page, and some tests close and reopen the screen to see what outlasts it.
 */
#include "PCC_ColorScaleTemplatesController.h"

#include "GUI_TabbedController.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "PCC_Tokens.h"
#include "TST_Screen.h"

#include <fstream>
#include <nlohmann/json.hpp>

namespace {

/// The page as a user sees it, on the screen of its settings.
class ColorScalePageTest : public TST::ScreenTestC {
protected:
    ColorScalePageTest()
    {
        GUI::ScreenC::Instance()->SetAnswerAll(true);
        Open(PCC::CreateSystemColorScale(1));
    }

    void Open(const std::shared_ptr<PCC::ColorScale>& scale)
    {
        // Each opening makes a new page, so a test that reopens the screen has to go through
        // m_pPage again and keep no pointer of its own.
        m_pPage = new PCC::ColorScaleTemplatesController;
        m_pPage->SetColorScale(scale);
        auto* settings = new GUI::TabbedControllerC;
        auto* application = new GUI::SingleControllerAppC(PCC::AT_AppId);
        application->SetController(settings);
        EXPECT_TRUE(settings->AddPage(m_pPage, "Colour scale"));
        Start(application, PCC::AT_AppId);
    }

    static void Close()
    {
        GUI::ScreenC::Instance()->GetApplication()->Close(EC_KEY_QUIT);
        OS::EventLoopC::Get().ProcessPending();
        // The messages are thrown away, so that a test which reopens the screen compares just what
        // comes afterwards.
        GUI::ScreenC::Instance()->TakeMessages();
    }

    /// Leaves the edit mode; the screen stays.
    static void Escape()
    {
        std::string error;
        EXPECT_FALSE(GUI::ScreenC::Instance()->Act(R"([["Escape"]])", error));
    }

    static void Answer(int answer) { GUI::ScreenC::Instance()->AnswerNext(answer); }

    static std::string TakeMessages()
    {
        std::string texts;
        // Taking empties the list, so each call returns what was shown since the last one, with a
        // line end after each text.
        for (const auto& message : GUI::ScreenC::Instance()->TakeMessages()) {
            texts += message.m_strText.ToUtf8() + "\n";
        }
        return texts;
    }

    static bool HasKey(int index) { return GUI::ScreenC::Instance()->GetKey(index).Shown; }

    /// Values in millimetres with their colours, from the lowest.
    std::string GetStops() const
    {
        std::string stops;
        for (const auto& stop : m_pPage->GetColorScale()->m_Stops) {
            // Rounded to whole millimetres, so that small errors of floating point don't show: a
            // red stop at -0.02 m becomes "-20#ff0000 ", with the blank at its end.
            stops += std::to_string(std::lround(stop.m_dValue * 1000)) + PCC::ColorToRgbText(stop.m_color) + " ";
        }
        return stops;
    }

    static StringC GetFile()
    {
        // The place from which the page imports, so a test can put a broken file there.
        return IO::Path::Combine(IO::Utils::ComposePath(ABL::AppSystemInfoC::eInternalMemory, IO::F_Data),
                                 PCC::ColorScaleTemplatesFile);
    }

    PCC::ColorScaleTemplatesController* m_pPage = nullptr;
};

TEST_F(ColorScalePageTest, StoresAnEditedSystemTemplateAsTheUsersOwn)
{
    Act(R"([["Choose", 1234, 3], ["Key", 2]])");
    EXPECT_FALSE(HasKey(3));  // two stops have to stay
    // Key 1 adds a black stop at 40, above the 20 that was the highest. The entry of 0.1 m then
    // moves it to 100, and key 0 ends the editing and stores.
    Act(R"([["Key", 1]])");
    EXPECT_EQ(GetStops(), "-20#ff0000 20#ffff00 40#000000 ");
    Act(R"([["Enter", 1238, "0.1"], ["Choose", 1239, "#0000ff"], ["Key", 0]])");
    EXPECT_EQ(GetStops(), "-20#ff0000 20#ffff00 100#0000ff ");
    EXPECT_EQ(m_pPage->GetColorScale()->m_strName, StringC("~Red - yellow"));

    // The page is opened anew with a system scale, so the stops found under entry 7 must come from
    // the store and not from the old page.
    Close();
    Open(PCC::CreateSystemColorScale(1));
    Act(R"([["Choose", 1234, 7]])");
    EXPECT_EQ(GetStops(), "-20#ff0000 20#ffff00 100#0000ff ");
    // Answer 8 declines the deletion and the template stays; answer 4 agrees to it, and the page
    // then falls back to a system scale.
    Answer(8);
    Act(R"([["Key", 3]])");
    EXPECT_EQ(PCC::LoadUserTemplates(PCC::AT_AppId).size(), 1u);
    Answer(4);
    Act(R"([["Key", 3]])");
    EXPECT_TRUE(PCC::LoadUserTemplates(PCC::AT_AppId).empty());
    EXPECT_EQ(m_pPage->GetColorScale()->m_strName, StringC("_B>G>Y>R_"));
}

TEST_F(ColorScalePageTest, EscapeUndoesTheEditingAndNothingElse)
{
    // Stored first, so that the second round of editing has a saved scale to which Escape can
    // return.
    Act(R"([["Choose", 1234, 2], ["Key", 2], ["Enter", 1235, "Mine"], ["Key", 0]])");
    const auto mine = m_pPage->GetColorScale();
    const std::string before = GetStops();
    Act(R"([["Key", 2], ["Choose", 1237, "2"], ["Key", 3]])");
    // The middle one of three stops is gone, a change that Escape has to take back.
    EXPECT_EQ(GetStops(), "-20#0000ff 20#ff0000 ");
    Escape();
    EXPECT_EQ(GetStops(), before);
    // Compares the pointers: the very object from before is in use again, not a copy with equal
    // stops.
    EXPECT_EQ(m_pPage->GetColorScale(), mine);
    // The key that begins the editing is offered again, so the edit mode has ended, while the
    // application still runs.
    EXPECT_TRUE(HasKey(2));
    EXPECT_NE(GUI::ScreenC::Instance()->GetApplication(), nullptr);
}

TEST_F(ColorScalePageTest, LookingAtAScaleStoresNone)
{
    Act(R"([["Choose", 1234, 2], ["Key", 2]])");
    // Editing ends without a change and no template appears; after the new value further down, the
    // same call stores one.
    EXPECT_TRUE(m_pPage->StopEditing());
    EXPECT_FALSE(m_pPage->IsEditing());
    EXPECT_TRUE(PCC::LoadUserTemplates(PCC::AT_AppId).empty());
    Act(R"([["Key", 2], ["Enter", 1238, "0.1"]])");
    EXPECT_TRUE(m_pPage->StopEditing());
    EXPECT_EQ(PCC::LoadUserTemplates(PCC::AT_AppId).size(), 1u);
}

TEST_F(ColorScalePageTest, RenamingGivesNoSecondTemplate)
{
    Act(R"([["Choose", 1234, 2], ["Key", 2], ["Enter", 1235, "A"], ["Key", 0]])");
    Act(R"([["Choose", 1234, 3], ["Key", 2], ["Enter", 1235, "B"], ["Key", 0]])");
    // B takes the name A, which is in use already, and replaces the template that had it.
    Act(R"([["Key", 2], ["Enter", 1235, "A"], ["Key", 0]])");
    const auto stored = PCC::LoadUserTemplates(PCC::AT_AppId);
    ASSERT_EQ(stored.size(), 1u);
    EXPECT_EQ(stored[0]->m_strName, StringC("A"));
    // Entry 2 has three stops and entry 3 has two, so the count shows that the survivor is the
    // former B.
    EXPECT_EQ(stored[0]->StopCount(), 2);

    // Nor for the one in use, which the settings hold; a name of blanks is none.
    Close();
    // The page gets a copy of the template, so it has to be matched with the stored one by
    // something other than the object itself.
    Open(PCC::ColorScale::Clone(stored[0]));
    Act(R"([["Key", 2], ["Enter", 1235, "C"], ["Key", 0], ["Key", 2], ["Enter", 1235, "  "], ["Key", 0]])");
    const auto renamed = PCC::LoadUserTemplates(PCC::AT_AppId);
    ASSERT_EQ(renamed.size(), 1u);
    EXPECT_EQ(renamed[0]->m_strName, StringC("C"));
}

TEST_F(ColorScalePageTest, BandsKeepTogether)
{
    // Blue, green and red; the list has the upper ends of the bands and the lowest stop.
    Act(R"([["Choose", 1234, 6], ["Key", 2], ["Choose", 1237, "2"], ["Enter", 1238, "0.03"]])");
    // Where two bands meet, their border stands twice among the stops, once in each colour. The
    // entry of 0.03 m has to move both, the top of green and the bottom of red, or a gap would
    // open.
    EXPECT_EQ(GetStops(), "-50#0000ff -20#0000ff -20#00ff00 30#00ff00 30#ff0000 50#ff0000 ");
    Act(R"([["Choose", 1239, "#ffffff"]])");
    // A band has one colour, so both its ends, at -20 and at 30, turn white.
    EXPECT_EQ(GetStops(), "-50#0000ff -20#0000ff -20#ffffff 30#ffffff 30#ff0000 50#ff0000 ");
    Act(R"([["Key", 3]])");  // the band above takes the place of the white one
    EXPECT_EQ(GetStops(), "-50#0000ff -20#0000ff -20#ff0000 50#ff0000 ");
    Act(R"([["Choose", 1237, "2"], ["Key", 1]])");  // the upper band is cut in half
    // Red reached from -20 to 50, with its middle at (-20 + 50) / 2 = 15. The lower half becomes a
    // black band and the upper half stays red.
    EXPECT_EQ(GetStops(), "-50#0000ff -20#0000ff -20#000000 15#000000 15#ff0000 50#ff0000 ");

    // A band of its own for the stop chosen, and back.
    Escape();
    Act(R"([["Choose", 1234, 1], ["Key", 2], ["Choose", 1237, "2"], ["Toggle", 1240]])");
    // The yellow stop at 10 gets a twin at -10, the value of the stop below, so that yellow fills
    // the whole range between. The second toggle removes the twin.
    EXPECT_EQ(GetStops(), "-40#0000ff -10#00ff00 -10#ffff00 10#ffff00 40#ff0000 ");
    Act(R"([["Toggle", 1240]])");
    EXPECT_EQ(GetStops(), "-40#0000ff -10#00ff00 10#ffff00 40#ff0000 ");
}

TEST_F(ColorScalePageTest, TakesNoMoreStopsThanAreReadBack)
{
    Act(R"([["Choose", 1234, 6], ["Key", 2], ["Choose", 1237, "1"]])");
    // The scale begins with 6 stops and each pass adds one, so the 25 passes lead to 31, one short
    // of the limit.
    for (int stops = 6; stops < 31; ++stops) {
        Act(R"([["Choose", 1237, "1"], ["Key", 1]])");
    }
    EXPECT_EQ(m_pPage->GetColorScale()->StopCount(), 31);
    // Cutting a band would take two.
    Act(R"([["Choose", 1237, 1], ["Key", 1]])");
    // Two more would make 33, above the limit of 32, so the band isn't cut at all; a single stop
    // still fits below.
    EXPECT_EQ(m_pPage->GetColorScale()->StopCount(), 31);
    Act(R"([["Choose", 1237, 0], ["Key", 1]])");
    EXPECT_EQ(m_pPage->GetColorScale()->StopCount(), 32);
    EXPECT_FALSE(HasKey(1));
    // A band of its own would need one more stop, so the toggle too changes nothing at the limit.
    Act(R"([["Choose", 1237, "1"], ["Toggle", 1240]])");
    EXPECT_EQ(m_pPage->GetColorScale()->StopCount(), 32);
}

TEST_F(ColorScalePageTest, TemplatesTravelByFile)
{
    Act(R"([["Choose", 1234, 2], ["Key", 2], ["Enter", 1235, "A"]])");
    ActRefused(R"([["Key", 9]])");  // others would take the place of the one being edited
    Act(R"([["Key", 0]])");
    Act(R"([["Key", 10], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), "Exported colour scales: 1 (internal memory)\n");

    Answer(4);
    // The template is deleted first, so that the one found after the import can have come from the
    // file alone.
    Act(R"([["Key", 3]])");
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_NE(TakeMessages().find("Imported colour scales: 1"), std::string::npos);
    EXPECT_EQ(PCC::LoadUserTemplates(PCC::AT_AppId).size(), 1u);
    // An import fills the store but leaves the scale in use as it was.
    EXPECT_EQ(m_pPage->GetColorScale()->m_strName, StringC("_B>G>Y>R_"));
    Act(R"([["Choose", 1234, 2]])");
    const StringC chosen = m_pPage->GetColorScale()->m_strName;

    // What is there already is asked for, the file as well as the template.
    Answer(8);
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_NE(TakeMessages().find("Imported colour scales: 0"), std::string::npos);
    EXPECT_EQ(m_pPage->GetColorScale()->m_strName, chosen);
    Answer(8);
    Act(R"([["Key", 10], ["Key", 0]])");
    // The question is the sole message: after the refusal no export is reported.
    EXPECT_EQ(TakeMessages(), "\"TessellonColorScales.xml\" already exists. Replace it?\n");
}

TEST_F(ColorScalePageTest, TellsWhatIsWrongWithAFile)
{
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), "There is no file with colour scales on this device.\n");

    // The stream is a temporary and closes at the end of the statement, so the page finds a
    // complete file. The lone byte 0xE9 isn't valid UTF-8, the default encoding of XML.
    std::ofstream(GetFile().ToUtf8()) << "<ColorScales><ColorScale id='one'><Stop value='0' color='1'/></ColorScale>"
                                         "<ColorScale id='two'><Stop value='0' color='1'/><Stop value='1' color='2'/>"
                                         "</ColorScale><ColorScale id='\xe9'/></ColorScales>";
    Act(R"([["Key", 9], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), "The file with the colour scales cannot be read.\n");
    // Scale "two" has its two stops and comes before the bad byte, yet it isn't taken over either:
    // the file counts as a whole or not at all.
    EXPECT_TRUE(PCC::LoadUserTemplates(PCC::AT_AppId).empty());
}

}  // namespace
