#include "QKP_LineTools.h"

#include "ABL_CreateCtrl.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GMAT_Constants.h"
#include "GUI_CheckBoxCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ExitCode.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "QKP_ConfigModel.h"
#include "QKP_ConfigPage.h"
#include "QKP_Model.h"

#include <cmath>

namespace QKP {
namespace {

using LinesT = ConfigModelC::LineSettingsT;

class AzimuthCorrectionDialogC : public ValuePageC {
public:
    explicit AzimuthCorrectionDialogC(QuakepinModelC& model) : m_model(model)
    {
        SetText(Text(L_QKP_CORRECTION));
        m_pAzimuth = AddAngle(P_QKP_UNCORRECTED, GUI::IC_Azimuth);
        m_pCorrection = AddAngle(P_QKP_CORRECTION, GUI::IC_Angle);
        m_pCorrection->GetAngleInputCtrl()->SetRangeStd(-GMAT::PI, GMAT::PI);
        m_pCorrected = AddAngle(P_QKP_CORRECTED, GUI::IC_Azimuth);
        m_pAzimuth->SetCtrlState(GUI::CS_Disabled);
        m_pCorrected->SetCtrlState(GUI::CS_Disabled);
        m_oCorrectionCmd.Attach(m_pCorrection->GetSubject());
    }

    void ShowValues() override
    {
        m_pAzimuth->SetValue(m_model.m_dUncorrectedAzimuth);
        m_pCorrection->SetValue(m_model.GetConfigModel()->m_lines.m_dAzimuthCorrection);
        Recalculate();
    }

    void UpdateData() override
    {
        m_model.GetConfigModel()->m_lines.m_dAzimuthCorrection = GetCorrection();
        m_model.m_dLineAzimuth = CorrectAzimuth(m_model.m_dUncorrectedAzimuth, GetCorrection());
    }

private:
    GUI::ComboLineCtrlC* AddAngle(TextT label, int kind)
    {
        auto* const line = new GUI::ComboLineCtrlC(-1, Text(label), kind);
        AddCtrl(line);
        return line;
    }

    double GetCorrection() const
    {
        return m_pCorrection->IsEmpty() ? 0.0 : m_pCorrection->GetAngleInputCtrl()->GetValueStd();
    }
    void Recalculate() { m_pCorrected->SetValue(CorrectAzimuth(m_model.m_dUncorrectedAzimuth, GetCorrection())); }

    QuakepinModelC& m_model;
    // Held by the page.
    GUI::ComboLineCtrlC* m_pAzimuth;
    GUI::ComboLineCtrlC* m_pCorrection;
    GUI::ComboLineCtrlC* m_pCorrected;
    OBS::ObserverC m_oCorrectionCmd{[this](int, int) { Recalculate(); }};
};

/// A value and a text that may be appended to it: one of the job's codes, or any other.
class AnnotationDialogC : public ValuePageC {
public:
    int Validate(GUI::WidgetC*& ctrl) override
    {
        constexpr int isTooLong = 1000;
        const int fault = ValuePageC::Validate(ctrl);
        if (fault != 0 || !m_pAppend->IsChecked() || !JoinAnnotation(m_getValue(), true, GetAppended()).IsEmpty()) {
            return fault;
        }
        GUI::ShowInfoText(Text(M_QKP_TOO_LONG));
        ctrl = m_pText;
        return isTooLong;
    }

    void ShowValues() override
    {
        m_pCodes->SetCode(m_lines.*m_pAppended);
        ValuePageC::ShowValues();
    }
    void UpdateData() override
    {
        ValuePageC::UpdateData();
        m_lines.*m_pAppended = m_pAppend->IsChecked() ? GetAppended() : StringC();
    }

protected:
    explicit AnnotationDialogC(LinesT& lines) : m_lines(lines) {}

    void AddAppendedText(bool LinesT::*isAppended, StringC LinesT::*text, std::function<StringC()> getValue)
    {
        m_pAppended = text;
        m_getValue = std::move(getValue);
        m_pAppend = AddCheckBox(
            P_QKP_ADD_TEXT, [this, isAppended] { return m_lines.*isAppended; },
            [this, isAppended](bool on) { m_lines.*isAppended = on; });
        m_codeHolder.SetModel(m_pCodes);
        m_pText = ABL::CreateCtrl(ABL::SMC_TYP_PointCode, m_pCodes);
        if (VERIFY(m_pText != nullptr && AddCtrl(m_pText))) {
            m_pText->SetLabel(Text(P_QKP_TEXT));
            EnableWhile(m_pText, [this] { return m_pAppend->IsChecked(); });
        }
    }

private:
    StringC GetAppended() const { return m_pCodes->GetCodeName(); }

    LinesT& m_lines;
    StringC LinesT::*m_pAppended = nullptr;
    std::function<StringC()> m_getValue;                  ///< as it stands on the screen
    ABL::SurveyModelC* m_pCodes = new ABL::SurveyModelC;  ///< only of this line: no point gets the code
    GUI::ModelHandlerC m_codeHolder;
    // Held by the page.
    GUI::CheckBoxCtrlC* m_pAppend = nullptr;
    GUI::BaseCtrlC* m_pText = nullptr;
};

class DefaultLineWidthDialogC : public AnnotationDialogC {
public:
    explicit DefaultLineWidthDialogC(LinesT& lines) : AnnotationDialogC(lines)
    {
        constexpr double narrowest = 0.1, widest = 100.0;
        auto* const width = AddDistance(
            P_QKP_LINE_WIDTH, narrowest, widest, [&lines] { return lines.m_dDefaultLineWidth; },
            [&lines](double metres) { lines.m_dDefaultLineWidth = metres; });
        AddAppendedText(&LinesT::m_bAppendWidthText, &LinesT::m_strWidthText,
                        [width] { return GUI::FormatValue(width->GetDistanceInputCtrl()->GetValueStd()); });
    }
};

class OffsettingAnnotationDialogC : public AnnotationDialogC {
public:
    explicit OffsettingAnnotationDialogC(LinesT& lines) : AnnotationDialogC(lines)
    {
        constexpr int longest = 23;
        auto* const note = AddText(
            P_QKP_NOTE, longest, [&lines] { return lines.m_strOffsettingAnnotation; },
            [&lines](const StringC& text) { lines.m_strOffsettingAnnotation = text; });
        AddAppendedText(&LinesT::m_bAppendAnnotationText, &LinesT::m_strAnnotationText,
                        [note] { return note->GetStringInputCtrl()->GetString(); });
    }
};

}  // namespace

double CorrectAzimuth(double azimuth, double correction)
{
    constexpr double circle = 2.0 * GMAT::PI;
    const double turned = std::fmod(azimuth + correction, circle);
    return turned < 0.0 ? turned + circle : turned;
}

StringC JoinAnnotation(const StringC& text, bool isAppended, const StringC& appended)
{
    constexpr int longest = 23;
    const StringC joined = isAppended ? text + L" " + appended : text;
    return joined.GetLength() <= longest ? joined : StringC();
}

LineToolControllerC::LineToolControllerC(const StringC& title, const StringC& key, GUI::BaseDialogC* dialog)
    : m_pDialog(dialog)
{
    SetApplicationId(APP_ID);
    SetTitle(title);
    SetKey(F1, key);
    AddDialog(0, dialog, true);
}

void LineToolControllerC::OnF1Pressed()
{
    if (GUI::CheckInputs(*m_pDialog)) {
        m_pDialog->UpdateData();
        Close(EC_KEY_CONT);
    }
}

AzimuthCorrectionControllerC::AzimuthCorrectionControllerC(QuakepinModelC* model)
    : LineToolControllerC(Text(T_QKP_CORRECTION), Text(K_QKP_OK), new AzimuthCorrectionDialogC(*model))
{
}

DefaultLineWidthControllerC::DefaultLineWidthControllerC(QuakepinModelC* model)
    : LineToolControllerC(Text(T_QKP_LINE_WIDTH), StringC(0, HT_Continue),
                          new DefaultLineWidthDialogC(model->GetConfigModel()->m_lines))
{
}

OffsettingAnnotationControllerC::OffsettingAnnotationControllerC(QuakepinModelC* model)
    : LineToolControllerC(Text(T_QKP_NOTE), StringC(0, HT_Continue),
                          new OffsettingAnnotationDialogC(model->GetConfigModel()->m_lines))
{
}

}  // namespace QKP
