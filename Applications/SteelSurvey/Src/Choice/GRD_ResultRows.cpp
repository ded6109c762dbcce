/*
 * Builds the dialog of a results page from a list of row descriptions. Each row becomes a control
 * tied to its model item, and a break closes a group of rows. Answer and tolerance lines also
 * observe the model, so limit and decimals follow when a command writes new values. The model
 * therefore has to outlive the dialog's lines.
 */
#include "GRD_ResultRows.h"

#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GRD_DataManagementColumnCtrl.h"
#include "GUIEx_GsvDataManagementBinding.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_Format.h"
#include "GUI_TextCtrl.h"
#include "OBS_Observer.h"

#include <algorithm>

namespace GRD {
namespace {

/// Beyond its tolerance it catches the eye, as on the map.
class AnswerLineC : public GUI::ComboLineCtrlC {
public:
    AnswerLineC(AppModel& model, int toleranceItem)
        : ComboLineCtrlC(GUI::IC_Distance), m_observer([this, &model](int item, int) { TakeTolerance(model, item); })
    {
        SetAnswer();
        SetCtrlState(GUI::CS_ReadOnly);
        // The limit is taken once directly, since the observer is attached only afterwards and
        // serves later changes.
        TakeTolerance(model, toleranceItem);
        m_observer.Attach(model.GetItemSubject(toleranceItem));
    }

private:
    void TakeTolerance(const AppModel& model, int item) { GetDistanceInputCtrl()->SetLimit(model.GetNumber(item)); }

    OBS::ObserverC m_observer;
};

/// Beside a result beyond it, it has as many decimals as it takes to read smaller.
class ToleranceLineC : public GUI::ComboLineCtrlC {
public:
    ToleranceLineC(AppModel& model, int toleranceItem, const ResultRowVecT& rows)
        : ComboLineCtrlC(GUI::IC_Distance),
          m_observer([this, &model, toleranceItem](int, int) { ChooseDecimals(model, toleranceItem); })
    {
        SetCtrlState(GUI::CS_ReadOnly);
        m_observer.Attach(model.GetItemSubject(toleranceItem));
        // Several answers can share one tolerance, so all rows that name it are collected. The
        // list is used only here; the callback keeps the item number and not the rows.
        for (const ResultRowT& row : rows) {
            if (row.m_iTolerance == toleranceItem) {
                m_answers.push_back(row.m_iItem);
                m_observer.Attach(model.GetItemSubject(row.m_iItem));
            }
        }
        ChooseDecimals(model, toleranceItem);
    }

private:
    void ChooseDecimals(const AppModel& model, int toleranceItem)
    {
        // The answer that needs the most decimals decides for the line. Without any answer the
        // value stays at -1.
        int decimals = -1;
        for (const int answer : m_answers) {
            decimals = std::max(decimals, GUI::GetDecimalsBeyond(model.GetNumber(answer),
                                                                 model.GetNumber(toleranceItem), GUI::IC_Distance));
        }
        GetDistanceInputCtrl()->SetDecimalPlaces(decimals);
    }

    std::vector<int> m_answers;
    OBS::ObserverC m_observer;
};

GUI::ComboLineCtrlC* MakeLine(const ResultRowT& row, const ResultRowVecT& rows, AppModel& model)
{
    switch (row.m_eKind) {
        case ResultRowT::RK_Column:
            return new DataManagementColumnComboLine(model.GetColumnList(), &model);
        case ResultRowT::RK_Length:
            return new GUI::ComboLineCtrlC(GUI::IC_Distance);
        case ResultRowT::RK_Answer:
            return new AnswerLineC(model, row.m_iTolerance);
        case ResultRowT::RK_Tolerance:
            return new ToleranceLineC(model, row.m_iItem, rows);
        default: {
            // Takes in the remaining kinds, text and plain distances, which are for reading only.
            // Notes and breaks are dealt with before this point.
            auto* const line =
                new GUI::ComboLineCtrlC(row.m_eKind == ResultRowT::RK_Text ? GUI::IC_String : GUI::IC_Distance);
            line->SetCtrlState(GUI::CS_ReadOnly);
            return line;
        }
    }
}

GUI::CtrlC* MakeCtrl(const ResultRowT& row, const ResultRowVecT& rows, AppModel& model)
{
    // A note is plain text and takes neither a label nor the setting for empty values.
    if (row.m_eKind == ResultRowT::RK_Note) {
        return new GUI::TextCtrlC;
    }
    GUI::ComboLineCtrlC* const line = MakeLine(row, rows, model);
    line->SetLabel(StringC(AT_AppId, row.m_iLabel));
    // A result may be undefined, such as a deviation without a design, and its line must still be
    // accepted.
    line->SetEmptyAllowed(true);
    return line;
}

}  // namespace

GUI::StandardDialogC* MakeResultsDialog(const ResultRowVecT& rows, AppModel& model)
{
    auto* const dialog = new GUIEx::StandardDialog;
    int first = 0;
    int last = 0;
    for (const ResultRowT& row : rows) {
        if (row.m_eKind != ResultRowT::RK_Break) {
            VERIFY(dialog->AddCtrl(MakeCtrl(row, rows, model), row.m_iItem));
            // Zero means that no group has begun, so the first control after a break sets the
            // start and later ones only move the end.
            first = first != 0 ? first : row.m_iItem;
            last = row.m_iItem;
        } else {
            // Items 11, 12 and 13 before a break are grouped as 11 to 13. A single row has the
            // same start and end and needs no group.
            VERIFY(first == last || dialog->Group(first, last));
            first = 0;
        }
    }
    return dialog;
}

}  // namespace GRD
