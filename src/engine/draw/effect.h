#pragma once

#include <array>
#include <initializer_list>
#include <string>
#include <string_view>

namespace ruxi {

struct EffectDefinition;  // its shader and the names of its uniforms

// A fragment shader that computes the colour of a fill, chosen by
// name, with values of its own. No name, or an unknown one: no effect.
class Effect {
  public:
    Effect() = default;
    Effect(std::string_view name);
    Effect(const char* name) : Effect(std::string_view(name)) {}
    Effect(const std::string& name) : Effect(std::string_view(name)) {}

    explicit operator bool() const { return definition_ != nullptr; }
    std::string name() const;

    // Values are numbers or short lists. Setting what the effect doesn't have
    // is skipped.
    void set(std::string_view value, double number);
    void set(std::string_view value, std::initializer_list<double> numbers);
    // For reading it, and for transitions to drive. One that the effect doesn't
    // have can be written without any result.
    double& value(std::string_view value);

    const EffectDefinition* definition() const { return definition_; }
    const std::array<double, 16>& values() const { return values_; }
    bool operator==(const Effect&) const = default;

  private:
    const EffectDefinition* definition_ = nullptr;
    std::array<double, 16> values_{};
};

}  // namespace ruxi
