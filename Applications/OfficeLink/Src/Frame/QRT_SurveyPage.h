#pragma once

#include "GUI_StandardDialog.h"

#include <initializer_list>

namespace ABL {
class SurveyModelC;
}
namespace GUI {
class TabbedControllerC;
}

namespace SDI {
class PositionC;
}

namespace QRT {

class MapViewCtrlC;
class QuarrantModelC;

/// Page of a survey screen: the point id that the office program gives, and values of the instrument.
class SurveyPageC : public GUI::StandardDialogC {
public:
    /// @param groups numbers of the lines, those of the first below the point id
    SurveyPageC(ABL::SurveyModelC* model, std::initializer_list<std::initializer_list<int>> groups);
};

/// Places of the pages on both survey screens.
enum PageT { PG_Survey = 0, PG_Map = 1 };

MapViewCtrlC* AddMapPage(GUI::TabbedControllerC& screen, QuarrantModelC& model);
/// The map hears of every event, and comes to the front for those that the user has to look at.
void TellMap(GUI::TabbedControllerC& screen, MapViewCtrlC& map, int event);

/// Nobody leaves a survey screen while the office program waits for an answer at its own; the user is told.
bool ConfirmLeaving(QuarrantModelC& model);

/// Asks before a point far from all others of its id is stored. The office program may go on while the question stands:
/// false also when it gave another id meanwhile, as the user is told.
/// @param isMean the job keeps the mean of both; else the new one takes the place of what was measured before
bool ConfirmPlace(QuarrantModelC& model, const ABL::SurveyModelC& survey, const SDI::PositionC& place, bool isMean);

}  // namespace QRT
