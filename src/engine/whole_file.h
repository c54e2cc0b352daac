// Files that matter are read and written as a whole: a power cut, a full disk or a kill leaves the old one or the new one.
#pragma once
#include "pch.h"

std::optional<std::string> readWhole(const std::filesystem::path& file);  // nothing: there is none, or it can't be read
// Beside the old one, onto the disk, then in its place. False: it could not be done, and the old one still stands.
// `beforeReplacing` is called between the last two.
bool writeWhole(const std::filesystem::path& file, std::string_view bytes, int mode,
                const std::function<void()>& beforeReplacing = {});
