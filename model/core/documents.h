// How the kind of a stored document is told from its root.
#pragma once

#include "model/core/view.h"

inline bool isDrawingDocument(metaTreePtrT node) { return carriesKey(node, keyText<"DRAWING">()); }
inline bool isFigureDocument(metaTreePtrT node) { return carriesKey(node, keyText<"FIGURE">()); }
inline bool isAssemblyDocument(metaTreePtrT node) { return carriesKey(node, keyText<"ASSEMBLY">()); }
inline bool isParamDocument(metaTreePtrT node) { return carriesKey(node, keyText<"PDOC">()); }
inline bool isPartDocument(metaTreePtrT node) { return carriesKey(node, keyText<"PART">()); }
