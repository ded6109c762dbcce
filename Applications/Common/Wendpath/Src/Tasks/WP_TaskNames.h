#pragma once

#include "API_String.h"
#include "WP_ObjectWizardModel.h"

namespace WP {

// Names of what the active task has selected. False when there is none.
bool GetSelectedLineName(ObjectWizardModelC::LineT role, StringC& name);
bool GetSetoutLineName(StringC& name);
bool GetSecondLineName(StringC& name);
bool GetSelectedLayerName(StringC& name);
bool GetSelectedDtmName(StringC& name);

}  // namespace WP
