#pragma once

#include <string>

#include "engine/app/facts.h"

namespace ruxi::services {

// A text of the prompt or the feedback form, by its key in "local_rate/text.json": for this region,
// or else in its language, or else in English. The heading, "titleText", names the support mail of the
// settings, if there is one.
std::string feedbackText(const std::string& key, const std::string& language = languageCode());

}  // namespace ruxi::services
