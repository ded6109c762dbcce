#include "ABL_ApplicationManager.h"

namespace ABL {

ApplicationManagerC* ApplicationManagerC::Instance()
{
    static auto* manager = new ApplicationManagerC;  // outlives the plug-ins
    return manager;
}

}  // namespace ABL
