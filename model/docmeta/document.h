// The bases that all documents share.
#pragma once

#include "model/core/view.h"

class mDocumentC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};

class mDocumentAttrC : public metaObjectC {
public:
    using metaObjectC::metaObjectC;
};
