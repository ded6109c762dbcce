#pragma once

namespace GUI {
class ComboLineCtrlC;
}

namespace PCC {

/// Length units of files that don't tell theirs; stored in settings.
enum ImportUnitT { IU_Metre = 0, IU_Foot = 1, IU_UsFoot = 2, IU_Millimetre = 3 };

/// From the unit to metres.
double GetUnitFactor(unsigned unit);
void FillUnits(GUI::ComboLineCtrlC& line);

}  // namespace PCC
