#pragma once

#include "API_String.h"
#include "IfcEngine.h"
#include "PCC_ReferenceComposite.h"
#include "UTL_Command.h"

#include <memory>

namespace GSV {
class SelectionC;
}

namespace PCC {

class IfcConverter;
class ProgressI;

/// Makes one reference of the selected objects of the building model, or when none is selected of all that the user
/// hasn't hidden.
class CmdCreateRefFromIfcs : public UTL::CommandI {
public:
    enum StatusT {
        ST_Made = 0,
        ST_Undecided = 1,
        ST_Cancelled = 2,
        ST_TooManyElements = 4,
        ST_NoElements = 5,
    };

    explicit CmdCreateRefFromIfcs(GSV::SelectionC* selection);

    /// False when there is nothing to convert, or not enough memory for it: see GetStatus.
    bool CanExecute() const override;
    /// Shows its progress, and a message when nothing was made.
    bool Execute() override;

    int GetStatus() const { return m_iStatus; }
    /// Null before Execute.
    std::unique_ptr<ReferenceComposite> TakeResult();
    const StringC& GetReferenceName() const { return m_strName; }

private:
    unsigned GetSelectedCount() const;
    bool HasEnoughMemory(unsigned count) const;
    bool ConvertSelected(IfcConverter& converter, ProgressI& progress);
    void ConvertAll(IfcConverter& converter, ProgressI& progress);
    void ConvertIfcObject(IfcConverter& converter, IfcObjectApi& object);
    bool Finish();

    GSV::SelectionC* m_pSelection;
    IfcEngineI* m_ifcEngine;
    std::shared_ptr<const void> m_pModel = KeepIfcObjects();  ///< the progress runs the event loop
    mutable int m_iStatus = ST_Undecided;
    int m_iHiddenCount = 0;  ///< of the objects that were left out
    std::unique_ptr<ReferenceComposite> m_pReference;
    StringC m_strName;
};

/// Tells the user why there is no reference; nothing when he cancelled it himself.
void ShowIfcConversionMessage(const CmdCreateRefFromIfcs& command);

}  // namespace PCC
