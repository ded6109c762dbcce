/*
 * Drives the choice and editing of reference lines through the dialogs, with scripts of keys, taps
 * and entries, and checks the texts, rows, messages and stored features that result. The fixture
 * sets up the sample jobs; Open shows the line, opens its list and marks an entry, and the test
 * goes on from that page. Answers to messages are queued before the script that raises them, in
 * the order of the questions. Some tests work on the model's list directly, without a dialog.
 */
#include "GMP_Polycurve.h"
#include "GSV_GeospatialViewCtrl.h"
#include "GSV_GeospatialViewDialog.h"
#include "GTK_FeatureAccessor.h"
#include "GTK_Reference3D.h"
#include "GTK_ReferencesList.h"
#include "GTK_SampleTest.h"
#include "ODM_DbFeature.h"
#include "TST_FullCard.h"

namespace {

using GTK::GtkModelC;

class References : public GTK::SampleTestC {
protected:
    /// Opens the list on this line.
    void Open(const char* name)
    {
        ShowLine();
        // The name is pasted into the script as it is, so it must not contain quotes or
        // backslashes. The 7 is the id that ShowLine gives the control.
        Act(R"([["Open", 7], ["Choose", "#0", ")" + std::string(name) + "\"]]");
    }

    /// Events of the model's subject.
    std::vector<int> m_events;
    // Declared after m_events and so destroyed before it. It records nothing until a test attaches
    // it.
    OBS::ObserverC m_observer{[this](int event, int) { m_events.push_back(event); }};
};

TEST_F(References, OffersTheDesignLines)
{
    auto* line = ShowLine();
    int chosen = 0;
    OBS::ObserverC observer([&chosen](int event, int) { chosen += event == GUI::EV_Chosen; });
    observer.Attach(line->GetSubject());
    EXPECT_EQ(GetText(), "-----");
    Act(R"([["Open", 7]])");
    EXPECT_EQ(GetTitle(), "Choose a reference line");
    // The names are joined by blanks: "Outer columns" is one row, number 3 when counted from 0.
    EXPECT_EQ(GetRows(), "----- Fence Kerb Outer columns Pipeline Pond Street axis");
    EXPECT_EQ(GetCtrl("#0")["rows"][3]["cells"], nlohmann::json({"Outer columns", "Straight", "Sample design"}));
    EXPECT_EQ(GetKeys(), "Continue Edit Import");
    Act(R"([["Choose", "#0", "Pipeline"], ["Key", 0]])");
    EXPECT_EQ(GetText(), "Pipeline");
    EXPECT_EQ(chosen, 1);
    const auto* reference = dynamic_cast<const GTK::GtkReference3DC*>(GetModel().GetReferenceGeometry());
    ASSERT_NE(reference, nullptr);
    // A straight of 80 m, an arc of 39.27 m and a straight of 57 m make 176.27 m.
    EXPECT_NEAR(reference->GetLength(), 80.0 + 12.5 * M_PI + 57.0, 1e-6);
    double height = 0.0;
    EXPECT_TRUE(reference->GetHeightAtChainage(0.0, 40.0, height));
    EXPECT_NEAR(height, 98.5, 1e-6);

    // Marking a row is not yet a choice: after Escape both the text and the number of events are
    // the old ones.
    Act(R"([["Open", 7], ["Choose", "#0", "Kerb"], ["Escape"]])");
    EXPECT_EQ(GetText(), "Pipeline") << "left without a choice";
    EXPECT_EQ(chosen, 1);
    Act(R"([["Open", 7], ["Confirm", "#0", "-----"]])");
    EXPECT_EQ(GetText(), "-----");
    EXPECT_EQ(GetModel().GetReferenceGeometry(), nullptr);
    // Having no line is a valid state: the call succeeds and leaves the geometry null.
    EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
    // The text is set without the list, so the model has to find the line by its name.
    line->GetReferenceComboBox()->SetSelectedStr(L"Kerb");
    EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
    EXPECT_NE(GetModel().GetReferenceGeometry(), nullptr);
    line->GetReferenceComboBox()->SetSelectedStr(L"-----");
    EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
    EXPECT_EQ(GetModel().GetReferenceGeometry(), nullptr) << "none by its text";

    GetModel().m_strLastReferenceName = L"Kerb";
    End();
    ShowLine();
    EXPECT_EQ(GetText(), "Kerb") << "as it was left";
}

TEST_F(References, KeepsTheChosenOneAmongLinesOfOneName)
{
    const auto first = ODM::DbFeatureC::Find(GetDesign(), L"Kerb");
    // Now two features share name and shape, and just the unique id can tell them apart.
    ODM::DbFeatureC::Create(GetDesign(), L"Kerb", first->GetGeometry());
    Open("Fence");
    auto& list = *GetModel().m_poReferencesListIter;
    ASSERT_TRUE(list.SelectFeature(GetDesign(), first->GetUniqueId()));
    list.Refresh(true);
    EXPECT_EQ(GetModel().GetCurrentFeatureRef(), first);
    // The new name also changes the place in the sorted list, so neither the old name nor the old
    // row leads back to the feature.
    first->SetName(L"Other kerb");
    list.Refresh(false);
    EXPECT_EQ(GetModel().GetCurrentFeatureRef(), first);
    EXPECT_EQ(list.GetElementStr(), StringC("Other kerb"));
    EXPECT_FALSE(list.SelectFeature(GetJob(), first->GetUniqueId())) << "the same number in another job";
}

TEST_F(References, AreTappedOnTheMap)
{
    Open("Fence");
    Act(R"([["Tab", 1]])");
    EXPECT_EQ(GetModel().GetCurrentFeatureRef().GetName(), StringC("Fence"));
    Act(R"([["Zoom", "#0", 20, 1065, 1045], ["Tap", "#0", 1065, 1045], ["Tab", 0]])");
    // Counted from 0 behind "-----", Fence, Kerb and Outer columns, this is Pipeline.
    EXPECT_EQ(GetCtrl("#0")["selected"], 4);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(), "Pipeline");
}

TEST_F(References, OfAnotherJobAreNotTakenFromTheMap)
{
    Open("Kerb");
    Act(R"([["Tab", 1]])");
    const auto building = ODM::DbFeatureC::Find(GetJob(), L"Building");
    const auto* pages = dynamic_cast<GUI::TabbedControllerC*>(GUI::ScreenC::Instance()->GetActiveController());
    const auto* map = dynamic_cast<GSV::GeospatialViewDialogC*>(pages->GetPage(1)->GetActiveDialog());
    ASSERT_NE(map, nullptr);
    // Building lies in the measuring job while the list shows the design job. The tap must leave
    // the marked Kerb as it is.
    map->GetSelection()->Tap({GetJob(), GSV::OT_Area, building.GetUniqueId()});
    ASSERT_EQ(map->GetSelection()->GetItemCount(), 1U);
    EXPECT_EQ(map->GetSelection()->GetItem(0).GetDatabase(), GetDesign()) << "what is marked is what F1 takes";
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(), "Kerb");
}

TEST_F(References, ServeWithoutRoomOnTheCard)
{
    Open("Kerb");
    {
        // The block ends the life of the full card, so the second call below finds room again.
        const TST::FullCardC card(1);
        EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
    }
    EXPECT_TRUE(TakeMessages().empty());
    EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
    GTK::GtkFeatureAccessorC record;
    record.Attach(*ODM::DbFeatureC::Find(GetDesign(), L"Kerb"));
    EXPECT_TRUE(record.GetLength()) << "what had no room is stored the next time";
}

TEST_F(References, GetNamesAndChainages)
{
    // Attached before the list opens, so that the check for no events further down covers all
    // steps up to there.
    m_observer.Attach(GetModel().GetModelSubject());
    Open("Pipeline");
    Act(R"([["Key", 2]])");
    EXPECT_EQ(GetTitle(), "Horizontal alignment");
    EXPECT_EQ(GetText(1), "Pipeline");
    EXPECT_EQ(GetText(3), "176.270");
    EXPECT_EQ(GetKeys(), "Continue Profile");
    Answer({GUI::MessageDialogC::MBR_Ok});
    Act(R"([["Enter", 1, "Kerb"]])");
    EXPECT_EQ(GetText(1), "Pipeline") << "another line has that name";
    // The length stays 176.270, so an end at 1176.270 moves the start to 1000.
    Act(R"([["Enter", 1, "Main"], ["Enter", 4, "1176.270"]])");
    EXPECT_NEAR(GetCtrl(2)["value"], 1000.0, 0.001);
    // Changing the page hands the entered value to the geometry, though it isn't stored yet.
    Act(R"([["Enter", 2, "500"], ["Tab", 1]])");
    EXPECT_NEAR(GetModel().GetReferenceGeometry()->GetStartChainage(), 500.0, 1e-9);
    std::string elements;
    const auto list = GetCtrl("#0");
    for (const auto& row : list["rows"]) {
        elements += std::string(row["cells"][0]) + " " + std::string(row["cells"][1]) + ", ";
    }
    // The first straight begins where the line does, hence 500 twice. Then 500 + 80 = 580, and the
    // arc of 39.27 m leads to 619.270.
    EXPECT_EQ(elements, "0+500.000 Start, 0+500.000 Straight, 0+580.000 Arc, 0+619.270 Straight, 0+676.270 End, ");
    Act(R"([["Tab", 0], ["Key", 4]])");
    EXPECT_EQ(GetTitle(), "Vertical alignment");
    // Three elements between the rows for start and end.
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 5);
    Act(R"([["Escape"], ["Tab", 1]])");
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 5);
    EXPECT_EQ(GetTitle(), "Horizontal alignment");
    // The geometry has its new start already, but observers hear of it when it is stored.
    EXPECT_TRUE(m_events.empty());
    Answer({GUI::MessageDialogC::MBR_No});
    ActRefused(R"([["Escape"]])");  // the new chainage isn't stored yet
    Act(R"([["Key", 0]])");
    // Under its new name the line moves up between Kerb and Outer columns, to row 3, and stays
    // selected.
    EXPECT_EQ(GetRows(), "----- Fence Kerb Main Outer columns Pond Street axis");
    EXPECT_EQ(GetCtrl("#0")["selected"], 3);
    EXPECT_EQ(m_events, std::vector<int>{GtkModelC::EV_StartChainageChanged});
    GTK::GtkFeatureAccessorC record;
    record.Attach(*ODM::DbFeatureC::Find(GetDesign(), L"Main"));
    EXPECT_EQ(record.GetStartChainage(), 500.0);
    EXPECT_NEAR(*record.GetEndChainage(), 676.270, 0.001);
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetModel().GetReferenceGeometry()->GetStartChainage(), 500.0);
}

TEST_F(References, LoseElementsInPlanAndProfile)
{
    constexpr int yes = GUI::MessageDialogC::MBR_Yes;
    constexpr int onlyNext = 1 << GUI::F4;
    // Looks the feature up anew at each call, so it shows what is stored and not what the dialog
    // holds.
    const auto getStored = [] {
        return ODM::DbFeatureC::Find(GetDesign(), L"Pipeline")->GetGeometry().Cast<GMP::Polyline3DC>();
    };
    Open("Pipeline");
    Act(R"([["Key", 2], ["Key", 4]])");
    EXPECT_EQ(GetKeys(), "Continue Delete");
    // Deleting from the middle asks twice: whether to delete, then what happens to the elements
    // behind. Row 2 is the second of three elements, as row 0 is the start.
    Answer({yes, onlyNext});
    Act(R"([["Choose", "#0", 2], ["Key", 3]])");
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 4);
    // Answers the question on Escape. Opening the profile again must bring back all five rows.
    Answer({yes});  // it is thrown away
    Act(R"([["Escape"], ["Tab", 0], ["Key", 4]])");
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 5) << "left without a change";
    EXPECT_FALSE(GetModel().m_bElementsChanged);
    Answer({yes, onlyNext});
    Act(R"([["Choose", "#0", 2], ["Key", 3], ["Key", 0]])");
    // This time the page is left with Continue, and two of the three elements are stored.
    EXPECT_EQ(getStored()->GetProfile()->GetSegmentCount(), 2U);

    // Deleting in the plan takes a third answer and leads on to the profile, whose heights don't
    // follow by themselves.
    Answer({yes, onlyNext, yes});
    Act(R"([["Tab", 1], ["Choose", "#0", 2], ["Key", 3]])");
    EXPECT_EQ(GetTitle(), "Vertical alignment") << "the heights are where they were";
    Act(R"([["Escape"]])");  // without a question: the plan is still open
    // Throws the change of the plan away as well, so the next part starts from the stored plan of
    // 176.27 m.
    Answer({yes});
    Act(R"([["Escape"], ["Key", 2]])");

    Answer({yes});
    // Row 3 is the last straight. Nothing lies behind it, so one answer is enough: 176.27 - 57 =
    // 119.27.
    Act(R"([["Tab", 1], ["Choose", "#0", 3], ["Key", 3], ["Tab", 0]])");
    EXPECT_EQ(GetText(3), "119.270") << "without the last 57 m";
    Act(R"([["Key", 0]])");
    EXPECT_NEAR(getStored()->GetLength(), 80.0 + 12.5 * M_PI, 1e-6);
}

/// A keyboard has the keys on every page.
TEST_F(References, KeysWorkOnTheirPageOnly)
{
    Open("Pipeline");
    // An element is marked first, so that the refusals below come from the page and not from a
    // lack of a selection.
    Act(R"([["Key", 2], ["Tab", 1], ["Choose", "#0", 2]])");
    ActRefused(R"([["Key", 4]])");  // the profile
    Act(R"([["Tab", 2]])");
    ActRefused(R"([["Key", 3]])");  // deletes an element
}

TEST_F(References, AreEditedOnlyWhereThatIsOffered)
{
    GetModel().SetEditReferenceEnabled(false);
    Open("Kerb");
    ActRefused(R"([["Key", 2]])");
}

TEST_F(References, AreReadAgainOnlyWhenTheyHaveChanged)
{
    Open("Kerb");
    auto& list = *GetModel().m_poReferencesListIter;
    // The address stands for the reading: a list that is read again has new row objects. It is
    // compared but not dereferenced.
    const auto* row = list.GetReferenceRowData();
    Act(R"([["Key", 0]])");
    EXPECT_EQ(list.GetReferenceRowData(), row);
    // Changes what the model offers, so even a refresh without force has to read again, and must
    // find Kerb again by itself.
    GetModel().SetPolylinesOnly(false);
    list.Refresh(false);
    EXPECT_NE(list.GetReferenceRowData(), row) << "the model offers areas as well";
    EXPECT_EQ(list.GetElementStr(), StringC("Kerb"));
}

TEST_F(References, MoveFromListToList)
{
    GTK::GtkReferencesListIteratorC list(&GetModel());
    GetModel().SetDatabase(GetDesign());
    list.Refresh(true);  // -----, Fence, Kerb, Outer columns, Pipeline, Pond, Street axis
    list.Search(L"Outer columns");
    // Row 2 lies before the selected row 3, so the selection has to move up by one to stay on
    // Outer columns.
    const auto kerb = list.TakeRowData(2);
    ASSERT_NE(kerb, nullptr);
    EXPECT_EQ(kerb->m_strName, StringC("Kerb"));
    EXPECT_EQ(list.GetElementStr(), StringC("Outer columns"));
    // Six rows are left, 0 to 5.
    EXPECT_EQ(list.TakeRowData(6), nullptr);
    // "!" sorts before "-", yet the row for none keeps place 0 and the new row goes to 1.
    kerb->m_strName = L"!";  // before the text for none
    EXPECT_TRUE(list.AddRowData(kerb));
    EXPECT_EQ(list.GetReferenceRowData(1), kerb.get());
    EXPECT_EQ(list.GetElementStr(), StringC("Outer columns"));
    // The selection passes to the row that followed the deleted one.
    EXPECT_TRUE(list.Delete());
    EXPECT_EQ(list.GetElementStr(), StringC("Pipeline"));
    EXPECT_FALSE(ODM::DbFeatureC::Find(GetDesign(), L"Outer columns").IsNull()) << "only the row has gone";
}

TEST_F(References, OfAPlainJobWithoutAnythingElse)
{
    GetModel().SetDatabase(GetJob());
    // Without the row for none, the single feature of the job is all the list can show.
    GetModel().SetReferenceNoneOption(false);
    GetModel().SetEditReferenceEnabled(false);
    ShowLine(true);
    Act(R"([["Open", 7]])");
    EXPECT_EQ(GetRows(), "Building");
    EXPECT_EQ(GetKeys(), "Continue");
    Act(R"([["Key", 0]])");
    EXPECT_EQ(GetText(), "Building");
    GetModel().Set2DOnly(true);
    // Set before the script, since the message comes up while it runs.
    GUI::ScreenC::Instance()->SetAnswerAll(true);
    Act(R"([["Open", 7], ["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{7279}) << "nothing is left to choose";
}

}  // namespace
