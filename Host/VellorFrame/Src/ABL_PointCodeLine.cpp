/*
 * Lets the user choose one of the job's point codes or type another name, and keeps the box and
 * the survey model in step. Input goes from the box through RaiseEvent into the model; changes of
 * the model come back through the observer and ShowCode. CodeListC supplies the rows and marks a
 * name that the job lacks, on which depends whether callers also get the text input.
 */
#include "ABL_PointCodeLine.h"

#include "ABL_AppSystemInfo.h"
#include "ABL_PointCodes.h"
#include "ABL_SurveyModel.h"
#include "API_HostTexts.h"
#include "GUI_ComboBoxDynCtrl.h"
#include "GUI_EditStringCtrl.h"
#include "GUI_ListIterator.h"

#include <nlohmann/json.hpp>

namespace ABL {
namespace {

constexpr int codeTyped = 20;

// Observers of the box and of the line get the same number for typed input; other events pass
// unchanged.
int ToObserverCode(int event)
{
    return event == GUI::EV_Entered ? codeTyped : event;
}

/// The job's codes, and behind them the name that was searched for last, when the job lacks it.
class CodeListC : public GUI::ListIteratorC {
public:
    CodeListC() { Read(); }

    bool Advance() override { return m_uRow + 1 < m_codes.size() ? (++m_uRow, true) : false; }
    bool StepBack() override { return m_uRow > 0 ? (--m_uRow, true) : false; }
    void Reset(bool toEnd) override { m_uRow = toEnd && !m_codes.empty() ? m_codes.size() - 1 : 0; }
    bool IsAtBegin() override { return m_uRow == 0; }
    bool IsAtEnd() override { return m_uRow + 1 >= m_codes.size(); }
    int GetItemCount() override { return static_cast<int>(m_codes.size()); }
    bool IsEmpty() override { return m_codes.empty(); }
    const StringC& GetElementStr() override { return m_uRow < m_codes.size() ? m_codes[m_uRow] : m_strNoText; }

    // An exact search always succeeds, because a missing text is appended as the foreign last row.
    // The nearest one needs the codes in ascending order and fails when all of them sort before
    // the text.
    bool Search(const StringC& text, bool nearest) override
    {
        // Drops the foreign name of the search before, so there is at most one and the sorted part
        // stays free of it.
        Read();
        const auto end = m_codes.end();
        auto found = nearest ? std::lower_bound(m_codes.begin(), end, text) : std::find(m_codes.begin(), end, text);
        if (found == end && nearest) {
            return false;
        }
        if (found == end) {
            m_codes.push_back(text);
            m_bForeign = true;
            // Appending may move the vector's storage, so the iterators from before can't be used
            // any more.
            found = m_codes.end() - 1;
        }
        m_uRow = found - m_codes.begin();
        EndNone();
        return true;
    }

    /// The job may have got further codes.
    void Update()
    {
        // Has to be a copy: GetElementStr refers into m_codes, which Read replaces.
        const StringC present = GetElementStr();
        const bool isNone = IsNoneSelected();
        Read();
        if (isNone || present.IsEmpty()) {
            m_uRow = 0;
        } else {
            // Finds the text and not the row: when a new code sorts in front, row 2 becomes row 3.
            // A foreign name is appended again.
            Search(present, false);
        }
    }

    bool HasCode(const StringC& name) const
    {
        // Leaves out the foreign last row; otherwise each name once searched for would pass as a
        // code of the job.
        const auto end = m_codes.end() - (m_bForeign ? 1 : 0);
        return std::find(m_codes.begin(), end, name) != end;
    }

    /// The job's code for a typed name: nobody minds capitals on a phone, and a second "weld" would have no attributes.
    StringC GetSpelling(const StringC& typed) const
    {
        const auto end = m_codes.end() - (m_bForeign ? 1 : 0);
        const auto same = [&typed](const StringC& code) { return code.CompareNoCase(typed) == 0; };
        // An exact match wins over one that differs in capitals: with "WELD" and "Weld" in the
        // job, a typed "Weld" stays as it is. Here end means that the typed name is kept.
        const auto found = HasCode(typed) ? end : std::find_if(m_codes.begin(), end, same);
        return found == end ? typed : *found;
    }

private:
    void Read()
    {
        m_codes = GetPointCodes();
        m_bForeign = false;
    }

    std::vector<StringC> m_codes;
    bool m_bForeign = false;  ///< the last one is not the job's
    size_t m_uRow = 0;
    StringC m_strNoText;
};

SurveyModelC* GetSurveyModel(const GUI::ModelHandlerC& handler)
{
    return dynamic_cast<SurveyModelC*>(handler.GetModel());
}

}  // namespace

// The box of the line. It writes chosen and entered codes into the model of the handler, which it
// asks anew at each event, since the model may change or be null.
class PointCodeLineC::BoxC final : public GUI::ComboBoxDynCtrlC {
public:
    explicit BoxC(GUI::ModelHandlerC& handler) : m_handler(handler) { InitList(true); }

    GUI::ListIteratorC* CreateListIterator() override { return new CodeListC; }

    GUI::TableDialogC* OpenSelection() override
    {
        // Reads the codes again before the list opens, so those added since the last look are
        // offered.
        GetCodes().Update();
        return ComboBoxDynCtrlC::OpenSelection();
    }

    bool HasForeignCode() const { return !IsEmpty() && !GetCodes().HasCode(GetSelectedStr()); }

    void Describe(nlohmann::json& state, int firstRow, int rows) const override
    {
        ComboBoxDynCtrlC::Describe(state, firstRow, rows);
        state["takesNew"] = true;
    }

    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override
    {
        const bool hasText = !arguments.empty() && arguments[0].is_string();
        StringC text = hasText ? StringC(arguments[0].get<std::string>()) : StringC();
        text.Trim();  // keyboards on the screen add a blank to each word
        // Choosing is limited to codes of the job and the text for none, with exact spelling; only
        // Enter takes new names.
        if (call == "Choose" && hasText && text != StringC(0, HT_None) && !GetCodes().HasCode(text)) {
            error = "The job has no such code.";
            return false;
        }
        if (call != "Enter") {
            return ComboBoxDynCtrlC::Operate(call, arguments, error);
        }
        // Enter doesn't reach the base class's Operate, so whether the box may be written has to
        // be asked here.
        if (!IsWritable(error)) {
            return false;
        }
        // With "Weld" in the job, " weld " is trimmed and becomes "Weld". A blank input selects
        // none.
        SetSelectedStr(text.IsEmpty() ? StringC(0, HT_None) : GetCodes().GetSpelling(text));
        SetInputChanged();
        // Goes through the override below, which hands the text to the model; the selection must
        // be set before.
        RaiseEvent(GUI::EV_Entered);
        return true;
    }

    void RaiseEvent(int code) override
    {
        SurveyModelC* model = GetSurveyModel(m_handler);
        if (model != nullptr && (code == GUI::EV_Chosen || code == GUI::EV_Entered)) {
            // The model has the code before the base class deals with the event, so whoever reads
            // the model from there on finds the new one.
            model->SetCode(GetSelectedStr());
        }
        ComboBoxDynCtrlC::RaiseEvent(code);
    }

protected:
    int GetObserverCode(int event) const override { return ToObserverCode(event); }

private:
    // The cast holds because CreateListIterator makes nothing but a CodeListC.
    CodeListC& GetCodes() const { return static_cast<CodeListC&>(*GetIterator()); }

    GUI::ModelHandlerC& m_handler;
};

/// The same name as a text input, for callers that tell typed codes from chosen ones. What they set goes to the box.
class PointCodeLineC::TypedC final : public GUI::EditStringCtrlC {
public:
    explicit TypedC(BoxC& box) : m_box(box) {}

    void SetInputChanged(bool changed) override
    {
        EditStringCtrlC::SetInputChanged(changed);
        // Passes on only a real difference, so marking the input without a new text leaves the
        // selection alone.
        if (GetString() != m_box.GetSelectedStr()) {
            m_box.SetSelectedStr(GetString());
        }
    }

private:
    BoxC& m_box;
};

// The box must exist before the text input, which keeps a reference to it; the order of the
// members in the class ensures that.
PointCodeLineC::PointCodeLineC()
    : ComboLineCtrlC(IC_ComboBoxDyn),
      m_pBox(new BoxC(*this)),
      m_pTyped(std::make_unique<TypedC>(*m_pBox)),
      m_modelObserver([this](int, int) { ShowCode(); })
{
    SetInputCtrl(m_pBox, IC_ComboBoxDyn);
    SetLabel(StringC(0, HT_Code));
    SetId(0);
}

// Stands here because the unique pointer can delete a TypedC only where that class is complete.
PointCodeLineC::~PointCodeLineC() = default;

bool PointCodeLineC::SetModel(GUI::ModelC* model)
{
    auto* survey = dynamic_cast<SurveyModelC*>(model);
    // A model of another type is refused and the present one stays; null is accepted and takes the
    // model away.
    if (model != nullptr && survey == nullptr) {
        return false;
    }
    // Detached first, so that the line no longer listens to the former model when the new one is
    // set.
    m_modelObserver.Detach();
    ModelHandlerC::SetModel(model);
    if (survey != nullptr) {
        m_modelObserver.Attach(survey->GetSubject());
    }
    ShowCode();
    return true;
}

void PointCodeLineC::Refresh()
{
    ShowCode();
    ComboLineCtrlC::Refresh();
}

GUI::EditStringCtrlC* PointCodeLineC::GetStringInputCtrl() const
{
    // A null return tells the caller that the code is one of the job's or that none is selected.
    if (!m_pBox->HasForeignCode()) {
        return nullptr;
    }
    const StringC code = m_pBox->GetSelectedStr();
    // The text input is filled only on demand, so it can lag behind the box until someone asks for
    // it.
    if (m_pTyped->GetString() != code) {
        m_pTyped->SetString(code);
    }
    return m_pTyped.get();
}

int PointCodeLineC::GetObserverCode(int event) const
{
    return ToObserverCode(event);
}

void PointCodeLineC::ShowCode()
{
    const SurveyModelC* model = GetSurveyModel(*this);
    if (model == nullptr) {
        // Without a model the box keeps what it shows.
        return;
    }
    const StringC code = model->GetCodeName();
    // An empty box counts as an empty code. Equal codes leave the selection untouched, also when
    // the change came from the box itself.
    if (code != (m_pBox->IsEmpty() ? StringC() : m_pBox->GetSelectedStr())) {
        m_pBox->SetSelectedStr(code.IsEmpty() ? StringC(0, HT_None) : code);
    }
}

}  // namespace ABL
