/*
 * Adds the event's count and time of day, locked, to the point code dialog, both read from the
 * point's annotations. The count decides: without one the point's name becomes the title and no
 * lines are added.
 */
#include "PLS_Event.h"
#include "PLS_Texts.h"

#include "API_Assert.h"
#include "GUI_ComboLineCtrl.h"
#include "ODM_DbTechnicalPointGenResultAccessor.h"
#include "PLS_EventTime.h"
#include "PLS_Model.h"

namespace PLS {

EventDialogC::EventDialogC(const ODM::DbTechnicalPointRefC& point, StringC& lastCode)
    : PointCodeDialogC(StringC(APP_ID, T_PLS_EVENT), point, lastCode)
{
    const ODM::DbTechnicalPointGenResultAccessorC annotations(point);
    StringC count;
    annotations.GetPointAnnotation(PulseModelC::AN_EventCount, count);
    if (count.IsEmpty()) {
        SetTitle(point->GetName());  // measured by hand
        return;
    }
    StringC time;
    annotations.GetPointAnnotation(PulseModelC::AN_EventTime, time);
    const auto show = [this](int line, const StringC& label, const StringC& text) {
        auto* ctrl = new GUI::ComboLineCtrlC(line, label, GUI::IC_String);
        ctrl->SetCtrlState(GUI::CS_FocusUnable);
        ctrl->SetText(text);
        // Both lines go in directly before the code line, so the count, shown first, ends up above
        // the time.
        InsertBeforeCtrl(GetCtrl(LN_Code), ctrl);
    };
    show(LN_Count, StringC(APP_ID, P_PLS_EVENT_NUMBER), count);
    show(LN_Time, StringC(APP_ID, P_PLS_EVENT_TIME), GetTimeOfDay(time));
    VERIFY(Group(LN_Count, LN_Time));
}

}  // namespace PLS
