// Calling an operation of an engine's service for what it writes through its last argument.
// The operation names its service; an answer that the service does not write stays as it was given, or is zero or
// empty.
#pragma once

#include "libs/KoraCore/interfaces/unknown.h"
#include "libs/KoraCore/loader/engine/services.h"
#include "libs/KoraCore/loader/values/text.h"

template<class Answer, class Service, class... Parameters>
Answer askServiceFrom(Answer answer, mzResult (Service::*operation)(Parameters...), const auto&... args) {
    if constexpr (std::is_same_v<Answer, mzComStringC>)
        (engineService<Service>()->*operation)(args..., answer);
    else
        (engineService<Service>()->*operation)(args..., &answer);
    return answer;
}

template<class Answer>
Answer askService(auto operation, const auto&... args) {
    return askServiceFrom(Answer{}, operation, args...);
}
