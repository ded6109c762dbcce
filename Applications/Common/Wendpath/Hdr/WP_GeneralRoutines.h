#pragma once

#include "API_String.h"
#include "GUI_Message.h"
#include "RCL_Double.h"

namespace CPI {
class ArchiveC;
}
namespace ODM {
class DbDatabaseC;
}

namespace WP {

double GetLocalTimeInSeconds();                       ///< of the day, to a hundredth
double DelayedForXSeconds(double now, double start);  ///< also over midnight

/// @param elementType an RCL::ElementTypeT
void GetSegmentTypeStr(int elementType, StringC& text);

/// The slope with the sign that the user chose for slopes on this side; `angle` when it is an angle from the vertical.
/// Undefined without configuration.
RCL::DoubleC GetSignedSlope(const RCL::DoubleC& slope, const RCL::DoubleC& reference, bool angle);

// Road texts with their placeholders filled; each gives the answer.
FncKeys GenericMessageBox(unsigned number, int token, GUI::MessageDialogC::MessageBoxResultT answers,
                          GUI::MessageDialogC::MessageTypeT type);
FncKeys GenericMessageBox2Args(unsigned number, int token, const StringC& first, const StringC& second,
                               GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type);
FncKeys GenericMessageBox3Args(unsigned number, int token, const StringC& first, const StringC& second,
                               const StringC& third, GUI::MessageDialogC::MessageBoxResultT answers,
                               GUI::MessageDialogC::MessageTypeT type);
FncKeys ShowRangeMessage(unsigned number, int token, double first, double second,
                         GUI::MessageDialogC::MessageBoxResultT answers, GUI::MessageDialogC::MessageTypeT type);

/// Of an info page that was stored.
bool IsConfigArchiveVersionValid(const CPI::ArchiveC& archive);

bool IsSetoutType7Or8Active();  ///< lines and slopes of the user's own
bool IsContinuousMeasureModeActive();

/// The job's folder, with a separator at its end.
bool GetJobFilePath(StringC& path, const ODM::DbDatabaseC* job);

}  // namespace WP
