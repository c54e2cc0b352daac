// One value of the model with its getter and setter.
#define MODEL_VALUE(type, getter, setter, ...)              \
 public:                                                    \
  const type& getter() const { return getter##_; }          \
  void setter(type value) { getter##_ = std::move(value); } \
                                                            \
 private:                                                   \
  type getter##_{__VA_ARGS__};

// The same for lists and maps that are also edited in place.
#define MODEL_LIST(type, getter, setter)                    \
 public:                                                    \
  type& getter() { return getter##_; }                      \
  void setter(type value) { getter##_ = std::move(value); } \
                                                            \
 private:                                                   \
  type getter##_;
