/*
 * Seals texts into files that open only with a random key kept beside them. Writing fetches that
 * key or makes it, and stores nonce, tag and sealed text as one file; reading takes them apart and
 * gives the text only if the tag fits. Between the helpers an empty string means failure, and each
 * step checks for it before going on.
 */
#include "protected_text.h"

#include <openssl/evp.h>
#include <openssl/rand.h>

#include "files.h"
#include "log.h"

namespace {

constexpr auto kKeyFile = "installation.key";
constexpr int kKeyLength = 32, kNonceLength = 12, kTagLength = 16;

unsigned char* bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string randomBytes(int length) {
  std::string all(size_t(length), '\0');
  return RAND_bytes(bytes(all), length) == 1 ? all : "";
}

std::string installationKey(bool make) {
  auto key = files().readWritable(kKeyFile);
  if (key && key->size() == kKeyLength) return *key;
  // Reading doesn't make a key, as a new one couldn't open what an older one sealed.
  if (!make) return "";
  auto fresh = randomBytes(kKeyLength);
  // A new key counts only once it is on disk; a text sealed with an unsaved one would be lost at
  // the next start.
  return !fresh.empty() && files().write(kKeyFile, fresh, 0600) ? fresh : "";
}

using Cipher = std::unique_ptr<EVP_CIPHER_CTX, decltype(&EVP_CIPHER_CTX_free)>;
Cipher cipher() { return {EVP_CIPHER_CTX_new(), EVP_CIPHER_CTX_free}; }

// AES-256-GCM: nonce, tag, then the sealed text.
std::string seal(const std::string& key, std::string_view text) {
  // GCM must not meet the same nonce twice under one key, so each call draws a new one. There is
  // no padding: 5 bytes of text give 12 + 16 + 5 = 33, and an empty text still gives 28, which
  // keeps it apart from a failure.
  std::string nonce = randomBytes(kNonceLength), tag(kTagLength, '\0'), sealed(text.size(), '\0');
  auto c = cipher();
  int length = 0;
  const bool good =
      !nonce.empty() &&
      EVP_EncryptInit_ex(c.get(), EVP_aes_256_gcm(), nullptr, bytes(std::string_view(key)), bytes(nonce)) == 1 &&
      EVP_EncryptUpdate(c.get(), bytes(sealed), &length, bytes(text), int(text.size())) == 1 &&
      EVP_EncryptFinal_ex(c.get(), bytes(sealed) + length, &length) == 1 &&
      EVP_CIPHER_CTX_ctrl(c.get(), EVP_CTRL_GCM_GET_TAG, kTagLength, tag.data()) == 1;
  return good ? nonce + tag + sealed : "";
}

std::optional<std::string> unseal(const std::string& key, std::string_view stored) {
  if (key.empty() || stored.size() < kNonceLength + kTagLength) return {};
  const auto nonce = stored.substr(0, kNonceLength), sealed = stored.substr(kNonceLength + kTagLength);
  std::string tag(stored.substr(kNonceLength, kTagLength)), text(sealed.size(), '\0');
  auto c = cipher();
  int length = 0;
  // The tag has to be set before the final step, which compares it. Until then the decrypted text
  // is unproven, so it isn't given out earlier.
  const bool good =
      EVP_DecryptInit_ex(c.get(), EVP_aes_256_gcm(), nullptr, bytes(std::string_view(key)), bytes(nonce)) == 1 &&
      EVP_DecryptUpdate(c.get(), bytes(text), &length, bytes(sealed), int(sealed.size())) == 1 &&
      EVP_CIPHER_CTX_ctrl(c.get(), EVP_CTRL_GCM_SET_TAG, kTagLength, tag.data()) == 1 &&
      EVP_DecryptFinal_ex(c.get(), bytes(text) + length, &length) == 1;
  return good ? std::optional(text) : std::nullopt;
}

}  // namespace

bool writeProtected(std::string_view file, std::string_view text) {
  const std::string key = installationKey(true);
  const std::string sealed = key.empty() ? "" : seal(key, text);
  return !sealed.empty() && files().write(file, sealed, 0600);
}

// A missing file, one that can't be opened and a sealed empty text all give the caller an empty
// string.
std::string readProtected(std::string_view file) {
  const auto stored = files().readWritable(file);
  if (!stored) return "";
  if (auto text = unseal(installationKey(false), *stored)) return *text;
  warnOnce("{} can't be opened with this installation's key", file);
  return "";
}
