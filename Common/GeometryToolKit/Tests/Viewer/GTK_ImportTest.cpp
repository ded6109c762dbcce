/*
 * Drives the import screen from its list to the stored feature, and for road files down to the
 * reader itself. Each test opens the screen, chooses a source and its entries, prepares answers
 * and presses key 0; the messages, the rows of the list and the features in the design job show
 * the outcome. Field 1 selects the source, and the fields below it depend on that choice. Road
 * files are written by the tests as records of fixed-width words, with lengths in millimetres.
 */
#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GTK_KvtRoadFile.h"
#include "GTK_Reference3D.h"
#include "GTK_SampleTest.h"
#include "ODM_DbFeature.h"

#include <filesystem>
#include <fstream>

namespace {

constexpr int YES = GUI::MessageDialogC::MBR_Yes;
constexpr int NO = GUI::MessageDialogC::MBR_No;

class Import : public GTK::SampleTestC {
protected:
    void Open()
    {
        ShowLine();
        Act(R"([["Open", 7], ["Key", 4]])");
        EXPECT_EQ(GetTitle(), "Import a reference line");
    }
};

TEST_F(Import, TakesLinesOfAnotherJob)
{
    Open();
    EXPECT_EQ(GetText(4), "-----");
    Answer({GUI::MessageDialogC::MBR_Ok});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8055});
    Act(R"([["Choose", 2, "Sample"]])");
    // Choosing the job fills in its grid and its first line, so key 0 works without a further
    // choice.
    EXPECT_EQ(GetText(3), "Site grid");
    EXPECT_EQ(GetText(4), "Building");
    // Message 8095 follows a successful import: NO returns to the list with the new line selected,
    // YES stays on the import screen for the next one.
    Answer({NO});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8095});
    EXPECT_EQ(GetRows(), "----- Building Fence Kerb Outer columns Pipeline Pond Street axis");
    EXPECT_EQ(GetCtrl("#0")["selected"], 1);
}

TEST_F(Import, BeginsWhereTheLastOneEnded)
{
    Open();
    Act(R"([["Choose", 2, "Sample"]])");
    Answer({NO});
    Act(R"([["Key", 0], ["Key", 4]])");
    EXPECT_EQ(GetText(2) + GetText(4), "SampleBuilding");
    EXPECT_NE(ODM::DbFeatureC::Find(GetDesign(), L"Building"), ODM::DbFeatureRefC());
    // The same line once more is no change, and nobody is asked.
    Answer({YES});
    Act(R"([["Key", 0]])");
    // The first 8095 belongs to the import above. No 8091 appears between them, which is the
    // question before a changed line is overwritten.
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8095, 8095}));
    EXPECT_EQ(GetTitle(), "Import a reference line");
    Act(R"([["Choose", 1, "Road job"]])");
    EXPECT_EQ(GetText(2), "Sample road");
    Act(R"([["Choose", 1, "Lines of a job"], ["Escape"]])");
    EXPECT_EQ(GetRows(), "----- Building Fence Kerb Outer columns Pipeline Pond Street axis");
}

TEST_F(Import, LeavesTheJobPointsBehind)
{
    // A line through points of the sample job, whose numbers belong to other points in the design job.
    const auto getPoint = [](const wchar_t* id, ODM::DbDatabaseC* job) {
        const auto point = ODM::DbTechnicalPointC::Find(job, id);
        GMP::Point3DC vertex(point->GetPosition().GetEasting(), point->GetPosition().GetNorthing(),
                             point->GetPosition().GetHeight());
        // The vertex id is what ties the vertex to a job point; coordinates alone would not test
        // the import.
        vertex.SetVertexId(point->GetUniqueId());
        return vertex;
    };
    const GMP::RefCountPtrC<GMP::Polyline2DC> curve(new GMP::Polyline2DC);
    curve->AddSegment(GMP::LineC(getPoint(L"T1", GetJob()), getPoint(L"T2", GetJob())));
    ODM::DbFeatureC::Create(GetJob(), L"Sight", curve);
    Open();
    Act(R"([["Choose", 2, "Sample"], ["Choose", 4, "Sight"]])");
    // YES accepts the heights as a profile, so the plain Polyline2DC is stored as a Polyline3DC.
    // NO then ends the import.
    Answer({YES, NO});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8092, 8095})) << "heights are offered as a profile";
    const auto stored = ODM::DbFeatureC::Find(GetDesign(), L"Sight")->GetGeometry().Cast<GMP::Polyline3DC>();
    ASSERT_FALSE(stored.IsNull());
    // An id of 0 means that the vertex is tied to no point, so the line cannot follow an unrelated
    // point of the design job.
    EXPECT_EQ(stored->GetFromPoint()->GetVertexId(), 0U);
    EXPECT_EQ(stored->GetToPoint()->GetVertexId(), 0U);
    // In a profile, x is the distance along the line and y the height.
    EXPECT_NEAR(stored->GetProfile()->GetToPoint()->GetY(), 103.4, 1e-9);
}

TEST_F(Import, TakesAlignmentsOfRoads)
{
    // The setting admits alignments with more than lines and arcs, and is made before the import
    // begins.
    GetModel().SetLinesAndArcsOnly(false);
    Open();
    Act(R"([["Choose", 1, "Road job"], ["Choose", 4, "Centreline"]])");
    Answer({GUI::MessageDialogC::MBR_Ok, NO});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8100, 8095})) << "its equation stays behind";
    // The import has returned to the list with the new line selected, so this key opens it as the
    // reference.
    Act(R"([["Key", 0]])");
    const auto* road = dynamic_cast<const GTK::GtkReference3DC*>(GetModel().GetReferenceGeometry());
    ASSERT_NE(road, nullptr);
    EXPECT_EQ(road->GetName(), StringC("Centreline"));
    EXPECT_EQ(road->GetStartChainage(), 1000.0);
    EXPECT_FALSE(road->GetVerticalAlignment()->IsEmpty());
}

/// A line of a road file; words of 24 characters when it begins with "*".
std::string MakeRecord(bool isLong, std::initializer_list<std::pair<int, const char*>> words)
{
    std::string line = isLong ? "*" : "";
    for (const auto& [number, value] : words) {
        // A word is the number, four filler characters and the value, filled up with blanks: 11
        // and +00010000 give 15 characters and one blank. In short words a value beyond ten
        // characters would be cut off.
        std::string word = std::to_string(number) + "...0" + value;
        word.resize(isLong ? 24 : 16, ' ');
        line += word;
    }
    // Long records end with a carriage return alone, short ones with a line feed as well, so the
    // reader meets both endings.
    return line + (isLong ? "\r" : "\r\n");
}

TEST_F(Import, ReadsRoadFiles)
{
    const auto folder = m_folder.GetPath() / "Internal" / "KVT";
    // The plan runs straight for 100 m from chainage 10, then along a quarter circle of radius 50
    // from 0/100 to 50/150. That quarter is 78.54 m long, hence the end at 188540. The profile
    // climbs by 2 percent to 102 m, and its parabola of 3927 m takes that slope away over the same
    // 78.54 m: 0.02 - 78.54 / 3927 = 0. The streams close when the lambda returns, so the files
    // are complete before they are chosen.
    const auto write = [&](const char* name, bool isLong, const std::string& last = "") {
        std::ofstream plan(folder / (std::string("ALN_") + name + ".kvt"), std::ios::binary);
        plan << MakeRecord(isLong, {{41, "+0000Ring"}, {42, "+HZALIGNM"}, {43, "+STACOORD"}})
             << MakeRecord(isLong,
                           {{11, "+00010000"}, {71, "+STRAIGHT"}, {72, "+0"}, {73, "+0"}, {81, "+0"}, {82, "+0"}})
             << MakeRecord(
                    isLong,
                    {{11, "+00110000"}, {71, "+000CURVE"}, {72, "+50000"}, {73, "+0"}, {81, "+0"}, {82, "+100000"}})
             << MakeRecord(isLong,
                           {{11, "+00188540"}, {71, "+EOP"}, {72, "+0"}, {73, "+0"}, {81, "+50000"}, {82, "+150000"}})
             << last;
        std::ofstream profile(folder / (std::string("PRF_") + name + ".kvt"), std::ios::binary);
        profile << MakeRecord(isLong, {{41, "+0000Ring"}, {42, "+0VALIGNM"}, {43, "+STACOORD"}})
                << MakeRecord(isLong, {{11, "+00010000"}, {71, "+STRAIGHT"}, {83, "+100000"}})
                << MakeRecord(isLong, {{11, "+00110000"}, {71, "+PARABOLA"}, {72, "-3927000"}, {83, "+102000"}})
                << MakeRecord(isLong, {{11, "+00188540"}, {71, "+EOP"}, {83, "+102785"}});
    };
    Open();
    Act(R"([["Choose", 1, "Road files"]])");
    ASSERT_TRUE(std::filesystem::exists(folder)) << "made when it is missing";
    write("Short", false);
    write("Long", true);
    write("Broken", false, MakeRecord(false, {{11, "+00190000"}, {71, "+LOOP"}}));
    write("Endless", false,
          MakeRecord(false, {{11, "+190000"}, {71, "+EOP"}, {72, "+0"}, {73, "+0"}, {81, "+0"}, {82, "+0"}}));

    // The order matters: the two bad files come first, while no Ring is stored yet. Long follows
    // Short and gives the same line, so it raises no question about overwriting.
    const std::tuple<const char*, std::vector<unsigned>> cases[] = {
        {"Broken", {8135}}, {"Endless", {8131}}, {"Short", {8095}}, {"Long", {8095}}};
    for (const auto& [name, messages] : cases) {
        SCOPED_TRACE(name);
        // Another source and back, to see the new files.
        Act(R"([["Choose", 1, "Road job"], ["Choose", 1, "Road files"]])");
        Act(R"([["Choose", 6, "ALN_)" + std::string(name) + R"(.kvt"], ["Choose", 7, "PRF_)" + name + R"(.kvt"]])");
        // One answer serves either outcome: it confirms the error, or keeps the import screen open
        // for the next pair after 8095.
        Answer({YES});
        Act(R"([["Key", 0]])");
        EXPECT_EQ(TakeMessages(), messages);
        const auto ring = ODM::DbFeatureC::Find(GetDesign(), L"Ring");
        EXPECT_EQ(ring.IsNull(), messages.front() != 8095);
    }
    // The temporary stream closes at the end of the statement, so the file is complete when the
    // screen lists it.
    std::ofstream(folder / "PRF_Elsewhere.kvt", std::ios::binary)
        << MakeRecord(false, {{41, "+0000Ring"}, {42, "+0VALIGNM"}, {43, "+STACOORD"}})
        << MakeRecord(false, {{11, "+05000000"}, {71, "+STRAIGHT"}, {83, "+98000"}})
        << MakeRecord(false, {{11, "+05100000"}, {71, "+EOP"}, {83, "+99000"}});
    Act(R"([["Choose", 1, "Road job"], ["Choose", 1, "Road files"]])");
    Act(R"([["Choose", 6, "ALN_Short.kvt"], ["Choose", 7, "PRF_Elsewhere.kvt"]])");
    // The profile covers chainages 5000 to 5100, the plan only 10 to 188.54, so 8099 comes first.
    // The line would then replace the stored Ring, and NO keeps that one with its heights for the
    // checks at the end.
    Answer({GUI::MessageDialogC::MBR_Ok, NO});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8099, 8091})) << "it belongs to another road";
    // A profile with nothing but a header raises no complaint of its own; just the question about
    // overwriting remains.
    std::ofstream(folder / "PRF_Plan only.kvt", std::ios::binary)
        << MakeRecord(false, {{41, "+0000Ring"}, {42, "+0VALIGNM"}, {43, "+STACOORD"}});
    Act(R"([["Choose", 1, "Road job"], ["Choose", 1, "Road files"]])");
    Act(R"([["Choose", 6, "ALN_Short.kvt"], ["Choose", 7, "PRF_Plan only.kvt"]])");
    Answer({NO});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector{8091U});
    Act(R"([["Escape"], ["Choose", "#0", "Ring"], ["Key", 0]])");
    const auto* ring = dynamic_cast<const GTK::GtkReference3DC*>(GetModel().GetReferenceGeometry());
    ASSERT_NE(ring, nullptr);
    EXPECT_EQ(ring->GetStartChainage(), 10.0);
    EXPECT_NEAR(ring->GetLength(), 100.0 + 25.0 * M_PI, 0.001);
    double height = 0.0;
    EXPECT_TRUE(ring->GetHeightAtChainage(10.0, 60.0, height));
    // Chainage 60 lies 50 m along the straight climb, so the height is 100 + 0.02 * 50 = 101.
    EXPECT_NEAR(height, 101.0, 1e-6);
    EXPECT_TRUE(ring->GetHeightAtChainage(10.0, 149.27, height));
    // Halfway along the parabola, 39.27 m in, the climb is 0.02 * 39.27 less 39.27² / (2 * 3927).
    // That is 0.785 - 0.196 = 0.589, or three quarters of the straight climb.
    EXPECT_NEAR(height, 102.0 + 0.02 * 39.27 * 0.75, 0.001);
}

TEST_F(Import, ShowsTheFilesOfTheDeviceThatIsThere)
{
    const auto stick = m_folder.GetPath() / "USB";
    // Both devices get an ALN_1.KVT, but only the stick also gets ALN_2.KVT, so a choice carried
    // over from one device to the other would be noticed.
    for (const auto& device : {m_folder.GetPath() / "Internal", stick}) {
        std::filesystem::create_directories(device / "KVT");
        std::ofstream(device / "KVT" / "ALN_1.KVT") << "no road";
    }
    std::ofstream(stick / "KVT" / "ALN_2.KVT") << "no road";
    Open();
    Act(R"([["Choose", 1, "Road files"], ["Choose", 6, "ALN_1.KVT"]])");
    // The first answer is for the import of a file that holds no road, the second for the message
    // about the missing stick.
    Answer({GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MBR_Ok});
    Act(R"([["Key", 0], ["Choose", 5, "USB stick"]])");
    EXPECT_EQ(GetText(6), "-----") << "the file of the same name there was not chosen";
    // Each device keeps its own choice: going back to the internal memory brings ALN_1.KVT back.
    Act(R"([["Choose", 6, "ALN_2.KVT"], ["Choose", 5, "Internal memory"]])");
    EXPECT_EQ(GetText(6), "ALN_1.KVT");
    std::filesystem::remove_all(stick);
    TakeMessages();
    Act(R"([["Choose", 5, "USB stick"]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{20016});
    // When the stick cannot be opened, the screen stays with the former device and the file chosen
    // there.
    EXPECT_EQ(GetText(5) + " " + GetText(6), "Internal memory ALN_1.KVT");
}

TEST_F(Import, KeepsWhatWasChosenWhenAnotherSourceIsLookedAt)
{
    const auto folder = m_folder.GetPath() / "Internal" / "KVT";
    std::filesystem::create_directories(folder);
    std::ofstream(folder / "ALN_1.KVT") << "no road";
    std::ofstream(folder / "PRF_1.KVT") << "no road";
    Open();
    // A look at another source must not choose anything, so the line is still empty on the way
    // back.
    Act(R"([["Choose", 1, "Road job"], ["Choose", 1, "Lines of a job"]])");
    EXPECT_EQ(GetText(4), "-----");
    Act(R"([["Choose", 2, "Sample"], ["Choose", 1, "Road files"]])");
    Act(R"([["Choose", 6, "ALN_1.KVT"], ["Choose", 7, "PRF_1.KVT"], ["Choose", 1, "Lines of a job"]])");
    EXPECT_EQ(GetText(2) + " " + GetText(4), "Sample Building");
    Act(R"([["Choose", 1, "Road files"]])");
    EXPECT_EQ(GetText(6) + " " + GetText(7), "ALN_1.KVT PRF_1.KVT");
}

TEST_F(Import, TakesDamagedRoadFilesForNoRoad)
{
    const auto makePoint = [](const char* chainage, const char* element, const char* parameter, const char* east,
                              const char* north) {
        return MakeRecord(false, {{11, chainage}, {71, element}, {72, parameter}, {73, "+0"}, {81, east}, {82, north}});
    };
    // A name of zeros counts as none, so the reader has to take the name from the file.
    const std::string header = MakeRecord(false, {{41, "+00000000"}, {42, "+HZALIGNM"}, {43, "+STACOORD"}});
    const std::string start = makePoint("+0", "+STRAIGHT", "+0", "+0", "+0");
    const std::string end = makePoint("+100000", "+EOP", "+0", "+0", "+100000");
    const std::string middle = makePoint("+50000", "+STRAIGHT", "+0", "+0", "+50000");
    struct CaseT {
        const char* m_szName;
        std::string m_strFile;
        // The message also decides what is checked: a length and a name are compared only when it
        // is 0.
        unsigned m_uMessage;  ///< 0 for a road
        double m_dLength;
    };
    const CaseT cases[] = {
        {"whole", header + start + end, 0, 100.0},
        {"without the last line break", header + start + end.substr(0, end.size() - 2), 0, 100.0},
        {"cut in its last number", header + start + middle.substr(0, middle.find("+50000", 16) + 3), 8135, 0.0},
        {"no number", header + start + makePoint("+100000", "+EOP", "+0", "+0", "+#00000"), 8135, 0.0},
        {"not on Earth", header + start + makePoint("+100000", "+EOP", "+0", "+0", "+1E99"), 8135, 0.0},
        {"half a circle with a rounded end",
         header + makePoint("+0", "+CURVE", "+50000", "+0", "+0") + makePoint("+157080", "+EOP", "+0", "+0", "+100001"),
         0, 50.0 * M_PI},
        {"a spiral with a parameter of 1 mm",
         header + makePoint("+0", "+SPIRIN", "+1", "+0", "+0") + makePoint("+50000", "+EOP", "+0", "+0", "+49000"),
         8131, 0.0},
    };
    // One confirmation for each of the four cases that expect a message.
    Answer({GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MBR_Ok, GUI::MessageDialogC::MBR_Ok,
            GUI::MessageDialogC::MBR_Ok});
    const auto path = m_folder.GetPath() / "ALN_7.kvt";
    for (const CaseT& c : cases) {
        SCOPED_TRACE(c.m_szName);
        // Every case overwrites the same file, and the stream is closed before the reader opens
        // it.
        std::ofstream(path, std::ios::binary) << c.m_strFile;
        GTK::GtkReference2DC road(GTK::RT_Line2D);
        EXPECT_EQ(GTK::GtkKvtAlignmentFileC().ReadAlignment(road, StringC(path.string())), c.m_uMessage == 0);
        EXPECT_EQ(TakeMessages(), c.m_uMessage == 0 ? std::vector<unsigned>() : std::vector{c.m_uMessage});
        if (c.m_uMessage == 0) {
            EXPECT_NEAR(road.GetLength(), c.m_dLength, 0.002);
            EXPECT_EQ(road.GetName(), StringC("ALN_7")) << "the file gives the name when its header has none";
        }
    }
}

}  // namespace
