/*
 * Looks up the names of the lines, layer and terrain model selected in the active task. Each query
 * fetches the task anew and returns false when the task or the selected object is missing, in
 * which case the caller's string keeps its old content.
 */
#include "WP_TaskNames.h"

#include "RCL_Dtm.h"
#include "RCL_Layer.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadStringline.h"

namespace WP {

namespace {

const ObjectWizardModelC* GetTask()
{
    return ConfigContainerC::Instance()->GetActiveObjectWizardModel();
}

// Serves every element type that has a GetName method; the null check here spares the callers
// their own.
template <class ElementT>
bool GetName(const ElementT* element, StringC& name)
{
    if (element == nullptr) {
        return false;
    }
    name = element->GetName();
    return true;
}

}  // namespace

bool GetSelectedLineName(ObjectWizardModelC::LineT role, StringC& name)
{
    const ObjectWizardModelC* task = GetTask();
    // The pointer from Get() stays valid during the call, since a temporary lives until the end of
    // the full expression.
    return task != nullptr && GetName(task->GetSelectedLine(role).Get(), name);
}

bool GetSetoutLineName(StringC& name)
{
    const ObjectWizardModelC* task = GetTask();
    return task != nullptr && GetName(task->GetSetoutStringline(), name);
}

bool GetSecondLineName(StringC& name)
{
    const ObjectWizardModelC* task = GetTask();
    return task != nullptr && GetName(task->GetSecondStringline(), name);
}

bool GetSelectedLayerName(StringC& name)
{
    const ObjectWizardModelC* task = GetTask();
    return task != nullptr && GetName(task->GetSelectedLayer().Get(), name);
}

bool GetSelectedDtmName(StringC& name)
{
    const ObjectWizardModelC* task = GetTask();
    // A missing task ends as a null pointer too, so one check is enough. GetName does not fit
    // here, because the name comes from GetDtmName.
    const auto dtm = task == nullptr ? nullptr : task->GetSelectedDTM();
    if (dtm.IsNull()) {
        return false;
    }
    name = dtm->GetDtmName();
    return true;
}

}  // namespace WP
