/*
 * Keeps orders of the code buttons in a system archive that is read on construction and written
 * whole after a change. Save copies the merged order into a named entry, while Use copies a named
 * entry into the nameless one.
 */
#include "ABL_CodeTemplates.h"

#include "ABL_PointCodes.h"
#include "CPI_SystemArchive.h"

namespace ABL {
namespace {

constexpr int ARCHIVE_ID = 3;

}  // namespace

// The archive: name, number of codes and the codes of each.

CodeTemplatesC::CodeTemplatesC()
{
    CPI::SystemArchiveC archive(0, ARCHIVE_ID);
    if (!archive.Load()) {
        return;
    }
    TemplateT entry;
    int count = 0;
    while (archive.Read(entry.m_strName) && archive.Read(count)) {
        entry.m_codes.clear();
        // Codes read before the archive ends early are kept; a count of 0 or less reads none.
        for (StringC code; count > 0 && archive.Read(code); --count) {
            entry.m_codes.push_back(code);
        }
        m_templates.push_back(entry);
    }
}

bool CodeTemplatesC::Store() const
{
    CPI::SystemArchiveC archive(0, ARCHIVE_ID);
    for (const TemplateT& entry : m_templates) {
        archive.Write(entry.m_strName);
        archive.Write(static_cast<int>(entry.m_codes.size()));
        for (const StringC& code : entry.m_codes) {
            archive.Write(code);
        }
    }
    return archive.Store();
}

std::vector<StringC>& CodeTemplatesC::Find(const StringC& name)
{
    for (TemplateT& entry : m_templates) {
        if (entry.m_strName == name) {
            return entry.m_codes;
        }
    }
    // An unknown name gets an empty entry. Adding it may move the others, so references from
    // earlier calls must not be used afterwards.
    return m_templates.emplace_back(TemplateT{name, {}}).m_codes;
}

std::vector<StringC> CodeTemplatesC::GetNames() const
{
    std::vector<StringC> names;
    for (const TemplateT& entry : m_templates) {
        if (!entry.m_strName.IsEmpty()) {
            names.push_back(entry.m_strName);
        }
    }
    return names;
}

bool CodeTemplatesC::Save(const StringC& name)
{
    const std::vector<StringC> codes = GetCodes();
    Find(name) = codes;
    return Store();
}

bool CodeTemplatesC::Use(const StringC& name)
{
    // A copy, since the second Find may add the nameless entry and move the vector's elements.
    const std::vector<StringC> codes = Find(name);
    Find(StringC()) = codes;
    return Store();
}

std::vector<StringC> CodeTemplatesC::GetCodes() const
{
    std::vector<StringC> rest = GetPointCodes();
    std::vector<StringC> codes;
    for (const TemplateT& entry : m_templates) {
        if (entry.m_strName.IsEmpty()) {
            for (const StringC& code : entry.m_codes) {
                // Only codes that the job has are taken, and each once: the order B, X, A with the
                // job's codes A, B, C gives B, A, C.
                if (std::erase(rest, code) > 0) {
                    codes.push_back(code);
                }
            }
        }
    }
    codes.insert(codes.end(), rest.begin(), rest.end());
    return codes;
}

}  // namespace ABL
