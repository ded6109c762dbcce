/*
 * Shows one position of a set at a time and steps through a list of them. PositionController takes
 * the name under its iterator, finds the position in the set of its model and gives both to
 * PositionDialog. F1, F3 and F4 go through Store, which checks the inputs, writes them into the
 * position and has the model update its positions; a failure keeps the present position on the
 * screen. The model has to be there before SetIterator is called, and the iterator before
 * activation.
 */
#include "FWT_PositionEditor.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "FWT_MonitoringSet.h"
#include "FWT_Point.h"
#include "FWT_PositionSetModel.h"
#include "FWT_ReflectorLine.h"
#include "FWT_Texts.h"
#include "GUIEx_CheckBoxContainerCtrl.h"
#include "GUI_CheckInputs.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_EditValueCtrl.h"
#include "GUI_ListIterator.h"

#include <cmath>

namespace FWT {

PositionDialog::PositionDialog()
{
    enum IdT { PointID = 1, Easting, Northing, Height, Prism, Master, UseAlgAz, AlgAz };
    const auto addLine = [this](int id, int label, int kind) {
        auto* const line = new GUI::ComboLineCtrlC(id, StringC(AT_AppId, label), kind);
        AddCtrl(line);
        return line;
    };
    m_pclPointID = addLine(PointID, P_FWT_POSITION_ID, GUI::IC_String);
    m_pclPointID->SetCtrlState(GUI::CS_FocusUnable);
    m_pclEasting = addLine(Easting, P_FWT_POSITION_EASTING, GUI::IC_Distance);
    m_pclNorthing = addLine(Northing, P_FWT_POSITION_NORTHING, GUI::IC_Distance);
    m_pclHeight = addLine(Height, P_FWT_POSITION_HEIGHT, GUI::IC_Distance);
    m_pclPrism = CreateReflectorLine(Prism, StringC(0, HT_Reflector));
    AddCtrl(m_pclPrism);
    m_pclMaster = new GUI::CheckBoxCtrlC(StringC(AT_AppId, P_FWT_MASTER));
    AddCtrl(m_pclMaster, Master);
    m_pclAlgAz = new GUI::ComboLineCtrlC(AlgAz, StringC(0, HT_Azimuth), GUI::IC_Azimuth);
    m_pclUseAlgAz = new GUIEx::CheckBoxContainerCtrl(UseAlgAz, StringC(AT_AppId, P_FWT_USE_PT_AZ), {m_pclAlgAz});
    m_pclUseAlgAz->AddToDialog(this, true);
    Group(m_pclEasting, m_pclHeight);
}

// The position must exist and have a name, since the name is also the key for its master mark. For
// a set that is not a MonitoringSet the cast gives null, which hides the master box and the
// azimuth and makes UpdateData stop after the reflector.
void PositionDialog::ShowPosition(const PositionPtrT& position, const std::shared_ptr<PositionSet>& set)
{
    VERIFY(!position->GetName().IsEmpty());
    m_spPosition = position;
    m_spMonitoringSet = std::dynamic_pointer_cast<MonitoringSet>(set);
    m_pclMaster->Show(m_spMonitoringSet != nullptr && m_spMonitoringSet->GetAsSolid());
    m_pclUseAlgAz->Show(m_spMonitoringSet != nullptr);

    const SDI::CoordinatePointC place = m_spPosition->GetCoordinates();
    m_pclPointID->SetText(m_spPosition->GetName());
    m_pclEasting->SetValue(place.GetEasting());
    m_pclNorthing->SetValue(place.GetNorthing());
    m_pclHeight->SetValue(place.GetHeight());
    ShowReflector(*m_pclPrism, m_spPosition->GetReflectorName());
    m_pclMaster->SetValue(m_spMonitoringSet != nullptr &&
                          m_spMonitoringSet->IsMasterReflector(m_spPosition->GetName()));
    m_pclUseAlgAz->SetValue(m_spPosition->m_alignmentAzimuth.IsActive());
    m_pclAlgAz->SetValue(m_spPosition->m_alignmentAzimuth.GetAzimuth());
}

void PositionDialog::UpdateData()
{
    const Point typed(m_pclEasting->GetDistanceInputCtrl()->GetValueStd(),
                      m_pclNorthing->GetDistanceInputCtrl()->GetValueStd(),
                      m_pclHeight->GetDistanceInputCtrl()->GetValueStd());
    // Untouched coordinates leave the expected ones as they are. When a height of 100.0 is changed
    // to 100.5, the coordinates and the expected ones both get the new place.
    if (!(typed == Point(m_spPosition->GetCoordinates()))) {
        m_spPosition->SetCoordinates(typed.ToSDI());
        m_spPosition->SetExpected(typed.ToSDI());
    }
    m_spPosition->SetReflectorName(GetReflector(*m_pclPrism));
    if (m_spMonitoringSet == nullptr) {
        return;
    }
    // A hidden box was not offered to the user, so the master mark in a set that is not solid
    // stays as it is.
    if (!m_pclMaster->IsHidden()) {
        m_spMonitoringSet->SetMaster(m_spPosition->GetName(), m_pclMaster->IsChecked());
    }
    // The copy keeps the present azimuth when the line is empty. SetActive follows the assignment
    // so that the box has the last word.
    AlignmentAzimuth azimuth = m_spPosition->m_alignmentAzimuth;
    if (!m_pclAlgAz->IsEmpty()) {  // cleared, then switched off
        azimuth = std::abs(m_pclAlgAz->GetAngleInputCtrl()->GetValueStd());
    }
    azimuth.SetActive(m_pclUseAlgAz->IsChecked());
    m_spPosition->m_alignmentAzimuth = azimuth;
}

PositionController::PositionController() : m_pDialog(new PositionDialog)
{
    VERIFY(AddDialog(DLG_Position, m_pDialog, true));
}

void PositionController::SetIterator(GUI::ListIteratorC* positions)
{
    // Only the pointer is kept, and F3 and F4 move the iterator itself, so it has to outlive the
    // editing.
    m_itr = positions;
    ShowPosition();
}

void PositionController::ShowPosition()
{
    const auto set = static_cast<PositionSetModel&>(*GetModel()).GetSet();
    m_pDialog->ShowPosition(set->GetCollection()->Find(m_itr->GetElementStr()), set);
}

void PositionController::SetFunctionKeys()
{
    SetKey(F1, StringC(0, HT_Store));
    SetKey(F3, StringC(0, HT_Previous));
    // At the first of three positions F3 is hidden and F4 is shown. OnF3Pressed and OnF4Pressed
    // count on this, as they report a step that fails.
    ShowKey(F3, !m_itr->IsAtBegin());
    SetKey(F4, StringC(0, HT_Next));
    ShowKey(F4, !m_itr->IsAtEnd());
    RefreshKeys();
}

void PositionController::OnControllerActivated()
{
    SetFunctionKeys();
    ControllerC::OnControllerActivated();
}

bool PositionController::ConfirmClose(bool leaving)
{
    return !leaving || GUI::ConfirmLeaving(*m_pDialog);
}

bool PositionController::Store()
{
    // UpdateData reads the coordinates without testing for empty lines, so the inputs have to pass
    // here first.
    if (!GUI::CheckInputs(*m_pDialog)) {
        return false;
    }
    m_pDialog->UpdateData();
    return static_cast<PositionSetModel&>(*GetModel()).UpdatePositions();
}

void PositionController::OnF1Pressed()
{
    if (Store()) {
        VERIFY(Close(EC_KEY_CONT));
    }
}

void PositionController::OnF3Pressed()
{
    // The iterator moves only after a successful Store; otherwise ShowPosition would replace typed
    // values that were not stored. The keys are set anew because the step may have reached an end
    // of the list.
    if (Store() && VERIFY(m_itr->StepBack())) {
        ShowPosition();
        SetFunctionKeys();
    }
}

void PositionController::OnF4Pressed()
{
    if (Store() && VERIFY(m_itr->Advance())) {
        ShowPosition();
        SetFunctionKeys();
    }
}

}  // namespace FWT
