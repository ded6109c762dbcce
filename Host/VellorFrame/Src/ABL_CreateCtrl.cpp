/*
 * Makes the lines of a dialog from their kind numbers and gives the text token that names each
 * kind. Both look in one registry, which holds the host's own kinds from the start and takes more
 * through RegisterCtrl.
 */
#include "ABL_CreateCtrl.h"

#include "ABL_CtrlKinds.h"
#include "ABL_PointCodeLine.h"
#include "ABL_PointIdLine.h"
#include "ABL_Registry.h"
#include "API_HostTexts.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_TextCtrl.h"

namespace ABL {
namespace {

struct CtrlMakerT {
    GUI::BaseCtrlC* (*m_pMake)(GUI::ModelC*) = nullptr;
    int m_iToken = 65535;

    bool operator==(const CtrlMakerT&) const = default;
};

template <class LineT>
GUI::BaseCtrlC* MakeLine(GUI::ModelC* model)
{
    // Owned here until the model is accepted: a line that refuses it is deleted and the caller
    // gets null.
    auto line = std::make_unique<LineT>();
    return model != nullptr && line->SetModel(model) ? line.release() : nullptr;
}

// Needs no model, so these kinds can be made with a null one too.
GUI::BaseCtrlC* MakeEmptyLine(GUI::ModelC*)
{
    return new GUI::TextCtrlC;
}

RegistryT<CtrlMakerT>& Makers()
{
    // The lambda runs once, on first use, so the host's kinds are there before a lookup or another
    // registration.
    static auto& registry = *[] {
        auto* makers = new RegistryT<CtrlMakerT>;
        makers->Add(SMC_TYP_UnusedLine, {&MakeEmptyLine, HT_NotUsed});
        makers->Add(SMC_TYP_Separator, {&MakeEmptyLine, HT_Separator});
        makers->Add(SMC_TYP_PointId, {&MakeLine<PointIdLineC>, HT_PointId});
        makers->Add(SMC_TYP_PointCode, {&MakeLine<PointCodeLineC>, HT_Code});
        return makers;
    }();
    return registry;
}

/// Only the host's own lines have numbers here.
CtrlMakerT FindMaker(int kind, int applicationId)
{
    return applicationId == 0 ? Makers().Find(kind) : CtrlMakerT();
}

}  // namespace

GUI::BaseCtrlC* CreateCtrl(int kind, GUI::ModelC* model, int applicationId)
{
    const CtrlMakerT maker = FindMaker(kind, applicationId);
    GUI::BaseCtrlC* const made = maker.m_pMake != nullptr ? maker.m_pMake(model) : nullptr;
    // The cast also gives null when nothing was made. A line that brings its own label keeps it;
    // only an empty one gets the text of its kind.
    auto* const line = dynamic_cast<GUI::ComboLineCtrlC*>(made);
    if (line != nullptr && line->GetLabel().IsEmpty()) {
        line->SetLabel(StringC(0, maker.m_iToken));
    }
    return made;
}

int GetCtrlToken(int kind, int applicationId)
{
    return FindMaker(kind, applicationId).m_iToken;
}

bool RegisterCtrl(int kind, GUI::BaseCtrlC* (*make)(GUI::ModelC*), int token)
{
    return Makers().Add(kind, {make, token});
}

std::vector<int> GetCtrlKinds()
{
    return Makers().GetIds();
}

}  // namespace ABL
