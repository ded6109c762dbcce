#pragma once

#include "API_String.h"
#include "GUI_Model.h"

namespace GTK {

class GtkFileListIteratorC;

/// What a file choice and its management screen share.
class GtkFileModelC : public GUI::ModelC {
public:
    StringC m_strTitle = L"Select File";
    StringC m_strActivationMessage;  ///< shown each time the management screen comes up
    bool m_bAllowDelete = false;
    bool m_bOfferNone = false;
    bool m_bShowExtension = false;
    bool m_bDeleteByPrefix = false;  ///< with a file its companions go: same name, any extension
    StringC m_strFolder;             ///< below the device's root
    StringC m_strExtension;          ///< without dot; "*" or empty for all
    StringC m_strPrefix;             ///< beginning of the names; "*" or empty for all
    StringC m_strInitialName;        ///< selected when the list is made
    bool m_bFileMissing = false;     ///< that one isn't there, and no other was chosen
    StringC m_strCopyExtensions;     ///< what is copied for a name, separated by blanks; empty: no copying
    int m_iDevice = 0;
    GtkFileListIteratorC* m_pResultList = nullptr;  ///< its current row is the choice; the combo box's
};

}  // namespace GTK
