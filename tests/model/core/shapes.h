// Small trees as one line of text, to build them and to compare them: "A(B(1.5) C('text') _)" is a node with the key A
// and three children, of which B holds a number, C a text, and the last nothing at all.
#pragma once

#include "model/core/view.h"
#include "tests/standIn.h"

#include <sstream>

template<int Side>
class sideT : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

// It reaches its node along two paths, as every document does.
class diamondC : public sideT<0>, public sideT<1> {
public:
    using sideT<0>::sideT;
};

// Takes one node with its children off the front of the text.
inline metaTreePtrT takeNode(std::string_view& rest) {
    const std::string word(rest.substr(0, rest.find_first_of("() ")));
    rest.remove_prefix(word.size());
    const metaTreePtrT node = word == "_"             ? createEmptyNode()
                              : word[0] == '\''       ? createStringNode({word.data() + 1, int32_t(word.size() - 2)})
                              : std::isalpha(word[0]) ? createKeyedNode(word.c_str())
                                                      : createNumberNode(std::stod(word));
    if (!rest.starts_with('(')) return node;
    while (!rest.starts_with(')')) {
        rest.remove_prefix(1);
        takeNode(rest).appendTo(node);
    }
    rest.remove_prefix(1);
    return node;
}

// An owning view on a new tree.
template<class View = metaObjectC>
View grow(std::string_view shape) {
    return View(takeNode(shape), true);
}

// An owning view on what is left of the tree after its text form.
template<class View = metaObjectC>
View writtenAndRead(const metaObjectVirtualDataBaseC& tree) {
    return metaObjectC::readFromString<View>(tree.toString());
}

// "none" for no node and for a deleted one.
inline std::string shapeOf(metaTreePtrT node) {
    if (node.getIdentity() == 0) return "none";
    std::ostringstream out;
    if (node.hasKey())
        out << node.getKey().toStdString();
    else if (node.isNumber())
        out << node.getDouble();
    else if (node.isString())
        out << '\'' << node.getString().toStdString() << '\'';
    else
        out << '_';
    for (metaTreePtrT child = node.firstChild(); child; child = child.nextSibling())
        out << (child.previousSibling() ? ' ' : '(') << shapeOf(child) << (child.nextSibling() ? "" : ")");
    return out.str();
}

inline std::string shapeOf(const metaObjectVirtualDataBaseC& view) { return shapeOf(view.getNode()); }

// The first node with the key, at any depth.
inline metaTreePtrT nodeOf(const metaObjectVirtualDataBaseC& tree, const char* key) {
    return findNodeByKey(tree.getNode(), key, ~0u);
}

inline void PrintTo(metaTreePtrT node, std::ostream* out) { *out << shapeOf(node); }
