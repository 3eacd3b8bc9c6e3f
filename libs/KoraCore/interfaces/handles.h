// The handles that the engine's services issue for values. Only the engine knows what they point to.
// A service takes the null handle as the empty value, and fills a pointer to a handle with a new one.
#pragma once

using mzStringHandle = struct mzStringCellS*;
using mzVariantHandle = struct mzVariantCellS*;
using mzArrayHandle = struct mzArrayCellS*;
