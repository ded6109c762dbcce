/*
 * Holds a boost property tree and walks the children of one of its nodes as a list. ReadInfo and
 * ReadXml fill the tree, SetKey picks the node, and the other moves work among its children. Each
 * change of position ends in Stand, which renews the cached key. Writing puts out the whole tree,
 * whichever node is picked.
 */
#include "FWT_PropertyTreeIterator.h"

#include "API_Log.h"
#include "FWT_Texts.h"

#include <boost/property_tree/info_parser.hpp>
#include <boost/property_tree/xml_parser.hpp>
#include <iterator>

namespace FWT {
namespace {

namespace tree = boost::property_tree;

}  // namespace

// Level and Current point into Tree, so this must not be copied or moved as it is.
struct PropertyTreeIterator::Data {
    tree::ptree Tree;
    tree::ptree* Level = &Tree;
    tree::ptree::iterator Current = Tree.begin();  ///< past the last child after that was deleted
    StringC Element;
};

PropertyTreeIterator::PropertyTreeIterator() : m_apData(std::make_unique<Data>()) {}

PropertyTreeIterator::~PropertyTreeIterator() = default;

/// Takes the key of the child on which it stands now.
void PropertyTreeIterator::Stand()
{
    Data& data = *m_apData;
    data.Element = data.Current == data.Level->end() ? StringC() : StringC(data.Current->first);
}

template <class ReadT>
bool PropertyTreeIterator::Read(const char* format, ReadT read)
{
    Data& data = *m_apData;
    bool isRead = true;
    // Leaves Level and Current dangling until SetKey sets them again below, which therefore has to
    // run after a failure too.
    data.Tree.clear();
    try {
        read(data.Tree);
    } catch (const tree::ptree_error& error) {
        API::Log(LOG, 6, "Error when reading %s: %.512s", format, error.what());
        data.Tree.clear();
        isRead = false;
    }
    SetKey("");
    return isRead;
}

bool PropertyTreeIterator::ReadInfo(std::istream& stream)
{
    return Read("info", [&stream](tree::ptree& root) { tree::read_info(stream, root); });
}

bool PropertyTreeIterator::ReadXml(std::istream& stream)
{
    return Read("xml", [&stream](tree::ptree& root) { tree::read_xml(stream, root); });
}

template <class WriteT>
bool PropertyTreeIterator::Write(const char* format, WriteT write) const
{
    try {
        write(m_apData->Tree);
        return true;
    } catch (const tree::ptree_error& error) {
        API::Log(LOG, 6, "Error when writing %s: %.512s", format, error.what());
        return false;
    }
}

bool PropertyTreeIterator::WriteInfo(std::ostream& stream) const
{
    constexpr int indentation = 4;
    return Write("info", [&stream](const tree::ptree& root) {
        tree::write_info(stream, root, tree::info_writer_make_settings(' ', indentation));
    });
}

bool PropertyTreeIterator::WriteXml(std::ostream& stream) const
{
    return Write("xml", [&stream](const tree::ptree& root) {
        tree::write_xml(stream, root, tree::xml_writer_make_settings<std::string>(' ', 0, "utf-8"));
    });
}

// The path starts at the root, not at the present node, and dots separate its levels. If it is not
// found, the position goes to the root's first child and the result is false.
bool PropertyTreeIterator::SetKey(const std::string& path)
{
    Data& data = *m_apData;
    const auto found = data.Tree.get_child_optional(path);
    data.Level = found ? &*found : &data.Tree;
    data.Current = data.Level->begin();
    Stand();
    return found.has_value();
}

StringC PropertyTreeIterator::GetElementData() const
{
    const Data& data = *m_apData;
    return data.Current == data.Level->end() ? StringC() : StringC(data.Current->second.data());
}

bool PropertyTreeIterator::Advance()
{
    // Stops on the last child, not behind it: with three children it succeeds twice and then
    // returns false.
    if (IsAtEnd()) {
        return false;
    }
    ++m_apData->Current;
    Stand();
    return true;
}

bool PropertyTreeIterator::StepBack()
{
    if (IsAtBegin()) {
        return false;
    }
    --m_apData->Current;
    Stand();
    return true;
}

void PropertyTreeIterator::Reset(bool toEnd)
{
    Data& data = *m_apData;
    // An empty level has no last child, and stepping back from its end would be undefined.
    data.Current = toEnd && !IsEmpty() ? std::prev(data.Level->end()) : data.Level->begin();
    Stand();
}

bool PropertyTreeIterator::IsAtBegin()
{
    return m_apData->Current == m_apData->Level->begin();
}

bool PropertyTreeIterator::IsAtEnd()
{
    const auto end = m_apData->Level->end();
    // The first test protects std::next, which must not go beyond the end. An empty level is at
    // its begin and its end at once.
    return m_apData->Current == end || std::next(m_apData->Current) == end;
}

// Starts at the first child whatever the position, so the first of several equal keys wins.
// Without a match the position stays.
bool PropertyTreeIterator::Search(const StringC& key, bool)
{
    Data& data = *m_apData;
    const std::string wanted = key.ToUtf8();
    for (auto child = data.Level->begin(); child != data.Level->end(); ++child) {
        if (child->first == wanted) {
            data.Current = child;
            Stand();
            return true;
        }
    }
    return false;
}

const StringC& PropertyTreeIterator::GetElementStr()
{
    // The reference is to the cached key, so its text changes with the next move.
    return m_apData->Element;
}

int PropertyTreeIterator::GetItemCount()
{
    return static_cast<int>(m_apData->Level->size());
}

bool PropertyTreeIterator::Delete()
{
    Data& data = *m_apData;
    if (data.Current == data.Level->end()) {
        return false;
    }
    // Of a, b and c, deleting b leaves the position on c. Deleting the last child leaves it at the
    // end, where key and data are empty.
    data.Current = data.Level->erase(data.Current);
    Stand();
    return true;
}

bool PropertyTreeIterator::IsEmpty()
{
    return m_apData->Level->empty();
}

}  // namespace FWT
