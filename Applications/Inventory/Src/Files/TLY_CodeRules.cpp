/*
 * Converts between code-rules XML and the codelist with its attributes, conditions and filters.
 * Reading walks down the tree with ForEachChild and builds each object from the inside out, so a
 * parent receives finished children. Saving builds the whole tree with AddElement before it opens
 * the output. A required text that is empty ends either direction with a CodeRulesErrorC, whose
 * number tells which one was missing.
 */
#include "TLY_CodeRules.h"

#include "GMAT_DateTime.h"
#include "XML_Parser.h"
#include "XML_Writer.h"

#include <stdexcept>

namespace TLY {
namespace {

using ElementT = XML::AnyXMLDocObjectC;

// The parent itself keeps the place of the walk, so visit must not start another walk over the
// same parent. Walks over the child it receives are fine, and the nested readers rely on that.
// Children with other names are skipped without an error.
template <class VisitT>
void ForEachChild(ElementT& parent, const wchar_t* name, VisitT visit)
{
    for (auto child = parent.GetFirstChild(); !child.IsNull(); child = parent.GetNextChild()) {
        auto& element = static_cast<ElementT&>(*child.Get());
        if (element.GetName() == StringC(name)) {
            visit(element);
        }
    }
}

// Hands the text back so that the check can stand inside an expression. The exception ends the
// whole reading or saving, not just the current element.
StringC NotEmpty(const StringC& text, unsigned number, TextT message)
{
    if (text.IsEmpty()) {
        throw CodeRulesErrorC{number, message};
    }
    return text;
}

StringC ReadValue(const ElementT& element, const char* attribute)
{
    return NotEmpty(element.GetAttribute(attribute), 8404, M_RulesNoValue);
}

// Fills the part that conditions and filters have in common. The parent name is required, but the
// list may be missing or empty, which leaves the rule without values. A value element with an
// empty "value" attribute is an error here, before AddValue could drop it silently.
void ReadRule(ElementT& element, const wchar_t* listName, const wchar_t* valueName, AttributeRuleC& rule)
{
    rule.SetParentAttributeName(NotEmpty(element.GetAttribute("parentName"), 8405, M_RulesNoParentName));
    ForEachChild(element, listName, [&](ElementT& list) {
        ForEachChild(list, valueName, [&](const ElementT& value) { rule.AddValue(ReadValue(value, "value")); });
    });
}

AttributeC ReadAttribute(ElementT& element)
{
    AttributeC attribute(NotEmpty(element.GetText(), 8403, M_RulesNoName));
    ForEachChild(element, L"Display", [&attribute](ElementT& display) {
        // One walk for each kind: within a kind the order counts.
        ForEachChild(display, L"Condition", [&attribute](ElementT& child) {
            AttributeParentConditionC condition;
            ReadRule(child, L"parentConditionList", L"parentList", condition);
            attribute.AddAttributeParentCondition(condition);
        });
        ForEachChild(display, L"Filter", [&attribute](ElementT& child) {
            AttributeChoiceListFilterC filter;
            ReadRule(child, L"textChoiceList", L"textList", filter);
            // Only filters carry a parent value, so it is read here and not in ReadRule.
            filter.SetParentAttributeValue(NotEmpty(child.GetAttribute("parentValue"), 8406, M_RulesNoParentValue));
            attribute.AddAttributeChoiceListFilter(filter);
        });
    });
    return attribute;
}

CodeMappingC ReadCodeMapping(ElementT& element)
{
    CodeMappingC mapping;
    mapping.SetApplicationName(NotEmpty(element.GetAttribute("applicationName"), 8451, M_RulesNoApplication));
    // The internal name is required, but an empty codelist name is accepted; IsDefined then
    // reports the parameter as undefined.
    ForEachChild(element, L"Param", [&mapping](const ElementT& parameter) {
        mapping.AddParameter({ReadValue(parameter, "internalName"), parameter.GetAttribute("codelistName")});
    });
    return mapping;
}

/// The parent's from then on.
ElementT& AddElement(ElementT& parent, const wchar_t* name, const StringC& text = StringC())
{
    auto* element = new ElementT;
    element->SetName(name);
    element->SetText(text);
    // The reference returned below stays usable only while the parent holds the child.
    parent.AddChild(XML::RGCRefC<XML::DocObjectC>(element));
    return *element;
}

ElementT& AddRule(ElementT& display, const wchar_t* name, const AttributeRuleC& rule, const wchar_t* listName,
                  const wchar_t* valueName)
{
    ElementT& element = AddElement(display, name);
    element.SetAttribute("parentName", NotEmpty(rule.GetParentAttributeName(), 8407, M_RulesUnwrittenNoParentName));
    // A rule without values gets no list element at all, which ReadRule accepts.
    if (!rule.GetValues().empty()) {
        ElementT& list = AddElement(element, listName);
        for (const StringC& value : rule.GetValues()) {
            AddElement(list, valueName).SetAttribute("value", value);
        }
    }
    return element;
}

void AddAttribute(ElementT& code, const AttributeC& attribute)
{
    ElementT& element = AddElement(code, L"CodeAttribute", attribute.GetName());
    // Without conditions and filters the attribute is written with its name alone, and reading
    // gives the same empty lists.
    if (attribute.GetParentConditions().empty() && attribute.GetChoiceListFilters().empty()) {
        return;
    }
    ElementT& display = AddElement(element, L"Display");
    for (const AttributeParentConditionC& condition : attribute.GetParentConditions()) {
        AddRule(display, L"Condition", condition, L"parentConditionList", L"parentList");
    }
    for (const AttributeChoiceListFilterC& filter : attribute.GetChoiceListFilters()) {
        AddRule(display, L"Filter", filter, L"textChoiceList", L"textList")
            .SetAttribute("parentValue",
                          NotEmpty(filter.GetParentAttributeValue(), 8408, M_RulesUnwrittenNoParentValue));
    }
}

// The fraction of the second is cut off, not rounded, so 59.9 gives 59 and the text cannot show a
// 60th second.
StringC GetTimeStamp()
{
    long year = 0, month = 0, day = 0, hour = 0, minute = 0;
    double second = 0.0;
    GMAT::SplitDateTime(GMAT::Now(), year, month, day, hour, minute, second);
    StringC text;
    text.Format(L"%4d-%02d-%02dT%02d:%02d:%02d", year, month, day, hour, minute, static_cast<int>(second));
    return text;
}

}  // namespace

// Gives either the complete rules or an exception, never a part of them.
CodeRulesT ReadCodeRules(const StringC& path)
{
    XML::ParserC parser(path);
    const auto document = parser.Parse();
    if (document.IsNull()) {
        throw CodeRulesErrorC{8400, M_RulesUnusable};
    }
    auto& root = static_cast<ElementT&>(*document.Get());
    // The version must match exactly. A file without one is reported as unusable, a file with
    // another one as a version problem, with the version found for the message.
    if (const StringC version = root.GetAttribute("version"); version != StringC(CodeRulesT::VERSION)) {
        throw CodeRulesErrorC{8409, version.IsEmpty() ? M_RulesUnusable : M_RulesVersion, version};
    }
    CodeRulesT rules;
    // Several AttributeRules sections are gathered into one codelist, in the order of the file.
    ForEachChild(root, L"AttributeRules", [&rules](ElementT& codes) {
        ForEachChild(codes, L"Code", [&rules](ElementT& element) {
            CodeC code(NotEmpty(element.GetText(), 8403, M_RulesNoName));
            ForEachChild(element, L"CodeAttribute", [&](ElementT& child) { code.AddAttribute(ReadAttribute(child)); });
            rules.m_codelist.AddCode(code);
        });
    });
    ForEachChild(root, L"CodeMapping",
                 [&rules](ElementT& element) { rules.m_codeMappings.push_back(ReadCodeMapping(element)); });
    return rules;
}

// Takes only the codelist, so the file gets no CodeMapping elements, even if the codes came from a
// file that had some.
void SaveCodeRules(const StringC& path, const CodelistC& codelist)
{
    ElementT root;
    root.SetName(L"CodeRules");
    root.SetAttribute("version", CodeRulesT::VERSION);
    root.SetAttribute("company", L"Vornal Tesmark Ltd");
    root.SetAttribute("timeStamp", GetTimeStamp());
    ElementT& codes = AddElement(root, L"AttributeRules");
    for (const CodeC& code : codelist.GetCodes()) {
        ElementT& element = AddElement(codes, L"Code", code.GetName());
        for (const AttributeC& attribute : code.GetAttributes()) {
            AddAttribute(element, attribute);
        }
    }
    // The tree is complete at this point. A rule without its parent name or value has already
    // thrown, before the writer touched the path.
    try {
        XML::WriterC writer(path);
        root.Write(writer);
        // Finishing belongs inside the try block, so that a failure at the very end is reported as
        // not written too.
        writer.Finish();
    } catch (const std::runtime_error&) {
        throw CodeRulesErrorC{8453, M_NotWritten};
    }
}

}  // namespace TLY
