#include "trace.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

namespace {

struct Trace {
  std::array<void*, 64> frames;
  int length = 0;
};
thread_local Trace last;

std::string nameOf(void* frame) {
  Dl_info place;
  if (!dladdr(frame, &place) || !place.dli_sname) return "";
  int status = 0;
  const std::unique_ptr<char, void (*)(void*)> name(abi::__cxa_demangle(place.dli_sname, nullptr, nullptr, &status),
                                                    std::free);
  return name ? name.get() : place.dli_sname;
}

}  // namespace

// Every throw passes here. Whoever catches it finds the stack gone.
using Destroy = void (*)(void*);
extern "C" void noteThrow(void* thrown, std::type_info* type, Destroy destroy) __asm__("__cxa_throw");
extern "C" void noteThrow(void* thrown, std::type_info* type, Destroy destroy) {
  using Throw = void (*)(void*, std::type_info*, Destroy);
  last.length = backtrace(last.frames.data(), int(last.frames.size()));
  static const auto standard = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  standard(thrown, type, destroy);
  std::abort();
}

std::vector<std::string> thrownFrom() {
  std::vector<std::string> names;
  for (int i = 1; i < last.length; ++i)
    if (auto name = nameOf(last.frames[size_t(i)]); !name.empty() && name != "__cxa_throw")
      names.push_back(std::move(name));
  return names;
}
