/*
 * Checks the input lines for point code and point id, and the choice of a code by two digits.
 * Lines and key handler work on one shared survey model: what is entered in a line reaches the
 * model, and what is set in the model shows in the line. Codes are looked up in the job, which the
 * fixture fills with three of them out of order.
 */
#include "ABL_CommonSurveyModel.h"
#include "ABL_CreateCtrl.h"
#include "ABL_QuickCodeHandler.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "OBS_Observer.h"
#include "ODM_DbCodeDescriptor.h"
#include "TST_Job.h"

#include <nlohmann/json.hpp>

class SurveyLines : public TST::JobTestC {
protected:
    SurveyLines()
    {
        for (const char* code : {"TREE", "KERB", "LAMP"}) {
            ODM::DbCodeDescriptorC::Create(GetJob(), code, ODM::DbCodeGroupC());
        }
        // The fixture holds a reference of its own, so the model outlives the lines that a test
        // makes and drops; the destructor gives it back.
        m_pModel->IncrementRefCount();
    }
    ~SurveyLines() override { m_pModel->DecrementRefCount(); }

    // Gives null if no control is made or it is of another class, so the tests check the result
    // first.
    std::unique_ptr<GUI::ComboLineCtrlC> MakeLine(int kind)
    {
        return std::unique_ptr<GUI::ComboLineCtrlC>(
            dynamic_cast<GUI::ComboLineCtrlC*>(ABL::CreateCtrl(kind, m_pModel)));
    }

    ABL::CommonSurveyModelC* m_pModel = new ABL::CommonSurveyModelC;
    std::string m_strError;
};

TEST_F(SurveyLines, ACodeIsPickedOrTyped)
{
    const auto line = MakeLine(ABL::SMC_TYP_PointCode);
    ASSERT_NE(line, nullptr);
    EXPECT_EQ(line->GetComboBoxDynInputCtrl()->GetSelectedStr(), StringC(0, 5056));
    std::vector<std::pair<int, int>> events;
    OBS::ObserverC observer([&events](int code, int id) { events.emplace_back(code, id); });
    observer.Attach(line->GetSubject());

    ASSERT_TRUE(line->Operate("Choose", {"TREE"}, m_strError)) << m_strError;
    EXPECT_EQ(m_pModel->GetCodeName(), "TREE");
    EXPECT_FALSE(m_pModel->GetCode().IsNull());
    EXPECT_EQ(line->GetStringInputCtrl(), nullptr);

    // The id travels with each event: the choice before was reported with 0, the entry after it
    // with 8.
    line->SetId(8);
    ASSERT_TRUE(line->Operate("Enter", {"well"}, m_strError)) << m_strError;
    EXPECT_EQ(m_pModel->GetCodeName(), "well");
    EXPECT_TRUE(m_pModel->GetCode().IsNull());
    ASSERT_NE(line->GetStringInputCtrl(), nullptr);
    EXPECT_EQ(line->GetStringInputCtrl()->GetString(), "well");
    EXPECT_EQ(events, (std::vector<std::pair<int, int>>{{1, 0}, {20, 8}}));

    ASSERT_TRUE(line->Operate("Enter", {"lamp"}, m_strError)) << m_strError;
    EXPECT_EQ(m_pModel->GetCodeName(), "LAMP") << "not a second code beside the job's";

    m_pModel->SetCode("KERB");
    EXPECT_EQ(line->GetComboBoxDynInputCtrl()->GetSelectedStr(), "KERB");
    line->SetText("fence");
    EXPECT_EQ(line->GetComboBoxDynInputCtrl()->GetSelectedStr(), "fence") << "a name that the job lacks stays";
    EXPECT_FALSE(line->Operate("Choose", {"bridge"}, m_strError));
    ODM::DbCodeDescriptorC::Create(GetJob(), "bridge", ODM::DbCodeGroupC());
    // Opening the list reads the codes of the job again; until then a new code can't be chosen.
    ASSERT_TRUE(line->Operate("Open", {}, m_strError));
    EXPECT_TRUE(line->Operate("Choose", {"bridge"}, m_strError)) << "made while the screen was open";
}

TEST_F(SurveyLines, ThePointIdFollowsAndWritesTheModel)
{
    const auto line = MakeLine(ABL::SMC_TYP_PointId);
    ASSERT_NE(line, nullptr);
    m_pModel->SetPointId("12");
    EXPECT_EQ(line->GetStringInputCtrl()->GetString(), "12");
    // The blank at the end is dropped before the id reaches the model.
    ASSERT_TRUE(line->Operate("Enter", {"A1 "}, m_strError)) << m_strError;
    EXPECT_EQ(m_pModel->GetPointId(), "A1");
    EXPECT_EQ(line->GetId(), 5480);

    EXPECT_EQ(ABL::CreateCtrl(ABL::SMC_TYP_PointId, nullptr), nullptr);
    EXPECT_EQ(ABL::CreateCtrl(9999, m_pModel), nullptr);
    EXPECT_EQ(ABL::GetCtrlToken(9999), 65535);
}

TEST_F(SurveyLines, TwoDigitsChooseACode)
{
    ABL::QuickCodeHandlerC keys(m_pModel, nullptr);
    EXPECT_FALSE(keys.IsActive());
    // The switch is static and holds for each handler, so it is turned off again at the end.
    ABL::QuickCodeHandlerC::SetOn(true);
    ASSERT_TRUE(keys.IsActive());

    bool passOn = true;
    // The return value says that a code was chosen, passOn that the key is left to others. A first
    // digit is kept back and chooses nothing yet.
    EXPECT_FALSE(keys.HandleKey('x', passOn));
    EXPECT_TRUE(passOn);
    EXPECT_FALSE(keys.HandleKey('0', passOn));
    EXPECT_FALSE(passOn);
    EXPECT_TRUE(keys.HandleKey('3', passOn));
    EXPECT_EQ(m_pModel->GetCodeName(), "TREE") << "KERB, LAMP, TREE";

    keys.HandleKey('0', passOn);
    // Without this call 0 and 1 would make 01 and choose KERB; now the 1 counts as a first digit.
    keys.Activate();
    EXPECT_FALSE(keys.HandleKey('1', passOn)) << "half a code is forgotten";
    ABL::QuickCodeHandlerC::SetOn(false);
}
