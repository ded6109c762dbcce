#pragma once

#include "GTK_ReferenceRowData.h"
#include "GUI_ListDynCtrl.h"
#include "GUI_ModelHandler.h"

#include <optional>

namespace GTK {

class GtkModelC;

/// The lines and areas of the model's job, by name. Puts itself into the model and takes itself out at its end.
class VELLOR_EXPORT GtkReferencesListIteratorC : public RowDataListIteratorC {
public:
    explicit GtkReferencesListIteratorC(GtkModelC* model);
    ~GtkReferencesListIteratorC() override;
    GtkReferencesListIteratorC(const GtkReferencesListIteratorC&) = delete;
    GtkReferencesListIteratorC& operator=(const GtkReferencesListIteratorC&) = delete;

    /// False reads only when the job has changed. The chosen line stays chosen.
    void Refresh(bool reload) override;
    bool Search(const StringC& name, bool nearest = false) override;
    bool SearchUnique(const StringC& key, bool nearest = false) override;
    const StringC& GetElementStr() override;
    const StringC& GetUniqueStr() override;
    bool SelectFeature(const ODM::DbDatabaseC* job, unsigned featureId);

    /// What kind of line the current row is.
    const StringC& GetTypeText();

    GtkReferenceRowDataC* GetReferenceRowData() const { return GetRowOf<GtkReferenceRowDataC>(); }
    GtkReferenceRowDataC* GetReferenceRowData(int index) const { return GetRowOf<GtkReferenceRowDataC>(index); }

protected:
    GtkModelC& GetGtkModel() const;
    /// Null for a line that the model does not offer.
    std::shared_ptr<GtkReferenceRowDataC> CreateRowDataWithFeature(const ODM::DbFeatureRefC& feature,
                                                                   ODM::DbDatabaseC* job) const;
    /// Changes whenever the rows have to be read again.
    virtual unsigned GetRevision() const;
    virtual void ReadRows();

private:
    void AddNoneRow();
    void SortRows();

    GUI::ModelHandlerC m_model;
    std::optional<unsigned> m_revision;  ///< of the rows
    StringC m_strNoText;
};

class GtkReferencesListCtrlC : public GUI::ListDynCtrlC {
public:
    explicit GtkReferencesListCtrlC(GtkModelC* model);

    void RefreshList(bool reload);
    bool FillRow(GUI::ListIteratorC* list, GUI::ListRowC* row) override;
    GUI::ListIteratorC* GetListIterator() override;

private:
    GUI::ModelHandlerC m_model;
};

}  // namespace GTK
