#pragma once

#include "GUI_ComboLineCtrl.h"
#include "GUI_FunctionKeyEvent.h"
#include "OBS_Command.h"
#include "OBS_Observer.h"

#include <memory>
#include <optional>

namespace TBLEx {

/// Input of the instrument height. While it has the focus, F4 of its page lets an instrument that can do so measure
/// the height itself; EV_Entered follows as after typing.
class InstrumentHeightCtrl : public OBS::CommandC, public GUI::ComboLineCtrlC, public GUI::FunctionKeyI {
public:
    explicit InstrumentHeightCtrl(GUI::FunctionKeyEventI* page);  ///< on which the line stands

    void OnFocusGot() override;
    void OnFocusLost() override;
    void OnF4Pressed() override;
    void OnAutoHeightMsg(int, int, const std::shared_ptr<BSS::TSK::MsgObjectI>& message);

private:
    GUI::FunctionKeyEventI* m_pPage;
    std::optional<GUI::KeyC> m_savedKey;  ///< the page's own F4 while this line has it
    bool m_bHasKey = false;
    OBS::ObserverC m_heightObserver;
};

}  // namespace TBLEx
