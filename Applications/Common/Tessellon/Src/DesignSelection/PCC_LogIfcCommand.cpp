/*
 * Writes objects of the building model to an XML file in the data folder: the selected ones, or
 * the whole tree from the root when none is selected. An existing file is replaced only after the
 * user agrees. The result is true only when the file was written and closed; a failure in input or
 * output is shown to the user.
 */
#include "PCC_LogIfcCommand.h"

#include "API_Assert.h"
#include "API_HostTexts.h"
#include "API_Log.h"
#include "GSV_Selection.h"
#include "GUI_BusyIndicator.h"
#include "GUI_Format.h"
#include "GUI_Message.h"
#include "IO_File.h"
#include "IO_IOException.h"
#include "IO_Path.h"
#include "IO_Utils.h"
#include "IfcEngine.h"
#include "PCC_IfcLogger.h"
#include "PCC_Tokens.h"

namespace PCC {

namespace {

constexpr const char* CHANNEL = "PCC_Tessellon";

void WriteSelected(IfcLogger& logger, IfcEngineI* ifcEngine, const GSV::SelectionC& selection)
{
    for (unsigned i = 0; i < selection.GetCount(GSV::OT_Ifc); ++i) {
        const auto id = static_cast<int>(selection.GetItem(GSV::OT_Ifc, i).GetUniqueId());
        API::Log(CHANNEL, 3, "n=%d", i);
        API::Log(CHANNEL, 3, "id=%d", id);
        IfcObjectApi* ifcObject = ifcEngine->GetObject(id);
        // An id that the engine doesn't know is passed over, and the remaining objects are still
        // written.
        if (VERIFY(ifcObject != nullptr)) {
            logger.WriteObject(ifcEngine, ifcObject);
        }
    }
}

}  // namespace

bool LogIfcCommand::Execute()
{
    constexpr const char* name = "IfcLogger.xml";

    API::Log(CHANNEL, 3, "LogIfcCommand...");
    IfcEngineI* ifcEngine = GetIfcEngine();
    if (!VERIFY(ifcEngine != nullptr)) {
        return false;
    }
    const StringC path = IO::Path::Combine(IO::Utils::GetFolderPath(IO::F_Data), name);
    // The question comes up only when the file exists; declining ends the command before the
    // logger is created.
    if (IO::File::Exists(path) && !GUI::Ask(HT_ConfirmOverwrite, GUI::FormatText(0, HT_ConfirmOverwrite, name))) {
        return false;
    }
    try {
        // Lives until the end of the try block, so it is gone before either message appears.
        const GUI::BusyIndicatorC busy;
        IfcLogger logger(path);
        const GSV::SelectionC* selection = GetSelection();
        // The selection can be null, for instance when there is no map to take it from; this
        // counts as nothing selected.
        if (selection != nullptr && selection->GetCount(GSV::OT_Ifc) > 0) {
            WriteSelected(logger, ifcEngine, *selection);
        } else {
            logger.WriteContainer(ifcEngine, ifcEngine->GetRoot());
        }
        // Closed explicitly inside the try block, so that an IOException raised on closing is
        // reported as well and no success is announced.
        logger.Close();
    } catch (const IO::IOException& error) {
        GUI::Tell(8012, GUI::FormatText(AT_AppId, M_PCC_EXCEPTION_IO_TOK, error.m_strMessage),
                  GUI::MessageDialogC::MT_Error);
        return false;
    }
    StringC text;
    text.Format("Created file '%s'", path);
    GUI::Tell(0, text, GUI::MessageDialogC::MT_Information);
    API::Log(CHANNEL, 3, "LogIfcCommand");
    return true;
}

}  // namespace PCC
