// The Languageinformation service lists the languages that the server offers for a purpose.
#pragma once

#include "peers/teamcenter/client/service.h"

namespace Teamcenter::Services::Core {

struct Language {
    std::string code{};
    std::string name{};
    TC_FIELDS(code, name)
};

class LanguageinformationService : public ServiceOf<LanguageinformationService> {
public:
    Response<std::vector<Language>> getLanguages(const std::string& context);
};

} // namespace Teamcenter::Services::Core
