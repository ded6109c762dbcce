#include "GMP_Line.h"
#include "GMP_Polycurve.h"
#include "GMP_TransitionCurve.h"
#include "GTK_DataManager.h"
#include "GTK_Reference.h"
#include "GTK_Reference2D.h"
#include "GTK_ReferencesList.h"
#include "GTK_SampleTest.h"
#include "GTK_SegmentList.h"
#include "ODM_DbFeature.h"

namespace {

constexpr int YES = GUI::MessageDialogC::MBR_Yes;
// These answers are given as the bit of a function key, unlike the MBR values of message boxes.
constexpr int MOVE_ALL = 1 << GUI::F1;
constexpr int ONLY_NEXT = 1 << GUI::F4;
constexpr int LEAVE = 1 << GUI::F6;

/// The viewer with an editor of elements, as an application has it.
class ElementEditor : public GTK::SampleTestC {
protected:
    ElementEditor()
    {
        GetModel().SetDatabase(GetDesign());
        m_pList = std::make_unique<GTK::GtkReferencesListIteratorC>(&GetModel());
        m_pList->Refresh(true);
        m_pList->Search(L"Fence");
        EXPECT_TRUE(GetModel().CreateReferenceGeometry(true));
        // The design state is set before the viewer is made and run on the model.
        GetModel().m_eDesignState = GTK::DES_Horizontal;
        m_pViewer = new GTK::GtkHzReferenceControllerC(&GetModel());
        Run(m_pViewer);
        Act(R"([["Tab", 1]])");
    }

    // The viewer ends here, before the members are destroyed, so the list still exists while it
    // closes.
    ~ElementEditor() override { End(); }

    /// A screen of the application comes up, and closes when it has done this.
    template <class WorkT>
    void RunEditor(int id, int exitCode, WorkT work)
    {
        auto* editor = new GUI::ControllerC;
        editor->AddDialog(1, new GUI::StandardDialogC(StringC("Editor")), true);
        m_pViewer->AddController(id, editor);
        m_pViewer->SetActiveController(id, true);
        work();
        // The viewer learns the outcome from the exit code. Pending events are processed before
        // returning, so callers can check the result at once.
        editor->Close(exitCode);
        OS::EventLoopC::Get().ProcessPending();
    }

    // Leaves a copy of the segment in the model, where the viewer picks it up when the editor
    // closes. The copy has to be gone afterwards, even after Escape.
    void Edit(const GMP::SegmentC& segment, int exitCode = EC_KEY_CONT)
    {
        RunEditor(GTK::GtkReferenceControllerC::CTL_Editor, exitCode,
                  [&] { GetModel().m_pSegmentCopy.reset(segment.Clone()); });
        EXPECT_EQ(GetModel().m_pSegmentCopy, nullptr);
    }

    const GTK::GtkReferenceGeometryC& GetLine() const { return *GetModel().GetReferenceGeometry(); }

    std::unique_ptr<GTK::GtkReferencesListIteratorC> m_pList;
    GTK::GtkHzReferenceControllerC* m_pViewer;
};

// The fence runs from 950/1060 by 990/1064 to 1020/1062.

TEST_F(ElementEditor, InsertsAndReplaces)
{
    Act(R"([["Choose", "#0", 1]])");
    m_pViewer->StartInsert();
    // The new element goes behind the chosen one, so the chainage is the length of the first
    // element, about 40.2.
    EXPECT_NEAR(GetModel().m_poSegmentListIter->GetChainage(), std::hypot(40.0, 4.0), 1e-9);
    Answer({ONLY_NEXT});
    Edit(GMP::LineC({990, 1064, 100}, {1000, 1070, 100}));
    EXPECT_EQ(GetLine().GetSegmentCount(), 3U);
    EXPECT_EQ(GetCtrl("#0")["selected"], 2) << "the new one";
    // ONLY_NEXT moves just the start of the following element to 1000/1070; its end stays at 1020.
    EXPECT_NEAR(GetLine().GetSegment(2)->GetFromPoint()->GetX(), 1000.0, 1e-9);
    EXPECT_NEAR(GetLine().GetEndPoint()->GetX(), 1020.0, 1e-9);

    // Earlier messages are dropped, so the check below concerns this edit alone. A shift of
    // 0.00005 counts as no change and raises no question.
    TakeMessages();
    Edit(GMP::LineC({990, 1064, 100}, {1000.00005, 1070, 100}));
    EXPECT_TRUE(TakeMessages().empty()) << "no change";
    // The first edit takes LEAVE, so the end stays at 1070. The second takes MOVE_ALL: its end
    // goes from 1000/1070 to 1001/1070.6, and the end of the line follows from 1020 to 1021.
    Answer({LEAVE, MOVE_ALL});
    Edit(GMP::LineC({990, 1064, 100}, {1000, 1071, 100}));
    EXPECT_NEAR(GetLine().GetSegment(1)->GetToPoint()->GetY(), 1070.0, 1e-9);
    Edit(GMP::LineC({990, 1064, 100}, {1001, 1070.6, 100}));  // straight on
    EXPECT_NEAR(GetLine().GetEndPoint()->GetX(), 1021.0, 1e-9);
    Edit(GMP::LineC({0, 0, 0}, {1, 1, 1}), EC_KEY_ESC);
    EXPECT_NEAR(GetLine().GetEndPoint()->GetX(), 1021.0, 1e-9);

    Act(R"([["Key", 0]])");
    const auto stored = ODM::DbFeatureC::Find(GetDesign(), L"Fence")->GetGeometry().Cast<GMP::PolycurveC>();
    EXPECT_EQ(stored->GetSegmentCount(), 3U);
    EXPECT_NEAR(stored->GetToPoint()->GetX(), 1021.0, 1e-9);
}

TEST_F(ElementEditor, TakesALineThatWasChangedAsAWhole)
{
    Act(R"([["Choose", "#0", 2]])");
    RunEditor(GTK::GtkReferenceControllerC::CTL_LineEditor, EC_KEY_CONT, [&] {
        GetModel().GetEditedReference()->AddSegment(GMP::LineC({1020, 1062, 100}, {1020, 1072, 100}));
    });
    // Three segments show as five rows, so the row count is not the number of elements.
    EXPECT_EQ(GetCtrl("#0")["rowCount"], 5);
    EXPECT_EQ(GetCtrl("#0")["selected"], 0);
    Act(R"([["Key", 0]])");
    const auto stored = ODM::DbFeatureC::Find(GetDesign(), L"Fence")->GetGeometry().Cast<GMP::PolycurveC>();
    EXPECT_EQ(stored->GetSegmentCount(), 3U);
}

TEST_F(ElementEditor, StoresNoLineWithAGap)
{
    const auto* manager = GTK::GtkDataManagerC::Instance();
    EXPECT_TRUE(manager->CheckModel(&GetModel()));
    GetModel().GetEditedReference()->AddSegment(GMP::LineC({1021, 1062, 100}, {1030, 1062, 100}));
    // The segment is added directly to the line, so the test itself marks the elements as changed.
    // It starts at 1021 while the fence ends at 1020.
    GetModel().m_bElementsChanged = true;
    EXPECT_FALSE(manager->CheckModel(&GetModel()));
    Answer({GUI::MessageDialogC::MBR_Ok});
    Act(R"([["Key", 0]])");
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{8131});
    const auto stored = ODM::DbFeatureC::Find(GetDesign(), L"Fence")->GetGeometry().Cast<GMP::PolycurveC>();
    EXPECT_EQ(stored->GetSegmentCount(), 2U);
}

TEST_F(ElementEditor, KnowsTheKindOfTransitionCurves)
{
    GTK::GtkReference2DC line(GTK::RT_Line2D);
    for (const auto type : {GMP::GeometryBaseC::GT_CubicParabola, GMP::GeometryBaseC::GT_Clothoid}) {
        GMP::TransitionCurveC curve(type);
        ASSERT_EQ(curve.Create({0, 0, 0}, {10, 0.0555417, 0}, GMP::UNDEFINED, 300.0, 10.0, false), S_OK);
        line.Clear();
        line.AddSegment(curve);
        // The iterator is not used further; its construction is the step that has to bring the
        // type to the data manager. Two types in turn would reveal a value left from the first
        // pass.
        const GTK::GtkSegmentListIteratorC elements(&line, &GetModel());
        EXPECT_EQ(GTK::GtkDataManagerC::Instance()->GetSpiralType(), line.GetSpiralType());
    }
}

TEST_F(ElementEditor, DeletesAfterAQuestion)
{
    Answer({GUI::MessageDialogC::MBR_Ok});
    m_pViewer->OnF4Pressed();
    EXPECT_EQ(TakeMessages(), std::vector<unsigned>{7320}) << "the start is no element";
    Act(R"([["Choose", "#0", 1]])");
    Answer({YES, MOVE_ALL, YES});
    m_pViewer->OnF4Pressed();
    EXPECT_EQ(TakeMessages(), (std::vector<unsigned>{8097, 8096, 8098})) << "the heights have stayed";
    EXPECT_NEAR(GetLine().GetStartPoint()->GetX(), 950.0, 1e-9);
    // The first element covers 40 in x. With MOVE_ALL the rest shifts back by that much, from 1020
    // to 980, while the start keeps its place.
    EXPECT_NEAR(GetLine().GetEndPoint()->GetX(), 980.0, 1e-9);
    EXPECT_EQ(GetTitle(), "Vertical alignment");
}

}  // namespace
