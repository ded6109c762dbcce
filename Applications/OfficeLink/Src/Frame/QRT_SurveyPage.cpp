/*
 * Gives the survey screens their common parts: a page of lines that take no focus, the map page,
 * the passing of events to the map, and two checks made before a screen is left or a point is
 * stored. Both checks return false when the caller must not go on, and they bring in the user
 * themselves, so the caller need not add a message.
 */
#include "QRT_SurveyPage.h"

#include "ABL_CreateCtrl.h"
#include "ABL_PointPlace.h"
#include "ABL_SurveyModel.h"
#include "API_Assert.h"
#include "API_HostTexts.h"
#include "GUI_BaseCtrl.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "GUI_TabbedController.h"
#include "QRT_Communicator.h"
#include "QRT_DriverTas.h"
#include "QRT_MapView.h"
#include "QRT_Model.h"
#include "QRT_Texts.h"
#include "QRT_Utils.h"
#include "SDI_Position.h"

namespace QRT {

SurveyPageC::SurveyPageC(ABL::SurveyModelC* model, std::initializer_list<std::initializer_list<int>> groups)
{
    SetId(PG_Survey + 1);
    const auto add = [&](int kind) {
        GUI::BaseCtrlC* const line = ABL::CreateCtrl(kind, model);
        VERIFY(AddCtrl(line, kind));
        line->SetCtrlState(GUI::CS_FocusUnable);  // the office program gives names and heights
        return line;
    };
    GUI::CtrlC* first = add(ABL::SMC_TYP_PointId);
    first->SetLabel(StringC(0, HT_PointId));
    for (const auto& group : groups) {
        GUI::CtrlC* last = nullptr;
        for (const int kind : group) {
            last = add(kind);
            // In the first group this still holds the point id line, which therefore joins that
            // group; later groups begin with their own first line. Groups {a} and {b, c} span id
            // to a, and b to c.
            first = first == nullptr ? last : first;
        }
        VERIFY(Group(first, last));
        first = nullptr;
    }
}

MapViewCtrlC* AddMapPage(GUI::TabbedControllerC& screen, QuarrantModelC& model)
{
    auto* const page = new GUI::StandardDialogC;
    page->SetId(PG_Map + 1);
    auto* const map = new MapViewCtrlC(model);
    VERIFY(page->AddCtrl(map));
    VERIFY(screen.AddPage(page, StringC(0, HT_MapPage)));
    return map;
}

void TellMap(GUI::TabbedControllerC& screen, MapViewCtrlC& map, int event)
{
    if (event == DriverTasC::TE_ShowPoint || event == DriverTasC::TE_ChoosePoint) {
        screen.SetActivePage(PG_Map);
    }
    map.HandleCommandEvent(event);
}

bool ConfirmLeaving(QuarrantModelC& model)
{
    DriverTasC& office = model.GetCommunicator().GetDriverTas();
    if (!office.IsQuarrBusy()) {
        return true;
    }
    GUI::Tell(8002, StringC(APP_ID, M_QRT_ESC_NOT_POSSIBLE), GUI::MessageDialogC::MT_Information);
    office.MaximizeQuarrant();
    return false;
}

bool ConfirmPlace(QuarrantModelC& model, const ABL::SurveyModelC& survey, const SDI::PositionC& place, bool isMean)
{
    using PointT = ODM::DbTechnicalPointC;
    const StringC id = survey.GetPointId();
    const auto question = ABL::FindPlaceQuestion(id, place, isMean ? PointT::PU_Point : PointT::PU_Office);
    if (!question) {
        return true;
    }
    UtilsC::ShowFieldApplication(model);
    const bool isConfirmed = GUI::Ask(question->m_iNumber, question->m_strText);
    // The answer was given for the id in the question. If that changed while the question stood, a
    // yes must not store the point under the new id.
    if (isConfirmed && survey.GetPointId() != id) {
        GUI::Tell(M_QRT_NOT_STORED, GUI::FormatText(APP_ID, M_QRT_NOT_STORED, id));
        return false;
    }
    return isConfirmed;
}

}  // namespace QRT
