/*
 * Turns the entries of a JSON recipe file into jobs that each render one sound. All parsing
 * happens while the jobs are built, so a bad recipe stops soundJobs with an exception before
 * anything is rendered; a job's run carries only a finished SoundRecipe and the path to write.
 * readRecipe checks the outer settings and hands each entry of "play" to readLayer, which picks
 * the instrument and sends note text through addSteps to readNote. Errors from any depth are
 * caught once in soundJobs, which puts the file and recipe name in front.
 */
#include "sounds.h"

#include <cmath>
#include <fstream>
#include <nlohmann/json.hpp>
#include <set>
#include <sstream>
#include <stdexcept>

#include "sound_file.h"
#include "sound_synth.h"

namespace content {
namespace {

using Json = nlohmann::ordered_json;

const std::pair<const char*, Instrument> kInstruments[] = {{"wood", Instrument::Wood},
                                                           {"box", Instrument::Box},
                                                           {"paper", Instrument::Paper},
                                                           {"drop", Instrument::Drop},
                                                           {"reed", Instrument::Reed}};

// Throws on the first key outside the list, so a misspelt setting is reported instead of silently
// leaving its default in force.
void allowOnly(const Json& object, const std::set<std::string>& keys) {
    for (const auto& [key, value] : object.items())
        if (!keys.contains(key)) throw std::runtime_error("unknown setting \"" + key + "\"");
}

// "C4" is the middle c, "c4" the same played softly. Only the five notes on which all sounds agree.
Tone readNote(const std::string& note) {
    // The position in this string carries two facts: modulo 5 it picks the semitone, and below 5
    // it means loud. "g" sits at 8, so it gets semitones[3] = 7 and loudness 0.6.
    static const std::string letters = "CDEGAcdega";
    static constexpr int semitones[] = {0, 2, 4, 7, 9};
    const size_t letter = note.size() == 2 ? letters.find(note[0]) : std::string::npos;
    if (letter == std::string::npos || note[1] < '1' || note[1] > '7')
        throw std::runtime_error("\"" + note + "\" is none of the notes C, D, E, G, A with an octave");
    // A4 is the reference: its exponent is 0, giving 440 Hz. C4 has -9/12, about 261.6 Hz, and
    // each octave adds 1 to the exponent, which doubles the pitch.
    const double hz = 440 * std::pow(2, (semitones[letter % 5] - 9) / 12.0 + (note[1] - '4'));
    return {hz, hz, letter < 5 ? 1 : 0.6};
}

// "C4 . E4+G4 | D4": steps between spaces, "." rests, "+" joins; bars are for the reader.
void addSteps(const std::string& line, SoundLayer& layer) {
    std::istringstream words(line);
    for (std::string word; words >> word;) {
        if (word == "|") continue;
        // Added before the test for a rest, so that "." leaves an empty step that keeps its place
        // in time. "C4 . E4+G4 | D4" gives four steps with 1, 0, 2 and 1 tones.
        layer.steps.emplace_back();
        if (word == ".") continue;
        std::istringstream chord(word);
        for (std::string note; std::getline(chord, note, '+');) layer.steps.back().push_back(readNote(note));
    }
}

// A single number becomes a ramp with equal ends: 0.5 gives 0.5 to 0.5.
Ramp ramp(const Json& value) {
    if (value.is_array()) return {value.at(0).get<double>(), value.at(1).get<double>()};
    return {value.get<double>(), value.get<double>()};
}

SoundLayer readLayer(const Json& json) {
    SoundLayer layer;
    // Points at the instrument's value inside json and also serves as the mark that one was found,
    // so a second instrument is refused.
    const Json* what = nullptr;
    std::set<std::string> keys{"at", "ms", "in", "out", "gain", "every", "times", "vary", "slide", "grain"};
    for (const auto& [name, instrument] : kInstruments) {
        if (!json.contains(name)) continue;
        if (what) throw std::runtime_error("a layer has two instruments");
        what = &json.at(name);
        layer.instrument = instrument;
        keys.insert(name);
    }
    if (!what) throw std::runtime_error("a layer has no instrument: " + json.dump());
    allowOnly(json, keys);

    // These two take a pair of numbers instead of notes, stored as one step with a single tone.
    if (layer.instrument == Instrument::Paper || layer.instrument == Instrument::Drop) {
        layer.steps = {{{what->at(0).get<double>(), what->at(1).get<double>()}}};
    } else if (what->is_array()) {
        // The lines of an array are joined into one sequence of steps.
        for (const Json& line : *what) addSteps(line.get<std::string>(), layer);
    } else {
        addSteps(what->get<std::string>(), layer);
    }

    const auto optional = [&](const char* key, std::optional<double>& value) {
        if (json.contains(key)) value = json.at(key).get<double>();
    };
    optional("ms", layer.ms);
    optional("in", layer.fadeIn);
    optional("out", layer.fadeOut);
    if (json.contains("gain")) layer.gain = ramp(json.at("gain"));
    if (json.contains("every")) layer.every = ramp(json.at("every"));
    layer.at = json.value("at", layer.at);
    layer.times = json.value("times", layer.times);
    layer.vary = json.value("vary", layer.vary);
    layer.slide = json.value("slide", layer.slide);
    layer.grain = json.value("grain", layer.grain);
    return layer;
}

SoundRecipe readRecipe(const std::string& name, const Json& json) {
    // "to", "ms" and "play" are required, because at() throws when they are absent; the rest keep
    // the defaults of SoundRecipe.
    allowOnly(json, {"to", "ms", "loop", "even", "out", "room", "louder", "play"});
    SoundRecipe recipe{
        .name = name, .to = json.at("to").get<std::string>(), .ms = json.at("ms").get<double>()};
    if (recipe.ms < 50) throw std::runtime_error("is shorter than 50 ms");
    const auto span = [&](const Json& value) {
        // Anything but an array stands for the whole sound. A stretch needs at least 100 ms, so a
        // sound of 80 ms is allowed but cannot have "loop" or "even".
        const Span result = value.is_array() ? Span{value.at(0).get<double>(), value.at(1).get<double>()}
                                             : Span{0, recipe.ms};
        if (result.from < 0 || result.to > recipe.ms || result.to - result.from < 100)
            throw std::runtime_error("a stretch lies outside the sound or is too short");
        return result;
    };
    if (json.contains("loop")) recipe.loop = span(json.at("loop"));
    if (json.contains("even")) recipe.even = span(json.at("even"));
    recipe.fadeOut = json.value("out", recipe.fadeOut);
    recipe.room = json.value("room", recipe.room);
    recipe.louder = json.value("louder", recipe.louder);
    for (const Json& layer : json.at("play")) recipe.layers.push_back(readLayer(layer));
    return recipe;
}

}  // namespace

std::vector<Job> soundJobs(const std::filesystem::path& contentDir,
                           const std::filesystem::path& resourceDir) {
    const std::filesystem::path source = contentDir / "sounds" / "sounds.json";
    std::ifstream in(source);
    if (!in) throw std::runtime_error(source.string() + ": cannot be read");

    std::vector<Job> jobs;
    // Stays empty while the file itself is parsed, so a syntax error is not blamed on a recipe.
    std::string name;
    try {
        // The last argument lets the file contain comments.
        const Json recipes = Json::parse(in, nullptr, true, true);
        for (const auto& [key, json] : recipes.items()) {
            name = key + ": ";
            const SoundRecipe recipe = readRecipe(key, json);
            const std::filesystem::path file = resourceDir / "assets" / "audios" / recipe.to;
            // The recipe stands in for its source, so that a change renders one sound, not all.
            jobs.push_back({.name = "sounds/" + recipe.to,
                            .settings = json.dump(),
                            .outputs = {file},
                            .run = [recipe, file] { writeSound(recipe, renderSound(recipe), file); }});
        }
    } catch (const std::exception& error) {
        throw std::runtime_error(source.string() + ": " + name + error.what());
    }
    return jobs;
}

}  // namespace content
