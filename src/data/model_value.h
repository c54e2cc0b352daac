// A list or map of the model, which is also edited in place, with its getter and setter.
#define MODEL_LIST(type, getter, setter)                    \
  type& getter() { return getter##_; }                      \
  void setter(type value) { getter##_ = std::move(value); } \
                                                            \
 private:                                                   \
  type getter##_;                                           \
                                                            \
 public:
