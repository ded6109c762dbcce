/*
 * Shows the results of a measuring step as a page built from a list of rows. The controller gets
 * title, record name and rows from its caller, so different checks can share it.
 */
#include "GRD_PointCheckController.h"

#include "API_Assert.h"
#include "GRD_AppId.h"
#include "GRD_AppModel.h"
#include "GUI_Resource.h"
#include "GUI_StandardDialog.h"

namespace GRD {

void MeasuredResultsPage::BuildPage()
{
    VERIFY(AddDialog(DLG_Dialog, MakeResultsDialog(m_rows, dynamic_cast<AppModel&>(*GetModel())), true));
    SetUserEventHandler(new GUI::UserEventHandlerC);
}

MeasuredResultsPage* MeasuredResultsPage::AddTo(GUI::TabbedControllerC& screen, ResultRowVecT rows)
{
    auto page = std::make_unique<MeasuredResultsPage>(std::move(rows));
    // The model has to be set before the page is built, because BuildPage makes the dialog from it
    // and needs an AppModel there.
    VERIFY(page->SetModel(screen.GetModel()));
    page->BuildPage();
    const StringC icon = GUI::GetAppResourceUrl(AT_AppId, "TabIcons/SurveyProjection_$SCALEFACTOR$.png");
    // Ownership passes to the screen only when it accepts the page; otherwise the page is deleted
    // here.
    return VERIFY(screen.AddPage(page.get(), "Results", icon)) ? page.release() : nullptr;
}

PointCheckController::PointCheckController(int titleToken, const char* record, ResultRowVecT rows)
    : m_szRecord(record), m_rows(std::move(rows))
{
    SetTitle(StringC(AT_AppId, titleToken));
    SetOption(MO_PointsFromMap);
}

void PointCheckController::AddPages()
{
    MeasuredResultsPage::AddTo(*this, m_rows);
}

}  // namespace GRD
