#include "bounds.h"

using google::protobuf::FieldDescriptor;

bool isOverlong(const google::protobuf::Message& message) {
  const auto& all = *message.GetReflection();
  std::vector<const FieldDescriptor*> fields;
  all.ListFields(message, &fields);
  std::string scratch;
  for (auto* field : fields) {
    const bool list = field->is_repeated(), text = field->cpp_type() == FieldDescriptor::CPPTYPE_STRING;
    const int count = list ? all.FieldSize(message, field) : 1;
    if (size_t(count) > kMostEntries) return true;
    if (!text && field->cpp_type() != FieldDescriptor::CPPTYPE_MESSAGE) continue;
    for (int i = 0; i < count; ++i) {
      const bool over =
          text ? (list ? all.GetRepeatedStringReference(message, field, i, &scratch)
                       : all.GetStringReference(message, field, &scratch))
                         .size() > kLongestText
               : isOverlong(list ? all.GetRepeatedMessage(message, field, i) : all.GetMessage(message, field));
      if (over) return true;
    }
  }
  return false;
}
