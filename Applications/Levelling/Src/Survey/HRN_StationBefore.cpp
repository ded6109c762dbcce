/*
 * Sets the instrument's station aside in m_station under its id, and later gives it back or puts a
 * default setup in its place. Doubt marks the station so that Confirm asks the surveyor about it;
 * without that mark Confirm passes at once.
 */
#include "HRN_StationBefore.h"

#include "GUI_Format.h"
#include "GUI_Message.h"
#include "HRN_Texts.h"
#include "TPI_InstrumentSetup.h"
#include "TPI_Sensor.h"

namespace HRN {

void StationBeforeC::PutAside()
{
    if (TPI::Sensor()->GetSetUpByHand()) {
        m_station.Keep();  // that one is the station before from now on
    }
    // While a station is set aside already, a further call changes neither its id nor its doubt.
    if (!m_station.IsBorrowed()) {
        m_strId = TPI::Sensor()->GetSetup().GetStationId();
        m_bInDoubt = false;
        m_station.Borrow();
    }
}

void StationBeforeC::Doubt()
{
    PutAside();
    m_bInDoubt = true;
}

void StationBeforeC::Drop()
{
    m_station.Keep();
    TPI::InstrumentSetupC().PutInForce();
}

bool StationBeforeC::Confirm()
{
    using enum GUI::MessageDialogC::MessageBoxResultT;
    constexpr unsigned number = 8225;
    if (!m_station.IsBorrowed() || !m_bInDoubt || m_strId.IsEmpty() || TPI::Sensor()->GetSetUpByHand()) {
        return true;
    }
    const int answer =
        GUI::ShowMessageBox(GUI::MessageDialogC::MT_Question, number,
                            GUI::FormatText(APPLICATION_ID, TX_StationBefore, m_strId), MBR_Yes | MBR_No | MBR_Cancel);
    if (answer == MBR_No) {
        Drop();
    } else if (answer == MBR_Yes) {
        BringBack();
        TPI::InstrumentSetupC confirmed = TPI::Sensor()->GetSetup();
        confirmed.EndDoubt();  // which a power cut may have left
        confirmed.PutInForce();
    }
    // Cancel changes nothing, so the next call asks again.
    return answer != MBR_Cancel;  // which is a swipe from the edge, too
}

void StationBeforeC::BringBack()
{
    m_station.GiveBack();
}

}  // namespace HRN
