#pragma once

#include "GUI_GController.h"
#include "GUI_StandardDialog.h"
#include "GUI_TabbedController.h"
#include "WP_CatchPointStoryControl.h"

#include <initializer_list>

namespace WP {

class NextLinesModelC;

/// What was found at the catch point, and the lines of the road that follow on its hinge.
class CatchPointDialogC : public GUI::StandardDialogC {
public:
    explicit CatchPointDialogC(int nextLineCount);

    void RefreshControls() override;

protected:
    /// Puts a peg's values first; the items are those of the setout.
    void InsertOffsetPoint(int chainageItem, int heightItem, int offsetItem);

private:
    void SetAnswers(std::initializer_list<int> items, bool answer);
};

class OffsetPoint1DialogC : public CatchPointDialogC {
public:
    explicit OffsetPoint1DialogC(int nextLineCount);
    void RefreshControls() override;
};

class OffsetPoint2DialogC : public CatchPointDialogC {
public:
    explicit OffsetPoint2DialogC(int nextLineCount);
    void RefreshControls() override;
};

class CatchPointControllerC : public GUI::GControllerC {
public:
    explicit CatchPointControllerC(NextLinesModelC* nextLines);
    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
};

class OffsetPointControllerC : public GUI::GControllerC {
public:
    OffsetPointControllerC(NextLinesModelC* nextLines, bool isFirst);
    bool CanRun(WhereToRunFlagT where) override { return (where & WTR_TabbedDialog) != 0; }
};

/// Shows the point that was stored last. Closes with CMD_ID_STAKE_CATCH_POINT_OFFSET when a peg is to follow.
class CatchPointStoryTabbledControllerC : public GUI::TabbedControllerC {
public:
    explicit CatchPointStoryTabbledControllerC(CatchPointStoryControlC& control);

    void OnF1Pressed() override;
    void OnF2Pressed() override;

private:
    CatchPointStoryControlC& m_control;
};

}  // namespace WP
