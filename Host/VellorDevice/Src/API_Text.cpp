#include "API_Text.h"

#include "API_CodePage.h"
#include "API_File.h"
#include "API_TextTables.h"

#include <fstream>

namespace API {
namespace {

constexpr int hostId = 0;

struct TextT {
    std::wstring m_strName;
    std::optional<std::wstring> m_wording;
};

using TableT = std::unordered_map<int, TextT>;

using NamesT = std::map<int, std::wstring>;

// By application id. Tokens are registered before main runs and withdrawn while libraries unload, so neither is ever
// destroyed.
std::map<int, NamesT>& RegisteredNames()
{
    static auto* names = new std::map<int, NamesT>;
    return *names;
}

std::map<int, TableT>& FileTexts()
{
    static auto* texts = new std::map<int, TableT>;
    return *texts;
}

/// "number NAME = wording"; the name may be missing, and a line without "=" has no wording.
void ReadLine(const std::wstring& line, TableT& table)
{
    wchar_t* end = nullptr;
    const long number = std::wcstol(line.c_str(), &end, 10);
    if (end == line.c_str()) {
        return;
    }
    const std::size_t equals = std::min(line.find(L'='), line.size());
    StringC name(std::wstring(static_cast<const wchar_t*>(end), line.c_str() + equals));
    name.Trim();
    TextT text{name.c_str(), std::nullopt};
    if (equals < line.size()) {
        std::wstring wording = line.substr(equals + 1);
        if (wording.starts_with(L' ')) {
            wording.erase(0, 1);
        }
        for (std::size_t i = wording.find(L"\\n"); i != wording.npos; i = wording.find(L"\\n", i)) {
            wording.replace(i, 2, L"\n");
        }
        text.m_wording = std::move(wording);
    }
    table[static_cast<int>(number)] = std::move(text);
}

const TableT& GetFileTexts(int applicationId)
{
    const auto [entry, fresh] = FileTexts().try_emplace(applicationId);
    if (fresh) {
        std::ifstream file(GetResourceFolder() / "texts" / (std::to_string(applicationId) + ".txt"));
        for (std::string line; std::getline(file, line);) {
            if (line.ends_with('\r')) {
                line.pop_back();
            }
            ReadLine(FromNarrow(line), entry->second);
        }
    }
    return entry->second;
}

/// "K_FWT_ADD_ALL" becomes "Fwt add all": the first word only says where the text is shown.
std::wstring MakeReadable(const std::wstring& name)
{
    const std::size_t kind = name.find(L'_');
    StringC text(kind == name.npos ? name : name.substr(kind + 1));
    text.Replace(L'_', L' ');
    std::wstring readable = text.c_str();
    for (std::size_t i = 1; i < readable.size(); ++i) {
        if (readable[i] >= L'A' && readable[i] <= L'Z') {
            readable[i] += L'a' - L'A';
        }
    }
    return readable;
}

std::optional<std::wstring> FindOwnText(int applicationId, int token)
{
    const TableT& file = GetFileTexts(applicationId);
    const auto inFile = file.find(token);

    const auto& registered = RegisteredNames();
    const auto application = registered.find(applicationId);
    if (application != registered.end()) {
        const auto name = application->second.find(token);
        if (name == application->second.end()) {
            return std::nullopt;
        }
        return inFile != file.end() && inFile->second.m_wording ? *inFile->second.m_wording
                                                                : MakeReadable(name->second);
    }
    if (inFile == file.end()) {
        return std::nullopt;
    }
    return inFile->second.m_wording ? *inFile->second.m_wording : MakeReadable(inFile->second.m_strName);
}

}  // namespace

std::optional<std::wstring> FindText(int applicationId, int token)
{
    // Monitoring asks for some of its texts by the id under which it stores its records.
    constexpr int monitoringRecords = 15030;
    constexpr int monitoring = 2299;

    if (token == noToken) {
        return std::nullopt;
    }
    auto text = FindOwnText(applicationId == monitoringRecords ? monitoring : applicationId, token);
    return text || applicationId == hostId ? text : FindOwnText(hostId, token);
}

bool IsTextServiceAvailable()
{
    return true;
}

void RegisterTexts(int applicationId, int first, int last, const StringC* names)
{
    auto& own = RegisteredNames()[applicationId];
    own.clear();
    for (int token = first; token <= last; ++token) {
        own[token] = names[token - first].c_str();
    }
}

void WithdrawTexts(int applicationId)
{
    RegisteredNames().erase(applicationId);
}

}  // namespace API
