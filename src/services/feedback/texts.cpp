/*
 * Finds the texts of the feedback windows. The file is read and decoded anew on every call. If it
 * is missing, the table is empty and feedbackText() throws.
 */
#include "services/feedback/texts.h"

#include "engine/base/error.h"
#include "engine/files/file.h"
#include "lib/config/app.h"
#include "services/json_fields.h"

namespace ruxi::services {

namespace {

// In the file a language holds its texts, or the code of another language whose texts it uses.
Json textsOf(const std::string& language) {
    const Json table =
        decodeObject(readFile("extlib/ruxi_services/local_rate/text.json", Folder::resource).value_or(""));
    // "pt_BR" is looked up as such and then as "pt". A code without an underscore is simply tried
    // twice, since substr() then returns all of it.
    for (const std::string& code : {language, language.substr(0, language.find('_'))}) {
        const Json own = memberOf(table, code.c_str());
        if (own.is_object()) return own;
        // A reference to another language is followed for one step only, so it must name an entry
        // that holds texts itself.
        if (own.is_string()) return memberOf(table, own.get<std::string>().c_str());
    }
    return memberOf(table, "en");
}

}  // namespace

std::string feedbackText(const std::string& key, const std::string& language) {
    const Json texts = textsOf(language);
    const std::string text = textOf(texts, key.c_str()), &mail = app().settings.supportMail;
    // A missing key stops with an error instead of showing an empty label.
    if (text.empty()) throw ProgramError("there is no feedback text " + key);
    if (key != "titleText" || mail.empty()) return text;
    return text + textOf(texts, "titleMailText") + " (" + mail + ")";
}

}  // namespace ruxi::services
