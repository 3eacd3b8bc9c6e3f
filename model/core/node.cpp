#include "model/core/node.h"

using api = IMetaTreeApi;

metaTreePtrT createKeyNode(const mzComStringC& key) { return metaTreePtrT::from<&api::newKeyNode>(key); }
metaTreePtrT createKeyedNode(const mzComStringC& key) { return metaTreePtrT::from<&api::newKeyedNode>(key); }
metaTreePtrT createIntNode(int32_t value) { return metaTreePtrT::from<&api::newIntNode>(uint32_t(value)); }
metaTreePtrT createNumberNode(double value) { return metaTreePtrT::from<&api::newNumberNode>(value); }
metaTreePtrT createStringNode(const mzComStringC& value) { return metaTreePtrT::from<&api::newStringNode>(value); }
metaTreePtrT createEmptyNode() { return metaTreePtrT::from<&api::newEmptyNode>(); }
metaTreePtrT parseTree(const mzComStringC& text) { return metaTreePtrT::from<&api::parseTree>(text); }

metaTreePtrT createVariantNode(const mzComVariantC& value) {
    const metaTreePtrT node = createEmptyNode();
    node.setVariant(value);
    return node;
}

bool isWithin(metaTreePtrT node, metaTreePtrT top) {
    // A leaf needs no climb, which keeps building a deep tree from its top linear.
    if (!top.firstChild()) return node && node == top;
    while (node && node != top) node = node.getParent();
    return node.isValid();
}

metaNodeChainC::~metaNodeChainC() {
    while (first_) std::exchange(first_, first_.nextSibling()).destroy();
}

void metaNodeChainC::add(metaTreePtrT node) {
    if (!node) return;
    if (first_)
        node.linkAfter(last_);
    else
        first_ = node;
    last_ = node;
}

metaTreePtrT metaNodeChainC::appendTo(metaTreePtrT parent) {
    return first_ && first_.appendTo(parent) ? release() : metaTreePtrT();
}
