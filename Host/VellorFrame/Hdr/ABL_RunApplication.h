#pragma once

#include "API_Export.h"

namespace GUI {
class ApplicationC;
}
namespace UTL {
class ExecuteTesterI;
}

namespace ABL {

/// Starts an application over the one that runs and returns 1; the event loop drives it from there. 0 when the tester
/// refuses or there is no application. Owns both objects in every case.
VELLOR_EXPORT int RunApplication(GUI::ApplicationC* application, UTL::ExecuteTesterI* tester, int applicationId, int a,
                                 int b);

}  // namespace ABL
