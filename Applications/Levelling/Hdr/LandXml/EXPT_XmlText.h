#pragma once

#include "API_String.h"

#include <string>
#include <vector>

namespace EXPT {

/// An XML document in the making, UTF-8, each element on a line of its own. Texts are escaped here and nowhere else.
class XmlTextC {
public:
    void AddLine(const std::string& line) { m_strText += line + '\n'; }

    /// The attributes follow at once.
    XmlTextC& Start(const char* element);
    XmlTextC& Add(const char* attribute, const std::string& utf8);
    XmlTextC& Add(const char* attribute, const char* utf8) { return Add(attribute, std::string(utf8)); }
    XmlTextC& Add(const char* attribute, const StringC& value) { return Add(attribute, value.ToUtf8()); }
    /// With its own text in place of further elements.
    void End(const std::string& text);
    void End();

    const std::string& GetText() const { return m_strText; }
    /// Long documents aren't copied.
    std::string TakeText() { return std::move(m_strText); }

private:
    std::string m_strText;
    std::vector<std::string> m_open;  ///< from the root
    bool m_bTagOpen = false;          ///< attributes may follow
};

}  // namespace EXPT
