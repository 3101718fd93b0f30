/*
 * Checks how order strings become actions, first with fixed strings and their exact results, then
 * with random ones. The fixed cases turn the parsed actions back into text, so one comparison
 * covers name, target, properties and extra keys. The random orders are built from the action
 * table itself and run in a real level. They may be refused with a ProgramError, but afterwards
 * the level must close without leaving listeners, bodies or objects.
 */
#include "engine/base/random.h"
#include "engine/physics/world.h"
#include "engine/time/frames.h"
#include "levels/actions/action_table.h"
#include "levels/runtime/order_string.h"
#include "yard_fixture.h"

namespace ruxi::devtools {
namespace {

using namespace levels;

struct OrdersTest : YardFixture {
    // "name@target key=value …" for each action, without the defaults; or the error's message.
    std::string read(const std::string& orders) {
        try {
            std::string text;
            for (const Ref<Action>& action : createActions(ctx(), orders, object("key"))) {
                text += std::string(action->actionName) + "@" + action->target->name;
                // Properties at their default are left out, so an expected text names just what
                // the order changed.
                for (const Property& property : findActionType(action->actionName)->schema)
                    if (action->text(property.name) != property.fallback.toText())
                        text +=
                            " " + std::string(property.name) + "=" + show(action->properties[property.name]);
                for (const auto& [key, value] : action->extension) text += " +" + key + "=" + show(value);
                text += ";";
            }
            return text;
        } catch (const ProgramError& error) {
            return error.what();
        }
    }
    // Quotes mark text, so the word '7' and the number 7 look different in the expected results.
    static std::string show(const Value& value) {
        return value.text() ? "'" + *value.text() + "'" : value.toText();
    }
};

TEST_F(OrdersTest, OrderStringsGiveActionsOrMessages) {
    open("trials/logic");
    // These are the values behind $who, $n, $on and $word in the cases. For example
    // "stop,target=$who,delay=$n" becomes an action on red with a delay of 7.
    run("set,who=red,n=int#7,on=bool#true,word=true");
    const std::string level = levelNameOf(object("key"));
    // Braces protect the separators within them, and text around a braced value is dropped:
    // x{set,a={1};stop}y keeps {set,a={1};stop}. A brace that is not closed is plain text and lets
    // the next semicolon separate again. Limits are inclusive, so a delay of 10000 passes and
    // 10001 does not.
    const std::pair<std::string, std::string> cases[] = {
        {"", ""},
        {"stop;null;", "stop@key;null@key;"},
        {"stop;;null", "action name  not exists, target=key"},
        {"value=3", "action name value=3 not exists, target=key"},
        {"test", "action test has no execute, target=key"},
        {"set,a=b=c,alone", "set@key +a=b='c';"},
        {"if,cond={$a==b},order=x{set,a={1};stop}y", "if@key cond='{$a==b}' order='{set,a={1};stop}';"},
        {"set,a={;stop", "set@key +a='{';stop@key;"},
        {"set,a=int#3,b=float#x,c=bool#no,d=x#y,e=#f,g=,h=$n",
         "set@key +a=3 +b= +c=true +d='y' +e='#f' +g='' +h=7;"},
        {"set,a={set,n=int#3}", "set@key +a='{set,n=int#3}';"},
        {"stop,target=$who,delay=$n", "stop@red delay=7;"},
        {"stop,target=nobody", "target nobody not exist in " + level + " (!key)"},
        {"counter,id=$unset,delta=1.5", "counter@key delta=1.5;"},
        {"speed,now=$on;speed,now=$word", "speed@key;speed@key now=true;"},
        {"speed,now=yes,delay=10000", "speed@key delay=10000;"},
        {"stop,delay=10001", "property delay max value is 10000, and now is10001, target=key"},
        {"stop,delay=-1", "property delay min value is 0, and now is-1, target=key"},
        {"stop,delay=int#3", "property delay max value is 10000, and now isnil, target=key"},
        {"stop,delay=nan", "property delay max value is 10000, and now isnil, target=key"},
        {"event_dispatcher,id=" + std::string(101, 'x'),
         "property id max len is 100, and now is101, target=key"},
        {"collide_began,with=", "property with is required, target=key"},
        {"audio,name=egg_machine_select",
         "audio egg_machine_select not existed or not loaded. In " + level + " (key)"},
    };
    for (const auto& [orders, expected] : cases) EXPECT_EQ(read(orders), expected) << orders;
}

TEST(ControlItems, OnlyWholeClosedItemsAreTaken) {
    // The first closed item gives the result 2, and the closed value=5 is removed along with it.
    // What stays is value=3, which belongs to another action, value=4, which is inside braces, and
    // value=6, which has no semicolon after it.
    std::string orders = "value=2;scale_role,value=3;if,order={a;value=4;};value=5;value=6";
    EXPECT_EQ(takeControlItem(orders, "value"), "2");
    EXPECT_EQ(orders, "scale_role,value=3;if,order={a;value=4;};value=6");
}

const std::vector<std::string> words = {
    "0",     "1",     "-1",  "0.5", "2",     "100",     "10000", "1e300",    "nan",        "",
    "true",  "false", "key", "red", "ball",  "drum",    "$door", "int#3",    "bool#false", "{red,ball}",
    "../..", "root",  "%",   "[a",  "start", "dynamic", "{",     "car_jump", "_PLAYER_",   "{$door==1}"};

// Mostly well-formed, so that the actions get to run.
std::string anyOrder(Random& chance, int depth = 0) {
    // Returns a reference into the list. For a temporary list, as with the extra keys below, it is
    // valid only until the end of that statement.
    const auto anyOf = [&](const auto& list) -> auto& {
        return list[chance.whole(0, static_cast<int>(list.size()) - 1)];
    };
    const ActionType& type = anyOf(actionTable());
    std::string order(type.name);
    for (const Property& property : type.schema) {
        // True for the last four properties of a schema. An optional one of these is used once in
        // 21 times, the others every second time, and required ones are not skipped. The
        // comparison of addresses needs the schema to lie in one contiguous block.
        const bool isCommon = &property >= &type.schema.back() - 3;
        if (!property.isRequired && chance.whole(0, isCommon ? 20 : 1) > 0) continue;
        const bool isNested =
            property.name == "order" || property.name == "listener" || property.name.starts_with("on");
        order += "," + std::string(property.name) + "=";
        // Nesting stops at depth 2, which keeps the recursion finite.
        order += isNested && depth < 2 ? "{" + anyOrder(chance, depth + 1) + "}" : anyOf(words);
    }
    if (chance.whole(0, 2) == 0) order += ",target=" + anyOf(words);
    if (chance.whole(0, 3) == 0)
        order += "," + anyOf(std::vector<std::string>{"door", "x", "xScale", "gravity", "onComplete"}) + "=" +
                 anyOf(words);
    // One order in ten gets a character replaced by a separator, so that broken syntax is tried
    // too.
    if (chance.whole(0, 9) == 0)
        order[chance.whole(0, order.size() - 1)] = anyOf(std::string_view("{},;=#$"));
    return order;
}

// For a longer search, set RUXI_FUZZ_ROUNDS.
TEST_F(OrdersTest, AnyOrdersRunOrAreRefused) {
    expectUnhandledErrors();
    const char* wanted = std::getenv("RUXI_FUZZ_ROUNDS");
    const std::size_t listeners = enterFrame().count() + lateFrame().count();
    int objects = 0;
    Random chance;
    for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 20); ++seed) {
        // Seeding anew for each round makes a failure repeatable from the seed number in its
        // message.
        chance.seed(seed);
        open("trials/logic");
        std::vector<Ref<DisplayObject>> targets = {object("key"), object("ball"), object("red")};
        for (int step = 0; step < 150; ++step) {
            try {
                runActions(ctx(), anyOrder(chance), targets[step % 3]);
            } catch (const ProgramError&) {
            }
            // Three orders run between frames, so they also meet objects that earlier ones have
            // just changed.
            if (step % 3 == 0) engine.tick();
        }
        ASSERT_TRUE(std::isfinite(cartPlace().length())) << seed;
        // These references would keep the objects alive and spoil the count below.
        targets.clear();
        close();
        engine.advance(1000);
        // The bodies are added to the listeners, so a body left behind breaks the equality as
        // well.
        ASSERT_EQ(enterFrame().count() + lateFrame().count() + physics::bodyCount(), listeners) << seed;
        // The first round creates what lasts for the whole run, so its count is the measure for
        // the later ones.
        if (seed == 1) objects = RefCounted::liveObjects();
        ASSERT_EQ(RefCounted::liveObjects(), objects) << seed;
    }
}

}  // namespace
}  // namespace ruxi::devtools
