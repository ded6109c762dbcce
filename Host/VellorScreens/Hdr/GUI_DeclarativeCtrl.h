#pragma once

#include "GUI_Ctrl.h"
#include "GUI_Variant.h"

#include <vector>

namespace GUI {

/// Drawn by a document of the application from the properties that it is given: a histogram, a bull's-eye.
class VELLOR_EXPORT DeclarativeCtrlC : public CtrlC {
public:
    explicit DeclarativeCtrlC(const StringC& address);

    void AddProperty(int number, const char* name);
    bool SetProperty(int number, const VariantC& value);  ///< false for an unknown number
    VariantC GetProperty(int number) const;

    /// (number, 0) after the document changed a property itself.
    OBS::SubjectC* GetNotifySubject() { return &m_notifySubject; }

    bool AcceptsFocus() const override { return false; }

    void Describe(nlohmann::json& state, int firstRow, int rows) const override;
    bool Operate(const std::string& call, const nlohmann::json& arguments, std::string& error) override;

private:
    struct PropertyT {
        int m_iNumber;
        std::string m_strName;
        VariantC m_value;
    };
    PropertyT* FindProperty(int number);

    StringC m_strAddress;
    std::vector<PropertyT> m_properties;
    OBS::SubjectC m_notifySubject;
};

}  // namespace GUI
