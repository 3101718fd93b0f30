/*
 * Turns order strings into actions and runs them, and resolves the names and variables that orders
 * use. createAction() is the core: it reads an order, finds its target from the asking object,
 * looks up the type, merges the caller's items in and parses them by the type's schema. Items
 * outside the schema land in the action's extension, from where onActionComplete() takes nested
 * orders back to parseAndRun().
 */
#include "levels/runtime/helper.h"

#include "engine/base/error.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/order_string.h"
#include "lib/system/split.h"

namespace ruxi::levels {

namespace {

constexpr double paintingCompleteDelay = 50;

// Walks the tree depth first and lets each later match replace the earlier one. Sub-levels are
// appended as they are made, so of two for the same placeholder in one list the newer wins.
Ref<LevelContext> subLevelOf(const LevelContext& ctx, const Ref<DisplayObject>& placeholder) {
    Ref<LevelContext> last;
    for (const Ref<LevelContext>& subLevel : ctx.subLevels()) {
        if (subLevel->placeholder() == placeholder) last = subLevel;
        if (Ref<LevelContext> deeper = subLevelOf(*subLevel, placeholder)) last = deeper;
    }
    return last;
}

// A property takes a text or a number from a variable; a flag there counts as unset.
Value withVariable(const LevelContext& ctx, const Value& given) {
    if (!given.text()) return given;
    const Value value = getVariable(ctx, *given.text());
    return value.flag() ? Value() : value;
}

Value readProperty(const Property& property, const Value& given, const ActionSetup& setup) {
    Value value;
    if (!given.isNone()) value = parseProperty(property, withVariable(*setup.ctx, given), *setup.target);
    // An empty text counts as missing for a required property only; an optional one keeps it and
    // does not take the fallback.
    if (property.isRequired && (value.isNone() || (value.text() && value.text()->empty())))
        throw ProgramError("property " + std::string(property.name) +
                           " is required, target=" + setup.target->name);
    return value.isNone() ? property.fallback : value;
}

void readItems(const Schema& schema, const Values& items, ActionSetup& setup) {
    for (const Property& property : schema)
        setup.properties.set(property.name, readProperty(property, items[property.name], setup));
    for (const auto& [key, value] : items) {
        // The target is left out because createAction() has already resolved it, and the schema's
        // own keys were read above.
        if (key == "target" || std::ranges::find(schema, key, &Property::name) != schema.end()) continue;
        // Only texts are converted, with the variables as they stand now; a typed value, such as a
        // function given by code, goes in as it is.
        setup.extension.set(key, value.text() ? extensionValue(*value.text(), setup.ctx->variables) : value);
    }
}

}  // namespace

LevelPiece* pieceOf(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    return fields ? fields->loaderID : nullptr;
}

std::string levelNameOf(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    return fields ? fields->levelName : "";
}

std::string uniqueNameOf(const Ref<DisplayObject>& object) {
    const LevelObject* fields = levelObject(object);
    // A level object gives its unique name, another object its plain name, and null an empty text.
    return fields ? fields->lhUniqueName : object ? object->name : "";
}

Ref<DisplayObject> findLevelObject(const LevelContext& ctx, const std::string& name,
                                   const LevelPiece* piece) {
    // The variable is resolved first, so "$lift" searches for the name that the variable lift
    // holds at this moment. A null piece or an empty name finds nothing.
    const std::string uniqueName = getVariable(ctx, name).toText();
    return piece && !uniqueName.empty() ? piece->getSpriteByUniqueName(uniqueName) : nullptr;
}

Ref<DisplayObject> requireLevelObject(const LevelContext& ctx, const std::string& name,
                                      const Ref<DisplayObject>& asker) {
    if (Ref<DisplayObject> found = findLevelObject(ctx, name, pieceOf(asker))) return found;
    throw missingError("target", name, asker);
}

ProgramError missingError(const std::string& kind, const std::string& name, const Ref<DisplayObject>& asker) {
    return ProgramError(kind + " " + name + " not exist in " + levelNameOf(asker) + " (!" +
                        uniqueNameOf(asker) + ")");
}

Ref<LevelContext> findContext(LevelContext& ctx, const std::string& name, const LevelPiece* piece) {
    const Ref<DisplayObject> placeholder = findLevelObject(ctx, name, piece);
    // The placeholder is looked up in the given piece, but its sub-level is searched from the
    // root, so one that lies outside the branch of ctx is found too.
    return placeholder ? subLevelOf(ctx.root(), placeholder) : nullptr;
}

Value getVariable(const LevelContext& ctx, const std::string& text) {
    return text.starts_with('$') ? ctx.variables[text.substr(1)] : Value(text);
}

void setVariable(LevelContext& ctx, const std::string& text, Value value) {
    if (text.starts_with('$')) ctx.variables.set(text.substr(1), std::move(value));
}

std::string withoutBraces(std::string text) {
    std::erase_if(text, [](char letter) { return letter == '{' || letter == '}'; });
    return text;
}

std::vector<std::string> namesIn(const std::string& list) {
    return splitText(withoutBraces(list), ',');
}

Ref<Action> createAction(LevelContext& ctx, std::string_view order, const Ref<DisplayObject>& target,
                         const Values& extra) {
    if (!target) throw ProgramError("property target cannot be nil");
    Order read = readOrder(order);
    ActionSetup setup{.ctx = &ctx, .target = target};
    // Read before extra is merged, so a target in extra does not redirect the action; code passes
    // the object itself instead.
    if (const std::string* name = read.items["target"].text()) {
        setup.target = requireLevelObject(ctx, *name, target);
        setup.hasTargetProp = true;
        // An order that names the asking object itself has a target property but does not alter
        // the target.
        setup.targetAltering = setup.target != target;
    }

    const ActionType* type = findActionType(read.name);
    // A type that is not in the vocabulary can be made only where the host admits all actions.
    // Otherwise it ends in the same error as an unknown name, and the log line tells the two
    // apart.
    const bool isAdmitted = type && (type->listed == Listed::inVocabulary || ctx.host->admitsAllActions);
    if (type && !isAdmitted) logLine("this host does not admit the action " + read.name);
    if (!isAdmitted)
        throw ProgramError("action name " + read.name + " not exists, target=" + uniqueNameOf(setup.target));
    setup.actionName = type->name;
    read.items.merge(extra);
    // The check sees the merged items still raw, before variables, parsing and fallbacks are
    // applied.
    if (type->check) type->check(read.items, setup.target);
    readItems(type->schema, read.items, setup);
    return type->make(std::move(setup));
}

Ref<Action> runAction(LevelContext& ctx, std::string_view order, const Ref<DisplayObject>& target,
                      const Values& extra) {
    const Ref<Action> action = createAction(ctx, order, target, extra);
    action->execute();
    return action;
}

std::vector<Ref<Action>> createActions(LevelContext& ctx, std::string_view orders,
                                       const Ref<DisplayObject>& target, const Values& extra) {
    std::vector<Ref<Action>> actions;
    for (const std::string_view order : splitOrders(orders))
        actions.push_back(createAction(ctx, order, target, extra));
    return actions;
}

void runActions(LevelContext& ctx, std::string_view orders, const Ref<DisplayObject>& target,
                const Values& extra) {
    // Because creation comes first, a mistake in the third order throws before the first two have
    // had any effect.
    for (const Ref<Action>& action : createActions(ctx, orders, target, extra)) action->execute();
}

void parseAndRun(LevelContext& ctx, const Value& orders, const Ref<DisplayObject>& target,
                 const Values& extra) {
    // A completion can arrive after its level was removed; its orders would then act on cleared
    // state.
    if (ctx.isRemoved()) return;
    if (orders.text()) return runActions(ctx, withoutBraces(*orders.text()), target, extra);
    // A copy, since the function may end the action that holds it.
    if (const Value copy = orders; copy.function()) (*copy.function())();
}

void onActionComplete(LevelContext& ctx, const Action& action) {
    parseAndRun(ctx, action.extension["onComplete"], action.target);
}

Values signalArgument(const Action& action) {
    Values argument{{"target", action.target}};
    argument.merge(action.extension);
    return argument;
}

void setCarControllable(LevelContext& ctx, bool isControllable) {
    // Remembers which context took the control away, so that its removeSelf() can give it back.
    // Giving it back from any context clears the entry, and a later taker replaces an earlier one.
    ctx.host->carHolder = isControllable ? nullptr : &ctx;
    if (const Ref<Game> game = ctx.root().game) game->setCarControllable(isControllable);
}

void reportPainting(LevelContext& ctx, const Ref<DisplayObject>& tag, const Painting& painting) {
    if (ctx.isRemoved()) return;
    // Without a tag an empty group stands in, since createAction() throws for a null target.
    runAction(ctx, "enable_car_ctrl", tag ? tag : Ref<DisplayObject>(new Group));
    // This trigger is the second of the two: placePintamo below goes out within the call,
    // pintamoComplete after the delay. The captured reference keeps the context alive until then,
    // and removing the context cancels the timer.
    ctx.timerMgr.setTimeout(paintingCompleteDelay, [ctx = Ref(&ctx), tag, painting] {
        ctx->customSignal.emit({tag, TriggerKind::pintamoComplete}, painting);
    });
    ctx.customSignal.emit({tag, TriggerKind::placePintamo}, painting);
}

}  // namespace ruxi::levels
