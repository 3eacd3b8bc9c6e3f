// KORA_EXPORT stands before the definition of a function that a module exports under its plain name.
// The same name belongs into the EXPORTS of the module's kora_module.
#pragma once

#ifdef _WIN32
#define KORA_EXPORT extern "C" __declspec(dllexport)
#else
#define KORA_EXPORT extern "C" __attribute__((visibility("default")))
#endif
