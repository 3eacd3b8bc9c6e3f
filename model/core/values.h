// The kinds of value that a node can hold, and the rules for reading and writing them. A field is a node with a key,
// and its value is the field's first child.
#pragma once

#include "model/core/node.h"

// Towards zero; NaN is 0, and what does not fit is clamped.
int32_t toInteger(double number);

// Tells a value that is stored as a node's key from a text.
struct metaKeyValueS;

// The type of a kind's values, and how a node is tested, read, written and made.
template<class Value, auto IsIn, auto Read, auto Write, auto Create>
struct metaValueAccessT {
    using value = Value;
    static bool isIn(metaTreePtrT node) { return (node.*IsIn)(); }
    static value read(metaTreePtrT node) { return (node.*Read)(); }
    static void write(metaTreePtrT node, const value& given) { (node.*Write)(given); }
    static metaTreePtrT create(const value& given) { return Create(given); }
};

template<class Kind>
struct metaValueT;

template<>
struct metaValueT<double> : metaValueAccessT<double, &metaTreePtrT::isNumber, &metaTreePtrT::getDouble,
                                             &metaTreePtrT::setDouble, createNumberNode> {};

template<>
struct metaValueT<int32_t> : metaValueAccessT<int32_t, &metaTreePtrT::isNumber, &metaTreePtrT::getDouble,
                                              &metaTreePtrT::setInt, createIntNode> {
    static value read(metaTreePtrT node) { return toInteger(node.getDouble()); }
};

template<>
struct metaValueT<mzComStringC> : metaValueAccessT<mzComStringC, &metaTreePtrT::isString, &metaTreePtrT::getString,
                                                   &metaTreePtrT::setString, createStringNode> {};

template<>
struct metaValueT<metaKeyValueS> : metaValueAccessT<mzComStringC, &metaTreePtrT::hasKey, &metaTreePtrT::getKey,
                                                    &metaTreePtrT::setKey, createKeyNode> {};

template<>
struct metaValueT<mzComVariantC> : metaValueAccessT<mzComVariantC, &metaTreePtrT::isVariant, &metaTreePtrT::getVariant,
                                                    &metaTreePtrT::setVariant, createVariantNode> {};

template<class Kind>
using metaValueOfT = typename metaValueT<Kind>::value;

// A node that is missing or holds another kind gives 0, or the empty text or value.
template<class Kind>
metaValueOfT<Kind> readValue(metaTreePtrT node, bool* found = nullptr) {
    const bool held = metaValueT<Kind>::isIn(node);
    if (found) *found = held;
    return held ? metaValueT<Kind>::read(node) : metaValueOfT<Kind>();
}

// A value of another kind is left as it is.
template<class Kind>
void writeValue(metaTreePtrT node, const metaValueOfT<Kind>& value) {
    if (metaValueT<Kind>::isIn(node)) metaValueT<Kind>::write(node, value);
}

template<class Kind>
metaValueOfT<Kind> readField(metaTreePtrT field, bool* found = nullptr) {
    return readValue<Kind>(field.firstChild(), found);
}

template<class Kind>
void writeField(metaTreePtrT field, const metaValueOfT<Kind>& value) {
    if (!field) return;
    if (const metaTreePtrT held = field.firstChild()) return writeValue<Kind>(held, value);
    if (metaTreePtrT made = metaValueT<Kind>::create(value); !field.attachValue(made)) made.destroy();
}
