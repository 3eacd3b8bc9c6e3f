// The meta-tree service, which holds every node of the document model: what the module KoraMetaApi and its clients
// agree on. A node is an optional key, an optional value (number, text or script value) and ordered children; a list is
// a node with the siblings that follow it.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"

class mzComStringC;
class mzComVariantC;

// 0 is no node. A reference to a deleted node stays harmless: it counts as no node for good.
using metaNodeRef = uint64_t;

// An operation writes its answer through its last argument, also for no node: 0, false or the empty text. It fails
// only when it refuses a change or memory runs out. An integer means a signed one and is kept as a number.
// Any thread may call; new nodes belong to the caller until they are linked into a tree.
struct IMetaTreeApi {
    static constexpr const char16_t* moduleName = u"KoraMetaApi";
    // The export is a `void(void** slot)` that stores the service.
    static constexpr const char* getter = "getIMetaTreeApi";

    // Moves with every change of a key, a value or a link in any tree.
    virtual mzResult changeCounter(uint32_t* out) = 0;

    // Reading gives the head of a detached list, or 0 for an empty or malformed text. Writing covers the node's list,
    // or with `single` the node alone; `options` is reserved. It fails for a script value that holds an object.
    virtual mzResult readTreeFile(const mzComStringC& fileName, metaNodeRef* out) = 0;
    virtual mzResult parseTree(const mzComStringC& text, metaNodeRef* out) = 0;
    virtual mzResult writeTreeFile(metaNodeRef node, const mzComStringC& fileName, int32_t single, int32_t options,
                                   int32_t* written) = 0;
    virtual mzResult treeText(metaNodeRef node, int32_t single, int32_t options, mzComStringC& out) = 0;
    virtual mzResult writeTreeText(metaNodeRef node, mzComStringC& out, int32_t single, int32_t options) = 0;
    // Appends the node's own key and text.
    virtual mzResult nodeCrcText(metaNodeRef node, mzComStringC& text) = 0;

    virtual mzResult copyNodeShallow(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult newKeyNode(const mzComStringC& key, metaNodeRef* out) = 0;
    virtual mzResult newIntNode(uint32_t value, metaNodeRef* out) = 0;
    virtual mzResult newNumberNode(double value, metaNodeRef* out) = 0;
    virtual mzResult newStringNode(const mzComStringC& value, metaNodeRef* out) = 0;
    virtual mzResult newEmptyNode(metaNodeRef* out) = 0;
    // The node and its subtree; its siblings stay.
    virtual mzResult deleteTree(metaNodeRef node) = 0;

    virtual mzResult hasKey(metaNodeRef node, int32_t* out) = 0;
    virtual mzResult isString(metaNodeRef node, int32_t* out) = 0;
    virtual mzResult isNumber(metaNodeRef node, int32_t* out) = 0;
    // Filling a text that is used again allocates nothing.
    virtual mzResult getKey(metaNodeRef node, mzComStringC& out) = 0;
    virtual mzResult getString(metaNodeRef node, mzComStringC& out) = 0;
    virtual mzResult getNumber(metaNodeRef node, double* out) = 0;
    // The node's location: its line, from 1, in the text that it was read from; else 0.
    virtual mzResult nodeKind(metaNodeRef node, int32_t* out) = 0;

    // A new value replaces one of any kind.
    virtual mzResult setKey(metaNodeRef node, const mzComStringC& key) = 0;
    virtual mzResult setInt(metaNodeRef node, uint32_t value) = 0;
    virtual mzResult setNumber(metaNodeRef node, double value) = 0;
    virtual mzResult setString(metaNodeRef node, const mzComStringC& value) = 0;
    virtual mzResult copyOwnData(metaNodeRef target, metaNodeRef source) = 0;
    // Makes a copy of the source and its subtree the target's last child. The flag is 1.
    virtual mzResult copyInto(metaNodeRef target, metaNodeRef source, int32_t flag, metaNodeRef* out) = 0;
    // Whether both hold the same kind of value. The mode is 1.
    virtual mzResult compareValues(metaNodeRef node, metaNodeRef other, int32_t mode, int32_t* out) = 0;
    // Never used twice while the process lives; 0 for no node.
    virtual mzResult nodeIdentity(metaNodeRef node, uint64_t* out) = 0;
    virtual mzResult copyList(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult copyNode(metaNodeRef node, metaNodeRef* out) = 0;

    virtual mzResult parent(metaNodeRef node, metaNodeRef* out) = 0;
    // The topmost ancestor, or the node itself when it has no parent.
    virtual mzResult topNode(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult nextSibling(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult previousSibling(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult firstChild(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult firstOfList(metaNodeRef node, metaNodeRef* out) = 0;
    // Whether key and value are equal and every child of `pattern` has such a match among the node's. The mode is 1.
    virtual mzResult compareTrees(metaNodeRef node, metaNodeRef pattern, int32_t mode, int32_t* out) = 0;
    virtual mzResult unlink(metaNodeRef node, metaNodeRef* out) = 0;
    virtual mzResult listLength(metaNodeRef node, uint32_t* out) = 0;
    virtual mzResult deleteChildren(metaNodeRef node) = 0;

    // A node without a parent brings its list along, one that has a parent moves alone; `appendList` always takes the
    // list. Linking a node beside or below itself is refused.
    virtual mzResult attachValue(metaNodeRef value, metaNodeRef node) = 0;
    virtual mzResult linkAfter(metaNodeRef node, metaNodeRef reference) = 0;
    virtual mzResult insertAfter(metaNodeRef node, metaNodeRef reference) = 0;
    virtual mzResult insertBefore(metaNodeRef node, metaNodeRef reference) = 0;
    virtual mzResult appendList(metaNodeRef node, metaNodeRef parent) = 0;

    virtual mzResult newKeyedNode(const mzComStringC& key, metaNodeRef* out) = 0;
    virtual mzResult nthOfList(metaNodeRef node, uint32_t index, metaNodeRef* out) = 0;
    // At that position among the children; -1, like any position past the end, appends.
    virtual mzResult createChild(metaNodeRef parent, const mzComStringC& key, int32_t position, metaNodeRef* out) = 0;

    virtual mzResult isVariant(metaNodeRef node, int32_t* out) = 0;
    virtual mzResult getVariant(metaNodeRef node, mzComVariantC& out) = 0;
    virtual mzResult setVariant(metaNodeRef node, const mzComVariantC& value) = 0;
    // Counts the nodes ever made, so it stays with its node and is not given to another; 0 for no node.
    virtual mzResult nodeSerial(metaNodeRef node, uint32_t* out) = 0;
};
