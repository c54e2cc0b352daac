// Named values of a recipe or a drawing, and texts that use them: "${w-8}", "${light(rim,30)}".
#pragma once
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

using Values = std::map<std::string, std::string, std::less<>>;

// Puts the values in. An expression knows + - * / ( ), numbers, names, #colours, and the functions
// light(colour,percent), dark(colour,percent), mix(colour,colour,percent), min(a,b) and max(a,b).
std::string fill(std::string_view text, const Values& values);

// "a{1..3}b{x,y,z}" gives "a1bx", "a2by", "a3bz": all groups of a line advance together. {01..12} keeps the zeros.
std::vector<std::string> unfold(const std::string& line);
std::vector<std::string> words(std::string_view line);                // "quotes" keep spaces together
double number(const std::string& text);                               // throws if it is none
std::pair<std::string, std::string> option(const std::string& word);  // "key=value", or a key alone
