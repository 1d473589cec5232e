#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <variant>
#include <vector>

#include <wx/string.h>

// Programs that offer their methods to others under a registered name. This system has no such service: tests
// supply one.
namespace platform {

// Result codes as automation servers give them: negative is a failure.
using AutomationCode = std::int32_t;
inline constexpr AutomationCode automationOk = 0;
inline constexpr AutomationCode automationFailed = static_cast<AutomationCode>(0x80004005);
inline constexpr AutomationCode automationUnknownClass = static_cast<AutomationCode>(0x800401F3);
inline constexpr AutomationCode automationUnknownName = static_cast<AutomationCode>(0x80020006);
inline constexpr AutomationCode automationNeedsElevation = static_cast<AutomationCode>(0x800702E4);

// Nothing, a truth value, a short or long number, a text, or plain bytes.
using AutomationValue = std::variant<std::monostate, bool, std::int16_t, std::int32_t, wxString, std::string>;

struct AutomationArgument {
    enum class Passing { ByValue, TextReference, ValueReference };
    AutomationValue* value; // a reference lets the server write here
    Passing passing;
};

class AutomationObject {
public:
    virtual ~AutomationObject() = default;
    // Makes sure that the object's program runs.
    virtual AutomationCode Run() = 0;
    // Asks for the object's methods; needed once before the calls below.
    virtual AutomationCode OpenMethods() = 0;
    virtual AutomationCode FindMethod(const std::string& name, std::int32_t& id) = 0;
    virtual AutomationCode Invoke(std::int32_t id, const std::vector<AutomationArgument>& arguments,
                                  AutomationValue& result) = 0;
};

// A thread enters the service before it uses it, and uses the objects it got itself.
class Automation {
public:
    virtual ~Automation() = default;
    virtual AutomationCode EnterThread() = 0;
    virtual void LeaveThread() = 0;
    virtual AutomationCode FindClass(const std::string& className) = 0;
    // The object that a running program has registered, or none.
    virtual std::unique_ptr<AutomationObject> RunningObject(const std::string& className) = 0;
    virtual AutomationCode CreateObject(const std::string& className,
                                        std::unique_ptr<AutomationObject>& object) = 0;
};

// The service of this system; none here.
Automation* AutomationBackend();
// The caller keeps the backend alive; a null pointer takes it away.
void SetAutomationBackend(Automation* backend);

} // namespace platform
