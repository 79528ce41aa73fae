// The program TarsilScript: calls the function main of one override script. That happens in a process of its own, since
// a script can fill the memory or bring the engine down, and nothing can stop it within the engine's longer steps.
//
// It reads {"script": text, "config": …} and writes the configuration that the script gives, as JSON. A failure goes to
// the error output, and the exit code is then 1.

#include <JavaScriptCore/JavaScript.h>
#include <sys/resource.h>
#include <unistd.h>

#include <chrono>
#include <fstream>
#include <iostream>
#include <sstream>
#include <thread>
#ifdef __APPLE__
#include <mach/mach.h>
#endif

// Nothing that the engine gives is released: the process ends with the script.

constexpr size_t megabyte = 1 << 20;
constexpr size_t memoryLimit = 512 * megabyte;
constexpr size_t resultLimit = 64 * megabyte;
constexpr size_t messageLimit = 4000;
constexpr size_t valueLimit = 1'000'000;  // five characters can be a value that takes the program 50 bytes
constexpr int depthLimit = 100;
constexpr rlimit processorTime{20, 20};  // seconds, in case that nobody is left to end this process

[[noreturn]] void fail(const std::string &message) {
  std::cerr << "ERROR: " << message.substr(0, messageLimit) << std::flush;
  _exit(1);
}

size_t usedMemory() {
#ifdef __APPLE__
  task_vm_info_data_t info{};
  mach_msg_type_number_t size = TASK_VM_INFO_COUNT;
  task_info(mach_task_self(), TASK_VM_INFO, reinterpret_cast<task_info_t>(&info), &size);
  return info.phys_footprint;
#else
  size_t all = 0, resident = 0;  // pages
  std::ifstream("/proc/self/statm") >> all >> resident;
  return resident * sysconf(_SC_PAGESIZE);
#endif
}

void watchMemory() {
  while (usedMemory() < memoryLimit) std::this_thread::sleep_for(std::chrono::milliseconds(5));
  fail("the script needs more than 512 MB of memory");
}

JSStringRef engineText(const std::string &text) { return JSStringCreateWithUTF8CString(text.c_str()); }

std::string plainText(JSStringRef text) {
  std::string bytes(JSStringGetMaximumUTF8CStringSize(text), '\0');
  bytes.resize(JSStringGetUTF8CString(text, bytes.data(), bytes.size()) - 1);
  return bytes;
}

// JSON marks half a character, as is left where a script cuts an emoji, by an escape that other readers refuse.
std::string withoutHalfCharacters(std::string json) {
  for (size_t at = json.find('\\'); at != json.npos; at = json.find('\\', at + 2))
    if (json[at + 1] == 'u' && json[at + 2] == 'd') json.replace(at + 2, 4, "fffd");
  return json;
}

// What the program can't read without harm to itself.
void expectModest(const std::string &json) {
  if (json.size() > resultLimit) fail("the script's configuration is larger than 64 MB");
  size_t values = 1;
  int depth = 0;
  bool inText = false;
  for (size_t at = 0; at < json.size(); ++at) {
    const char character = json[at];
    if (character == '"') inText = !inText;
    if (inText) {
      at += character == '\\';  // passes over what is escaped
      continue;
    }
    const bool opens = character == '[' || character == '{';
    values += opens || character == ',';
    depth += opens - (character == ']' || character == '}');
    if (depth > depthLimit) fail("the script's configuration is nested too deeply");
    if (values > valueLimit) fail("the script's configuration has more than a million values");
  }
}

class Engine {
 public:
  JSValueRef read(const std::string &json) const { return JSValueMakeFromJSONString(m_context, engineText(json)); }

  JSValueRef property(JSValueRef object, const char *name) const {
    return checked([&](JSValueRef *thrown) {
      return JSObjectGetProperty(m_context, JSValueToObject(m_context, object, thrown), engineText(name), thrown);
    });
  }
  std::string text(JSValueRef value) const { return plainText(JSValueToStringCopy(m_context, value, nullptr)); }

  JSValueRef evaluate(const std::string &program) const {
    return checked([&](JSValueRef *thrown) {
      return JSEvaluateScript(m_context, engineText(program), nullptr, nullptr, 1, thrown);
    });
  }
  bool isFunction(JSValueRef value) const {
    return JSValueIsObject(m_context, value) &&
           JSObjectIsFunction(m_context, JSValueToObject(m_context, value, nullptr));
  }
  JSValueRef call(JSValueRef function, JSValueRef argument) const {
    return checked([&](JSValueRef *thrown) {
      const JSObjectRef object = JSValueToObject(m_context, function, nullptr);
      return JSObjectCallAsFunction(m_context, object, nullptr, 1, &argument, thrown);
    });
  }
  std::string json(JSValueRef value) const {
    if (JSValueIsUndefined(m_context, value)) return "null";
    const JSStringRef text =
        checked([&](JSValueRef *thrown) { return JSValueCreateJSONString(m_context, value, 0, thrown); });
    if (!text) fail("the script's main gave no configuration");
    return withoutHalfCharacters(plainText(text));
  }
  bool isPromise(JSValueRef value) const {
    return JSValueIsObject(m_context, value) && isFunction(property(value, "then"));
  }

 private:
  template <class Step>
  std::invoke_result_t<Step, JSValueRef *> checked(Step step) const {
    JSValueRef thrown = nullptr;
    const auto result = step(&thrown);
    if (thrown) failWith(thrown);
    return result;
  }

  [[noreturn]] void failWith(JSValueRef thrown) const {
    if (!JSValueIsObject(m_context, thrown)) fail(text(thrown));
    const JSValueRef message = property(thrown, "message"), stack = property(thrown, "stack");
    fail(text(JSValueIsString(m_context, message) ? message : thrown) +
         (JSValueIsString(m_context, stack) ? " \n  at " + text(stack) : std::string()));
  }

  JSGlobalContextRef m_context = JSGlobalContextCreate(nullptr);
};

int main() {
  setrlimit(RLIMIT_CPU, &processorTime);
  std::thread(watchMemory).detach();
  std::ostringstream input;
  input << std::cin.rdbuf();

  const Engine engine;
  const JSValueRef job = engine.read(input.str());
  const std::string script = engine.text(engine.property(job, "script"));
  const JSValueRef function = engine.evaluate(script + "\nmain");
  if (!engine.isFunction(function)) fail("the script's main is no function");
  const JSValueRef result = engine.call(function, engine.property(job, "config"));
  if (engine.isPromise(result)) fail("the script's main must not be async");

  const std::string json = engine.json(result);
  expectModest(json);
  std::cout << json << std::flush;
  _exit(0);
}
