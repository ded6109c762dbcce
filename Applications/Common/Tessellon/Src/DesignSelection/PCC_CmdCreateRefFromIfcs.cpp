/*
 * Converts building model elements into one ReferenceComposite: the selected ones or, with none
 * selected, all that aren't hidden. CanExecute checks that there is something to convert and
 * enough memory for it. Execute then runs ConvertSelected or ConvertAll, which pass each element
 * to ConvertIfcObject, and Finish names the result and assigns its drawer. m_iStatus carries the
 * outcome between these steps and to ShowIfcConversionMessage. The caller collects the composite
 * with TakeResult after Execute has succeeded.
 */
#include "PCC_CmdCreateRefFromIfcs.h"

#include "API_Assert.h"
#include "API_Log.h"
#include "GSV_Selection.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IfcEngine.h"
#include "IfcObject.h"
#include "OS_System.h"
#include "PCC_IfcConverter.h"
#include "PCC_IfcObject.h"
#include "PCC_IfcTreeWalker.h"
#include "PCC_ProgressCounter.h"
#include "PCC_ReferenceDrawerFactory.h"
#include "PCC_Tokens.h"
#include "PCC_VellorSolid.h"
#include "UTLEx_CheckFreeSpace.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

}

CmdCreateRefFromIfcs::CmdCreateRefFromIfcs(GSV::SelectionC* selection)
    : m_pSelection(selection), m_ifcEngine(GetIfcEngine())
{
}

// Zero stands for a missing selection as well as for an empty one; Execute takes both as a request
// for the whole model.
unsigned CmdCreateRefFromIfcs::GetSelectedCount() const
{
    return m_pSelection != nullptr ? m_pSelection->GetCount(GSV::OT_Ifc) : 0;
}

bool CmdCreateRefFromIfcs::HasEnoughMemory(unsigned count) const
{
    constexpr unsigned long long bytesPerElement = 102400;

    // Calculated in 64 bits, because 50000 elements already come to 5,120,000,000 bytes, more than
    // 32 bits can hold.
    const unsigned long long cost = count * bytesPerElement;
    API::Log(CHANNEL, 4, "Total number of IFCs to import: %d with a memory cost of %fKiB", count,
             static_cast<double>(cost / 1024));
    UTLEx::CmdCheckFreeMemory(CHANNEL).Execute();
    unsigned long long available = 0;
    int load = 0;
    OS::GetMemoryStatus(available, load);
    return available > cost;
}

// Sets m_iStatus only when it refuses, so that the caller can show the reason. It shows no message
// itself.
bool CmdCreateRefFromIfcs::CanExecute() const
{
    unsigned count = GetSelectedCount();
    if (count == 0 && m_ifcEngine != nullptr) {  // many jobs have no building model
        count = CountIfcObjects(m_ifcEngine->GetRoot());
    }
    if (count == 0) {
        m_iStatus = ST_NoElements;
        return false;
    }
    if (!HasEnoughMemory(count)) {
        m_iStatus = ST_TooManyElements;
        return false;
    }
    return true;
}

bool CmdCreateRefFromIfcs::Execute()
{
    API::Log(CHANNEL, 4, "CmdCreateRefFromIfcs...");
    UTLEx::CmdCheckFreeMemory memory(CHANNEL);
    memory.Execute();
    if (!VERIFY(m_ifcEngine != nullptr)) {
        return false;
    }
    m_iStatus = ST_Undecided;
    m_iHiddenCount = 0;
    m_pReference = std::make_unique<ReferenceComposite>();
    {
        // The block ends the progress dialog and the converter before Finish, which may show a
        // message of its own.
        ProgressDialogC3D progress{StringC()};
        IfcConverter converter(*m_ifcEngine);
        if (GetSelectedCount() == 0) {
            ConvertAll(converter, progress);
        } else if (!ConvertSelected(converter, progress)) {
            return false;
        }
    }
    const bool isMade = Finish();
    memory.LogConsumedMemory();
    API::Log(CHANNEL, 4, "CmdCreateRefFromIfcs end");
    return isMade;
}

// False only if a selected element can't be found in the engine. Cancelling returns true and is
// left to m_iStatus, from which Finish draws the consequences. Hidden elements aren't skipped
// here, as they are in ConvertAll.
bool CmdCreateRefFromIfcs::ConvertSelected(IfcConverter& converter, ProgressI& progress)
{
    ProgressCounter counter(&progress);
    counter.Init(GetSelectedCount());
    // The dialog runs the event loop, so the selection may change meanwhile.
    for (unsigned i = 0; i < GetSelectedCount(); ++i) {
        const unsigned id = m_pSelection->GetItem(GSV::OT_Ifc, i).GetUniqueId();
        IfcObjectApi* const ifcObject = m_ifcEngine->GetObject(static_cast<int>(id));
        if (!VERIFY(ifcObject != nullptr)) {
            return false;
        }
        ConvertIfcObject(converter, *ifcObject);
        if (!counter.Step()) {
            m_iStatus = ST_Cancelled;
            break;
        }
    }
    return true;
}

void CmdCreateRefFromIfcs::ConvertAll(IfcConverter& converter, ProgressI& progress)
{
    ProgressCounter counter(&progress);
    counter.Init(CountIfcObjects(m_ifcEngine->GetRoot()));
    IfcTreeWalker walker(m_ifcEngine->GetRoot());
    while (walker.Next() != nullptr) {
        if (m_ifcEngine->GetHidden().contains(walker.GetCurrent()->GetUniqueId())) {
            ++m_iHiddenCount;
        } else {
            ConvertIfcObject(converter, *walker.GetCurrent());
        }
        // Hidden elements count as a step too, because the total was taken from the whole tree.
        if (!counter.Step()) {
            m_iStatus = ST_Cancelled;
            break;
        }
    }
}

void CmdCreateRefFromIfcs::ConvertIfcObject(IfcConverter& converter, IfcObjectApi& object)
{
    std::shared_ptr<ReferenceI> geometry = converter.CreateReference(object);
    // An element without geometry is left out without ending the conversion.
    if (geometry == nullptr) {
        return;
    }
    const auto reference = std::make_shared<IfcObject>(&object);
    reference->SetReference(std::move(geometry));
    // The box belongs to the element converted last, so it must be read before the next
    // CreateReference.
    m_pReference->AddReference(reference, converter.GetBoxMinimum(), converter.GetBoxMaximum());
    // Taken after the element was added, so the ids begin at 1.
    reference->SetId(static_cast<int>(m_pReference->GetChildren().size()));
}

bool CmdCreateRefFromIfcs::Finish()
{
    // Checked first, so that cancelling before the first element was converted isn't reported as a
    // lack of elements. What was converted up to then is dropped.
    if (m_iStatus == ST_Cancelled) {
        m_pReference->Reset();
        return false;
    }
    if (m_pReference->GetChildren().empty()) {
        m_iStatus = ST_NoElements;
        ShowIfcConversionMessage(*this);
        return false;
    }
    m_iStatus = ST_Made;
    IfcNodeI* const project = m_ifcEngine->GetRoot()->GetChildApi(0);
    if (!VERIFY(project != nullptr) || !VERIFY(project->GetIfcObjectApi() != nullptr)) {
        return false;
    }
    m_strName = project->GetIfcObjectApi()->GetName();
    // A report must tell one wall from the whole building.
    if (GetSelectedCount() == 1) {
        // The cast holds because ConvertIfcObject adds nothing but IfcObject, and the list was
        // found not to be empty above.
        const auto& element = static_cast<const IfcObject&>(*m_pReference->GetChildren().front());
        const StringC name = element.GetIfcObjectApi()->GetName();
        // An element "Wall 3" in a project "Tower" gives "Wall 3 (Tower)"; an element without a
        // name leaves just "Tower".
        m_strName = name.IsEmpty() ? m_strName : name + L" (" + m_strName + L")";
    } else if (m_iHiddenCount > 0) {  // perhaps days ago, on the map of another application
        m_strName = GUI::FormatText(AT_AppId, P_PCC_REF_WITHOUT_HIDDEN_TOK, m_strName, m_iHiddenCount);
    }
    AssignDrawer(m_pReference.get(), ReferenceDrawerFactory());
    return true;
}

// Hands over ownership and leaves m_pReference null, so a second call returns null until Execute
// has run again.
std::unique_ptr<ReferenceComposite> CmdCreateRefFromIfcs::TakeResult()
{
    m_iStatus = ST_Undecided;
    return std::move(m_pReference);
}

// Speaks only for the two statuses below and stays silent for the others, cancelling included.
// Finish already calls it when nothing could be converted, so calling it again after such an
// Execute would show the message twice.
void ShowIfcConversionMessage(const CmdCreateRefFromIfcs& command)
{
    constexpr unsigned noNumber = static_cast<unsigned>(-1);

    if (command.GetStatus() == CmdCreateRefFromIfcs::ST_TooManyElements) {
        GUI::Tell(noNumber, StringC(AT_AppId, M_PCC_ERR_TOO_MUCH_ELEMENTS_TOK), GUI::MessageDialogC::MT_Error);
    } else if (command.GetStatus() == CmdCreateRefFromIfcs::ST_NoElements) {
        // A problem reported for the building model goes before the general text, as it tells the
        // user more.
        const StringC problem = GetIfcProblem();
        GUI::Tell(noNumber, problem.IsEmpty() ? StringC(AT_AppId, M_PCC_ERR_NO_ELEMENTS_SELECTED_TOK) : problem,
                  GUI::MessageDialogC::MT_Information);
    }
}

}  // namespace PCC
