#pragma once

#include "API_String.h"

namespace GUI {
class ComboBoxCtrlC;
class StandardDialogC;
}  // namespace GUI
namespace GUIEx {
class FileComboLineCtrlC;
}
namespace IO {
class IOException;
}

/// What the screens have in common that read a file.
namespace PCC::ImportScreen {

void AddPointFileTypes(GUI::ComboBoxCtrlC& box);
/// "*.pts", or all files for types without an extension of their own.
StringC GetPointFileFilter(int fileType);

/// A line for the unit of the file's lengths.
void AddUnitLine(GUI::StandardDialogC& dialog, int id);
/// From the chosen unit to metres.
double GetUnitFactor(unsigned unit);

/// Lines for device and file, as a group; the file is kept for the next time under its key.
GUIEx::FileComboLineCtrlC* AddFileLines(GUI::StandardDialogC& dialog, int deviceId, int fileId, int archiveKey);

/// Offers the files of one type: the one of the last time when the screen comes up, else the first.
void SetFileFilter(GUIEx::FileComboLineCtrlC& line, const StringC& filter);

/// Tells the user why an import did not succeed; nothing for IR_Done and IR_Cancelled.
void ShowFailure(int importResult);
void ShowFailure(const IO::IOException& error);
/// Names of scans; nothing for an empty text.
void ShowUnreadable(const StringC& scans);

}  // namespace PCC::ImportScreen
