// Memory for the cells behind handles. A call makes and releases several, so each thread keeps a few spare ones and
// neither locks nor asks the heap. A cell may be given back on any thread, and at any time.
#pragma once

#include <cstddef>

inline constexpr std::size_t cellSize = 48;

void* takeCellMemory();
void giveBackCellMemory(void* cell);
