// The handles that the engine's services issue for values. Only the engine knows what they point to.
// A service takes the null handle as the empty value, and fills a pointer to a handle with a new one.
#pragma once

using mzStringHandle = struct mzStringCellS*;
using mzVariantHandle = struct mzVariantCellS*;
using mzArrayHandle = struct mzArrayCellS*;
using mzBinaryHandle = struct mzBinaryCellS*;
using mzDataStreamHandle = struct mzDataStreamCellS*;
using mzPathHandle = struct mzPathCellS*;
using mzFileHandle = struct mzFileCellS*;
using mzTextStreamHandle = struct mzTextStreamCellS*;
using mzEnvHandle = struct mzEnvCellS*;
