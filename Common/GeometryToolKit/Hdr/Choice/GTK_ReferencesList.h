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

    /// False reads only when the job or what the model offers has changed. The chosen line stays chosen.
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

    // Rows only, not the lines in the job, until the list is read again.
    bool Delete() override { return DeleteRow(); }
    std::shared_ptr<GtkReferenceRowDataC> TakeRowData(int index);  ///< null when there is no such row
    /// By name, before lines of the same name; or at the end.
    bool AddRowData(std::shared_ptr<GtkReferenceRowDataC> row, bool append = false);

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
    auto GetFirstLine() { return m_vecRowData.begin() + (HasNoneRow() ? 1 : 0); }
    bool HasNoneRow() const;
    void SortRows();

    /// What the rows depend on.
    struct SourceT {
        unsigned m_uRevision;
        bool m_b2DOnly;
        bool m_bPolylinesOnly;
        bool m_bNoneOption;
        bool operator==(const SourceT&) const = default;
    };

    GUI::ModelHandlerC m_model;
    std::optional<SourceT> m_source;  ///< of the present rows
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
