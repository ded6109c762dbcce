#pragma once

#include "GTK_FileModel.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_ComboLineCtrl.h"
#include "GUI_Controller.h"

namespace GTK {

/// The box of a file choice; its list is the file management screen.
class GtkFileComboBoxC : public GUI::ComboBoxDynCtrlC, public GUI::ControllerC {
public:
    explicit GtkFileComboBoxC(GtkFileModelC* model);
    ~GtkFileComboBoxC() override;

    GtkFileModelC& GetFileModel() const;

    GUI::ListIteratorC* CreateListIterator() override;
    void PositionList(int = 0) override;
    void RaiseEvent(int code) override;
    GUI::TableDialogC* OpenSelection() override;
    void OnActiveControllerClosed(int id, int exitCode) override;
};

/// Choice of an existing file in one folder of the memory devices. What is set here counts from the moment the line is
/// first shown. Observers get EV_Chosen.
class GtkFileComboLineC : public GUI::ComboLineCtrlC, public GUI::ModelHandlerC {
public:
    GtkFileComboLineC(int device, const StringC& folder, const StringC& extension, const StringC& namePrefix = L"*");

    StringC GetSelectedFilePath() const;  ///< empty when no file is chosen
    StringC GetSelectedFileName() const;  ///< as shown
    void SetSelectedFileName(const StringC& name);
    bool IsFileMissing() const;  ///< the one that was selected isn't there, and the user has chosen no other
    int GetDevice() const;       ///< on which the chosen file lies

    GtkFileModelC* GetFileModel() const;
    StringC GetFolder() const { return GetFileModel()->m_strFolder; }
    StringC GetExtension() const { return GetFileModel()->m_strExtension; }
    StringC GetPrefix() const { return GetFileModel()->m_strPrefix; }

    void SetFolder(StringC folder);  ///< below the device's root, with either separator
    void SetExtension(const StringC& extension) { GetFileModel()->m_strExtension = extension; }
    void SetPrefix(const StringC& prefix) { GetFileModel()->m_strPrefix = prefix; }
    void SetDevice(int device) { GetFileModel()->m_iDevice = device; }
    void SetTitle(const StringC& title) { GetFileModel()->m_strTitle = title; }  ///< of the management screen
    void SetAllowDelete(bool allow) { GetFileModel()->m_bAllowDelete = allow; }
    void SetOfferNone(bool offer) { GetFileModel()->m_bOfferNone = offer; }  ///< no file is a choice like the others
    void SetShowExtension(bool show) { GetFileModel()->m_bShowExtension = show; }
    /// The files that make up one set, such as "shp shx dbf": copied together.
    void SetFixedExtension(const StringC& extensions) { GetFileModel()->m_strCopyExtensions = extensions; }
    /// Deleting a file deletes the others of its set.
    void SetNameMode(bool on) { GetFileModel()->m_bDeleteByPrefix = on; }

private:
    GtkFileComboBoxC* GetBox() const { return static_cast<GtkFileComboBoxC*>(GetInputCtrl()); }
};

}  // namespace GTK
