/*
 * Looks up the names of the lines, layer and DTM chosen in the active task. Each function hands
 * GetName a small finder for its element; without a task or element the result is false and the
 * caller's string stays untouched.
 */
#include "WP_TaskNames.h"

#include "RCL_Dtm.h"
#include "RCL_Layer.h"
#include "WP_ConfigContainer.h"
#include "WP_RoadStringline.h"

namespace WP {

namespace {

/// @param find gives the element of a task, counted or not
template <class F>
bool GetName(F find, StringC& name)
{
    ObjectWizardModelC* task = ConfigContainerC::Instance()->GetActiveObjectWizardModel();
    if (task == nullptr) {
        return false;
    }
    const auto element = find(*task);
    if (!element) {
        return false;
    }
    // Decided at compile time for each finder: an element type that offers GetDtmName is asked for
    // that, and others for GetName, so both kinds share the null checks above.
    if constexpr (requires { element->GetDtmName(); }) {
        name = element->GetDtmName();
    } else {
        name = element->GetName();
    }
    return true;
}

}  // namespace

bool GetSelectedLineName(ObjectWizardModelC::LineT role, StringC& name)
{
    return GetName([role](ObjectWizardModelC& task) { return task.GetSelectedLine(role); }, name);
}

bool GetSetoutLineName(StringC& name)
{
    return GetName([](ObjectWizardModelC& task) { return task.GetSetoutStringline(); }, name);
}

bool GetSecondLineName(StringC& name)
{
    return GetName([](ObjectWizardModelC& task) { return task.GetSecondStringline(); }, name);
}

bool GetSelectedLayerName(StringC& name)
{
    return GetName([](ObjectWizardModelC& task) { return task.GetSelectedLayer(); }, name);
}

bool GetSelectedDtmName(StringC& name)
{
    return GetName([](ObjectWizardModelC& task) { return task.GetSelectedDTM(); }, name);
}

}  // namespace WP
